using Client.Api;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Battle.Skills;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Flow;

/// <summary>A fight that happens on the server while it is watched. The orders of both players go there.</summary>
public sealed class LiveFight : Fight
{
    // In steps. One in reserve bridges what the network takes at times, and whoever is late hurries. What was missed altogether
    // is not worth watching.
    const int Reserve = 1, Late = 3, Missed = 20;
    const float Hurry = 1.5f;

    readonly LiveRecords records;
    readonly BEX_ScriptMaker captains;
    readonly HashSet<int> fallen = [];
    readonly Action<BEXScript_ActionBase> follow;
    readonly float step;
    Action<BEXScript_ActionBase> show = static _ => { };
    float rest;
    bool isReady, isFlowing;

    public LiveFight(LiveRecords records)
    {
        var start = records.Start;
        (this.records, follow, step, TimeLeft) = (records, Follow, StepOf(start), start.timeLimit);

        // Simulates nothing: it knows the captains and what energy both teams have.
        captains = new(GameTables.Current);
        captains.StartManualInit(new()
        {
            levelA = start.levelA, levelB = start.levelB, mpA = start.mpA, mpB = start.mpB,
            superSkillA = start.superSkillA, superSkillALevel = start.superSkillALevel, superSkillB = start.superSkillB, superSkillBLevel = start.superSkillBLevel,
        }, BATTLE_TYPE.REALTIMEPVP);
    }

    public override GCPVPBattleResult Teams => records.Start;

    public override int Fallen => Teams.heroAInit.Count(hero => fallen.Contains(hero.charid));

    public override BEXScript_MpData EnergyOf(BATTLE_SIDE side) => side == BATTLE_SIDE.B ? captains.teamBmp : captains.teamAmp;

    public override BEXScriptTeamCharacter? CaptainOf(BATTLE_SIDE side) => captains.GetTeam(side)?.Character;

    /// <summary>The server decides whether he can, and its records tell.</summary>
    public override bool Order(int character, SKILL_TYPE skill)
    {
        AClientApis.OnRealtimeUseSkill(character, (int)skill);
        return true;
    }

    public override bool OrderTeam(BATTLE_SIDE side, SKILL_TYPE skill)
    {
        AClientApis.OnRealtimeUseTeamSkill(side, (int)skill);
        return SkillOf(side)?.RefreshCanUse(0) == true;
    }

    public override bool Advance(float seconds, Action<BEXScript_ActionBase> show)
    {
        this.show = show;
        if (!isReady)
        {
            isReady = true;
            AClientApis.OnRealtimeReady();
        }

        if (records.Waiting > Missed)
        {
            IsUnseen = true;
            while (records.Waiting > Reserve)
                records.ShowNext(follow);
            IsUnseen = false;
        }

        isFlowing = records.Waiting > (isFlowing ? 0 : Reserve) || records.Loser is not null;
        rest = isFlowing ? rest + seconds * (records.Waiting >= Late ? Hurry : 1) : 0;
        for (; rest >= step && records.Waiting > 0; rest -= step)
            records.ShowNext(follow);
        if (records.Waiting > 0 || records.Loser is not { } loser)
            return false;
        Winner = loser == Teams.avatarIDA ? BATTLE_SIDE.B : BATTLE_SIDE.A;
        Teams.winSide = (int)Winner;
        return true;
    }

    void Follow(BEXScript_ActionBase record)
    {
        switch (record)
        {
            // While an ultimate is called out, time stands still.
            case BEXScript_ActionTime { mCode: var time }:
                if (time.r > TimeElapsed)
                    Rest();
                (TimeLeft, TimeElapsed) = (time.a, time.r);
                break;
            case BEXScript_ActionCP { mCode: var now }:
                Set(now);
                break;
            case BEXScript_ActionSuperSkill { mCode: var cast } when cast.h != (int)CharacterType.HeroCharacter:
                SkillOf((BATTLE_SIDE)cast.p)?.ActSkill();
                break;
            case BEXScript_ActionDie { mCode: var death }:
                fallen.Add(death.a);
                break;
            case BEXScript_ActionResurrection { mCode: var revival }:
                fallen.Remove(revival.a);
                break;
        }

        show(record);
    }

    void Rest()
    {
        captains.teamAmp.Update(step);
        captains.teamBmp.Update(step);
        SkillOf(BATTLE_SIDE.A)?.OnUpdate(step, step);
        SkillOf(BATTLE_SIDE.B)?.OnUpdate(step, step);
    }

    BEXScript_SkillData? SkillOf(BATTLE_SIDE side) => CaptainOf(side)?.mData.mSuperSkill;
}
