/*
 * Answers the requests by which a guild is run: lists of members and applicants, decisions on
 * applications, removals, posts, settings and donations. Register binds each request to a handler,
 * which writes into the answer it is given; an early return leaves that answer as it stands.
 * Handlers that use authority ask Office first, whose null covers both a player without a guild
 * and one with an ordinary post. Changes to settings and gold go straight into the guild's shared
 * Info, while membership and applications are links in the store, read and changed through
 * world.Store and world.Guilds.
 */
using System.Globalization;
using Server.Storage;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EOperation = Shared.Net.Packets.CGJoinListOperationRequest.EOperation;
using EResult = Shared.Net.Packets.GCJoinListOperationResult.EResult;

namespace Server.Commands;

/// <summary>What leaders and officers decide: who comes in, who does what, and how the hall looks to others.</summary>
static class GuildOffice
{
    public const int HighestMinLevel = InitValueDefs.HighestGuildMinLevel;

    /// <summary>
    /// GoldForOne is the smallest donation and also the rate at which gold becomes guild gold.
    /// </summary>
    const int GoldForOne = 1000, MostDonated = 100_000;

    /// <summary>
    /// Must stay above Values: static fields are initialised from top to bottom, and the dictionary
    /// uses this number as a key. Below it, the key would still be 0.
    /// </summary>
    static readonly int NextChores = ParamNameDefs.GetIndex("gtdn");

    /// <summary>What an office may change about its guild. Texts and badges are looked at first, numbers are brought into their range.</summary>
    static readonly Dictionary<int, (Func<GameWorld, string, bool>? IsAllowed, Action<GCGuildInfo, string> Apply)> Values = new()
    {
        [ParamNameDefs.GetIndex("gw")] = (static (world, text) => !GuildTexts.IsTooLong(text, GuildTexts.LongestWelcome) && GuildTexts.IsClean(world, text), static (guild, text) => guild.welcomeContent = text),
        [ParamNameDefs.GetIndex("ga")] = (static (world, text) => !GuildTexts.IsTooLong(text, GuildTexts.LongestNotice) && GuildTexts.IsClean(world, text), static (guild, text) => guild.announce = text),
        [ParamNameDefs.GetIndex("gsid")] = (static (world, text) => world.Rules.Tables.GuildBadge.Contains(Number(text, int.MaxValue)), static (guild, text) => guild.guildSignID = Number(text, int.MaxValue)),
        [ParamNameDefs.GetIndex("gml")] = (null, static (guild, text) => guild.minLevel = Number(text, HighestMinLevel)),
        [ParamNameDefs.GetIndex("gjs")] = (null, static (guild, text) => guild.joinStyle = Number(text, (int)EGuildJoinStyle.Closed)),
        [NextChores] = (null, static (guild, text) => guild.nextWeekDiffculty = Number(text, 1)),
    };

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGGuildMateListRequest, GCGuildMateListResult>((player, request, answer) => GuildMateList(world, player, request, answer));
        on.On<CGViewJoinListRequest, GCViewJoinListResult>((player, _, answer) => ViewJoinList(world, player, answer));
        on.On<CGJoinListOperationRequest, GCJoinListOperationResult>((player, request, answer) => answer.eResult = Decide(world, player, request));
        on.On<CGKickGuildMateRequest, GCKickGuildMateResult>((player, request, answer) => KickGuildMate(world, player, request, answer));
        // The number from the request is cast to a post unchecked; Appoint refuses undefined ones.
        on.On<CGSetGuildPriorityRequest, GCSetGuildPriorityResult>((player, request, answer) =>
            answer.bSuccess = Office(world, player) is { } guild && player.MayCall() && Appoint(world, guild, player, request.targetAvatarID, (GuildPost)request.priority));
        on.On<CGGuildUpdateRequest, GCGuildUpdateResult>((player, request, answer) => GuildUpdate(world, player, request, answer));
        on.On<CGGuildChangeJoinStyleRequest, GCGuildChangeJoinStyleResult>((player, request, answer) => GuildChangeJoinStyle(world, player, request, answer));
        on.On<CGGuildChangeMinLevelRequest, GCGuildChangeMinLevelResult>((player, request, answer) => GuildChangeMinLevel(world, player, request, answer));
        on.On<CGGuildDonateRequest, GCGuildDonateResult>((player, request, answer) => GuildDonate(world, player, request, answer));
    }

    static void GuildMateList(GameWorld world, Player player, CGGuildMateListRequest request, GCGuildMateListResult answer)
    {
        if (world.Guilds.Of(player) is not { } guild)
            return;
        // At least 1, so that zero or a negative size still gives a page.
        var count = Math.Clamp(request.countPerPage, 1, Guilds.MostMembers);
        // Leader first, then officers, then the rest; the sort is stable, so members of equal post
        // keep the order in which Members gives them. Page 3 with 20 to a page skips 40. The
        // product is taken as long and capped, so a huge page number gives an empty page and not
        // an overflow; pages below 1 count as the first.
        answer.lMateInfo = [.. world.Guilds.Members(guild).OrderBy(member => guild.PostOf(member) switch { GuildPost.Leader => 0, GuildPost.Officer => 1, _ => 2 })
            .Skip((int)Math.Min((Math.Max(request.pageNum, 1) - 1) * (long)count, int.MaxValue)).Take(count).Select(member => world.Guilds.Describe(guild, member))];
    }

    static void ViewJoinList(GameWorld world, Player player, GCViewJoinListResult answer)
    {
        if (Office(world, player) is { } guild)
            answer.lMateInfo = world.Guilds.DescribeApplicants(guild).lMateInfo;
    }

    static void KickGuildMate(GameWorld world, Player player, CGKickGuildMateRequest request, GCKickGuildMateResult answer)
    {
        // The && binds tighter than the ||: the leader may remove any other member, an officer
        // only ordinary ones. Nobody removes himself this way.
        if (Office(world, player) is not { } guild || !IsMate(world, guild, request.targetAvatarID) || request.targetAvatarID == player.Id
            || guild.PostOf(player.Id) != GuildPost.Leader && guild.PostOf(request.targetAvatarID) != GuildPost.Ordinary)
            return;
        world.Guilds.Leave(world.Find(request.targetAvatarID), guild);
        world.Guilds.Write(request.targetAvatarID, "Mail_GuildAway_Subject", "Mail_GuildAway_Content");
        answer.bSuccess = true;
    }

    /// <summary>
    /// Takes two paths: a player without a guild may send the chores alone, which are kept on the
    /// player, and anything else needs an office and must pass every check.
    /// </summary>
    static void GuildUpdate(GameWorld world, Player player, CGGuildUpdateRequest request, GCGuildUpdateResult answer)
    {
        // Zip stops at the shorter list, so a key without a value, or a value without a key, is
        // dropped.
        var wishes = request.lParams.Zip(request.lValues, static (key, value) => new ParamUpdate { paramHash = key, paramValue = value }).ToList();

        // Founders choose the chores of their first week before there is a guild.
        if (player.Avatar.CurGuildID.Length == 0 && wishes is [{ } wish] && wish.paramHash == NextChores)
            (player.GuildDifficulty, answer.bSuccess) = (Number(wish.paramValue, 1), true);
        else if (wishes.Count <= Values.Count && Office(world, player) is { } guild && player.MayCall() && wishes.TrueForAll(one => Values.TryGetValue(one.paramHash, out var value) && value.IsAllowed?.Invoke(world, one.paramValue) != false))
        {
            // All wishes were checked before the first is applied, so one bad text or unknown key
            // leaves the guild untouched. The same check makes the lookup by key certain to
            // succeed. If a key comes twice, the later value stays.
            wishes.ForEach(one => Values[one.paramHash].Apply(guild.Info, one.paramValue));
            world.Guilds.TellMembers(guild);
            (answer.bSuccess, answer.lParams) = (true, wishes);
        }
    }

    static void GuildChangeJoinStyle(GameWorld world, Player player, CGGuildChangeJoinStyleRequest request, GCGuildChangeJoinStyleResult answer)
    {
        if (Office(world, player) is not { } guild || !Enum.IsDefined((EGuildJoinStyle)request.joinStyle))
            return;
        guild.Info.joinStyle = answer.joinStyle = request.joinStyle;
        answer.bSuccess = true;
    }

    static void GuildChangeMinLevel(GameWorld world, Player player, CGGuildChangeMinLevelRequest request, GCGuildChangeMinLevelResult answer)
    {
        // A level outside the range is refused here, whereas the same setting sent through
        // GuildUpdate is clamped by Number.
        if (Office(world, player) is not { } guild || request.level is < 0 or > HighestMinLevel)
            return;
        guild.Info.minLevel = answer.level = request.level;
        answer.bSuccess = true;
    }

    static void GuildDonate(GameWorld world, Player player, CGGuildDonateRequest request, GCGuildDonateResult answer)
    {
        (answer.avatarID, answer.money, answer.eResult) = (player.Id, request.money, GCGuildDonateResult.EResult.Failed);
        // The answer already says Failed, which stands for both a missing guild and a sum out of
        // range.
        if (world.Guilds.Of(player) is not { } guild || request.money is < GoldForOne or > MostDonated)
            return;
        // Pay comes after the other checks, so a refused sum never reaches it.
        answer.eResult = player.Pay(InitValueDefs.ID_GOLD, request.money) ? GCGuildDonateResult.EResult.Success : GCGuildDonateResult.EResult.NotEnoughCount;
        // Whole division: 2,500 gold adds 2 to the guild, though the player pays all 2,500.
        if (answer.eResult == GCGuildDonateResult.EResult.Success)
            guild.Info.guildGold += request.money / GoldForOne;
        // Set after a failed payment too, so the client sees the current amount either way.
        answer.guildCurGold = guild.Info.guildGold;
    }

    /// <summary>The guild of a player who has a say there.</summary>
    public static Guild? Office(GameWorld world, Player player) => world.Guilds.Of(player) is { } guild && guild.PostOf(player.Id) != GuildPost.Ordinary ? guild : null;

    /// <summary>
    /// Membership is read from the store's link, so it also holds for ids that are not online.
    /// </summary>
    public static bool IsMate(GameWorld world, Guild guild, string id) => world.Store.FindLink(id, Link.Member, guild.Id) > 0;

    /// <summary>
    /// Returns the first obstacle it meets. Refusals are dealt with first and return; the loop
    /// below them takes applicants in.
    /// </summary>
    static EResult Decide(GameWorld world, Player player, CGJoinListOperationRequest request)
    {
        if (Office(world, player) is not { } guild)
            return EResult.LowPriority;
        var isAll = request.eOperation is EOperation.AcceptAll or EOperation.RefuseAll;
        // Only a single decision names its target, so only there must an application to this very
        // guild exist. For all applicants the target id is ignored.
        if (!isAll && world.Store.FindLink(request.targetAvatarID, Link.Applicant, guild.Id) == 0)
            return EResult.NotInList;
        var applicants = isAll ? world.Guilds.Applicants(guild) : [request.targetAvatarID];
        if (request.eOperation is EOperation.Refuse or EOperation.RefuseAll)
        {
            foreach (var id in applicants)
            {
                world.Store.RemoveLink(id, Link.Applicant, guild.Id);
                // Pushed after the link is gone, so the list that an online applicant receives no
                // longer holds this guild.
                world.FindOnline(id)?.Push(new GCJoiningGuildListResult { lJoiningGuilds = world.Store.FindLinks(id, Link.Applicant) });
            }

            // Once after the loop, so the office hears of the finished list and not of each
            // removal.
            world.Guilds.TellOffice(guild);
            return EResult.Success;
        }

        foreach (var id in applicants)
        {
            // Counted anew for each applicant, since every Join may fill the last place. With one
            // place left and three applicants, the first joins and the second ends the call with
            // GuildFull; those already taken in stay.
            if (world.Guilds.Members(guild).Count >= Guilds.MostMembers)
                return EResult.GuildFull;
            var applicant = world.Find(id);
            // An applicant may have entered a guild since applying. This ends the whole call, and
            // applicants taken in before him remain members; ids that Neighbours contains are
            // exempt.
            if (applicant.Avatar.CurGuildID.Length > 0 && !Neighbours.Contains(world, id))
                return EResult.TargetAlreadyIn;
            world.Guilds.Join(applicant, guild);
            world.Guilds.Write(id, "Mail_GuildIn_Subject", "Mail_GuildIn_Content");
        }

        return EResult.Success;
    }

    /// <summary>Only the leader hands the guild over; officers may name and release each other.</summary>
    static bool Appoint(GameWorld world, Guild guild, Player player, string target, GuildPost post)
    {
        var isLeader = guild.PostOf(player.Id) == GuildPost.Leader;
        // The leader's own post cannot be changed directly, and a post that the target already has
        // is refused. The last two conditions depend on the post asked for: Leader needs a leader
        // as the caller, Officer needs a free place among the officers. Ordinary therefore has no
        // further condition.
        if (!Enum.IsDefined(post) || !IsMate(world, guild, target) || guild.PostOf(target) is GuildPost.Leader || guild.PostOf(target) == post || post == GuildPost.Leader && !isLeader
            || post == GuildPost.Officer && guild.State.officers.Count >= Guilds.MostOfficers)
            return false;
        world.Guilds.SetPost(guild, target, post);
        return true;
    }

    /// <summary>
    /// Never fails: text that is no whole number, or too large for an int, gives 0, and the rest is
    /// clamped. With highest 1, "7" gives 1, "-3" gives 0 and "abc" gives 0.
    /// </summary>
    static int Number(string text, int highest) => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? Math.Clamp(number, 0, highest) : 0;
}
