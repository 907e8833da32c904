using Client.Api;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules;

/// <summary>What heroes have gathered in a cell of the explore grid, or in a dream.</summary>
/// <param name="Most">What there will be when they have worked for twelve hours.</param>
public readonly record struct Harvest(int Count, int Most)
{
    public const int FullAfterSeconds = ACommonUtils.FullAfterSeconds;

    const int Contested = 1;

    public bool IsFull => Most > 0 && Count >= Most;

    /// <summary>The cells where heroes are at work.</summary>
    public static List<ExploreInfo> Running => AClientApis.myAvatar?.allExplores.FindAll(static cell => cell is { startTime: > 0, lHeroes.Count: > 0 }) ?? [];

    /// <summary>A better place among those who contest a cell brings more.</summary>
    public static float ShareOf(int rank) => GameTables.Current.ExploreRankMulti.GetElement(rank) is { Multi: var percent } ? percent / 100f : 1;

    public static Harvest OfDream(ExploreInfo dream) =>
        dream.startTime <= 0 ? default : new(ACommonUtils.ExploreCanGatherResourceCount(miners: 1, dream.startTime, dream.soulMineMaxCount, heroes: 1, multiplier: 1), dream.soulMineMaxCount);

    public static Harvest Of(ExploreInfo cell)
    {
        var heroes = cell.lHeroes?.Count(DataManager.Instance.heroTeamData.havaHeroList.ContainsKey) ?? 0;
        if (heroes == 0 || cell.startTime <= 0 || GameTables.Current.ExploreData.GetElement(cell.dataID) is not { } place)
            return default;
        var share = cell.type == Contested ? ShareOf(cell.rank) : 1;
        return new(
            ACommonUtils.ExploreCanGatherResourceCount(place.minerMaxCount, cell.startTime, place.resourceMaxCount1, heroes, share),
            ACommonUtils.Gathered(FullAfterSeconds + 1, place.minerMaxCount, place.resourceMaxCount1, heroes, share));
    }
}
