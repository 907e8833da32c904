/*
 * Runs a series of battles that a guild's members fight one by one against the same enemies.
 * Entering has three steps: the first checks the player and gathers the battle's input, the
 * function it returns runs the fight, and the last checks again and books the result, because the
 * guild may have changed in between. Progress lives in guild.State: stage is the ID of the last
 * stage won, wounds the health left to each enemy by place, and damages what each member has done.
 * Stage and Enemies rebuild the current opponents from it, Strike moves it on, and ResetGuildLevel
 * clears it for guild gold.
 */
using Server.World;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EResult = Shared.Net.Packets.GCResetGuildLevelResult.EResult;

namespace Server.Commands;

/// <summary>The guild's voyage: enemies too many for one captain. What each member does to them lasts until they have fallen.</summary>
static class GuildVoyage
{
    const int EntriesADay = InitValueDefs.DailyGuildEnterLevelMaxCount, ResetPrice = InitValueDefs.ResetGuildEnterCost;

    /// <param name="Guild">For whom the player has fought.</param>
    /// <param name="Stage">Where the fight took place.</param>
    sealed record Fight(string Guild, int Stage, GCPVPBattleResult Result);

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGGetGuildLevelInfoRequest, GCGetGuildLevelInfoResult>((player, _, answer) => answer.levelInfo = world.Guilds.Of(player) is { } guild ? Describe(world, guild, player) : null);
        on.On<CGResetGuildLevelRequest, GCResetGuildLevelResult>((player, _, answer) => ResetGuildLevel(world, player, answer));
        on.On<CGEnterGuildLevelRequest, GCEnterGuildLevelResult, Fight>(
            (player, request, answer) =>
            {
                (answer.avatarID, answer.eResult) = (player.Id, GCEnterGuildLevelResult.EResult.NotEnoughCount);
                var heroes = HeroCommands.Team(request.heroes, player.Heroes.ContainsKey);
                // The day's entries are only compared here; Limit is asked once the fight is over.
                // A refusal leaves the answer at NotEnoughCount, whatever its reason.
                if (world.Guilds.Of(player) is not { } guild || Stage(world, guild) is not { } row || heroes.Count == 0 || player.Avatar.DailyGuildEnterLevelCount >= EntriesADay)
                    return null;
                var captainSkill = player.Avatar.GetSuperSkillID(InitValueDefs.GuildRaidHeroQueuType);
                // Fallen enemies are left out, and the others start with the health that earlier
                // fights have left them.
                var battle = new CGPVPBattleRequest
                {
                    sceneID = row.BattleSceneId.FirstOrDefault(world.Rules.Tables.SceneList.First().ID), timeLimit = InitValueDefs.PVPRoundSeconds, timeScale = 0.1f,
                    avatarIDA = player.Id, levelA = player.Avatar.Level, levelB = player.Avatar.Level,
                    teamAHeroList = [.. heroes.Select(hero => player.DescribeForBattle(player.Heroes[hero.Id], hero.Slot))],
                    teamBHeroList = Enemies(world, guild, row).FindAll(static enemy => enemy.lastHp > 0),
                    teamAHeroSkillQueues = HeroCommands.SkillQueue(player, request.heroesSkillsQueue, heroes, captainSkill),
                    enableTeamASkillQueue = request.bEnableHeroesSkillsQueue,
                    superSkillA = captainSkill, superSkillALevel = player.UltimateSkills[captainSkill]?.skillLevel ?? 1,
                };
                // Copied to locals so that the fight does not read guild or player while it runs.
                // The guild's id and the stage go into the Fight, for the last step to compare
                // with what holds by then.
                var (tables, seed, home, stage) = (world.Rules.Tables, world.Random.NextInt64(), guild.Id, row.ID);
                return () => new(home, stage, Fights.Run(tables, battle, seed));
            },
            (player, _, answer, fight) =>
            {
                // Meanwhile others may have won the stage, or the player has changed guilds.
                if (world.Guilds.Of(player) is not { } guild || guild.Id != fight.Guild || Stage(world, guild) is not { } row || row.ID != fight.Stage || !player.Limit(ParamNameDefs.DailyGuildEnterLevelCount, EntriesADay))
                    return;
                // Limit stands last in the condition above, so it is not called for a fight whose
                // guild or stage no longer fits.
                answer.eResult = GCEnterGuildLevelResult.EResult.Success;
                answer.results = [fight.Result];
                player.Grant(InitValueDefs.ID_GuildGold, InitValueDefs.GuildEnterLevelCoins);
                // Must come before TellMates, which describes the state that Strike leaves.
                Strike(world, guild, row, player, fight.Result);
                TellMates(world, guild, player);
            });
    }

    static void ResetGuildLevel(GameWorld world, Player player, GCResetGuildLevelResult answer)
    {
        var guild = GuildOffice.Office(world, player);
        // The first reason that fits is given. A voyage counts as not begun only when no stage is
        // won and no enemy is wounded.
        answer.eResult = guild is null ? EResult.LowPriority
            : guild.State.stage == 0 && guild.State.wounds.Count == 0 ? EResult.NoNeed
            : guild.Info.guildGold < ResetPrice ? EResult.NotEnoughGuildGold
            : EResult.Success;
        if (answer.eResult != EResult.Success)
            return;
        guild!.Info.guildGold -= ResetPrice;
        guild.State.stage = 0;
        guild.State.wounds.Clear();
        // Winning a stage leaves the damages alone, so ranks add up over stages until this reset.
        guild.State.damages.Clear();
        answer.levelInfo = Describe(world, guild, player);
    }

    /// <summary>The stage that the guild has reached; after the last one the voyage begins anew.</summary>
    static ZOR_Data_GuildPVEStage? Stage(GameWorld world, Guild guild) =>
        world.Rules.Tables.GuildPVEStage.FirstOrDefault(row => row.ID > guild.State.stage) ?? world.Rules.Tables.GuildPVEStage.FirstOrDefault();

    static List<HeroInfo> Enemies(GameWorld world, Guild guild, ZOR_Data_GuildPVEStage row)
    {
        var units = new BattleUnits(world.Rules.Tables);
        // Bosses come first, then the other enemies. The place in this order is the index into
        // wounds, so changing the order would give wounds to the wrong enemies.
        return [.. row.SceneOneBoosIds.Concat(row.SceneOneEnemyIds).Select((enemy, place) =>
        {
            var unit = units.Monster(enemy.field2, enemy.field1);
            unit.maxHp = (int)BattleUnits.ValueOf(unit, HeroAttr.MaxHp);
            // An empty list of wounds means an untouched stage, where all have full health.
            unit.lastHp = place < guild.State.wounds.Count ? guild.State.wounds[place] : unit.maxHp;
            return unit;
        })];
    }

    /// <summary>
    /// Null only when the table has no stages. Of these fields, myRank alone depends on the player.
    /// </summary>
    static GCGuildLevelInfo? Describe(GameWorld world, Guild guild, Player player)
    {
        if (Stage(world, guild) is not { } row)
            return null;
        var enemies = Enemies(world, guild, row);
        return new()
        {
            levelID = row.ID,
            totalHp = enemies.Sum(static enemy => enemy.maxHp),
            totalLastHp = enemies.Sum(static enemy => enemy.lastHp),
            MVPName = guild.State.damages.MaxBy(static done => done.damage) is { } best ? world.Find(best.avatarID).Avatar.AvatarName : "",
            myRank = RankOf(guild, player.Id),
        };
    }

    /// <summary>1 for whoever has done the most for the voyage, 0 for who has done nothing.</summary>
    static int RankOf(Guild guild, string member) => guild.State.damages.OrderByDescending(static done => done.damage).Select(static done => done.avatarID).ToList().IndexOf(member) + 1;

    /// <summary>Takes note of the wounds; with the last enemy the guild goes on to the next stage.</summary>
    static void Strike(GameWorld world, Guild guild, ZOR_Data_GuildPVEStage row, Player player, GCPVPBattleResult result)
    {
        var state = guild.State;
        var enemies = Enemies(world, guild, row);
        var before = enemies.Sum(static enemy => (long)enemy.lastHp);
        var isWon = result.winSide == (int)BATTLE_SIDE.A;
        // Subtracts the fight's own damage from the present health, which may have dropped
        // meanwhile. An enemy who went from 1,000 to 400 in the fight but now stands at 800 gets
        // 800 - 1,000 + 400 = 200; standing at 300, he would get -300, clamped to 0. The upper
        // bound keeps a fight from healing anyone, and a win fells all.
        foreach (var enemy in enemies.Where(static enemy => enemy.lastHp > 0))
            enemy.lastHp = isWon ? 0 : Math.Clamp(enemy.lastHp - HpOf(result.heroBInit, enemy) + HpOf(result.finalTeamB, enemy), 0, enemy.lastHp);
        // Keeps health left, not damage, and includes the fallen as 0, so that places still match
        // those of Enemies.
        state.wounds = [.. enemies.Select(static enemy => enemy.lastHp)];
        if (state.damages.Find(done => done.avatarID == player.Id) is not { } share)
            state.damages.Add(share = new() { avatarID = player.Id });
        // Credits only what was really taken off: in the case of 300 health left, the member gets
        // 300 and not the 600 of his fight.
        share.damage += before - enemies.Sum(static enemy => (long)enemy.lastHp);
        // Also reached without a won fight, when the damage of several members together fells the
        // last enemy.
        if (enemies.TrueForAll(static enemy => enemy.lastHp < 1))
        {
            guild.Info.guildGold += row.GuildGoldReward;
            // Stage looks for the first row with a higher ID. With IDs 1, 2 and 3, a stored 3
            // finds none, so row 1 comes up again, and winning it stores 1.
            state.stage = row.ID;
            // Otherwise the next stage's enemies would start with the zeros of this one.
            state.wounds.Clear();
            world.Guilds.TellMembers(guild);
        }

        // Others may have wounded the same enemies since the fight began.
        static int HpOf(List<HeroInfo> team, HeroInfo enemy) => Math.Max(team.Find(one => one.loc == enemy.loc)?.lastHp ?? 0, 0);
    }

    /// <summary>Shows the others at once how far the guild has come. Whoever has fought is on the way to the battle, and asks after it.</summary>
    static void TellMates(GameWorld world, Guild guild, Player player)
    {
        // Cannot be null here, as the caller has just found a stage in the same table. It is built
        // once, and only the rank is worked out for each mate.
        var voyage = Describe(world, guild, player)!;
        foreach (var mate in world.Guilds.Members(guild))
            if (mate != player.Id && world.FindOnline(mate) is { HasRoom: true } session)
                session.Push(new GCGetGuildLevelInfoResult { levelInfo = voyage.With(shown => shown.myRank = RankOf(guild, mate)) });
    }
}
