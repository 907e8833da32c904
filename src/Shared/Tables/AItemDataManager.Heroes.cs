/*
 * Answers questions about heroes, their skills, bond missions, enemies, stat boosts and soul
 * mines. The hero list and the two bond mission groupings are built on first use and then kept;
 * the other searches go through their tables on each call. Random picks draw from the instance's
 * Random, so one handed to the constructor decides them.
 */
namespace Shared.Tables;

public partial class AItemDataManager
{
    readonly Lazy<IReadOnlyList<ZOR_Data_HeroBase>> allHeroDatas = new(() => [.. tables.HeroBase]);
    readonly Lazy<Dictionary<int, IReadOnlyList<ZOR_Data_BondMissions>>> bondMissions = Group(tables.BondMissions, mission => mission.HeroID);
    /// <summary>
    /// Bond missions turned round, from friend to heroes. Two missions of hero 1 and one of hero 2
    /// with friend 7 give 7 → [1, 2]; without Distinct hero 1 would be listed twice.
    /// </summary>
    readonly Lazy<Dictionary<int, IReadOnlyList<int>>> friendsInBondMission = new(() => tables.BondMissions
        .GroupBy(mission => mission.FriendID)
        .ToDictionary(friend => friend.Key, friend => (IReadOnlyList<int>)[.. friend.Select(mission => mission.HeroID).Distinct()]));

    public IReadOnlyList<ZOR_Data_HeroBase> AllHeroDatas => allHeroDatas.Value;

    public ZOR_Data_HeroBase? OnGetOneRandomHeroData() => Pick(AllHeroDatas);

    public ZOR_Data_HeroBase? OnGetHearDataByFragmentID(int HeroFragmentId) =>
        tables.HeroBase.FirstOrDefault(hero => hero.HeroFragmentId == HeroFragmentId);

    /// <summary>The skills that a hero of this class and star has learned.</summary>
    public IReadOnlyList<ZOR_Data_SkillBase> OnGetSkillDataByHeroID(int heroContentID, int heroQuality, int heroStar)
    {
        // An unknown hero throws here instead of giving an empty list, which would look like a
        // hero without skills.
        var hero = tables.HeroBase.GetElement(heroContentID) ?? throw new KeyNotFoundException($"No hero {heroContentID}");
        // Ids without a skill row come back as null, and OfType drops them before the filter reads
        // their columns.
        return [.. hero.SkillList
            .Select(tables.SkillBase.GetElement)
            .OfType<ZOR_Data_SkillBase>()
            .Where(skill => heroStar >= skill.hero_Starclass_lv && heroQuality >= skill.hero_Quality_lv)];
    }

    public ZOR_Data_PVEMonster? OnGetMonsterData(int heroid, int level) =>
        tables.PVEMonster.FirstOrDefault(monster => monster.HeroId == heroid && monster.HeroLevel == level);

    /// <summary>The ids of five random enemies, two or three of them in the front row.</summary>
    public IReadOnlyList<int> OnGetMonsters(int level)
    {
        // The back row gets 5 - front, so the counts asked for are 3 + 2 or 2 + 3.
        var front = Random.Next(2) == 0 ? 3 : 2;
        return [.. PickMonsters(1, front), .. PickMonsters(2, 5 - front)];

        // Candidates are monsters of exactly this level whose hero is enabled and stands in this
        // row. A hero with two such monsters is in the draw twice.
        IReadOnlyList<int> PickMonsters(int station, int count) => Util.ApiRandom.RandomFromList(
        [
            .. from hero in tables.HeroBase
               where hero.Enable == 1 && hero.StationType == station
               from monster in tables.PVEMonster
               where monster.EnableRandom == 1 && monster.HeroId == hero.Id && monster.HeroLevel == level
               select monster.ID,
        ], count, Random);
    }

    /// <summary>
    /// The draw, 0 to Count - 1, is tried as a row id. If no row has that id, Pick chooses by
    /// position, and gives null for an empty table.
    /// </summary>
    public ZOR_Data_RandomDebuff? OnGetRandomDebuff() =>
        tables.RandomDebuff.GetElement(Random.Next(tables.RandomDebuff.Count)) ?? Pick([.. tables.RandomDebuff]);

    public ZOR_Data_PlayerUltimateSkill? OnGetPlayerUltimateSkill(int skillID) =>
        tables.PlayerUltimateSkill.FirstOrDefault(skill => skill.skillid == skillID);

    /// <summary>Amounts by item, or null if there is no such boost.</summary>
    public Dictionary<int, int>? GetStatBoostCost(int type, int level)
    {
        if (tables.StatBoost.FirstOrDefault(boost => boost.Type == type && boost.Level == level) is not { } row)
            return null;

        var cost = new Dictionary<int, int>();
        if (!TABLE.IsInvalid(row.BasicCost))
            cost.Add(InitValueDefs.ID_BasicKey, row.BasicCost);
        if (!TABLE.IsInvalid(row.AdvancedCost))
            cost.Add(InitValueDefs.ID_AdvancedKey, row.AdvancedCost);
        // Add throws on a repeated key, so a row must not list an item twice, nor a key item
        // already charged above.
        foreach (var item in row.AdditionalCost)
            cost.Add(item.field1, item.field2);
        return cost;
    }

    /// <summary>The first mine of a hero's chain.</summary>
    public ZOR_Data_SoulMine? GetRootSoulMine(int heroID) =>
        tables.SoulMine.FirstOrDefault(mine => mine.HeroID == heroID && TABLE.IsInvalid(mine.ParentStageID));

    public ZOR_Data_InitialSoulMine? GetInitialSoulMine(int heroID) =>
        tables.InitialSoulMine.FirstOrDefault(mine => mine.HeroID == heroID);

    public ZOR_Data_SoulConversion? OnGetSoulConversion(int quality) =>
        tables.SoulConversion.FirstOrDefault(conversion => conversion.Quality == quality);

    /// <summary>The heroes who have a bond mission with this one.</summary>
    public IReadOnlyList<int> ImWhoseFriendInBondMission(int heroID) => friendsInBondMission.Value.GetValueOrDefault(heroID, []);

    public IReadOnlyList<ZOR_Data_BondMissions> GetBondMissions(int heroID) => bondMissions.Value.GetValueOrDefault(heroID, []);
}
