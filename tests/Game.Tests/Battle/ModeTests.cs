/*
 * Takes the whole client through its battles, from the request that starts one to the windows
 * after it and the way back to the city. Assemble enters the city and gives the player heroes and
 * line-ups, Begin or Scenes.StartBattle starts a fight, and Until steps frames until a phase or
 * window is reached. A result is held back until Acknowledge sends the answer named in the
 * battle's plan. Scenes, windows and player data are static and are reset by a new TestGame, so
 * one game at a time is used and helpers look them up afresh.
 */
using Client.Api;
using Client.Battle.Flow;
using Client.Battle.Hud;
using Client.Battle.Modes;
using Client.Battle.Results;
using Client.Modules;
using Client.Ui.Formation;
using Client.Ui.Hero;
using Client.Ui.Pve;
using Client.Ui.Pvp;
using Client.Ui.Social;
using Game.Tests.App;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;
using ESession = Shared.Net.Packets.RealtimeSessionInform.ESession;

namespace Game.Tests.Battle;

/// <summary>Every kind of battle in the whole client, from what its screen records to its last window.</summary>
public sealed class ModeTests : IDisposable
{
    const int Level = 40, Star = 5;
    /// <summary>
    /// The index is the place in the line-up. The first two also make up Weak, and the first alone
    /// is Single.
    /// </summary>
    static readonly int[] Team = [10106, 10003, 10026, 10139, 10104, 10119];

    /// <summary>
    /// Start also waits for the login to be over, as no web services are brought along. The field
    /// is not readonly because one test replaces the game several times.
    /// </summary>
    TestGame game = new TestGame().Start();

    static SceneManager Scenes => SceneManager.Instance;
    /// <summary>
    /// Looked up at each use, since every battle scene brings its own. It may be read only once the
    /// battle scene is there.
    /// </summary>
    static SceneAI_BattleAuto Battle => Scenes.mSceneAI!;

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Builds new heroes at each reading, so a test that changes them does not affect another. Two
    /// heroes of level 5 against the six of Strong leave no doubt who wins.
    /// </summary>
    static List<HeroInfo> Weak => [.. Team[..2].Select(static (id, place) => new BattleUnits(GameTables.Current).Hero(id, place, 5))];
    static List<HeroInfo> Strong => [.. Team.Select(static (id, place) => new BattleUnits(GameTables.Current).Hero(id, place, Level, Star, Star))];

    /// <summary>
    /// Works out a real fight between unequal teams and returns its result for replays. Side A wins
    /// if isWon is true, whichever side the player is on later.
    /// </summary>
    static GCPVPBattleResult Decided(bool isWon) => new BEX_ScriptMaker(GameTables.Current, 1).StartMakeScript(
        new() { timeLimit = 120, levelA = Level, levelB = Level, teamAHeroList = isWon ? Strong : Weak, teamBHeroList = isWon ? Weak : Strong }, 1, BATTLE_TYPE.PVP);

    static ChosenTeam Chosen => new(Team, [], false, 0);
    static ChosenTeam Single => new([Team[0]], [], false, 0);
    static List<ItemInfo> Finds => [new() { contentID = 100001, num = 2 }];
    static List<int> Monsters => [1501, 5503, 1502, 5503, 1501];

    /// <summary>One that sails this season.</summary>
    static ZOR_Data_EndlessDoungon Voyage => GameTables.Current.EndlessDoungon.First(AClientApis.myAvatar!.Rules.Items.IsEndlessDoungeonInTime);

    /// <summary>
    /// Holds functions rather than battles, because tables and avatar exist only once a game runs.
    /// Last is the window that ends the mode. One bout won and one lost make no victory, so "three
    /// teams" ends with UI_BattleFail; "guild duel" is lost by side A but seen from side B, so it
    /// ends with UI_BattleWin.
    /// </summary>
    static readonly Dictionary<string, (Func<BattleRequest> Battle, UITYPE Last)> Kinds = new()
    {
        ["stage"] = (static () => new StageBattle(100103, Finds), UITYPE.UI_BattleWin),
        ["event"] = (static () => new MapEventBattle(41, Finds), UITYPE.UI_BattleWin),
        ["friend"] = (static () => new FriendBattle("", 1) { Opponents = new(Weak, [], false) }, UITYPE.UI_BattleWin),
        ["farm"] = (static () => new FarmBattle(902001, Chosen) { Finds = Finds, HasExtraRewards = true }, UITYPE.UI_BattleWin),
        ["training ground"] = (static () => new TrainingGroundBattle(GameTables.Current.PVEStageFarmEndless.First().id, [Single, Chosen]) { Finds = Finds, HasExtraRewards = true }, UITYPE.UI_BattleWin),
        ["mine"] = (static () => new MineBattle(1000301, Chosen), UITYPE.UI_BattleWin),
        ["tower"] = (static () => new TowerBattle(Monsters, 0), UITYPE.UI_BattleWin),
        ["voyage"] = (static () => new VoyageBattle(Voyage.ID, 2) { Monsters = Monsters, Rewards = Finds }, UITYPE.UI_BattleWin),
        ["arena by hand"] = (static () => new ManualArena(Chosen, Weak, Finds), UITYPE.UI_BattleWin),
        ["three teams"] = (static () => new ArenaReplay([Decided(true), Decided(false)], PvpAutoFightType.Normal, Bram) { Rewards = Finds }, UITYPE.UI_BattleFail),
        ["live duel again"] = (static () => new LiveDuelReplay(Decided(true), []), UITYPE.UI_BattleCpmplete),
        ["expedition"] = (static () => new ExpeditionReplay(Decided(true)) { Rewards = Finds }, UITYPE.UI_BattleWin),
        ["cell"] = (static () => new ExploreReplay(GameTables.Current.ExploreData.First().ID, Decided(true), Place: 1, IsNew: true) { Rewards = Finds }, UITYPE.UI_BattleWin),
        ["guild's voyage"] = (static () => new GuildStageReplay(-1) { Fights = [Decided(false)] }, UITYPE.UI_BattleCpmplete),
        ["guild duel"] = (static () => new GuildDuelReplay(Decided(false), BATTLE_SIDE.B, static () => { }), UITYPE.UI_BattleWin),
    };

    static MatchPlayer Bram => new("Bram", 12, "", "");

    /// <summary>
    /// Passes names instead of requests, so listing the cases needs no running game.
    /// </summary>
    public static TheoryData<string> KindNames => [.. Kinds.Keys];

    static void Begin(string kind) => Scenes.StartBattle(Kinds[kind].Battle());

    /// <summary>
    /// The scene type alone is not enough, as the change of scene may still be going on.
    /// </summary>
    static bool IsFighting => Scenes is { sceneType: SceneType.Battle, isChangeScene: false };

    /// <summary>
    /// Has to come before a test changes the avatar, since EnterCity logs in with a new one. The
    /// heroes must be owned before they are put into places.
    /// </summary>
    void Assemble()
    {
        game.EnterCity();
        foreach (var hero in Strong)
            DataManager.Instance.heroTeamData.AddHero(hero);
        // Equips every skill a hero has, so that fights use them all.
        foreach (var hero in DataManager.Instance.heroTeamData.havaHeroList.Values)
            hero.equipedSkills = [.. hero.mSkillList.Keys];
        // Stages, arena and tower each keep a line-up of their own; all three get the same six
        // heroes.
        foreach (var lineup in new[] { InitValueDefs.PveHeroQueueType, InitValueDefs.ArenaHeroQueueType, InitValueDefs.TowerHeroQueueType })
            for (var place = 0; place < Team.Length; place++)
                AClientApis.myAvatar!.OnSetHeroContentIDFromSlot(place, Team[place], lineup);
    }

    [Theory]
    [MemberData(nameof(KindNames))]
    public void Every_mode_is_fought_to_its_last_window(string kind)
    {
        Assemble();
        Begin(kind);
        Until(() => IsFighting);
        // Belongs to the battle scene, so it can be set only after that is there. Otherwise a
        // story would wait for a click before the fight.
        Battle.isSkipStory = true;
        Until(() => Battle.BattlePhash == BattlePhase.Battle);
        for (var bout = -1; Battle.BattlePhash < BattlePhase.Finish; game.Step())
        {
            // The fight changes with the bout and starts by hand, so automatic play is switched on
            // again for each. Starting at -1 makes bout 0 count as new.
            if (bout != Battle.Bout)
                (bout, Battle.Fight.IsAutomatic) = (Battle.Bout, true);
            // Set in every frame, so a bout that resets the speed is fast again at once.
            Battle.Clock.Speed = 4;
        }

        // What is shown agrees with the result, whoever has worked it out.
        foreach (var hero in Battle.Outcome!.Result.finalTeamA.Where(static hero => hero.lastHp > 0))
            Assert.Equal(hero.lastHp, Battle.Field.GetCharacter(hero.charid)!.mCharaData.Hp, 1.5f);

        // The result phase waits for the server. The frames before the answer let the scene run
        // while nothing has come yet.
        Until(() => Battle.BattlePhash == BattlePhase.Result);
        game.Step(30);
        Acknowledge();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        Until(() => !TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        game.Step(2);
        // The rewards lie in front of the last window and would hold it back. Modes without
        // rewards have nothing to close here.
        TestGame.Windows.CloseUI(UITYPE.UI_BoxRewardPreview);
        Until(() => TestGame.Windows.IsOpen(Kinds[kind].Last));
        // Three seconds, so that errors in the animations of the last window get into the log
        // before it is left.
        game.Step(90);

        Scenes.EnterCityMain();
        Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
        // Covers the whole way, from the start of the client to the return to the city.
        Assert.DoesNotContain(game.Errors, static error => error.Contains("Exception", StringComparison.Ordinal));
    }

    [Fact]
    public void Heroes_who_are_as_far_as_their_captain_allows_claim_to_have_learned_nothing()
    {
        Assemble();
        var full = DataManager.Instance.heroTeamData.havaHeroList[Team[0]];
        // Picks the captain's level whose limit for heroes is just the hero's level, 40, so this
        // hero cannot rise further.
        AClientApis.myAvatar!.Level = GameTables.Current.ExpData.First(row => row.MaxHeroLevel == full.heroLevel).id;
        // Full experience at the highest level allowed; the other five heroes still have room to
        // learn.
        full.heroExp = full.heroMaxExp = GameTables.Current.ExpData.GetElement(full.heroLevel)!.HeroMaxExp;
        Begin("stage");
        Until(() => IsFighting);
        Battle.isSkipStory = true;
        Until(() => Battle.BattlePhash == BattlePhase.Battle);
        Battle.SkipBattle();
        Until(() => Battle.BattlePhash == BattlePhase.Result);
        Acknowledge();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BoxRewardPreview));
        TestGame.Windows.CloseUI(UITYPE.UI_BoxRewardPreview);
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BattleWin));
        // Four seconds for the bars to reach their final state.
        game.Step(120);
        var cards = TestGame.Windows.GetUIScript<UI_BattleWin>()!.Node.AllBelow<HeroItem>(inactiveToo: false).ToList();
        // Of all visible cards, the one without a text for experience must be that of the full
        // hero, and its bar must stand at the end.
        Assert.Equal([Team[0]], cards.Where(static card => !card.expText.Node.Active).Select(static card => card.heroid));
        Assert.Equal(1, cards.Single(card => card.heroid == Team[0]).expSlider.Value);
    }

    [Fact]
    public void Teams_are_set_up_where_they_will_fight()
    {
        Assemble();
        var tables = GameTables.Current;
        // Pairs a kind of battle with the request its formation screen gets. No fight is started:
        // the places in the plan are compared with those the screen works out for itself.
        foreach (var (kind, team) in new (string, FormationRequest)[]
        {
            ("stage", new(ForMationType.Pve, 100103)), ("event", new(ForMationType.MapEvent, 41)), ("farm", new(ForMationType.PveFarm, 902001)),
            ("training ground", new(ForMationType.PveTrainingGround, tables.PVEStageFarmEndless.First().id)), ("mine", new(ForMationType.SoulMine, 1000301)),
            ("tower", new(ForMationType.ReplicaStage) { Entry = 1 }), ("voyage", new(ForMationType.ReplicaStage, 2) { Entry = tables.EndlessDoungon.First().ID }),
        })
            Assert.Equal(Kinds[kind].Battle().Plan()!.Places, FormationModes.Of(team.Mode).Places(team));
    }

    [Fact]
    public void Whoever_leaves_a_fight_tells_the_server_that_it_is_lost()
    {
        Assemble();
        Outcome? told = null;
        // Takes the real plan and replaces its report, so that the test sees the outcome. The
        // function still has to return a request, as there is something to send.
        Scenes.StartBattle(new StagedBattle(() => Kinds["training ground"].Battle().Plan()! with
        {
            Report = outcome =>
            {
                told = outcome;
                return new CGEndFarmRequest();
            },
        }));
        Until(() => IsFighting && Battle.BattlePhash == BattlePhase.Battle);
        var settings = TestGame.Windows.Open<UI_BattleSettings>()!;
        // One frame for the window to get ready before its button is used.
        game.Step();
        settings.exitButton.Click();
        // Checked without another frame: the report is made in the click itself. Grade -1 stands
        // for a fight that was left, with no wave passed and nobody beaten.
        Assert.Equal((-1, 0, 0), (told!.Grade, told.Wave, told.Beaten));
        Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
    }

    [Theory]
    [InlineData(false, "Battle_ClosedLeft")]
    [InlineData(true, "Battle_ClosedWon")]
    public void Whoever_closes_the_game_in_a_fight_hears_how_it_ended(bool isDecided, string end)
    {
        // Given to several games in turn, since what the client remembers of an open fight lies
        // there. No game owns the folder, so the test deletes it.
        var device = Directory.CreateTempSubdirectory("device").FullName;
        Restart();
        Assemble();
        Begin("stage");
        // Past Initialize but not necessarily in battle; a fight that has merely begun must
        // already be remembered.
        Until(() => Scenes is { isChangeScene: false, mSceneAI.BattlePhash: > BattlePhase.Initialize });
        Battle.isSkipStory = true;
        // Here the server has confirmed the result, so the next login must speak of a victory
        // rather than of a fight that was left.
        if (isDecided)
        {
            Battle.SkipBattle();
            Until(() => Battle.BattlePhash == BattlePhase.Result);
            Acknowledge();
            Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        }

        // The first login follows a kill and must bring the message; the second follows an
        // ordinary end and must not repeat it.
        for (var login = 0; login < 2; login++)
        {
            Restart(isKilled: login == 0);
            game.EnterCity();
            game.Step(2);
            Assert.Equal(login == 0, TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
            if (login == 0)
            {
                var news = TestGame.Windows.GetUIScript<UI_SecondConfirm>()!;
                Assert.Equal(("1-4 " + LanguageManager.GetValue("Stage_100103_Name"), LanguageManager.GetValue(end)), (news.title.Text, news.Content.Text));
            }
        }

        game.Dispose();
        Directory.Delete(device, recursive: true);
        // Dispose of the test class runs once more on this field and needs a game that has not
        // ended yet.
        game = new();

        // Ends the current game and starts another on the same device.
        void Restart(bool isKilled = false)
        {
            var settings = Path.Combine(device, "settings.json");
            // Read before the game is disposed and written back afterwards, which undoes whatever
            // closing has saved, just as if the process had been killed. Without a kill the file
            // is not touched, as it may not exist yet.
            var written = isKilled ? File.ReadAllBytes(settings) : [];
            game.Dispose();

            // Without what is written when the game is closed.
            if (isKilled)
                File.WriteAllBytes(settings, written);
            game = new TestGame(device).Start();
        }
    }

    /// <summary>Whatever was paid for it, a report that is lost with the link brings nothing.</summary>
    [Theory]
    [InlineData("stage")]
    [InlineData("arena by hand")]
    public void What_a_fight_has_brought_is_shown_once_the_server_has_heard_of_it(string kind)
    {
        Assemble();
        Begin(kind);
        Until(() => IsFighting);
        Battle.isSkipStory = true;
        Until(() => Battle.BattlePhash == BattlePhase.Battle);
        Battle.SkipBattle();
        Until(() => Battle.BattlePhash == BattlePhase.Result);
        // Ten seconds without an answer from the server; the word of victory must not appear in a
        // single frame of them.
        for (var frame = 0; frame < 300; frame++)
        {
            game.Step();
            Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        }

        Acknowledge();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));

        // Whoever has seen the word goes on with a click. The last ones were still meant for the fight.
        Click();
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        // 50 frames are about 1.7 s, after which a click counts for the window and closes it.
        game.Step(50);
        Click();
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));

        // Goes through the pointer like a real click, unlike the calls on buttons elsewhere,
        // because the question is who receives it. The frames after it let the click take effect.
        void Click()
        {
            game.Stage.Pointer.Move(new(600, 300));
            game.Stage.Pointer.Press();
            game.Stage.Pointer.Release();
            game.Step(3);
        }
    }

    [Fact]
    public void Voyages_and_tower_are_reported_where_they_were_fought()
    {
        Assemble();
        var voyage = Voyage;
        // The tower is fought on the floor above the last one reached, so that is the place its
        // plan must name.
        foreach (var (kind, place) in new[] { ("voyage", voyage.ID), ("tower", AClientApis.myAvatar!.TowerFloor + 1) })
        {
            // Open before the fight, as when a player starts from the map, so that the way back
            // leads there.
            TestGame.Windows.OpenUIWindow(UITYPE.UI_PveMainMap);
            game.Step(3);
            Begin(kind);
            Until(() => IsFighting);
            Assert.Equal(place, Battle.Plan.StageId);
            Until(() => Battle.BattlePhash == BattlePhase.Battle);
            Scenes.EnterCityMain();
            Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
            game.Step(5);
            // The panel of the voyages must be showing after a voyage and not after the tower. A
            // window that is missing counts as not showing.
            Assert.Equal(place == voyage.ID, TestGame.Windows.GetUIScript<UI_PveMainMap>()?.replicaActivituPanel.Node.ActiveInTree ?? false);
        }
    }

    [Fact]
    public void Farms_lead_back_to_the_bed_that_was_chosen()
    {
        Assemble();
        // Two levels are tried, so a bed that is merely selected by default would not pass for
        // both.
        foreach (var level in new[] { 902001, 909001 })
        {
            Scenes.StartBattle(new FarmBattle(level, Chosen));
            Until(() => IsFighting);
            Until(() => Battle.BattlePhash == BattlePhase.Battle);
            Scenes.EnterCityMain();
            Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
            game.Step(5);
            // Single also makes sure that exactly one bed is marked; its country must be that of
            // the level fought.
            var bed = TestGame.Windows.GetUIScript<UI_PveFarmCorporateFactions>()!.corPorateItems.Single(static bed => bed.selectImage.Node.Active);
            Assert.Equal(GameTables.Current.PVEStageFarm.GetElement(level)!.stageCountry, (int)bed.countryType);
        }
    }

    [Fact]
    public void A_guild_duel_leads_back_to_the_choice_of_rivals()
    {
        // Comes before the guild is set, as the login inside it replaces the avatar and would lose
        // the membership.
        Assemble();
        (AClientApis.myAvatar!.CurGuildID, AClientApis.myAvatar.CurGuildPriority) = ("guild", (int)GuildPosition.CEO);
        Begin("guild duel");
        Until(() => IsFighting);
        Scenes.EnterCityMain();
        Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
        game.Step(5);
        Assert.True(TestGame.Windows.GetUIScript<UI_TradeUnionProcessors>()!.challengeObject.startBattleObejct.ActiveInTree);
    }

    [Theory]
    [InlineData(UITYPE.UI_CommonEquipInfoPanel)]
    [InlineData(UITYPE.UI_ConmonEquipPanel, 200103)]
    public void Whoever_fights_for_gear_finds_it_again(UITYPE screen, params int[] way)
    {
        Assemble();
        // Set before the fight and used on the way back. An empty path leads to the panel with the
        // item's details, a path with 200103 to the one where it is put together.
        DataManager.Instance.formationData.battleReturnInfo = new() { heroid = Team[0], getItemId = 200103, slot = 3, syntheticPath = way };
        Begin("stage");
        Until(() => IsFighting);
        Scenes.EnterCityMain();
        Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
        game.Step(5);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_HeroInfo));
        Assert.True(TestGame.Windows.IsOpen(screen));
        // A stage would otherwise lead back to the map, which must not cover the hero's windows.
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_PveMainMap));
    }

    [Fact]
    public void Whoever_looks_for_a_part_of_something_in_the_bag_comes_back_there()
    {
        Assemble();
        // Looks for a recipe whose first part cannot be put together from what is in the bag, so
        // the workbench has to send the player looking for it.
        var recipe = GameTables.Current.Composite.First(static row => DataManager.Instance.bagData.GetItemCompositeFunction(row.needItems[0].field1) <= 0);
        // Slot and hero of -1 mean that the item is not worn by anybody, as when it is opened from
        // the bag.
        var workbench = TestGame.Windows.Open<UI_CommonEquipPanel>(panel => panel.SetData(new(recipe.targetID), slot: -1, isequiped: false, heroID: -1))!;
        game.Step(2);
        workbench.synthesisItems[0].OnCLick();
        game.Step(2);
        var wish = TestGame.Windows.GetUIScript<UI_CommonItemDetails>()!.Wish!;
        // The wish names the item to be made, not the missing part, so the player returns to the
        // recipe.
        Assert.Equal((ReturntTargetType.BackPack, recipe.targetID), (wish.returnPath, wish.getItemId));
    }

    [Fact]
    public void A_defence_that_held_is_a_victory_of_the_own_team()
    {
        Assemble();
        // Side A loses, and the player is made side B: the attacker's defeat is the own victory.
        var fight = Decided(false);
        (fight.avatarIDA, fight.avatarIDB) = ("bram", AClientApis.myAvatar!.AvatarID);
        Scenes.StartBattle(new ArenaReplay([fight], PvpAutoFightType.Report));
        Until(() => IsFighting && Battle.BattlePhash == BattlePhase.Battle);
        Battle.SkipBattle();
        Until(() => Battle.Outcome is not null);
        Assert.True(Battle.IsVictory);
        Assert.InRange(Battle.Outcome!.Stars, 2, 3);
        // ByOwner turns the sides to the player's view, so the own team is the very list of side
        // B.
        Assert.Same(fight.heroBInit, fight.ByOwner().Own.Before);
    }

    [Fact]
    public void Nobody_who_won_a_bout_stands_below_the_victory_of_the_match()
    {
        Assemble();
        // One bout lost and two won: the match is a victory, and the score reads 2:1 with the own
        // side first.
        Scenes.StartBattle(new ArenaReplay([Decided(false), Decided(true), Decided(true)], PvpAutoFightType.Normal, Bram));
        Until(() => IsFighting && Battle.BattlePhash == BattlePhase.Battle);
        Battle.SkipBattle();
        Until(() => Battle.BattlePhash == BattlePhase.Result);
        Assert.True(Battle.IsVictory);
        game.Step(2);
        // The winners of the last bout must be cleared away too, not just the fallen.
        Assert.Empty(Battle.Field.Characters);
        Assert.Equal("2:1", TestGame.Windows.GetUIScript<UI_BattleMain>()!.realtimebattleObject.battleResultText.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Between_two_bouts_of_a_live_duel_the_score_is_told_and_at_its_end_the_standing(bool isAmongTheBest)
    {
        Assemble();
        // One fight serves for all bouts; the score comes from the news of the server, not from
        // how often it was won.
        var (duel, bout, own) = (DataManager.Instance.duelData, Decided(true), AClientApis.myAvatar!.AvatarID);
        (bout.avatarIDA, bout.avatarIDB, duel.Opponent) = (own, "bram", new() { avatarID = "bram" });
        // Among the best the place counts, 12 at first; below them it is the stars, 2 at first.
        if (isAmongTheBest)
            (AClientApis.myAvatar.realtimeBracket, AClientApis.myAvatar.realtimeRank) = ((int)ERealtimeBattleBracket.B1_Highest, 12);
        else
            AClientApis.myAvatar.realtimeScore = 2;
        Assert.True(duel.Begin(News(0)));
        Scenes.StartBattle(new LiveDuel(duel.Bout!, duel.Opponent));
        Until(() => IsFighting && Battle.BattlePhash == BattlePhase.Battle);
        // The opponent has lost one bout, which makes the score 1:0 from the player's side.
        duel.Wait(News(1));
        Until(() => Battle.BattlePhash == BattlePhase.SwitchTeam);
        var display = TestGame.Windows.GetUIScript<UI_BattleMain>()!;
        Assert.Equal(("1:0", DuelHeader.Caption(1)), (display.preludeScore.Text, display.preludeText.Text));
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_RealTimeBattleWaiting));

        // The other one gives up, and nothing hides the winners.
        duel.Finish(News(2));
        // Changed after the start of the duel, so the settlement has both the old place, 12, and
        // the new one, 8, to show.
        AClientApis.myAvatar.realtimeRank = 8;
        Battle.TellAgain();
        // The backdrop of the score between bouts must go, or it would lie over the winners.
        Until(() => !display.animationBackImage.Active);
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_RealTimeBattleSettlement));

        // Stars mean nothing among the best. The lowest bracket has room for two, and the third leads out of it.
        var end = TestGame.Windows.GetUIScript<UI_RealTimeBattleSettlement>()!;
        if (isAmongTheBest)
            Assert.Equal((false, "Place 12", "Place 8"), (end.starGroup.Node.Active, end.lastRankText.Text, end.rankText.Text));
        else
            Until(() => end.grapStars[2].Node.ActiveInTree);

        // The number of bouts the opponent has lost is all that differs between the messages.
        RealtimeSessionInform News(int lost) => new() { battle = bout, loserID = "bram", lBattleDatas = [new() { avatarID = own }, new() { avatarID = "bram", loseCount = lost }] };
    }

    /// <summary>The word about the lost bout is still on the screen.</summary>
    [Fact]
    public void Whoever_wins_a_live_duel_while_a_lost_bout_is_told_hears_what_it_has_brought()
    {
        Assemble();
        var (duel, bout, own) = (DataManager.Instance.duelData, Decided(true), AClientApis.myAvatar!.AvatarID);
        (bout.avatarIDA, bout.avatarIDB, duel.Opponent) = (own, "bram", new() { avatarID = "bram" });
        duel.Begin(new() { battle = bout, lBattleDatas = [] });
        Scenes.StartBattle(new LiveDuel(duel.Bout!, duel.Opponent));
        Until(() => IsFighting && Battle.BattlePhash == BattlePhase.Battle);
        // The news names the player as loser although the fight was worked out as won: who lost a
        // bout is for the server to say.
        duel.Wait(new() { loserID = own, lBattleDatas = [] });
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        // Arrives while the window about the lost bout is open, and its rewards must not be lost
        // behind that.
        duel.Finish(new() { loserID = "bram", lBattleDatas = [], rewards = Finds });
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BoxRewardPreview));
    }

    [Fact]
    public void A_live_duel_that_ends_while_its_next_bout_is_announced_is_over()
    {
        Assemble();
        var (duel, bout, own) = (DataManager.Instance.duelData, Decided(true), AClientApis.myAvatar!.AvatarID);
        (bout.avatarIDA, bout.avatarIDB, duel.Opponent) = (own, "bram", new() { avatarID = "bram" });
        duel.Begin(News(ESession.Battle, 0));
        Scenes.StartBattle(new LiveDuel(duel.Bout!, duel.Opponent));
        Until(() => IsFighting && Battle.BattlePhash == BattlePhase.Battle);
        duel.Wait(News(ESession.Waiting, 1));
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_RealTimeBattleWaiting));
        // Sent as an event, as from the server, so that windows and scene hear it and not just the
        // duel's data.
        Tell(News(ESession.Battle, 1));
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_MatchingSuccess));
        Tell(News(ESession.End, 1));
        // Also stops when a scene change begins, so that a wrong turn shows in the assertions
        // below instead of running out of time.
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_RealTimeBattleSettlement) || Scenes.isChangeScene);
        // Ten seconds in which a bout that was already announced could still pull the player away
        // from the settlement.
        game.Step(300);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_RealTimeBattleSettlement));
        Assert.False(Scenes.isChangeScene);

        RealtimeSessionInform News(ESession what, int number) => new() { eSession = what, battle = bout, battleCount = number, loserID = "bram", lBattleDatas = [new() { avatarID = own }, new() { avatarID = "bram", loseCount = number }] };
        static void Tell(RealtimeSessionInform news) => UEventListener.Instance.DispatchEvent(UEvents.RealtimeSessionInformEvent, news);
    }

    /// <summary>The link was lost, and the other one has given up meanwhile.</summary>
    [Fact]
    public void Nobody_stays_in_a_live_duel_that_ends_while_it_loads()
    {
        Assemble();
        var (duel, bout) = (DataManager.Instance.duelData, Decided(true));
        (bout.avatarIDA, duel.Opponent) = (AClientApis.myAvatar!.AvatarID, new() { avatarID = "bram" });
        duel.Begin(new() { battle = bout, lBattleDatas = [] });
        Scenes.StartBattle(new LiveDuel(duel.Bout!, duel.Opponent));
        // Dispatched right after the start, without a frame between, so it arrives before the
        // battle scene is loaded.
        UEventListener.Instance.DispatchEvent(UEvents.RealtimeBattleEnqueueEvent, new object[] { GCRealtimeBattleEnqueueResult.EResult.BattleEnd, 0L });
        // The city is the scene before the battle as well; without this wait the next condition
        // could hold before anything has happened.
        Until(static () => Scenes.IsBattleScene());
        Until(() => Scenes is { isChangeScene: false, sceneType: SceneType.CityMain });
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
    }

    [Fact]
    public void A_fight_of_the_autopilot_takes_nobody_along_who_has_left()
    {
        Assemble();
        // The automatic case has to come first, as the other one starts a change of scene that
        // would spoil it.
        foreach (var isAutomatic in new[] { true, false })
        {
            DataManager.Instance.expeditionData.isLastBattleAuto = isAutomatic;
            UEventListener.Instance.DispatchEvent(UEvents.CmdEnterYuanZhengLevel, new object[] { GCEnterYuanZhengLevelResult.EResult.Success, Decided(true), new List<ItemInfo>() });
            game.Step(3);
            // The same answer of the server leads into the battle only if the player has asked for
            // the fight in person.
            Assert.Equal(!isAutomatic, Scenes.isChangeScene);
        }
    }

    [Fact]
    public void A_training_ends_when_the_player_has_had_enough()
    {
        // No heroes are handed out, as both teams are named in the request.
        game.EnterCity();
        Scenes.StartBattle(new TrainingDuel(Single, Chosen));
        Until(() => IsFighting);
        Until(() => Battle.BattlePhash == BattlePhase.Battle);
        // Ten seconds of fighting must not bring the training to an end by itself.
        game.Step(300);
        Assert.Equal(BattlePhase.Battle, Battle.BattlePhash);
        // Skipping ends the training without a report or a victory window and leads back to the
        // choice of teams.
        Battle.SkipBattle();
        Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_ForMation));
    }

    [Fact]
    public void The_winners_are_seen_before_a_tale_covers_them()
    {
        Assemble();
        // The first list is told before the fight and opens UI_Story, the third after it and opens
        // UI_AnimationStory; the same number, 1, therefore means different stories.
        Scenes.StartBattle(new StagedBattle(() => Kinds["stage"].Battle().Plan()! with { Stories = new([1], [], [1], []) }));

        // Talks and tales have numbers of their own.
        Until(static () => TestGame.Windows.IsOpen(UITYPE.UI_Story));
        TestGame.Windows.CloseUI(UITYPE.UI_Story);
        Until(() => IsFighting && Battle.BattlePhash == BattlePhase.Battle);
        Battle.SkipBattle();
        Until(() => Battle.BattlePhash == BattlePhase.Ending);
        // After 80 frames, about 2.7 s, the winners must still be in view; after 100, about 3.3 s,
        // the tale must have begun.
        game.Step(80);
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_AnimationStory));
        game.Step(20);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_AnimationStory));
    }

    [Fact]
    public void What_ends_the_first_lessons_is_read_to_its_end()
    {
        Assemble();
        // Just the last list is filled, so the one talk that can open is the one at the end.
        Scenes.StartBattle(new StagedBattle(static () => new FirstTraining().Plan()! with { Stories = new([], [], [], [1]) }));
        Until(() => IsFighting && Battle.BattlePhash == BattlePhase.Battle);
        var settings = TestGame.Windows.Open<UI_BattleSettings>()!;
        game.Step();
        // Even a player who leaves early gets the closing talk, and its skip button must be
        // hidden.
        settings.exitButton.Click();
        Until(static () => TestGame.Windows.IsOpen(UITYPE.UI_Story));
        game.Step(2);
        Assert.False(TestGame.Windows.GetUIScript<UI_Story>()!.leftSkipButton.Node.ActiveInTree);
    }

    /// <summary>The server has taken note of the result.</summary>
    static void Acknowledge() => UEventListener.Instance.DispatchEvent(Battle.Plan.Answer);

    /// <summary>
    /// Uses the field at the time of the call, so it also steps a game that was started later in a
    /// test.
    /// </summary>
    void Until(Func<bool> condition) => game.Until(condition);
}
