using Client.Ui.Pve;
using Shared.Net.Packets;

namespace Client.Modules.Pvp;

public sealed class PvpProcessors(Module module) : Processor(module)
{
    protected override void OnInit() => Listen<GetRankEvent>(GetRankCb);

    /// <summary>Whoever asks for a single place asks for the strongest player; lists belong to the screens that show them.</summary>
    static void GetRankCb(GetRankEvent answer)
    {
        if (answer is not { rankType: ERankType.TotalRank, lRanks: [var first] })
            return;
        DataManager.Instance.pveStageData.pktArenaInfo = first;
        DataManager.Instance.buildData.GetBuildingScript((int)BuildingType.Fortune)?.FortuneUpdate();
    }
}
