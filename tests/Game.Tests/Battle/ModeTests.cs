using System.Globalization;
using Client.Api;
using Client.Battle.Flow;
using Client.Battle.Hud;
using Client.Ui.Pve;
using Client.Modules;
using Game.Tests.App;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Battle;

/// <summary>Every kind of battle in the whole client, from what its screen records to its last window.</summary>
public sealed class ModeTests : IDisposable
{
    const int Level = 40, Star = 5;
    static readonly int[] Team = [10106, 10003, 10026, 10139, 10104, 10119];

    TestGame game = new TestGame().Start();

    static SceneManager Scenes => SceneManager.Instance;
    static SceneAI_BattleAuto Battle => Scenes.mSceneAI!;
    static List<HeroSkillQueue> NoQueue => [];

    public void Dispose() => game.Dispose();

    static List<HeroInfo> Weak => [.. Team[..2].Select(static (id, place) => new BattleUnits(GameTables.Current).Hero(id, place, 5))];
    static List<HeroInfo> Strong => [.. Team.Select(static (id, place) => new BattleUnits(GameTables.Current).Hero(id, place, Level, Star, Star))];

    static GCPVPBattleResult Decided(bool isWon) => new BEX_ScriptMaker(GameTables.Current, 1).StartMakeScript(
        new() { timeLimit = 120, levelA = Level, levelB = Level, teamAHeroList = isWon ? Strong : Weak, teamBHeroList = isWon ? Weak : Strong }, 1, BATTLE_TYPE.PVP);

    static OrderedDictionary<int, List<int>> Teams => new() { [1] = [Team[0]], [2] = [.. Team] };

    /// <summary>How each kind begins, and the window that closes it.</summary>
    public static TheoryData<SceneType, UITYPE> Modes => new()
    {
        { SceneType.PVEBattle, UITYPE.UI_BattleWin },
        { SceneType.MapEvent, UITYPE.UI_BattleWin },
        { SceneType.FriendsBattle, UITYPE.UI_BattleWin },
        { SceneType.PveFarm, UITYPE.UI_BattleWin },
        { SceneType.PveTrainingGround, UITYPE.UI_BattleWin },
        { SceneType.SoulMine, UITYPE.UI_BattleWin },
        { SceneType.PveReplica, UITYPE.UI_BattleWin },
        { SceneType.PVPManualBattle, UITYPE.UI_BattleWin },
        { SceneType.PVPBattle, UITYPE.UI_BattleFail },
        { SceneType.RealTimeLog, UITYPE.UI_BattleCpmplete },
        { SceneType.ExpeditionPvp, UITYPE.UI_BattleWin },
        { SceneType.ExploreGridPvp, UITYPE.UI_BattleWin },
        { SceneType.GuildLevel, UITYPE.UI_BattleCpmplete },
        { SceneType.GuildBattle, UITYPE.UI_BattleWin },
    };

    static void Begin(SceneType type)
    {
        List<ItemInfo> finds = [new() { contentID = 100001, num = 2 }];
        switch (type)
        {
            case SceneType.PVEBattle: Scenes.RecordPveStageId(100103); Scenes.StartPveBattle(finds); break;
            case SceneType.MapEvent: Scenes.RecordPveStageId(41); Scenes.StartMapEventBattle(finds); break;
            case SceneType.FriendsBattle: Scenes.StartFriendsBattle(Weak, NoQueue, false, 0); break;
            case SceneType.PveFarm:
                Scenes.RecordPveStageId(902001);
                Scenes.StartPveFarmRequest([.. Team], NoQueue, false, 0);
                Scenes.StartPveFarmBattle(finds, true);
                break;
            case SceneType.PveTrainingGround:
                Scenes.RecordPveStageId(GameTables.Current.PVEStageFarmEndless.First().id);
                Scenes.StartPveFarmRequest(Teams, [], [false, false], 0);
                Scenes.StartPveFarmTrainingGroundBattle(finds, true);
                break;
            case SceneType.SoulMine:
                Scenes.RecordPveStageId(1000301);
                Scenes.StartSoulMineRequest([.. Team], NoQueue, false, 0);
                Scenes.StartSoulMineBattle();
                break;
            case SceneType.PveReplica: Scenes.StartPveReplicaBattle([1501, 5503, 1502, 5503, 1501], finds, 0); break;
            case SceneType.PVPManualBattle: Scenes.beChallengedHeroList = Weak; Scenes.StartPvpManualBattle([.. Team], NoQueue, false, 0, finds); break;
            case SceneType.PVPBattle: Scenes.StartPVPBattle([Decided(true), Decided(false)], PvpAutoFightType.Normal, finds, "Bram", 12, "", ""); break;
            case SceneType.RealTimeLog: Scenes.StartRealTimeBattleLog(Decided(true), finds); break;
            case SceneType.ExpeditionPvp: Scenes.StartExpeditionPvp(Decided(true), finds); break;
            case SceneType.ExploreGridPvp: Scenes.StartExploreGridPvp(Decided(true), PvpAutoFightType.Normal, finds); break;
            case SceneType.GuildLevel: Scenes.StartGuildLevelBattle(Decided(false)); break;
            case SceneType.GuildBattle: Scenes.StartGuildBattle(Decided(false), BATTLE_SIDE.B); break;
        }
    }

    void Assemble()
    {
        game.EnterCity();
        foreach (var hero in Strong)
            DataManager.Instance.heroTeamData.AddHero(hero);
        foreach (var hero in DataManager.Instance.heroTeamData.havaHeroList.Values)
            hero.equipedSkills = [.. hero.mSkillList.Keys];
        foreach (var lineup in new[] { InitValueDefs.PveHeroQueueType, InitValueDefs.ArenaHeroQueueType, InitValueDefs.TowerHeroQueueType })
            for (var place = 0; place < Team.Length; place++)
                AClientApis.myAvatar!.OnSetHeroContentIDFromSlot(place, Team[place], lineup);
    }

    [Theory]
    [MemberData(nameof(Modes))]
    public void Every_mode_is_fought_to_its_last_window(SceneType type, UITYPE last)
    {
        Assemble();
        Begin(type);
        Until(() => Scenes.sceneType == type && !Scenes.isChangeScene);
        Battle.isSkipStory = true;
        Until(() => Battle.BattlePhash == BattlePhase.Battle);
        for (var bout = -1; Battle.BattlePhash < BattlePhase.Finish; game.Step())
        {
            if (bout != Battle.Bout)
                (bout, Battle.Fight.IsAutomatic) = (Battle.Bout, true);
            Battle.Clock.Speed = 4;
        }

        // What is shown agrees with the result, whoever has worked it out.
        foreach (var hero in Battle.Outcome!.Result.finalTeamA.Where(static hero => hero.lastHp > 0))
            Assert.Equal(hero.lastHp, Battle.Field.GetCharacter(hero.charid)!.mCharaData.Hp, 1.5f);

        Until(() => Battle.BattlePhash == BattlePhase.Result);
        game.Step(30);
        Battle.ShowResultPanel();
        Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        Until(() => !TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        game.Step(2);
        TestGame.Windows.CloseUI(UITYPE.UI_BoxRewardPreview);
        Until(() => TestGame.Windows.IsOpen(last));
        game.Step(90);

        Scenes.EnterCityMain();
        Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
        Assert.DoesNotContain(game.Errors, static error => error.Contains("Exception", StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(false, "Battle_ClosedLeft")]
    [InlineData(true, "Battle_ClosedWon")]
    public void Whoever_closes_the_game_in_a_fight_hears_how_it_ended(bool isDecided, string end)
    {
        var device = Directory.CreateTempSubdirectory("device").FullName;
        Restart();
        Assemble();
        Begin(SceneType.PVEBattle);
        Until(() => Scenes is { isChangeScene: false, mSceneAI.BattlePhash: > BattlePhase.Initialize });
        Battle.isSkipStory = true;
        if (isDecided)
        {
            Battle.SkipBattle();
            Until(() => Battle.BattlePhash == BattlePhase.Result);
            Battle.ShowResultPanel();
            Until(() => TestGame.Windows.IsOpen(UITYPE.UI_BattleVictory));
        }

        for (var login = 0; login < 2; login++)
        {
            Restart();
            game.EnterCity();
            game.Step(2);
            Assert.Equal(login == 0, TestGame.Windows.IsOpen(UITYPE.UI_SecondConfirm));
            if (login == 0)
                Assert.Equal(string.Format(CultureInfo.InvariantCulture, LanguageManager.GetValue(end), "1-4 " + LanguageManager.GetValue("Stage_100103_Name")), TestGame.Windows.GetUIScript<UI_SecondConfirm>()!.Content.Text);
        }

        game.Dispose();
        Directory.Delete(device, recursive: true);
        game = new();

        void Restart()
        {
            game.Dispose();
            game = new TestGame(device).Start();
        }
    }

    [Fact]
    public void Voyages_and_tower_are_reported_where_they_were_fought()
    {
        Assemble();
        var voyage = GameTables.Current.EndlessDoungon.First();
        foreach (var (entry, leg, place) in new[] { (voyage.ID, 2, voyage.ID), (1, 0, AClientApis.myAvatar!.TowerFloor + 1) })
        {
            TestGame.Windows.OpenUIWindow(UITYPE.UI_PveMainMap);
            game.Step(3);
            Scenes.RecordReplicaStageId(entry, leg);
            Begin(SceneType.PveReplica);
            Until(() => Scenes.sceneType == SceneType.PveReplica && !Scenes.isChangeScene);
            Assert.Equal(place, Battle.Plan.StageId);
            Until(() => Battle.BattlePhash == BattlePhase.Battle);
            Scenes.EnterCityMain();
            Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
            game.Step(5);
            Assert.Equal(place == voyage.ID, TestGame.Windows.GetUIScript<UI_PveMainMap>()?.replicaActivituPanel.Node.ActiveInTree ?? false);
        }
    }

    [Fact]
    public void Farms_lead_back_to_the_bed_that_was_chosen()
    {
        Assemble();
        foreach (var level in new[] { 902001, 909001 })
        {
            Scenes.RecordPveStageId(level);
            Scenes.StartPveFarmRequest([.. Team], NoQueue, false, 0);
            Scenes.StartPveFarmBattle([], true);
            Until(() => Scenes.sceneType == SceneType.PveFarm && !Scenes.isChangeScene);
            Until(() => Battle.BattlePhash == BattlePhase.Battle);
            Scenes.EnterCityMain();
            Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
            game.Step(5);
            var bed = TestGame.Windows.GetUIScript<UI_PveFarmCorporateFactions>()!.corPorateItems.Single(static bed => bed.selectImage.Node.Active);
            Assert.Equal(GameTables.Current.PVEStageFarm.GetElement(level)!.stageCountry, (int)bed.countryType);
        }
    }

    [Theory]
    [InlineData(UITYPE.UI_CommonEquipInfoPanel)]
    [InlineData(UITYPE.UI_ConmonEquipPanel, 200103)]
    public void Whoever_fights_for_gear_finds_it_again(UITYPE screen, params int[] way)
    {
        Assemble();
        DataManager.Instance.formationData.battleReturnInfo = new() { heroid = Team[0], getItemId = 200103, slot = 3, syntheticPath = way };
        Begin(SceneType.PVEBattle);
        Until(() => Scenes.sceneType == SceneType.PVEBattle && !Scenes.isChangeScene);
        Scenes.EnterCityMain();
        Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
        game.Step(5);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_HeroInfo));
        Assert.True(TestGame.Windows.IsOpen(screen));
        Assert.False(TestGame.Windows.IsOpen(UITYPE.UI_PveMainMap));
    }

    [Fact]
    public void A_defence_that_held_is_a_victory_of_the_own_team()
    {
        Assemble();
        var fight = Decided(false);
        (fight.avatarIDA, fight.avatarIDB) = ("bram", AClientApis.myAvatar!.AvatarID);
        Scenes.StartPVPBattle([fight], PvpAutoFightType.Report, null, "Bram", 12, "", "");
        Until(() => Scenes.sceneType == SceneType.PVPBattle && !Scenes.isChangeScene && Battle.BattlePhash == BattlePhase.Battle);
        Battle.SkipBattle();
        Until(() => Battle.Outcome is not null);
        Assert.True(Battle.IsVictory);
        Assert.InRange(Battle.Outcome!.Stars, 2, 3);
        Assert.Same(fight.heroBInit, fight.ByOwner().Own.Before);
    }

    [Fact]
    public void Nobody_who_won_a_bout_stands_below_the_victory_of_the_match()
    {
        Assemble();
        Scenes.StartPVPBattle([Decided(false), Decided(true), Decided(true)], PvpAutoFightType.Normal, null, "Bram", 12, "", "");
        Until(() => Scenes.sceneType == SceneType.PVPBattle && !Scenes.isChangeScene && Battle.BattlePhash == BattlePhase.Battle);
        Battle.SkipBattle();
        Until(() => Battle.BattlePhash == BattlePhase.Result);
        Assert.True(Battle.IsVictory);
        game.Step(2);
        Assert.Empty(Battle.Field.Characters);
        Assert.Equal("2:1", TestGame.Windows.GetUIScript<UI_BattleMain>()!.realtimebattleObject.battleResultText.Text);
    }

    [Fact]
    public void A_fight_of_the_autopilot_takes_nobody_along_who_has_left()
    {
        Assemble();
        foreach (var isAutomatic in new[] { true, false })
        {
            DataManager.Instance.expeditionData.isLastBattleAuto = isAutomatic;
            UEventListener.Instance.DispatchEvent(UEvents.CmdEnterYuanZhengLevel, new object[] { GCEnterYuanZhengLevelResult.EResult.Success, Decided(true), new List<ItemInfo>() });
            game.Step(3);
            Assert.Equal(!isAutomatic, Scenes.isChangeScene);
        }
    }

    [Fact]
    public void A_training_ends_when_the_player_has_had_enough()
    {
        game.EnterCity();
        Scenes.StartPveTrainRequest(Teams, [], [false, false], 0, 0);
        Until(() => Scenes.sceneType == SceneType.PveTrain && !Scenes.isChangeScene);
        Until(() => Battle.BattlePhash == BattlePhase.Battle);
        game.Step(300);
        Assert.Equal(BattlePhase.Battle, Battle.BattlePhash);
        Battle.SkipBattle();
        Until(() => Scenes.sceneType == SceneType.CityMain && !Scenes.isChangeScene);
        Assert.True(TestGame.Windows.IsOpen(UITYPE.UI_ForMation));
    }

    /// <summary>Frames pass much faster here than in play, and places are loaded beside them.</summary>
    void Until(Func<bool> condition) => game.Until(() =>
    {
        Thread.Sleep(Scenes.isChangeScene ? 5 : 0);
        return condition();
    });
}
