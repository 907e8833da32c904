using Client.Api;
using Client.Ui.Pvp;
using Engine.Motion;
using Engine.Scene;
using Shared.Net.Packets;
using Shared.Util;
using EResult = Shared.Net.Packets.GCRealtimeBattleEnqueueResult.EResult;
using ESession = Shared.Net.Packets.RealtimeSessionInform.ESession;

namespace Client.Modules.RealTimeBattle;

/// <summary>Follows the player's live match through its bouts, from the opponent's name to the end.</summary>
public sealed class RealTimeBattleProcessors(Module module) : BaseProcessor(module)
{
    static DuelData Duel => DataManager.Instance.duelData;
    static SceneManager Scenes => SceneManager.Instance;

    protected override void OnInit()
    {
        Listen<RealtimeInformEvent>(static news =>
        {
            if (news.eType == CGRealTimeInviteRequest.EType.Accept)
                (Duel.Opponent, Duel.IsOpponentAway) = (news.avatarInfo, false);
        });
        Listen<RealtimeTargetOfflineInformEvent>(static news => Duel.IsOpponentAway = news.offline);
        Listen<RealtimeSessionInformEvent>(static news => OnRealtimeSessionInformEvent(news.pkt));
        Listen<RealtimeBattleInformEvent>(static news => OnRealtimeBattleInformEvent(news.battleData));
        Listen<RealtimeQuitEvent>(static _ => OnRealtimeQuitEvent());
        Listen<BracketChangeInformEvent>(static _ => Duel.isEnterNewBracket = true);
        Listen<RealtimeBattleEnqueueEvent>(static answer => OnRealtimeBattleEnqueueEvent(answer.eResult));
    }

    static void OnRealtimeSessionInformEvent(RealtimeSessionInform news)
    {
        switch (news.eSession)
        {
            case ESession.Battle when news.battle is { } battle && Duel.Begin(news):
                CoroutineManagerMonoBehaviour.DoCoroutine(Announce(battle));
                break;
            case ESession.Waiting:
                Duel.Wait(news);
                break;
            case ESession.End:
                OnEnd(news);
                break;
        }
    }

    /// <summary>Whoever comes back in the middle of a match has to be in the city first, and both players have to be known.</summary>
    static IEnumerator<Wait> Announce(GCPVPBattleResult battle)
    {
        while (Duel.IsRunning && (Duel.Opponent is null || Scenes.isChangeScene || Scenes.sceneType is SceneType.None or SceneType.GameMain))
            yield return Wait.NextFrame;
        if (!Duel.IsRunning || Duel.Bout!.Start != battle)
            yield break;
        GameCommon.Withdraw(LanguageManager.GetValue("RealBattle_QuiteTips"));
        UIManager.Instance.Open<UI_MatchingSuccess>(panel => panel.SetData(battle));
    }

    /// <summary>A fight under way comes to its end by itself; between two bouts nobody else would tell.</summary>
    static void OnEnd(RealtimeSessionInform news)
    {
        Duel.Finish(news);
        GameCommon.Withdraw(LanguageManager.GetValue("RealTimeBattle_Quit"));

        // Without this, a victory may follow right on a defeat, and nobody would know why.
        if (news.targetOffline && Duel.Opponent is { } opponent)
            GameCommon.Tell("RealTimeBattle_OpponentLeft", TipsType.Reward, GameCommon.Plain(opponent.avatarName));
        if (Scenes.mSceneAI is not { Plan.IsLive: true, HasTold: true } battle || !battle.Exists())
            return;
        UIManager.Instance.CloseUI(UITYPE.UI_RealTimeBattleWaiting);
        UIManager.Instance.CloseUI(UITYPE.UI_ForMation);
        UIManager.Instance.CloseUI(UITYPE.UI_MatchingSuccess);
        battle.TellAgain();
    }

    static void OnRealtimeBattleInformEvent(string script)
    {
        try
        {
            Duel.Bout?.Add(script);
        }
        catch (InvalidDataException error)
        {
            AOutput.LogError($"A step of the live fight is lost: {error.Message}");
        }
    }

    /// <summary>The answer to a match that was given up; whoever only stops to look for one stays where he is.</summary>
    static void OnRealtimeQuitEvent()
    {
        if (!Duel.IsRunning)
            return;
        Duel.Leave();
        CoroutineManagerMonoBehaviour.DoCoroutine(GoHome());
    }

    /// <summary>The next bout may be loading already, and nobody can turn round on the way.</summary>
    /// <param name="then">Done once the way has begun.</param>
    static IEnumerator<Wait> GoHome(Action? then = null)
    {
        while (Scenes.isChangeScene)
            yield return Wait.NextFrame;

        // Meanwhile the player may have logged out.
        if (Scenes.sceneType == SceneType.GameMain)
            yield break;
        Scenes.EnterCityMain();
        then?.Invoke();
    }

    static void OnRealtimeBattleEnqueueEvent(EResult result)
    {
        // What the match has brought came first if the server still knows it, and is told like any end.
        if (result == EResult.BattleEnd && Duel.IsRunning)
        {
            Duel.Leave();

            // A short message would be over before the loading screen is.
            CoroutineManagerMonoBehaviour.DoCoroutine(GoHome(static () => GameCommon.OpenSecondUI(LanguageManager.GetValue("RealTimeBattle_BattleEnd"), "", [new("CommonConfirm")])));
        }
        else if (result == EResult.Failed)
        {
            var isEnough = AClientApis.myAvatar is { } avatar && avatar.DailyRealtimeBattleCount >= avatar.vipData.dailyRealtimeBattleCount;
            GameCommon.Refuse(isEnough ? "RealTime_NoTimesToday" : "RealTimeBattle_Failed");
        }
    }
}
