using Client.Modules.Pve;
using Client.Ui.Pve;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules.PVEFarm;

/// <summary>The same for farms and training grounds, and what a sweep of them has brought.</summary>
public sealed class PVEFarmProcessors(Module module) : Processor(module)
{
    protected override void OnInit()
    {
        Listen<EnterFarmEvent>(EnterLevelCb);
        Listen<EndFarmEvent>(static _ => PveProcessors.ShowResult(SceneType.PveFarm, SceneType.PveTrainingGround));
        Listen<RushFarmEvent>(OnRushFarmEvent);
    }

    static void EnterLevelCb(EnterFarmEvent answer)
    {
        var scenes = SceneManager.Instance;
        List<ItemInfo> rewards = answer.reward is { } reward ? [reward] : [];
        if (answer.eResult != GCEnterFarmResult.EResult.Success)
            Refuse(answer.eResult);
        else if (GameTables.Current.PVEStageFarmEndless.Contains(scenes.stageId))
            scenes.StartPveFarmTrainingGroundBattle(rewards, answer.HasExtraRewards);
        else
            scenes.StartPveFarmBattle(rewards, answer.HasExtraRewards);
    }

    static void OnRushFarmEvent(RushFarmEvent answer)
    {
        if (answer.eResult != GCEnterFarmResult.EResult.Success)
            Refuse(answer.eResult);
        else
            GameCommon.ShowSweep([], answer.lRewares);
    }

    static void Refuse(GCEnterFarmResult.EResult result)
    {
        if (result == GCEnterFarmResult.EResult.NotEnoughEnergy)
            GameCommon.ShowBuyResourceWindow(ResourceType.Stamina);
        else
            GameCommon.Refuse(result switch
            {
                GCEnterFarmResult.EResult.LowLevel => "PveFarm_LowLevel",
                GCEnterFarmResult.EResult.PreStageNotThrough => "PveMap_NotOpened",
                GCEnterFarmResult.EResult.NotValidDay => "PveFarm_NotOpenToday",
                GCEnterFarmResult.EResult.NotThrough => "CommonNotThrough",
                GCEnterFarmResult.EResult.NotEnoughTicket => "CommonNotEnoughTicket",
                _ => "PvpDekaronNotEnough",
            });
    }
}
