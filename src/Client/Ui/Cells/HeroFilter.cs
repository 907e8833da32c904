/*
 * Groups the ways to narrow a hero list and decides whether a hero passes the chosen one. Fill
 * turns the Menu table into drop-down groups, leaves out the choices for which FindsAnybody finds
 * no enabled hero, and hands the tapped one on as an enum value. FindsAnybody tests heroes at
 * their initial star, while other callers of Matches supply the star themselves. Matches derives
 * table values from a filter's position in HeroDisplaySort, so the enum's order and the switch
 * must change together.
 */
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Cells;

/// <summary>Which heroes a list shows.</summary>
public enum HeroDisplaySort
{
    /// <summary>
    /// The order carries meaning: Matches compares ranges and takes distances between members, so
    /// inserting or moving one changes which heroes its neighbours select.
    /// </summary>
    All, SSR, SR, R, Front, Back,
    Neutral, Naturalmagic, Technologyenergy, Ancientmagic, Nostalgia, NewSchool,
    Output, ControlField, DoubleHit, Support, Tank,
    Physics, Magic, Blend,
    Wu, Shu, Wei, Warlords, Rebels, Celestials,
}

public static class HeroFilter
{
    /// <summary>
    /// NameOf searches this table too and throws for a filter without an entry, such as All.
    /// </summary>
    static readonly (string Heading, (string Text, HeroDisplaySort Filter)[] Choices)[] Menu =
    [
        ("Collection_Rarity", [("HeroGrade_ssr", HeroDisplaySort.SSR), ("HeroGrade_sr", HeroDisplaySort.SR), ("HeroGrade_r", HeroDisplaySort.R)]),
        ("Collection_Row", [("Heroinfo_StationTypeF", HeroDisplaySort.Front), ("Heroinfo_StationTypeB", HeroDisplaySort.Back)]),
        ("Collection_School",
        [
            ("Collection_Nature", HeroDisplaySort.Naturalmagic), ("Collection_Steam", HeroDisplaySort.Technologyenergy), ("Collection_Runes", HeroDisplaySort.Ancientmagic),
            ("Collection_OldSchool", HeroDisplaySort.Nostalgia), ("Collection_NewSchool", HeroDisplaySort.NewSchool), ("Heroinfo_NEUTRAL", HeroDisplaySort.Neutral),
        ]),
        ("Collection_Role",
        [
            ("TryoutHeroType_Aggro", HeroDisplaySort.Output), ("TryoutHeroType_Control", HeroDisplaySort.ControlField), ("TryoutHeroType_Combo", HeroDisplaySort.DoubleHit),
            ("TryoutHeroType_Support", HeroDisplaySort.Support), ("TryoutHeroType_Tank", HeroDisplaySort.Tank),
        ]),
        ("Collection_Damage", [("Heroinfo_DamageTypePhysics", HeroDisplaySort.Physics), ("Heroinfo_DamageTypeMagic", HeroDisplaySort.Magic), ("Heroinfo_DamageTypeBlend", HeroDisplaySort.Blend)]),
        ("Collection_Faction",
        [
            ("Heroinfo_Wu", HeroDisplaySort.Wu), ("Heroinfo_Shu", HeroDisplaySort.Shu), ("Heroinfo_Wei", HeroDisplaySort.Wei),
            ("Heroinfo_Warlords", HeroDisplaySort.Warlords), ("Heroinfo_Rebels", HeroDisplaySort.Rebels), ("Heroinfo_Celestials", HeroDisplaySort.Celestials),
        ]),
    ];

    /// <summary>Offers everything that heroes can be chosen by.</summary>
    /// <param name="chosen">Told the filter that was tapped, also when that takes it back.</param>
    public static void Fill(UIDropDownGroup menu, Action<HeroDisplaySort> chosen)
    {
        // The event carries the member's name as text, which the callback below parses back. A
        // group keeps its heading even when no choice in it is left.
        menu.SetData([.. Menu.Select(static group =>
            (group.Heading, (IReadOnlyList<DropDownBTEvent>)[.. group.Choices.Where(static c => c.Filter.FindsAnybody()).Select(static c => new DropDownBTEvent(c.Text, c.Filter.ToString()))]))]);
        menu.callback = name => chosen(Enum.Parse<HeroDisplaySort>(name));
    }

    /// <summary>Whether there are such heroes at all. A filter without any would only lead to an empty page.</summary>
    public static bool FindsAnybody(this HeroDisplaySort filter) => GameTables.Current.HeroBase.Any(hero => hero.Enable == 1 && filter.Matches(hero, hero.InitHero_star_lv));

    /// <summary>Text key of what a filter lets through.</summary>
    public static string NameOf(HeroDisplaySort filter) => Menu.SelectMany(static group => group.Choices).First(choice => choice.Filter == filter).Text;

    /// <summary>
    /// Arms are tried from the top, so each range begins where the arms above it end, and Neutral
    /// has to precede the range up to NewSchool. Inside a range the distance from its first member
    /// gives the wanted value: Back is 1 after Front, so it asks for StationType 2, and SR asks for
    /// the grade one below ssr. Role types 5 apart count as the same school: 2 and 7 both leave
    /// remainder 0, that of Naturalmagic. The last arm also takes values that no arm names.
    /// </summary>
    public static bool Matches(this HeroDisplaySort filter, ZOR_Data_HeroBase row, int star) =>
        filter switch
        {
            HeroDisplaySort.All => true,
            <= HeroDisplaySort.R => GameCommon.GetHeroRarityType(row.InitHero_star_lv, star, row.MaxStar) == HeroGrade.ssr - (filter - HeroDisplaySort.SSR),
            <= HeroDisplaySort.Back => row.StationType == filter - HeroDisplaySort.Front + 1,
            HeroDisplaySort.Neutral => row.RoleType == (int)ROLETYPE.NEUTRAL,
            // Schools repeat for physical and magical heroes.
            <= HeroDisplaySort.NewSchool => row.RoleType is >= (int)ROLETYPE.NATURALMAGIC and <= (int)ROLETYPE.NEWSCHOOLMGC && (row.RoleType - 2) % 5 == filter - HeroDisplaySort.Naturalmagic,
            <= HeroDisplaySort.Tank => row.HeroOrientation == filter - HeroDisplaySort.Output + 1,
            <= HeroDisplaySort.Blend => row.DamageType == filter - HeroDisplaySort.Physics + 1,
            <= HeroDisplaySort.Wei => row.Type == filter - HeroDisplaySort.Wu + (int)CountryType.Wu,
            HeroDisplaySort.Warlords => row.Type == (int)CountryType.Warlords,
            HeroDisplaySort.Rebels => row.Type == (int)CountryType.Rebels,
            _ => row.Type == (int)CountryType.Celestials,
        };
}
