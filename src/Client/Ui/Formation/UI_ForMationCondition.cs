/*
 * Lets the player pick conditions for one mode and keeps the choice under the mode's name once its
 * points reach needPoint. SetData supplies both values and has to come before the panel is shown,
 * as ShowGroups and Refresh read them. Groups report each change through Changed, which leads to
 * Refresh and so decides whether the continue button answers. A paid exchange empties the stored
 * choice when the server confirms it, while the new kinds arrive through the resource update.
 */
using Client.Api;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>The conditions of the day, of which players choose one of each kind to make a fight count.</summary>
[Panel(UITYPE.UI_ForMationCondition, "Game/UI/Hero/UI_ForMationCondition")]
public sealed partial class UI_ForMationCondition : UIBase
{
    ForMationType mode;
    int needPoint;
    /// <summary>
    /// Kinds that ShowGroups last laid out, kept so that OnResourcesUpdate can tell whether today's
    /// differ.
    /// </summary>
    List<int> kinds = [];

    IReadOnlyList<UI_ForMationConditionGroup> Groups => [groupOne, groupTwo, groupThree, groupFour];

    /// <param name="points">That the chosen ones have to reach.</param>
    public void SetData(ForMationType mode, int points) => (this.mode, needPoint) = (mode, points);

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        clearButton.Clicked = ClearAllData;
        functionButton.Clicked = () => GameCommon.OpenIntroduction([new("", "ForMation_ConditionContent")]);
        continueButton.Clicked = Store;
        refreshButton.Clicked = AskForNewOnes;
        foreach (var group in Groups)
            group.Changed = Refresh;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<CmdCommonRefreshCount>(OnCommonRefreshCount);
        Listen<ResourcesUpdateEvent>(_ => OnResourcesUpdate());
        ShowGroups();
    }

    public override void Refresh()
    {
        var points = Groups.Sum(static group => group.GetPoint);
        // Reaching the number exactly is enough, and with a need of 0 an empty choice passes.
        var isEnough = points >= needPoint;
        needLevelText.Text = GameCommon.Format("Condition_NeedPts", needPoint);
        satisfyText.Text = notSatisfyText.Text = GameCommon.Format("Condition_Pts", points);
        satisfyImage.Node.Active = isEnough;
        notSatisfyImage.Node.Active = !isEnough;
        continueButton.Interactable = isEnough;
        Countdown.Start(refreshTimeText, static () => GameCommon.GetTodaySurplusTime(), static time => GameCommon.Format("Condition_RefreshCountdown", time));
    }

    void ShowGroups()
    {
        kinds = FormationRules.TodaysKinds;
        foreach (var (i, group) in Groups.Index())
        {
            // Three kinds fill the first three groups and hide the fourth; kinds beyond the last
            // group are not shown.
            group.Node.Active = i < kinds.Count;
            if (i < kinds.Count)
                group.SetData((ConditionGroupType)kinds[i], PlayerPrefsManager.OnGetCodition(mode.ToString()));
        }
    }

    void ClearAllData()
    {
        foreach (var group in Groups)
            group.ClearAllData();
        Refresh();
    }

    void Store()
    {
        CloseUI();
        Store([.. Groups.SelectMany(static group => group.GetSelectionCondition)]);
    }

    void Store(IReadOnlyList<int> chosen)
    {
        // Saved before the event goes out, so that listeners who read the choice again find the
        // new one.
        PlayerPrefsManager.OnSetCodition(mode.ToString(), chosen);
        ModuleEventManager.DispatchEvent(new ForMationConditionRefreshEvent());
    }

    void AskForNewOnes()
    {
        // Also refuses while there is no avatar or no VIP data. With a limit of 3, a count of 2
        // still leads to the question and 3 is refused.
        if (AClientApis.myAvatar is not { vipData.TowerSkillChangeCount: var most } avatar || avatar.DailyRefreshConditionIDsCount >= most)
            GameCommon.Refuse("Condition_Error01");
        else
            GameCommon.AskToPay(GameCommon.Format("Condition_RefreshTitle", avatar.DailyRefreshConditionIDsCount, most), ResourceType.RefreshTicket, 1,
                static () => AClientApis.OnCommonRefreshCount(CGCommonRefreshCountRequest.EType.ConditionIDs));
    }

    // What was chosen among the old ones counts no more.
    void OnCommonRefreshCount(CmdCommonRefreshCount answer)
    {
        // Answers about other counters and failed ones leave the choice as it is.
        if (answer is not { eType: CGCommonRefreshCountRequest.EType.ConditionIDs, bSuccess: true })
            return;
        ClearAllData();
        // ClearAllData empties only the groups on screen, so the stored choice is overwritten
        // here; unlike the continue button, this overload leaves the panel open.
        Store([]);
    }

    void OnResourcesUpdate()
    {
        // A restored link brings the same ones again, among which the player may be choosing.
        if (FormationRules.TodaysKinds.SequenceEqual(kinds))
            return;
        ShowGroups();
        Refresh();
    }
}
