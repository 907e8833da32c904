using Server.World;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCHeroStarUpResult.EResult;

namespace Server.Commands;

/// <summary>
/// What the next star of a hero costs. The lower ones take keepsakes of the hero, for which those of its relatives and of its
/// faction can be changed; the higher ones ask for such heroes who have come far themselves.
/// </summary>
static class StarUp
{
    const int FirstStarOfHeroes = 6;

    /// <summary>A hero who helps, with the number of its keepsakes.</summary>
    readonly record struct Help(ZOR_Data_HeroBase Hero, int Count);

    public static EResult Raise(Player player, CGHeroStarUpRequest request)
    {
        if (!player.Heroes.TryGetValue(request.heroID, out var hero) || hero.data is not { } data)
            return EResult.SomeHeroUnlocked;
        if (hero.Star >= data.MaxStar || player.Tables.HeroStarUp.GetElement(hero.Star) is not { } step)
            return EResult.MaxStar;

        var relatives = Read(player, request.itemIDsRelationships, request.itemNumsRelationships);
        var comrades = Read(player, request.itemIDsSameFactions, request.itemNumsSameFactions);
        if (relatives is null || comrades is null || relatives.Concat(comrades).GroupBy(help => help.Hero).Any(group => group.Count() > 1)
            || relatives.Exists(help => !data.HeroRelationships.Contains(help.Hero.Id)) || comrades.Exists(help => help.Hero.Type != data.Type || help.Hero == data))
            return EResult.SomeHeroCannotUse;

        long own = step.needHeroFragment, universal;
        if (hero.Star < FirstStarOfHeroes)
        {
            universal = request.selectedWanNengCount;
            own -= universal + Exchange(relatives, step.relationHeroFragmentExchange) + Exchange(comrades, step.sameFactionHeroFragmentExchange);
            if (universal < 0 || own < 0)
                return EResult.HeroFragmentCountNotMatch;
        }
        else
        {
            universal = (request.RelationshipUseUSoul ? step.needRelationHeroUSoulCount : 0) + (request.FactionUseUSoul ? step.needFactionHeroUSoulCount : 0);
            var result = Check(player, relatives, request.RelationshipUseUSoul && step.needRelationHeroUSoulCount > 0, step.needRelationHeroCount, step.needRelationHeroStar, step.needRelationHeroFragmentCount);
            if (result == EResult.Success)
                result = Check(player, comrades, request.FactionUseUSoul && step.needFactionHeroUSoulCount > 0, step.needFactionHeroCount, step.needFactionHeroStar, step.needFactionHeroFragmentCount);
            if (result != EResult.Success)
                return result;
        }

        if (!player.Pay([.. relatives.Concat(comrades).Select(help => (help.Hero.HeroFragmentId, (long)help.Count)), (data.HeroFragmentId, own), (UniversalFragment(player, data), universal)]))
            return EResult.NotEnoughItem;
        player.Raise(hero, classes: 0, stars: 1);
        return EResult.Success;
    }

    /// <summary>Null when the lists name something else than keepsakes.</summary>
    static List<Help>? Read(Player player, List<int> items, List<int> counts)
    {
        var help = items.Zip(counts, (item, count) => (Hero: player.Avatar.Rules.Items.OnGetHearDataByFragmentID(item), Count: count)).ToList();
        return items.Count == counts.Count && help.TrueForAll(part => part.Hero is { Enable: not 0 } && part.Count >= 0)
            ? help.ConvertAll(part => new Help(part.Hero!, part.Count))
            : null;
    }

    /// <summary>How many keepsakes of the hero those of others become. A rest that is too small for one is no use and refused.</summary>
    static long Exchange(List<Help> helpers, int rate) =>
        helpers.TrueForAll(help => rate > 0 && help.Count % rate == 0) ? helpers.Sum(help => (long)help.Count / rate) : int.MaxValue;

    /// <param name="isHelped">Universal keepsakes stand in for one of the heroes.</param>
    static EResult Check(Player player, List<Help> heroes, bool isHelped, int needed, int star, int keepsakes) =>
        heroes.Exists(help => !player.Heroes.ContainsKey(help.Hero.Id)) ? EResult.SomeHeroUnlocked
        : heroes.Count + (isHelped ? 1 : 0) < needed ? EResult.HeroCountNotMatch
        : heroes.Exists(help => player.Heroes[help.Hero.Id].Star < star) ? EResult.HeroLowStar
        : heroes.Exists(help => help.Count != keepsakes) ? EResult.HeroFragmentCountNotMatch
        : EResult.Success;

    /// <summary>The keepsakes that stand in for those of any hero of the same quality; the hero's own where there are none.</summary>
    static int UniversalFragment(Player player, ZOR_Data_HeroBase hero) =>
        InitValueDefs.UniversalFragment(player.Tables.ItemFragment.GetElement(hero.HeroFragmentId)?._Quality ?? 0) is > 0 and var universal ? universal : hero.HeroFragmentId;
}
