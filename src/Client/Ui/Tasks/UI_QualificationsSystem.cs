/*
 * Shows one ladder of point rewards at a time, picked by five buttons, and lets the player claim
 * its steps. Refresh rebuilds what is visible from curShowType, the avatar and the tables, so a
 * handler changes the state first and refreshes after. ChangePayType admits a ladder only if its
 * pass is open. A row's tap reaches Claim, which gives the rewards and the request to Ask; the
 * answer comes back through the listener set up in OnShow.
 */
using Client.Api;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>The captain's papers: a ladder of points for each way to play, and one for all of them together.</summary>
[Panel(UITYPE.UI_QualificationsSystem, "Game/UI/Qualifications/UI_QualificationsSystem", Bar = PanelBar.Standard)]
public sealed partial class UI_QualificationsSystem : HeroRoadPanel<IReadOnlyList<Int2>>
{
    /// <summary>
    /// The order must follow the passes from DoubleTask1 on, and the buttons in OnInit and
    /// buttonImages keep the same order. The words become parts of language keys, so they can't be
    /// renamed alone.
    /// </summary>
    static readonly string[] Tracks = ["Pvp", "Pve", "RealTime", "Expedition", "Summary"];

    EPaymentType curShowType = EPaymentType.DoubleTask1;

    /// <summary>The pass whose ladder was laid out for the player last.</summary>
    EPaymentType? laidOut;

    /// <summary>
    /// The distance from the first pass is the index: DoubleTask1 gives 0 and so "Pvp".
    /// </summary>
    string Track => Tracks[curShowType - EPaymentType.DoubleTask1];

    /// <summary>Where nobody sells passes, only who has one sees its golden side.</summary>
    bool HasGold => StepsOf(curShowType).Any(static step => step.PayRewards.Length > 0)
        && (SdkPlugins.HasStore || AClientApis.myAvatar?.IfPayTypeBought((int)curShowType) == true);

    private protected override HeroOffer NewOffer() => new(heroNameText, heroObejct.Node, AClientApis.OnRefreshDoubleTaskHero);

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        // The place in this array decides the pass that a button opens, so place 0 leads to
        // DoubleTask1.
        foreach (var (place, button) in new[] { pvpButton, pveButton, realTimeButton, expeditionButton, summaryButton }.Index())
            button.Clicked = () => ChangePayType(EPaymentType.DoubleTask1 + place);
        unlockButton.Clicked = GameCommon.CommonOpenPasses;
        // HasGold is read at the tap, so the help page fits the ladder that is open then.
        infoButton.Clicked = () => GameCommon.OpenIntroduction(HasGold ? [new("", "QualificationsSystem_Info"), GoldenTasks()] : [new("", "QualificationsSystem_Info")]);
        heroinfobutton.Clicked = static () => GameCommon.OpenIntroduction([new("", "QualificationsSystemHero_Info")]);
        randomHeroButton.Clicked = offer.Exchange;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<CmdReceiveDoubleRewards>(answer => OnAnswer(answer.bSuccess, static rewards => rewards.Select(static item => new Int2(UI_QualificationsItem.Meant(item.field1), item.field2))));
        Listen<CmdRefreshDoubleTaskHero>(_ => offer.Forget());
    }

    /// <summary>
    /// Without an avatar the panel stays as it was.
    /// </summary>
    public override void Refresh()
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;

        // With a new month, or a seal that was bought, the crown waits for the others again.
        if (!avatar.IsPassOpen((int)curShowType))
            curShowType = EPaymentType.DoubleTask1;
        for (var i = 0; i < buttonImages.Length; i++)
            buttonImages[i].Node.Active = curShowType == EPaymentType.DoubleTask1 + i;
        List<ZOR_Data_DoubleTaskRewards> steps = [.. StepsOf(curShowType)];
        // One score serves the whole ladder: its kind is taken from the first step, or is 0 when
        // there are no steps.
        var score = avatar.GetPassScore(steps.FirstOrDefault()?.NeedScoreType ?? 0);

        // The crown opens with the other papers, so these are its first rungs.
        List<ZOR_Data_DoubleTaskRewards?> rungs = [.. curShowType == EPaymentType.DoubleTask5 ? new ZOR_Data_DoubleTaskRewards?[Tracks.Length - 1] : [], .. steps];
        // A null rung is a row for show only. On the crown these are rungs 0 to 3, and the index
        // also picks the track in their text key.
        qualificationsItem.Fill([.. rungs.Index()], (row, rung) =>
        {
            // The row gets the threshold before its own, or 0 for the first step: with steps at
            // 100, 250 and 450 the third gets 250.
            if (rung.Item is { } step)
                row.SetData(step, steps.TakeWhile(other => other != step).LastOrDefault()?.NeedScoreCount ?? 0, rung.Index > 0, score, HasGold, Claim);
            else
                row.SetShowData(rung.Index, LanguageManager.GetValue($"QualificationsIntegralShow{Tracks[rung.Index]}"));
        });
        // Only a change of ladder moves the scroll. A refresh after a claim leaves the player at
        // the same rung.
        if (laidOut != curShowType)
        {
            // Half of a ladder is out of sight, and whoever has climbed far has long emptied its lower rungs.
            laidOut = curShowType;
            var next = rungs.FindIndex(step => step is not null && avatar.CanClaim(step));
            // With nothing to claim, the first step beyond the score is the goal. A null rung
            // compares as false and is passed over.
            if (next < 0)
                next = rungs.FindIndex(step => step?.NeedScoreCount > score);
            // Position 1 is the first rung and 0 the last: rung 5 of 11 gives 1 - 5/10 = 0.5. A
            // climbed ladder with nothing left goes to 0, and Max keeps a single rung from
            // dividing by zero.
            stepScroll.Position = new(0, next < 0 ? 0 : 1 - next / MathF.Max(rungs.Count - 1, 1));
        }

        totalScoreText.Text = GameCommon.Format($"{Track}QualificationsIntegral", GameCommon.Count(score));
        scoreGetTipsText.Text = LanguageManager.GetValue($"GoTo{Track}QualificationsIntegral");

        foreach (var part in goldenSide)
            part.Active = HasGold;
        foreach (var part in plainSide)
            part.Active = !HasGold;
        unlockButton.Node.Active = HasGold;
        // Set before the text below, which reads it back to choose between the offer and
        // "unlocked".
        unlockButton.Interactable = !avatar.IfPayTypeBought((int)curShowType);
        unlockButtonText.Text = LanguageManager.GetValue(unlockButton.Interactable ? $"Unlock{Track}Qualifications" : "QualificationsUnlocked");
        offer.Show(avatar.DoubleTaskHero);
        randomHeroButton.Node.Active = avatar.MayExchangePassHero;
    }

    /// <summary>
    /// Keeps the order of the table, on which the previous threshold and the search for the next
    /// rung in Refresh depend.
    /// </summary>
    static IEnumerable<ZOR_Data_DoubleTaskRewards> StepsOf(EPaymentType pass) => GameTables.Current.DoubleTaskRewards.Where(step => step.PayType == (int)pass);

    /// <summary>What brings more points to those who have the golden seal.</summary>
    HelpData GoldenTasks() => new("Pass_GoldenTasks", string.Join('\n', GameTables.Current.DoubleTasks.Where(task => task.PassIn(GameTables.Current) == (int)curShowType).Select(static task =>
        GameCommon.Format("Pass_GoldenTask", LanguageManager.GetValue(task.Desc), Math.Min(AClientApis.myAvatar!.GetIntParamValue(task.ParamName), task.Count), task.Count, task.Rewards[0].field2))));

    void ChangePayType(EPaymentType pass)
    {
        // Checked before the switch, because Refresh would send a closed pass back to DoubleTask1
        // without a word. A missing avatar is refused as well.
        if (AClientApis.myAvatar?.IsPassOpen((int)pass) != true)
        {
            GameCommon.Refuse("OpenSummarySystemTips");
            return;
        }

        curShowType = pass;
        Refresh();
    }

    void Claim(ZOR_Data_DoubleTaskRewards step)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        // A step that can't be claimed sends no request.
        if (!avatar.CanClaim(step))
        {
            GameCommon.ShowQualificationSystemPayBought();
            return;
        }

        // A step is claimed in two halves: once the plain rewards are received, the next claim is
        // for the golden ones. The request carries the same step ID both times.
        var rewards = avatar.CheckDoubleTaskRewardReceived(step.ID) ? step.PayRewards : step.Rewards;
        Ask(rewards, () => AClientApis.OnReceiveDoubleRewards(step.ID));
    }
}
