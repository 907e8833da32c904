using Shared.Tables;

namespace Shared.Model;

/// <summary>An entry of a chapter's list: stages on the way, and the one that ends it.</summary>
public sealed record StageRun(IReadOnlyList<int> Way, int Closing);

/// <summary>How stages make up chapters with three rounds, and what opens them. The client shows by the same rules by which the server lets players in.</summary>
public static class Chapters
{
    public const int AllStars = 3;

    /// <summary>Groups of stages: those that lead to the end of an entry, and those that end it.</summary>
    public const int OnTheWay = 1, Closing = 2;

    const int FirstStage = 100, ChapterStep = 1000, RoundStep = 100_000;

    /// <summary>What a round of a line is called in the table of stages.</summary>
    public static int TypeOf(StageMapType map, StageType round) => round is < StageType.Explore or > StageType.Nightmare ? (int)round : (int)round + map switch
    {
        StageMapType.SecondaryLineOne => 3,
        StageMapType.SecondaryLineTwo => 6,
        StageMapType.SecondaryLineThree => 9,
        StageMapType.ActivityStage => 109,
        _ => 0,
    };

    /// <summary>The round of a stage, whichever line it belongs to.</summary>
    public static StageType RoundOf(int type) => (StageType)type switch
    {
        > StageType.Nightmare and <= StageType.SecondaryLineThreeNightmare => (StageType)((type - 1) % 3 + 1),
        >= StageType.ActivityExplore and <= StageType.ActivityNightmare => StageType.Explore + (type - (int)StageType.ActivityExplore),
        var round => round,
    };

    /// <summary>What players call a stage: "4-2" in the story; a tale is a single chapter.</summary>
    public static string NumberOf(ZOR_Data_PVEStage stage) =>
        stage.StageType <= (int)StageType.Nightmare ? $"{stage.ChapterI % 100 + 1}-{stage.StageId}" : $"{stage.StageId}";

    extension(GameTables tables)
    {
        public List<StageRun> RunsOf(StageMapType map, int chapter, StageType round)
        {
            var runs = new List<StageRun>();
            var way = new List<int>();
            for (var id = ((int)round - 1) * RoundStep + chapter * ChapterStep + FirstStage; GroupOf(id) is { } group; id++)
                if (group == OnTheWay)
                    way.Add(id);
                else if (group == Closing)
                {
                    runs.Add(new(way, id));
                    way = [];
                }

            return runs;

            int? GroupOf(int id) => map == StageMapType.GuildStage ? tables.GuildPVEStage.GetElement(id)?.StageGroup : tables.PVEStage.GetElement(id)?.StageGroup;
        }
    }

    extension(AAvatarCommon avatar)
    {
        /// <summary>Every entry of a round was won with so many stars. A round without stages never is.</summary>
        public bool IsComplete(int chapter, StageType round, int stars) =>
            avatar.Rules.Tables.RunsOf(StageMapType.PveStage, chapter, round) is { Count: > 0 } runs && runs.TrueForAll(run => avatar.GetLevelInfo(run.Closing)?.levelStar >= stars);

        public int StarsOf(IEnumerable<StageRun> runs) => runs.Sum(run => avatar.GetLevelInfo(run.Closing)?.levelStar ?? 0);

        /// <summary>How often a day the avatar may buy the battles at a stage anew.</summary>
        public int MostBought(ZOR_Data_PVEStage stage) => RoundOf(stage.StageType) switch
        {
            StageType.Explore => avatar.vipData.normalStageReplay,
            StageType.Recruit => avatar.vipData.advanceStageReplay,
            _ => avatar.vipData.nightmareStageReplay,
        };

        /// <summary>The stars of its round fill a chest.</summary>
        public bool IsFull(ZOR_Data_PVEStarRewards chest) => avatar.Rules.Items
            .OnGetTypedPveStages(TypeOf((StageMapType)(avatar.Rules.Tables.PVEMap.GetElement(chest.ChapterId)?.Type ?? 0), RoundOf(chest.StageType)))
            .Where(stage => stage.ChapterI == chest.ChapterId && stage.StageGroup == Closing).Sum(stage => avatar.GetLevelInfo(stage.ID)?.levelStar ?? 0) >= chest.starNumber;

        /// <summary>The chapters before it are won.</summary>
        public bool IsReached(ZOR_Data_PVEMap chapter) => chapter.ParentChapterID.All(parent => avatar.IsComplete(parent, StageType.Explore, 0));

        /// <summary>It is reached, and the avatar's level is high enough. Those of the festival end with it.</summary>
        public bool IsOpen(ZOR_Data_PVEMap chapter) => (TABLE.IsInvalid(chapter.OpenLevel) || avatar.Level >= chapter.OpenLevel) && avatar.IsReached(chapter)
            && (chapter.Type != (int)StageMapType.ActivityStage || avatar.IsFestivalOn);

        /// <summary>A round opens with every star of the one before, chapter by chapter.</summary>
        public bool IsOpen(ZOR_Data_PVEMap chapter, StageType round) => round == StageType.Explore
            || avatar.IsComplete(chapter.ID, round - 1, AllStars)
            && (avatar.OnGetLastPveStage(TypeOf((StageMapType)chapter.Type, round)) is not { } next || next.ChapterI >= chapter.ID);

        /// <summary>The stage before it is won, and its round and chapter are open.</summary>
        public bool IsOpen(ZOR_Data_PVEStage stage) => (TABLE.IsInvalid(stage.ParentStageID) || avatar.GetLevelInfo(stage.ParentStageID) is not null)
            && avatar.Rules.Tables.PVEMap.GetElement(stage.ChapterI) is { enable: not 0 } chapter && avatar.IsOpen(chapter) && avatar.IsOpen(chapter, RoundOf(stage.StageType));
    }
}
