using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;
using EType = Shared.Net.Packets.CGRefreshTowerRequest.EType;

namespace Server.Commands;

/// <summary>
/// The tower is climbed floor by floor, and only three stars clear one. Who waits there follows from player, floor and
/// month, unless a ticket has brought others: those are stored and stay until the floor is won.
/// </summary>
static class TowerCommands
{
    const int ThreeStars = 3;
    const int OfferedHandicaps = 2;

    // Nobody takes longer for a floor than its battle can last.
    const int LongestBattle = 600;

    /// <summary>Scores on the tower's board count up to here within a month. Stored worlds hold them.</summary>
    public const int ScoresOfMonth = 1000;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGGetTowerInfoRequest, GCGetTowerInfoResult>((player, _, answer) => (answer.debuffs, answer.monsters) = (Handicaps(player), Monsters(player)));
        on.On<CGRefreshTowerRequest, GCRefreshTowerResult>((player, request, answer) => RefreshTower(world, player, request, answer));
        on.On<CGEnterTowerRequest, GCEnterTowerResult>((player, request, answer) => EnterTower(world, player, request, answer));
        on.On<CGEndTowersRequest, GCEndTowersResult>(EndTowers);
    }

    static void RefreshTower(GameWorld world, Player player, CGRefreshTowerRequest request, GCRefreshTowerResult answer)
    {
        answer.eType = request.eType;
        var avatar = player.Avatar;
        var (counter, limit) = request.eType == EType.Monsters
            ? (ParamNameDefs.TowerRefreshMonsterCount, avatar.vipData.TowerEnemyChangeCount)
            : (ParamNameDefs.TowerRefreshDebuffCount, avatar.vipData.TowerSkillChangeCount);

        // Nobody climbs to them while the tower is closed, and the next month brings others.
        if (NextFloor(player) is { } floor && Openings.IsTowerOpen(world.Rules.Clock.Now) && avatar.GetIntParamValue(counter) < limit && player.Pay(world.Rules.Items.GetRefreshTicketID(), 1))
        {
            player.Limit(counter, limit);
            if (request.eType == EType.Monsters)
                avatar.lTowerMonsters = Opponents.Draw(player.Tables, floor.Level, world.Random);
            else
                avatar.lTowerDebuffs = Opponents.DrawHandicaps(player.Tables, OfferedHandicaps, world.Random, Handicaps(player));
        }

        answer.lResult = request.eType == EType.Monsters ? Monsters(player) : Handicaps(player);
    }

    static void EnterTower(GameWorld world, Player player, CGEnterTowerRequest request, GCEnterTowerResult answer)
    {
        if (NextFloor(player) is not { } floor || !player.Avatar.IsBuilt(BuildingType.Tower) || !Openings.IsTowerOpen(world.Rules.Clock.Now)
            || !player.Avatar.OnGetHeroQueue(InitValueDefs.TowerHeroQueueType).Exists(player.Heroes.ContainsKey))
            return;
        var offered = Handicaps(player);
        answer.debuff = offered.Contains(request.debuff) ? request.debuff : offered.FirstOrDefault();
        answer.monsters = Monsters(player);
        player.Begin(BattleMode.Tower, floor.ID, Rewards.List(floor.rewards), []);
    }

    static void EndTowers(Player player, CGEndTowersRequest request, GCEndTowersResult answer)
    {
        var avatar = player.Avatar;
        answer.id = player.Battles[(int)BattleMode.Tower]?.id ?? 0;
        player.End(BattleMode.Tower, answer.id, request.star >= ThreeStars, battle =>
        {
            player.Grant(battle.rewards);

            // The tower of last month has been taken down.
            if (battle.id != avatar.TowerFloor + 1)
                return;
            avatar.TowerFloor = battle.id;
            avatar.lTowerMonsters = avatar.lTowerDebuffs = [];
            avatar.TowerFloorScore = FirstScore(avatar.Rules.Clock) + battle.id;
            avatar.TowerCostTime += Math.Clamp(request.costTime, 1, LongestBattle);
            avatar.TowerMaxCombo = Math.Max(avatar.TowerMaxCombo, request.maxComboDamage);
        });
    }

    /// <summary>Where the scores of this month begin. Whoever stays away keeps that of an earlier tower, which counts no more.</summary>
    public static int FirstScore(GameClock clock) => (clock.Now.Year * 100 + clock.Now.Month) * ScoresOfMonth;

    static ZOR_Data_Tower? NextFloor(Player player) => player.Tables.Tower.GetElement(player.Avatar.TowerFloor + 1);

    static List<int> Monsters(Player player) => NextFloor(player) is not { } floor ? []
        : player.Avatar.lTowerMonsters is { Count: > 0 } called ? called
        : Opponents.Draw(player.Tables, floor.Level, player.DrawFor(floor.ID, player.Avatar.Rules.Clock.NowMonth));

    static List<int> Handicaps(Player player) => player.Avatar.lTowerDebuffs is { Count: > 0 } called ? called
        : Opponents.DrawHandicaps(player.Tables, OfferedHandicaps, player.DrawFor(-player.Avatar.TowerFloor - 1, player.Avatar.Rules.Clock.NowMonth));
}
