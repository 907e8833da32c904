using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.World;

// The heroes of a player.
public sealed partial class Player
{
    readonly HashSet<int> newHeroes = [];

    public OrderedDictionary<int, AHeroCommon> Heroes { get; } = [];

    public AHeroCommon AddHero(ZOR_Data_HeroBase data)
    {
        var hero = CreateHero(data.Id);
        hero.Level = Math.Max(data.InitLevel, 1);
        hero.Star = Math.Max(data.InitHero_star_lv, 1);
        hero.HeroQuality = 1;
        hero.SetParamValue(ParamNameDefs.MaxExp, hero.GetMaxExp(hero.Level), false);
        TakeAlong(hero, LearnedSkills(hero));
        newHeroes.Add(data.Id);
        return hero;
    }

    AHeroCommon CreateHero(int id)
    {
        var hero = new AHeroCommon(rules) { owner = Avatar, ownerID = Id, ContentID = id };
        Heroes.Add(id, hero);
        return hero;
    }

    /// <summary>Brings a hero to a level, a class and stars as far as they reach, with all gear and skills that belong to them.</summary>
    public void Train(AHeroCommon hero, int level, int quality, int star)
    {
        hero.OnSetLevel(level);
        hero.HeroQuality = Enumerable.Range(1, Math.Max(quality, 1)).Last(step => step == 1 || Tables.HeroUpgrade.Contains(hero.ContentID * 100 + step));
        hero.Star = Math.Clamp(star, 1, Math.Max(Tables.HeroBase.GetElement(hero.ContentID)?.MaxStar ?? 1, 1));
        foreach (var slot in Slots)
            Wear(hero, slot);
        TakeAlong(hero, LearnedSkills(hero));
    }

    /// <summary>Brings a hero further, to a higher class or star. New skills come along, and those that had no room before.</summary>
    public void Raise(AHeroCommon hero, int classes, int stars)
    {
        // There is room for these already: the player has left them at home.
        var unwanted = LearnedSkills(hero).Where(skill => CanEquip(hero, skill)).ToList();
        hero.HeroQuality += classes;
        hero.Star += stars;
        TakeAlong(hero, LearnedSkills(hero).Except(unwanted));
    }

    /// <summary>As many skills as there is room for.</summary>
    void TakeAlong(AHeroCommon hero, IEnumerable<ZOR_Data_SkillBase> skills)
    {
        foreach (var skill in skills.Where(skill => CanEquip(hero, skill)))
            hero.OnEquipSkill(skill.ID);
    }

    /// <summary>Puts on what the hero's class asks for.</summary>
    public void Wear(AHeroCommon hero, int slot)
    {
        if (new AHeroUpgradeDataManager(Tables).OnGetOneData(hero.ContentID, hero.HeroQuality) is { } set && Tables.ItemEquipment.GetElement(set.Equip[slot]) is { } item)
            hero.SetParamValue($"{ParamNameDefs.WeaponPre}{slot}", item.ID, false);
    }

    /// <summary>The skills that class and star have taught the hero.</summary>
    public IReadOnlyList<ZOR_Data_SkillBase> LearnedSkills(AHeroCommon hero) =>
        [.. rules.Items.OnGetSkillDataByHeroID(hero.ContentID, hero.HeroQuality, hero.Star).DistinctBy(skill => skill.ID)];

    /// <summary>A hero has so many points for skills, and room for one of each of the large kinds.</summary>
    public bool CanEquip(AHeroCommon hero, ZOR_Data_SkillBase skill) =>
        skill.Type != (int)SKILL_TYPE.NORMAL && !hero.equipedSkills.Contains(skill.ID)
        && hero.SkillTotalCost + skill.SkillPointsCost <= hero.ValidSkillCost
        && (skill.Type < (int)SKILL_TYPE.ACTIVE || !hero.equipedSkills.Exists(id => Tables.SkillBase.GetElement(id)?.Type == skill.Type));

    /// <summary>Whether the captain has this skill; the first ones come by themselves.</summary>
    public bool Knows(int ultimateSkill) =>
        rules.Items.OnGetPlayerUltimateSkill(ultimateSkill) is { } skill && (skill.UnlockAmount < 1 || UltimateSkills[ultimateSkill] is { skillLevel: > 0 });

    public static int SkillLevel(AHeroCommon hero, int skill) => SkillLevels(hero).GetValueOrDefault(skill, 1);

    public static void SetSkillLevel(AHeroCommon hero, int skill, int level)
    {
        var levels = SkillLevels(hero);
        levels[skill] = level;
        hero.SetParamValue(ParamNameDefs.SkillData, PackedText.JoinPairs(levels, ':'), false);
    }

    static OrderedDictionary<int, int> SkillLevels(AHeroCommon hero)
    {
        var levels = new OrderedDictionary<int, int>();
        foreach (var (skill, level) in PackedText.Pairs(hero.GetStringParamValue(ParamNameDefs.SkillData), ':'))
            levels[PackedText.Int(skill)] = PackedText.Int(level);
        return levels;
    }

    public HeroInfo Describe(AHeroCommon hero) => Describe(hero, 0, false);

    /// <summary>A line-up, or that of the campaign while the player has not set it.</summary>
    public int LineUp(int queue) => Avatar.OnGetHeroQueue(queue).Exists(Heroes.ContainsKey) ? queue : InitValueDefs.PveHeroQueueType;

    /// <summary>The heroes of a line-up.</summary>
    /// <param name="forBattle">With everything that the battle simulator reads, for whole health.</param>
    public List<HeroInfo> DescribeTeam(int queue = InitValueDefs.PveHeroQueueType, bool forBattle = false) =>
        [.. Avatar.OnGetHeroQueue(queue).Index().Where(hero => Heroes.ContainsKey(hero.Item)).Select(hero => Describe(Heroes[hero.Item], hero.Index, forBattle))];

    public HeroInfo DescribeForBattle(AHeroCommon hero, int slot = 0) => Describe(hero, slot, true);

    HeroInfo Describe(AHeroCommon hero, int slot, bool forBattle)
    {
        var equipped = hero.equipedSkills;
        var skills = LearnedSkills(hero).Select(skill => new SkillInfo { skillID = skill.ID, skillLevel = SkillLevel(hero, skill.ID) }).ToList();
        var active = skills.FindAll(skill => equipped.Contains(skill.skillID));
        var build = new HeroBuild(hero.ContentID, hero.HeroQuality, hero.Level, hero.Star)
        {
            Equipment = Attributes.Known(Slots.Select(hero.OnGetEquip)),
            Enhancement = [.. Slots.Select(hero.OnGetEquipPoint)],
            Skills = active.Select(skill => KeyValuePair.Create(skill.skillID, skill.skillLevel)),
            AvatarLevel = Avatar.Level,
            StatBoost1 = hero.StatBoost1,
            StatBoost2 = hero.StatBoost2,
            StatBoost3 = hero.StatBoost3,
        };
        return new()
        {
            contentID = hero.ContentID,
            quality = hero.HeroQuality,
            star = hero.Star,
            level = hero.Level,
            exp = (int)hero.Exp,
            maxExp = (int)Math.Min(hero.GetMaxExp(hero.Level), int.MaxValue),
            skinID = hero.SkinID,
            fightPower = Attributes.CalculateFightPoint(Attributes.CalculateParts(build).Total),
            lSkills = forBattle ? active : skills,
            equipedSkills = equipped,
            totalSkillCost = hero.SkillTotalCost,
            validSkillCost = hero.ValidSkillCost,
            lEquips = [.. build.Equipment],
            lEquipEnhances = [.. build.Enhancement],
            statBoosts = [hero.StatBoost1, hero.StatBoost2, hero.StatBoost3],
            loc = slot,
            lastHp = forBattle ? -1 : 0,
            lParams = forBattle ? BattleUnits.Values(Attributes.Calculate(build)) : [],
        };
    }

    static IEnumerable<int> Slots => Enumerable.Range(0, InitValueDefs.HeroWeaponSlotCount);

    IEnumerable<PacketBase> TakeHeroUpdates()
    {
        if (newHeroes.Count > 0)
        {
            yield return new GCHeroListInform { lHeroes = [.. newHeroes.Select(id => Describe(Heroes[id]))] };
            foreach (var id in newHeroes)
            {
                Heroes[id].mParamSet.TakeClientUpdates();
                yield return new GCNewHeroGainInform { heroContentID = id };
            }

            newHeroes.Clear();
        }

        foreach (var (id, hero) in Heroes)
            if (hero.mParamSet.TakeClientUpdates() is { Count: > 0 } changed)
                yield return new GCHeroInfoUpdate { heroContentID = id, lUpdatedParams = changed };
    }
}
