using Server.World;
using Shared.Model;
using Shared.Net.Packets;

namespace Server.Commands;

/// <summary>Line-ups, their skill queues and the conditions of the day that they may have to meet.</summary>
static class HeroCommands
{
    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGSetHeroQueueRequest, GCSetHeroQueueResult>((player, request, answer) =>
        {
            var avatar = player.Avatar;
            answer.queueType = request.queueType;

            // A hero stands in one place, and only heroes that the player has.
            var taken = new HashSet<int>();
            for (var slot = 0; slot < ParamNameDefs.HeroSlotCount; slot++)
            {
                var hero = request.heroes.ElementAtOrDefault(slot);
                if (!player.Heroes.ContainsKey(hero) || !taken.Add(hero))
                    hero = 0;
                answer.heroes.Add(hero);
                avatar.OnSetHeroContentIDFromSlot(slot, hero, request.queueType);
            }

            avatar.SetHeroesSkillsQueue(request.queueType, AAvatarCommon.HeroSkillQueueToString(
                AAvatarCommon.StringToSkillQueue(request.heroesSkillsQueue).Where(entry => taken.Contains(entry.heroID))));
            if (request.superSkillID > 0)
                avatar.SetSuperSkillID(request.queueType, request.superSkillID);
        });
        on.On<CGCommonRefreshCountRequest, GCCommonRefreshCountResult>((player, request, answer) =>
        {
            var avatar = player.Avatar;
            answer.eType = request.eType;
            answer.bSuccess = request.eType == CGCommonRefreshCountRequest.EType.ConditionIDs && avatar.DailyRefreshConditionIDsCount < avatar.vipData.TowerSkillChangeCount
                && player.Pay(world.Rules.Items.GetRefreshTicketID(), 1);
            if (!answer.bSuccess)
                return;
            avatar.DailyRefreshConditionIDsCount++;
            Renewal.DrawConditions(avatar);
        });
        on.On<CGEnableHeroSkillQueueRequest, GCEnableHeroSkillQueueResult>((player, request, answer) =>
        {
            var avatar = player.Avatar;
            var queue = AAvatarCommon.HeroSkillQueueToString(avatar.GetHeroesSkillsQueue(request.queueType));

            // The text is the switch as well: "1" says that an empty queue is on.
            var text = !request.bEnable ? "" : queue.Length > 0 ? queue : "1";
            avatar.SetHeroesSkillsQueue(request.queueType, text);
            avatar.SetHeroSkillQueueEnabled(request.queueType, request.bEnable);
            (answer.bEnabled, answer.queueType, answer.heroSkillQueue) = (request.bEnable, request.queueType, text);
        });
    }
}
