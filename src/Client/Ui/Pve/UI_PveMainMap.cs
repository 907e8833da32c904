using Client.Battle.Flow;
using Shared.Tables;

namespace Client.Ui.Pve;

public sealed partial class UI_PveMainMap : UIBase
{
    /// <summary>What to show first; -1 for wherever the player is.</summary>
    public (StageMapType Map, int Chapter, int Stage, StageType Tier) Target { get; private set; } = (StageMapType.PveStage, -1, -1, StageType.Explore);

    /// <summary>Handed on to the battle when the player came here for an item.</summary>
    public BattleGetItemInfo? returnItemInfo { get; set; }

    public void SetMapStageType(StageMapType map, int chapter, int stage, StageType tier) => Target = (map, chapter, stage, tier);
}
