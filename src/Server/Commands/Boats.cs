using Shared.Model;
using Shared.Net.Packets;
using Shared.Util;

namespace Server.Commands;

/// <summary>Decides what boats of one kind bring.</summary>
/// <param name="guest">Whom they look for; 0 for nobody in particular.</param>
public sealed class Boats(GameRules rules, DrawKind kind, int guest)
{
    readonly RandomObject[] chances = [.. kind.Chances(rules.Items).Select(static chance => new RandomObject { arg = chance.field1, Weight = chance.field2 })];
    readonly IReadOnlyList<Int2> things = kind.Things(rules.Items);
    readonly Dictionary<int, List<int>> others = kind.Chances(rules.Items).ToDictionary(static chance => chance.field1, chance => DrawKind.Born(rules.Tables, chance.field1).FindAll(hero => hero != guest));
    readonly int guestBirth = kind.LooksForOne ? kind.Best : rules.Tables.HeroBase.GetElement(guest)?.InitHero_star_lv ?? 0;
    readonly int sure = kind.Sure(rules.Tables);

    /// <param name="since">Boats that have left since the best came; counted on.</param>
    public ItemInfo Next(Random random, ref int since)
    {
        since++;
        var stars = sure > 0 && since >= sure ? kind.Best : ApiRandom.RandomOne(chances, random).arg;
        if (stars >= kind.Best)
            since = 0;
        if (stars > 0 && Hero(stars, random) is > 0 and var hero)
            return new() { contentID = hero, num = 1 };
        var thing = things[random.Next(things.Count)];
        return new() { contentID = thing.field1, num = thing.field2 };
    }

    /// <summary>Where a boat does not look for one alone, its guest is as likely as all others of the same birth together.</summary>
    int Hero(int stars, Random random)
    {
        if (guest > 0 && stars == guestBirth && (kind.LooksForOne || random.Next(2) == 0))
            return guest;
        var born = others.GetValueOrDefault(stars) ?? [];
        return born.Count > 0 ? born[random.Next(born.Count)] : 0;
    }
}
