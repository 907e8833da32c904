using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server.Mines;

/// <summary>A team at work in a mine. It finds gold or experience as time goes by, and others may rob it once it is no longer protected.</summary>
public sealed class AMiner
{
    const int GoldMine = InitValueDefs.ID_GOLD, ExpMine = InitValueDefs.ID_EXP, Book = 300001;
    const int GoldOfHero = 4000, GoldOfLevel = 20, GoldStepSeconds = 600, HourSeconds = 3600, LastMinute = 60;

    /// <summary>Diamonds by the hours of work, with the share of miners, in percent, who find no more than that.</summary>
    static readonly Dictionary<int, (int Below, int Count)[]> Diamonds = new()
    {
        [1] = [(50, 1), (80, 2), (90, 3), (100, 4)],
        [3] = [(20, 4), (70, 5), (90, 6), (100, 8)],
        [10] = [(20, 8), (70, 10), (90, 12), (100, 14)],
    };

    static readonly (int Below, int Count)[] Loot = [(50, 2), (75, 4), (90, 6), (100, 8)];

    /// <param name="startTime">Game time; 0 for now.</param>
    public AMiner(string ownerID, string ownerName, int minerDataID, int ownerLevel, long startTime, List<ItemInfo>? lLostItems, List<HeroInfo>? lHeroes)
    {
        (this.ownerID, this.ownerName, this.minerDataID, this.ownerLevel) = (ownerID, ownerName, minerDataID, ownerLevel);
        this.startTime = startTime == 0 ? ApiDateTime.SecondsFromBegin() : startTime;
        (this.lLostItems, this.lHeroes) = (lLostItems ?? [], lHeroes ?? []);
    }

    public AMiner(MinerInfo info) : this("", info.owernName, info.minerDataID, 0, info.minerStartTime, info.lLostItems, info.lDefenceHeroes) => ID = info.minerID;

    /// <summary>Lets the same player rob a miner again.</summary>
    public static bool InifiRob { get; set; }

    public int ID { get; set; }
    public string ownerID { get; }
    public string ownerName { get; }
    public int ownerLevel { get; }
    public int minerDataID { get; }
    public long startTime { get; }
    public List<HeroInfo> lHeroes { get; }
    public List<ItemInfo> lLostItems { get; }

    /// <summary>Who has robbed it, as often as they did.</summary>
    public List<string> lRobbers { get; private set; } = [];

    /// <summary>Health that is left after fights, by hero: the miner's own, and those of whoever robs it now.</summary>
    public Dictionary<int, int> dRobbedState { get; } = [];
    public Dictionary<int, int> dRobingState { get; } = [];

    public AMinerData? data => field ??= AMinerDataLoader.Instance.OnGetData(minerDataID);

    /// <summary>Of all heroes together, unless it was stored.</summary>
    public int TotalLevel { get => field < 1 ? lHeroes.Sum(static hero => hero.level) : field; set; }

    public int TotalFightPower => lHeroes.Sum(static hero => hero.fightPower);
    public int RobbedCount => lRobbers.Count;

    long Worked => ApiDateTime.SecondsFromBegin() - startTime;

    public int PastTime => (int)Math.Min(data?.lastSeconds ?? 0, Worked);
    public int LastTime => Math.Max((data?.lastSeconds ?? 0) - PastTime, 0);
    public bool CanReceive => data is not null && Worked >= data.lastSeconds;

    public int GoldPerHour => lHeroes.Count * GoldOfHero + TotalLevel * GoldOfLevel;

    /// <summary>Gold is weighed every ten minutes.</summary>
    public int CurGold => data?.minerType == GoldMine ? (int)((double)(PastTime / GoldStepSeconds * GoldStepSeconds) / HourSeconds * GoldPerHour) : 0;

    /// <summary>A robber may take more than there is yet.</summary>
    public int CurGoldWithoutLost => Math.Max(CurGold - lLostItems.Where(static item => item.contentID == GoldMine).Sum(static item => item.num), 0);

    public ItemInfo ExpPerHour => new()
    {
        contentID = Book,
        num = lHeroes.Sum(static hero => hero.level switch { <= 45 => 1, <= 55 => 2, <= 65 => 3, <= 100 => 4, _ => 0 }),
    };

    public List<ItemInfo> CurExps => data?.minerType == ExpMine ? [new() { contentID = Book, num = (int)((long)ExpPerHour.num * PastTime / HourSeconds) }] : [];

    /// <summary>Diamonds that a miner finds beside it; drawn anew with each look.</summary>
    public int MoneyCount => Draw(Diamonds.GetValueOrDefault(data?.lastHour ?? 0, []));

    public bool IfCanRob(string avatarID) => LastTime >= LastMinute && PastTime >= data!.protectSeconds && (InifiRob || !lRobbers.Contains(avatarID));

    /// <summary>What a robber takes away.</summary>
    /// <param name="bRealRob">False only looks.</param>
    public List<ItemInfo> DoRob(bool bRealRob)
    {
        var take = data?.minerType switch
        {
            GoldMine => new ItemInfo { contentID = GoldMine, num = (int)(GoldPerHour * 0.4) },
            ExpMine => new ItemInfo { contentID = Book, num = 2 },
            _ => new ItemInfo(),
        };
        if (!bRealRob)
            return [take];
        if (take.contentID == GoldMine)
            lLostItems.Add(take);
        return [take, new() { contentID = InitValueDefs.ID_MONEY, num = Draw(Loot) }];
    }

    public void OnAddRobber(string avatarID) => lRobbers.Add(avatarID);

    /// <param name="targets">The miner's heroes and their health, one after the other. A last one without health is left out.</param>
    public void OnSetRobbingState(IReadOnlyList<int> targets, IEnumerable<HeroInfo> robbers)
    {
        for (var i = 0; i + 1 < targets.Count; i += 2)
            dRobbedState[targets[i]] = targets[i + 1];
        foreach (var hero in robbers)
            dRobingState[hero.contentID] = hero.lastHp;
    }

    public void OnClearRobbingState()
    {
        dRobbedState.Clear();
        dRobingState.Clear();
    }

    public List<HeroInfo> OnGetDefenceHeroes() => Wounded(lHeroes, dRobbedState);

    public List<HeroInfo> OnGetAttackersHeroInfos(IEnumerable<HeroInfo> attackers) => Wounded(attackers, dRobingState);

    public static HeroInfo CloneHeroInfo(HeroInfo hero) => new()
    {
        contentID = hero.contentID, fightPower = hero.fightPower, lastHp = hero.lastHp, level = hero.level, lParams = hero.lParams, quality = hero.quality, star = hero.star,
    };

    public MinerInfo ToMinerPkt() => new()
    {
        minerID = ID, minerDataID = minerDataID, minerStartTime = startTime, lLostItems = lLostItems, lDefenceHeroes = lHeroes, lastTime = LastTime,
    };

    /// <summary>As a robber sees it.</summary>
    public MinerInfo ToRobMinerPkt(long robbingStartTime) => new()
    {
        minerID = ID,
        minerDataID = minerDataID,
        owernName = ownerName,
        lDefenceHeroes = OnGetDefenceHeroes(),
        lRobbedHeroes = [.. dRobingState.Select(static hero => new HeroInfo { contentID = hero.Key, lastHp = hero.Value })],
        waitForRobStartTime = robbingStartTime,
    };

    public string DefenceHeroesToString() => string.Join(',', lHeroes.Select(static hero => hero.contentID));

    public static List<int> DefenceHeroesFromString(string heroes) => [.. heroes.Split(',').Select(static hero => typeParser.intParse(hero, -1)).Where(static hero => hero > 0)];

    public string RobbersToString() => string.Join(',', lRobbers);

    public void RobbersFromString(string robbers) => lRobbers = [.. robbers.Split(',', StringSplitOptions.RemoveEmptyEntries)];

    public override string ToString() => FormattableString.Invariant($"{ID},dataID:{minerDataID},ownerName:{ownerName}, ownerLevel:{ownerLevel}");

    static List<HeroInfo> Wounded(IEnumerable<HeroInfo> heroes, Dictionary<int, int> health) => [.. heroes.Select(hero =>
    {
        if (!health.TryGetValue(hero.contentID, out var left))
            return hero;
        var wounded = CloneHeroInfo(hero);
        wounded.lastHp = left;
        return wounded;
    })];

    static int Draw((int Below, int Count)[] chances)
    {
        var draw = Random.Shared.Next(100);
        return Array.Find(chances, chance => draw < chance.Below).Count;
    }
}
