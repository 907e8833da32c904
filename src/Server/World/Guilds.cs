using System.Globalization;
using Server.Commands;
using Server.Storage;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.World;

/// <summary>
/// All guilds with their order of strength. Whoever wants to change one has to <see cref="Find"/> it, and what is found is
/// stored with the command.
/// </summary>
sealed class Guilds
{
    public static readonly int MostOfficers = InitValueDefs.MaxGuildPriorityCounts[^1], MostMembers = InitValueDefs.MaxGuildPriorityCounts.Sum();

    const int MostApplicants = 50;
    const int MostSilver = 100, MostGolden = 10;
    const long LongAway = 14 * 24 * 3600, Week = 7 * 24 * 3600;

    readonly GameWorld world;
    readonly Dictionary<string, Guild> guilds = [];
    readonly HashSet<string> found = [];
    List<Guild>? ranked;

    public Guilds(GameWorld world)
    {
        this.world = world;
        foreach (var (id, body) in world.Store.LoadGuilds())
            guilds.Add(id, Guild.Load(world.Store, id, body));
    }

    public bool Any => guilds.Count > 0;

    /// <summary>From the strongest to the weakest.</summary>
    List<Guild> Ranked => ranked ??= [.. guilds.Values.OrderByDescending(static guild => guild.Info.guildFightPower).ThenBy(static guild => guild.Id, StringComparer.Ordinal)];

    public Guild? Find(string? id)
    {
        if (id is null || !guilds.TryGetValue(id, out var guild))
            return null;
        found.Add(id);
        return Renewed(guild);
    }

    public Guild? Of(Player player) => Find(player.Avatar.CurGuildID);

    /// <summary>Those who have been there longest come first.</summary>
    public IReadOnlyList<string> Members(Guild guild) => world.Store.FindLinksTo(guild.Id, Link.Member);

    /// <summary>Neighbours also look after the guild of a player who is away for long, but only their own is open to everybody.</summary>
    public bool IsOfNeighbours(Guild guild) => Neighbours.Contains(world, guild.State.leader) && Neighbours.Contains(world, Members(guild).FirstOrDefault(guild.State.leader));

    /// <summary>Those who have come last to the door. The others stand behind them, so that no crowd keeps anybody away.</summary>
    public IReadOnlyList<string> Applicants(Guild guild) => world.Store.FindLinksTo(guild.Id, Link.Applicant, MostApplicants);

    public GCViewJoinListResult DescribeApplicants(Guild guild) => new()
    {
        lMateInfo = [.. Applicants(guild).Select(id =>
        {
            var applicant = Describe(guild, id);
            applicant.offlineTime = world.Store.FindLink(id, Link.Applicant, guild.Id);
            return applicant;
        })],
    };

    /// <summary>Shows those who decide who is at the door now.</summary>
    public void TellOffice(Guild guild)
    {
        var office = guild.State.officers.Append(guild.State.leader).Select(world.FindOnline).OfType<Session>().Where(static session => session.HasRoom).ToList();
        if (office.Count == 0)
            return;
        var applicants = DescribeApplicants(guild);
        office.ForEach(session => session.Push(applicants));
    }

    /// <summary>Shows members what is new in their hall, also to officers who are about to change something there.</summary>
    public void TellMembers(Guild guild)
    {
        Refresh(guild.Id);
        var news = new GCGuildInfoResult { guildInfo = Describe(guild) };
        foreach (var session in Members(guild).Select(world.FindOnline).OfType<Session>().Where(static session => session.HasRoom))
            session.Push(news);
    }

    /// <summary>Stores what has changed of the guilds that were found since the last call.</summary>
    public void Save()
    {
        foreach (var id in found)
            if (guilds.TryGetValue(id, out var guild) && guild.Save(world.Store))
                Refresh(id);
        found.Clear();
    }

    /// <summary>Reads them anew: the command that has found them has failed.</summary>
    public void Undo()
    {
        foreach (var id in found)
        {
            guilds.Remove(id);
            if (world.Store.FindGuild(id) is { } body)
                guilds.Add(id, Guild.Load(world.Store, id, body));
        }

        found.Clear();
        ranked = null;
    }

    /// <summary>Takes note that others may see something new of a guild.</summary>
    public void Refresh(string id)
    {
        if (guilds.TryGetValue(id, out var guild))
            (guild.Summary, ranked) = (null, null);
    }

    public Guild Found(Player founder, GCGuildInfo info)
    {
        var guild = new Guild(Guid.NewGuid().ToString("N", CultureInfo.InvariantCulture)) { State = new() { info = info, leader = founder.Id, week = world.Rules.Now } };
        (info.guildID, info.guildLevel, info.thisWeekDiffculty) = (guild.Id, 1, info.nextWeekDiffculty);
        guilds.Add(guild.Id, guild);
        found.Add(guild.Id);
        Join(founder, guild);
        guild.State.order.Add(founder.Id);
        return guild;
    }

    public void Join(Player player, Guild guild)
    {
        // Neighbours may be lured away from another fire.
        if (Of(player) is { } old)
            Leave(player, old);
        GoFromDoors(player.Id);
        world.Store.SaveLink(player.Id, Link.Member, guild.Id, world.Rules.Now);
        Tell(player, guild);
        player.Avatar.SetParamValue("guildc", 1, false);
        player.Avatar.AddParamValue(ParamNameDefs.DailyGuildJoinCount, 1, false);
        Measure(guild);
    }

    public void Leave(Player player, Guild guild)
    {
        world.Store.RemoveLink(player.Id, Link.Member, guild.Id);
        guild.State.officers.Remove(player.Id);
        guild.State.order.Remove(player.Id);
        guild.State.damages.RemoveAll(done => done.avatarID == player.Id);
        world.Touch(player.Id);
        (player.Avatar.CurGuildPriority, player.Avatar.CurGuildName, player.Avatar.CurGuildID) = (0, "", "");
        if (Members(guild).Count == 0)
        {
            guilds.Remove(guild.Id);
            ranked = null;
            world.Store.RemoveGuild(guild.Id);
        }
        else
            Measure(guild);
    }

    /// <summary>Tells somebody what others have decided about them, as they may not be there to see it.</summary>
    public void Write(string member, string subject, string content)
    {
        if (!Neighbours.Contains(world, member))
            MailCommands.SendAgain(world.Touch(member), subject, content);
    }

    /// <summary>Takes back what somebody has asked of other guilds.</summary>
    void GoFromDoors(string applicant)
    {
        foreach (var asked in world.Store.FindLinks(applicant, Link.Applicant))
        {
            world.Store.RemoveLink(applicant, Link.Applicant, asked);
            if (guilds.TryGetValue(asked, out var other))
                TellOffice(other);
        }
    }

    public void SetPost(Guild guild, string member, GuildPost post)
    {
        guild.State.officers.Remove(member);
        if (post == GuildPost.Officer)
            guild.State.officers.Add(member);
        if (post == GuildPost.Leader)
        {
            // A neighbour who is lured away would leave the others without a leader.
            GoFromDoors(member);
            var before = guild.State.leader;
            guild.State.leader = member;
            if (GuildOffice.IsMate(world, guild, before))
            {
                if (guild.State.officers.Count < MostOfficers)
                    guild.State.officers.Add(before);
                Tell(world.Find(before), guild);
            }

            Write(member, "Mail_GuildMaster_Subject", "Mail_GuildMaster_Content");
        }

        Tell(world.Find(member), guild);
    }

    /// <summary>Neighbours who led a guild could once be lured away. Those whom they have left get a leader again.</summary>
    public void FillPosts()
    {
        foreach (var guild in guilds.Values.Where(guild => !GuildOffice.IsMate(world, guild, guild.State.leader)))
            if (HeirsOf(guild).ToList() is { Count: > 0 } heirs)
            {
                found.Add(guild.Id);
                SetPost(guild, heirs.Find(IsAwake) ?? heirs[0], GuildPost.Leader);
            }
    }

    /// <summary>Officers come first, then those who have been there longest.</summary>
    IEnumerable<string> HeirsOf(Guild guild) => guild.State.officers.Concat(Members(guild)).Where(member => member != guild.State.leader);

    /// <summary>Everybody carries the name of their guild and their post there.</summary>
    void Tell(Player player, Guild guild)
    {
        world.Touch(player.Id);
        player.Avatar.CurGuildPriority = (int)guild.PostOf(player.Id);
        player.Avatar.CurGuildName = guild.Info.guildName;
        if (player.Avatar.CurGuildID != guild.Id)
            player.Avatar.CurGuildID = guild.Id;
    }

    /// <summary>
    /// Counts the members. A guild is as strong as the best of them, whoever fights for it today: otherwise one who makes room for
    /// another would cost the guild its league, and the places that come with it.
    /// </summary>
    public void Measure(Guild guild)
    {
        var members = Members(guild);
        guild.Info.mateCount = members.Count;
        guild.Info.guildFightPower = (int)Math.Min(members.Select(member => world.Look(member).Team(InitValueDefs.GuildMateHeroQueueType).Sum(static hero => (long)hero.fightPower))
            .OrderDescending().Take(EGuildBracket.EGolden.Fighters()).Sum(), int.MaxValue);
        Refresh(guild.Id);
    }

    public IEnumerable<Player> Fighters(Guild guild) => guild.State.order.Select(world.Find);

    /// <summary>The leagues share the guilds evenly while there are few, until each is full.</summary>
    public EGuildBracket LeagueOf(int rank)
    {
        var third = (guilds.Count + 2) / 3;
        var golden = Math.Min(third, MostGolden);
        return rank <= golden ? EGuildBracket.EGolden : rank <= golden + Math.Min(third, MostSilver) ? EGuildBracket.ESilver : EGuildBracket.EIron;
    }

    public int Places(Guild guild) => LeagueOf(RankOf(guild)).Fighters();

    public int RankOf(Guild guild) => Ranked.IndexOf(guild) + 1;

    /// <summary>The first guilds that are asked for, from the strongest on.</summary>
    /// <param name="isWanted">By what anybody may read of a guild, and its rank.</param>
    public List<GCGuildInfo> Describe(int count, Func<GCGuildInfo, int, bool> isWanted)
    {
        // Who is awake changes from day to day. Each list looks again at some, so that nobody waits for all.
        const int looks = 10;
        var chosen = Ranked.Index().Where(guild => isWanted(guild.Item.Info, guild.Index + 1)).Take(count).ToList();
        foreach (var (_, guild) in chosen.Where(guild => IsOfYesterday(guild.Item)).Take(looks))
            guild.Summary = null;
        return [.. chosen.Select(guild => Describe(guild.Item, guild.Index + 1))];
    }

    public GCGuildInfo Describe(Guild guild)
    {
        if (IsOfYesterday(guild))
            guild.Summary = null;
        return Describe(guild, RankOf(guild));
    }

    bool IsOfYesterday(Guild guild) => guild.Summary is var (day, _) && day != world.Rules.Clock.DaysFromBegin();

    GCGuildInfo Describe(Guild guild, int rank)
    {
        var (_, summary) = guild.Summary ??= (world.Rules.Clock.DaysFromBegin(), Summarise(guild));
        return summary.With(shown =>
        {
            (shown.guildRank, shown.guildBracket) = (rank, (int)LeagueOf(rank));
            shown.ceoInfo = shown.ceoInfo!.With(leader => leader.offlineTime = AwaySince(world.Look(leader.avatarID)));
        });
    }

    GCGuildInfo Summarise(Guild guild) => guild.Info.With(shown =>
    {
        shown.lQueue1Heroes = guild.State.order.Count > 0 ? world.Look(guild.State.order[0]).Team(InitValueDefs.GuildMateHeroQueueType) : [];
        shown.guildChallengeCold = shown.guildFightPower;
        (shown.mateCount, shown.GuildMateLoginedInSevenDays) = world.Store.CountMembers(guild.Id, world.Rules.Now - Week);
        shown.guildActivity = shown.GuildMateLoginedInSevenDays * 100 / Math.Max(shown.mateCount, 1);
        shown.ceoInfo = Describe(guild, guild.State.leader);
        shown.weeklyTaskProcess = string.Join(',', guild.State.counts);
        shown.thisWeekMateCount = guild.State.helpers.Count;
    });

    public GCGuildMateInfo Describe(Guild guild, string member)
    {
        var card = world.Look(member);
        var heroes = card.Team(InitValueDefs.GuildMateHeroQueueType);
        return new()
        {
            avatarID = member,
            avatarName = card.name,
            avatarLevel = card.level,
            headImage = card.headImage,
            headImageBorder = card.headImageBorder,
            priority = (int)guild.PostOf(member),
            lHeroInfos = heroes,
            totalFightPowers = heroes.Sum(static hero => (long)hero.fightPower),
            offlineTime = AwaySince(card),
            BattleIndex = guild.State.order.IndexOf(member) + 1,
        };
    }

    long AwaySince(CaptainCard card) => world.FindOnline(card.avatarID) is null ? card.lastLogin : 0;

    /// <summary>Neighbours never sleep for long.</summary>
    bool IsAwake(string player) => Neighbours.Contains(world, player) || world.Rules.Now - world.Look(player).lastLogin < Week;

    /// <summary>What a member has done counts for all.</summary>
    public void Count(Player member, IReadOnlyList<(EDailyTaskType Deed, int Times)> deeds)
    {
        if (Of(member) is not { } guild)
            return;
        foreach (var task in world.Rules.Tables.GuildWeeklyTask)
            if (deeds.Where(deed => (int)deed.Deed == task.TaskType).Sum(static deed => deed.Times) is > 0 and var times)
            {
                while (guild.State.counts.Count < task.ID)
                    guild.State.counts.Add(0);
                guild.State.counts[task.ID - 1] += times;
                if (!guild.State.helpers.Contains(member.Id))
                    guild.State.helpers.Add(member.Id);
            }
    }

    /// <summary>Ends the week when it is over, and finds another leader for a guild whose own has not been seen for long.</summary>
    Guild Renewed(Guild guild)
    {
        var (state, info) = (guild.State, guild.Info);
        if (!world.Rules.Clock.IsSameWeek(state.week))
        {
            if (world.Rules.Tables.GuildWeeklyTask.All(task => state.counts.ElementAtOrDefault(task.ID - 1) >= task.DifficultlyCounts.ElementAtOrDefault(info.thisWeekDiffculty)))
            {
                info.guildLevel++;
                var gift = TaskRules.GuildWeekReward(world.Rules.Tables, info.thisWeekDiffculty).ToList();
                foreach (var helper in state.helpers.Where(helper => Members(guild).Contains(helper)).ToList())
                    MailCommands.Send(world.Touch(helper), "Mail_GuildWeek_Subject", "Mail_GuildWeek_Content", gift);
            }

            // Neighbours call for no duels and spend nothing from the chest. Of those who have helped at their fire, the one who has
            // sat there longest leads it from now on, and whoever had thought of leaving stays.
            if (Neighbours.Contains(world, state.leader) && Members(guild).FirstOrDefault(state.helpers.Contains) is { } host)
            {
                SetPost(guild, host, GuildPost.Leader);
                foreach (var mate in Members(guild))
                    GoFromDoors(mate);
            }

            state.counts.Clear();
            state.helpers.Clear();
            (state.week, info.thisWeekDiffculty) = (world.Rules.Now, info.nextWeekDiffculty);

            // Its members have grown, and their teams are others by now.
            Measure(guild);

            // Without this, nobody would ever knock again after the founding.
            if (!Neighbours.Contains(world, state.leader) && info.joinStyle != (int)EGuildJoinStyle.Closed && Applicants(guild).Count == 0)
                Neighbours.Apply(world, this, guild);
        }

        if (world.FindOnline(state.leader) is null && world.Rules.Now - world.Look(state.leader).lastLogin > LongAway && !Neighbours.Contains(world, state.leader)
            && HeirsOf(guild).FirstOrDefault(IsAwake) is { } heir)
        {
            Write(state.leader, "Mail_GuildHeir_Subject", "Mail_GuildHeir_Content");
            SetPost(guild, heir, GuildPost.Leader);
        }

        return guild;
    }
}
