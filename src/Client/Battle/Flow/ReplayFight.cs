using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Flow;

/// <summary>A fight that was decided elsewhere, shown from its script.</summary>
public sealed class ReplayFight : Fight
{
    const int GrowthA = 6, GrowthB = 7, StartA = 8, StartB = 9, PerPoint = 10;

    readonly GCPVPBattleResult result;
    readonly List<BEXScript_ActionBase> records;
    readonly BEXScript_MpData energyA, energyB;
    readonly Standstill standstill = new();
    readonly float step;
    float rest;
    int tick, next;

    /// <summary>Belongs on a worker: a script is a text of some megabytes.</summary>
    /// <exception cref="InvalidDataException">The script is damaged.</exception>
    public ReplayFight(GCPVPBattleResult result) : this(result, BattleScript.Read(result.actions ?? "")) { }

    /// <param name="records">The script where it need not be read, in the order of its steps.</param>
    public ReplayFight(GCPVPBattleResult result, List<BEXScript_ActionBase> records)
    {
        if (result.heroAInit.Count == 0 || result.heroBInit.Count == 0)
            throw new InvalidDataException("A fight needs two sides");
        (this.result, this.records) = (result, records);
        step = StepOf(result);
        TimeLeft = result.timeLimit;
        energyA = Energy(result.levelA, StartA, GrowthA);
        energyB = Energy(result.levelB, StartB, GrowthB);
    }

    public override GCPVPBattleResult Teams => result;

    public override int Fallen => result.finalTeamA.Count(static hero => hero.lastHp < 1);

    public override BEXScript_MpData EnergyOf(BATTLE_SIDE side) => side == BATTLE_SIDE.B ? energyB : energyA;

    public override bool Advance(float seconds, Action<BEXScript_ActionBase> show)
    {
        for (rest += seconds; rest >= step && next < records.Count; rest -= step)
            ShowStep(show);
        if (next < records.Count)
            return false;
        Skip();
        return true;
    }

    public override void Skip()
    {
        next = records.Count;

        // Where nobody has won, the defence has held.
        Winner = result.winSide == (int)BATTLE_SIDE.A ? BATTLE_SIDE.A : BATTLE_SIDE.B;
    }

    void ShowStep(Action<BEXScript_ActionBase> show)
    {
        tick++;
        standstill.Advance(step);
        if (!standstill.IsOn)
        {
            energyA.Update(step);
            energyB.Update(step);
        }

        for (; next < records.Count && records[next].t <= tick; next++)
        {
            switch (records[next])
            {
                case BEXScript_ActionTime { mCode: var time }:
                    (TimeLeft, TimeElapsed) = (time.a, time.r);
                    break;
                case BEXScript_ActionCP { mCode: var now }:
                    Set(now);
                    break;
                case BEXScript_ActionSuperSkill { mCode: var cast }:
                    standstill.Add(cast);
                    break;
            }

            show(records[next]);
        }
    }

    static BEXScript_MpData Energy(int level, int start, int growth)
    {
        var tables = BattleTables.Of(GameTables.Current);
        return new(tables.Float(start), GameTables.Current.ExpData.GetElement(level)?.MpMaxCount ?? 1, tables.Float(PerPoint), tables.Float(growth));
    }
}
