using System.Globalization;
using Server.Commands;
using Server.Storage;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.World;

/// <summary>Players that the world brings along, so that lists, ranks and talk are not empty for somebody who plays alone.</summary>
public static class Neighbours
{
    /// <summary>Theirs alone: nobody can sign in with it.</summary>
    public const string Account = "neighbours";

    const int Count = 40;

    /// <summary>From beginners to masters.</summary>
    static readonly string[] Frames = ["HeadFrame_1", "HeadFrame_2", "HeadFrame_3", "HeadFrame_7", "HeadFrame_8"];

    /// <summary>The world speaks the language of the machine that it runs on.</summary>
    public static bool SpeakChinese { get; } = CultureInfo.CurrentUICulture.TwoLetterISOLanguageName == "zh";

    /// <summary>Makes them once; they are stored like everybody. Heroes who are new since the last start are talked about as well.</summary>
    public static void Settle(GameWorld world)
    {
        if (world.Store.FindAvatars(Account).Count == 0)
            MoveIn(world);
        if (!world.Guilds.Any)
            world.Store.Save(() =>
            {
                FoundGuilds(world);
                foreach (var member in All(world))
                    member.Save(world.Store);
                world.Guilds.Save();
            });
        Talk(world);
    }

    /// <summary>A few have something to say about each hero, and some agree.</summary>
    static void Talk(GameWorld world)
    {
        const int speakers = 3, mostVotes = 9;
        var (ids, opinions) = (Ids(world).ToList(), Words(world, "Opinion"));
        world.Store.Save(() =>
        {
            foreach (var hero in world.Rules.Tables.HeroBase.Where(hero => hero.Enable == 1 && world.Store.FindNewest(hero.Id, "", 1).Count == 0))
            {
                var random = new Random(hero.Id);
                foreach (var (speaker, opinion) in ids.OrderBy(_ => random.Next()).Take(speakers).Zip(opinions.OrderBy(_ => random.Next())).ToList())
                {
                    world.Store.AddComment(hero.Id, speaker, opinion, world.Rules.Now);
                    var comment = world.Store.FindComment(hero.Id, speaker)!.Id;
                    foreach (var reader in ids.Where(id => id != speaker).OrderBy(_ => random.Next()).Take(random.Next(mostVotes)).ToList())
                        world.Store.AddVote(comment, reader, random.Next(5) > 0);
                }
            }
        });
    }

    static void MoveIn(GameWorld world)
    {
        var random = new Random(40);
        var heroes = world.Rules.Tables.HeroBase.Where(hero => hero.Enable == 1).ToList();
        var chat = Words(world, "Chat");
        world.Store.Save(() =>
        {
            for (var i = 0; i < Count; i++)
            {
                var player = AvatarCommands.New(world, $"neighbour{i.ToString(CultureInfo.InvariantCulture)}", AvatarCommands.RandomName(world), 1);
                player.Avatar.Level = 1 + i * 3 / 2;

                // About as far as players of their level, so that there is somebody to overtake for weeks.
                player.Avatar.TotalStar = 16 * i + random.Next(8);
                player.Avatar.TowerFloor = player.Avatar.TowerFloorScore = i;
                player.Avatar.SetParamValue(ParamNameDefs.HeadImage, heroes[i % heroes.Count].HeadResource, false);
                player.Avatar.SetParamValue(ParamNameDefs.HeadImageBorder, Frames[i * Frames.Length / Count], false);
                foreach (var hero in heroes.OrderBy(_ => random.Next()).Take(3 + i / 8))
                    if (!player.Heroes.ContainsKey(hero.Id))
                        player.AddHero(hero);
                player.Avatar.HeadImage = heroes[random.Next(heroes.Count)].HeadResource;
                foreach (var (id, hero) in player.Heroes)
                {
                    hero.OnSetLevel(Math.Max(1, player.Avatar.Level - random.Next(4)));
                    hero.Star = Math.Max(hero.Star, Math.Min(1 + i / 8, 5));
                    hero.HeroQuality = Math.Min(1 + player.Avatar.Level / 10, 8);

                    // Every other one dresses up.
                    if ((i + id) % 2 == 0)
                        hero.SkinID = world.Rules.Tables.HeroSkin.FirstOrDefault(skin => skin.HeroId == id)?.Id ?? 0;
                }

                foreach (var (place, hero) in Row(StationType.Front, 3).Concat(Row(StationType.Back, 2)).Index())
                    player.Avatar.OnSetHeroContentIDFromSlot(place, hero, InitValueDefs.PveHeroQueueType);

                IEnumerable<int> Row(StationType row, int most) =>
                    player.Heroes.Keys.Where(id => world.Rules.Tables.HeroBase.GetElement(id)!.StationType == (int)row).Take(most).Concat(new int[3]).Take(3);

                world.Store.AddAvatar(player.Id, Account, player.Avatar.AvatarName);
                player.Save(world.Store);
                if (i < chat.Count)
                    world.Store.AddChat(Say(world, player, PktChat.EChannel.EWorld, chat[i], minutesAgo: chat.Count - i).DoWrite());
            }
        });
    }

    public static IEnumerable<Player> All(GameWorld world) => Ids(world).Select(world.Find);

    /// <summary>From beginners to masters.</summary>
    public static IEnumerable<string> Ids(GameWorld world) => world.Store.FindAvatars(Account).Select(avatar => avatar.Id);

    /// <summary>Newcomers have a few friends from the start, and some more who would like to be.</summary>
    public static void Greet(GameWorld world, Player newcomer)
    {
        const int friends = 3;
        const int requests = 3;
        var neighbours = Ids(world).OrderBy(_ => world.Random.Next()).Take(friends + requests).ToList();
        foreach (var id in neighbours.Take(friends))
            FriendCommands.Befriend(world, newcomer.Id, id);
        foreach (var id in neighbours.Skip(friends))
            world.Store.SaveLink(id, Link.Request, newcomer.Id, world.Rules.Now);
    }

    /// <summary>One of them likes to answer when nobody else is there.</summary>
    public static PktChat? Reply(GameWorld world, Player speaker, PktChat.EChannel channel)
    {
        var near = channel == PktChat.EChannel.EGuild && world.Guilds.Of(speaker) is { } guild ? Ids(world).Intersect(world.Guilds.Members(guild)) : Ids(world);
        var willing = near.Except(world.Store.FindLinks(speaker.Id, Link.Blocked)).ToList();
        return willing.Count > 0 ? Say(world, world.Find(willing[world.Random.Next(willing.Count)]), channel, Chatter(world)) : null;
    }

    /// <summary>Where nobody has said anything for hours, some of them have talked meanwhile, about what was not heard for longest.</summary>
    public static void BreakSilence(GameWorld world)
    {
        const int silence = 6 * 3600, lines = 3;
        var chat = world.Store.LoadChat();
        if (chat.Count > 0 && world.Rules.Now - PktChat.Decode(chat[^1]).sendTime < silence)
            return;
        var said = chat.ConvertAll(static message => PktChat.Decode(message).content);
        foreach (var (i, (id, line)) in Ids(world).OrderBy(_ => world.Random.Next()).Zip(Words(world, "Chat").OrderBy(said.LastIndexOf)).Take(lines).ToList().Index())
            world.Store.AddChat(Say(world, world.Find(id), PktChat.EChannel.EWorld, line, minutesAgo: lines - i).DoWrite());
    }

    /// <summary>Something that a neighbour would say.</summary>
    public static string Chatter(GameWorld world)
    {
        var chat = Words(world, "Chat");
        return chat[world.Random.Next(chat.Count)];
    }

    /// <summary>All that content/texts/neighbours.tsv has them say on an occasion.</summary>
    static List<string> Words(GameWorld world, string occasion)
    {
        var key = $"Neighbour_{occasion}";
        return [.. world.Rules.Tables.Language.Where(text => text.Key.StartsWith(key, StringComparison.Ordinal)).Select(static text => SpeakChinese ? text.Chinese : text.English)];
    }

    public static bool Contains(GameWorld world, string id) => world.Store.IsOn(Account, id);

    /// <summary>Their guilds have room for others. Each holds neighbours of all levels.</summary>
    static void FoundGuilds(GameWorld world)
    {
        var guilds = world.Guilds;
        var members = Ids(world).Reverse().ToList();
        var (names, welcomes) = (Words(world, "Guild"), Words(world, "Welcome"));
        for (var i = 0; i < names.Count && members.Count >= Count; i++)
        {
            var guild = guilds.Found(world.Find(members[i]), new()
            {
                guildName = names[i], welcomeContent = welcomes[i], announce = welcomes[i], guildSignID = i + 1, minLevel = 10, guildGold = 400 - 40 * i,
                joinStyle = (int)(i % 2 == 0 ? EGuildJoinStyle.Directly : EGuildJoinStyle.Request),
            });
            guild.Info.guildLevel = names.Count + 1 - i;
            foreach (var member in members.Skip(i).Where((_, place) => place % names.Count == 0).Skip(1))
            {
                guilds.Join(world.Find(member), guild);
                guild.State.order.Add(member);
            }

            guilds.SetPost(guild, members[i + names.Count], GuildPost.Officer);
        }
    }

    /// <summary>Some hear of a fire and would like to sit there, also of those who were sent away from theirs. Nobody leaves another player's.</summary>
    internal static void Apply(GameWorld world, Guilds guilds, Guild guild)
    {
        const int curious = 3;
        foreach (var neighbour in Ids(world).OrderBy(_ => world.Random.Next()).Select(world.Find).Where(neighbour => neighbour.Avatar.Level >= guild.Info.minLevel && IsFree(neighbour)).Take(curious).ToList())
            world.Store.SaveLink(neighbour.Id, Link.Applicant, guild.Id, world.Rules.Now);

        bool IsFree(Player neighbour) => guilds.Of(neighbour) is { } home
            ? home.PostOf(neighbour.Id) == GuildPost.Ordinary && guilds.IsOfNeighbours(home)
            : world.Store.FindLinks(neighbour.Id, Link.Member).Count == 0;
    }

    internal static PktChat Say(GameWorld world, Player player, PktChat.EChannel channel, string text, int minutesAgo = 0) => new()
    {
        channelID = channel,
        content = text,
        senderAvartarID = player.Id,
        senderName = player.Avatar.AvatarName,
        senderHeadImage = player.Avatar.HeadImage,
        senderHeadImageBorder = player.Avatar.HeadImageBorder,
        level = player.Avatar.Level,
        sendTime = world.Rules.Now - minutesAgo * 60,
    };
}
