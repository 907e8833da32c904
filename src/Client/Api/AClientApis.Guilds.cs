/*
 * Guild calls of the client: each request method checks what it can locally and then passes a
 * packet to Send together with the callback for its answer. Most answers go straight to Tell, but
 * those that carry guild texts or change the player's guild first pass through a callback here,
 * which masks the texts, stores the outcome in myAvatar.myGuildInfo and only then tells the
 * listener. Refusals found locally go to Receiver without any request. Requests that act on the
 * player's own guild take its id from myAvatar.
 */
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Api;

public static partial class AClientApis
{
    // In bytes; a name of six Chinese letters has 18.
    const int MaxGuildName = 18, MaxWelcome = InitValueDefs.GuildWelcomeLength, MaxAnnounce = InitValueDefs.GuildAnnounceLength;

    /// <summary>
    /// Names that ParamNameDefs.GetDef yields for a parameter's hash. Refusal and Apply both switch
    /// on them, so a changed name affects the check before sending as well as the storing of the
    /// answer.
    /// </summary>
    const string Welcome = "gw", Announce = "ga", MinLevel = "gml", JoinStyle = "gjs", Sign = "gsid", NextDifficulty = "gtdn";

    /// <summary>
    /// An empty name ends the call silently; every other local refusal is reported as a result.
    /// </summary>
    public static void OnCreateGuild(
        string sGuildName, int minLevel, int guildSignID, EGuildJoinStyle joinStyle, string welcome, string announce)
    {
        if (string.IsNullOrEmpty(sGuildName))
            return;

        // The first match wins: lengths come before banned words, and within each group welcome,
        // announcement, name. A welcome that is too long together with a banned name gives
        // TooLongWelcome. The limits are inclusive, so a name of length 18 passes and one of 19 is
        // refused. Null means that nothing was found and the request may go out.
        GCCreateGuildResult.EResult? refusal =
            CommonUtil.GetStringLength(welcome) > MaxWelcome ? GCCreateGuildResult.EResult.TooLongWelcome
            : CommonUtil.GetStringLength(announce) > MaxAnnounce ? GCCreateGuildResult.EResult.TooLongAnnounce
            : CommonUtil.GetStringLength(sGuildName) > MaxGuildName ? GCCreateGuildResult.EResult.TooLongGuildName
            : HasBannedWord(welcome, 1) ? GCCreateGuildResult.EResult.InvalidWelcome
            : HasBannedWord(announce, 1) ? GCCreateGuildResult.EResult.InvalidAnnounce
            : HasBannedWord(sGuildName, 1) ? GCCreateGuildResult.EResult.InvlidGuildName
            : null;
        if (refusal is { } result)
        {
            Receiver?.resultCmdCreateGuild(result);
            return;
        }

        Send(
            new CGCreateGuildRequest
            {
                guildName = sGuildName,
                minLevel = minLevel,
                joinStyle = (int)joinStyle,
                welcomeContent = welcome,
                announce = announce,
                signID = guildSignID,
            },
            Tell);
    }

    public static void OnJoinGuild(string guildID)
    {
        if (!string.IsNullOrEmpty(guildID))
            Send(new CGJoinGuildRequest { guildID = guildID }, Tell);
    }

    public static void OnJoiningGuildList() => Send(new CGJoiningGuildListRequest { avatarID = myAvatar?.AvatarID ?? "" }, Tell);

    public static void OnViewJoinList()
    {
        // The pattern takes myAvatar once into a local, so both ids come from the same avatar even
        // if the field changes meanwhile. Outside a guild nothing is sent.
        if (myAvatar is { IsInGuild: true } avatar)
            Send(new CGViewJoinListRequest { guildID = avatar.CurGuildID, avatarID = avatar.AvatarID }, Tell);
    }

    public static void OnJoinListOperation(CGJoinListOperationRequest.EOperation eOperation, string targetAvatarID)
    {
        if (myAvatar is not { IsInGuild: true } avatar)
            return;
        Send(
            new CGJoinListOperationRequest
            {
                avatarID = avatar.AvatarID,
                guildID = avatar.CurGuildID,
                eOperation = eOperation,
                targetAvatarID = targetAvatarID,
            },
            Tell);
    }

    /// <summary>Asks for a guild; without an id there is none to report, and the player has left theirs.</summary>
    public static void OnGuildInfo(string guildId)
    {
        // The answer made here takes the same path as one from the server, so the avatar's guild
        // is replaced and the listener told without a request.
        if (string.IsNullOrEmpty(guildId))
            GuildInfoCb(new GCGuildInfoResult());
        else
            Send(new CGGuildInfoRequest { guildID = guildId, avatarID = myAvatar?.AvatarID ?? "" }, GuildInfoCb);
    }

    /// <summary>
    /// The bracket's numeric value serves as the offset of its first rank, and targetRank counts
    /// from 1. With a bracket value of 100, rank 1 asks from 100 and rank 5 from 104.
    /// </summary>
    public static void OnGetGuildRank(EGuildBracket eGuildBracket, int targetRank, int count) =>
        OnGetRank(ERankType.Guild, (int)eGuildBracket + targetRank - 1, count, -1);

    /// <summary>
    /// All or nothing: the first refused parameter is reported and none is sent, not even those
    /// that passed before it.
    /// </summary>
    public static void OnGuildUpdate(IReadOnlyCollection<ParamUpdate> lParams)
    {
        foreach (var parameter in lParams)
        {
            if (Refusal(parameter) is { } result)
            {
                Receiver?.resultCmdGuildUpdate(result);
                return;
            }
        }

        // The two lists belong together by position: the value at index i is for the hash at index
        // i.
        Send(
            new CGGuildUpdateRequest
            {
                lParams = [.. lParams.Select(parameter => parameter.paramHash)],
                lValues = [.. lParams.Select(parameter => parameter.paramValue)],
            },
            GuildUpdateCb);
    }

    public static void OnEnterGuildLevel(IEnumerable<int> heroids, bool bEnableHeroSkillQueue, IEnumerable<HeroSkillQueue> lHeroSkills) => Send(
        new CGEnterGuildLevelRequest
        {
            heroes = [.. heroids],
            bEnableHeroesSkillsQueue = bEnableHeroSkillQueue,
            heroesSkillsQueue = AAvatarCommon.HeroSkillQueueToString(lHeroSkills),
        },
        Tell);

    /// <summary>
    /// Null lets the parameter through. Only the two texts are examined, length before words, so a
    /// level or a sign goes to the server as given.
    /// </summary>
    static GCGuildUpdateResult.EResult? Refusal(ParamUpdate parameter) => ParamNameDefs.GetDef(parameter.paramHash) switch
    {
        Welcome when CommonUtil.GetStringLength(parameter.paramValue) > MaxWelcome => GCGuildUpdateResult.EResult.TooLongWelcome,
        Welcome when HasBannedWord(parameter.paramValue, 1) => GCGuildUpdateResult.EResult.InvalidWelcome,
        Announce when CommonUtil.GetStringLength(parameter.paramValue) > MaxAnnounce => GCGuildUpdateResult.EResult.TooLongAnnounce,
        Announce when HasBannedWord(parameter.paramValue, 1) => GCGuildUpdateResult.EResult.InvalidAnnounce,
        _ => null,
    };

    static void GuildListCb(GCGuildListResult answer)
    {
        // Masks the entries in place, so the listener gets only masked texts.
        answer.lGuildInfo.ForEach(Mask);
        Tell(answer);
    }

    static void GuildInfoCb(GCGuildInfoResult answer)
    {
        // Masking comes first because the same object is then stored on the avatar and handed to
        // the listener.
        if (answer.guildInfo is { } guild)
            Mask(guild);
        // An answer without a guild stores null here, which is how the avatar loses a guild it
        // had.
        if (myAvatar is { } avatar)
            avatar.myGuildInfo = answer.guildInfo;
        Tell(answer);
    }

    // The guild is replaced, never changed: screens may be reading it.
    static void GuildUpdateCb(GCGuildUpdateResult answer)
    {
        // Needs both the server's consent and a guild already known; otherwise the stored guild
        // stays. It is replaced before Receiver is called, so a screen that reads it in reaction
        // sees the new values.
        if (answer.bSuccess && myAvatar is { myGuildInfo: { } guild } avatar)
            avatar.myGuildInfo = guild.With(changed => answer.lParams.ForEach(parameter => Apply(parameter, changed)));
        Receiver?.resultCmdGuildUpdate(answer.bSuccess ? GCGuildUpdateResult.EResult.Success : GCGuildUpdateResult.EResult.Refused);
    }

    static void GuildChallengeCb(GCGuildChallengeResult answer)
    {
        // Gold and challenge time change within one With, so no reader sees the new gold beside
        // the old time.
        if (answer.eResult == GCGuildChallengeResult.EResult.Success && myAvatar is { myGuildInfo: { } guild } avatar)
            avatar.myGuildInfo = guild.With(changed =>
                (changed.guildGold, changed.GuildLastChallengeTime) = (answer.curGuildGold, answer.GuildLastChallengeTime));
        Tell(answer);
    }

    static void Apply(ParamUpdate parameter, GCGuildInfo guild)
    {
        var text = parameter.paramValue;
        // Parsed ahead of the switch, so intParse also meets the free text of a welcome or an
        // announcement; the number is used only by the numeric cases.
        var number = typeParser.intParse(text);
        // A parameter with any other name changes nothing.
        switch (ParamNameDefs.GetDef(parameter.paramHash))
        {
            case Announce: guild.announce = Masked(text); break;
            case Welcome: guild.welcomeContent = Masked(text); break;
            case MinLevel: guild.minLevel = number; break;
            case JoinStyle: guild.joinStyle = number; break;
            case Sign: guild.guildSignID = number; break;
            case NextDifficulty: guild.nextWeekDiffculty = number; break;
        }
    }

    /// <summary>
    /// Works on the object it is given, so it has to run before that object is shared with the
    /// avatar or a listener.
    /// </summary>
    static void Mask(GCGuildInfo guild)
    {
        guild.guildName = Masked(guild.guildName);
        guild.announce = Masked(guild.announce);
        guild.welcomeContent = Masked(guild.welcomeContent);
    }
}
