/*
 * Plays a client that lies, floods, repeats itself or breaks off, and checks that the server gives
 * nothing away and goes on serving others. Most tests build their own TestWorld in memory:
 * World.Change prepares a player, Session.Ask sends a request, and Last, Sent or the avatar itself
 * shows what came of it. The clock and the workers are in the hands of the test there, so nothing
 * depends on real time. The tests at the end that use ServerProcess start a real server and talk
 * to it over TCP.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Game.Tests.App;
using Server.Commands;
using Server.Storage;
using Server.World;
using Shared.Model;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using Testing;
using Xunit;

namespace Game.Tests.Server;

/// <summary>What clients send is theirs to make up.</summary>
public sealed class HostileClientTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test, so servers of different tests do not
    /// share a folder.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("hostile").FullName;

    /// <summary>
    /// This runs after the test's own using declarations have ended, so the server process is
    /// disposed of before its folder goes.
    /// </summary>
    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>Whoever has many accounts may make others friends each hour.</summary>
    [Fact]
    public void Friends_who_change_all_day_bring_no_more_than_those_who_stay()
    {
        // Were friendCount 20, the most to be had would be (4 + 1) * 20 * 10 = 1000, while the 96
        // hours offer 960 gifts worth 9600.
        const int days = 4, gift = 10;
        using var game = new TestWorld();
        for (var hour = 0; hour < days * 24; hour++)
        {
            // The hours are counted from midnight, so that the loop covers exactly four calendar
            // days.
            game.GoTo(TestWorld.Start.Date.AddHours(hour));
            // The hour is part of each name, so no guest comes twice. Both links go straight into
            // the store: the player's friendship with the guest and the guest's gift to the
            // player. No request that might limit friendships is involved.
            for (var guest = 0; guest < 10; guest++)
                foreach (var (from, link, to) in new[] { (game.Player.Id, Link.Friend, $"{hour} {guest}"), ($"{hour} {guest}", Link.Gift, game.Player.Id) })
                    game.World.Store.SaveLink(from, link, to, game.World.Rules.Now);
            // Gifts are collected every hour, before the next ten friends take over. Asking once
            // at the end would not show whether a daily limit holds across changing friends.
            game.Session.Ask(new CGFriendGiftReceiveRequest());
        }

        // Those of the day before the first might still have been waiting.
        Assert.Equal((days + 1) * game.Avatar.vipData.friendCount * gift, game.Avatar.FriendGift);
    }

    [Fact]
    public void Made_up_commands_break_nothing_and_leave_no_debts()
    {
        // The seed is fixed, so a failure comes back with the same commands and values on the next
        // run.
        using var game = new TestWorld();
        Neighbours.Settle(game.World);
        var random = new Random(8);
        // Real ids from four tables. Without them nearly every made-up number would fail at the
        // first lookup and the code behind it would go untested.
        var rows = game.Tables.ItemMaterial.Select(row => row.ID).Concat(game.Tables.HeroBase.Select(row => row.Id)).Concat(game.Tables.PVEStage.Select(row => row.ID))
            .Concat(game.Tables.RandomShop.Select(row => row.ID)).ToArray();
        // Entering the game and selecting an avatar are left out, as the checks at the end read
        // the avatar of this very session.
        var commands = PacketCatalog.All.Where(packet => packet.Roles.HasFlag(PacketRoles.Request) && packet.Type.Name.StartsWith("CG", StringComparison.Ordinal)
            && packet.Type != typeof(CGEnterGameRequest) && packet.Type != typeof(CGSelectAvatarRequest)).ToList();
        // What was logged while the world was set up does not count.
        game.Log.Clear();
        for (var round = 0; round < 20; round++)
            foreach (var command in commands)
            {
                var request = command.Create();
                // Properties of a type that MakeUp does not know keep the value that Create gave
                // them, since null means "leave it alone" here.
                foreach (var property in command.Type.GetProperties().Where(property => property.CanWrite))
                    if (MakeUp(property.PropertyType) is { } value)
                        property.SetValue(request, value);
                game.Session.Ask(request);
            }

        // Ask need not throw when a command fails inside the server, so the log is searched for
        // the name of an exception instead.
        Assert.DoesNotContain(game.Log, line => line.Contains("Exception", StringComparison.Ordinal));
        // A cell whose things are all gone has to vanish; one with zero or fewer would be a debt
        // in the bag.
        Assert.All(game.Avatar.BagComponent.AllCells(), cell => Assert.True(cell.ItemCount > 0));
        // Zero as the lower bound finds debts. The upper bound finds windfalls, such as a price
        // times int.MaxValue that wraps round and is paid out.
        Assert.All(new[] { game.Avatar.Gold, game.Avatar.Money, game.Avatar.Energy, game.Avatar.SkillPoint, game.Avatar.FriendGift }, amount => Assert.InRange(amount, 0, 10_000_000));

        // The arms are tried from the top. Enums get -1 to 8, which takes in values that they may
        // not define; lists hold up to eight numbers and may be empty; one of the strings is made
        // of separators, to upset whatever splits it.
        object? MakeUp(Type type) => type switch
        {
            _ when type == typeof(int) => Number(),
            _ when type == typeof(long) => (long)Number(),
            _ when type == typeof(bool) => random.Next(2) == 0,
            _ when type == typeof(string) => random.Next(3) switch { 0 => "", 1 => "-1,0:x|", _ => "neighbour1" },
            { IsEnum: true } => Enum.ToObject(type, random.Next(-1, 9)),
            _ when type == typeof(List<int>) => Enumerable.Range(0, random.Next(9)).Select(_ => Number()).ToList(),
            _ => null,
        };

        // Four kinds are equally likely: an id from the tables, a small number from -3 to 7, one
        // of the two ends of int, or anything below 500,000. The ends are there for sums that
        // overflow and for a minus sign that int.MinValue does not survive.
        int Number() => random.Next(4) switch { 0 => rows[random.Next(rows.Length)], 1 => random.Next(-3, 8), 2 => random.Next(2) == 0 ? int.MinValue : int.MaxValue, _ => random.Next(0, 500_000) };
    }

    [Fact]
    public void No_number_reaches_a_value_that_it_is_not_for()
    {
        // Values are found by a short checksum of their names, so a number made up for a line-up can make the name of another.
        using var game = new TestWorld();
        // The hero gets something in wp_0 and the player five of 100011, so that the equipment
        // request below has a target to hit and material to spend.
        game.World.Change(game.Session, player =>
        {
            player.Heroes.Values.First().SetParamValue("wp_0", 200101, false);
            player.Grant(100011, 5);
        });
        // Taken after the change, as these are the amounts that have to be the same at the end.
        var (diamonds, stones) = (game.Avatar.Money, game.Count(100011));
        // The number is chosen so that the name of its super skill setting has the checksum of the
        // player's money. If it were accepted, 300301 would be written over the diamonds.
        game.Session.Ask(new CGSetHeroQueueRequest { queueType = Meaning(ParamNameDefs.Money, AAvatarCommon.GetSuperSkillIDName), superSkillID = 300301 });
        game.Session.Ask(new CGEnableHeroSkillQueueRequest { queueType = Meaning(ParamNameDefs.VipLevel, AAvatarCommon.GetHeroSkillQueueEnableName), bEnable = true });
        // Slot 0 would give the name wp_0 honestly. As Meaning starts at 100, it finds another
        // slot whose name merely shares the checksum, and the material must not be spent on that.
        game.Session.Ask(new CGEquipMultiPlusRequest
        {
            heroContentID = game.Player.Heroes.Keys.First(), EquipSlot = Meaning("wp_0", slot => $"wp_{slot}"), lContentIDs = [100011], lContentNums = [1],
        });
        // One false combo and one true one go together. The true one, 2 with a count of 3, has to
        // be kept although its neighbour is refused.
        game.Session.Ask(new CGSyncComboCountRequest { combos = [Meaning(ParamNameDefs.Money, static combo => $"{ParamNameDefs.ComboCountPre}{combo}"), 2], combosCounts = [1000, 3] });
        Assert.Equal(3, game.Avatar.OnGetComboCount(2));
        Assert.Equal((diamonds, 0, stones), (game.Avatar.Money, game.Avatar.VipLevel, game.Count(100011)));

        // Tries numbers from 100 upwards until the checksum of the made-up name equals that of the
        // wanted one. There are only 65,536 checksums, so a match is soon found, and First throws
        // if there should be none. Starting at 100 keeps clear of small numbers such as the honest
        // combo 2.
        static int Meaning(string value, Func<int, string> name) => Enumerable.Range(100, 10_000_000).First(number => CRC.CRC16(name(number)) == CRC.CRC16(value));
    }

    [Fact]
    public void Nobody_fights_from_outside_the_field()
    {
        using var game = new TestWorld();
        Neighbours.Settle(game.World);
        // Level, money, hero levels and an open voyage are all provided, so that the line-up is
        // the only thing left to refuse.
        game.World.Change(game.Session, static player =>
        {
            player.SetLevel(30);
            player.Grant(InitValueDefs.ID_MONEY, 1000);
            foreach (var hero in player.Heroes.Values)
                hero.Level = Openings.ExpeditionHeroLevel;
            player.Voyages.Put(new() { seed = 3, level = 1 });
            player.Avatar.YuanzhengCurPoint = 1;
        });
        // Thirty zeros come first and the player's real heroes after them. Whoever only asks
        // whether the list holds owned heroes would let this pass, though none of them stands in a
        // place that fights.
        List<int> heroes = [.. game.Player.Heroes.Keys], outside = [.. new int[30], .. heroes];
        // The guild has to exist before its level can be entered.
        game.Session.Ask(new CGCreateGuildRequest { guildName = "Outsiders", signID = 1 });
        game.Session.Ask(new CGEnterGuildLevelRequest { heroes = outside });
        game.Session.Ask(new CGEnterYuanZhengLevelRequest { lHeroes = outside });
        // Each request has its own way of saying that nobody is there to fight.
        Assert.Equal((GCEnterGuildLevelResult.EResult.NotEnoughCount, GCEnterYuanZhengLevelResult.EResult.EmptyQueue),
            (game.Session.Last<GCEnterGuildLevelResult>().eResult, game.Session.Last<GCEnterYuanZhengLevelResult>().eResult));
        Assert.Empty(game.World.Hall.Team(game.Player, outside));
        // The same heroes without the zeros are all taken, in the order given, so it was their
        // places that kept them out before.
        Assert.Equal(heroes, game.World.Hall.Team(game.Player, heroes).Select(static hero => hero.contentID));
    }

    [Fact]
    public void No_more_heroes_learn_from_a_fight_than_fit_into_it()
    {
        using var game = new TestWorld();
        // Every enabled hero is granted, which makes far more than one team, and the level is
        // raised before the map is explored.
        game.World.Change(game.Session, static player =>
        {
            player.SetLevel(15);
            foreach (var hero in player.Tables.HeroBase.Where(static hero => hero.Enable == 1))
                player.Grant(hero.Id, 1);
        });
        // A cell with a start is taken, as the player has not cleared any other on the way.
        var cell = game.Tables.ExploreData.First(static cell => cell.start != 0).ID;
        game.Session.Ask(new CGExploreEnterBattleRequest { exploreID = cell, lHeroes = [.. game.Player.Heroes.Keys] });
        game.Session.Ask(new CGExploreEndBattleRequest { exploreID = cell, bThrough = true });
        // Experience may already have been turned into a level, so either sign counts as having
        // learned. The number must be exact: fewer would mean that the team went without its
        // share.
        Assert.Equal(InitValueDefs.TeamHeroCount, game.Player.Heroes.Values.Count(static hero => hero.Exp > 0 || hero.Level > 1));
    }

    [Fact]
    public void No_order_of_ultimates_is_longer_than_players_can_make_it()
    {
        using var game = new TestWorld();
        Neighbours.Settle(game.World);
        // An open voyage and a hero of sufficient level are needed, or the request would be
        // refused before its skill queue was looked at.
        game.World.Change(game.Session, static player =>
        {
            player.Heroes.Values.First().Level = Openings.ExpeditionHeroLevel;
            player.Voyages.Put(new() { seed = 3, level = 1 });
            player.Avatar.YuanzhengCurPoint = 1;
        });
        var hero = game.Player.Heroes.Keys.First();
        // One hero's order is repeated 3000 times, each entry well formed, so only the length of
        // the whole is out of the ordinary.
        game.Session.Ask(new CGEnterYuanZhengLevelRequest { lHeroes = [hero], HeroesSkillsQueue = string.Join(',', Enumerable.Repeat($"{hero}:100030:1", 3000)) });
        // At least one entry must be there, which shows that the queue was shortened or counted
        // and not just missing.
        Assert.InRange(game.Avatar.GetHeroesSkillsQueue(InitValueDefs.YuanZhengHeroQueueType).Count, 1, 20);
    }

    [Fact]
    public void Whoever_watches_old_fights_keeps_one_worker_at_most_and_has_a_turn()
    {
        using var game = new TestWorld();
        var jobs = new Queue<Func<Action>>();
        // Work is put into a queue here and does not start by itself. Each job is a function that
        // does the work and returns an action, which then brings the result into the world; hence
        // the two further calls after Dequeue.
        game.World.Workers = jobs.Enqueue;
        var viewers = Enumerable.Range(0, 5).Select(_ => new TestSession(game.World)).ToList();
        // All five ask before any job is run, so four of them have to wait.
        foreach (var (number, viewer) in viewers.Index())
        {
            viewer.SignIn($"viewer{number}", "device");
            viewer.MakeAvatar();
            viewer.Ask(new CGGetRealtimeBattleLogsRequest());
        }

        // There is one job at a time, and finishing it lets the next viewer in. The viewers are
        // answered in the order in which they asked; with another order, the check of this
        // viewer's answer would fail.
        foreach (var viewer in viewers)
        {
            Assert.Single(jobs);
            jobs.Dequeue()()();
            Assert.Single(viewer.Sent.OfType<GCGetRealtimeBattleLogsResult>());
        }

        Assert.Empty(jobs);

        // Whoever waits to watch may fight meanwhile.
        game.World.Change(game.Session, static player => player.SetLevel(20));
        game.Session.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.ArenaHeroQueueType, heroes = [.. game.Player.Heroes.Keys] });
        // The first viewer opens the arena before the player does, and the challenge further down
        // is for rank 1.
        viewers[0].Ask(new CGSelectArenaListRequest());
        game.Session.Ask(new CGSelectArenaListRequest());
        game.Session.Ask(new CGGetRealtimeBattleLogsRequest());
        game.Session.Ask(new CGArenaChallengeRequest { rank = 1, sceneID = 1 });
        // One job is the replay request, the other the challenge. Were both kinds to share one
        // place, the fight would wait and only one job would be here.
        Assert.Equal(2, jobs.Count);
    }

    [Fact]
    public void Coming_back_again_and_again_keeps_the_workers_for_nobody()
    {
        using var game = new TestWorld();
        var (id, jobs) = (game.Player.Id, new Queue<Func<Action>>());
        game.World.Workers = jobs.Enqueue;
        // This first request takes the place of a worker and is not run until all the returns are
        // over.
        Ask(game.Session);
        // Each round is a new connection for the same account and avatar, which pushes out the one
        // before it, and each asks for the same work again.
        for (var link = 0; link < 5; link++)
        {
            var again = new TestSession(game.World);
            again.SignIn("4711", "device");
            again.Ask(new CGSelectAvatarRequest { avatarID = id });
            Ask(again);
        }

        // The link is gone, and so is the work; the captain may ask anew.
        Assert.Single(jobs);
        // The job still runs to its end, but the session that ordered it has been replaced and
        // must not be sent the result.
        jobs.Dequeue()()();
        Assert.Empty(game.Session.Sent.OfType<GCGetRealtimeBattleLogsResult>());
        // FindOnline gives the session that holds the avatar now, which is the last of the five.
        // Its question is accepted only if the finished job has freed the place.
        Ask((TestSession)game.World.FindOnline(id)!);
        Assert.Single(jobs);

        static void Ask(TestSession session) => session.Ask(new CGGetRealtimeBattleLogsRequest());
    }

    [Fact]
    public void Nobody_speaks_as_somebody_else_or_where_they_do_not_belong()
    {
        using var game = new TestWorld();
        // The order matters: the second word on the realtime channel comes at the same moment as
        // the first and is therefore too early. Channel 9 is not a channel that anybody may use.
        foreach (var (channel, result) in new[]
                 {
                     (PktChat.EChannel.EWorld, EPktChatResult.EResult.Success),
                     (PktChat.EChannel.EGuild, EPktChatResult.EResult.NotInGuild),
                     (PktChat.EChannel.ERealtime, EPktChatResult.EResult.Success),
                     (PktChat.EChannel.ERealtime, EPktChatResult.EResult.ColdTime),
                     ((PktChat.EChannel)9, EPktChatResult.EResult.Fobidden),
                 })
        {
            // Sender, name and level are all invented. The answer has to carry those of the
            // session's own avatar, also when the message is refused.
            game.Session.Ask(new PktChat { channelID = channel, content = "Ahoy", senderAvartarID = "admiral", senderName = "Admiral", level = 99 });
            var said = game.Session.Last<PktChat>();
            Assert.Equal((result, game.Player.Id, game.Avatar.AvatarName, game.Avatar.Level), (said.eResult, said.senderAvartarID, said.senderName, said.level));
        }

        // Nobody can type more than one line.
        game.World.Change(game.Session, player => player.Avatar.ChatPoint = 1000);
        game.Session.Ask(new PktChat { content = $"A{new string('\n', 150)}hoy" });
        Assert.Equal("Ahoy", game.Session.Last<PktChat>().content);

        // Only the latest words are kept.
        for (var number = 0; number < 200; number++)
            game.Session.Ask(new PktChat { content = $"{number}" });
        // Fewer than the 200 just sent must remain, so old words are thrown away. The range leaves
        // open how often that happens, as long as the fifty that the history shows are there.
        Assert.InRange(game.World.Store.LoadChat().Count, 50, 199);
        game.Session.Ask(new CGChatHistoryRequest());
        // Of the messages 0 to 199 the last fifty are 150 to 199, and the oldest of them comes
        // first.
        Assert.Equal(Enumerable.Range(150, 50).Select(number => $"{number}"), game.Session.Last<GCChatHistoryResult>().lChat.Select(said => said.content));
    }

    [Fact]
    public void Nobody_pushes_out_what_others_have_said()
    {
        using var game = new TestWorld();
        var (friend, stranger) = (new TestSession(game.World), new TestSession(game.World));
        friend.SignIn("4712", "friend");
        stranger.SignIn("4713", "stranger");
        friend.MakeAvatar();
        stranger.MakeAvatar();
        var id = game.Player.Id;
        // The player is away, so private words have to be kept until the return.
        game.World.Disconnected(game.Session);
        friend.Ask(new PktChat { content = "For all" });
        friend.Ask(new CGPrivateChatRequest { targetAvatarID = id, content = "For you" });
        // The clock goes on by a minute each time, so the noise is spread over 400 minutes and
        // waiting between messages does not hold it back as a single burst would.
        for (var minute = 0; minute < 400; minute++)
        {
            game.SetTime(TestWorld.Start.AddMinutes(minute));
            stranger.Ask(new CGPrivateChatRequest { targetAvatarID = id, content = "Noise" });
            stranger.Ask(new PktChat { channelID = PktChat.EChannel.ERealtime, content = "Noise" });
        }

        game.Session.SignIn("4711", "device");
        game.Session.Ask(new CGSelectAvatarRequest { avatarID = id });
        // The friend's one message came before up to 400 from the stranger and still has to be
        // delivered.
        Assert.Contains(game.Session.Sent.OfType<CGPrivateChatRequest>(), static said => said.content == "For you");
        game.Session.Ask(new CGChatHistoryRequest());
        // Single also proves that none of the realtime noise has got into the common history.
        Assert.Equal("For all", Assert.Single(game.Session.Last<GCChatHistoryResult>().lChat).content);
    }

    [Fact]
    public void Nobody_wears_a_portrait_that_there_is_not_or_the_frame_of_a_rank_that_they_do_not_have()
    {
        using var game = new TestWorld();
        // Each row builds on the one before: the unknown portrait is refused, and so the earlier
        // one stays on.
        foreach (var (face, worn) in new[] { ("tock-teatime", "tock-teatime"), ("nobody", "tock-teatime"), ("hask", "hask") })
        {
            game.Session.Ask(new CGChangeHeadImageRequest { sHeadImage = face });
            Assert.Equal(worn, game.Avatar.HeadImage);
        }

        game.World.Change(game.Session, static player => player.SetLevel(20));
        // The second frame belongs to a rank that the player has not reached, so the first is
        // still worn afterwards.
        foreach (var (bracket, worn) in new[] { (EBracket.Novel, EBracket.Novel), (EBracket.SaWW10000, EBracket.Novel) })
        {
            game.Session.Ask(new CGChangeHeadImageBorderRequest { headImageBorder = HeadFrames.Of(bracket) });
            Assert.Equal(HeadFrames.Of(worn), game.Avatar.HeadImageBorder);
        }
    }

    [Fact]
    public void Strangers_are_called_a_handful_of_times_a_second()
    {
        using var game = new TestWorld();
        var stranger = new TestSession(game.World);
        stranger.SignIn("4712", "other device");
        stranger.MakeAvatar();
        stranger.Ask(new CGSetHeroQueueRequest { queueType = InitValueDefs.RealtimeBattleHeroQueueType, heroes = [.. stranger.Player!.Heroes.Keys] });
        // The clock stands still during all 500 requests. Invite and Quit, and Add and
        // CancelRequest, undo each other, so every round would be news to the other player and not
        // a mere repetition.
        for (var call = 0; call < 100; call++)
        {
            stranger.Ask(new CGPrivateChatRequest { content = "Ahoy", targetAvatarID = game.Player.Id });
            stranger.Ask(new CGRealTimeInviteRequest { eType = CGRealTimeInviteRequest.EType.Invite, target = game.Player.Id });
            stranger.Ask(new CGRealTimeInviteRequest { eType = CGRealTimeInviteRequest.EType.Quit, target = game.Player.Id });
            foreach (var operation in new[] { CGFriendOperationRequest.EOp.Add, CGFriendOperationRequest.EOp.CancelRequest })
                stranger.Ask(new CGFriendOperationRequest { eOp = operation, avatarID = game.Player.Id });
        }

        // The request comes back to its sender as the answer, with the result filled in.
        Assert.Equal(EPktChatResult.EResult.ColdTime, stranger.Last<CGPrivateChatRequest>().eResult);
        // At least one call must get through, or the limit would have silenced strangers
        // altogether.
        Assert.InRange(game.Session.Sent.Count(static packet => packet is CGPrivateChatRequest or GCRealtimeInform or GCFriendOperationResult), 1, 30);
    }

    [Fact]
    public void Nobody_holds_up_the_world_by_asking_for_the_best_duellists()
    {
        using var game = new TestWorld();
        Neighbours.Settle(game.World);
        for (var call = 0; call < 100; call++)
            game.Session.Ask(new CGRealtimeRankRequest { rankType = (int)ERankType.RealtimeBattle, targetRank = 1, count = 10 });
        // Only full answers of ten rows count as work done. The lower bound makes sure that the
        // list can be had at all.
        Assert.InRange(game.Session.Sent.OfType<GCGetRankResult>().Count(static answer => answer.lRanks.Count == 10), 1, 20);
    }

    [Fact]
    public void One_address_brings_no_crowd()
    {
        using var game = new TestWorld();
        // ToList makes all forty come now and only once; a lazy sequence would bring new guests
        // each time the results are read.
        var results = Enumerable.Range(0, 40).Select(number => Come(number, "10.0.0.1")).ToList();
        // The limit is read from the world, and the test holds for any limit below forty.
        Assert.Equal(Enumerable.Repeat(GCCreateAvatarResult.EResult.CreateSucc, game.World.Newcomers.Most), results.Take(game.World.Newcomers.Most));
        Assert.Equal(GCCreateAvatarResult.EResult.ServerPreCreateFull, results[^1]);
        // Another address is still welcome, so the count is kept for each address and not for the
        // whole server.
        Assert.Equal(GCCreateAvatarResult.EResult.CreateSucc, Come(40, "10.0.0.2"));

        // The number becomes part of both account and nickname, so a refusal cannot come from a
        // name that is taken.
        GCCreateAvatarResult.EResult Come(int number, string address)
        {
            var guest = new TestSession(game.World) { From = address };
            guest.SignIn($"guest{number}", "device");
            guest.Ask(new CGCreateAvatarRequest { nickName = $"Guest{number}", contentID = 1 });
            return guest.Last<GCCreateAvatarResult>().result;
        }
    }

    [Fact]
    public void An_account_is_kept_with_its_first_captain_and_for_nobody_else()
    {
        using var game = new TestWorld();
        // The thief has to sign in before the captain exists, since the account belongs to no
        // device until then. That earlier login must not be worth anything once the owner has made
        // a captain.
        var (owner, thief, again) = (new TestSession(game.World), new TestSession(game.World), new TestSession(game.World));
        thief.SignIn("4712", "another");
        owner.SignIn("4712", "device");
        var captain = owner.MakeAvatar();
        thief.Ask(new CGSelectAvatarRequest { avatarID = captain });
        thief.Ask(new CGCreateAvatarRequest { nickName = "Nobody", contentID = 1 });
        Assert.Equal((GCSelectAvatarResult.EResult.SystemError, GCCreateAvatarResult.EResult.SystemError),
            (thief.Last<GCSelectAvatarResult>().result, thief.Last<GCCreateAvatarResult>().result));
        // The bare request is sent here, as a refusal is expected. The account is now tied to the
        // owner's device, so a new login from another one fails too.
        again.Ask(new CLLoginRequest { username = "4712", deviceID = "another" });
        Assert.Equal(LCLoginResult.EResult.AutoLoginTimeOut, again.Last<LCLoginResult>().eResult);
    }

    [Fact]
    public void Who_has_left_does_not_fill_the_memory_for_ever()
    {
        using var game = new TestWorld();
        var (id, first) = (game.Player.Id, game.Player);
        game.World.Disconnected(game.Session);
        // Somebody who has just left is still in memory, and the same object is returned.
        Assert.Same(first, game.World.Find(id));
        // Enough guests come and go to push the first player out.
        for (var number = 0; number < 600; number++)
        {
            var guest = new TestSession(game.World);
            guest.SignIn($"guest{number}", "device");
            guest.MakeAvatar();
            game.World.Disconnected(guest);
        }

        // A different object shows that the player was dropped and read again; the equal name and
        // gold show that nothing was lost by it.
        Assert.NotSame(first, game.World.Find(id));
        Assert.Equal((first.Avatar.AvatarName, first.Avatar.Gold), (game.World.Find(id).Avatar.AvatarName, game.World.Find(id).Avatar.Gold));
    }

    [Fact]
    public async Task Bad_links_end_and_disturb_nobody()
    {
        using var server = new ServerProcess(folder, BuiltPackage.Folder);
        // This client stays for nearly the whole test. Its answers prove that the others'
        // misbehaviour does not reach it.
        using var honest = new LightClient();
        await honest.Connect(server.Port);
        var avatar = await honest.SignIn("honest");

        // A damaged body costs only itself.
        using var stranger = new LightClient();
        await stranger.Connect(server.Port);
        // Neither these bytes nor the damaged packet after them may end the link, since the same
        // stranger goes on asking below.
        await stranger.Send("no frame at all"u8.ToArray());
        // The frame and the command are in order; only what follows the command number is
        // nonsense.
        var damaged = new ByteStream(64, eMessageType.PacketID_RpcRequest);
        damaged.WriteInt(new CLLoginRequest().packetDefs);
        damaged.WriteInt(-1);
        await stranger.Send(Frame.Create(damaged));

        // Nothing is open before a login, and nobody else's avatar after it.
        Assert.Equal(0, (await stranger.Ask(new CGSellItemRequest { contentID = 100001, count = 1 })).gold);
        Assert.NotEqual(GCEnterLevelResult.EResult.Success, (await stranger.Ask(new CGEnterLevelRequest { levelID = 100100 })).eResult);
        Assert.NotEqual(GCCreateAvatarResult.EResult.CreateSucc, (await stranger.Ask(new CGCreateAvatarRequest { nickName = "Nobody", contentID = 1 })).result);
        Assert.Equal(GCEnterGameResult.EResult.SessionError, (await stranger.Ask(new CGEnterGameRequest { username = "honest", sessionID = "" })).result);
        // Now the stranger has an avatar, so the refusals that follow are about rights and amounts
        // and no longer about a missing login.
        await stranger.SignIn("stranger");
        Assert.Equal(GCSelectAvatarResult.EResult.SystemError, (await stranger.Ask(new CGSelectAvatarRequest { avatarID = avatar })).result);
        Assert.Equal(GCEnterLevelResult.EResult.PreLevelLocked, (await stranger.Ask(new CGEnterLevelRequest { levelID = 100200 })).eResult);
        // A negative count, more than anyone can own, a thing to be refused as it is, and an id
        // that does not exist: none of them may bring gold.
        foreach (var (item, count) in new[] { (100001, -5), (100001, int.MaxValue), (100010, 1), (-1, 1) })
            Assert.Equal(0, (await stranger.Ask(new CGSellItemRequest { contentID = item, count = count })).gold);

        // An impossible length or an unknown command ends the link.
        var unknown = new ByteStream(64, eMessageType.PacketID_RpcRequest);
        unknown.WriteInt(-1);
        // Each gets a link of its own, as the first would already have ended a shared one.
        foreach (var bytes in new[] { [0xBE, 0xEF, 0xFF, 0xFF, 0xFF, 0x7F, 1], Frame.Create(unknown) })
        {
            using var rude = new LightClient();
            await rude.Connect(server.Port);
            await rude.Send(bytes);
            // Sending can succeed although the other side has closed, so the end of the link only
            // shows when an answer is awaited.
            await Assert.ThrowsAsync<IOException>(() => rude.Ask(new CGHeartBeat()));
        }

        // One who asks without end and never reads is cut off.
        using var deaf = new Socket(SocketType.Stream, ProtocolType.Tcp) { ReceiveBufferSize = 4096, SendTimeout = 30_000 };
        await deaf.ConnectAsync(IPAddress.Loopback, server.Port, TestContext.Current.CancellationToken);
        var question = new ByteStream(64, eMessageType.PacketID_RpcRequest);
        question.WritePacket(new CGGetRandomUsernameRequest());
        var flood = Enumerable.Repeat(Frame.Create(question), 1000).SelectMany(frame => frame).ToArray();
        // Send blocks when the buffers are full, so the flood has a task of its own. The loop has
        // no end but an exception.
        var isFlooding = Task.Run(() =>
        {
            while (true)
                deaf.Send(flood);
        }, TestContext.Current.CancellationToken);
        // The honest client has to be answered all the while; a server stuck on the flood would
        // hold up this loop.
        while (!isFlooding.IsCompleted)
            await honest.Ask(new CGHeartBeat());

        // A timeout would mean that the server merely stalled. Any other socket error means that
        // it closed the link.
        Assert.NotEqual(SocketError.TimedOut, (await Assert.ThrowsAsync<SocketException>(() => isFlooding)).SocketErrorCode);

        // The same account again: the first one is told and has to leave.
        using var second = new LightClient();
        var isTold = false;
        // The handler only ever sets the flag, so later pushes do not erase it. It is in place
        // before the second login, which may cause the push at once.
        honest.Pushed = packet => isTold |= packet is GCServerPushedInform { eType: GCServerPushedInform.EType.BeKick };
        await second.Connect(server.Port);
        Assert.Equal(avatar, await second.SignIn("honest"));
        // Some heartbeats may still be answered before the link closes, so it asks until one
        // fails.
        await Assert.ThrowsAsync<IOException>(async () =>
        {
            while (true)
                await honest.Ask(new CGHeartBeat());
        });
        Assert.True(isTold);
    }

    [Fact]
    public async Task The_socket_policy_names_who_may_connect()
    {
        using var server = new ServerProcess(folder, BuiltPackage.Folder);
        using var page = new TcpClient("127.0.0.1", server.Port);
        var stream = page.GetStream();
        await stream.WriteAsync("<policy-file-request/>"u8.ToArray(), TestContext.Current.CancellationToken);
        var answer = new byte[1000];
        // The length that was read cuts off the unused rest of the buffer, while the zero byte
        // that ends the policy remains part of the answer.
        var length = await stream.ReadAsync(answer, TestContext.Current.CancellationToken);
        Assert.Equal("<?xml version=\"1.0\"?><cross-domain-policy><site-control permitted-cross-domain-policies=\"master-only\" /></cross-domain-policy>\0", Encoding.UTF8.GetString(answer, 0, length));
    }

    [Fact]
    public async Task No_web_page_gives_orders_through_the_players_browser()
    {
        using var server = new ServerProcess(folder, BuiltPackage.Folder);
        // Both orders are complete and valid frames. Sent by a game client they would log in and
        // make an avatar, so a refusal must be due to the HTTP request around them.
        var orders = new List<byte>();
        foreach (var order in new PacketBase[] { new CLLoginRequest { username = "page", deviceID = "page" }, new CGCreateAvatarRequest { nickName = "Pageboy", contentID = 1 } })
        {
            var stream = new ByteStream(64, eMessageType.PacketID_RpcRequest);
            stream.WritePacket(order);
            orders.AddRange(Frame.Create(stream));
        }

        // They come in later pieces as well.
        using var browser = new HttpClient();
        // The 20,000 bytes in front push the orders beyond the first piece that the server reads.
        // A server that skipped only that piece would find them afterwards.
        await Assert.ThrowsAnyAsync<HttpRequestException>(() => browser.PostAsync(
            $"http://127.0.0.1:{server.Port}", new ByteArrayContent([.. new byte[20_000], .. orders]), TestContext.Current.CancellationToken));
        using var player = new LightClient();
        await player.Connect(server.Port);
        // The name is still free, which proves that the browser's order was not carried out.
        Assert.Equal((int)GCCreateAvatarResult.EResult.CreateSucc, (await player.Ask(new CGNameCheckRequest { nickname = "Pageboy" })).iResult);
    }

    [Fact]
    public void Changing_to_another_avatar_leaves_the_first()
    {
        using var game = new TestWorld();
        var first = game.Player.Id;
        // The same session makes a second avatar, and the first must not count as online any
        // longer.
        game.Session.MakeAvatar();
        Assert.Null(game.World.FindOnline(first));

        // A change that fails halfway is undone, and the client goes on hearing from us.
        var gold = game.Avatar.Gold;
        // The exception is thrown after the grant, so there is something to undo, and Change has
        // to pass it on to the caller.
        Assert.Throws<FormatException>(() => game.World.Change(game.Session, player =>
        {
            player.Grant(1001, 5);
            throw new FormatException();
        }));
        Assert.Equal(gold, game.Avatar.Gold);
        game.Session.Push(new CGHeartBeat());
        // The last packet is the one just pushed, so the failed change has not left the session
        // holding its packets back.
        Assert.IsType<CGHeartBeat>(game.Session.Sent[^1]);
    }
}
