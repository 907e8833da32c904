using System.Globalization;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Shared.Battle;

/// <summary>Makes the records with which heroes and monsters enter a battle.</summary>
public sealed class BattleUnits(GameTables tables)
{
    readonly AAvatarParamManager attributes = new(tables);

    /// <summary>A hero with all skills that its class and star have taught it, at its own level.</summary>
    /// <param name="pieces">How much of the equipment for the next class the hero wears.</param>
    /// <param name="training">The level of its skills; its own unless given.</param>
    public HeroInfo Hero(int id, int slot, int level, int star = 1, int classLevel = 1, int pieces = 0, int? training = null)
    {
        var hero = tables.HeroBase.GetElement(id) ?? throw new InvalidDataException($"HeroBase has no hero {id}");
        var skills = hero.SkillList.Select(tables.SkillBase.GetElement).OfType<ZOR_Data_SkillBase>()
            .Where(skill => skill.hero_Quality_lv <= classLevel && skill.hero_Starclass_lv <= star)
            .Select(skill => new Int2(skill.ID, training ?? level));
        var equipment = pieces > 0 && new AHeroUpgradeDataManager(tables).OnGetOneData(id, classLevel) is { } next ? Enumerable.Range(0, pieces).Select(i => next.Equip[i]) : [];
        return Record(new(id, classLevel, level, star) { Equipment = [.. equipment] }, slot, [.. skills]);
    }

    /// <summary>A hero of live matches: nobody there is less than a master, and nobody brings gear.</summary>
    public HeroInfo Master(int id, int slot, int level, int star, int classLevel, int skin)
    {
        var master = Hero(id, slot, Math.Max(level, InitValueDefs.RealtimeHeroLevel), Math.Max(star, InitValueDefs.RealtimeHeroStar), Math.Max(classLevel, InitValueDefs.RealtimeHeroQuality));
        master.skinID = skin;
        return master;
    }

    public HeroInfo Monster(int id, int slot)
    {
        var monster = tables.PVEMonster.GetElement(id) ?? throw new InvalidDataException($"PVEMonster has no monster {id}");
        return Record(
            new(monster.HeroId, monster.HeroClassLevel, monster.HeroLevel, monster.HeroStarLevel) { Monster = monster }, slot, [.. monster.SkillLevel]);
    }

    /// <summary>The enemies of a stage, wave by wave, bosses first.</summary>
    public List<List<HeroInfo>> Waves(ZOR_Data_PVEStage stage) => Waves(
        stage.SceneOneBoosIds.Concat(stage.SceneOneEnemyIds),
        stage.SceneTwoBoosIds.Concat(stage.SceneTwoEnemyIds),
        stage.SceneThreeBoosIds.Concat(stage.SceneThreeEnemyIds));

    /// <param name="waves">Places and monsters; blank waves are left out.</param>
    public List<List<HeroInfo>> Waves(params IEnumerable<Int2>[] waves) =>
    [
        .. waves.Select(wave => wave.Where(enemy => enemy.field2 > 0).Select(enemy => Monster(enemy.field2, enemy.field1)).ToList())
            .Where(static wave => wave.Count > 0),
    ];

    /// <summary>Attributes in the form in which a record carries them.</summary>
    public static List<ParamUpdate> Values(IEnumerable<KeyValuePair<HeroAttr, float>> attributes) =>
        [.. attributes.Select(value => new ParamUpdate { paramHash = (int)value.Key, paramValue = value.Value.ToString(CultureInfo.InvariantCulture) })];

    /// <summary>An attribute that a record carries so; 0 for one that it lacks.</summary>
    public static float ValueOf(HeroInfo hero, HeroAttr attribute) => typeParser.floatParse(hero.lParams.Find(value => value.paramHash == (int)attribute)?.paramValue, 0);

    HeroInfo Record(HeroBuild build, int slot, List<Int2> skills)
    {
        var values = attributes.CalculateParts(build with { Skills = skills.Select(skill => KeyValuePair.Create(skill.field1, skill.field2)) });
        if (values.Fault is { } fault)
            throw new InvalidDataException(fault);

        // Strength goes by what there is before ratios are applied, as on the pages of heroes.
        var strength = attributes.CalculateFightPoint(values.Total);
        attributes.FoldRatios(values.Total);
        return new()
        {
            contentID = build.HeroId,
            level = build.Level,
            star = build.Star,
            quality = build.ClassLevel,
            fightPower = strength,
            loc = slot,
            lastHp = -1,
            lParams = Values(values.Total),
            lSkills = [.. skills.Select(skill => new SkillInfo { skillID = skill.field1, skillLevel = skill.field2 })],
        };
    }
}
