using Server.Commands;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.World;

/// <summary>
/// Who guards the way into the next bracket: the shadow of whoever has passed last, with the team of that day. One that has
/// held often enough earns its owner a prize, and the neighbour on the first rank takes over again.
/// </summary>
sealed class Guards(GameWorld world)
{
    /// <summary>Null while the player on the first rank guards in person.</summary>
    public Shadow? this[EBracket bracket]
    {
        get => world.Store.FindGuard((int)bracket) is var (defences, fight) ? new(defences, CGPVPBattleRequest.Decode(fight)) : null;
    }

    /// <param name="fight">The one that the player has won against the last guard.</param>
    public void Pass(EBracket bracket, CGPVPBattleRequest fight) => world.Store.SaveGuard((int)bracket, 0, fight.DoWrite());

    public void Hold(EBracket bracket)
    {
        if (this[bracket] is not { } shadow)
            return;
        var prize = world.Rules.Tables.BracketDefendReward.FirstOrDefault(row => row.Bracket == (int)bracket);
        if (prize is null || shadow.Defences + 1 < prize.TimesDefend)
        {
            world.Store.SaveGuard((int)bracket, shadow.Defences + 1, shadow.Fight.DoWrite());
            return;
        }

        MailCommands.Send(world.Touch(shadow.Owner), prize.Title, prize.Desc, prize.Rewards);
        world.Store.RemoveGuard((int)bracket);
    }

    /// <param name="Fight">Its first side is the guard.</param>
    public sealed record Shadow(int Defences, CGPVPBattleRequest Fight)
    {
        public string Owner => Fight.avatarIDA;

        /// <summary>Takes the place of the defending side.</summary>
        public void Defend(CGPVPBattleRequest battle)
        {
            (battle.avatarIDB, battle.levelB, battle.teamBHeroList) = (Fight.avatarIDA, Fight.levelA, Fight.teamAHeroList);
            (battle.teamBHeroSkillQueues, battle.enableTeamBSkillQueue) = (Fight.teamAHeroSkillQueues, Fight.enableTeamASkillQueue);
            (battle.superSkillB, battle.superSkillBLevel) = (Fight.superSkillA, Fight.superSkillALevel);
        }
    }
}
