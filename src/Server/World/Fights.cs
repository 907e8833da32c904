using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.World;

/// <summary>Battles of which no side may decide the outcome. The same request and seed give the same battle again, so only these are kept.</summary>
static class Fights
{
    /// <param name="defenceQueue">The defender's line-up, where it is not the same.</param>
    public static CGPVPBattleRequest Prepare(Player attacker, Player defender, int queue, int scene, int? defenceQueue = null)
    {
        var defence = defender.LineUp(defenceQueue ?? queue);
        return new()
        {
            sceneID = scene,
            timeScale = 0.1f,
            avatarIDA = attacker.Id,
            avatarIDB = defender.Id,
            levelA = attacker.Avatar.Level,
            levelB = defender.Avatar.Level,
            teamAHeroList = attacker.DescribeTeam(queue, forBattle: true),
            teamBHeroList = defender.DescribeTeam(defence, forBattle: true),
            teamAHeroSkillQueues = attacker.Avatar.GetHeroesSkillsQueue(queue),
            teamBHeroSkillQueues = defender.Avatar.GetHeroesSkillsQueue(defence),
            enableTeamASkillQueue = attacker.Avatar.IsHeroesSkillsQueueEnabled(queue),
            enableTeamBSkillQueue = defender.Avatar.IsHeroesSkillsQueueEnabled(defence),
            superSkillA = attacker.Avatar.GetSuperSkillID(queue),
            superSkillB = defender.Avatar.GetSuperSkillID(defence),
            superSkillALevel = attacker.UltimateSkills[attacker.Avatar.GetSuperSkillID(queue)]?.skillLevel ?? 1,
            superSkillBLevel = defender.UltimateSkills[defender.Avatar.GetSuperSkillID(defence)]?.skillLevel ?? 1,
        };
    }

    public static GCPVPBattleResult Run(GameTables tables, CGPVPBattleRequest request, long seed) =>
        new BEX_ScriptMaker(tables, seed).StartMakeScript(request, 1, BATTLE_TYPE.PVP);

    /// <summary>The heroes of a side who did not see the end.</summary>
    public static List<int> Fallen(List<HeroInfo> team) => [.. team.Where(hero => hero.lastHp < 1).Select(hero => hero.contentID)];
}
