/*
 * Shows the spoils of a sweep: the totals at once, then one list entry per round. ShowPanel sums
 * up, resets the two flags and starts Reveal, which runs on over several frames. The close button
 * talks to it through these flags: isSkipShowEffect ends the waiting, and isShowComplete tells
 * that all entries are there.
 */
using Client.Api;
using Client.Modules;
using Client.Ui.Hero;
using Engine.Motion;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>What a sweep has brought: round after round, then what comes on top.</summary>
[Panel(UITYPE.UI_Sweep, "Game/UI/UI_Sweep/UI_Sweep")]
public sealed partial class UI_SweepProcessors : UIBase
{
    const float BetweenRounds = 0.5f;

    bool isSkipShowEffect, isShowComplete;

    public override void OnInit() => closeButton.Clicked = closeBackButton.Clicked = ClosePanel;

    public override void OnShow()
    {
        base.OnShow();
        UI_HeroUpgradeProcessors.Await();
    }

    public override void OnHide() => UI_HeroUpgradeProcessors.Await();

    public void ShowPanel(IReadOnlyList<RushLevelData> rounds, IReadOnlyList<ItemInfo> extra)
    {
        isShowComplete = isSkipShowEffect = false;
        var avatar = AClientApis.myAvatar!;
        // Experience and money among the extra items go into the totals and are left out of the
        // list below, so they aren't shown twice. Three rounds of 100 gold and an extra 50 make
        // 350.
        var (exp, gold) = (rounds.Sum(static r => r.exp) + Sum(ResourceType.Exp), rounds.Sum(static r => r.gold) + Sum(ResourceType.Money));
        var rest = extra.Where(static item => item.contentID is not ((int)ResourceType.Exp or (int)ResourceType.Money)).ToList();

        addExpText.Text = GameCommon.Format("CommonExpShow", GameCommon.Count(exp));
        addmoneyText.Text = GameCommon.Count(gold);
        addmoneyText.Node.Parent!.Parent!.Active = gold > 0;
        var hasBonus = DataManager.Instance.pveStageData.SweepHasBonus;
        (doubleGoldIcon.Text, doubleExpIcon.Text) = (Bonus(avatar.MultiGold), Bonus(avatar.MultiExp));
        // Reveal reads its lists over many frames, so it gets copies that the caller can't change
        // meanwhile.
        Run(Reveal([.. rounds], rest));

        int Sum(ResourceType type) => extra.Where(item => item.contentID == (int)type).Sum(static item => item.num);

        // A percentage of 50 becomes x1.5 and 100 becomes x2, with a point in every culture.
        string Bonus(int percent) => hasBonus && percent > 0 ? FormattableString.Invariant($"x{1 + percent / 100m:0.##}") : "";
    }

    public override void Refresh()
    {
        var avatar = AClientApis.myAvatar!;
        playerLevelText.Text = GameCommon.Count(avatar.Level);
        // Without a row, or with a maximum of zero, there is nothing to divide by and the bar
        // stays as it is.
        if (GameTables.Current.ExpData.GetElement(avatar.Level) is { AvatarMaxExp: > 0 } row)
            playerExpSlider.Value = avatar.GetInt64ParamValue(Shared.Model.ParamNameDefs.Exp) / (float)row.AvatarMaxExp;
    }

    /// <summary>The first press shows everything at once, the next one closes.</summary>
    void ClosePanel()
    {
        if (isShowComplete || isSkipShowEffect)
            CloseUI();
        isSkipShowEffect = true;
    }

    IEnumerator<Wait> Reveal(List<RushLevelData> rounds, List<ItemInfo> extra)
    {
        for (var i = 0; i < rounds.Count; i++)
        {
            Add(GameCommon.Format("CommonBattleIndex", i + 1), rounds[i].DropItemList);
            // The flag is tested before each wait, so after a skip the remaining entries are all
            // added in one go.
            for (var waited = 0f; waited < BetweenRounds && !isSkipShowEffect; waited += Stage.Time.Delta)
                yield return Wait.NextFrame;
        }

        // A sweep without rounds gets this entry even when it is empty, so that the list isn't
        // left blank.
        if (extra.Count > 0 || rounds.Count == 0)
            Add(LanguageManager.GetValue("Sweep_QuickDecisionAward"), extra);
        isShowComplete = true;
    }

    void Add(string title, IReadOnlyList<ItemInfo> items)
    {
        var entry = sweepPrefab.New();
        entry.SetItem(title, items, isSkipShowEffect);
        scrollView.Show(entry.Node);
    }
}
