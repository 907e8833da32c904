using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Battle.Skills;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Flow;

/// <summary>A fight that is decided elsewhere. Records say now and then what energy both teams have and what their captains cast; in between both are counted on here.</summary>
public abstract class ToldFight : Fight
{
    /// <summary>Simulates nothing: it knows the captains and what energy both teams have.</summary>
    readonly BEX_ScriptMaker captains = new(GameTables.Current);

    /// <param name="energyA">At the beginning; below 1 for what the tables say.</param>
    protected ToldFight(GCPVPBattleResult fight, BATTLE_TYPE type, int energyA = 0, int energyB = 0)
    {
        TimeLeft = fight.timeLimit;
        captains.StartManualInit(new()
        {
            levelA = fight.levelA, levelB = fight.levelB, mpA = energyA, mpB = energyB,
            superSkillA = fight.superSkillA, superSkillALevel = fight.superSkillALevel, superSkillB = fight.superSkillB, superSkillBLevel = fight.superSkillBLevel,
        }, type);
    }

    public override BEXScript_MpData EnergyOf(BATTLE_SIDE side) => side == BATTLE_SIDE.B ? captains.teamBmp : captains.teamAmp;

    public override BEXScriptTeamCharacter? CaptainOf(BATTLE_SIDE side) => captains.GetTeam(side)?.Character;

    protected BEXScript_SkillData? SkillOf(BATTLE_SIDE side) => CaptainOf(side)?.mData.mSuperSkill;

    /// <summary>Time goes on; not while an ultimate is called out.</summary>
    protected void Rest(float seconds)
    {
        captains.teamAmp.Update(seconds);
        captains.teamBmp.Update(seconds);
        SkillOf(BATTLE_SIDE.A)?.OnUpdate(seconds, seconds);
        SkillOf(BATTLE_SIDE.B)?.OnUpdate(seconds, seconds);
    }

    protected void Note(BEXScript_ActionBase record)
    {
        switch (record)
        {
            case BEXScript_ActionTime { mCode: var time }:
                (TimeLeft, TimeElapsed) = (time.a, time.r);
                break;
            case BEXScript_ActionCP { mCode: var now }:
                var (a, b) = (captains.teamAmp, captains.teamBmp);
                (a.MpvalueMax, a.MpGrowSpeed, a.value) = (now.c, now.e, now.a);
                (b.MpvalueMax, b.MpGrowSpeed, b.value) = (now.d, now.f, now.b);
                break;
            case BEXScript_ActionSuperSkill { mCode: var cast } when cast.h != (int)CharacterType.HeroCharacter:
                SkillOf((BATTLE_SIDE)cast.p)?.ActSkill();
                break;
        }
    }
}
