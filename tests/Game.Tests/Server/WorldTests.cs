/*
 * Plays whole stories against a world that keeps its data in a file: signing in, names, mail,
 * friends, shops, gift codes and chat. Each test opens one or more sessions, signs them in and
 * selects an avatar before anything else, since the other requests work on the player this brings
 * into the world. Where something has to outlast the server, the test closes the store, opens a
 * second world on the same file and signs in again. The clock runs on real time unless a test sets
 * it.
 */
using Server.Commands;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Server;

public sealed class WorldTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new object for each test, so each one gets a file of its own and tests can
    /// run side by side.
    /// </summary>
    readonly string file = Path.Combine(Path.GetTempPath(), $"halyard-{Guid.NewGuid():N}.db");
    GameWorld world;

    public WorldTests() => world = Open();

    public void Dispose()
    {
        // The store has to let go of the file first, because Windows does not delete one that is
        // open.
        world.Store.Dispose();
        // SQLite may keep a log and an index beside the database. Delete does not mind if they are
        // missing.
        foreach (var part in new[] { "", "-wal", "-shm" })
            File.Delete(file + part);
    }

    /// <summary>
    /// Called again after the store was closed, this gives a world that knows only what was written
    /// to the file.
    /// </summary>
    GameWorld Open() => TestWorld.Open(file);

    [Fact]
    public void A_guest_signs_in_plays_a_stage_and_finds_it_all_again_after_the_server_died()
    {
        var first = new TestSession(world);
        first.SignIn("4711", "device");
        Assert.Empty(first.Last<GCAvatarListNotify>().avatars);
        var avatar = first.MakeAvatar();

        // The client stops reading parameters at the level and waits for "Ncs".
        var parameters = first.Last<GCParamUpdateList>().lParamList.Select(p => ParamNameDefs.GetDef(p.paramHash)).ToList();
        // IndexOf gives -1 for a missing name, so the lower bound also demands that "Ncs" is there
        // at all, and the upper one that it does not come after the level.
        Assert.InRange(parameters.IndexOf("Ncs"), 0, parameters.IndexOf(ParamNameDefs.Level));
        var heroes = first.Last<GCHeroListInform>().lHeroes;
        Assert.NotEmpty(heroes);

        var stage = world.Rules.Tables.PVEStage.First(s => s.ParentStageID == int.MaxValue);
        // The queue names one hero twice and one who does not exist. Both have to be dropped and
        // the answer filled up with zeros to six places.
        first.Ask(new CGSetHeroQueueRequest { heroes = [heroes[0].contentID, heroes[0].contentID, 999], queueType = 0 });
        Assert.Equal([heroes[0].contentID, 0, 0, 0, 0, 0], first.Last<GCSetHeroQueueResult>().heroes);
        first.Ask(new CGEnterLevelRequest { levelID = stage.ID });
        Assert.Equal(GCEnterLevelResult.EResult.Success, first.Last<GCEnterLevelResult>().eResult);
        var gold = first.Player!.Avatar.Gold;
        // Only the first report belongs to a battle that is on. The other two must not pay again.
        for (var reports = 0; reports < 3; reports++)
            first.Ask(new CGLevelEndRequest { levelID = stage.ID, star = 2 });
        Assert.Equal(gold + stage.SucMoney, first.Player.Avatar.Gold);
        // A second battle is begun and left open. Its energy is taken before the value is noted,
        // so the comparison after the restart covers that cost too.
        first.Ask(new CGEnterLevelRequest { levelID = stage.ID });
        var energy = first.Player.Avatar.Energy;

        // The session is not told to leave, so nothing gets a last chance to be saved: what is
        // found later was written while playing.
        world.Store.Dispose();
        world = Open();
        var second = new TestSession(world);
        second.SignIn("4711", "device");
        Assert.Equal(avatar, Assert.Single(second.Last<GCAvatarListNotify>().avatars).avatarID);
        second.Ask(new CGSelectAvatarRequest { avatarID = avatar });
        Assert.Equal(2, Assert.Single(second.Last<GCLevelInfoUpdate>().lLevelInfo).levelStar);
        Assert.Equal((gold + stage.SucMoney, energy), (second.Player!.Avatar.Gold, second.Player.Avatar.Energy));
        Assert.Equal(heroes[0].contentID, second.Player.Avatar.OnGetHeroQueue(0)[0]);

        // The battle that was on when the server died is still paid.
        second.Ask(new CGLevelEndRequest { levelID = stage.ID, star = 1 });
        // Twice in all: once before the restart and once for the battle that was carried over it.
        Assert.Equal(gold + stage.SucMoney * 2, second.Player.Avatar.Gold);
    }

    [Fact]
    public void A_name_is_refused_for_the_reason_that_holds()
    {
        var session = new TestSession(world);
        session.SignIn("4711", "device");
        session.MakeAvatar();
        // The accepted name stands last because it really creates an avatar. The one before it is
        // the player's own name in capitals, which has to count as the same.
        foreach (var (name, result) in new[]
                 {
                     ("", GCCreateAvatarResult.EResult.InvalidNickName),
                     (" Ada", GCCreateAvatarResult.EResult.InvalidNickName),
                     ("Ada\uFFFE", GCCreateAvatarResult.EResult.InvalidNickName),
                     ("Ada of the Seven Seas", GCCreateAvatarResult.EResult.InvalidNickName),
                     ("云上的灯塔守望", GCCreateAvatarResult.EResult.InvalidNickName),
                     ("Oh Moron", GCCreateAvatarResult.EResult.InvalidNickName),
                     (session.Player!.Avatar.AvatarName.ToUpperInvariant(), GCCreateAvatarResult.EResult.SameNickName),
                     ("Ada", GCCreateAvatarResult.EResult.CreateSucc),
                 })
        {
            // The check has to come before the creation. Afterwards the accepted name would be
            // taken and the two answers would differ.
            session.Ask(new CGNameCheckRequest { nickname = name });
            session.Ask(new CGCreateAvatarRequest { nickName = name, contentID = 1 });
            Assert.Equal(((int)result, result), (session.Last<GCNameCheckResult>().iResult, session.Last<GCCreateAvatarResult>().result));
        }
    }

    [Fact]
    public void A_skill_queue_holds_the_skills_of_its_heroes_and_one_that_the_captain_has()
    {
        // A new captain has the first of these skills and not yet the second.
        const int first = 300301, locked = 300302;
        var session = new TestSession(world);
        session.SignIn("4711", "device");
        session.MakeAvatar();
        var hero = session.Player!.Heroes.Keys.First();
        // The expected queue lacks hero 999, who is not in the team. In the second round it also
        // lacks the captain's entry, the one that begins with -1, because that skill is locked.
        foreach (var (skill, queue) in new[] { (first, $"{hero}:1:-1:1,-1:{first}:-1:2"), (locked, $"{hero}:1:-1:1") })
        {
            session.Ask(new CGSetHeroQueueRequest { heroes = [hero], superSkillID = skill, heroesSkillsQueue = $"{hero}:1:-1:1,-1:{skill}:-1:2,999:1:-1:1" });
            // After the second round the captain's skill is still the one from the first: a locked
            // one does not replace it.
            Assert.Equal((first, queue), (session.Player.Avatar.GetSuperSkillID(0), AAvatarCommon.HeroSkillQueueToString(session.Player.Avatar.GetHeroesSkillsQueue(0))));
        }
    }

    [Fact]
    public void Nobody_else_gets_at_an_account_or_its_avatars()
    {
        var owner = new TestSession(world);
        owner.SignIn("4711", "device");
        var avatar = owner.MakeAvatar();

        var thief = new TestSession(world);
        // The name is right and the device is not, so the login is refused.
        thief.Ask(new CLLoginRequest { username = "4711", deviceID = "another" });
        Assert.Equal(LCLoginResult.EResult.AutoLoginTimeOut, thief.Last<LCLoginResult>().eResult);
        thief.SignIn("4712", "another");
        // Now the login is valid, but for another account. The avatar's ID alone must not open it.
        thief.Ask(new CGSelectAvatarRequest { avatarID = avatar });
        Assert.Equal(GCSelectAvatarResult.EResult.SystemError, thief.Last<GCSelectAvatarResult>().result);
        Assert.Null(thief.Player);

        // The owner's second device takes the game over; the first one is told.
        var again = new TestSession(world);
        // The device ID has to be the owner's, for a different one is refused as above. Only the
        // session is new.
        again.SignIn("4711", "device");
        again.Ask(new CGSelectAvatarRequest { avatarID = avatar });
        Assert.Equal(GCServerPushedInform.EType.BeKick, owner.Last<GCServerPushedInform>().eType);
        Assert.True(owner.IsClosed);
    }

    [Fact]
    public void A_newcomer_finds_mail_friends_and_a_board_and_takes_each_gift_once()
    {
        // The friends, requests and places on the board that are looked at below belong to other
        // players, who have to be there first.
        Neighbours.Settle(world);
        var session = new TestSession(world);
        session.SignIn("4711", "device");
        var avatar = session.MakeAvatar();

        session.Ask(new CGSelectMailListRequest());
        var mail = Assert.Single(session.Last<GCSelectMailListResult>().mails);
        var gold = session.Player!.Avatar.Gold;
        session.Ask(new CGExtractMailAttachmentRequest { mailID = mail.mailID });
        // Gold after the gift is the mark for the next two requests: neither asking for the same
        // letter nor taking all at once may raise it.
        var withGift = session.Player.Avatar.Gold;
        Assert.True(withGift > gold);
        Assert.NotEqual("", mail.sAttachment); // The list may not have left yet, and tells what there was.
        session.Ask(new CGExtractMailAttachmentRequest { mailID = mail.mailID });
        session.Ask(new CGCommonRequest { sarg = "extractmails" });
        Assert.Equal(withGift, session.Player.Avatar.Gold);
        Assert.DoesNotContain(session.Player.Mails.All, static letter => letter.sAttachment.Length > 0);

        // The month cards send a letter each, and all are taken at once.
        world.Change(session, player =>
        {
            foreach (var card in new[] { 31, 32 })
                Purchases.Paid(player, world.Rules.Tables.Payment.GetElement(card)!);
        });
        session.Ask(new CGCommonRequest { sarg = "extractmails" });
        // One of each item shows that both letters were opened by the single request.
        Assert.Equal((1, 1), (Count(110120), Count(110123)));

        // An update has dropped something that was on its way.
        world.Change(session, static player => MailCommands.Send(player, "Mail_Welcome_Subject", "Mail_Welcome_Content", "999999,1|110120,1|9999,1"));
        session.Ask(new CGCommonRequest { sarg = "extractmails" });
        // Attachments are pairs of item and number, divided by bars. The first and last pair name
        // items that no longer exist, and the one between them still has to arrive: 1 + 1 = 2.
        Assert.Equal(2, Count(110120));
        session.Ask(new CGSelectMailListRequest());
        Assert.Empty(session.Last<GCSelectMailListResult>().mails);
        int Count(int item) => session.Player.Avatar.BagComponent.GetItemCountsByContentID(item);

        session.Ask(new CGFriendListRequest());
        var friends = session.Last<GCFriendListResult>().lInfo;
        session.Ask(new CGFriendOperationRequest { eOp = CGFriendOperationRequest.EOp.RequestList });
        var asking = session.Last<GCFriendOperationResult>().lRequestList;
        Assert.NotEmpty(asking[0].lHeroInfos);
        // Accepting works here because this player has asked. The update that follows carries the
        // new friend.
        session.Ask(new CGFriendOperationRequest { eOp = CGFriendOperationRequest.EOp.Accept, avatarID = asking[0].avatarID });
        Assert.Equal(asking[0].avatarID, session.Last<GCFriendUpdate>().info!.avatarID);

        // Nobody becomes a friend without having asked.
        session.Ask(new CGFriendListRequest { bIncludePendingFriends = true });
        // Taken from the players suggested to the newcomer, leaving out those who sent a request.
        var stranger = session.Last<GCFriendListResult>().lPendingFriends.First(other => asking.TrueForAll(a => a.avatarID != other.avatarID));
        session.Ask(new CGFriendOperationRequest { eOp = CGFriendOperationRequest.EOp.Accept, avatarID = stranger.avatarID });
        Assert.NotEqual(GCFriendOperationResult.EResult.Success, session.Last<GCFriendOperationResult>().eResult);

        session.Ask(new CGFriendGiftRequest());
        // The newly accepted friend gets a gift too, which makes one more than the list held
        // before.
        Assert.Equal(friends.Count + 1, session.Last<GCFriendGiftResult>().count);
        session.Ask(new CGFriendGiftReceiveRequest());
        // The value is kept for the end of the test, where it has to be the same after the
        // restart.
        var friendship = session.Player.Avatar.FriendGift;
        Assert.True(friendship > 0);
        session.Ask(new CGFriendGiftReceiveRequest());
        Assert.Equal(GCFriendGiftReceiveResult.EResult.NoGift, session.Last<GCFriendGiftReceiveResult>().eResult);

        session.Ask(new CGGetRankRequest { rankType = (int)ERankType.TotalRank, targetRank = 1, count = 2 });
        var strongest = Assert.Single(session.Last<GCGetRankResult>().lRanks);
        Assert.Equal((1, world.Ladder.PlaceOf(strongest.avatarID).Bracket), (strongest.rank, (EBracket)strongest.bracket));
        session.Ask(new CGMonthHeroRequest());
        Assert.NotNull(world.Rules.Tables.HeroBase.GetElement(session.Last<GCMonthHeroResult>().heroID));

        // The restart shows that gifts given and received and letters taken are stored. A welcome
        // letter that came again would make the mail list below not empty.
        world.Store.Dispose();
        world = Open();
        session = new TestSession(world);
        session.SignIn("4711", "device");
        session.Ask(new CGSelectAvatarRequest { avatarID = avatar });
        session.Ask(new CGSelectMailListRequest());
        Assert.Empty(session.Last<GCSelectMailListResult>().mails);
        session.Ask(new CGFriendListRequest());
        Assert.Equal(friends.Count + 1, session.Last<GCFriendListResult>().lInfo.Count(friend => friend.TodayIsGiven));
        Assert.Equal(friendship, session.Player!.Avatar.FriendGift);
    }

    [Fact]
    public void What_may_be_done_so_often_a_day_may_be_done_again_after_midnight()
    {
        var session = new TestSession(world);
        session.SignIn("4711", "device");
        session.MakeAvatar();
        // The clock counts seconds, and a day has 86400. On day 10 the next midnight is 11 * 86400
        // = 950400.
        var midnight = (world.Rules.Clock.DaysFromBegin() + 1) * 86400;
        world.Rules.Clock.SetTime(midnight - 60);
        // This heartbeat settles whatever the jump to a minute before midnight makes due, so that
        // the next ones show the effect of midnight alone.
        session.Ask(new CGHeartBeat());
        world.Change(session, player =>
        {
            player.Avatar.DailyExchangeGoldCount = 3;
            player.Stages.Put(new() { levelID = 1, levelStar = 3, completeCount = 2 });
        });

        // A heartbeat on the same day must leave the counts as they are.
        session.Ask(new CGHeartBeat());
        Assert.Equal(3, session.Player!.Avatar.DailyExchangeGoldCount);
        world.Rules.Clock.SetTime(midnight);
        session.Ask(new CGHeartBeat());
        Assert.Equal(0, session.Player.Avatar.DailyExchangeGoldCount);
        var stage = Assert.Single(session.Last<GCLevelInfoUpdate>().lLevelInfo);
        // Only the number of runs goes back to zero. The stars were earned for good.
        Assert.Equal((3, 0), (stage.levelStar, stage.completeCount));
    }

    [Fact]
    public void Shop_goods_and_presents_come_once_for_their_price_and_time()
    {
        // An hour after new goods have come.
        world.Rules.Clock.SetTime((int)(world.Rules.Now / InitValueDefs.ThreeHourSeconds * InitValueDefs.ThreeHourSeconds) + 4 * InitValueDefs.OneHourSeconds);
        // Rounding down to a step of three hours and adding four lands one hour into the next
        // step: 10.5 hours become 9 and then 13. That leaves two hours before the goods change
        // while the test runs. The avatar is made after the jump, so its goods belong to this
        // step.
        var session = new TestSession(world);
        session.SignIn("4711", "device");
        session.MakeAvatar();
        var avatar = session.Player!.Avatar;

        // Goods are there already; others before their time cost a ticket, which nobody has yet.
        var refresh = new CGRefreshRandomShopRequest { randomShopType = (int)ERandomShopType.NormalShop };
        var cell = avatar.randomShopComponent.OnGetShopCellsByShopType(ERandomShopType.NormalShop)[0];
        session.Ask(refresh);
        Assert.Equal(GCRefreshRandomShopResult.EResult.NotEnoughMoney, session.Last<GCRefreshRandomShopResult>().eResult);
        var goods = world.Rules.Tables.RandomShop.GetElement(cell.goodID)!;
        // The sums below are in gold, so the test holds only for goods that cost gold.
        Assert.Equal(InitValueDefs.ID_GOLD, goods.costType);
        var (gold, owned) = (avatar.Gold, avatar.BagComponent.GetItemCountsByContentID(goods.itemID));
        // The second attempt asks for the same cell, which is sold by then. Gold and goods must
        // both show a single purchase.
        for (var attempt = 0; attempt < 2; attempt++)
            session.Ask(new CGRandomShopBuyRequest { randomShopType = refresh.randomShopType, goodID = cell.goodID });
        Assert.Equal(GCRandomShopBuyResult.EResult.NoSuchGoods, session.Last<GCRandomShopBuyResult>().eResult);
        // The table gives the price of one piece and the cell the number of pieces.
        Assert.Equal(gold - goods.costPrice * cell.goodCount, avatar.Gold);
        Assert.Equal(owned + cell.goodCount, avatar.BagComponent.GetItemCountsByContentID(goods.itemID));

        // Diamonds buy energy until the day's limit.
        var (energy, diamonds) = (avatar.Energy, avatar.Money);
        // The loop runs once more than the limit allows: with a limit of 2 it asks three times,
        // and the last answer is the refusal.
        for (var attempt = 0; attempt <= avatar.vipData.buyEnergy; attempt++)
            session.Ask(new CGExchangeEnergyRequest());
        Assert.Equal(GCExchangeEnergyResult.EResult.LowVip, session.Last<GCExchangeEnergyResult>().eResult);
        // Each purchase of the day has its own row, so the first rows up to the limit add up to
        // what was gained and paid.
        var paid = world.Rules.Tables.ExchangeCost.Take(avatar.vipData.buyEnergy).ToList();
        Assert.Equal((energy + paid.Sum(row => row.Energy), diamonds - paid.Sum(row => row.MoneyCostExchangeEnery)), (avatar.Energy, avatar.Money));

        session.Ask(new CGMonthlyCheckRequest());
        Assert.True(session.Last<GCMonthlyCheckResult>().bSuccess);
        session.Ask(new CGMonthlyCheckRequest());
        // The second check fails, and the number of rewards stays at 1.
        Assert.Equal((false, 1), (session.Last<GCMonthlyCheckResult>().bSuccess, session.Last<GCMonthlyCheckResult>().rewardTimes));

        session.Ask(new CGOnlineGiftRequest { onlineGiftID = 1 });
        Assert.Equal(GCOnlineGiftResult.EResult.NotEnoughTime, session.Last<GCOnlineGiftResult>().eResult);
        // The clock moves by exactly the minutes the gift asks for, so the limit itself has to be
        // enough.
        world.Rules.Clock.SetTime((int)world.Rules.Now + world.Rules.Tables.OnlineGift.GetElement(1)!.onlineMinutes * 60);
        session.Ask(new CGOnlineGiftRequest { onlineGiftID = 1 });
        Assert.Equal(GCOnlineGiftResult.EResult.Success, session.Last<GCOnlineGiftResult>().eResult);
        session.Ask(new CGOnlineGiftRequest { onlineGiftID = 1 });
        Assert.Equal(GCOnlineGiftResult.EResult.NoMoreRewards, session.Last<GCOnlineGiftResult>().eResult);
    }

    [Fact]
    public void A_gift_code_brings_one_gift_of_its_kind_and_some_only_to_the_first()
    {
        var first = new TestSession(world);
        first.SignIn("4711", "device");
        first.MakeAvatar();
        // The second player has another account on the same device, so codes are seen to be
        // counted by player and not by device.
        var second = new TestSession(world);
        second.SignIn("4712", "device");
        second.MakeAvatar();

        var gold = first.Player!.Avatar.Gold;
        // The rows build on one another. "AHOY" is refused to the first player, who has had a gift
        // of that kind, and accepted from the second. "FIRSTLIGHT" is gone after one use by
        // anybody. Small and full-width letters have to be read as the plain capitals.
        foreach (var (session, code, result) in new[]
                 {
                     (first, "lantern", GCUseGiftCodeResult.EResult.Success),
                     (first, "AHOY", GCUseGiftCodeResult.EResult.SameTypeUsed),
                     (first, "FIRSTLIGHT", GCUseGiftCodeResult.EResult.Success),
                     (second, "FIRSTLIGHT", GCUseGiftCodeResult.EResult.CodeUsed),
                     (second, "AHOY", GCUseGiftCodeResult.EResult.Success),
                     (second, "ｒｅｇａｔｔａ", GCUseGiftCodeResult.EResult.Success),
                     (second, "NOTHING", GCUseGiftCodeResult.EResult.InvalidCode),
                     (second, "MAIDENVOYAGE", GCUseGiftCodeResult.EResult.CodeExpired),
                 })
        {
            session.Ask(new CGUseGiftCodeRequest { code = code });
            Assert.Equal(result, session.Last<GCUseGiftCodeResult>().eResult);
        }

        // Two of the first player's three codes were accepted, and together they bring this much.
        // The refused one adds nothing.
        Assert.Equal(gold + 10_000, first.Player.Avatar.Gold);
    }

    /// <summary>
    /// Ben misses the second message in two ways: his connection is gone, or it is still there but
    /// has no room.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Private_words_wait_for_whoever_is_away_or_hears_too_much_and_are_kept(bool isAway)
    {
        var (ada, ben) = (new TestSession(world), new TestSession(world));
        ada.SignIn("1", "a");
        ben.SignIn("2", "b");
        var (adaId, benId) = (ada.MakeAvatar(), ben.MakeAvatar());
        ada.Ask(new CGPrivateChatRequest { targetAvatarID = benId, content = "heard" });
        if (isAway)
            world.Disconnected(ben);
        ben.IsSlow = true;
        ada.Ask(new CGPrivateChatRequest { targetAvatarID = benId, content = "missed" });
        // The sender is told of a success in both cases and does not learn that the message had to
        // wait.
        Assert.Equal(EPktChatResult.EResult.Success, ada.Last<CGPrivateChatRequest>().eResult);

        // A fresh session has an empty record, so all that is found in it came with this sign-in.
        ben = new(world);
        ben.SignIn("2", "b");
        ben.Ask(new CGSelectAvatarRequest { avatarID = benId });
        Assert.Equal("heard", Assert.Single(ben.Last<GCPrivateChatHistoryResult>().lPrivateChats).content);
        // The message heard before comes as history, the missed one as a message of its own, and
        // neither comes twice.
        Assert.Equal("missed", Assert.Single(ben.Sent.OfType<CGPrivateChatRequest>()).content);

        // Whoever is blocked is neither heard nor read again, and cannot tell it from an absence.
        ben.Ask(new CGFriendOperationRequest { eOp = CGFriendOperationRequest.EOp.Add, avatarID = adaId });
        Assert.Contains(Recommended(), player => player.avatarID == benId);
        ben.Ask(new CGFriendOperationRequest { eOp = CGFriendOperationRequest.EOp.ToBlackList, avatarID = adaId });
        Assert.DoesNotContain(Recommended(), player => player.avatarID == benId);
        // Blocking also takes back the request that Ben had sent, so Ada has nothing left to
        // accept.
        Assert.Empty(ada.Last<GCFriendOperationResult>().lRequestList);
        ada.Ask(new CGFriendOperationRequest { eOp = CGFriendOperationRequest.EOp.Accept, avatarID = benId });
        Assert.Equal(GCFriendOperationResult.EResult.Refused, ada.Last<GCFriendOperationResult>().eResult);
        ada.Ask(new CGPrivateChatRequest { targetAvatarID = benId, content = "blocked" });
        Assert.Equal(EPktChatResult.EResult.Success, ada.Last<CGPrivateChatRequest>().eResult);
        // Still only the one missed message: the blocked one was answered with a success but never
        // reached him.
        Assert.Single(ben.Sent.OfType<CGPrivateChatRequest>());
        // Selecting the avatar again makes the server send the history anew. Ada's side keeps the
        // blocked message among the others.
        ada.Ask(new CGSelectAvatarRequest { avatarID = adaId });
        Assert.Equal(["heard", "missed", "blocked"], ada.Last<GCPrivateChatHistoryResult>().lPrivateChats.Select(message => message.content));
        ben.Ask(new CGSelectAvatarRequest { avatarID = benId });
        // The record still holds the history from before the block. One packet in all means that
        // this second selection brought none.
        Assert.Single(ben.Sent.OfType<GCPrivateChatHistoryResult>());

        List<GCFriendInfo> Recommended()
        {
            ada.Ask(new CGRefreshPendingFriendsRequest());
            return ada.Last<GCRefreshPendingFriendsResult>().lInfo;
        }
    }

    [Fact]
    public void Every_command_is_answered_and_an_unserved_one_never_succeeds()
    {
        var session = new TestSession(world);
        session.SignIn("4711", "device");
        session.MakeAvatar();
        var silent = new List<string>();
        // The catalogue itself supplies the commands, so a newly added request that has an answer
        // is tested without a change here.
        foreach (var command in PacketCatalog.All.Where(p => p.Answer is not null && p.Roles.HasFlag(PacketRoles.Request)))
        {
            // What earlier commands left behind must not pass for the answer to this one.
            session.Sent.Clear();
            // The request goes out with its fields as they are on creation, so each handler also
            // has to cope with empty input.
            session.Ask(command.Create());
            // Other packets may come along with the answer. Only one of exactly the expected type
            // counts.
            if (session.Sent.TrueForAll(p => p.GetType() != command.Answer))
                silent.Add(command.Type.Name);
        }

        // Empty messages are not worth an echo, and triggers are only ever told.
        Assert.Equal(["CGDisableTriggerRequest", "CGPrivateChatRequest", "CGSetTriggerRequest", "PktChat"], silent.Order(StringComparer.Ordinal));
    }
}
