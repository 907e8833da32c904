/*
 * Tests the rules of a team without its screen: places, skill plans, conditions, obstacles and
 * what is stored on the device. The constructor starts a game, logs in and gives the player six
 * heroes with all their skills equipped. Open then loads a formation and places heroes in the
 * given order. A team is a list of six places in which 0 means empty; the first three form the
 * front row and the last three the back row.
 */
using Client.Api;
using Client.Battle.Results;
using Client.Modules;
using Client.Ui.Formation;
using Game.Tests.App;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.Ui;

public sealed class FormationTests : IDisposable
{
    /// <summary>
    /// Hask, Oro, Wren and Bram belong in the front row, Odile and Ysme in the back row. The tests
    /// count on this when they expect a certain place.
    /// </summary>
    const int Hask = 10003, Oro = 10019, Wren = 10105, Bram = 10106, Odile = 10026, Ysme = 10119;

    /// <summary>
    /// Field initialisers run before the constructor's body, so the game is already running when
    /// the constructor logs in.
    /// </summary>
    readonly TestGame game = new TestGame().Start();

    public FormationTests()
    {
        TestGame.LogIn("7");
        var heroes = DataManager.Instance.heroTeamData;
        foreach (var id in new[] { Hask, Oro, Wren, Bram, Odile, Ysme })
        {
            var hero = new HeroInfoData(id);
            hero.AddHeroAllSkill();
            hero.equipedSkills = [.. hero.mSkillList.Keys];
            heroes.AddHero(hero);
        }
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// The result of Place is dropped, so a hero who finds no place is left out silently. Load may
    /// also bring back a stored team, in which case the heroes are added to it.
    /// </summary>
    static Formation Open(FormationRequest request, params int[] heroes)
    {
        var formation = FormationStore.Load(request);
        foreach (var hero in heroes)
            formation.Place(hero);
        return formation;
    }

    [Fact]
    public void Heroes_take_the_places_of_their_row_until_the_team_is_full()
    {
        var formation = Open(new(ForMationType.Pve), Hask, Odile, Oro, Wren);
        // Odile is placed second but lands on place 3, the first of the back row, while the others
        // fill 0 to 2.
        Assert.Equal([Hask, Oro, Wren, Odile, 0, 0], formation.Team.Heroes);
        // Bram is turned away with -1 because the front row is full, although the back row still
        // has room.
        Assert.Equal(-1, formation.Place(Bram));
        // Heroes change places within a row, so Hask and Wren swap; a move from place 0 to place 4
        // would cross the rows and is refused.
        Assert.True(formation.Move(0, 2));
        Assert.False(formation.Move(0, 4));
        Assert.Equal(4, formation.Place(Ysme));
        formation.Remove(Oro);
        Assert.Equal([Wren, 0, Hask, Odile, Ysme, 0], formation.Team.Heroes);
        Assert.Equal(1, formation.Place(Bram));
        // Five heroes make a full team even though place 5 is still empty.
        Assert.True(formation.IsFull);
    }

    /// <summary>The farm's team is full, and as old as its first visit there.</summary>
    [Theory]
    [InlineData(3, false)]
    [InlineData(25, true)]
    public void A_lost_team_hears_of_who_has_outgrown_it(int level, bool isMissed)
    {
        var farm = new FormationRequest(ForMationType.PveFarm, 910101);
        FormationStore.Save(Open(farm, Hask, Oro, Wren, Odile, Ysme));
        // Bram is the one hero missing from the saved farm team. At level 3 he is no gain and is
        // not mentioned; at level 25 he is suggested for joining.
        DataManager.Instance.heroTeamData.AddHero(new HeroInfoData(Bram, level, 1, 1));
        Assert.Equal(isMissed, GrowUp.Hints([new() { contentID = Hask }], farm, isStubborn: false).Contains((Bram, GrowUpType.Join)));
    }

    [Fact]
    public void An_empty_team_says_what_keeps_it_at_home()
    {
        Assert.Equal("AssignLineupTip", Open(new(ForMationType.Pve)).Obstacle);
        Assert.Equal("Formation_NobodyFree", Open(new(ForMationType.Pve) { Excluded = [Hask, Oro, Wren, Bram, Odile, Ysme] }).Obstacle);
        Assert.Equal("Expedition_HeroesTooYoung", Open(new(ForMationType.Expedition)).Obstacle);
        // Hask fills only the first team, and an empty one among the others is enough to hold up
        // the match.
        Assert.Equal("Formation_TeamEmpty", Open(new(ForMationType.Pvp3V3), Hask).Obstacle);

        // Of the only faction that is let in nobody is a woman.
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.ConditionIDs, "23,42", false);
        PlayerPrefsManager.OnSetCodition("PvpManual", [23, 42]);
        // Nobody is placed, so the obstacle comes from the rules alone, and it appears only after
        // they are applied.
        var strict = Open(new(ForMationType.PvpManual));
        strict.Apply(FormationRules.Stored("PvpManual"));
        Assert.Equal("Formation_NobodyAllowed", strict.Obstacle);
    }

    [Fact]
    public void A_hero_stands_in_one_team_unless_the_teams_train_with_each_other()
    {
        // The second value is what Place returns for Hask in the second team while he stands in
        // the first: -1 means refused, 0 is the first place.
        foreach (var (mode, again) in new[] { (ForMationType.Pvp3V3, -1), (ForMationType.PveTrain, 0) })
        {
            var formation = Open(new(mode), Hask);
            formation.Current = 1;
            // A loaded team may already have heroes in it. Emptying it makes sure that a refusal
            // comes from the first team and not from a lack of room.
            while (formation.Team.Count > 0)
                formation.Remove(formation.Team.Heroes.First(static hero => hero > 0));
            Assert.Equal(again, formation.Place(Hask));
        }
    }

    [Fact]
    public void Teams_of_one_match_share_the_captains_skill()
    {
        const int Skill = 300302;
        var formation = Open(new(ForMationType.Pvp3V3));
        // One team has the skill already; choosing it must still give it to all teams and not take
        // it away from this one.
        formation.Teams[1].CaptainSkill = Skill;
        formation.ChooseCaptainSkill(Skill);
        Assert.All(formation.Teams, static team => Assert.Equal(Skill, team.CaptainSkill));
    }

    /// <summary>
    /// Reach gives the index of the last entry that a combo starting at 0 may include. In "1,2,1,3"
    /// hero 1 returns at index 2, so it ends at 1; with at most three entries "1,2,3,4" ends at 2,
    /// and with one it stays at 0.
    /// </summary>
    [Theory]
    // Combos end before a hero who takes part already, before the captain's skill and where the level ends them.
    [InlineData("1,2,1,3", 5, 1)]
    [InlineData("1,2,-1,3", 5, 1)]
    [InlineData("1,2,3,4", 3, 2)]
    [InlineData("1,2", 1, 0)]
    public void Combos_reach_as_far_as_they_may(string heroes, int longest, int reach) => Assert.Equal(reach, PlanOf(heroes).Reach(0, longest));

    [Fact]
    public void A_combo_takes_one_turn_and_is_dissolved_as_a_whole()
    {
        var plan = PlanOf("1,2,3,4,5");
        // Joins the entries 1 to 3. They share turn 2, so the last entry moves up from turn 5 to
        // turn 3.
        plan.Link(1, 3);
        Assert.Equal([1, 2, 2, 2, 3], Enumerable.Range(0, 5).Select(plan.TurnOf));
        Assert.Equal((1, 3), plan.ComboAt(2));
        // Taking out the middle entry frees the other two as well; no combo of two is left behind.
        plan.RemoveAt(2);
        Assert.All(plan.Entries, static entry => Assert.Equal(-1, entry.bCombo));

        // What was stored may be torn.
        var stored = AAvatarCommon.StringToSkillQueue("1:11:1:1,2:12:1:1,3:13:2:1,4:14:1:1");
        plan = new(stored);
        // The third field reads 1, 1, 2, 1, so the group of 1 is interrupted. Mend dissolves all
        // of it, including the first two entries, which do stand side by side.
        plan.Mend(5);
        Assert.All(plan.Entries, static entry => Assert.Equal(-1, entry.bCombo));
    }

    [Fact]
    public void Who_leaves_takes_the_own_skills_out_of_the_plan()
    {
        var formation = Open(new(ForMationType.Pve), Hask, Oro);
        formation.Team.Plan.Add(Hask, 100034, CharacterType.HeroCharacter);
        formation.Team.Plan.Add(Oro, 100191, CharacterType.HeroCharacter);
        formation.Remove(Hask);
        // Only the entry of the hero who left is gone; Oro's stays.
        Assert.Equal([Oro], formation.Team.Plan.Entries.Select(static entry => entry.heroID));
    }

    [Fact]
    public void Rules_of_the_player_send_heroes_home_and_count_only_today()
    {
        // Three heroes at most, and no defenders; the second kind was not drawn today.
        AClientApis.myAvatar!.SetParamValue(ParamNameDefs.ConditionIDs, "11,21", false);
        PlayerPrefsManager.OnSetCodition("PvpManual", [12, 31]);
        // All five are placed first, since the rules take effect only with Apply. It then sends
        // Hask and Oro home, and the three who remain keep their places. The 2 points come from
        // condition 12 alone, as 31 does not count.
        var formation = Open(new(ForMationType.PvpManual), Hask, Oro, Wren, Odile, Ysme);
        formation.Apply(FormationRules.Stored("PvpManual"));
        Assert.Equal(2, formation.Rules.Points);
        Assert.Equal([0, 0, Wren, Odile, Ysme, 0], formation.Team.Heroes);
    }

    [Fact]
    public void The_device_brings_back_the_last_team_without_who_is_gone()
    {
        var formation = Open(new(ForMationType.PvpManual), Hask, Odile);
        formation.Team.Plan.Add(Hask, 100034, CharacterType.HeroCharacter);
        formation.Team.UsesPlan = true;
        FormationStore.Save(formation);
        // Odile leaves the player's heroes after the team was saved, so it is Load that has to
        // drop her and keep the rest, with the plan and its switch.
        DataManager.Instance.heroTeamData.havaHeroList.Remove(Odile);

        var again = FormationStore.Load(new(ForMationType.PvpManual)).Team;
        Assert.Equal([Hask, 0, 0, 0, 0, 0], again.Heroes);
        Assert.True(again.UsesPlan);
        Assert.Equal(100034, Assert.Single(again.Plan.Entries).skillID);

        // Whoever is sent back at the start may still think better of the order.
        FormationStore.SwitchPlan(formation, on: false);
        // The team is not saved again after the switch, so SwitchPlan itself must have cleared the
        // stored plan while leaving the stored heroes alone.
        again = FormationStore.Load(new(ForMationType.PvpManual)).Team;
        Assert.Equal([Hask, 0, 0, 0, 0, 0], again.Heroes);
        Assert.Empty(again.Plan.Entries);
    }

    /// <summary>
    /// Builds a plan of unlinked entries out of hero numbers, with skill 10 + hero: hero 2 gets
    /// skill 12. A negative number such as -1 becomes an entry of the captain.
    /// </summary>
    static SkillPlan PlanOf(string heroes) => new(heroes.Split(',').Select(int.Parse).Select(static hero => new HeroSkillQueue
    {
        heroID = hero, skillID = 10 + hero, bCombo = -1, type = (int)(hero < 0 ? CharacterType.TeamCharacter : CharacterType.HeroCharacter),
    }));
}
