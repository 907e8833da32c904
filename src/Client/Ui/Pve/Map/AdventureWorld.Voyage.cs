using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

// The sea that the guild sails together, stop after stop.
public sealed partial class AdventureWorld
{
    /// <summary>The guild's own sea; its lanterns follow those of all others.</summary>
    Sea GuildSea => seas[^1];

    static List<StageRun> Stops => [.. GameTables.Current.PVEMap.Where(static row => row.Type == (int)StageMapType.GuildStage)
        .SelectMany(static chapter => GameTables.Current.RunsOf(StageMapType.GuildStage, chapter.ID, StageType.Explore))];

    /// <summary>Shows how far the guild has come.</summary>
    void ShowVoyage()
    {
        (Map, Current) = (StageMapType.GuildStage, null);
        var (last, reached) = (Stops.Count, NumberOf(Memory.guildLevelInfo?.levelID ?? 0));
        foreach (var lantern in stageLanterns)
            lantern.SetData(null, isBoss: false, isNext: false);
        for (var stop = 1; stop <= last; stop++)
            Stop(stop)?.SetData(stop < reached ? LanternLight.Won : stop == reached ? LanternLight.Next : LanternLight.Dark, isBoss: stop == last);
        Enter(GuildSea);
        ShowLastStage();
        activeBarriers.SetData(ChaptersOfMap.First().ID);
    }

    /// <summary>The number of the stop at which a stage lies, or to which it leads; 0 for none.</summary>
    static int NumberOf(int stage) => Stops.FindIndex(stop => stop.Closing == stage || stop.Way.Contains(stage)) + 1;

    StageLantern? StopOf(int stage) => Stop(NumberOf(stage));

    StageLantern? Stop(int number) => stageLanterns.Where(lantern => lantern.Node.GetAbove<Sea>() == GuildSea).ElementAtOrDefault(number - 1);
}
