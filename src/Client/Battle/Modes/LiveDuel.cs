using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Formation;
using Client.Ui.Pvp;
using Shared.Battle;
using Shared.Net.Packets;

namespace Client.Battle.Modes;

/// <summary>One bout of a live match. The next one is another battle; between them the loser may change the team.</summary>
public sealed record LiveDuel(LiveRecords Bout, RealtimeAvatarInfo Opponent) : BattleRequest
{
    const int MostBouts = 3;

    public override BattlePlan Plan()
    {
        var (duel, avatar) = (DataManager.Instance.duelData, AClientApis.myAvatar!);
        var own = new MatchPlayer(avatar.AvatarName, avatar.Level, avatar.HeadImage, avatar.HeadImageBorder);
        var other = new MatchPlayer(Opponent.avatarName, Opponent.level, Opponent.headImage, Opponent.headImageBorder);
        var (a, b) = duel.OwnSide == BATTLE_SIDE.A ? (own, other) : (other, own);
        return new()
        {
            IsLive = true,
            Title = LanguageManager.GetValue("Duel_Title"),
            Bouts = [() => new LiveFight(Bout)],
            Places = [Bout.Start.sceneID],
            Hud = new() { OwnSide = duel.OwnSide, CanPause = false, Header = new(a, b, MostBouts, duel.WonByA, duel.WonByB) },
            Grade = static _ => 3,
            IsVictory = _ => duel.HasWon,
            Earnings = _ => duel is { HasWon: true, End: { } end } ? end.rewards : [],
            Abandon = AClientApis.OnRealtimeQuit,
            GoesOn = () => duel.IsRunning,
            Closing = _ => GoOn(duel),
            Return = static () =>
            {
                UIManager.Instance.OpenUIWindow(UITYPE.UI_RealTimeBattle);

                // Whoever has left the results in a hurry has not heard of it there.
                if (DataManager.Instance.duelData.isEnterNewBracket)
                    UIManager.Instance.OpenUIWindow(UITYPE.UI_RealTimeAdvanced);
            },
        };
    }

    /// <summary>Opens what follows a bout.</summary>
    static UITYPE GoOn(DuelData duel)
    {
        var windows = UIManager.Instance;
        if (duel.End is { } end)
        {
            windows.Open<UI_RealTimeBattleSettlement>(panel => panel.SetData(duel.HasWon, duel.lastrealtimeScore, duel.lastRealTimeBracket, end.finalData));
            return UITYPE.UI_RealTimeBattleSettlement;
        }

        // The other one was quick, and the next bout is announced already.
        if (duel.Bout?.Loser is null)
            return UITYPE.UI_MatchingSuccess;
        if (duel.HasWon)
        {
            windows.Open<UI_RealTimeBattleWaiting>(panel => panel.SetData(duel.OwnSide, duel.Opponent));
            return UITYPE.UI_RealTimeBattleWaiting;
        }

        GameCommon.OpenFormation(FormationRequest.Duel(ForMationType.RealTimeBattleChooseHero) with
        {
            Opponents = duel.OwnSide == BATTLE_SIDE.A ? duel.Bout.Start.heroBInit : duel.Bout.Start.heroAInit, Until = duel.ChoiceEnds,
        });
        return UITYPE.UI_ForMation;
    }
}
