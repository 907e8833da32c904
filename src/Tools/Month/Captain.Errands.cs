/*
 * Does the captain's errands by sending requests through Ask, mostly after looking at the player's
 * state to see whether they can succeed. Many loops repeat a request until its result is no longer
 * Success, so they rely on each success using something up or moving something on. Train and Shop
 * are tied together by the wanted list: Train clears it and notes what gear and stars lacked, and
 * Shop spends gold and diamonds only on what stands there. Buy, Collect and Get are the shared
 * ways to come by an item.
 */
using Server.Commands;
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Tools.Month;

// What the captain does between fights.
sealed partial class Captain
{
    /// <summary>
    /// Boats go out ten at a time once there are ten tickets, up to fifty charts are kept back from
    /// Shop, and letters whose state is below two still count as unclaimed.
    /// </summary>
    const int ManyBoats = 10, ManyCharts = 50, LettersRead = 2;

    /// <summary>The line-ups that the captain plays with.</summary>
    static readonly int[] Queues = [InitValueDefs.PveHeroQueueType, InitValueDefs.ArenaHeroQueueType, InitValueDefs.TowerHeroQueueType];

    /// <summary>
    /// Draw tries them in this order, so the earlier kinds have the first call on the diamonds for
    /// tickets.
    /// </summary>
    static readonly int[] BoatKinds = [DrawKind.Black, DrawKind.Golden, DrawKind.Brass, DrawKind.Paper];

    /// <summary>What was missing for gear and stars; behind each piece what it could be made of.</summary>
    readonly List<int> wanted = [];

    /// <summary>Whatever a red dot points at.</summary>
    void Claim()
    {
        var avatar = player.Avatar;
        if (avatar.CanSevenDayCheck)
            Ask(new CGSevenDayCheckRequest());
        if (world.Rules.Clock.IsNewDaySince(avatar.MonthlyCheckTime))
            Ask(new CGMonthlyCheckRequest());
        // With no gift taken yet the ID may be 0 or less, and Max makes gift 1 the next. A gift of
        // 5 minutes is due at 300 seconds. The result is not read, so the loop relies on the
        // request moving OnlineGiftID on.
        while (tables.OnlineGift.GetElement(Math.Max(avatar.OnlineGiftID, 0) + 1) is { } gift && avatar.OnlineGiftSeconds >= gift.onlineMinutes * 60L)
            Ask(new CGOnlineGiftRequest { onlineGiftID = gift.ID });
        foreach (var day in tables.Activities.Where(gift => gift.ActivityType == (int)EActivity.ReceiveGift && gift.validWeekDay == world.Rules.Clock.NowDayOfWeek && !avatar.CheckParamList(ParamNameDefs.Activities, gift.ID)))
            Ask(new CGReceiveActivityRewardRequest { activityID = day.ID });
        // The list is made before the first request, because taking an attachment may change the
        // mails that are being gone through.
        foreach (var mail in player.Mails.All.Where(static mail => mail.state < LettersRead && mail.sAttachment.Length > 0).ToList())
            Ask(new CGExtractMailAttachmentRequest { mailID = mail.mailID });
        foreach (var task in avatar.OnGetValidDailyTasks().Where(task => avatar.GetTaskState(task, player.DailyTasks[task.ID]) == TaskState.Clam))
            Ask(new CGDailyTaskRewardRequest { iRewardID = task.ID });
        // The request names a box by its position in TaskRules.Boxes, counted from 0, so the order
        // there matters.
        foreach (var (kind, box) in TaskRules.Boxes.Index())
            if (avatar.GetBoxState(box, id => player.DailyTasks[id]) == TaskState.Clam)
                Ask(new CGReceiveDailyTasksRewardRequest { taskType = kind });
        foreach (var deed in tables.Assignment.Where(row => player.StateOf(row) == TaskState.Clam))
            Ask(new CGAssignmentReceiveRewardsRequest { assignmentID = deed.ID });
        // A chest without an entry in StarRewards has not been taken yet.
        foreach (var chest in tables.PVEStarRewards.Where(chest => player.StarRewards[chest.ID] is null && avatar.IsFull(chest)))
            Ask(new CGReceivePVEStarRewardRequest { id = chest.ID });
        foreach (var task in tables.LoginTasks.Where(task => avatar.CreatedDay <= tables.LastLoginTaskDay && avatar.GetTaskState(task) == TaskState.Clam))
            Ask(new CGReceiveLoginTaskRewardRequest { id = task.ID });
        foreach (var step in tables.DoubleTaskRewards.Where(avatar.CanClaim))
            Ask(new CGReceiveDoubleRewardsRequest { ID = step.ID });
    }

    /// <summary>Sends out every boat, also those that diamonds buy, and calls those whose keepsakes are complete.</summary>
    void Draw()
    {
        // The order of the conditions saves diamonds: a ticket is bought only if this is not the
        // first draw and none is left. If each boat takes one ticket, 23 tickets go as 10, 10, 1,
        // 1 and 1. The loop ends when no ticket can be bought or a request is refused.
        foreach (var kind in BoatKinds.Select(DrawKind.Of).OfType<DrawKind>())
            while ((kind.IsFirst(player.Avatar) || player.Owned(kind.Ticket(tables)) > 0 || Buy(ERandomShopType.CouponShop, kind.Ticket(tables)))
                && Ask(new CGCouponRequest { couponID = kind.Id, count = player.Owned(kind.Ticket(tables)) < ManyBoats ? 1 : ManyBoats }).eResult == GCCouponResult.EResult.Success) { }
        // Keepsakes that Collect made stay in the bag even if there are too few for the hero.
        foreach (var hero in tables.HeroBase.Where(hero => hero.Enable != 0 && !player.Heroes.ContainsKey(hero.Id)))
            if (Collect(hero.HeroFragmentId, hero.Er_FragmentCount))
                Ask(new CGCompositeHeroRequest { heroContentID = hero.Id });
    }

    /// <summary>Makes the keepsakes that are missing.</summary>
    bool Collect(int keepsake, int count)
    {
        // Makes one at a time and counts again, so nothing is made beyond the count. The first
        // refusal ends it.
        while (player.Owned(keepsake) < count)
            if (Ask(new CGCompositeRequest { compositeID = keepsake, count = 1, useWanneng = true }).eResult != GCCompositeResult.EResult.Success)
                return false;
        return true;
    }

    /// <summary>Sends those to sleep who dream already, and others while there is room. A dream goes on until it has ended.</summary>
    void Dream()
    {
        // Union puts the dreamers first and names nobody twice: with 4 and 7 dreaming, heroes 1,
        // 4, 7 and 9 and room for three, the requests go to 4, 7 and 1. The list is fixed before
        // the first request, which may change the dreams.
        foreach (var hero in player.SoulMines.All.Select(static dream => dream.dataID).Union(player.Heroes.Keys).Take(player.Avatar.vipData.maxSoulMineExploreCount).ToList())
            Ask(new CGSetSoulMineHeroesRequest { id = hero });
    }

    /// <summary>Coins of all kinds become what they buy; gold and diamonds only what is missing. Bits are put together, and charts that nobody needs for sweeps become boats.</summary>
    void Shop()
    {
        // Buys first and refreshes afterwards, so the offers that are already there are not lost.
        // Only the normal shop is refreshed, but all shops in the range are looked through again.
        do
        {
            // Relies on the numeric order of ERandomShopType: a shop added between these two is
            // visited too, while SkinShop itself is left out.
            for (var shop = ERandomShopType.NormalShop; shop < ERandomShopType.SkinShop; shop++)
                foreach (var goods in player.Avatar.GetShopOffers(shop).Select(static offer => offer.Goods).Where(goods => goods.costType is not (InitValueDefs.ID_GOLD or InitValueDefs.ID_MONEY) || wanted.Contains(goods.itemID)))
                    Buy(shop, goods.itemID);
        }
        while (Ask(new CGRefreshRandomShopRequest { randomShopType = (int)ERandomShopType.NormalShop }).eResult == GCRefreshRandomShopResult.EResult.Success);

        // Only the first ingredient is compared with the chart item. The stock is checked before
        // each piece: at 52 charts and one chart a piece, two are made and 50 remain.
        foreach (var recipe in tables.Composite.Where(recipe => tables.ItemMaterial.Contains(recipe.targetID)))
            while ((recipe.needItems[0].field1 != InitValueDefs.RushLevelItem || player.Owned(InitValueDefs.RushLevelItem) > ManyCharts)
                && Ask(new CGCompositeRequest { compositeID = recipe.ID, count = 1 }).eResult == GCCompositeResult.EResult.Success) { }
    }

    /// <summary>
    /// Exists stops at the first offer that was bought, so one call buys at most once; after a
    /// refusal it tries the next offer of the same item. Diamonds set aside in Saved do not count:
    /// with 500 owned and 200 saved, a price of 350 is too high.
    /// </summary>
    bool Buy(ERandomShopType shop, int item) => player.Avatar.GetShopOffers(shop).Exists(offer => offer.Goods.itemID == item && !player.Avatar.IsSoldOut(offer)
        && player.Owned(offer.Goods.costType) - (offer.Goods.costType == InitValueDefs.ID_MONEY ? Saved : 0) >= offer.Price
        && Ask(new CGRandomShopBuyRequest { randomShopType = (int)shop, goodID = offer.Goods.id }).eResult == GCRandomShopBuyResult.EResult.Success);

    /// <summary>Diamonds for the energy that the day may still take.</summary>
    int Saved => habit.IsThorough ? player.Avatar.GetExchangesLeft(ExchangeKind.Energy).Sum(static offer => offer.Price) : 0;

    /// <summary>
    /// The order decides who gets scarce items: the team is dressed and raised before the others,
    /// and Forge comes after that, so it feeds only what is left over. Strength is taken last, when
    /// all changes are made.
    /// </summary>
    void Train()
    {
        var team = Team();
        // Only the first line-up is compared, but all of them are set, so they are meant to hold
        // the same team.
        if (!team.SequenceEqual(player.Avatar.OnGetHeroQueue(InitValueDefs.PveHeroQueueType)))
            foreach (var queue in Queues)
                Ask(new CGSetHeroQueueRequest { heroes = team, queueType = queue, superSkillID = InitValueDefs.DefaultSuperSkillID });
        // Emptied once for the whole team, so that the needs of all its heroes add up until the
        // next training.
        wanted.Clear();
        // A 0 in the line-up is an empty place.
        var heroes = team.Where(static hero => hero > 0).Select(hero => player.Heroes[hero]).ToList();
        // The lowest class goes first and so has the first pick of shared materials. The order is
        // fixed at the start and does not shift when a hero rises.
        foreach (var hero in heroes.OrderBy(static hero => hero.HeroQuality))
        {
            if (player.Avatar.GetPoisons(hero).Count > 0)
                Ask(new CGOnekeyLevelUpRequest { heroID = hero.ContentID });
            // Comes after the levels, since Dress asks for them. A hero can rise several classes
            // here, until a piece is missing or the request is refused.
            while (Dress(hero) && Ask(new CGHeroUpgradeRequest { HeroContentID = hero.ContentID }).eResult == GCHeroUpgradeResult.EResult.Success) { }
            RaiseStars(hero, team);
        }

        // What the team cannot use any more is for the others.
        foreach (var hero in player.Heroes.Values.Except(heroes))
        {
            if (player.Avatar.GetPoisons(hero).Count > 0)
                Ask(new CGOnekeyLevelUpRequest { heroID = hero.ContentID });
            // For heroes outside the team, StarUp makes no keepsakes and adds nothing to the
            // wanted list.
            RaiseStars(hero, team);
        }

        TrainSkills(heroes);
        Forge(heroes);
        strength = Strength(team);
    }

    /// <returns>Whether the hero wears all that the next class asks for.</returns>
    bool Dress(AHeroCommon hero)
    {
        if (new AHeroUpgradeDataManager(tables).OnGetOneData(hero.ContentID, hero.HeroQuality) is not { } set)
            return false;
        // The hero also needs the level for the next class, and a set has to follow this one; at
        // the last class the answer is false.
        var isDressed = hero.Level >= set.MinLvl && tables.HeroUpgrade.Contains(set.id + 1);
        // The &= does not stop at the first failure, so the other slots are still filled and their
        // missing pieces noted. A piece that is not in ItemEquipment has no level, and the
        // comparison with null is false.
        for (var slot = 0; slot < InitValueDefs.HeroWeaponSlotCount; slot++)
            isDressed &= hero.OnGetEquip(slot) > 0 || hero.Level >= tables.ItemEquipment.GetElement(set.Equip[slot])?.Level && Get(set.Equip[slot], 1)
                && Ask(new CGHeroEquipRequest { heroID = hero.ContentID, equipSlot = slot, equipID = set.Equip[slot] }).eResult == GCHeroEquipResult.EResult.Success;
        return isDressed;
    }

    /// <summary>Takes something from the bag or makes it, with all that it is made of.</summary>
    bool Get(int item, int count)
    {
        while (player.Owned(item) < count)
        {
            // Remembered before the parts are tried, as they add their own gaps behind it. If A is
            // made of B and B is missing, B is noted first and A is then put before it, which
            // gives A, B.
            var place = wanted.Count;
            // All stops at the first part that cannot be had, so later parts are neither made nor
            // noted. Parts made before that stay in the bag.
            if (tables.Composite.GetElement(item) is { } recipe && recipe.needItems.All(part => Get(part.field1, part.field2)) && Ask(new CGCompositeRequest { compositeID = item, count = 1 }).eResult == GCCompositeResult.EResult.Success)
                continue;
            wanted.Insert(place, item);
            return false;
        }

        return true;
    }

    void RaiseStars(AHeroCommon hero, List<int> team)
    {
        // The request is put together anew for each star, because the step and the stock change
        // with it. A hero without data, at the highest star or without a row for the next step is
        // left alone.
        while (hero.data is { } data && hero.Star < data.MaxStar && tables.HeroStarUp.GetElement(hero.Star) is { } step
            && Ask(StarUp(hero, data, step, team)).eResult == GCHeroStarUpResult.EResult.Success) { }
    }

    /// <summary>What the next star takes. For those in the team keepsakes are made, and by who is thorough also traded.</summary>
    CGHeroStarUpRequest StarUp(AHeroCommon hero, ZOR_Data_HeroBase data, ZOR_Data_HeroStarUp step, List<int> team)
    {
        var request = new CGHeroStarUpRequest { heroID = data.Id };
        // False sorts before true, so friends of another type are taken first and those of the
        // same type stay free to serve as comrades.
        var friends = player.Heroes.Values.Where(other => data.HeroRelationships.Contains(other.ContentID)).OrderBy(other => other.data!.Type == data.Type).ToList();
        var comrades = player.Heroes.Values.Where(other => other != hero && other.data!.Type == data.Type);
        // A step without keepsakes of the hero's own is paid with those of friends and comrades.
        // If too few of them qualify, the request goes out short and its result decides.
        if (step.needHeroFragment == 0)
        {
            Add(friends.Where(other => other.Star >= step.needRelationHeroStar && player.Owned(other.data!.HeroFragmentId) >= step.needRelationHeroFragmentCount).Take(step.needRelationHeroCount),
                _ => step.needRelationHeroFragmentCount, request.itemIDsRelationships, request.itemNumsRelationships);
            // Has to follow the friends: it reads the list they just filled, so that nobody is
            // used for both.
            Add(comrades.Where(other => !request.itemIDsRelationships.Contains(other.data!.HeroFragmentId) && other.Star >= step.needFactionHeroStar && player.Owned(other.data!.HeroFragmentId) >= step.needFactionHeroFragmentCount)
                .Take(step.needFactionHeroCount), _ => step.needFactionHeroFragmentCount, request.itemIDsSameFactions, request.itemNumsSameFactions);
            return request;
        }

        if (!team.Contains(data.Id))
            return request;
        if (Collect(data.HeroFragmentId, step.needHeroFragment))
            return request;
        // Noted so that Shop may spend gold or diamonds on these keepsakes.
        wanted.Add(data.HeroFragmentId);
        if (!habit.IsThorough)
            return request;
        var universal = InitValueDefs.UniversalFragment(tables.ItemFragment.GetElement(data.HeroFragmentId)?._Quality ?? 0);
        var missing = step.needHeroFragment - (int)player.Owned(data.HeroFragmentId);
        // With 50 needed and 30 owned, 20 are missing; 8 universal ones bring that to 12, which
        // the trades below try to cover. Without a universal kind none are selected.
        missing -= request.selectedWanNengCount = universal > 0 ? (int)Math.Min(missing, player.Owned(universal)) : 0;
        Add(friends.Where(other => !team.Contains(other.ContentID)), other => Trade(other, step.relationHeroFragmentExchange), request.itemIDsRelationships, request.itemNumsRelationships);
        // Friends are taken out, because their keepsakes were already offered in the line before.
        Add(comrades.Except(friends).Where(other => !team.Contains(other.ContentID)), other => Trade(other, step.sameFactionHeroFragmentExchange), request.itemIDsSameFactions, request.itemNumsSameFactions);
        return request;

        // Both lists grow together, so an item and its count share the same position. The count is
        // asked once for each helper, in order, which Trade relies on.
        static void Add(IEnumerable<AHeroCommon> helpers, Func<AHeroCommon, int> count, List<int> items, List<int> counts)
        {
            foreach (var helper in helpers)
            {
                items.Add(helper.data!.HeroFragmentId);
                counts.Add(count(helper));
            }
        }

        // Lowers what is still missing, so later helpers give less. At a rate of 5, 23 keepsakes
        // make 4 and cost 20; the other 3 stay with the player.
        int Trade(AHeroCommon other, int rate)
        {
            var traded = Math.Min(missing, (int)player.Owned(other.data!.HeroFragmentId) / rate);
            missing -= traded;
            return traded * rate;
        }
    }

    /// <summary>Feeds to what the team wears all that neither this class nor the next one takes.</summary>
    void Forge(List<AHeroCommon> heroes)
    {
        var items = world.Rules.Items;
        // A working copy of the stock, holding only what gives points. The two tables must not
        // share an ID, or ToDictionary throws.
        var spare = tables.ItemEquipment.Select(static row => row.ID).Concat(tables.ItemMaterial.Select(static row => row.ID))
            .Where(item => player.Owned(item) > 0 && items.OnGetEquipEnhancePoint(item) > 0).ToDictionary(static item => item, player.Owned);
        var sets = new AHeroUpgradeDataManager(tables);
        // Everything is set aside for the whole team before anything is fed, so one hero does not
        // use up what another still needs.
        foreach (var hero in heroes)
            for (var slot = 0; slot < InitValueDefs.HeroWeaponSlotCount; slot++)
            {
                // For an empty slot the piece itself is kept, or, if there are not enough of it,
                // the parts of its recipe.
                if (hero.OnGetEquip(slot) == 0 && sets.OnGetOneData(hero.ContentID, hero.HeroQuality) is { } set && !Keep(set.Equip[slot], 1))
                    tables.Composite.GetElement(set.Equip[slot])?.needItems.ToList().ForEach(part => Keep(part.field1, part.field2));
                if (sets.OnGetOneData(hero.ContentID, hero.HeroQuality + 1) is { } next)
                    Keep(next.Equip[slot], 1);
            }

        // The food with the most points goes first, one piece for each request, so that nothing
        // more is fed once the slot has reached its limit.
        foreach (var hero in heroes)
            for (var slot = 0; slot < InitValueDefs.HeroWeaponSlotCount; slot++)
                foreach (var food in spare.Keys.OrderByDescending(items.OnGetEquipEnhancePoint).ToList())
                    while (spare[food] > 0 && hero.OnGetEquip(slot) > 0 && !hero.IsMultiPlusMaxLevel(slot)
                        && Ask(new CGEquipMultiPlusRequest { heroContentID = hero.ContentID, EquipSlot = slot, lContentIDs = [food], lContentNums = [1] }).eResult == GCEquipMultiPlusResult.EResult.Success)
                        spare[food]--;

        // Takes the count out of the spare stock and tells whether it was enough. Of 3 spare,
        // keeping 1 leaves 2 and gives true; of 1, keeping 3 leaves 0 and gives false. An item
        // that is not in the stock counts as none.
        bool Keep(int item, int count)
        {
            var left = spare.GetValueOrDefault(item) - count;
            if (spare.ContainsKey(item))
                spare[item] = Math.Max(left, 0);
            return left >= 0;
        }
    }

    /// <summary>Points go to the skill that is furthest behind its hero; then the captain learns.</summary>
    void TrainSkills(List<AHeroCommon> heroes)
    {
        // The choice is made anew for each point: at hero level 40 a skill at 35 comes before one
        // at 38. If no skill is behind, FirstOrDefault gives an empty tuple without a hero, and
        // the loop ends.
        while (player.Avatar.SkillPoint > 0
            && heroes.SelectMany(player.LearnedSkills, static (hero, skill) => (Hero: hero, Skill: skill, Behind: hero.Level - Player.SkillLevel(hero, skill.ID)))
                .Where(static part => part.Skill.Type != (int)SKILL_TYPE.NORMAL && part.Behind > 0).OrderByDescending(static part => part.Behind).FirstOrDefault() is { Hero: not null } next
            && Ask(new CGSkillUpRequest { heroID = next.Hero.ContentID, skillID = next.Skill.ID }).eResult == GCSkillUpResult.EResult.Success) { }
        while (Ask(new CGUSkillUpRequest { skillID = InitValueDefs.DefaultSuperSkillID }).eResult == GCUSkillUpResult.EResult.Success) { }
    }

    /// <summary>The six places with those who have the most stars and classes and may come along, front fighters in front.</summary>
    List<int> Team(Func<ZOR_Data_HeroBase, bool>? isAllowed = null) =>
        [.. HeroCommands.Deal(player.Heroes.Values.OrderByDescending(static hero => hero.Star * 2 + hero.HeroQuality).ThenByDescending(static hero => hero.Level)
            .Select(static hero => hero.data!).Where(hero => isAllowed?.Invoke(hero) ?? true))[0]];
}
