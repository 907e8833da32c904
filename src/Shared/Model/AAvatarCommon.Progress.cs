using Shared.Tables;

namespace Shared.Model;

// How far the avatar has come in activities, dungeons and the expedition.
public abstract partial class AAvatarCommon
{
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

    /// <summary>Only the records of the tower are kept.</summary>
    public OrderedDictionary<EActivity, AActivityDataBase> dActivityData
    {
        get
        {
            var records = new OrderedDictionary<EActivity, AActivityDataBase>();
            foreach (var entry in GetStringParamValue(ParamNameDefs.ActivityData).Split('|'))
            {
                // Only the first "-" separates: counters may be negative.
                if (entry.Split('-', 2) is not [var kind, var text] || (EActivity)PackedText.Int(kind) != EActivity.Tower)
                    continue;
                var record = new AActivityData4();
                record.InitFromString(text);
                record.id = (int)EActivity.Tower;
                records[EActivity.Tower] = record;
            }

            return records;
        }
    }

    public int GetActivity4Param(string name) =>
        dActivityData.GetValueOrDefault(EActivity.Tower) is AActivityData4 record ? record.OnGetParam(name) : 0;

    public void SetActivity4Param(string name, int value)
    {
        var records = dActivityData;
        var record = records.GetValueOrDefault(EActivity.Tower) as AActivityData4 ?? new();
        record.OnSetParam(name, value);
        records[EActivity.Tower] = record;
        SaveToActivityData(records);
    }

    public void SaveToActivityData(OrderedDictionary<EActivity, AActivityDataBase> records) =>
        SetParamValue(ParamNameDefs.ActivityData, PackedText.Join(records.Select(record => $"{(int)record.Key}-{record.Value.FormatToString()}"), '|'), false);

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
