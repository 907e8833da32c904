/*
 * Covers the equipment of heroes from crafting to class change. Make turns materials into items,
 * Wear puts an owned item into its slot, Forge adds points to a worn piece, and RaiseClass empties
 * the slots and lifts the hero by one class. Worn items and forge points are stored as hero
 * parameters whose names end in the slot number, so slots from requests pass IsSlot first. Each
 * method checks before it pays and changes the hero or grants goods after that.
 */
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>What heroes wear: making it, putting it on, forging it, and giving it all up for the next class.</summary>
static class EquipmentCommands
{
    public static void Register(CommandTable on)
    {
        on.On<CGHeroEquipRequest, GCHeroEquipResult>((player, request, answer) =>
        {
            (answer.heroID, answer.equipSlot, answer.iEquipID) = (request.heroID, request.equipSlot, request.equipID);
            answer.eResult = Wear(player, request.heroID, request.equipSlot, request.equipID);
            if (answer.eResult == GCHeroEquipResult.EResult.Success)
                player.Count(EDailyTaskType.WearEquipment);
        });
        on.On<CGHeroUpgradeRequest, GCHeroUpgradeResult>((player, request, answer) =>
        {
            answer.HeroContentID = request.HeroContentID;
            answer.eResult = RaiseClass(player, request.HeroContentID, answer.lMultiPlusReturn);
            if (answer.eResult == GCHeroUpgradeResult.EResult.Success)
                player.Count(EDailyTaskType.RaiseClass);
        });
        on.On<CGEquipMultiPlusRequest, GCEquipMultiPlusResult>((player, request, answer) =>
        {
            (answer.heroContentID, answer.EquipSlot) = (request.heroContentID, request.EquipSlot);
            // Stands as the answer for a bad slot or a hero the player does not have, since the
            // next check returns without setting another.
            answer.eResult = GCEquipMultiPlusResult.EResult.NotEnoughItem;
            if (!IsSlot(request.EquipSlot) || !player.Heroes.TryGetValue(request.heroContentID, out var hero))
                return;
            answer.eResult = Forge(player, hero, request);
            // Read after Forge, so it holds the new points on success and the unchanged ones after
            // a refusal.
            answer.CurExp = hero.OnGetEquipPoint(request.EquipSlot);
            if (answer.eResult == GCEquipMultiPlusResult.EResult.Success)
                player.Count(EDailyTaskType.Forge);
        });
        on.On<CGCompositeRequest, GCCompositeResult>((player, request, answer) => answer.eResult = Make(player, request));
    }

    static GCHeroEquipResult.EResult Wear(Player player, int heroID, int slot, int item)
    {
        if (!player.Heroes.TryGetValue(heroID, out var hero))
            return GCHeroEquipResult.EResult.NoSuchHero;
        // No upgrade row for the present quality means that there is nothing left to wear for.
        if (new AHeroUpgradeDataManager(player.Tables).OnGetOneData(heroID, hero.HeroQuality) is not { } upgrade)
            return GCHeroEquipResult.EResult.MaxHeroQuality;
        // IsSlot has to come first, as it keeps the index into upgrade.Equip within range. A slot
        // takes exactly the item that the row names for it.
        if (!IsSlot(slot) || upgrade.Equip[slot] != item || player.Tables.ItemEquipment.GetElement(item) is not { } equipment)
            return GCHeroEquipResult.EResult.SlotAndEquipIDNotMatch;
        if (hero.OnGetEquip(slot) == item)
            return GCHeroEquipResult.EResult.AlreadyEquiped;
        if (hero.Level < equipment.Level)
            return GCHeroEquipResult.EResult.HeroLowLevel;
        // Last of the checks, so a refused request costs no item.
        if (!player.Pay(item, 1))
            return GCHeroEquipResult.EResult.NotEnoughItem;
        hero.SetParamValue($"{ParamNameDefs.WeaponPre}{slot}", item, false);
        return GCHeroEquipResult.EResult.Success;
    }

    /// <summary>The equipment becomes part of the hero; some of what was forged into it comes back.</summary>
    static GCHeroUpgradeResult.EResult RaiseClass(Player player, int heroID, List<ItemInfo> returned)
    {
        var classes = new AHeroUpgradeDataManager(player.Tables);
        // One result covers several refusals: unknown hero, no row for the present class, too low
        // a level, no further class, or a slot whose item id is below 1.
        if (!player.Heroes.TryGetValue(heroID, out var hero) || classes.OnGetOneData(heroID, hero.HeroQuality) is not { } upgrade || hero.Level < upgrade.MinLvl
            || classes.OnGetOneData(heroID, hero.HeroQuality + 1) is null || Slots.Any(slot => hero.OnGetEquip(slot) < 1))
            return GCHeroUpgradeResult.EResult.UnfullEquipSlots;
        if (!player.Pay(InitValueDefs.ID_GOLD, classes.GetClassUpCost(upgrade)))
            return GCHeroUpgradeResult.EResult.NotEnoughGold;

        foreach (var slot in Slots)
        {
            // Must read the piece and its level before the lines below set them to 0. The return
            // grows with the level: 2 of a material per level at level 3 gives 6. Pieces at level
            // 0 return nothing.
            if (hero.OnGetEquipPlusLevel(slot) is > 0 and var level && player.Tables.EquipEnhance.GetElement(player.Tables.ItemEquipment.GetElement(hero.OnGetEquip(slot))!._Quality) is { } steps)
                returned.AddRange(steps.lReturns.Select(material => new ItemInfo { contentID = material.field1, num = material.field2 * level }));
            hero.SetParamValue($"{ParamNameDefs.WeaponPre}{slot}", 0, false);
            hero.SetParamValue($"{ParamNameDefs.EquipMultiPointPre}{slot}", 0, false);
        }

        // The list belongs to the answer, so filling it above has already told the client; here
        // the same items are handed over.
        player.Grant(returned);
        // Several slots can return the same material, so it is summed first: 4 from one slot and 6
        // from another are announced once as 10.
        foreach (var same in returned.GroupBy(static material => material.contentID))
            player.Announce(same.Key, same.Sum(static material => material.num));
        player.Raise(hero, classes: 1, stars: 0);
        return GCHeroUpgradeResult.EResult.Success;
    }

    /// <summary>Feeds items to a piece that a hero wears, or without items brings it to its highest level for diamonds.</summary>
    static GCEquipMultiPlusResult.EResult Forge(Player player, AHeroCommon hero, CGEquipMultiPlusRequest request)
    {
        var items = player.Avatar.Rules.Items;
        var slot = request.EquipSlot;
        // Lists of different length are refused because Zip would silently drop the surplus of the
        // longer one.
        if (player.Tables.ItemEquipment.GetElement(hero.OnGetEquip(slot)) is not { } piece || request.lContentIDs.Count != request.lContentNums.Count)
            return GCEquipMultiPlusResult.EResult.NotEnoughItem;
        var (points, most) = (hero.OnGetEquipPoint(slot), items.OnGetMultiPlusMaxPoint(piece.ID));
        // Checked before either way of paying, so a finished piece costs nothing; below this point
        // most - points is at least 1.
        if (points >= most)
            return GCEquipMultiPlusResult.EResult.MaxPlusLevel;

        // Empty lists choose the way by diamonds, which needs the VIP flag and goes straight to
        // the maximum.
        if (request.lContentIDs.Count == 0)
        {
            if (player.Avatar.vipData.enableEnchantMax != 1)
                return GCEquipMultiPlusResult.EResult.LowVip;
            if (!player.Pay(InitValueDefs.ID_MONEY, hero.GetToMaxMultiPlusCost(slot)))
                return GCEquipMultiPlusResult.EResult.NotEnoughMoney;
            points = most;
        }
        else
        {
            // The last unit may be worth more than what is missing; only that is paid for.
            List<(int Id, long Amount)> fed = [.. request.lContentIDs.Zip(request.lContentNums, (id, count) => (id, (long)count))];
            // One bad part refuses the whole request before anything is summed or paid.
            if (fed.Exists(part => part.Amount < 1 || items.OnGetEquipEnhancePoint(part.Id) < 1))
                return GCEquipMultiPlusResult.EResult.NotEnoughItem;
            // At 80 of 100 points, three items worth 10 each make 30, but 20 are added and gold is
            // charged for 20. All three items are still used up.
            var added = (int)Math.Min(fed.Sum(part => part.Amount * items.OnGetEquipEnhancePoint(part.Id)), most - points);
            var gold = (long)added * piece.EnhanceConsume;
            // Checked apart from Pay so that missing gold has its own result; a refusal by Pay
            // below is then reported as missing items.
            if (player.Owned(InitValueDefs.ID_GOLD) < gold)
                return GCEquipMultiPlusResult.EResult.NotEnoughGold;
            if (!player.Pay([.. fed, (InitValueDefs.ID_GOLD, gold)]))
                return GCEquipMultiPlusResult.EResult.NotEnoughItem;
            points += added;
        }

        hero.SetParamValue($"{ParamNameDefs.EquipMultiPointPre}{slot}", points, false);
        return GCEquipMultiPlusResult.EResult.Success;
    }

    static GCCompositeResult.EResult Make(Player player, CGCompositeRequest request)
    {
        if (request.count < 1 || player.Tables.Composite.GetElement(request.compositeID) is not { } recipe)
            return GCCompositeResult.EResult.SystemError;
        // Widened to long before multiplying, as are the materials below, because the count comes
        // from the request.
        var gold = (long)recipe.Price * request.count;
        if (player.Owned(InitValueDefs.ID_GOLD) < gold)
            return GCCompositeResult.EResult.NotEnoughGold;
        // The materials stand before the gold, so with a single material price[0] is that
        // material; the replacement below depends on this order.
        List<(int Id, long Amount)> price = [.. recipe.needItems.Select(part => (part.field1, (long)part.field2 * request.count)), (InitValueDefs.ID_GOLD, gold)];
        // The universal material can stand in only where a recipe has exactly one material and a
        // universal one is known for it.
        if (request.useWanneng && recipe.needItems is [var material] && player.Avatar.Rules.Items.GetUniversalMaterial(material.field1) is > 0 and var universal)
        {
            // With 10 needed and 7 owned, 3 are missing: the price becomes 7 of the material and 3
            // of the universal one. With 12 owned nothing is missing and the universal part is 0.
            var missing = Math.Max(price[0].Amount - player.Owned(material.field1), 0);
            price[0] = (material.field1, price[0].Amount - missing);
            price.Add((universal, missing));
        }

        if (!player.Pay(price))
            return GCCompositeResult.EResult.NotEnoughItem;
        // A recipe with a target count of 0 still yields one piece for each time it is made.
        player.Grant(recipe.targetID, Math.Max(recipe.targetCount, 1) * request.count);
        return GCCompositeResult.EResult.Success;
    }

    // The names of parameters are made of this number, so no other may get through.
    static bool IsSlot(int slot) => slot is >= 0 and < InitValueDefs.HeroWeaponSlotCount;

    static IEnumerable<int> Slots => Enumerable.Range(0, InitValueDefs.HeroWeaponSlotCount);
}
