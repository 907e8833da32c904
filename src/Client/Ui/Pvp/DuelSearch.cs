using Client.Api;
using Client.Modules;
using Engine.Scene;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCRealtimeBattleEnqueueResult.EResult;

namespace Client.Ui.Pvp;

/// <summary>The search for an opponent, on every screen that offers one.</summary>
/// <param name="changed">Told when it begins and when it ends.</param>
sealed class DuelSearch(Label tip, Label time, Action<bool> changed)
{
    float seekTime;
    int shown = -1;

    static PlayerData Player => DataManager.Instance.platerData;

    public bool isSeekIng { get; private set; }

    public void Begin()
    {
        if (isSeekIng)
            return;

        // The hours of the players may have ended during the last match.
        if (!GameCommon.RefreshRealTimeState())
            Player.patternType = RealTimePatternType.QuickMatching;
        AClientApis.OnRealtimeBattleEnqueue(Player.patternType == RealTimePatternType.RealUsers, false);
    }

    /// <summary>Whoever has found an opponent would give up the match.</summary>
    public void Cancel()
    {
        if (isSeekIng && !DataManager.Instance.duelData.IsRunning)
            AClientApis.OnRealtimeQuit();
        Show(false);
    }

    public void Hear(RealtimeBattleEnqueueEvent answer) => Show(answer.eResult == EResult.Success);

    /// <summary>The server has forgotten who was waiting, but not a match that it had found by then.</summary>
    public void LoseLink()
    {
        if (!isSeekIng)
            return;
        Show(false);
        if (!DataManager.Instance.duelData.IsRunning)
            GameCommon.Refuse("RealTimeBattle_ErrorTips01");
    }

    public void Advance(Time passed)
    {
        if (!isSeekIng)
            return;
        seekTime += passed.Unscaled;
        if (shown == (int)seekTime)
            return;
        shown = (int)seekTime;
        time.Text = GameCommon.GetTimeString(shown);

        // Once the hours of the players are over, nobody comes any more.
        if (Player.patternType != RealTimePatternType.RealUsers || GameCommon.RefreshRealTimeState() || DataManager.Instance.duelData.IsRunning)
            return;
        Cancel();
        GameCommon.Refuse("RealTime_ErroeTips01");
    }

    public void Show(bool isSeeking)
    {
        (isSeekIng, seekTime, shown) = (isSeeking, 0, -1);
        time.Text = "";

        // How long a player takes to come, nobody can say.
        tip.Text = !isSeeking ? LanguageManager.GetValue("RealTimeBattle_ClickSeek")
            : Player.patternType == RealTimePatternType.RealUsers ? LanguageManager.GetValue("Duel_SeekPlayer")
            : GameCommon.Format("RealTimeBattle_SeekTips", InitValueDefs.RealtimeRobotSeconds);
        changed(isSeeking);
    }
}
