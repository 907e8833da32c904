/*
 * Plays a month of visits against a test world and checks how far one hero has come. Every move
 * goes as a request packet through Ask, and the answers decide when a loop of purchases, upgrades
 * or fights ends. A visit collects rewards, trains the team, fights and then collects and trains
 * once more, so Play works with the team that Train has just strengthened. Wanted ties the halves
 * together: it breaks the hero's next class and star down to basic items, by which Gather picks
 * stages and the test judges whether all of it can be won.
 */
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Tools.Battle;
using Xunit;

namespace Game.Tests.Server;

/// <summary>
/// A captain who looks in three times a day, takes what waits, really fights and spends everything on one hero. Nothing is
/// given from outside, so whatever a hero lacks has to be there to be won.
/// </summary>
public sealed class HeroRoadTests : IDisposable
{
    /// <summary>
    /// Below six stars a step is counted in the hero's own fragments only. From six to nine Helpers
    /// names other heroes, and at ten nothing more is asked for.
    /// </summary>
    const int Bram = 10106, FirstStarOfHelpers = 6, MostStars = 10;

    readonly TestWorld game = new();
    readonly BattleUnits units;
    /// <summary>
    /// Ids of the items that at least one stage drops. Make and Parts do not break these down any
    /// further, even if they have a recipe.
    /// </summary>
    readonly HashSet<int> dropped;

    /// <summary>How strong the team was when it lost a stage last.</summary>
    readonly Dictionary<int, int> lost = [];

    public HeroRoadTests()
    {
        units = new(game.Tables);
        dropped = [.. game.Tables.PVEStage.SelectMany(static stage => stage.DropItem.Select(static drop => drop.field1))];
    }

    /// <summary>
    /// Looked up afresh each time and without a fallback, so Bram must be among the player's heroes
    /// by the first Train.
    /// </summary>
    AHeroCommon Hero => game.Player.Heroes[Bram];

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_month_of_play_brings_a_hero_most_of_the_way()
    {
        const int days = 30;
        for (var day = 0; day < days; day++)
            foreach (var hour in (int[])[9, 13, 19])
            {
                // Counted from midnight of the start date, so the first visit is at 9:00 that day,
                // whatever time Start itself has.
                game.GoTo(TestWorld.Start.Date.AddDays(day).AddHours(hour));
                Collect();
                Train();
                Play();
                // Picks up what the fights have brought and spends it before the clock moves on.
                Collect();
                Train();
            }

        // Both ends count: level 55 and 75 pass, 54 and 76 fail. Progress that is too fast breaks
        // the test just as slow progress does.
        Assert.InRange(Hero.Level, 55, 75);
        Assert.InRange(Hero.HeroQuality, 6, 8);
        Assert.InRange(Hero.Star, 5, 8);
        Assert.DoesNotContain(game.Player.LearnedSkills(Hero), skill => game.Player.CanEquip(Hero, skill));
        // Wanted stops at dropped items and at items without a recipe, so a part that can be
        // neither won nor made shows up here.
        Assert.All(Wanted(), want => Assert.Contains(want.Item, dropped));
    }

    TAnswer Ask<TAnswer>(IRequest<TAnswer> request) where TAnswer : PacketBase, new()
    {
        // IRequest only ties the request to its answer type; the session takes the packet itself.
        game.Session.Ask((PacketBase)request);
        var answer = game.Session.Last<TAnswer>();
        // Without this, a later request that got no answer of its type could be given this old
        // one.
        game.Session.Sent.Clear();
        return answer;
    }

    /// <summary>
    /// Claims are sent for each row, earned or not, and most answers are ignored: the server
    /// decides what is due.
    /// </summary>
    void Collect()
    {
        var tables = game.Tables;
        Ask(new CGMonthlyCheckRequest());
        Ask(new CGSevenDayCheckRequest());
        Ask(new CGExchangeGoldRequest());
        Ask(new CGExchangeEnergyRequest());
        foreach (var mail in Ask(new CGSelectMailListRequest()).mails)
            Ask(new CGExtractMailAttachmentRequest { mailID = mail.mailID });
        foreach (var task in tables.DailyTask)
            Ask(new CGDailyTaskRewardRequest { iRewardID = task.ID });
        foreach (var feat in tables.Assignment)
            Ask(new CGAssignmentReceiveRewardsRequest { assignmentID = feat.ID });
        foreach (var chapter in tables.PVEStarRewards)
            Ask(new CGReceivePVEStarRewardRequest { id = chapter.ID });
        // Draws one at a time until the answer is no longer 0, so the loop relies on a refusal to
        // end.
        foreach (var boat in (int[])[1, 2, 3])
            while (Ask(new CGCouponRequest { couponID = boat, count = 1 }).eResult == 0) { }
        // The filter runs lazily, hero by hero, so fragments are counted after the previous hero
        // has been put together.
        foreach (var hero in tables.HeroBase.Where(hero => hero.Enable == 1 && !game.Player.Heroes.ContainsKey(hero.Id) && game.Count(hero.HeroFragmentId) >= hero.Er_FragmentCount))
            Ask(new CGCompositeHeroRequest { heroContentID = hero.Id });
    }

    /// <summary>
    /// The hero has a place however weak; the strongest others fill the rest, or fewer if the
    /// player has fewer.
    /// </summary>
    List<AHeroCommon> Team() =>
        [Hero, .. game.Player.Heroes.Values.Where(hero => hero != Hero).OrderByDescending(Power).Take(InitValueDefs.TeamHeroCount - 1)];

    int Power(AHeroCommon hero) => game.Player.DescribeForBattle(hero).fightPower;

    void Train()
    {
        // The list is complete before training starts, so growing power does not reshuffle it. The
        // hero comes first and has first call on materials.
        foreach (var hero in Team())
            do
            {
                Ask(new CGOnekeyLevelUpRequest { heroID = hero.ContentID });
                // Read again after each successful upgrade, because the new class has its own row
                // of pieces.
                foreach (var (slot, piece) in Pieces(hero))
                {
                    // The others get what the hero has long outgrown.
                    if (hero == Hero || hero.HeroQuality < Hero.HeroQuality - 1)
                        Make(piece, 1);
                    // Make does not report whether it succeeded, so the bag is asked. Others may
                    // also put on spare pieces that were not made for them.
                    if (game.Count(piece) > 0)
                        Ask(new CGHeroEquipRequest { heroID = hero.ContentID, equipSlot = slot, equipID = piece });
                }
            }
            while (Ask(new CGHeroUpgradeRequest { HeroContentID = hero.ContentID }).eResult == GCHeroUpgradeResult.EResult.Success);

        // All heroes rise, not just the team, since later stars depend on helpers with enough
        // stars of their own. StarUp is built anew for each try because stars change in between.
        foreach (var hero in game.Player.Heroes.Values.ToList())
            while (Ask(StarUp(hero)).eResult == GCHeroStarUpResult.EResult.Success) { }
        foreach (var skill in game.Player.LearnedSkills(Hero).ToList())
            while (Ask(new CGSkillUpRequest { heroID = Bram, skillID = skill.ID }).eResult == GCSkillUpResult.EResult.Success) { }
    }

    /// <summary>What a hero still has to put on for the next class.</summary>
    IEnumerable<(int Slot, int Piece)> Pieces(AHeroCommon hero) => game.Tables.HeroUpgrade.GetElement(hero.ContentID * 100 + hero.HeroQuality) is { } row
        ? Enumerable.Range(0, 6).Select(slot => (slot, row.Equip[slot])).Where(piece => hero.OnGetEquip(piece.slot) != piece.Item2).ToList()
        : [];

    /// <summary>
    /// Count is the stock to reach, not the number to add. With 1 of 3 in the bag 2 are missing,
    /// and a part needed 4 times is then made up to a stock of 8.
    /// </summary>
    void Make(int item, int count)
    {
        var missing = count - game.Count(item);
        if (missing <= 0 || game.Tables.Composite.GetElement(item) is not { } recipe)
            return;
        // For a dropped item the parts are not made first; the request goes out with what is at
        // hand.
        if (!dropped.Contains(item))
            foreach (var part in recipe.needItems)
                Make(part.field1, part.field2 * missing);
        Ask(new CGCompositeRequest { compositeID = item, count = missing });
    }

    /// <summary>
    /// Helpers are named by their fragment ids, each with a count of 0, so every id list has a
    /// number list of equal length.
    /// </summary>
    CGHeroStarUpRequest StarUp(AHeroCommon hero)
    {
        var (friends, comrades) = Helpers(hero);
        return new()
        {
            heroID = hero.ContentID,
            itemIDsRelationships = [.. friends.Select(static help => help.Hero.data!.HeroFragmentId)],
            itemNumsRelationships = [.. friends.Select(static _ => 0)],
            itemIDsSameFactions = [.. comrades.Select(static help => help.Hero.data!.HeroFragmentId)],
            itemNumsSameFactions = [.. comrades.Select(static _ => 0)],
        };
    }

    /// <summary>Who lends a hand with the next star, those who have come furthest first, and how far they have to come.</summary>
    (List<(AHeroCommon Hero, int Star)> Friends, List<(AHeroCommon Hero, int Star)> Comrades) Helpers(AHeroCommon hero)
    {
        // Must come before the row is read, which is taken to exist for the stars that remain.
        if (hero.Star is < FirstStarOfHelpers or >= MostStars)
            return ([], []);
        var step = game.Tables.HeroStarUp.GetElement(hero.Star)!;
        var others = game.Player.Heroes.Values.Where(other => other != hero).OrderByDescending(static other => other.Star).ToList();
        // Friends are chosen first and then left out of the comrades, so nobody helps twice.
        // Either list may be shorter than the step demands.
        var friends = others.Where(other => hero.data!.HeroRelationships.Contains(other.ContentID)).Take(step.needRelationHeroCount).ToList();
        var comrades = others.Where(other => other.data!.Type == hero.data!.Type && !friends.Contains(other)).Take(step.needFactionHeroCount);
        return (friends.ConvertAll(friend => (friend, step.needRelationHeroStar)), [.. comrades.Select(comrade => (comrade, step.needFactionHeroStar))]);
    }

    /// <summary>What the hero's next class and star lack, in what stages bring.</summary>
    IEnumerable<(int Item, int Count)> Wanted() => Pieces(Hero).SelectMany(piece => Parts(piece.Piece, 1)).Concat(Keepsakes(Hero, Math.Min(Hero.Star + 1, MostStars)))
        .GroupBy(static want => want.Item, static want => want.Count).Select(want => (want.Key, Count: want.Sum() - game.Count(want.Key))).Where(static want => want.Count > 0).ToList();

    /// <summary>
    /// Multiplies counts on the way down: two of an item that takes 3 of a part give 6. The bag is
    /// not looked at here; Wanted subtracts it at the end.
    /// </summary>
    IEnumerable<(int Item, int Count)> Parts(int item, int count) => !dropped.Contains(item) && game.Tables.Composite.GetElement(item) is { } recipe
        ? recipe.needItems.SelectMany(part => Parts(part.field1, part.field2 * count))
        : [(item, count)];

    IEnumerable<(int Item, int Count)> Keepsakes(AHeroCommon hero, int star)
    {
        // From star 4 to 6 this yields the fragments of rows 4 and 5. From star 6 on it yields
        // nothing and only helpers count.
        for (var next = hero.Star; next < Math.Min(star, FirstStarOfHelpers); next++)
            yield return (hero.data!.HeroFragmentId, game.Tables.HeroStarUp.GetElement(next)!.needHeroFragment);
        // Ends the recursion at helpers who have already come far enough, and at a hero with all
        // ten stars.
        if (hero.Star >= star)
            yield break;
        var (friends, comrades) = Helpers(hero);
        foreach (var want in friends.Concat(comrades).SelectMany(help => Keepsakes(help.Hero, help.Star)))
            yield return want;
    }

    /// <summary>Onwards as long as fights are won, and then for what is missing.</summary>
    void Play()
    {
        Ask(new CGSetHeroQueueRequest { heroes = [.. Team().OrderBy(static hero => hero.data!.StationType).Select(static hero => hero.ContentID)], queueType = InitValueDefs.PveHeroQueueType });
        // Gather runs only when no new stage was won, and each success gives Advance another try.
        // The visit ends when neither gets anything.
        while (Advance() || Gather()) { }
    }

    /// <summary>
    /// Stops at the first stage won. A stage lost at power 1000 is left alone until the team has
    /// more than 1050, so the same defeat is not repeated within a visit.
    /// </summary>
    bool Advance()
    {
        var power = Team().Sum(Power);
        return game.Tables.PVEStage.Where(stage => game.Player.Stages[stage.ID] is null && power > lost.GetValueOrDefault(stage.ID) * 1.05).ToList().Exists(stage =>
        {
            if (Ask(new CGEnterLevelRequest { levelID = stage.ID }).eResult != GCEnterLevelResult.EResult.Success)
                return false;
            // The fight is worked out here and only its outcome is reported, 3 stars or -1. As the
            // seed is the power, a stronger team also fights with another seed.
            var isWon = BattleCommand.Fight(game.Tables, game.Player.DescribeTeam(forBattle: true), units.Waves(stage), seed: power) is not null;
            Ask(new CGLevelEndRequest { levelID = stage.ID, star = isWon ? 3 : -1 });
            if (!isWon)
                lost[stage.ID] = power;
            return isWon;
        });
    }

    /// <summary>
    /// Wants are worked out anew on each call, as the last stage may have met some. If no stage
    /// drops anything wanted, all score 0 and the highest id goes first. Stages won before are not
    /// fought again, just reported with 3 stars.
    /// </summary>
    bool Gather()
    {
        var wants = Wanted().Select(static want => want.Item).ToHashSet();
        return game.Tables.PVEStage.Where(stage => game.Player.Stages[stage.ID] is not null)
            .OrderByDescending(stage => stage.DropItem.Where(drop => wants.Contains(drop.field1)).Sum(static drop => drop.field2)).ThenByDescending(static stage => stage.ID).ToList()
            .Exists(stage => Ask(new CGEnterLevelRequest { levelID = stage.ID }).eResult == GCEnterLevelResult.EResult.Success && Ask(new CGLevelEndRequest { levelID = stage.ID, star = 3 }).star > 0);
    }
}
