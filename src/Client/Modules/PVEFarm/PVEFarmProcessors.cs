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
        Listen(UEvents.EnterFarmEvent, EnterLevelCb);
        Listen(UEvents.EndFarmEvent, static _ => PveProcessors.ShowResult(SceneType.PveFarm, SceneType.PveTrainingGround));
        Listen(UEvents.RushFarmEvent, OnRushFarmEvent);
    }

    static void EnterLevelCb(EventBase data)
    {
        if (data.eventValues is not [GCEnterFarmResult.EResult result, ItemInfo reward, bool hasExtra])
            return;
        var scenes = SceneManager.Instance;
        if (result != GCEnterFarmResult.EResult.Success)
            Refuse(result);
        else if (GameTables.Current.PVEStageFarmEndless.Contains(scenes.stageId))
            scenes.StartPveFarmTrainingGroundBattle([reward], hasExtra);
        else
            scenes.StartPveFarmBattle([reward], hasExtra);
    }

    static void OnRushFarmEvent(EventBase data)
    {
        if (data.eventValues is not [GCEnterFarmResult.EResult result, List<ItemInfo> rewards])
            return;
        if (result != GCEnterFarmResult.EResult.Success)
            Refuse(result);
        else
            GameCommon.ShowSweep([], rewards);
    }

    static void Refuse(GCEnterFarmResult.EResult result)
    {
        if (result == GCEnterFarmResult.EResult.NotEnoughEnergy)
            GameCommon.ShowBuyResourceWindow(ResourceType.Stamina);
        else
            PveProcessors.Refuse(result switch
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
