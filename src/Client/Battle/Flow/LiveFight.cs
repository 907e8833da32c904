using Client.Api;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;

namespace Client.Battle.Flow;

/// <summary>A fight that happens on the server while it is watched. The orders of both players go there.</summary>
public sealed class LiveFight : ToldFight
{
    // In steps. One in reserve bridges what the network takes at times, and whoever is late hurries. What was missed altogether
    // is not worth watching.
    const int Reserve = 1, Late = 3, Missed = 20;
    const float Hurry = 1.5f;

    readonly LiveRecords records;
    readonly HashSet<int> fallen = [];
    readonly Action<BEXScript_ActionBase> follow;
    readonly float step;
    Action<BEXScript_ActionBase> show = static _ => { };
    float rest;
    bool isReady, isFlowing;

    public LiveFight(LiveRecords records) : base(records.Start, BATTLE_TYPE.REALTIMEPVP, records.Start.mpA, records.Start.mpB) =>
        (this.records, follow, step) = (records, Follow, StepOf(records.Start));

    public override GCPVPBattleResult Teams => records.Start;

    public override int Fallen => Teams.heroAInit.Count(hero => fallen.Contains(hero.charid));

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
            case BEXScript_ActionTime { mCode.r: var now } when now > TimeElapsed:
                Rest(step);
                break;
            case BEXScript_ActionDie { mCode: var death }:
                fallen.Add(death.a);
                break;
            case BEXScript_ActionResurrection { mCode: var revival }:
                fallen.Remove(revival.a);
                break;
        }

        Note(record);
        show(record);
    }
}
