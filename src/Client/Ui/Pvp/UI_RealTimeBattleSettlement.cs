/*
 * Shows how a live duel ended and lets the player seek the next one from the same panel. SetData
 * first draws the standing from before the match; timed steps then play the star won or lost and,
 * for a new bracket, open the promotion window. RefreshBracketInfo later replaces the old standing
 * with the avatar's present one. The buttons begin and cancel a DuelSearch, which Update advances
 * and enqueue events inform.
 */
using Client.Api;
using Client.Battle.Results;
using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>After the last round: a star more or less, or among the best another place, and the way to the next duel.</summary>
[Panel(UITYPE.UI_RealTimeBattleSettlement, "Game/UI/RealTimeBattle/UI_RealTimeBattleSettlement", Back = 2)]
public sealed partial class UI_RealTimeBattleSettlement : UIBase
{
    /// <summary>
    /// Seconds counted from SetData. A gained star moves for one second, from 1.5 to 2.5, so it has
    /// landed when the promotion is due.
    /// </summary>
    const float BeforeStar = 1.5f, BeforePromotion = 2.5f;

    DuelSearch search = null!;
    /// <summary>
    /// Empty until SetData. The handler of stateButton reads the field at the click, and so gets
    /// the latest result although it was wired earlier.
    /// </summary>
    List<GCPVPBattleResult> battlefinalData = [];

    static DuelData Duel => DataManager.Instance.duelData;

    public override void OnInit()
    {
        // The callback keeps the two buttons exclusive: seeking shows cancel and the effect,
        // otherwise only seek is shown.
        search = new(seekTipText, seekTimeText, isSeeking =>
        {
            seekEffect.Node.Active = cancelSeekButton.Node.Active = isSeeking;
            seekButton.Node.Active = !isSeeking;
        });
        seekButton.Clicked = search.Begin;
        cancelSeekButton.Clicked = search.Cancel;
        closeButton.Clicked = () =>
        {
            // Ends the search before the scene changes, so that none is left running behind the
            // city.
            search.Cancel();
            SceneManager.Instance.EnterCityMain();
        };
        stateButton.Clicked = () => UIManager.Instance.Open<UI_BattleSettlemnt>(sheet => sheet.ShowData(battlefinalData));
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<DuelBracketEvent>(_ => RefreshBracketInfo());
        Listen<RealtimeBattleEnqueueEvent>(search.Hear);
        Listen<SelectAvatarEvent>(_ => search.LoseLink());
        search.Show(false);
    }

    /// <param name="lastrealtimeScore">Stars and bracket before the match.</param>
    public void SetData(bool iswin, int lastrealtimeScore, int lastRealTimeBracket, List<GCPVPBattleResult> _finalData)
    {
        battlefinalData = _finalData;
        outcomeText.Text = LanguageManager.GetValue(iswin ? "Duel_Applause" : "Duel_Curtain");
        ShowStanding(lastRealTimeBracket, lastrealtimeScore);
        ShowWinners(iswin);
        // Read after ShowStanding, which has just switched the group by the old bracket. In the
        // highest bracket there is no star to play.
        var hasStars = starGroup.Node.Active;
        // The old score is the index of the star to gain: from 2, a win plays index 2 and a loss
        // index 1. A win with all stars lit or a loss at 0 plays nothing, and a loss from a score
        // above the row takes the last star.
        if (hasStars && iswin && lastrealtimeScore < grapStars.Length)
            After(BeforeStar, () => Gain(grapStars[lastrealtimeScore].Node));
        else if (hasStars && !iswin && lastrealtimeScore > 0)
            After(BeforeStar, () => Lose(grapStars[Math.Min(lastrealtimeScore, grapStars.Length) - 1].Node));
        if (Duel.isEnterNewBracket)
            Run(Promote());
    }

    /// <summary>Whoever reads how the fights went is left to it.</summary>
    static IEnumerator<Wait> Promote()
    {
        yield return Wait.Seconds(BeforePromotion);
        yield return Wait.Until(static () => !UIManager.Instance.IsOpen(UITYPE.UI_BattleSettlementData));
        UIManager.Instance.OpenUIWindow(UITYPE.UI_RealTimeAdvanced);
    }

    /// <summary>Shows the stars of the new bracket once the player was told of it.</summary>
    void RefreshBracketInfo()
    {
        // While the flag is set, or without an avatar, the standing from before the match stays on
        // view.
        if (!Duel.isEnterNewBracket && AClientApis.myAvatar is { } avatar)
            ShowStanding(avatar.realtimeBracket, avatar.realtimeScore);
    }

    /// <summary>The best have places in an order instead of stars.</summary>
    void ShowStanding(int bracket, int score)
    {
        var isHighest = bracket == (int)ERealtimeBattleBracket.B1_Highest;
        (starGroup.Node.Active, rankGroup.Node.Active) = (!isHighest, isHighest);
        DuelStars.Show(grayStars, grapStars, bracket, score);
        lastRankText.Text = DuelStars.RankText(Duel.lastrealtimeRank);
        rankText.Text = DuelStars.RankText(AClientApis.myAvatar?.realtimeRank ?? 0);
    }

    protected override void Update(Time time) => search.Advance(time);

    void ShowWinners(bool iswin)
    {
        // Reads as (OwnSide == A) == iswin. Own side A gives team A for a win and B for a loss;
        // own side B with a loss gives true again, so A.
        var isA = Duel.OwnSide == BATTLE_SIDE.A == iswin;
        // Without a bout the list is empty, and the loop hides all places.
        var team = (isA ? Duel.Bout?.Start.heroAInit : Duel.Bout?.Start.heroBInit) ?? [];
        for (var i = 0; i < winners.Length; i++)
        {
            winners[i].Node.Parent!.Active = i < team.Count;
            if (i < team.Count)
                winners[i].Node.GetOrAdd<FigurePlace>().Show(team[i].contentID, team[i].skinID, arrived: static figure => figure.Play("win", loops: true));
        }
    }

    static void Gain(Node star)
    {
        // The one that leads to the next bracket has no place in this one.
        star.Parent!.Active = star.Active = true;
        star.Scale = new(3);
        star.ScaleTo(1, 1).Eased(Ease.InOutBounce);
        SoundManager.Instance.PlaySE("Game/Sound/SE/PVEstar");
    }

    void Lose(Node star)
    {
        star.Shake(1, 45, 30);
        // The fade works on the alpha of a Group, and its delay of 1 lets the shake come first.
        var group = star.GetOrAdd<Group>();
        star.Animate(0.2f, share => group.Alpha = 1 - share).Delayed(1);
    }
}
