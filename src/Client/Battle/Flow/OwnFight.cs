using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Flow;

/// <summary>What a fight starts from that is simulated here.</summary>
/// <param name="Request">With the heroes of side A and everything that concerns both sides; the first wave becomes side B.</param>
public sealed record FightSetup(CGPVPBattleRequest Request, IReadOnlyList<List<HeroInfo>> Waves)
{
    /// <summary>The player's other teams, who take over one after the other when the one before has fallen.</summary>
    public IReadOnlyList<Reserve> Reserves { get; init; } = [];

    /// <summary>Heroes who replace side A with a wave, by its number; those of the first one are in the request.</summary>
    public IReadOnlyDictionary<int, List<HeroInfo>> Guests { get; init; } = new Dictionary<int, List<HeroInfo>>();

    /// <summary>Whoever has not won after so many seconds has lost; 0 for no other limit than that of every wave.</summary>
    public float Limit { get; init; }

    /// <summary>Nobody wins and time never runs out; the player casts for both sides.</summary>
    public bool IsTraining { get; init; }

    /// <summary>Leads to the same fight again.</summary>
    public long? Seed { get; init; }
}

/// <param name="UsesQueue">The team casts in the order of its queue.</param>
public sealed record Reserve(List<HeroInfo> Heroes, List<HeroSkillQueue> Queue, bool UsesQueue);

/// <summary>
/// A fight that this machine decides while it is watched. It takes steps of equal length, so neither frame rate nor speed
/// change who wins.
/// </summary>
public sealed class OwnFight : Fight
{
    const float Step = 1 / 60f;

    readonly FightSetup setup;
    readonly BEX_ScriptMaker maker;
    readonly GCPVPBattleResult teams;
    readonly List<BEXScript_ActionBase> recoveries = [];
    float rest;
    int ultimates, awakenings;
    float combo, bestCombo;
    bool isCombo;

    /// <summary>Belongs on a worker: it works out the attributes of everybody.</summary>
    public OwnFight(FightSetup setup)
    {
        if (setup.Waves.Count == 0 || setup.Request.teamAHeroList.Count == 0)
            throw new InvalidDataException("A fight needs two sides");
        this.setup = setup;
        (Waves, TeamCount) = (setup.Waves.Count, setup.Reserves.Count + 1);
        maker = new(GameTables.Current, setup.Seed) { IsTrain = setup.IsTraining };
        setup.Request.teamBHeroList = setup.Waves[0];
        teams = maker.StartManualInit(setup.Request, BATTLE_TYPE.PVE);
        if (setup.IsTraining)
            maker.timeLeft = float.MaxValue;
        TimeLeft = maker.timeLeft;
    }

    public override GCPVPBattleResult Teams => teams;

    public override IEnumerable<HeroInfo> Coming => setup.Waves.Skip(Wave + 1).SelectMany(static wave => wave);

    public override int Fallen => maker.CountFallen();

    public override CastCount Casts => new(ultimates, awakenings, maker.teamAComboCount, (int)bestCombo);

    public override bool IsAutomatic
    {
        get => maker.isAutoSkill;
        set => maker.isAutoSkill = value;
    }

    public override BEXScript_MpData EnergyOf(BATTLE_SIDE side) => side == BATTLE_SIDE.B ? maker.teamBmp : maker.teamAmp;

    public override BEXScriptCharacter? UnitOf(int character) => maker.GetCharacter(character);

    public override BEXScriptTeamCharacter? CaptainOf(BATTLE_SIDE side) => maker.GetTeam(side)?.Character;

    public override int NextHero => maker.isAutoSkill ? maker.GetTeam(BATTLE_SIDE.A)?.NextEntry?.heroID ?? 0 : 0;

    public override bool Order(int character, SKILL_TYPE skill) => maker.ActSkill(character, skill, -1);

    public override bool OrderTeam(BATTLE_SIDE side, SKILL_TYPE skill) => maker.ActTeamSkill(side, skill, -1);

    /// <summary>Casts any skill at once, as training allows.</summary>
    public bool Release(int character, int skill) => maker.ActiveReleaseSkill(character, skill);

    public override bool Advance(float seconds, Action<BEXScript_ActionBase> show)
    {
        if (recoveries.Count > 0)
        {
            recoveries.ForEach(show);
            recoveries.Clear();
        }

        for (rest += seconds; rest >= Step; rest -= Step)
        {
            var isDecided = maker.ManualDoNext(out _, out _, Step);
            (TimeLeft, TimeElapsed, Winner) = (maker.timeLeft, maker.recordTime, maker.lastWinSide);
            foreach (var record in maker.currentList)
            {
                Count(record);
                show(record);
            }

            if (!isDecided && setup.Limit > 0 && TimeElapsed >= setup.Limit)
                (isDecided, Winner) = (true, maker.lastWinSide = BATTLE_SIDE.B);
            if (!isDecided || setup.IsTraining)
                continue;
            rest = 0;
            return true;
        }

        return false;
    }

    public override bool GoOn()
    {
        if (Winner == BATTLE_SIDE.A && Wave + 1 < Waves)
        {
            Wave++;
            Recover();
            if (setup.Guests.TryGetValue(Wave, out var guests) && guests.Count > 0)
                maker.InitiaLizeEnemyData(guests, BATTLE_SIDE.A, isRemoveAll: true);
            maker.InitiaLizeEnemyData(setup.Waves[Wave], BATTLE_SIDE.B, isRemoveAll: false);
        }
        else if (Winner == BATTLE_SIDE.B && Team < setup.Reserves.Count)
        {
            var next = setup.Reserves[Team++];
            maker.InitiaLizeEnemyData(next.Heroes, BATTLE_SIDE.A, isRemoveAll: false);
            maker.SetSkillQueueData(BATTLE_SIDE.A, next.UsesQueue, next.Queue);
        }
        else
        {
            maker.GetManualFinalData();
            return false;
        }

        TimeLeft = maker.timeLeft;
        return true;
    }

    /// <summary>Fights on by itself while nobody watches.</summary>
    public override void Skip()
    {
        if (setup.IsTraining)
            return;
        IsAutomatic = true;
        do
            while (!Advance(1, static _ => { }))
            {
            }
        while (GoOn());
    }

    /// <summary>Between two waves the living catch their breath.</summary>
    void Recover()
    {
        foreach (var unit in maker.mCharacterHeroList)
        {
            if (unit.IsDead || unit.mData is not { rootOriginSide: BATTLE_SIDE.A, IsPuppet: false } hero)
                continue;
            maker.teamAmp.value += hero.GetAttr(HeroAttr.MpRec);
            var healed = Math.Min(hero.GetAttr(HeroAttr.HpRec), hero.GetAttr(HeroAttr.MaxHp) - hero.hp);
            if (healed < 1)
                continue;
            hero.hp += healed;
            recoveries.Add(new BEXScript_ActionDamage { mCode = { k = BATTLEEX_DAMAGETYPE.B, a = -1, b = unit.mcharId, d = -healed, g = hero.hp, i = true } });
        }
    }

    void Count(BEXScript_ActionBase record)
    {
        switch (record)
        {
            case BEXScript_ActionSuperSkill { mCode: { h: 1, p: (int)BATTLE_SIDE.A } cast }:
                if (cast.z == 2)
                    awakenings++;
                else
                    ultimates++;

                // Whoever casts first opens a combo; it is one as soon as somebody joins in.
                isCombo = cast.c > 0;
                if (!isCombo)
                    combo = 0;
                break;
            case BEXScript_ActionDamage { mCode: { k: not BATTLEEX_DAMAGETYPE.B } blow } when isCombo && blow.d + blow.e > 0 && maker.GetCharacterData(blow.a) is { originSide: BATTLE_SIDE.A }:
                bestCombo = Math.Max(bestCombo, combo += blow.d + blow.e);
                break;
        }
    }
}
