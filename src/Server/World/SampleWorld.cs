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

    const int Level = 60, ThreeStars = 3, OpenStages = 4;

    /// <summary>Opens the world to clients of this machine.</summary>
    /// <returns>Its port.</returns>
    public static int Open(string package)
    {
        var log = new AOutput();
        log.RegistOutputDel(static (line, level) =>
        {
            if (level == ELogLevel.Error)
                Console.Error.WriteLine($"server: {line}");
        });
        var tables = new ADataTableManager(file => File.OpenRead(Path.Combine(package, "assets", file)), log);
        tables.OnInit();
        var clock = new GameClock(TimeProvider.System);
        var world = new GameWorld(new GameRules(new AItemDataManager(tables.Tables, clock), clock), new Store(null), log, new Random(5));
        Neighbours.Settle(world);
        world.Store.Save(() => Settle(world));
        Fight(world);
        NetSession.Delay = 1;
        return new GameServer(world, log, port: 0).Port;
    }

    static void Settle(GameWorld world)
    {
        var player = AvatarCommands.New(world, Account, "Captain Marlow", 1);
        world.Store.AddAvatar(player.Id, Account, player.Avatar.AvatarName);
        player.SetLevel(Level);
        AddHeroes(player);
        AddItems(player);
        foreach (var stage in player.Tables.PVEStage.SkipLast(OpenStages))
            player.Stages.Put(new() { levelID = stage.ID, levelStar = stage.ID % 7 == 0 ? 2 : ThreeStars, completeCount = 1 });
        player.Avatar.TotalStar = player.Stages.All.Sum(static stage => stage.levelStar);
        (player.Avatar.realtimeBracket, player.Avatar.realtimeScore) = ((int)ERealtimeBattleBracket.B3, 3);
        MailCommands.Send(world, player, "Mail_Welcome_Subject", "Mail_Welcome_Content", "1001,5000|1002,50");
        Neighbours.Greet(world, player);

        // No greeting, no guide, no news in front of the screen.
        player.Reminders.Clear();
        player.Avatar.SetParamValue(ParamNameDefs.NewCommerStatus, 100_000, false);
        player.Avatar.SetParamValue(ParamNameDefs.HeadImageBorder, "HeadFrame_8", false);
        player.Save(world.Store);
    }

    /// <summary>Climbs in the arena, so that there is something to look back on.</summary>
    static void Fight(GameWorld world)
    {
        const int climbs = 3;
        var session = new Rehearsal();
        var player = world.Enter(session, world.Store.FindAvatars(Account)[0].Id);
        var scene = player.Tables.SceneList.First().ID;
        foreach (var rank in Enumerable.Repeat(1, climbs).Append(4))
        {
            world.Handle(session, new CGArenaChallengeRequest { rank = rank, sceneID = scene });
            world.Change(session, static player => player.Avatar.ArenaDailyChallengeColdEndTime = 0);
        }

        var strongest = world.Ladder.Trio.Members[0];
        world.Handle(session, new CGChallenge3v3BeginRequest { rank = 1, avatarID = strongest });
        world.Disconnected(session);
    }

    sealed class Rehearsal : Session
    {
        public override string Name => "rehearsal";
        public override void Close() { }
        protected override void Send(PacketBase packet, bool isAnswer) { }
    }

    /// <summary>All heroes, from beginners to masters, with what they can wear. One is still to come, with the first brass boat.</summary>
    static void AddHeroes(Player player)
    {
        var classes = new AHeroUpgradeDataManager(player.Tables);
        var all = player.Tables.HeroBase.Where(static hero => hero is { Enable: 1, Id: not DrawKind.FirstGuest }).ToList();
        foreach (var (place, row) in all.Index())
        {
            var hero = player.Heroes.GetValueOrDefault(row.Id) ?? player.AddHero(row);
            hero.OnSetLevel(Math.Max(1, Level - place));
            hero.HeroQuality = Math.Max(1, 8 - place / 5);
            hero.Star = Math.Clamp(row.MaxStar - place * 2 / 3, Math.Max(row.InitHero_star_lv, 1), Math.Max(row.MaxStar, 1));
            if (classes.OnGetOneData(row.Id, hero.HeroQuality) is { } set)
                for (var slot = 0; slot < InitValueDefs.HeroWeaponSlotCount; slot++)
                    if ((slot + place) % 4 != 0 && player.Tables.ItemEquipment.GetElement(set.Equip[slot]) is { } item)
                        hero.SetParamValue($"{ParamNameDefs.WeaponPre}{slot}", item.ID, false);
        }

        ZOR_Data_HeroBase[] team = [.. all.Where(static hero => hero.StationType == 1).Take(3), .. all.Where(static hero => hero.StationType == 2).Take(2)];
        foreach (var queue in new[] { InitValueDefs.PveHeroQueueType, InitValueDefs.ArenaHeroQueueType, InitValueDefs.RealtimeBattleHeroQueueType })
            foreach (var (slot, hero) in team.Index())
                player.Avatar.OnSetHeroContentIDFromSlot(slot, hero.Id, queue);
        foreach (var (place, hero) in all.Take(HeroCommands.Trio.Length * InitValueDefs.TeamHeroCount).Index())
            player.Avatar.OnSetHeroContentIDFromSlot(place / HeroCommands.Trio.Length, hero.Id, HeroCommands.Trio[place % HeroCommands.Trio.Length]);
    }

    static void AddItems(Player player)
    {
        foreach (var resource in player.Tables.ItemParams)
            if (resource.ParamDBName is { Length: > 0 } name && player.Avatar.IsParamRegisterred(name) && player.Avatar.GetInt64ParamValue(name) < 1000 && resource.ID != InitValueDefs.ID_EXP)
                player.Avatar.SetParamValue(name, 4650, false);
        player.Avatar.SetParamValue(ParamNameDefs.Gold, 1_280_000, false);
        player.Avatar.Energy = 118;
        var items = player.Tables.ItemMaterial.Select(static row => row.ID)
            .Concat(player.Tables.ItemEquipment.Select(static row => row.ID)).Concat(player.Tables.ItemFragment.Select(static row => row.ID));
        foreach (var (place, item) in items.Index())
            player.Avatar.BagComponent.AddItemByNum(item, 1 + place * 37 % 200);
    }
}
