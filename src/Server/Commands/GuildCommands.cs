/*
 * Answers requests to list, search, found, join and quit guilds. Founding and joining each have a
 * check that names the first obstacle, and only then does world.Guilds change anything. An
 * application is a link in the store from the player to the guild's id, kept until somebody
 * decides on it or it makes room for another. Quitting notes the time, which IsCold reads when the
 * player next wants to join or found a guild.
 */
using Server.Storage;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EJoin = Shared.Net.Packets.GCJoinGuildResult.EResult;
using EResult = Shared.Net.Packets.GCCreateGuildResult.EResult;

namespace Server.Commands;

/// <summary>How guilds are found and founded, and how one comes in and leaves again.</summary>
static class GuildCommands
{
    const int FoundingPrice = InitValueDefs.CreateGuildCostMoney;
    const int MostListed = 50, MostApplications = InitValueDefs.cMaxJoinGuildRequestCount;
    const int MostGuildsADay = 3;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGGuildListRequest, GCGuildListResult>((player, _, answer) => GuildList(world, player, answer));
        on.On<CGGuildSearchRequest, GCGuildSearchResult>((_, request, answer) => GuildSearch(world, request, answer));
        // An unknown id is answered with no guildInfo at all.
        on.On<CGGuildInfoRequest, GCGuildInfoResult>((_, request, answer) => answer.guildInfo = world.Guilds.Find(request.guildID) is { } guild ? world.Guilds.Describe(guild) : null);
        on.On<CGCreateGuildRequest, GCCreateGuildResult>((player, request, answer) => CreateGuild(world, player, request, answer));
        on.On<CGJoinGuildRequest, GCJoinGuildResult>((player, request, answer) => JoinGuild(world, player, request, answer));
        // The links lead to guilds, so what FindLinks gives are the ids of the guilds applied to.
        on.On<CGJoiningGuildListRequest, GCJoiningGuildListResult>((player, _, answer) => answer.lJoiningGuilds = world.Store.FindLinks(player.Id, Link.Applicant));
        on.On<CGQuitGuildRequest, GCQuitGuildResult>((player, _, answer) => QuitGuild(world, player, answer));
    }

    /// <summary>Those that would not take the player come last.</summary>
    static void GuildList(GameWorld world, Player player, GCGuildListResult answer)
    {
        // Two passes with opposite conditions, so no guild comes twice. If 30 guilds would take
        // the player, the second pass may add 20 others.
        answer.lGuildInfo = world.Guilds.Describe(MostListed, (guild, _) => HasRoom(guild));
        answer.lGuildInfo.AddRange(world.Guilds.Describe(MostListed - answer.lGuildInfo.Count, (guild, _) => !HasRoom(guild)));

        bool HasRoom(GCGuildInfo guild) => guild.joinStyle != (int)EGuildJoinStyle.Closed && guild.mateCount < Guilds.MostMembers && guild.minLevel <= player.Avatar.Level;
    }

    /// <summary>
    /// A name goes before an id: the id counts only when the trimmed name is empty, and then it
    /// must match exactly, while part of a name is enough in any case of letters.
    /// </summary>
    static void GuildSearch(GameWorld world, CGGuildSearchRequest request, GCGuildSearchResult answer)
    {
        var name = request.guildName.Trim();
        answer.lResult = world.Guilds.Describe(MostListed, (guild, _) => name.Length > 0 ? guild.guildName.Contains(name, StringComparison.OrdinalIgnoreCase) : guild.guildID == request.guildID);
    }

    static void CreateGuild(GameWorld world, Player player, CGCreateGuildRequest request, GCCreateGuildResult answer)
    {
        answer.avatarID = player.Id;
        // Success means that the price has been paid already, so nothing between here and the
        // founding may turn the player away.
        answer.eResult = Check(world, player, request);
        if (answer.eResult != EResult.Success)
            return;
        // Texts and sign have passed Check, but level and join style have not, so they are forced
        // into their ranges here. The name is trimmed just as Check measured it.
        var guild = world.Guilds.Found(player, new()
        {
            guildName = request.guildName.Trim(), welcomeContent = request.welcomeContent, announce = request.announce, guildSignID = request.signID,
            minLevel = Math.Clamp(request.minLevel, 0, GuildOffice.HighestMinLevel), joinStyle = Math.Clamp(request.joinStyle, 0, (int)EGuildJoinStyle.Closed),
            nextWeekDiffculty = player.GuildDifficulty,
        });
        answer.guildID = guild.Id;
        Neighbours.Apply(world, world.Guilds, guild);
        world.Guilds.TellOffice(guild);
    }

    static void JoinGuild(GameWorld world, Player player, CGJoinGuildRequest request, GCJoinGuildResult answer)
    {
        answer.avatarID = player.Id;
        answer.eResult = Join(world, player, request.guildID);
        // Read after Join, so that an application made just now is in the list.
        answer.lJoiningGuilds = world.Store.FindLinks(player.Id, Link.Applicant);
    }

    /// <summary>
    /// The answer says success only at the end; a player without a guild, or a leader with other
    /// members, leaves it unset. A leader who is alone may go.
    /// </summary>
    static void QuitGuild(GameWorld world, Player player, GCQuitGuildResult answer)
    {
        // Whoever leads others hands them over first.
        if (world.Guilds.Of(player) is not { } guild || guild.PostOf(player.Id) == GuildPost.Leader && world.Guilds.Members(guild).Count > 1)
            return;
        world.Guilds.Leave(player, guild);
        // Keeps the player from joining or founding another guild until a new day begins.
        player.Avatar.LastQuitGuildTime = world.Rules.Now;
        answer.bSuccess = true;
    }

    /// <summary>Whoever was sent away may go elsewhere at once, but not from guild to guild all day: each pays those who fight for it.</summary>
    static bool IsCold(GameWorld world, Player player) => !world.Rules.Clock.IsNewDaySince(player.Avatar.LastQuitGuildTime)
        || player.Avatar.GetIntParamValue(ParamNameDefs.DailyGuildJoinCount) >= MostGuildsADay;

    /// <summary>
    /// The conditions run from top to bottom and the first that fails is the answer. Pay must stay
    /// last, since it is the one that takes something: a check after it could fail when the money
    /// is gone. The name is compared with other guilds by its look, only after its length and
    /// letters are found good.
    /// </summary>
    static EResult Check(GameWorld world, Player player, CGCreateGuildRequest request)
    {
        var name = request.guildName.Trim();
        return player.Avatar.CurGuildID.Length > 0 || !player.Avatar.IsOpen(FunctionOpenType.Guild) ? EResult.LowLevel
            : player.Avatar.vipData.CreatGuild != 1 ? EResult.LowVipLevel
            : IsCold(world, player) ? EResult.InCold
            : Names.Width(name) > GuildTexts.LongestName ? EResult.TooLongGuildName
            : Names.Width(name) < GuildTexts.ShortestName || !Names.IsReadable(name) || !GuildTexts.IsClean(world, name) ? EResult.InvlidGuildName
            : GuildTexts.IsTooLong(request.welcomeContent, GuildTexts.LongestWelcome) ? EResult.TooLongWelcome
            : GuildTexts.IsTooLong(request.announce, GuildTexts.LongestNotice) ? EResult.TooLongAnnounce
            : !GuildTexts.IsClean(world, request.welcomeContent) ? EResult.InvalidWelcome
            : !GuildTexts.IsClean(world, request.announce) ? EResult.InvalidAnnounce
            : world.Store.FindGuildByLook(name) is not null ? EResult.SameGuildName
            : !world.Rules.Tables.GuildBadge.Contains(request.signID) ? EResult.InvlidGuildName
            : !player.Pay(InitValueDefs.ID_MONEY, FoundingPrice) ? EResult.NotEnoughGold
            : EResult.Success;
    }

    /// <summary>
    /// Success has two meanings: the player is a member now, or their application lies with the
    /// officers. What the player lacks is looked at before the guild's room.
    /// </summary>
    static EJoin Join(GameWorld world, Player player, string id)
    {
        var (store, guilds) = (world.Store, world.Guilds);
        if (player.Avatar.CurGuildID.Length > 0)
            return EJoin.AlreadyIn;
        if (IsCold(world, player))
            return EJoin.InCold;
        // An unknown guild gets the same answer as a closed one.
        if (guilds.Find(id) is not { } guild || guild.Info.joinStyle == (int)EGuildJoinStyle.Closed)
            return EJoin.JoinClosed;
        if (player.Avatar.Level < guild.Info.minLevel || !player.Avatar.IsOpen(FunctionOpenType.Guild))
            return EJoin.LowLevel;
        // Stands before the direct way in, so that an open guild cannot grow beyond its places
        // either.
        if (guilds.Members(guild).Count >= Guilds.MostMembers)
            return EJoin.GuildTooManyRequest;

        // Neighbours look at an application at once, and like company.
        if (guild.Info.joinStyle == (int)EGuildJoinStyle.Directly || guilds.IsOfNeighbours(guild))
        {
            guilds.Join(player, guild);
            return EJoin.Success;
        }

        // Applying again changes nothing: the link keeps its first time and its place in the
        // order, and the officers are not told twice.
        if (store.FindLink(player.Id, Link.Applicant, id) > 0)
            return EJoin.Success;
        // Asked drops the first application if the list is full and that one is over a day old, so
        // its count may be one lower than before the call.
        if (FriendCommands.Asked(world, player, Link.Applicant, MostApplications).Count >= MostApplications)
            return EJoin.JoinTooMany;
        // Saved before the officers are told, so that the application is there when they look.
        store.SaveLink(player.Id, Link.Applicant, id, world.Rules.Now);
        guilds.TellOffice(guild);
        return EJoin.Success;
    }
}
