/*
 * Builds a game world in memory, fills it with neighbours and one far advanced captain, and serves
 * it on a local port. Open puts together tables, clock, rules and store, has People fill the
 * world, and only then starts the server, so that a client meets finished content. People settles
 * the neighbours first, since the captain's guild draws its members from them, then the captain
 * within one save. The Add methods, SetSail and SendCrews all write to the same Player, which
 * Settle saves near its end. Fight comes last, because it looks the captain up in the store and
 * plays through ordinary requests.
 */
using Server.Commands;
using Server.Net;
using Server.Storage;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server.World;

/// <summary>A world in memory with a captain who owns and has reached nearly everything, to look at screens with real content.</summary>
public static class SampleWorld
{
    /// <summary>Whoever signs in with this name plays the captain.</summary>
    public const string Account = "sample";

    const int Level = 60, ThreeStars = 3, OpenStages = 14;

    /// <summary>Opens the world to clients of this machine.</summary>
    /// <returns>Its port.</returns>
    public static int Open(string package)
    {
        var log = new AOutput();
        log.RegistOutputDel(static (line, level) =>
        {
            // A warning tells of requests that nobody has served yet.
            if (level is ELogLevel.Error or ELogLevel.Warning)
                Console.Error.WriteLine($"server: {line}");
        });
        var tables = new ADataTableManager(file => File.OpenRead(Path.Combine(package, "assets", file)), log);
        tables.OnInit();
        var clock = new GameClock(TimeProvider.System);
        // The fixed seed lets the world's random numbers begin with the same sequence on each run.
        // The clock is the system's, so times still differ from run to run.
        var world = new GameWorld(new GameRules(new AItemDataManager(tables.Tables, clock), clock), new Store(null), log, new Random(5));
        People(world);
        NetSession.Delay = 1;
        // Port 0 leaves the choice of a free port to the system, so callers have to use the number
        // returned here.
        return new GameServer(world, log, port: 0).Port;
    }

    /// <summary>Brings the captain and the neighbours into an empty world.</summary>
    public static void People(GameWorld world)
    {
        Neighbours.Settle(world);
        world.Store.Save(() => Settle(world));
        Fight(world);
    }

    /// <summary>
    /// The order of steps matters: SendCrews picks from the heroes that AddHeroes has brought, and
    /// the total of stars is summed only after both SendCrews and the loop over the stages have put
    /// their results.
    /// </summary>
    static void Settle(GameWorld world)
    {
        var player = AvatarCommands.New(world, Account, "Captain Marlow", 1);
        world.Store.AddAvatar(player.Id, Account, player.Avatar.AvatarName);
        player.SetLevel(Level);
        Renewal.CatchUp(player);
        AddHeroes(player);
        AddItems(player);
        AddProgress(player);
        SetSail(player);
        SendCrews(player);
        player.AddVipExp(320);
        var mapped = player.Tables.PVEStage.Where(static stage => stage.StageType > 0).ToList();
        // Leaves out the last 14 explore stages in table order, so that there is still something
        // to play. The others count as won once, with three stars, or two where the ID divides by
        // 7: stage 21 gets two, stage 22 three.
        foreach (var stage in mapped.Except(mapped.Where(static stage => stage.StageType == (int)StageType.Explore).TakeLast(OpenStages)))
            player.Stages.Put(new() { levelID = stage.ID, levelStar = stage.ID % 7 == 0 ? 2 : ThreeStars, completeCount = 1 });
        // Sums whatever is in Stages, which includes the memories that SendCrews has put there.
        player.Avatar.TotalStar = player.Stages.All.Sum(static stage => stage.levelStar);
        (player.Avatar.realtimeBracket, player.Avatar.realtimeScore) = ((int)ERealtimeBattleBracket.B3, 3);
        MailCommands.Send(player, "Mail_Welcome_Subject", "Mail_Welcome_Content", AvatarCommands.WelcomeGift);
        Neighbours.Greet(world, player);

        // No greeting, no guide, no news in front of the screen.
        player.Reminders.Clear();
        player.Once(ParamNameDefs.Activities, AvatarCommands.WeeklyNews + (int)ETriggers.FirstOpenIAPStore);
        player.Avatar.SetParamValue(ParamNameDefs.NewCommerStatus, 100_000, false);
        player.Avatar.SetParamValue(ParamNameDefs.HeadImageBorder, "HeadFrame_8", false);
        LightFire(world, player);
        // Comes after LightFire, which still changes the captain's login time and founds the guild
        // in the captain's name.
        player.Save(world.Store);
        world.Guilds.Save();
    }

    /// <summary>The captain leads a guild of neighbours.</summary>
    static void LightFire(GameWorld world, Player player)
    {
        player.Avatar.LastLoginTime = world.Rules.Now;
        var guild = world.Guilds.Found(player, new()
        {
            guildName = "Night Owls", welcomeContent = "Come in, the kettle is on.", announce = "Duel on Friday. Bring snacks.", guildSignID = 11, minLevel = 10, guildGold = 320,
            joinStyle = (int)EGuildJoinStyle.Request,
        });
        // The list is completed before the loop starts, because Join changes the very membership
        // that the filter reads.
        foreach (var mate in Neighbours.Ids(world).Where(id => world.Guilds.Of(world.Find(id))?.PostOf(id) == GuildPost.Ordinary).Take(6).ToList())
        {
            world.Guilds.Join(world.Find(mate), guild);
            world.Find(mate).Save(world.Store);
            guild.State.order.Add(mate);
        }

        // Takes out the entries at 4, 5 and 6 and keeps the first four. With fewer than seven
        // entries this throws, so the six mates added above need at least one entry before them.
        guild.State.order.RemoveRange(4, 3);
        guild.State.counts.AddRange([42, 40, 9, 30, 2, 12, 10, 1]);
        Neighbours.Apply(world, world.Guilds, guild);
        world.Guilds.Measure(guild);
    }

    /// <summary>Climbs in the arena, so that there is something to look back on. Only who was looked up can be challenged.</summary>
    static void Fight(GameWorld world)
    {
        const int climbs = 3;
        var session = new Rehearsal();
        var player = world.Enter(session, world.Store.FindAvatars(Account)[0].Id);
        var scene = player.Tables.SceneList.First().ID;
        // Challenges place 1 three times and then place 4. Each round looks the place up first,
        // then fights for it.
        foreach (var rank in Enumerable.Repeat(1, climbs).Append(4))
        {
            world.Handle(session, new CGSelectArenaListRequest { targetRank = rank, rankCount = 1 });
            world.Handle(session, new CGArenaChallengeRequest { rank = rank, sceneID = scene });
            // Ends the waiting time after a fight, which would otherwise stand in the way of the
            // next round.
            world.Change(session, static player => player.Avatar.ArenaDailyChallengeColdEndTime = 0);
        }

        world.Handle(session, new CGGet3v3RankRequest());
        // Members run from first to last, so index 0 is the player on rank 1 and agrees with the
        // rank sent below. An empty board would throw here.
        var strongest = world.Ladder.Trio.Members[0];
        world.Handle(session, new CGChallenge3v3BeginRequest { rank = 1, avatarID = strongest });
        world.Disconnected(session);
    }

    /// <summary>
    /// A session without a client: requests run as they would for a real one, and their packets end
    /// in the empty Send, where Hear and Stream lead as well by default.
    /// </summary>
    sealed class Rehearsal : Session
    {
        public override string Name => "rehearsal";
        public override void Close() { }
        protected override void Send(PacketBase packet, bool isAnswer) { }
    }

    /// <summary>All heroes, from beginners to masters, with what they can wear. One is still to come, with the first brass boat.</summary>
    static void AddHeroes(Player player)
    {
        var all = player.Tables.HeroBase.Where(static hero => hero is { Enable: 1, Id: not DrawKind.FirstGuest }).ToList();
        foreach (var (place, row) in all.Index())
        {
            // A new captain may already own some heroes; those are raised rather than added a
            // second time.
            var hero = player.Heroes.GetValueOrDefault(row.Id) ?? player.AddHero(row);
            // Place 0 gets level 60, and each further hero one less, down to 1 from place 59 on.
            hero.OnSetLevel(Math.Max(1, Level - place));
            // Whole-number division lowers the quality by one every five heroes: 8 for places 0 to
            // 4, 7 for 5 to 9, and 1 from place 35 on.
            hero.HeroQuality = Math.Max(1, 8 - place / 5);
            // Loses two stars for every three places: with a maximum of 6, place 5 gives 6 - 10 /
            // 3 = 3. Clamp throws if a row's initial stars exceed its maximum.
            hero.Star = Math.Clamp(row.MaxStar - place * 2 / 3, Math.Max(row.InitHero_star_lv, 1), Math.Max(row.MaxStar, 1));
            // Every fourth slot stays bare, shifted by one from hero to hero: the first hero lacks
            // slot 0, the second slot 3.
            for (var slot = 0; slot < InitValueDefs.HeroWeaponSlotCount; slot++)
                if ((slot + place) % 4 != 0)
                    player.Wear(hero, slot);
        }

        ZOR_Data_HeroBase[] team = [.. all.Where(static hero => hero.StationType == 1).Take(3), .. all.Where(static hero => hero.StationType == 2).Take(2)];
        foreach (var queue in new[] { InitValueDefs.PveHeroQueueType, InitValueDefs.ArenaHeroQueueType, InitValueDefs.RealtimeBattleHeroQueueType })
            foreach (var (slot, hero) in team.Index())
                player.Avatar.OnSetHeroContentIDFromSlot(slot, hero.Id, queue);
        foreach (var (queue, trio) in HeroCommands.Trio.Zip(HeroCommands.Deal(all, HeroCommands.Trio.Length)))
            foreach (var (slot, hero) in trio.Index())
                player.Avatar.OnSetHeroContentIDFromSlot(slot, hero, queue);
    }

    /// <summary>Some days of the first week have passed, some tasks are done, and there are points on every pass.</summary>
    static void AddProgress(Player player)
    {
        var avatar = player.Avatar;
        var now = avatar.Rules.Now;
        // Moving the creation back three days makes this the fourth day, which fits the four
        // check-ins set next.
        avatar.SetParamValue(ParamNameDefs.CreateDay, avatar.GetInt64ParamValue(ParamNameDefs.CreateDay) - 3 * InitValueDefs.OneDaySeconds, false);
        (avatar.SevenDayCheckCount, avatar.LastSevenDayCheckTime, avatar.CanSevenDayCheck) = (4, now, false);
        (avatar.MonthlyCheckRewardTimes, avatar.LoginScore) = (avatar.Rules.Clock.Now.Day - 1, 130);
        foreach (var deed in new[] { EDailyTaskType.WinStage, EDailyTaskType.DrawHero, EDailyTaskType.GiveFriend, EDailyTaskType.TrainSkill, EDailyTaskType.FightArena })
            player.Count(deed, deed == EDailyTaskType.TrainSkill ? 1 : 3);
        foreach (var task in player.Tables.LoginTasks.Where(task => avatar.GetTaskState(task) == TaskState.Clam && (task.Day < 3 || task.IsScoreReward)))
            avatar.AddLoginTaskRewardReceived(task.ID);
        // Counts through the IDs, so those from the first pass to the fifth have to follow one
        // another without gaps.
        for (var pass = InitValueDefs.ID_DoubleTaskScore1; pass <= InitValueDefs.ID_DoubleTaskScore5; pass++)
            player.Grant(pass, 340);
    }

    /// <summary>A voyage that has come past the first islands.</summary>
    static void SetSail(Player player)
    {
        var avatar = player.Avatar;
        player.Voyages.Put(new() { seed = 7, level = Level, star = 4, quality = 8, opened = [1] });
        (avatar.YuanZhengDifficulty, avatar.YuanzhengCurPoint, avatar.YuanzhengLastRoot, avatar.YuanzhengNextRoot, avatar.YuanzhengLastStep) = (1, 6, 4, 6, 3);
        avatar.SetParamValue(ParamNameDefs.YuanzhengPaths, ExpeditionRoads.All, false);
        avatar.SetParamValue(ParamNameDefs.YuanzhengClearedEnemies, "0,10000,1,30100,30101,3,40300,4,60400,60401,6", false);
    }

    /// <summary>The first page of the explore grid and the middle of the second are won; one crew has just begun, another is done, and somebody dreams.</summary>
    static void SendCrews(Player player)
    {
        const int hour = 3600;
        var pages = player.Tables.ExploreData.ToLookup(static cell => cell.y);
        // On the second page, places 2 to 5 of every ten are won, such as 12 to 15.
        foreach (var cell in pages[1].Concat(pages[2].Where(static (_, place) => place % 10 is > 1 and < 6)))
            player.Explored.Put(new() { dataID = cell.ID, isThrough = 1 });
        // Skips eight heroes and groups the rest in threes. Two crews are sent below, so at least
        // twelve heroes are needed, or heroes[1] is out of range.
        var heroes = player.Heroes.Keys.Skip(8).Chunk(3).ToList();
        // These cells were put as won above and are put again with a crew: the first left 5 hours
        // ago, the second 13.
        foreach (var (crew, cell) in pages[1].Where(static cell => cell.resource1 > 0).Take(2).Index())
            player.Explored.Put(new() { dataID = cell.ID, isThrough = 1, lHeroes = [.. heroes[crew]], startTime = player.Avatar.Rules.Now - (crew == 0 ? 5 : 13) * hour });

        var dreamer = player.Tables.InitialSoulMine.First(row => player.Heroes.ContainsKey(row.HeroID)).HeroID;
        player.SoulMines.Put(new() { dataID = dreamer, startTime = player.Avatar.Rules.Now - 7 * hour, soulMineMaxCount = 9, lHeroes = [dreamer] });
        // Passes over every third memory. Odd IDs get three stars, even ones two.
        foreach (var memory in player.Tables.SoulMine.Where(static (_, place) => place % 3 < 2))
            player.Stages.Put(new() { levelID = memory.ID, levelStar = memory.ID % 2 == 1 ? ThreeStars : 2, completeCount = 1 });
    }

    static void AddItems(Player player)
    {
        // Lifts registered resources below 1000 to 4650 and leaves richer ones and experience
        // alone. Gold is set afterwards, so its own amount holds.
        foreach (var resource in player.Tables.ItemParams)
            if (resource.ID < InitValueDefs.ID_LoginTaskScore && resource.ParamDBName is { Length: > 0 } name && player.Avatar.IsParamRegisterred(name) && player.Avatar.GetInt64ParamValue(name) < 1000 && resource.ID != InitValueDefs.ID_EXP)
                player.Avatar.SetParamValue(name, 4650, false);
        player.Avatar.SetParamValue(ParamNameDefs.Gold, 1_280_000, false);
        (player.Avatar.Energy, player.Avatar.ExplorePoint) = (118, 7);
        var items = player.Tables.ItemMaterial.Select(static row => row.ID)
            .Concat(player.Tables.ItemEquipment.Select(static row => row.ID)).Concat(player.Tables.ItemFragment.Select(static row => row.ID));
        // Spreads the amounts between 1 and 200: place 0 gets 1, place 1 gets 38, and place 6 gets
        // 1 + 222 % 200 = 23.
        foreach (var (place, item) in items.Index())
            player.Avatar.BagComponent.AddItemByNum(item, 1 + place * 37 % 200);
    }
}
