/*
 * Trains heroes through client requests and checks the result code together with what was paid, so
 * that a refusal is seen to cost nothing and a success its exact price. Tests first bring the
 * player into the needed state with World.Change, by grants or by setting levels and stars, then
 * ask and compare the latest answer with the model. Most of them work on one hero from the
 * starting set, reached through Hero. Two tests put IDs that no table knows into the player's data
 * instead, as an update that drops content would leave them.
 */
using Server.Commands;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;
using SkillResult = Shared.Net.Packets.GCSkillUpResult.EResult;
using StarResult = Shared.Net.Packets.GCHeroStarUpResult.EResult;

namespace Game.Tests.Server;

/// <summary>What makes heroes stronger, for its price and for nothing less.</summary>
public sealed class TrainingTests : IDisposable
{
    /// <summary>
    /// The keepsake of a hero has the hero's ID plus 370000, as 10106 and 380106 show. The numbers
    /// in the tests on stars follow the same pattern.
    /// </summary>
    const int Bram = 10106, BramsRivet = 380106, Universal = InitValueDefs.ID_WANNENG_STAR2;

    readonly TestWorld game = new();

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Looks the hero up anew on each use. No test grants him, so he has to be among the heroes a
    /// new avatar starts with.
    /// </summary>
    AHeroCommon Hero => game.Player.Heroes[Bram];

    [Fact]
    public void A_skill_rises_to_the_level_of_its_hero_for_gold_and_points()
    {
        var skill = game.Player.LearnedSkills(Hero).First(row => row.Type != 0).ID;
        // A skill may not pass the level of its hero, and both still stand at the beginning.
        Assert.Equal(SkillResult.HeroLowLevel, Train());
        game.World.Change(game.Session, _ => Hero.OnSetLevel(3));
        var (gold, points) = (game.Avatar.Gold, game.Avatar.SkillPoint);
        // With the hero on level 3 the skill goes from 1 to 2 and from 2 to 3, and the third
        // request is refused.
        Assert.Equal([SkillResult.Success, SkillResult.Success, SkillResult.HeroLowLevel], [Train(), Train(), Train()]);
        var costs = game.Tables.SkillCostConfig;
        // The price is found under the level the skill rises from, so rows 1 and 2 are paid, with
        // one point for each step. The refused third request costs neither.
        Assert.Equal((gold - costs.GetElement(1)!.goldCost - costs.GetElement(2)!.goldCost, points - 2), (game.Avatar.Gold, game.Avatar.SkillPoint));
        Assert.Equal(3, game.Player.Describe(Hero).lSkills.Single(known => known.skillID == skill).skillLevel);

        game.World.Change(game.Session, player =>
        {
            // The higher level takes away the earlier reason for a refusal, so that the missing
            // points are the one that shows.
            Hero.OnSetLevel(6);
            player.Avatar.SkillPoint = 0;
        });
        Assert.Equal(SkillResult.NotEnoughSkillPoint, Train());
        game.Session.Ask(new CGSkillUpRequest { heroID = Bram, skillID = 1 });
        // There are still no points, yet the answer names the skill: whether the hero has it is
        // checked before the points are.
        Assert.Equal(SkillResult.InvalidSkill, game.Session.Last<GCSkillUpResult>().eResult);

        SkillResult Train()
        {
            game.Session.Ask(new CGSkillUpRequest { heroID = Bram, skillID = skill });
            return game.Session.Last<GCSkillUpResult>().eResult;
        }
    }

    [Fact]
    public void Six_pieces_make_the_next_class_and_what_was_forged_comes_back()
    {
        var pieces = Enumerable.Range(200101, 6).ToList();
        game.World.Change(game.Session, player =>
        {
            Hero.OnSetLevel(6);
            // Granting the difference leaves exactly one of each piece, also where the avatar had
            // one from the start. That is why none may be left after all six are put on.
            foreach (var piece in pieces)
                player.Grant(piece, 1 - game.Count(piece));
            player.Grant(100011, 50);
        });

        // A piece has its place, and one is not enough for two heroes.
        game.Session.Ask(new CGHeroEquipRequest { heroID = Bram, equipSlot = 1, equipID = pieces[0] });
        Assert.Equal(GCHeroEquipResult.EResult.SlotAndEquipIDNotMatch, game.Session.Last<GCHeroEquipResult>().eResult);
        // Rise is tried with none to five slots filled, before the next piece goes on, so each
        // slot is seen to matter.
        for (var slot = 0; slot < pieces.Count; slot++)
        {
            Assert.Equal(GCHeroUpgradeResult.EResult.UnfullEquipSlots, Rise());
            game.Session.Ask(new CGHeroEquipRequest { heroID = Bram, equipSlot = slot, equipID = pieces[slot] });
            Assert.Equal(GCHeroEquipResult.EResult.Success, game.Session.Last<GCHeroEquipResult>().eResult);
        }

        Assert.Equal(0, pieces.Sum(game.Count));

        // Points are worth gold each; what is too much for the highest level costs nothing.
        var piece0 = game.Tables.ItemEquipment.GetElement(pieces[0])!;
        // One stone is worth one point here, and the request below offers one more than the piece
        // can take.
        var most = game.World.Rules.Items.OnGetMultiPlusMaxPoint(piece0.ID);
        var (gold, stones) = (game.Avatar.Gold, game.Count(100011));
        var feed = new CGEquipMultiPlusRequest { heroContentID = Bram, EquipSlot = 0, lContentIDs = [100011], lContentNums = [most + 1] };
        game.Session.Ask(feed);
        Assert.Equal((GCEquipMultiPlusResult.EResult.Success, most), (game.Session.Last<GCEquipMultiPlusResult>().eResult, game.Session.Last<GCEquipMultiPlusResult>().CurExp));
        // The surplus stone is used up, but no gold is taken for it. Were the limit 10, eleven
        // stones would go and ten times EnhanceConsume be paid.
        Assert.Equal((gold - most * piece0.EnhanceConsume, stones - most - 1), (game.Avatar.Gold, game.Count(100011)));
        game.Session.Ask(feed);
        Assert.Equal(GCEquipMultiPlusResult.EResult.MaxPlusLevel, game.Session.Last<GCEquipMultiPlusResult>().eResult);

        // Not before the hero has the level for it.
        Assert.Equal(GCHeroUpgradeResult.EResult.UnfullEquipSlots, Rise());
        // All slots are full by now, so the refusal above came from the level, although it carries
        // the same result as an empty slot.
        game.World.Change(game.Session, player =>
        {
            player.Avatar.Level = 10;
            Hero.OnSetLevel(10);
        });
        Assert.Equal(GCHeroUpgradeResult.EResult.Success, Rise());
        // The new class starts with empty slots and no points on them. What had been put into the
        // piece is listed as returned in the answer.
        Assert.Equal((2, 0, 0), (Hero.HeroQuality, Hero.OnGetEquip(0), Hero.OnGetEquipPoint(0)));
        Assert.NotEmpty(game.Session.Last<GCHeroUpgradeResult>().lMultiPlusReturn);

        GCHeroUpgradeResult.EResult Rise()
        {
            game.Session.Ask(new CGHeroUpgradeRequest { HeroContentID = Bram });
            return game.Session.Last<GCHeroUpgradeResult>().eResult;
        }
    }

    [Fact]
    public void A_piece_that_an_update_has_dropped_costs_a_hero_nothing_else()
    {
        const int dropped = 299_999;
        var strength = game.Player.DescribeForBattle(Hero).fightPower;
        // The ID is written straight into the parameter of slot 0, past the request for putting
        // pieces on, which checks that they fit.
        game.World.Change(game.Session, _ => Hero.SetParamValue($"{ParamNameDefs.WeaponPre}0", dropped, false));
        var hero = game.Player.DescribeForBattle(Hero);
        // An unknown piece has to be told to the client as an empty slot and must not change the
        // strength.
        Assert.Equal((strength, 0), (hero.fightPower, hero.lEquips[0]));
        Assert.NotEmpty(hero.lParams);
    }

    [Fact]
    public void A_hero_whom_an_update_has_dropped_keeps_nobody_out()
    {
        var store = game.World.Store;
        // The parameter goes into the store and not into the running player, because it is loading
        // that has to cope with a hero no table has.
        store.Save(() => store.SaveParam(game.Player.Id, new(99_999, ParamNameDefs.Level, "5")));
        // A second object with the same ID reads everything from the store, as a new sign-in
        // would. It has to come up with the same number of heroes, the unknown one left out.
        var captain = new Player(game.World.Rules, game.Player.Id);
        captain.Load(store);
        Assert.Equal(game.Player.Heroes.Count, captain.DescribeAll().OfType<GCHeroListInform>().Single().lHeroes.Count);
    }

    [Fact]
    public void A_captain_rises_as_far_as_heroes_do()
    {
        // The largest int also tries the sum for overflow. The level has to stop at 100, and the
        // limit for heroes with it.
        game.World.Change(game.Session, static player => player.AddExp(int.MaxValue));
        Assert.Equal((100, 100), (game.Avatar.Level, game.Avatar.MaxHeroLevel));
    }

    [Fact]
    public void A_new_class_brings_its_skills_along_but_none_that_was_left_at_home()
    {
        var left = Hero.equipedSkills[0];
        game.Session.Ask(new CGEquipSkillRequest { heroID = Bram, skillID = left, bUnequip = true });
        // ToList fixes the skills known now. A lazy query would run only after the rise and leave
        // nothing new to compare.
        var known = game.Player.LearnedSkills(Hero).Select(static skill => skill.ID).ToList();
        game.World.Change(game.Session, player => player.Raise(Hero, classes: 3, stars: 1));
        var learned = game.Player.LearnedSkills(Hero).Select(static skill => skill.ID).Except(known).ToList();
        Assert.NotEmpty(learned);
        // Subset takes the larger set first: all newly learned skills must be among the equipped
        // ones.
        Assert.Subset(Hero.equipedSkills.ToHashSet(), learned.ToHashSet());
        Assert.DoesNotContain(left, Hero.equipedSkills);
    }

    /// <summary>
    /// A sum has to hit 20 exactly: 10 + 20 / 4 + 5 does. 19 keepsakes of a comrade do not divide
    /// by 4, and 84 would make 21, which is too much. In the last two rows the negative numbers
    /// would bring 40 down to 20, and they have to be refused all the same.
    /// </summary>
    [Theory]
    // Own keepsakes, those of a comrade (4 for 1) and universal ones; 20 are needed.
    [InlineData(20, 0, 0, StarResult.Success)]
    [InlineData(19, 0, 0, StarResult.NotEnoughItem)]
    [InlineData(10, 20, 5, StarResult.Success)]
    [InlineData(10, 19, 5, StarResult.HeroFragmentCountNotMatch)]
    [InlineData(0, 84, 0, StarResult.HeroFragmentCountNotMatch)]
    [InlineData(40, -80, 0, StarResult.SomeHeroCannotUse)]
    [InlineData(40, 0, -20, StarResult.HeroFragmentCountNotMatch)]
    public void A_star_takes_keepsakes_of_the_hero_or_what_they_can_be_changed_from(int own, int comrades, int universal, StarResult expected)
    {
        // A comrade is another enabled hero of the same Type. Keepsakes of other heroes would not
        // test the exchange.
        var comrade = game.Tables.HeroBase.First(row => row.Enable == 1 && row.Id != Bram && row.Type == Hero.data!.Type).HeroFragmentId;
        game.World.Change(game.Session, player =>
        {
            player.Grant(BramsRivet, own);
            player.Grant(comrade, 100);
            player.Grant(Universal, 50);
        });
        game.Session.Ask(new CGHeroStarUpRequest { heroID = Bram, itemIDsSameFactions = [comrade], itemNumsSameFactions = [comrades], selectedWanNengCount = universal });
        Assert.Equal(expected, game.Session.Last<GCHeroStarUpResult>().eResult);
        // Both rows that succeed use up all own keepsakes, hence the 0. After a refusal the star
        // and all three stocks must be as they were.
        Assert.Equal(expected == StarResult.Success ? (2, 0, 100 - comrades, 50 - universal) : (1, own, 100, 50), (Hero.Star, game.Count(BramsRivet), game.Count(comrade), game.Count(Universal)));
    }

    /// <summary>
    /// The rows change one thing at a time: a comrade is missing, universal keepsakes take that
    /// place, the friend has two stars where three are needed, one comrade is named twice, or
    /// somebody else stands in for the friend.
    /// </summary>
    [Theory]
    // Odile needs her friend Tavi and two of her own faction, of whom Nix and Juno may come.
    [InlineData(new[] { 380139 }, new[] { 380103, 380107 }, 3, false, StarResult.Success)]
    [InlineData(new[] { 380139 }, new[] { 380103 }, 3, false, StarResult.HeroCountNotMatch)]
    [InlineData(new[] { 380139 }, new[] { 380103 }, 3, true, StarResult.Success)]
    [InlineData(new[] { 380139 }, new[] { 380103, 380107 }, 2, false, StarResult.HeroLowStar)]
    [InlineData(new[] { 380139 }, new[] { 380103, 380103 }, 3, false, StarResult.SomeHeroCannotUse)]
    [InlineData(new[] { 380106 }, new[] { 380103, 380107 }, 3, false, StarResult.SomeHeroCannotUse)]
    public void A_high_star_asks_for_others_who_have_come_far(int[] friends, int[] comrades, int friendStar, bool universal, StarResult expected)
    {
        const int odile = 10026;
        game.World.Change(game.Session, player =>
        {
            foreach (var hero in new[] { 10139, 10103, 10107 })
                player.Grant(hero, 1);
            // Stars can be set only after the grant has put the hero into Heroes. The two comrades
            // keep the stars they came with.
            player.Heroes[10139].Star = friendStar;
            // At six stars the next step asks for other heroes and no longer for keepsakes alone.
            player.Heroes[odile].Star = 6;
            player.Grant(Universal, 20);
        });
        // The heroes are named by their keepsakes, but all the numbers are 0: they only have to be
        // there, and nothing of theirs is spent.
        game.Session.Ask(new CGHeroStarUpRequest
        {
            heroID = odile,
            itemIDsRelationships = [.. friends],
            itemNumsRelationships = [.. friends.Select(_ => 0)],
            itemIDsSameFactions = [.. comrades],
            itemNumsSameFactions = [.. comrades.Select(_ => 0)],
            FactionUseUSoul = universal,
        });
        Assert.Equal(expected, game.Session.Last<GCHeroStarUpResult>().eResult);
        // The missing comrade costs all 20. The only row with the flag is one that succeeds, so
        // the flag alone decides what is left.
        Assert.Equal(universal ? 0 : 20, game.Count(Universal));
    }

    [Fact]
    public void Keepsakes_call_a_hero_and_potions_train_it()
    {
        var data = game.Tables.HeroBase.First(row => row.Enable == 1 && !game.Player.Heroes.ContainsKey(row.Id));
        // Exactly the price is granted, so the second call finds no keepsakes and a hero who is
        // already there.
        game.World.Change(game.Session, player => player.Grant(data.HeroFragmentId, data.Er_FragmentCount));
        game.Session.Ask(new CGCompositeHeroRequest { heroContentID = data.Id });
        Assert.Equal(data.Id, game.Session.Last<GCNewHeroGainInform>().heroContentID);
        game.Session.Ask(new CGCompositeHeroRequest { heroContentID = data.Id });
        Assert.False(game.Session.Last<GCCompositeHeroResult>().bSuccess);

        game.World.Change(game.Session, player =>
        {
            player.Grant(100003, 50);
            player.Grant(100005, 1);
        });
        // One request uses potions until the hero reaches the limit set by the captain's level,
        // and it has to stop there with some of the 50 left.
        game.Session.Ask(new CGOnekeyLevelUpRequest { heroID = data.Id });
        Assert.Equal(game.Avatar.MaxHeroLevel, game.Player.Heroes[data.Id].Level);
        Assert.InRange(game.Count(100003), 1, 49);

        // Nine tenths of it would have been lost.
        Assert.Equal(1, game.Count(100005));
    }

    [Fact]
    public void An_outfit_is_paid_once_and_fits_only_its_own_hero()
    {
        var (own, foreign) = (game.Tables.HeroSkin.First(row => row.HeroId == Bram), game.Tables.HeroSkin.First(row => row.HeroId != Bram));
        // Nothing has been granted for it yet. The answer is not looked at; that the outfit cannot
        // be worn shows that the purchase failed.
        Buy(own.Id);
        Assert.False(Wear(own.Id));

        game.World.Change(game.Session, player => player.Grant(own.Cost.field1, 3 * own.Cost.field2));
        Buy(own.Id);
        Buy(own.Id);
        Buy(foreign.Id);
        // Of three prices one is left: the own outfit was paid once despite two requests, and the
        // foreign one, which costs the same, once.
        Assert.Equal(own.Cost.field2, game.Count(own.Cost.field1));

        // The foreign outfit has been bought by now, so it is the hero and not the missing
        // purchase that stands in the way.
        Assert.False(Wear(foreign.Id));
        Assert.True(Wear(own.Id));
        Assert.Equal(own.Id, game.Player.Describe(Hero).skinID);
        // Outfit 0 takes the present one off and needs no purchase.
        Assert.True(Wear(0));

        void Buy(int skin) => game.Session.Ask(new CGUnlockSkinRequest { skinID = skin });

        bool Wear(int skin)
        {
            game.Session.Ask(new CGChangeSkinRequest { heroID = Bram, skinID = skin });
            return game.Session.Last<GCChangeSkinResult>().bSuccess;
        }
    }
}
