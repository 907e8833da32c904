/*
 * Offers the three difficulties of a new voyage as weather cards and starts the one that the
 * player confirms. Refresh fills the cards with cost and bracket from Openings.ExpeditionTerms and
 * gives each a click that leads to Choose. Choose checks the points, then the bracket, then asks,
 * and only the confirmed SetOut sends the request. The class keeps no state of its own: the checks
 * read the avatar and the tables anew at each press.
 */
using Client.Api;
using Client.Modules;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>How rough the next voyage may be.</summary>
[Panel(UITYPE.UI_ExpeditionSelectDifficulty, "Game/UI/Expedition/UI_ExpeditionSelectDifficulty")]
public sealed partial class UI_ExpeditionSelectDifficulty : UIBase
{
    public override void OnInit() => closeButton.Clicked = Leave;

    public override void OnShow()
    {
        base.OnShow();
        Listen<ResourcesUpdateEvent>(_ => Refresh());
    }

    public override void Refresh()
    {
        // Zip pairs by position, so the cards in weathers must stand in the order Normal, Hard,
        // Hell.
        foreach (var (card, difficulty) in weathers.Zip([ExpeditionDifficulty.Normal, ExpeditionDifficulty.Hard, ExpeditionDifficulty.Hell]))
            card.SetData(difficulty, CostOf(difficulty), MissingBracket(difficulty), () => Choose(difficulty));
        var avatar = AClientApis.myAvatar!;
        dayCountText.Text = GameCommon.Format("ExpeditionDailyLimit", avatar.LastYuanZhengPoints, avatar.vipData.dailyYuanZhengCount);
    }

    static int CostOf(ExpeditionDifficulty difficulty) => Openings.ExpeditionTerms(GameTables.Current, difficulty).Points;

    /// <summary>What the player has to reach in the arena first; null if it is open.</summary>
    static EBracket? MissingBracket(ExpeditionDifficulty difficulty) =>
        Openings.ExpeditionTerms(GameTables.Current, difficulty).Bracket is var needed && AClientApis.myAvatar!.Bracket < needed ? needed : null;

    static void Choose(ExpeditionDifficulty difficulty)
    {
        // A closed weather turns its card grey but leaves it clickable, so both conditions are
        // checked here. Whoever lacks points and bracket hears only about the points.
        if (AClientApis.myAvatar!.LastYuanZhengPoints < CostOf(difficulty))
            GameCommon.Refuse("Expedition_NotEnoughPoints");
        else if (MissingBracket(difficulty) is { } bracket)
            GameCommon.Refuse("Expedition_NotOpenTips1", GameCommon.GetPvpBrackeName(bracket));
        else
            GameCommon.Confirm(GameCommon.Format($"Expedition_{difficulty}Tips01", CostOf(difficulty)) + Warnings(), () => SetOut(difficulty));
    }

    /// <summary>What a new voyage ends, and whether it can sail at all today.</summary>
    static string Warnings()
    {
        var voyage = new Voyage(AClientApis.myAvatar!);
        var chests = DataManager.Instance.expeditionData.lYuanZhengs.Count(place => voyage.IsCleared(place.slot) && ExpeditionData.HasChest(place));
        // Each warning brings its own line break, so any combination can follow the question; with
        // none the result is empty.
        return (voyage is { HasBegun: true, IsComplete: false } ? $"\n{LanguageManager.GetValue("Expedition_Restart")}" : "")
            + (chests > 0 ? $"\n{GameCommon.Format("Expedition_ChestsLeft", chests)}" : "")
            + (voyage.ThrowsLeft < 1 ? $"\n{LanguageManager.GetValue("Chart_NextRest")}" : "");
    }

    static void SetOut(ExpeditionDifficulty difficulty)
    {
        AClientApis.OnRefreshYuanZhengInfo(difficulty);
        NetPromptManager.Instance.AddConnectingPrompt("RequestYuanZhengInfo", 15);
    }

    /// <summary>Without a voyage there is nothing to see on the chart.</summary>
    void Leave()
    {
        CloseUI();
        // Below 1 no voyage has begun, the same limit as in Voyage.HasBegun.
        if (ExpeditionData.YuanZhengDifficulty < 1)
            UIManager.Instance.Pop(UITYPE.UI_Expedition);
    }
}
