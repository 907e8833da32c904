/*
 * Requests for raising heroes, equipping them, using items and setting line-ups, with the
 * callbacks that bring the answers into myAvatar before the listener is told. A line-up is held in
 * unconfirmedQueues from OnSetHeroQueue until SetHeroQueueCb sees an answer for its queue type;
 * SelectAvatarCb sends whatever is still held there again. Bag updates also end here, and the
 * isBagWhole flag set at selection decides whether a message describes the full bag or only
 * changes.
 */
using System.Collections.Concurrent;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Api;

public static partial class AClientApis
{
    // Their screens close at once, so until the server has confirmed a line-up it goes out again over each new link.
    static readonly ConcurrentDictionary<int, CGSetHeroQueueRequest> unconfirmedQueues = [];

    /// <summary>
    /// Passes the count on and leaves both USoul flags off; OnHeroStarUp6to10 does the reverse,
    /// with a count of 0 and the flags as chosen.
    /// </summary>
    public static void OnHeroStarUp1to5(
        int heroID, IEnumerable<KeyValuePair<int, int>>? lSelectedRelationships,
        IEnumerable<KeyValuePair<int, int>>? lSelectedSameFactions, int selectedWannengCount) =>
        OnHeroStarUp(heroID, lSelectedRelationships, lSelectedSameFactions, selectedWannengCount, false, false);

    public static void OnHeroStarUp6to10(
        int heroID, IEnumerable<KeyValuePair<int, int>>? lSelectedRelationships,
        IEnumerable<KeyValuePair<int, int>>? lSelectedSameFactions, bool RelationshipUseUSoul, bool FactionUseUSoul) =>
        OnHeroStarUp(heroID, lSelectedRelationships, lSelectedSameFactions, 0, RelationshipUseUSoul, FactionUseUSoul);

    /// <summary>Raises a hero's star. The items spent are pairs of id and count.</summary>
    public static void OnHeroStarUp(
        int heroID, IEnumerable<KeyValuePair<int, int>>? lSelectedRelationships,
        IEnumerable<KeyValuePair<int, int>>? lSelectedSameFactions, int selectedWannengCount, bool RelationshipUseUSoul,
        bool FactionUseUSoul)
    {
        // Null counts as no items. The pairs are copied to a list because they are run through
        // twice, once for ids and once for counts, and both runs must agree: (7, 2) and (9, 1)
        // become ids 7, 9 and counts 2, 1.
        var relationships = (lSelectedRelationships ?? []).ToList();
        var factions = (lSelectedSameFactions ?? []).ToList();
        Send(
            new CGHeroStarUpRequest
            {
                heroID = heroID,
                itemIDsRelationships = [.. relationships.Select(item => item.Key)],
                itemNumsRelationships = [.. relationships.Select(item => item.Value)],
                itemIDsSameFactions = [.. factions.Select(item => item.Key)],
                itemNumsSameFactions = [.. factions.Select(item => item.Value)],
                selectedWanNengCount = selectedWannengCount,
                RelationshipUseUSoul = RelationshipUseUSoul,
                FactionUseUSoul = FactionUseUSoul,
            },
            Tell);
    }

    public static void OnEquipMultiPlus(int heroContentID, int slot) => SendEquipMultiPlus(heroContentID, slot, []);

    /// <summary>
    /// An empty selection sends nothing, since empty lists would make the very request that the
    /// overload without materials sends.
    /// </summary>
    public static void OnEquipMultiPlus(int heroContentID, int slot, IReadOnlyCollection<KeyValuePair<int, int>> lMaterials)
    {
        if (lMaterials.Count > 0)
            SendEquipMultiPlus(heroContentID, slot, lMaterials);
    }

    /// <summary>
    /// Sends hero id 0 when no hero is given.
    /// </summary>
    public static void OnUseProp(int iContent, int count) => OnUseProp(0, iContent, count);

    public static void OnUseProp(int heroID, int iContent, int count) =>
        Send(new CGUsePropRequest { heroID = heroID, contentID = iContent, count = count }, Tell);

    public static void OnSetHeroQueue(IEnumerable<int> lHeroes, int queueType, IEnumerable<HeroSkillQueue> lHeroSkills) =>
        OnSetHeroQueue(lHeroes, queueType, 0, lHeroSkills);

    public static void OnSetHeroQueue(
        IEnumerable<int> lHeroes, int queueType, int superSkillID, IEnumerable<HeroSkillQueue> lHeroSkills)
    {
        var request = new CGSetHeroQueueRequest
        {
            heroes = [.. lHeroes],
            queueType = queueType,
            superSkillID = superSkillID,
            heroesSkillsQueue = AAvatarCommon.HeroSkillQueueToString(lHeroSkills),
        };
        // Held before sending, so that even a quick answer finds the entry to remove; stored
        // afterwards, a confirmed line-up would be sent again at the next link. There is one entry
        // per queue type, and a newer line-up replaces the older.
        unconfirmedQueues[queueType] = request;
        Send(request, SetHeroQueueCb);
    }

    static void SendEquipMultiPlus(int heroContentID, int slot, IEnumerable<KeyValuePair<int, int>> materials)
    {
        // Valid slots run from 0 to HeroWeaponSlotCount - 1; a call with any other is dropped
        // without a report.
        if (slot is < 0 or >= InitValueDefs.HeroWeaponSlotCount)
            return;

        // Adds up materials named more than once, in the order they first appear, so keys and
        // values stay aligned: (5, 1), (8, 2), (5, 3) become ids 5, 8 and counts 4, 2.
        var counts = new OrderedDictionary<int, int>();
        foreach (var (id, count) in materials)
            counts[id] = counts.GetValueOrDefault(id) + count;
        Send(
            new CGEquipMultiPlusRequest
            {
                heroContentID = heroContentID,
                EquipSlot = slot,
                lContentIDs = [.. counts.Keys],
                lContentNums = [.. counts.Values],
            },
            Tell);
    }

    static void SetHeroQueueCb(GCSetHeroQueueResult answer)
    {
        unconfirmedQueues.TryRemove(answer.queueType, out _);
        // The smaller count bounds the loop: 3 heroes in the answer against 5 slots write slots 0
        // to 2 and leave the others as they were, while surplus heroes are ignored.
        for (var slot = 0; slot < Math.Min(answer.heroes.Count, ParamNameDefs.HeroSlotCount); slot++)
            myAvatar?.OnSetHeroContentIDFromSlot(slot, answer.heroes[slot], answer.queueType);
        Tell(answer);
    }

    static void EnableHeroSkillQueueCb(GCEnableHeroSkillQueueResult answer)
    {
        // Stored under the parameter name belonging to the queue type before the listener hears of
        // it.
        myAvatar?.SetParamValue(AAvatarCommon.GetHeroSkillQueueName(answer.queueType), answer.heroSkillQueue, false);
        Tell(answer);
    }

    static void receiveBagUpdateNotify(GCBagUpdateNotify message)
    {
        // After a selection the whole bag comes: what it does not name was used up while the link was gone.
        if (isBagWhole && myAvatar is { } avatar)
        {
            // With items 1, 2 and 3 in the bag and a message naming 1 and 3, an entry carrying
            // only the id 2 is added. The ids are gathered into a set first, so adding to the
            // message does not disturb the filter.
            var named = message.bags.Select(static item => item.itemID).ToHashSet();
            message.bags.AddRange(avatar.BagComponent.AllCells().Where(cell => !named.Contains(cell.ItemID)).Select(static cell => new BagItemInfo { itemID = cell.ItemID }));
        }

        // Only the first bag message after a selection counts as whole. Were the flag left on, the
        // next partial update would mark everything it does not name as used up.
        isBagWhole = false;
        myAvatar?.BagComponent.OnReceiveBagUpdateNotify(message);
        Tell(message);
    }
}
