using Client.Battle.Modes;
using Shared.Net.Packets;

namespace Client.Modules.PVEFarm;

/// <summary>Begins the fights of farms and training grounds, and shows what a sweep of them has brought.</summary>
public sealed class PVEFarmProcessors(Module module) : Processor(module)
{
    protected override void OnInit()
    {
        Listen<EnterFarmEvent>(EnterLevelCb);
        Listen<RushFarmEvent>(OnRushFarmEvent);
    }

    static void EnterLevelCb(EnterFarmEvent answer)
    {
        if (answer.eResult != GCEnterFarmResult.EResult.Success)
            Refuse(answer.eResult);
        else
            SceneManager.Instance.Admit<FarmRequest>(farm => farm with { Finds = answer.reward is { } find ? [find] : [], HasExtraRewards = answer.HasExtraRewards });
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
