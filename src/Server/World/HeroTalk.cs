using Server.Commands;
using Server.Storage;
using Shared.Model;
using Shared.Tables;

namespace Server.World;

/// <summary>What captains say about heroes, how many have them, and what they take them along for.</summary>
static class HeroTalk
{
    const int Loved = 3, Newest = 20, LongestComment = 280, ShareSeconds = 300;

    /// <summary>So many players tell enough about what a hero is good for.</summary>
    const int Asked = 300;

    /// <summary>The kinds of fights with their line-ups, from the most usual one.</summary>
    static readonly (int Speciality, int Queue)[] Modes = [(0, InitValueDefs.PveHeroQueueType), (1, InitValueDefs.ArenaHeroQueueType), (5, InitValueDefs.RealtimeBattleHeroQueueType)];

    /// <summary>What pleased most, and then what is new.</summary>
    public static (List<HeroComment> Hot, List<HeroComment> Recent, HeroComment? Mine) Read(GameWorld world, int hero, string reader)
    {
        var hot = world.Store.FindLoved(hero, reader, Loved);
        return (hot, [.. world.Store.FindNewest(hero, reader, Newest).Where(comment => !hot.Exists(other => other.Id == comment.Id))], world.Store.FindComment(hero, reader));
    }

    /// <returns>Whether it was taken: each captain says one thing about a hero.</returns>
    public static bool Comment(GameWorld world, int hero, string author, string text)
    {
        text = Clean(world, text);
        var isTaken = false;
        if (text != "" && world.Rules.Tables.HeroBase.GetElement(hero) is { Enable: 1 })
            world.Keep(() => isTaken = world.Store.AddComment(hero, author, text, world.Rules.Now));
        return isTaken;
    }

    /// <returns>Whether it counts: everybody has one vote for each comment of somebody else.</returns>
    public static bool Vote(GameWorld world, long comment, string reader, bool isUp)
    {
        var counts = false;
        if (world.Store.FindCommentAuthor(comment) is { } author && author != reader)
            world.Keep(() => counts = world.Store.AddVote(comment, reader, isUp));
        return counts;
    }

    /// <summary>In percent of all captains. Anybody may ask, and to count a large world takes long, so it is done only now and then.</summary>
    public static double FindShare(GameWorld world, int hero)
    {
        if (!world.Rules.Tables.HeroBase.Contains(hero))
            return 0;
        if (!world.Shares.TryGetValue(hero, out var known) || world.Rules.Now - known.Time is < 0 or >= ShareSeconds)
            world.Shares[hero] = known = (world.Rules.Now, world.Store.CountOwners(hero) is { All: > 0 } count ? 100.0 * count.Owners / count.All : 0);
        return known.Share;
    }

    /// <summary>The kind of fight in which a hero stands in more teams than in others, among those who are in memory.</summary>
    public static int FindSpeciality(GameWorld world, int hero)
    {
        var best = (Speciality: 0, Share: 0f);
        foreach (var (speciality, queue) in Modes)
        {
            var (places, taken) = (0, 0);
            foreach (var player in world.Loaded.Take(Asked))
                foreach (var other in player.Avatar.OnGetHeroQueue(queue))
                {
                    places += other > 0 ? 1 : 0;
                    taken += other == hero ? 1 : 0;
                }

            if (places > 0 && (float)taken / places is var share && share > best.Share)
                best = (speciality, share);
        }

        return best.Speciality;
    }

    /// <summary>One line without banned words, and no longer than allowed; wide letters count twice.</summary>
    static string Clean(GameWorld world, string text)
    {
        text = new([.. text.Where(static letter => !char.IsControl(letter)).Take(LongestComment)]);
        while (Names.Width(text) > LongestComment || text is [.., var last] && char.IsHighSurrogate(last))
            text = text[..^1];
        return GuildTexts.Masked(world, text);
    }
}
