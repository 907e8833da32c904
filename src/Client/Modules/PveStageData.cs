using Client.Api;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules;

/// <summary>What the client knows of stages and rankings.</summary>
public sealed class PveStageData
{
    /// <summary>The first of the ranking of all players; the city's arena honours them.</summary>
    public RankInfo? pktArenaInfo { get; set; }

    /// <summary>Where the guild stands on its own map.</summary>
    public GCGuildLevelInfo? guildLevelInfo { get; set; }

    /// <summary>The guild that was challenged last, and the old duel that is seen again.</summary>
    public GCGuildInfo? LastguildBattleInfo { get; set; }
    public GCGuildChallengeHistory? lastGuildChallengeHistory { get; set; }

    /// <summary>The map that was shown last, and the rounds that were.</summary>
    public StageMapType lastStageMapType { get; set; }
    public StageType lastStageType { get; set; } = StageType.Explore;
    public StageType lastReplicaStageType { get; set; } = StageType.Explore;

    /// <summary>What was swept last: only some battles are paid with a bonus.</summary>
    public SceneType sweepSceneType { get; set; }

    /// <summary>The stars by stage that the player has seen on the map, so that it celebrates each only once. Null before it was shown.</summary>
    public Dictionary<int, int>? SeenStars { get; set; }

    /// <summary>What was told in battles. Whoever tries one again does not hear it again.</summary>
    public HashSet<int> HeardStories { get; } = [];

    /// <summary>Chapters whose mist the player has seen draw away.</summary>
    public HashSet<int> SeenChapters { get; } = [];
}

/// <summary>An entry of a chapter's list: stages on the way, and the one that ends it.</summary>
public sealed record StageRun(IReadOnlyList<int> Way, int Closing);

/// <summary>How stages make up chapters with three rounds, and how far the player is in them.</summary>
public static class Chapters
{
    public const int AllStars = 3;
    const int OnTheWay = 1, Closing = 2;
    const int FirstStage = 100, ChapterStep = 1000, RoundStep = 100_000;

    static AAvatarClient? Avatar => AClientApis.myAvatar;

    /// <summary>What a round of a line is called in the table of stages.</summary>
    public static int TypeOf(StageMapType map, StageType round) => round is < StageType.Explore or > StageType.Nightmare ? (int)round : (int)round + map switch
    {
        StageMapType.SecondaryLineOne => 3,
        StageMapType.SecondaryLineTwo => 6,
        StageMapType.SecondaryLineThree => 9,
        StageMapType.ActivityStage => 109,
        _ => 0,
    };

    /// <summary>What players call a stage: "4-2" in the story; a tale is a single chapter.</summary>
    public static string NumberOf(ZOR_Data_PVEStage stage) =>
        stage.StageType <= (int)StageType.Nightmare ? $"{stage.ChapterI % 100 + 1}-{stage.StageId}" : $"{stage.StageId}";

    /// <summary>How many of the fights are won that an entry of the map takes, once there is something to tell.</summary>
    public static string ProgressOf(ZOR_Data_PVEStage stage)
    {
        var fights = GameTables.Current.PVEStage.Where(row => row.ChapterI == stage.ChapterI && row.StageType == stage.StageType && row.StagePosition == stage.StagePosition).ToList();
        var won = fights.Count(static row => Avatar?.GetLevelInfo(row.ID) is not null);
        return won > 0 && won < fights.Count ? GameCommon.Format("Map_Won", won, fights.Count) : "";
    }

    public static List<StageRun> RunsOf(StageMapType map, int chapter, StageType round)
    {
        var runs = new List<StageRun>();
        var way = new List<int>();
        for (var id = ((int)round - 1) * RoundStep + chapter * ChapterStep + FirstStage; GroupOf(map, id) is { } group; id++)
            if (group == OnTheWay)
                way.Add(id);
            else if (group == Closing)
            {
                runs.Add(new(way, id));
                way = [];
            }

        return runs;
    }

    /// <summary>Every entry of a round was won with so many stars. A round without stages never is.</summary>
    public static bool IsComplete(int chapter, StageType round, int stars) =>
        RunsOf(StageMapType.PveStage, chapter, round) is { Count: > 0 } runs && runs.All(run => Avatar?.GetLevelInfo(run.Closing) is { } record && record.levelStar >= stars);

    public static int StarsOf(IEnumerable<StageRun> runs) => runs.Sum(static run => Avatar?.GetLevelInfo(run.Closing)?.levelStar ?? 0);

    /// <summary>A box waits for the player.</summary>
    /// <param name="chapter">Where; null for anywhere.</param>
    public static bool HasFullBox(int? chapter = null)
    {
        if (Avatar is not { } avatar)
            return false;
        var stars = GameTables.Current.PVEStage.Where(static stage => stage.StageGroup == Closing).GroupBy(static stage => (stage.ChapterI, stage.StageType))
            .ToDictionary(static round => round.Key, round => round.Sum(stage => avatar.GetLevelInfo(stage.ID)?.levelStar ?? 0));
        return GameTables.Current.PVEStarRewards.Any(box => (chapter is null || box.ChapterId == chapter) &&
            stars.GetValueOrDefault((box.ChapterId, box.StageType)) >= box.starNumber && avatar.GetPVEStarRewardInfo(box.ID) is not { receivedRewards: 1 });
    }

    /// <summary>Earlier chapters are won, and the player's level is high enough.</summary>
    public static bool IsOpen(ZOR_Data_PVEMap chapter) =>
        (TABLE.IsInvalid(chapter.OpenLevel) || (Avatar?.Level ?? 1) >= chapter.OpenLevel) && chapter.ParentChapterID.All(static parent => IsComplete(parent, StageType.Explore, 0));

    /// <summary>Monsters of each wave that has any, the bosses first.</summary>
    public static List<IReadOnlyList<int>> WavesOf(ZOR_Data_PVEStage stage) =>
    [
        .. new[] { (stage.SceneOneBoosIds, stage.SceneOneEnemyIds), (stage.SceneTwoBoosIds, stage.SceneTwoEnemyIds), (stage.SceneThreeBoosIds, stage.SceneThreeEnemyIds) }
            .Select(static wave => (IReadOnlyList<int>)[.. wave.Item1.Concat(wave.Item2).Select(static enemy => enemy.field2).Where(static id => GameTables.Current.PVEMonster.Contains(id))])
            .Where(static wave => wave.Count > 0),
    ];

    static int? GroupOf(StageMapType map, int id) =>
        map == StageMapType.GuildStage ? GameTables.Current.GuildPVEStage.GetElement(id)?.StageGroup : GameTables.Current.PVEStage.GetElement(id)?.StageGroup;
}
