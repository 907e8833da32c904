/*
 * Handles the packets that create and choose avatars and change how they appear. Handlers added
 * with Add work on a bare session, as naming, creating and selecting come before an avatar is in
 * play; those added with On work on a Player. A new avatar passes from Create through Welcome to
 * New: New builds the player and adds it to the world, Welcome hands out the gifts and then saves.
 * Select enters the world with a stored avatar, answers, and only then pushes its state. CheckName
 * is the common gate for random, checked, created and changed names.
 */
using System.Globalization;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using ECreateResult = Shared.Net.Packets.GCCreateAvatarResult.EResult;

namespace Server.Commands;

/// <summary>Making, choosing and describing avatars.</summary>
static class AvatarCommands
{
    /// <summary>
    /// Create refuses at this count or above, so an account with two avatars may make a third and
    /// one with three may not.
    /// </summary>
    const int MostAvatars = 3;
    const int MostStars = 5;

    /// <summary>
    /// Longer text is ignored rather than cut, and the language set before stays.
    /// </summary>
    const int LongestLanguage = 64;

    /// <summary>Stands before the number of news in the week's list of activities.</summary>
    internal const int WeeklyNews = 1000;

    public const string WelcomeGift = "1001,5000|1002,50";

    /// <summary>
    /// New looks these up in HeroBase, keeps their order and drops ids without a row. The first
    /// that remains gives the avatar its portrait, so at least one must be in the table.
    /// </summary>
    static readonly int[] FirstHeroes = [10106, 10119, 10026];

    // Potions, a few calls of the great lamp, and something to wear.
    static readonly (int Id, int Amount)[] FirstItems = [(100001, 10), (100002, 3), (110121, 3), (100011, 5), (200101, 1), (200102, 1), (200105, 1)];

    /// <summary>
    /// Handlers given to Add answer the session themselves. Those given to On with a result type
    /// only fill in the answer they are handed.
    /// </summary>
    public static void Register(CommandTable on, GameWorld world)
    {
        on.Add<CGGetRandomUsernameRequest>((session, _) => session.Answer(new GCGetRandomUsernameResult { randomName = RandomName(world) }));
        on.Add<CGNameCheckRequest>((session, request) => session.Answer(new GCNameCheckResult
        {
            iResult = (int)CheckName(world, request.nickname),
            nickname = request.nickname,
            contentID = request.contentID,
        }));
        on.Add<CGCreateAvatarRequest>((session, request) => Create(world, session, request));
        on.Add<CGSelectAvatarRequest>((session, request) => Select(world, session, request));

        // A hash sent twice is answered once, and one without a parameter gets an empty value
        // instead of being left out, so the client finds an entry for each hash it asked about.
        on.On<CGQueryParamRequest, GCQueryParamResult>((player, request, answer) => answer.lParams =
            [.. request.lParamHashes.Distinct().Select(key => new ParamUpdate { paramHash = key, paramValue = player.Avatar.mParamSet.GetParam(key)?.getStringValue() ?? "" })]);
        on.On<CGChangeLanguageRequest>(ChangeLanguage);
        on.On<CGChangeNameRequest, GCChangeNameResult>((player, request, answer) => Rename(world, player, request, answer));
        on.On<CGChangeHeadImageRequest>((player, request) => ChangeHeadImage(world, player, request));
        on.On<CGChangeHeadImageBorderRequest, GCChangeHeadImageBorderResult>((player, request, _) => ChangeHeadImageBorder(player, request));
        on.On<CGNewCommerStatusRequest, GCNewCommerStatusResult>((player, request, _) =>
            player.Avatar.SetParamValue(ParamNameDefs.NewCommerStatus, request.istatus, false));
        on.On<CGStarApplicationRequest>(StarApplication);
        on.On<CGSetTriggerRequest>(SetTrigger);
        on.On<CGDisableTriggerRequest>((player, request) => player.Reminders.Remove(request.eTrigger));
        on.On<CGGetTriggerRequest, GCGetTriggerResult>((player, _, answer) => GetTrigger(player, answer));
    }

    static void ChangeLanguage(Player player, CGChangeLanguageRequest request)
    {
        if (request.sLanguage.Length <= LongestLanguage)
            player.Avatar.Language = request.sLanguage;
    }

    static void ChangeHeadImage(GameWorld world, Player player, CGChangeHeadImageRequest request)
    {
        // The portrait must be that of a hero, a skin or a VIP level in the tables, and the item
        // rules must also allow it at the player's own VIP level. Anything else is dropped and the
        // old portrait stays.
        var (tables, face) = (player.Tables, request.sHeadImage);
        var isKnown = tables.HeroBase.Any(hero => hero.HeadResource == face) || tables.HeroSkin.Any(skin => skin.HeadResource == face) || tables.VIPData.Any(vip => vip.IconPack.Contains(face));
        if (isKnown && world.Rules.Items.OnCheckHeadImage(player.Avatar.VipLevel, face))
            player.Avatar.SetParamValue(ParamNameDefs.HeadImage, face, false);
    }

    static void ChangeHeadImageBorder(Player player, CGChangeHeadImageBorderRequest request)
    {
        // Only a frame the avatar has now is taken; for another, the present one stays and the
        // answer is not marked in any way.
        if (player.Avatar.OnGetHeadFrames().Contains(request.headImageBorder))
            player.Avatar.HeadImageBorder = request.headImageBorder;
    }

    static void StarApplication(Player player, CGStarApplicationRequest request)
    {
        // Whoever closes the question without an answer leaves the last one as it was.
        if (request.star is > 0 and <= MostStars)
            player.Avatar.StarApplication = request.star;
    }

    /// <summary>Clients ask for it with each login, and the player hears of it once a week.</summary>
    static void SetTrigger(Player player, CGSetTriggerRequest request)
    {
        // The table is asked first, so a number without a message never reaches the weekly list.
        // Trigger 7, for example, is marked there as 1007, which keeps it apart from lower numbers
        // in the same list.
        if (player.Tables.Messages.Contains(request.eTrigger) && player.Once(ParamNameDefs.Activities, WeeklyNews + request.eTrigger))
            player.Remind(request.eTrigger);
    }

    /// <summary>What soon ends has the highest numbers, and comes first.</summary>
    static void GetTrigger(Player player, GCGetTriggerResult answer)
    {
        // Each request takes one reminder off the list, so that the next request gets the one
        // before it; 0 says that none is left.
        answer.eTrigger = player.Reminders.All.LastOrDefault()?.eTrigger ?? 0;
        player.Reminders.Remove(answer.eTrigger);
    }

    public static AvatarInfo Describe(Player player) => new()
    {
        avatarID = player.Id,
        nickName = player.Avatar.AvatarName,
        contentID = player.Avatar.ContentID,
        level = player.Avatar.Level,
        headImage = player.Avatar.HeadImage,
        headImageBorder = player.Avatar.HeadImageBorder,
    };

    public static string RandomName(GameWorld world)
    {
        // Crowded worlds add a number once plain names run out.
        for (var attempt = 0; ; attempt++)
        {
            // First and last names are drawn separately, so they usually come from different rows
            // of the table.
            var first = Pick(world, static row => Neighbours.SpeakChinese ? row.chineseFirstname : row.EnglishFirstname);
            var last = Pick(world, static row => Neighbours.SpeakChinese ? row.chineseLastName : row.EnglishLastName);
            // Chinese puts the family name in front. Attempts 0 to 20 try this plain form, 21 in
            // all; from then on the last name gives way to a number from 100 to 9999, as in a
            // first name followed by 482.
            var name = Neighbours.SpeakChinese ? last + first : first + last;
            if (attempt > 20)
                name = $"{first}{world.Random.Next(100, 10_000)}";
            // The loop has no other way out, so the tables must allow some name that passes. The
            // name is free at this moment but not reserved, which is why Create checks it again.
            if (CheckName(world, name) == ECreateResult.CreateSucc)
                return name;
        }
    }

    static string Pick(GameWorld world, Func<ZOR_Data_RandomName, string> part)
    {
        // Cells may be empty, since a row need not fill both languages; these are left out before
        // drawing so that no name part comes out blank. A table with nothing to offer gives the
        // fixed word.
        var names = world.Rules.Tables.RandomName.Select(part).Where(name => name.Length > 0).ToList();
        return names.Count > 0 ? names[world.Random.Next(names.Count)] : "Sailor";
    }

    /// <summary>Whether an avatar may take the name, in the words of the answer to making one.</summary>
    /// <param name="owner">An avatar that has a name already, and may write it in another way.</param>
    static ECreateResult CheckName(GameWorld world, string name, string? owner = null) =>
        !Names.IsAllowed(name) || !GuildTexts.IsClean(world, name, gap: 0) ? ECreateResult.InvalidNickName
        : world.Store.FindAvatarByLook(name) is { } other && other != owner ? ECreateResult.SameNickName
        : ECreateResult.CreateSucc;

    /// <summary>
    /// An answer goes out in each case, and its avatarID is filled in only on success.
    /// </summary>
    static void Create(GameWorld world, Session session, CGCreateAvatarRequest request)
    {
        var answer = new GCCreateAvatarResult { nickName = request.nickName };
        var account = world.AccountOf(session);
        // The first test that fails decides the answer. Admission comes last, so a request refused
        // for its account, its number of avatars or its name never asks for a place among the
        // newcomers.
        answer.result = account is null ? ECreateResult.SystemError
            : world.Store.FindAvatars(account).Count >= MostAvatars ? ECreateResult.MaxAvatarNum
            : CheckName(world, request.nickName) is not ECreateResult.CreateSucc and var fault ? fault
            : world.Newcomers.Admit(session) ? ECreateResult.CreateSucc
            : ECreateResult.ServerPreCreateFull;
        if (answer.result == ECreateResult.CreateSucc)
        {
            // The id is a new GUID written as 32 hexadecimal digits without hyphens. The account
            // cannot be null here, because a missing one has already led to SystemError.
            var player = Welcome(world, account!, Guid.NewGuid().ToString("N", CultureInfo.InvariantCulture), request.nickName, request.contentID);
            world.Store.KeepAccount(session.Account!);
            answer.avatarID = player.Id;
        }

        session.Answer(answer);
    }

    /// <summary>A newcomer with the letter, the things and the friends that wait for everybody.</summary>
    public static Player Welcome(GameWorld world, string account, string id, string name, int contentID)
    {
        // New puts the player into the world but writes nothing to the store; that is left to the
        // Save below. Letter, items and reminder are given before it so that they are stored with
        // the avatar.
        var player = New(world, id, name, contentID);
        MailCommands.Send(player, "Mail_Welcome_Subject", "Mail_Welcome_Content", WelcomeGift);
        foreach (var (item, amount) in FirstItems)
            player.Grant(item, amount);
        player.Remind((int)ETriggers.FirstLogin);
        world.Store.Save(() =>
        {
            // The avatar is entered under its account first. The player is saved after Greet, so
            // whatever Greet changes on it is stored too.
            world.Store.AddAvatar(player.Id, account, name);
            Neighbours.Greet(world, player);
            player.Save(world.Store);
        });
        return player;
    }

    /// <summary>
    /// Builds a player at level 1 with full points, starting money and a first team. It neither
    /// checks the name nor saves, so callers must do both where needed.
    /// </summary>
    public static Player New(GameWorld world, string id, string name, int contentID)
    {
        var player = new Player(world.Rules, id);
        var avatar = player.Avatar;
        avatar.SetParamValue(ParamNameDefs.AvatarNickName, name, false);
        avatar.ContentID = contentID;
        avatar.Level = 1;
        // Without an experience row for the avatar the limit is 0.
        avatar.SetParamValue(ParamNameDefs.MaxExp, avatar.expData?.AvatarMaxExp ?? 0, false);
        avatar.SetParamValue(ParamNameDefs.Energy, avatar.MaxEnergy, false);
        avatar.SkillPoint = avatar.MaxSkillPoint;
        avatar.ChatPoint = avatar.MaxChatPoint;
        avatar.ExplorePoint = avatar.MaxExplorePoint;
        avatar.SetParamValue(ParamNameDefs.CreateTime, world.Rules.Now, false);
        // Holds the seconds from the start of game time to last midnight: ten days after that
        // start the value is 864,000 at any hour of the day. The var pattern only names the date
        // and always matches.
        avatar.SetParamValue(ParamNameDefs.CreateDay, world.Rules.Clock.Now.Date is var today ? (long)(today - Shared.Util.GameClock.time_begin).TotalSeconds : 0, false);
        avatar.AddParamValue(ParamNameDefs.Gold, 20_000, true);
        avatar.AddParamValue(ParamNameDefs.Money, 300, true);
        var heroes = FirstHeroes.Select(world.Rules.Tables.HeroBase.GetElement).OfType<ZOR_Data_HeroBase>().ToList();
        heroes.ForEach(hero => player.AddHero(hero));
        // Only the first team dealt is used, and its heroes fill the slots from 0 upwards.
        foreach (var (slot, hero) in HeroCommands.Deal(heroes)[0].Index())
            avatar.OnSetHeroContentIDFromSlot(slot, hero, InitValueDefs.PveHeroQueueType);

        avatar.HeadImage = heroes[0].HeadResource;
        world.Add(player);
        return player;
    }

    static void Select(GameWorld world, Session session, CGSelectAvatarRequest request)
    {
        // The avatar id comes from the client, so the store must confirm that it belongs to this
        // session's account before anything is entered into the world.
        if (world.AccountOf(session) is not { } account || !world.Store.IsOn(account, request.avatarID))
        {
            session.Answer(new GCSelectAvatarResult { result = GCSelectAvatarResult.EResult.SystemError, lockReason = "This avatar is not on your account." });
            return;
        }

        var player = world.Enter(session, request.avatarID);
        session.Answer(new GCSelectAvatarResult { avatarID = player.Id, avatarContentID = player.Avatar.ContentID, avatarName = player.Avatar.AvatarName });

        // Only now has the client an avatar that takes its state.
        foreach (var packet in player.DescribeAll())
            session.Push(packet);
        // Whispers follow the avatar's own state, so the client knows who it is before it shows
        // what was said to it.
        ChatCommands.RecallWhispers(world, session, player);
        world.Hall.Find(player.Id)?.Return(player.Id);
    }

    static void Rename(GameWorld world, Player player, CGChangeNameRequest request, GCChangeNameResult answer)
    {
        var avatar = player.Avatar;
        // Read once before anything changes, so that the price tested below is also the price
        // paid.
        var cost = avatar.ChangeNameCost;
        answer.NickName = request.NickName;
        // The waiting time counts only after a first change, so a player with a count of 0 may
        // rename at once. Passing the player's own id lets a name be respelled without clashing
        // with itself. Money is tested last, so a bad name is reported even to someone who could
        // not pay.
        answer.eResult = avatar.NextCanChangeNameSeconds > 0 && avatar.ChangeNameCount > 0 ? GCChangeNameResult.EResult.InCold
            : CheckName(world, request.NickName, player.Id) is not ECreateResult.CreateSucc and var refusal
                ? refusal == ECreateResult.SameNickName ? GCChangeNameResult.EResult.SameName : GCChangeNameResult.EResult.InvalidNickName
            : avatar.Money < cost ? GCChangeNameResult.EResult.NotEnoughMoney
            : GCChangeNameResult.EResult.Success;
        // Nothing has been charged or changed up to here, so a refusal leaves the avatar as it
        // was.
        if (answer.eResult != GCChangeNameResult.EResult.Success)
            return;
        avatar.AddParamValue(ParamNameDefs.Money, -cost, true);
        avatar.SetParamValue(ParamNameDefs.AvatarNickName, request.NickName, false);
        // Count and time together start the wait that the next request is tested against.
        avatar.ChangeNameCount++;
        avatar.LastChangeNameTime = world.Rules.Now;
    }
}
