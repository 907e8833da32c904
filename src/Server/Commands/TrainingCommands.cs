/*
 * Handles the requests by which a player calls, trains and dresses heroes and raises the captain's
 * skills. Where something has a price, the handler looks up the hero or row, tests the conditions,
 * lets player.Pay take the price and changes the hero or record after that. Pay comes last among
 * the tests, so a request refused by an earlier one never reaches it. Learned narrows skill
 * requests to what the hero knows. Raising stars is left to StarUp and the use of potions to
 * BagCommands, while player.Count reports successes that matter for daily tasks.
 */
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Calling heroes and bringing them on: levels, skills, stars and looks.</summary>
static class TrainingCommands
{
    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGCompositeHeroRequest, GCCompositeHeroResult>(CompositeHero);
        on.On<CGOnekeyLevelUpRequest, GCOnekeyLevelUpResult>((player, request, _) => OnekeyLevelUp(player, request));
        on.On<CGHeroStarUpRequest, GCHeroStarUpResult>(HeroStarUp);

        on.On<CGSkillUpRequest, GCSkillUpResult>(AnswerSkillUp);
        on.On<CGBuySkillPointRequest, GCBuySkillPointResult>((player, _, answer) => BuySkillPoint(world, player, answer));
        on.On<CGEquipSkillRequest, GCEquipSkillResult>(EquipSkill);
        on.On<CGUSkillUpRequest, GCUSkillUpResult>((player, request, answer) => USkillUp(world, player, request, answer));
        on.On<CGUnlockSkinRequest, GCUnlockSkinResult>(UnlockSkin);
        on.On<CGChangeSkinRequest, GCChangeSkinResult>(ChangeSkin);
        on.On<CGHeroSpecialityStatRequest, GCHeroSpecialityStatResult>((_, request, answer) =>
            (answer.heroContentID, answer.heroSpeciality) = (request.heroContentID, HeroTalk.FindSpeciality(world, request.heroContentID)));
    }

    static void CompositeHero(Player player, CGCompositeHeroRequest request, GCCompositeHeroResult answer)
    {
        // The hero must exist, be enabled and not be owned yet before its own keepsakes are taken
        // as the price. Reordering these tests could charge for a hero the player already has.
        answer.bSuccess = player.Tables.HeroBase.GetElement(request.heroContentID) is { Enable: not 0 } hero && !player.Heroes.ContainsKey(hero.Id)
            && player.Pay(hero.HeroFragmentId, hero.Er_FragmentCount);
        if (!answer.bSuccess)
            return;
        player.Grant(request.heroContentID, 1);
        player.Count(EDailyTaskType.CallHero);
    }

    /// <summary>What would be wasted in part is given only one by one, as players are asked before.</summary>
    static void OnekeyLevelUp(Player player, CGOnekeyLevelUpRequest request)
    {
        // An unknown hero is passed over in silence, as this request has no field for a failure to
        // fill.
        if (player.Heroes.TryGetValue(request.heroID, out var hero))
            foreach (var (potion, count) in player.Avatar.GetPoisons(hero, wastesNothing: true))
                BagCommands.Drink(player, hero, potion, count);
    }

    static void HeroStarUp(Player player, CGHeroStarUpRequest request, GCHeroStarUpResult answer)
    {
        // StarUp tests, charges and raises in one call; what remains here is to count the success
        // for the daily task.
        answer.eResult = StarUp.Raise(player, request);
        if (answer.eResult == GCHeroStarUpResult.EResult.Success)
            player.Count(EDailyTaskType.RaiseStar);
    }

    static void AnswerSkillUp(Player player, CGSkillUpRequest request, GCSkillUpResult answer)
    {
        (answer.heroID, answer.skillID) = (request.heroID, request.skillID);
        // The level is answered after failures too: 0 for an invalid skill, otherwise the level
        // the skill still has.
        answer.eResult = SkillUp(player, request, out var level);
        answer.skillLevel = level;
    }

    static void BuySkillPoint(GameWorld world, Player player, GCBuySkillPointResult answer)
    {
        var avatar = player.Avatar;
        // The first condition that applies decides the answer, and the ticket is paid in the last
        // one. Someone with full points or too low a VIP level therefore keeps the ticket.
        answer.eResult = avatar.SkillPoint >= avatar.MaxSkillPoint ? GCBuySkillPointResult.EResult.SkillPointIsFull
            : avatar.vipData.enableHeroPointRefresh != 1 ? GCBuySkillPointResult.EResult.LowVipLevel
            : !player.Pay(world.Rules.Items.GetRefreshTicketID(), 1) ? GCBuySkillPointResult.EResult.NotEnoughMoney
            : GCBuySkillPointResult.EResult.Success;
        if (answer.eResult != GCBuySkillPointResult.EResult.Success)
            return;
        avatar.SkillPoint += InitValueDefs.BuySkillPointPerTime;
        avatar.DailyBuySkillPointCount++;
    }

    static void EquipSkill(Player player, CGEquipSkillRequest request, GCEquipSkillResult answer)
    {
        (answer.heroID, answer.skillID, answer.bUnequip) = (request.heroID, request.skillID, request.bUnequip);
        // This result is set in advance and stands for every refusal, an unknown hero or unlearned
        // skill included.
        answer.eResult = GCEquipSkillResult.EResult.NotEnoughCost;
        if (!player.Heroes.TryGetValue(request.heroID, out var hero) || Learned(player, hero, request.skillID) is not { } skill)
            return;
        if (request.bUnequip)
            hero.OnUnequipSkill(skill.ID);
        else if (player.CanEquip(hero, skill))
            hero.OnEquipSkill(skill.ID);
        // Success is judged by the state reached, not by the step taken. After equipping, the
        // skill must be in the list (true != false); after unequipping, it must be gone (false !=
        // true). Taking off a skill that was not worn thus succeeds as well.
        if (hero.equipedSkills.Contains(skill.ID) != request.bUnequip)
            answer.eResult = GCEquipSkillResult.EResult.Success;
        // Read after the change, so that the total already includes or leaves out this skill.
        answer.TotalSkillCost = hero.SkillTotalCost;
    }

    static void USkillUp(GameWorld world, Player player, CGUSkillUpRequest request, GCUSkillUpResult answer)
    {
        answer.skillID = request.skillID;
        // An unknown skill and a failed payment both end as NotEnoughCount, because isRaised is
        // false for either.
        var isRaised = world.Rules.Items.OnGetPlayerUltimateSkill(request.skillID) is { } skill && Raise(player, skill);
        answer.eResult = isRaised ? GCUSkillUpResult.EResult.Success : GCUSkillUpResult.EResult.NotEnoughCount;
        answer.skillLevel = player.UltimateSkills[request.skillID]?.skillLevel ?? 1;
    }

    static void UnlockSkin(Player player, CGUnlockSkinRequest request, GCUnlockSkinResult answer)
    {
        const int sold = 1;
        answer.skinID = request.skinID;
        // Only skins whose Channel is 1 can be bought here. The test for an unlocked skin precedes
        // Pay, so that nobody pays twice for the same one.
        if (player.Tables.HeroSkin.GetElement(request.skinID) is { Channel: sold } skin && !player.Avatar.IsSkinUnlocked(skin.Id) && player.Pay(skin.Cost.field1, skin.Cost.field2))
            player.Once(ParamNameDefs.UnlockedSkins, skin.Id);
    }

    static void ChangeSkin(Player player, CGChangeSkinRequest request, GCChangeSkinResult answer)
    {
        (answer.heroID, answer.skinID) = (request.heroID, request.skinID);
        // Skin 0 is accepted for any hero the player owns, without a row or an unlock. Another
        // skin must belong to this very hero and be unlocked; a missing row gives null, which
        // equals no hero id.
        answer.bSuccess = player.Heroes.TryGetValue(request.heroID, out var hero) && (request.skinID == 0
            || player.Tables.HeroSkin.GetElement(request.skinID)?.HeroId == request.heroID && player.Avatar.IsSkinUnlocked(request.skinID));
        if (answer.bSuccess)
            hero!.SkinID = request.skinID;
    }

    /// <summary>
    /// Null when the hero does not know the skill, which callers use to refuse ids made up by the
    /// request.
    /// </summary>
    static ZOR_Data_SkillBase? Learned(Player player, AHeroCommon hero, int id) => player.LearnedSkills(hero).FirstOrDefault(skill => skill.ID == id);

    static GCSkillUpResult.EResult SkillUp(Player player, CGSkillUpRequest request, out int level)
    {
        level = 0;
        // Skills of type NORMAL are refused along with unknown ones, so they cannot be raised
        // here.
        if (!player.Heroes.TryGetValue(request.heroID, out var hero) || Learned(player, hero, request.skillID) is not { Type: not (int)SKILL_TYPE.NORMAL })
            return GCSkillUpResult.EResult.InvalidSkill;
        level = Player.SkillLevel(hero, request.skillID);
        // Tested apart from Pay, so that a lack of points gets its own answer and a failed payment
        // below can be reported as a lack of gold.
        if (player.Avatar.SkillPoint < InitValueDefs.SkillUpCost)
            return GCSkillUpResult.EResult.NotEnoughSkillPoint;
        // A skill may catch up with its hero but not pass it: with a hero of level 10, a skill at
        // 9 pays the price in row 9 and becomes 10, and is then refused. A missing price row gives
        // the same answer.
        if (level >= hero.Level || player.Tables.SkillCostConfig.GetElement(level) is not { goldCost: var gold })
            return GCSkillUpResult.EResult.HeroLowLevel;
        if (!player.Pay((InitValueDefs.ID_SkillPoint, InitValueDefs.SkillUpCost), (InitValueDefs.ID_GOLD, gold)))
            return GCSkillUpResult.EResult.NotEnoughGold;
        Player.SetSkillLevel(hero, request.skillID, ++level);
        player.Count(EDailyTaskType.TrainSkill);
        return GCSkillUpResult.EResult.Success;
    }

    /// <summary>Learns a skill of the captain or raises it, for the same coins.</summary>
    static bool Raise(Player player, ZOR_Data_PlayerUltimateSkill skill)
    {
        var costs = player.Tables.UltimateSkillCostConfig;
        // Without a record, a skill that has an unlock price starts at 0, still to be learned, and
        // one without starts at 1. The new record is not stored until the payment has succeeded.
        var record = player.UltimateSkills[skill.skillid] ?? new() { skillID = skill.skillid, skillLevel = skill.UnlockAmount > 0 ? 0 : 1 };
        var level = record.skillLevel;
        // At level 0 the price is UnlockAmount and no cost row is read. Above that, row level + 1
        // must exist, which sets the highest level, while the price comes from the row of the
        // present level: going from 3 to 4 needs row 4 but pays the amount in row 3.
        if (level > 0 && !costs.Contains(level + 1) || !player.Pay(InitValueDefs.ID_UltimateSkillItem, level == 0 ? skill.UnlockAmount : costs.GetElement(level)!.UpgradeAmount))
            return false;
        record.skillLevel++;
        player.UltimateSkills.Put(record);
        return true;
    }
}
