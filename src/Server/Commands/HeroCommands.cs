using Server.Live;
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Line-ups, their skill queues and the conditions of the day that they may have to meet.</summary>
static class HeroCommands
{
    const int LongestQueueRow = 25;

    /// <summary>The line-ups of the arena of three teams.</summary>
    public static readonly int[] Trio = [InitValueDefs.Pvp3V3QueueType_1, InitValueDefs.Pvp3V3QueueType_2, InitValueDefs.Pvp3V3QueueType_3];

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGSetHeroQueueRequest, GCSetHeroQueueResult>(SetHeroQueue);
        on.On<CGCommonRefreshCountRequest, GCCommonRefreshCountResult>((player, request, answer) => CommonRefreshCount(world, player, request, answer));
        on.On<CGEnableHeroSkillQueueRequest, GCEnableHeroSkillQueueResult>(EnableHeroSkillQueue);
    }

    /// <summary>
    /// The team that a client has sent: no more than five of those who are allowed, each of them once, and at the place of the
    /// formation that he has in the list.
    /// </summary>
    public static List<(int Slot, int Id)> Team(IEnumerable<int> heroes, Func<int, bool> isAllowed) =>
        [.. heroes.Take(ParamNameDefs.HeroSlotCount).Index().Where(place => isAllowed(place.Item)).DistinctBy(static place => place.Item).Take(InitValueDefs.TeamHeroCount)];

    /// <summary>Teams for those who have set up none: hero by hero into the smallest that has a place in the hero's row.</summary>
    /// <param name="heroes">The best first.</param>
    public static List<int[]> Deal(IEnumerable<ZOR_Data_HeroBase> heroes, int count = 1)
    {
        const int row = ParamNameDefs.HeroSlotCount / 2;
        var teams = Enumerable.Range(0, count).Select(static _ => new int[ParamNameDefs.HeroSlotCount]).ToList();
        foreach (var hero in heroes)
        {
            var first = hero.StationType == (int)StationType.Back ? row : 0;
            if (teams.Where(team => Size(team) < InitValueDefs.TeamHeroCount && FreePlace(team) >= 0).MinBy(Size) is { } smallest)
                smallest[FreePlace(smallest)] = hero.Id;

            int FreePlace(int[] team) => Array.IndexOf(team, 0, first, row);
        }

        return teams;

        static int Size(int[] team) => team.Count(static hero => hero > 0);
    }

    /// <summary>
    /// The order of ultimates that a client has sent: skills of the team's heroes, or the captain's own. Fights look at it in every
    /// step, so it is no longer than players can make it.
    /// </summary>
    public static List<HeroSkillQueue> SkillQueue(Player player, string text, List<(int Slot, int Id)> team, int captainSkill) =>
    [
        .. AAvatarCommon.StringToSkillQueue(text)
            .Where(entry => entry.type == (int)CharacterType.TeamCharacter ? entry.skillID == captainSkill : team.Exists(hero => hero.Id == entry.heroID))
            .Take(PackedText.Int(player.Tables.BattleConfig.GetElement(LongestQueueRow)?.Value)),
    ];

    static void SetHeroQueue(Player player, CGSetHeroQueueRequest request, GCSetHeroQueueResult answer)
    {
        var avatar = player.Avatar;
        answer.queueType = request.queueType;
        if (!IsQueue(request.queueType) || ExploreCommands.Queues.Contains(request.queueType))
            return;

        var team = Team(request.heroes, hero => request.queueType == InitValueDefs.RealtimeBattleHeroQueueType ? Hall.IsAllowed(player, hero) : player.Heroes.ContainsKey(hero));
        var taken = team.Select(static hero => hero.Id).ToHashSet();
        for (var slot = 0; slot < ParamNameDefs.HeroSlotCount; slot++)
        {
            var hero = team.Find(hero => hero.Slot == slot).Id;
            answer.heroes.Add(hero);
            avatar.OnSetHeroContentIDFromSlot(slot, hero, request.queueType);
        }

        // Three teams that fight together share nobody: whoever comes into one leaves the others.
        if (Trio.Contains(request.queueType))
            foreach (var (queue, slot) in Trio.Where(queue => queue != request.queueType).SelectMany(queue => Enumerable.Range(0, ParamNameDefs.HeroSlotCount).Select(slot => (queue, slot))))
                if (taken.Contains(avatar.OnGetHeroQueue(queue)[slot]))
                    avatar.OnSetHeroContentIDFromSlot(slot, 0, queue);

        SetSkills(player, request.queueType, team, request.superSkillID, request.heroesSkillsQueue);
    }

    /// <summary>Sets what the captain casts in a line-up, and the order of ultimates.</summary>
    public static void SetSkills(Player player, int queueType, List<(int Slot, int Id)> team, int superSkill, string skillQueue)
    {
        var captainSkill = player.Knows(superSkill) ? superSkill : 0;
        player.Avatar.SetSuperSkillID(queueType, captainSkill);
        player.Avatar.SetHeroesSkillsQueue(queueType, AAvatarCommon.HeroSkillQueueToString(SkillQueue(player, skillQueue, team, captainSkill)));
    }

    static void CommonRefreshCount(GameWorld world, Player player, CGCommonRefreshCountRequest request, GCCommonRefreshCountResult answer)
    {
        var avatar = player.Avatar;
        answer.eType = request.eType;
        answer.bSuccess = request.eType == CGCommonRefreshCountRequest.EType.ConditionIDs && avatar.DailyRefreshConditionIDsCount < avatar.vipData.TowerSkillChangeCount
            && player.Pay(world.Rules.Items.GetRefreshTicketID(), 1);
        if (!answer.bSuccess)
            return;
        avatar.DailyRefreshConditionIDsCount++;
        Renewal.DrawConditions(avatar);
    }

    static void EnableHeroSkillQueue(Player player, CGEnableHeroSkillQueueRequest request, GCEnableHeroSkillQueueResult answer)
    {
        var avatar = player.Avatar;
        answer.queueType = request.queueType;
        if (!IsQueue(request.queueType))
            return;
        var queue = AAvatarCommon.HeroSkillQueueToString(avatar.GetHeroesSkillsQueue(request.queueType));

        // The text is the switch as well: "1" says that an empty queue is on.
        var text = !request.bEnable ? "" : queue.Length > 0 ? queue : "1";
        avatar.SetHeroesSkillsQueue(request.queueType, text);
        avatar.SetHeroSkillQueueEnabled(request.queueType, request.bEnable);
        (answer.bEnabled, answer.heroSkillQueue) = (request.bEnable, text);
    }

    // The names of parameters are made of this number, so no other may get through.
    static bool IsQueue(int type) => type is >= 0 and < InitValueDefs.HeroSlotType;
}
