using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

// The sea that the guild sails together, stop after stop.
public sealed partial class AdventureWorld
{
    /// <summary>The guild's own sea; its lanterns follow those of all others.</summary>
    Sea GuildSea => seas[^1];

    List<int> Stops => [.. GameTables.Current.PVEMap.Where(static row => row.Type == (int)StageMapType.GuildStage)
        .SelectMany(static chapter => GameTables.Current.RunsOf(StageMapType.GuildStage, chapter.ID, StageType.Explore)).Select(static run => run.Closing)];

    /// <summary>Shows how far the guild has come.</summary>
    void ShowVoyage()
    {
        (Map, Current) = (StageMapType.GuildStage, null);
        var (stops, reached) = (Stops, Memory.guildLevelInfo?.levelID ?? 0);
        foreach (var lantern in stageLanterns)
            lantern.SetData(null, isBoss: false, isNext: false);
        foreach (var stop in stops)
            StopOf(stop)?.SetData(stop < reached ? LanternLight.Won : stop == reached ? LanternLight.Next : LanternLight.Dark, isBoss: stop == stops[^1]);
        Enter(GuildSea);
        ShowLastStage();
        activeBarriers.SetData(ChaptersOfMap.First().ID);
    }

    StageLantern? StopOf(int stage) =>
        Stops.IndexOf(stage) is >= 0 and var place ? stageLanterns.Where(lantern => lantern.Node.GetAbove<Sea>() == GuildSea).ElementAtOrDefault(place) : null;
}
