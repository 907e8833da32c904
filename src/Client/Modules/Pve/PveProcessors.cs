using Client.Api;
using Client.Battle.Modes;
using Client.Battle.Results;
using Client.Ui.Social;
using Engine.Motion;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Modules.Pve;

/// <summary>Begins the fights that the server has granted.</summary>
public sealed class PveProcessors(Module module) : Processor(module)
{
    static SceneManager Scenes => SceneManager.Instance;

    protected override void OnInit()
    {
        Listen<EnterLevelEvent>(EnterLevelCb);
        Listen<EnterWorldEventEvent>(OnEnterWorldEventEvent);
        Listen<EnterGuildLevelEvent>(EnterGuildLevelCb);
        Listen<GuildChallengeEvent>(GuildChallengeCb);
        Listen<GuildChallengeReplayEvent>(static answer => ShowDuel(answer.lResults, type: 2));
        Listen<CmdEnterTower>(OnCmdEnterTower);
        Listen<CmdEnterDungeon>(OnCmdEnterDungeon);
        Listen<LevelInfoUpdateEvent>(static _ => RedTipsManager.Instance.RefreshStarBoxes());
        Listen<PVEStarRewardInfoUpdateEvent>(static _ => RedTipsManager.Instance.RefreshStarBoxes());
    }

    static void EnterLevelCb(EnterLevelEvent answer)
    {
        if (answer.eResult == GCEnterLevelResult.EResult.Success)
            Scenes.StartBattle(new StageBattle(answer.levelID, answer.lDrops));
        else
            GameCommon.Refuse(answer.eResult switch
            {
                GCEnterLevelResult.EResult.PreLevelLocked => "PveMap_NotOpened",
                GCEnterLevelResult.EResult.WrongTeam => "PveStage_WrongTeam",
                _ => "PvpDekaronNotEnough",
            });
    }

    /// <summary>Of several battles the last one is shown.</summary>
    static void EnterGuildLevelCb(EnterGuildLevelEvent answer)
    {
        if (answer is { eResult: GCEnterGuildLevelResult.EResult.Success, results: [.., var last] })
            Scenes.Admit<GuildStageReplay>(battle => battle with { Fights = [last] });
        else
            GameCommon.Refuse(AClientApis.myAvatar switch
            {
                { IsInGuild: false } => "Guild_SentAway",
                { DailyGuildEnterLevelCount: < InitValueDefs.DailyGuildEnterLevelMaxCount } => "Guild_StageWon",
                _ => "Guild_VoyageOver",
            });
    }

    static void GuildChallengeCb(GuildChallengeEvent answer)
    {
        if (answer.eResult != GCGuildChallengeResult.EResult.Success)
        {
            GameCommon.Refuse(answer.eResult switch
            {
                GCGuildChallengeResult.EResult.InCold => "PvpCdTimeTip",
                GCGuildChallengeResult.EResult.NotSetQueue when AClientApis.myAvatar?.myGuildInfo is { lQueue1Heroes.Count: > 0 } => "GuildStartBattleErrorTargetNotSetQueue",
                GCGuildChallengeResult.EResult.NotSetQueue => "GuildStartBattleErrorNotSetQueue",
                _ => "GuildStartBattleErrorNotEnoughGuildFund",
            });
            return;
        }

        var isWon = answer.winSide == (int)BATTLE_SIDE.A;
        UIManager.Instance.Open<UI_BattleVictory>(panel =>
        {
            if (isWon)
                panel.SetVictory();
            else
                panel.SetDefeated();
        });
        CoroutineManagerMonoBehaviour.DoCoroutine(ShowGuildBattleResult(isWon, answer.fundChange, answer.lResults));
    }

    /// <summary>First the word, then what the guild has won, then the fights.</summary>
    static IEnumerator<Wait> ShowGuildBattleResult(bool isWon, int fundChange, List<GCPVPBattleResult> results)
    {
        yield return Wait.Until(static () => !UIManager.Instance.IsOpen(UITYPE.UI_BattleVictory));
        if (isWon)
        {
            UIManager.Instance.Open<UI_BoxRewardPreview>(panel => panel.SetData([new Int2((int)ResourceType.GuildReservefund, fundChange)]));
            while (UIManager.Instance.IsOpen(UITYPE.UI_BoxRewardPreview))
                yield return Wait.NextFrame;
        }

        ShowDuel(results, type: 1);
    }

    static void ShowDuel(List<GCPVPBattleResult> results, int type)
    {
        if (results.Count > 0)
            UIManager.Instance.Open<UI_GuildBattleSettlementPanel>(panel => panel.SetData(results, type));
    }

    static void OnEnterWorldEventEvent(EnterWorldEventEvent answer)
    {
        if (answer.eResult == GCEnterWorldEventResult.EResult.Success)
            Scenes.StartBattle(new MapEventBattle(answer.eventID, answer.rewards));
        else
            GameCommon.Refuse(answer.eResult == GCEnterWorldEventResult.EResult.NotEnoughEnergy ? "GameCommon_InsufficientCurrency" : "Map_TooLate");
    }

    /// <summary>Where nobody waits, the server has not let the player in.</summary>
    static void OnCmdEnterTower(CmdEnterTower answer)
    {
        if (answer.monsters.Count > 0)
            Scenes.StartBattle(new TowerBattle(answer.monsters, answer.debuff));
        else
            GameCommon.Refuse("Tower_Closed");
    }

    static void OnCmdEnterDungeon(CmdEnterDungeon answer)
    {
        if (answer.monsters.Count > 0)
            Scenes.Admit<VoyageBattle>(leg => leg with { Monsters = answer.monsters, Burden = answer.debuff, Rewards = answer.lRewards });
        else
            GameCommon.Refuse("Map_TooLate");
    }
}
