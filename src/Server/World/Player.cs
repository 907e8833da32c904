using System.Globalization;
using Server.Storage;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.World;

/// <summary>An avatar with everything it owns. Commands change it; afterwards it tells what its client and the store must learn.</summary>
public sealed class Player
{
    // The client waits for these before its city opens, and reads a list only up to the level.
    static readonly string[] First = ["Ncs", "csdc", "ia"];
    const string Last = ParamNameDefs.Level;

    // What may be done so many times a day; days change at midnight.
    static readonly string[] DailyCounters =
    [
        ParamNameDefs.DailyFriendGiftCount,
        ParamNameDefs.DailyBuySkillPointCount,
        ParamNameDefs.DailyBuyChatPointCount,
        ParamNameDefs.DailyViewAdCount,
        ParamNameDefs.DailyExchangeGoldCount,
        ParamNameDefs.DailyExchangeEnergyCount,
        ParamNameDefs.ArenaDailyChallengeCount,
        ParamNameDefs.ArenaDailyBoughtChallengeCount,
        ParamNameDefs.Arena3V3ChallengeCount,
        ParamNameDefs.Arena3V3RefreshCount,
        ParamNameDefs.DailyGuildEnterLevelCount,
        ParamNameDefs.DailyOnlineTime,
        ParamNameDefs.DailyTaskCompleteRewardReceived,
        ParamNameDefs.ExplorePointDailyCount,
        ParamNameDefs.DailyExploreChallengeCount,
        ParamNameDefs.DailyRealtimeBattleCount,
        ParamNameDefs.DungeonDailyCount,
        ParamNameDefs.DailyRefreshConditionIDsCount,
        ParamNameDefs.TowerRefreshDebuffCount,
        ParamNameDefs.TowerRefreshMonsterCount,
    ];

    readonly GameRules rules;
    readonly AAvatarParamManager attributes;
    readonly IRecords[] records;
    readonly HashSet<int> newHeroes = [];

    public Player(GameRules rules, AAvatarParamManager attributes, string id)
    {
        (this.rules, this.attributes) = (rules, attributes);
        Avatar = new(rules) { AvatarID = id };
        records = [Stages, StarRewards, DailyTasks, Mails];
    }

    public AAvatarCommon Avatar { get; }
    public string Id => Avatar.AvatarID;
    public OrderedDictionary<int, AHeroCommon> Heroes { get; } = [];

    public Records<PktLevelInfo> Stages { get; } = new("stage", r => r.levelID);
    public Records<PktPVEStarRewardInfo> StarRewards { get; } = new("starReward", r => r.id);
    public Records<GCDailyTaskInfo> DailyTasks { get; } = new("dailyTask", r => r.dailyTaskID);
    public Records<MailItemInfo> Mails { get; } = new("mail", r => int.Parse(r.mailID, CultureInfo.InvariantCulture));

    /// <summary>The stage that was entered and not yet left, with the drops that were announced.</summary>
    public (int Stage, List<ItemInfo> Drops)? Battle { get; set; }

    public AHeroCommon AddHero(ZOR_Data_HeroBase data)
    {
        var hero = CreateHero(data.Id);
        hero.Level = Math.Max(data.InitLevel, 1);
        hero.Star = Math.Max(data.InitHero_star_lv, 1);
        hero.HeroQuality = 1;
        hero.SetParamValue(ParamNameDefs.MaxExp, hero.GetMaxExp(hero.Level), false);
        foreach (var skill in rules.Items.OnGetSkillDataByHeroID(data.Id, 1, hero.Star).Where(s => s.SkillPointsCost > 0))
        {
            hero.OnEquipSkill(skill.ID);
            if (hero.SkillTotalCost > hero.ValidSkillCost)
                hero.OnUnequipSkill(skill.ID);
        }

        newHeroes.Add(data.Id);
        return hero;
    }

    AHeroCommon CreateHero(int id)
    {
        var hero = new AHeroCommon(rules) { owner = Avatar, ownerID = Id, ContentID = id };
        Heroes.Add(id, hero);
        return hero;
    }

    public HeroInfo Describe(AHeroCommon hero)
    {
        var skills = rules.Items.OnGetSkillDataByHeroID(hero.ContentID, hero.HeroQuality, hero.Star).Select(s => s.ID).Distinct().ToList();
        var equipment = Slots(hero, ParamNameDefs.WeaponPre);
        var enhancement = Slots(hero, ParamNameDefs.EquipMultiPointPre);
        var values = attributes.CalculateParts(new(hero.ContentID, hero.HeroQuality, hero.Level, hero.Star)
        {
            Equipment = equipment,
            Enhancement = enhancement,
            Skills = skills.Select(id => KeyValuePair.Create(id, SkillLevel(hero, id))),
            AvatarLevel = Avatar.Level,
            StatBoost1 = hero.StatBoost1,
            StatBoost2 = hero.StatBoost2,
            StatBoost3 = hero.StatBoost3,
        });
        return new()
        {
            contentID = hero.ContentID,
            quality = hero.HeroQuality,
            star = hero.Star,
            level = hero.Level,
            exp = (int)hero.Exp,
            maxExp = (int)Math.Min(hero.GetMaxExp(hero.Level), int.MaxValue),
            fightPower = attributes.CalculateFightPoint(values.Total),
            lSkills = [.. skills.Select(id => new SkillInfo { skillID = id, skillLevel = SkillLevel(hero, id) })],
            lEquips = equipment,
            lEquipEnhances = enhancement,
        };
    }

    /// <summary>The heroes of the first line-up.</summary>
    public List<HeroInfo> DescribeTeam() =>
        [.. Avatar.OnGetHeroQueue(0).Where(Heroes.ContainsKey).Select(id => Describe(Heroes[id]))];

    static List<int> Slots(AHeroCommon hero, string name) =>
        [.. Enumerable.Range(0, InitValueDefs.HeroWeaponSlotCount).Select(slot => hero.GetIntParamValue($"{name}{slot}"))];

    public static int SkillLevel(AHeroCommon hero, int skill) =>
        PackedText.Pairs(hero.GetStringParamValue(ParamNameDefs.SkillData), ':') is var levels
        && levels.FirstOrDefault(pair => PackedText.Int(pair.Key) == skill) is { Value: { Length: > 0 } level }
            ? PackedText.Int(level)
            : 1;

    /// <summary>Experience for the avatar, with the levels and the energy that it brings.</summary>
    public void AddExp(long amount)
    {
        var exp = Avatar.Exp + amount;
        while (Avatar.expData is { AvatarMaxExp: > 0 and var needed } && exp >= needed && rules.Tables.ExpData.GetElement(Avatar.Level + 1) is { } next)
        {
            exp -= needed;
            Avatar.Level++;
            Avatar.Energy += next.EnergyPerLevel;
        }

        Avatar.Exp = exp;
        Avatar.SetParamValue(ParamNameDefs.MaxExp, Avatar.expData?.AvatarMaxExp ?? 0, false);
    }

    /// <summary>Does what time has brought since the last call.</summary>
    public void CatchUp()
    {
        RestoreEnergy();
        if (rules.Clock.IsSameDay(Avatar.ZeroRefreshTime))
            return;
        Avatar.SetParamValue(ParamNameDefs.ZeroRefreshTime, rules.Now, false);
        foreach (var name in DailyCounters.Where(name => Avatar.GetIntParamValue(name) != 0))
            Avatar.SetParamValue(name, 0, false);
        if (Avatar.MonthlyCheckRewardTimes != 0 && !rules.Clock.IsSameMonth(Avatar.MonthlyCheckTime))
            Avatar.MonthlyCheckRewardTimes = 0;
        foreach (var stage in Stages.All.Where(stage => stage.completeCount != 0 || stage.boughtCount != 0).ToList())
        {
            (stage.completeCount, stage.boughtCount) = (0, 0);
            Stages.Put(stage);
        }
    }

    /// <summary>Energy comes back with time up to the level's limit.</summary>
    void RestoreEnergy()
    {
        const int secondsEach = 345;
        if (Avatar.Energy >= Avatar.MaxEnergy)
            return;
        var restored = (rules.Now - Avatar.RestoreEnergyTime) / secondsEach;
        if (restored < 1)
            return;
        var since = Avatar.RestoreEnergyTime + restored * secondsEach;
        Avatar.Energy = (int)Math.Min(Avatar.Energy + restored, Avatar.MaxEnergy);
        Avatar.RestoreEnergyTime = since;
    }

    /// <summary>All that a client with a fresh avatar has to know.</summary>
    public List<PacketBase> DescribeAll()
    {
        TakeUpdates();
        return
        [
            new GCParamUpdateList { lParamList = Ordered(WithTaskCounters(Avatar.mParamSet.TakeAllForClient())) },
            new GCHeroListInform { lHeroes = [.. Heroes.Values.Select(Describe)] },
            new GCBagUpdateNotify { bags = [.. Avatar.BagComponent.AllCells().Select(c => new BagItemInfo { itemID = c.ItemID, itemCount = c.ItemCount, receivingTime = c.receivingTime })] },
            new GCLevelInfoUpdate { eOp = GCLevelInfoUpdate.EOp.Init, lLevelInfo = [.. Stages.All] },
            new GCPVEStarRewardInfoUpdate { eOp = GCPVEStarRewardInfoUpdate.EOp.Init, lRewardInfo = [.. StarRewards.All] },
            new GCDailyTasksInform { eOp = GCDailyTasksInform.EOp.Set, lDailyTasks = [.. DailyTasks.All] },
        ];
    }

    /// <summary>What has changed for the client since the last call.</summary>
    public List<PacketBase> TakeUpdates()
    {
        var updates = new List<PacketBase>();
        if (newHeroes.Count > 0)
        {
            updates.Add(new GCHeroListInform { lHeroes = [.. newHeroes.Select(id => Describe(Heroes[id]))] });
            foreach (var id in newHeroes)
                Heroes[id].mParamSet.TakeClientUpdates();
            newHeroes.Clear();
        }

        foreach (var (id, hero) in Heroes)
            if (hero.mParamSet.TakeClientUpdates() is { Count: > 0 } changed)
                updates.Add(new GCHeroInfoUpdate { heroContentID = id, lUpdatedParams = changed });
        if (Avatar.BagComponent.TakeClientUpdates() is { bags.Count: > 0 } bag)
            updates.Add(bag);
        if (Stages.TakeUnsent() is { Count: > 0 } stages)
            updates.Add(new GCLevelInfoUpdate { eOp = GCLevelInfoUpdate.EOp.Update, lLevelInfo = stages });
        if (StarRewards.TakeUnsent() is { Count: > 0 } rewards)
            updates.Add(new GCPVEStarRewardInfoUpdate { eOp = GCPVEStarRewardInfoUpdate.EOp.Update, lRewardInfo = rewards });
        if (DailyTasks.TakeUnsent() is { Count: > 0 } tasks)
            updates.Add(new GCDailyTasksInform { eOp = GCDailyTasksInform.EOp.Update, lDailyTasks = tasks });
        if (Avatar.mParamSet.TakeClientUpdates() is { Count: > 0 } parameters)
            updates.Add(new GCParamUpdateList { lParamList = Ordered(parameters) });
        return updates;
    }

    public void Load(Store store)
    {
        foreach (var hero in store.LoadParams(Id).GroupBy(p => p.Hero))
        {
            AGameObj target = hero.Key == 0 ? Avatar : CreateHero(hero.Key);
            target.mParamSet.Load(hero.Select(p => KeyValuePair.Create(p.Name, p.Value)));
        }

        Avatar.BagComponent.OnReceiveBagUpdateNotify(new() { bags = [.. store.LoadBag(Id).Select(i => new BagItemInfo { itemID = i.Item, itemCount = i.Count, receivingTime = i.Time })] });
        foreach (var stored in store.LoadRecords(Id))
            Array.Find(records, r => r.Kind == stored.Kind)?.Load(stored);
    }

    /// <summary>Writes what has changed; the caller's transaction keeps it together.</summary>
    public void Save(Store store)
    {
        foreach (var (name, value) in Avatar.mParamSet.TakeUnsaved())
            store.SaveParam(Id, new(0, name, value));
        foreach (var (id, hero) in Heroes)
            foreach (var (name, value) in hero.mParamSet.TakeUnsaved())
                store.SaveParam(Id, new(id, name, value));
        foreach (var item in Avatar.BagComponent.TakeUnsaved())
            store.SaveItem(Id, item.itemID, item.itemCount, item.receivingTime);
        foreach (var record in records.SelectMany(r => r.TakeUnsaved()))
            store.SaveRecord(Id, record);
    }

    // Values that are 0 are sent as well where the client waits for them.
    List<ParamUpdate> WithTaskCounters(List<ParamUpdate> list)
    {
        foreach (var name in First.Append(Last))
            if (Avatar.mParamSet.GetParam(name) is { } parameter && list.TrueForAll(p => p.paramHash != parameter.nameHash))
                list.Add(new() { paramHash = parameter.nameHash, paramValue = parameter.getStringValue() is { Length: > 0 } text ? text : "0" });
        return list;
    }

    static List<ParamUpdate> Ordered(List<ParamUpdate> list) => [.. list.OrderBy(p => Rank(ParamNameDefs.GetDef(p.paramHash)))];

    static int Rank(string? name) => name == Last ? 2 : First.Contains(name) ? 0 : 1;
}
