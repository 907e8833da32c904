using Shared.Net.Packets;
using Shared.Tables;

namespace Shared.Model;

// How far the avatar has come in stages, activities, dungeons and the expedition.
public partial class AAvatarCommon
{
    // Activities keep one record each, "kind-name:value,name:value"; the tower's kind is 4.
    const string TowerRecord = "4-";

    /// <summary>One endless dungeon; its text is "id,stage,star:star:star".</summary>
    public sealed class DungeonData
    {
        public int ID { get; set; }
        public int stage { get; set; }
        public List<int> stars { get; } = [];

        public static DungeonData? FromString(string text)
        {
            if (text.Split(',') is not [var id, var stage, var stars])
                return null;

            var dungeon = new DungeonData { ID = PackedText.Int(id), stage = PackedText.Int(stage) };
            dungeon.stars.AddRange(stars.Split(':').TakeWhile(star => star.Length > 0).Select(PackedText.Int));
            return dungeon;
        }

        public override string ToString() => $"{ID},{stage},{PackedText.Join(stars, ':')}";
    }

    /// <summary>What the avatar has done at a stage; null before the first victory, and where nobody keeps such records.</summary>
    public virtual PktLevelInfo? GetLevelInfo(int id) => null;

    /// <summary>The same for a cell of the explore grid.</summary>
    public virtual ExploreInfo? OnGetExploreInfo(int id) => null;

    /// <summary>The stage to play next: the first open one, else the end of the chain, else its start.</summary>
    public ZOR_Data_PVEStage? OnGetLastPveStage(int stageType)
    {
        ZOR_Data_PVEStage? start = null;
        foreach (var stage in rules.Items.OnGetTypedPveStages(stageType))
        {
            var isStart = stage.ParentStageID == int.MaxValue;
            var isOpen = GetLevelInfo(stage.ID) is null && (isStart || GetLevelInfo(stage.ParentStageID) is not null);
            if (isOpen || stage.NextStageId == int.MaxValue)
                return stage;
            if (isStart)
                start = stage;
        }

        return start;
    }

    /// <summary>A page of the explore grid opens once every cell of the page before it is cleared.</summary>
    public bool ExploreCanEnterPage(int page) => page <= 1 || rules.Tables.ExploreData
        .Where(cell => cell.y == page - 1 && cell is { accessable: 1, x: > 0 and <= InitValueDefs.MaxExploreCountPerPage }).All(cell => IsExplored(cell.ID));

    /// <summary>Cells begin a page, or lie beside one that is cleared.</summary>
    public bool CanExplore(ZOR_Data_ExploreData cell) => !IsExplored(cell.ID)
        && (cell.start != 0 || ExploreCells.Around(cell.ID).Any(other => IsExplored(other) && rules.Tables.ExploreData.GetElement(other)?.y == cell.y))
        && ExploreCanEnterPage(cell.y);

    public bool IsExplored(int cell) => OnGetExploreInfo(cell) is { isThrough: 1 };

    /// <summary>A named counter of the tower.</summary>
    public int GetActivity4Param(string name) => TowerCounters.GetValueOrDefault(name);

    public void SetActivity4Param(string name, int value)
    {
        var counters = TowerCounters;
        counters[name] = value;
        var others = GetStringParamValue(ParamNameDefs.ActivityData).Split('|')
            .Where(record => record.Length > 0 && !record.StartsWith(TowerRecord, StringComparison.Ordinal));
        SetParamValue(ParamNameDefs.ActivityData, PackedText.Join([.. others, TowerRecord + PackedText.JoinPairs(counters, ':')], '|'), false);
    }

    OrderedDictionary<string, int> TowerCounters
    {
        get
        {
            var counters = new OrderedDictionary<string, int>();
            if (Array.Find(GetStringParamValue(ParamNameDefs.ActivityData).Split('|'), record => record.StartsWith(TowerRecord, StringComparison.Ordinal)) is { } text)
                foreach (var (name, value) in PackedText.Pairs(text[TowerRecord.Length..], ':'))
                    counters[name] = PackedText.Int(value);
            return counters;
        }
    }

    /// <summary>The endless dungeons that still exist.</summary>
    public OrderedDictionary<int, DungeonData> dDungeonDatas
    {
        get
        {
            var dungeons = new OrderedDictionary<int, DungeonData>();
            foreach (var text in GetStringParamValue(ParamNameDefs.DungeonDatas).Split('|'))
                if (DungeonData.FromString(text) is { } dungeon && rules.Tables.EndlessDoungon.Contains(dungeon.ID))
                    dungeons[dungeon.ID] = dungeon;
            return dungeons;
        }
    }

    public void SaveDungeonDatas(OrderedDictionary<int, DungeonData> dungeons) =>
        SetParamValue(ParamNameDefs.DungeonDatas, PackedText.Join(dungeons.Values, '|'), false);

    /// <summary>The expedition points from the start to the last one.</summary>
    public List<int> lYuanzhengPath
    {
        get
        {
            var points = dYuanzhengPaths.Keys.ToList();
            var last = points.IndexOf(InitValueDefs.YuanZhengInfoCount - 1);
            return last < 0 ? points : points[..(last + 1)];
        }
    }

    /// <summary>The points that can be reached from each expedition point.</summary>
    public OrderedDictionary<int, List<int>> dYuanzhengPaths
    {
        get
        {
            var paths = new OrderedDictionary<int, List<int>>();
            foreach (var (root, steps) in PackedText.Pairs(GetStringParamValue(ParamNameDefs.YuanzhengPaths), ':', '|'))
                paths[PackedText.Int(root)] = [.. PackedText.Ints(steps)];
            return paths;
        }
    }

    public List<int> lYuanzhengClearedEnemies =>
        [.. PackedText.Ints(GetStringParamValue(ParamNameDefs.YuanzhengClearedEnemies)).Where(enemy => enemy != -1)];

    /// <summary>What is left of the heroes that fought in the expedition.</summary>
    public OrderedDictionary<int, int> dYuanZhengHeroLastHps
    {
        get
        {
            var hps = new OrderedDictionary<int, int>();
            foreach (var (hero, hp) in PackedText.Pairs(GetStringParamValue(ParamNameDefs.YuanZhengHeroLastHps), '='))
                hps.TryAdd(PackedText.Int(hero), Math.Max(PackedText.Int(hp), 0));
            return hps;
        }
    }

    public void SetYuanZhengHeroLastHp(IEnumerable<KeyValuePair<int, int>> pairs)
    {
        var hps = dYuanZhengHeroLastHps;
        foreach (var (hero, hp) in pairs)
            hps[hero] = hp;
        YuanZhengHeroLastHps = PackedText.JoinPairs(hps, '=');
    }

    public void ClearTraingingHeroLastHp() => YuanZhengHeroLastHps = "";

    /// <summary>For each hero of the expedition the cool-downs of its skills.</summary>
    public OrderedDictionary<int, OrderedDictionary<int, int>> dYuanZhengHeroLastCds
    {
        get
        {
            var heroes = new OrderedDictionary<int, OrderedDictionary<int, int>>();
            foreach (var (hero, text) in PackedText.Pairs(GetStringParamValue(ParamNameDefs.YuanZhengHeroLastCds), ':'))
            {
                if (PackedText.Int(hero) <= 0)
                    continue;
                var coolDowns = heroes[PackedText.Int(hero)] = [];
                foreach (var (skill, coolDown) in PackedText.Pairs(text, '-', '|'))
                    if (PackedText.Int(skill) > 0)
                        coolDowns[PackedText.Int(skill)] = PackedText.Int(coolDown);
            }

            return heroes;
        }
    }

    public void OnSetYuanzhengLastCds(OrderedDictionary<int, OrderedDictionary<int, int>> heroes) =>
        SetParamValue(ParamNameDefs.YuanZhengHeroLastCds, PackedText.Join(heroes.Select(hero => $"{hero.Key}:{PackedText.JoinPairs(hero.Value, '-', '|')}")), false);

    public void ClearTraingingHeroLastCds() => SetParamValue(ParamNameDefs.YuanZhengHeroLastCds, "", false);
}
