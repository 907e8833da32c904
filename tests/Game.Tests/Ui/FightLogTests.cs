/*
 * Checks the fight logs of the arena and of the isles, and the ways that lead into and out of
 * them. Log rows are made straight from the panel's template and filled with hand-written records,
 * so no fight has to take place. Where today's state of a rival matters, the test changes the
 * server's world inside Server.Do and compares the panel with what the server computes.
 */
using Client.Api;
using Client.Battle.Modes;
using Client.Modules.Hero;
using Client.Ui.Expedition;
using Client.Ui.Formation;
using Client.Ui.Pvp;
using Game.Tests.Api;
using global::Server.World;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class FightLogTests
{
    // When time is up, some of both sides still stand.
    [Theory]
    [InlineData(BATTLE_SIDE.A, false, true)]
    [InlineData(BATTLE_SIDE.B, false, false)]
    [InlineData(BATTLE_SIDE.NONE, false, false)]
    [InlineData(BATTLE_SIDE.NONE, true, true)]
    public void Only_one_side_has_won(BATTLE_SIDE winner, bool wasAttacked, bool isWon)
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Fighter");
        var (me, other) = (AClientApis.myAvatar!.AvatarID, "other");
        // The attacker is side A and the target side B, so wasAttacked puts the player on side B.
        var (attacker, target) = wasAttacked ? (other, me) : (me, other);
        // The loser's only hero has fallen; a winner loses nobody, and without a winner both lists
        // are empty. For winner A this gives an empty list for A and 10101 for B.
        List<int> FallenOf(BATTLE_SIDE side) => winner == BATTLE_SIDE.NONE || winner == side ? [] : [10101];

        var fight = screen.Windows.Open<UI_PvpMain>()!.playerLogItem.New();
        fight.SetData(new PktAreneLog
        {
            attacker = new() { avatarID = attacker, lDefenceHeroes = [new() { contentID = 10101 }] }, attackerDeadHeroes = FallenOf(BATTLE_SIDE.A),
            target = new() { avatarID = target, lDefenceHeroes = [new() { contentID = 10101 }] }, targetDeadHeroes = FallenOf(BATTLE_SIDE.B),
            result = new() { winSide = (int)winner },
        });
        // Without a winner the attacker has lost: the same result shows defeat when the player
        // attacked and victory when the player was attacked.
        Assert.Equal((isWon, !isWon), (fight.victoryImage.Node.Active, fight.defeatImage.Node.Active));

        var contest = screen.Windows.Open<UI_ExoloreGridChallengeMode>()!.playerLogItem.New();
        // This record is given no winning side, so the row has to work it out from the health
        // left: 1 - 1 = 0 for a fallen hero and 1 - 0 = 1 for one still standing.
        contest.SetData(new()
        {
            attacker = new() { avatarID = attacker, heroes = [new() { contentID = 10101, lastHp = 1 - FallenOf(BATTLE_SIDE.A).Count }] },
            target = new() { avatarID = target, heroes = [new() { contentID = 10101, lastHp = 1 - FallenOf(BATTLE_SIDE.B).Count }] },
        });
        Assert.Equal((isWon, !isWon), (contest.victoryImage.Node.Active, contest.defeatImage.Node.Active));
    }

    [Fact]
    public void Whoever_comes_back_to_the_arena_finds_its_rows_in_their_places()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Fighter");
        var arena = screen.Windows.Open<UI_PvpMain>()!;
        screen.Step();
        client.Expect(UEvents.SelectArenaListEvent);
        var row = arena.playerItem.Shown.First().body;
        // On the first visit the rows are still on their way to their places when the list
        // arrives.
        Assert.NotEqual(0, row.Position.X);

        // Lets that movement finish before the arena is set aside. The check at the end looks at
        // the same row object, which must stand at 0 one frame after the return.
        screen.Step(60);
        arena.Push();
        screen.Step(30);
        screen.Windows.OpenUIWindow(UITYPE.UI_PvpMain);
        screen.Step();
        client.Expect(UEvents.SelectArenaListEvent);
        Assert.Equal(0, row.Position.X);
    }

    /// <summary>The log shows whom a rival sent that day, who may have come far since.</summary>
    [Fact]
    public void Whoever_is_challenged_out_of_the_log_shows_the_team_of_today()
    {
        const int Bram = 10106;
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Fighter", new HeroModule());
        client.OnServer($"give {Bram} 1");
        // A hero list may arrive before the gift is in it, so the loop goes by the hero and not by
        // the first event.
        while (!GameCommon.IsHaveHero(Bram))
            client.Expect(UEvents.HeroListEvent);
        AClientApis.OnSetHeroQueue([Bram, 0, 0, 0, 0, 0], InitValueDefs.ArenaHeroQueueType, 0, []);
        var (me, rival, place, strength) = (AClientApis.myAvatar!.AvatarID, "", 0, 0);
        // Runs on the server's side and hands its results back through the captured locals. The
        // rival is taken from index 1, which is rank 2, before the player beats that rank; the
        // rival's place is read only afterwards, because the victory moves it.
        client.Server.Do(() =>
        {
            var world = client.Server.World;
            Neighbours.Settle(world);
            rival = world.Ladder[EBracket.Novel][1];
            world.Change(me, player =>
            {
                world.Ladder.Enter(player);
                world.Ladder.Beat(player, rank: 2);
            });
            place = world.Ladder.PlaceOf(rival).Rank;
            strength = world.Look(rival).Team(InitValueDefs.ArenaHeroQueueType).Sum(static hero => hero.fightPower);
        });
        // The client has to know its new rank before the log is opened.
        client.Expect(UEvents.ResourcesUpdateEvent, static _ => AClientApis.myAvatar!.BracketRank == 2);

        var fight = screen.Windows.Open<UI_PvpMain>()!.playerLogItem.New();
        // The record claims a strength of 1 for the rival's team. If the formation screen took its
        // figures from the log, it would show that and not the sum computed on the server.
        fight.SetData(new PktAreneLog { attacker = new() { avatarID = me }, target = new() { avatarID = rival, rank = place, lDefenceHeroes = [new() { contentID = Bram, fightPower = 1 }] } });
        fight.searchButton.Click();
        screen.Step(2);
        client.Expect(UEvents.GetRankEvent);
        Assert.Equal(strength, screen.Windows.GetUIScript<UI_ForMationProcessors>()!.enemyInfoPanel.Strength);
    }

    [Fact]
    public void Whoever_has_watched_a_fight_for_an_isle_comes_back_to_its_log()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Fighter");
        // Takes the way back from a replay without playing it. The challenge screen must then open
        // with its log panel already showing.
        new ExploreReplay(GameTables.Current.ExploreData.First().ID, new(), Place: 0, IsNew: false).Plan().Return!();
        screen.Step(2);
        Assert.True(screen.Windows.GetUIScript<UI_ExoloreGridChallengeMode>()!.playBackPanel.Active);
    }
}
