using Client.Api;
using Client.Modules.Pvp;
using Client.Ui.Formation;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>The way from a row of the arena into a fight: what has to be there first, and who works the fight out.</summary>
static class ArenaChallenge
{
    const float Pause = 3;
    const int WaitSeconds = 10;

    static double heldUntil;

    /// <summary>A challenge has just gone out. Meanwhile nothing begins twice.</summary>
    public static bool IsHeld => Timers.Timer.RealTime < heldUntil;

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    public static void Start(Rival rival, PvpBattleType mode)
    {
        if (IsHeld)
            return;
        if (mode == PvpBattleType.ThreeBattle)
            StartThree(rival);
        else
            StartOne(rival);
    }

    static void StartOne(Rival rival)
    {
        if (!GameCommon.CheckForMationState(InitValueDefs.ArenaHeroQueueType))
            AskForTeam("AssignLineupTip", PvpBattleType.OneBattle);
        else if (Avatar.ArenaChallengeColdTime > 0)
            GameCommon.Refuse("PvpCdTimeTip");
        else if (Avatar.ArenaDailyLastChallengeCount < 1)
            OfferMore(Avatar.ArenaDailyLastBoughtChallengeCount, AClientApis.OnBuyArenaCount);
        else if (rival.Bracket > Avatar.Bracket)
            GameCommon.Refuse("Arena_Gone");
        else if (rival.Bracket < Avatar.Bracket || rival.Rank > Avatar.BracketRank)
            FightHere(rival);
        else
        {
            Hold(rival);
            AClientApis.OnArenaChallenge(rival.Rank, DrawScene());
        }
    }

    static void StartThree(Rival rival)
    {
        if (FormationModes.Of(ForMationType.Pvp3V3).Queues(new(ForMationType.Pvp3V3)).Any(static queue => !GameCommon.CheckForMationState(queue)))
            AskForTeam("Arena_ThreeLineups", PvpBattleType.ThreeBattle);
        else if (Avatar.Arena3V3ChallengeCount >= Avatar.vipData.ThreePVPChallenage)
            OfferMore(Avatar.vipData.pvp3v3BoughtCount - Avatar.Arena3V3RefreshCount, AClientApis.OnRefresh3V3Count);
        else
        {
            Hold(rival);
            NetPromptManager.Instance.AddConnectingPrompt(PvpProcessors.Prompt, WaitSeconds);
            AClientApis.OnChallenge3v3Begin(rival.Rank, rival.Id);
        }
    }

    /// <summary>No place is to be won from those below, so the player chooses conditions and this machine lets both sides fight.</summary>
    static void FightHere(Rival rival)
    {
        UIManager.Instance.Push(UITYPE.UI_PvpMain);
        GameCommon.OpenFormation(new(ForMationType.PvpManual, (int)rival.Bracket) { Opponent = rival.Id, Opponents = rival.Teams.FirstOrDefault() ?? [], TargetRank = rival.Rank });
    }

    static void Hold(Rival rival)
    {
        PvpProcessors.Remember();
        PvpProcessors.ChallengeRank = rival.Rank;
        heldUntil = Timers.Timer.RealTime + Pause;
    }

    static void OfferMore(int left, Action buy)
    {
        if (left < 1)
            GameCommon.ShowBuyResourceWindow(ResourceType.VipLevel);
        else
            GameCommon.AskToPay(GameCommon.Format("PVP_BuyBattleCount", 1), ResourceType.RefreshTicket, 1, buy);
    }

    /// <summary>Anywhere but on the last of the stages, which belongs to the live duels.</summary>
    static int DrawScene()
    {
        var scenes = GameTables.Current.SceneList.Select(static scene => scene.ID).ToArray();
        return scenes[Random.Shared.Next(Math.Max(scenes.Length - 1, 1))];
    }

    /// <summary>Where the player's own team is set up; the arena comes back afterwards.</summary>
    public static void SetTeam(PvpBattleType mode)
    {
        UIManager.Instance.Push(UITYPE.UI_PvpMain);
        GameCommon.OpenFormation(new(mode == PvpBattleType.ThreeBattle ? ForMationType.Pvp3V3 : ForMationType.Pvp));
    }

    static void AskForTeam(string reason, PvpBattleType mode)
    {
        SetTeam(mode);
        GameCommon.Refuse(reason);
    }
}
