/*
 * Lets callers treat rows of both farm tables alike; each row class meets the interface with its
 * own members, except the boost reward, which the two tables hold under different names.
 */
using System.Collections.Immutable;
using Shared.Util;

namespace Shared.Tables;

/// <summary>What farm stages and training grounds have in common; their ids form one space.</summary>
public interface IFarmRow
{
    int id { get; }
    int farmType { get; }
    int difficulty { get; }
    int ParentStageID { get; }
    int EnterEnergy { get; }
    int WinEnergy { get; }
    int SucExp { get; }
    int SucHeroExp { get; }
    int reward { get; }
    int RandomItemMin { get; }
    int RandomItemMax { get; }
    ImmutableArray<int> validTimes { get; }
    ImmutableArray<Int2> extraRewards { get; }
    int BoostReward { get; }
}

public partial class ZOR_Data_PVEStageFarm : IFarmRow
{
    /// <summary>
    /// Explicit, so it is reached only through IFarmRow.
    /// </summary>
    int IFarmRow.BoostReward => DailyBoostAmount;
}

public partial class ZOR_Data_PVEStageFarmEndless : IFarmRow
{
    int IFarmRow.BoostReward => DailyBoostMultipler;
}
