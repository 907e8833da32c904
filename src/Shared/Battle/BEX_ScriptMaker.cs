using Shared.Battle.Characters;
using Shared.Battle.Field;
using Shared.Battle.Script;
using Shared.Battle.Skills;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Shared.Battle;

/// <summary>
/// Simulates one battle. Tables, request and seed decide everything, so the same ones give the same script on every
/// machine. One thread at a time may use a simulator; several simulators share nothing that changes.
/// </summary>
public sealed partial class BEX_ScriptMaker
{
    /// <summary>Damage factor and energy discount by place in a combo; the last entry serves all later places.</summary>
    static readonly float[] comboSkillLevel = [1, 1.12f, 1.24f, 1.6f, 2.45f];
    static readonly float[] comboSkillMp = [0, 0.05f, 0.1f, 0.25f, 0.6f];

    const int UsualRecords = 4096;

    readonly List<BEXScript_ActionBase> allActionList = [];
    readonly BEXScript_ActionTime stepClock = new();
    readonly int[] focusOrder, resurrectionHeroPos;

    BattleTeam teamA, teamB;
    BEXScriptTeamCharacter? teamAOverallCharacter;
    GCPVPBattleResult finalData = new();
    int charIdCount;

    /// <param name="seed">Leads to the same battle again; chosen by chance when absent.</param>
    public BEX_ScriptMaker(GameTables tables, long? seed = null)
    {
        Tables = BattleTables.Of(tables);
        waitingOrder = Comparer<WaitingSkill>.Create(CompareWaiting);
        Random = seed is { } given ? new(given) : new();
        SoundRandom = new(Random.Seed);
        mTableConfig = BEXScript_TableConfig.Read(Tables);
        Field = new(mTableConfig.worldGridSize);
        focusOrder = Tables.List(19);
        resurrectionHeroPos = Tables.List(20);
        teamA = new(BATTLE_SIDE.A, new(0, 0, 1, 0), [], false);
        teamB = new(BATTLE_SIDE.B, new(0, 0, 1, 0), [], false);
    }

    public BattleTables Tables { get; }
    public SeededRandom Random { get; }

    /// <summary>Picks among the sounds of an effect, apart, so that sounds in the tables change no fight.</summary>
    internal SeededRandom SoundRandom { get; }

    public BEXScript_TableConfig mTableConfig { get; }
    public BEXScript_EffectManager mEffectManager { get; } = new();

    /// <summary>Who stands where.</summary>
    public BEXScript_Table Field { get; private set; }

    public BATTLE_STYLE style { get; private set; }
    public BATTLE_TYPE battletype { get; private set; } = BATTLE_TYPE.PVE;

    /// <summary>A training battle; to be set before the battle is set up.</summary>
    public bool IsTrain { get; set; }

    /// <summary>Lets side A cast its ultimates by itself in a step-by-step battle.</summary>
    public bool isAutoSkill { get; set; }

    /// <summary>The same for side B of a real-time battle.</summary>
    public bool realTimeisAutoSkill { get; set; }

    /// <summary>
    /// Keeps every record of a step-by-step battle for <see cref="ActionText"/>. Without it only those of the last step
    /// exist, and a quiet step makes no garbage.
    /// </summary>
    public bool KeepsScript { get; set; }

    /// <summary>The simulator's own copy of the request.</summary>
    public CGPVPBattleRequest? mData { get; private set; }

    /// <summary>The records of the last step, or of a whole battle all of them.</summary>
    public List<BEXScript_ActionBase> currentList { get; } = [];

    /// <summary>All units, heroes and summoned ones, in the order of their creation.</summary>
    public List<BEXScriptCharacter> mCharacterHeroList { get; } = [];

    /// <summary>The same units by character id.</summary>
    public Dictionary<int, BEXScriptCharacter> mCharacterList { get; } = [];

    /// <summary>Can be set by whoever leads a battle through several waves.</summary>
    public float timeLeft { get; set; } = 150;
    public float recordTime { get; private set; }
    public int timeStamp { get; private set; }

    /// <summary>Can be set where a rule of the mode ends the battle.</summary>
    public BATTLE_SIDE lastWinSide { get; set; }

    public int sceneId => mData?.sceneID ?? -1;
    public float TimeLimit => mData?.timeLimit ?? 0;

    /// <summary>Seconds in a step of a whole battle, and the tolerance with which actions end.</summary>
    public float TimeScale => mData is { timeScale: > 0 and var step } ? step : 0.1f;

    public BEXScript_MpData teamAmp => teamA.Energy;
    public BEXScript_MpData teamBmp => teamB.Energy;
    public int teamAFocus => teamA.Focus;
    public int teamBFocus => teamB.Focus;
    public List<int> teamAComBoLevel => teamA.Combo;
    public Dictionary<int, int> teamAComboCount => teamA.ComboCount;

    public static float GetComBoSkillLevel(int level) => comboSkillLevel[Math.Clamp(level, 0, comboSkillLevel.Length - 1)];

    public static float GetComBoSkillMp(int level) => comboSkillMp[Math.Clamp(level, 0, comboSkillMp.Length - 1)];

    /// <summary>Runs a battle to its end and returns its result with the script as text, ready to be sent.</summary>
    /// <param name="enemyHpMulti">Raises the HP with which side B may be reported.</param>
    public GCPVPBattleResult StartMakeScript(CGPVPBattleRequest data, int enemyHpMulti, BATTLE_TYPE type)
    {
        var result = RunBattle(data, enemyHpMulti, type);
        result.actions = ActionText();
        return result;
    }

    /// <summary>Runs a battle to its end; the records stay in <see cref="currentList"/>, the result bears no text.</summary>
    public GCPVPBattleResult RunBattle(CGPVPBattleRequest data, int enemyHpMulti, BATTLE_TYPE type)
    {
        (style, battletype) = (BATTLE_STYLE.AUTO, type);
        InitiaLizeData(data);
        currentList.EnsureCapacity(UsualRecords);
        while (timeLeft > 0)
        {
            timeLeft -= TimeScale;
            recordTime += TimeScale;
            BeginStep(TimeScale);
            if (!CheckIsFinish())
                UpdateAI(TimeScale);
            else if (mEffectManager.IsIdle)
                break;

            UpdateBuff(TimeScale);
            UpdateEffect(TimeScale);
        }

        SynchroMpData();
        DecideTimeOut();
        FillResult(enemyHpMulti);
        return finalData;
    }

    /// <summary>The script so far as JSON text.</summary>
    public string ActionText() => BattleScript.Write(style == BATTLE_STYLE.AUTO ? currentList : allActionList);

    public void AddAction(BEXScript_ActionBase newaction)
    {
        newaction.t = timeStamp;
        currentList.Add(newaction);
        if (KeepsScript && style == BATTLE_STYLE.MANUAL)
            allActionList.Add(newaction);
    }

    public BEXScriptCharacter? GetCharacter(int id) => mCharacterList.GetValueOrDefault(id);

    public BEXScriptCharacterData? GetCharacterData(int id) => GetCharacter(id)?.mData;

    public BattleTeam? GetTeam(BATTLE_SIDE side) => side switch { BATTLE_SIDE.A => teamA, BATTLE_SIDE.B => teamB, _ => null };

    /// <summary>Whether anybody is left to fight against.</summary>
    public bool GetIsCanAttackEnumy(BEXScriptCharacterData character)
    {
        var side = character.currentSide;
        foreach (var other in mCharacterHeroList)
            if (other.mData != character && other.mData.originSide != side && !other.IsDead)
                return true;
        return false;
    }

    /// <summary>Writes down the energy of both teams.</summary>
    public void SynchroMpData() => AddAction(new BEXScript_ActionCP
    {
        mCode =
        {
            a = teamAmp.value, b = teamBmp.value, c = teamAmp.MpvalueMax, d = teamBmp.MpvalueMax, e = teamAmp.MpGrowSpeed, f = teamBmp.MpGrowSpeed,
        },
    });

    /// <summary>
    /// Decides the battle once a side has nobody left. When both fall in the same step, side B wins; whom the last
    /// projectiles strike down after that changes nothing.
    /// </summary>
    public bool CheckIsFinish()
    {
        var (aliveA, aliveB) = (false, false);
        foreach (var unit in mCharacterHeroList)
        {
            if (unit.IsDead)
                continue;
            aliveA |= unit.mData.originSide == BATTLE_SIDE.A;
            aliveB |= unit.mData.originSide == BATTLE_SIDE.B;
        }

        if (mCharacterHeroList.Count == 0 || (aliveA && aliveB))
        {
            lastWinSide = BATTLE_SIDE.NONE;
            return false;
        }

        if (aliveA || aliveB || lastWinSide == BATTLE_SIDE.NONE)
            lastWinSide = aliveA ? BATTLE_SIDE.A : BATTLE_SIDE.B;
        return true;
    }

    /// <summary>Who is ahead when the time of a real-time battle is up: fewer fallen heroes, then less HP lost.</summary>
    public BATTLE_SIDE CheckRealTimeResult()
    {
        var (a, b) = (Losses(BATTLE_SIDE.A), Losses(BATTLE_SIDE.B));
        return a == b ? BATTLE_SIDE.NONE : a.CompareTo(b) < 0 ? BATTLE_SIDE.A : BATTLE_SIDE.B;

        (int Fallen, float LostHp) Losses(BATTLE_SIDE side)
        {
            var heroes = HeroesOf(side).ToList();
            return (heroes.Count(hero => hero.IsDead), heroes.Where(hero => !hero.IsDead).Sum(hero => hero.mData.GetAttr(HeroAttr.MaxHp) - hero.mData.hp));
        }
    }

    /// <summary>Heroes of side A who have fallen or changed sides; summoned ones do not count.</summary>
    public int CountFallen() => mCharacterHeroList.Count(static unit =>
        unit.mData is { rootOriginSide: BATTLE_SIDE.A, heroType: not BattleHeroType.Summoned } && (unit.IsDead || unit.mData.IsPuppet));

    /// <summary>Chooses anew whom each team's enemies aim at first, where that hero has fallen.</summary>
    public void RefreshFocusHero()
    {
        RefreshFocusHero(teamA);
        RefreshFocusHero(teamB);
    }

    internal void RefreshTeamHeroDeath(BATTLE_SIDE side)
    {
        foreach (var unit in mCharacterHeroList)
            if (unit.mData.rootOriginSide == side && !unit.IsDead)
                unit.OnAllyFallen();
    }

    internal void RefreshBuffFocus(BEXScriptCharacterData unit, bool draws)
    {
        if (GetTeam(unit.originSide) is not { BuffFocus: var slots } || slots.Contains(unit.loc) == draws)
            return;
        if (draws)
            slots.Add(unit.loc);
        else
            slots.Remove(unit.loc);
        RefreshFocusHero();
    }

    /// <summary>A buff gives energy to the team of its holder, or takes it.</summary>
    internal void ChangeEnergy(BEXScriptCharacterData holder, int buff, int change)
    {
        holder.MPData?.IncreaseSkillPoint(change);
        AddAction(new BEXScript_ActionSideBuff { mCode = { i = buff, a = (int)holder.currentSide, l = change } });
    }

    /// <summary>The first slot free for a unit that a side calls or raises, or -1.</summary>
    public int GetResurrectionPos(BATTLE_SIDE side)
    {
        foreach (var slot in resurrectionHeroPos)
            if (!mCharacterHeroList.Exists(unit => !unit.IsDead && unit.mData.originSide == side && unit.mData.IsPuppet && unit.mData.loc == slot))
                return slot;
        return -1;
    }

    internal BEXScriptCharacter AddSummonHero(BEXScriptCharacterData data, Int2 grid)
    {
        data.charID = charIdCount++;
        return AddCharacter(data, grid);
    }

    void InitiaLizeData(CGPVPBattleRequest data)
    {
        // The battle writes ids, places and levels into its request, which may serve for another one.
        var request = mData = data.Copy();
        currentList.Clear();
        allActionList.Clear();
        finalData = new();
        charIdCount = 0;
        lastWinSide = BATTLE_SIDE.NONE;
        recordTime = 0;

        // The tables set the clock, and the result must not tell a screen of another one.
        request.timeLimit = timeLeft = Tables.Float(battletype == BATTLE_TYPE.REALTIMEPVP ? 29 : 1);

        request.levelA = ClampLevel(request.levelA);
        request.levelB = ClampLevel(request.levelB);
        teamA = CreateTeam(BATTLE_SIDE.A, request);
        teamB = CreateTeam(BATTLE_SIDE.B, request);
        if (request.teamAStartSkills.Count > 0)
            teamAOverallCharacter = new(this, new BEXScriptChatacterTeamOverallData(this, BATTLE_SIDE.A, request.teamAStartSkills));

        AddHeroes(request.teamAHeroList, BATTLE_SIDE.A);
        AddHeroes(request.teamBHeroList, BATTLE_SIDE.B);
        foreach (var unit in mCharacterHeroList)
            if (!unit.IsDead)
                unit.Initialize();

        BuildCombos();
        RefreshFocusHero();
    }

    void BuildCombos()
    {
        teamA.BuildCombos(mCharacterHeroList);
        teamB.BuildCombos(mCharacterHeroList);
    }

    int ClampLevel(int level) => Math.Max(Math.Min(level, Tables.Game.ExpData.Count - 1), 1);

    BattleTeam CreateTeam(BATTLE_SIDE side, CGPVPBattleRequest request)
    {
        var isA = side == BATTLE_SIDE.A;
        var level = isA ? request.levelA : request.levelB;
        var points = (Tables.Game.ExpData.GetElement(level) ?? throw new InvalidDataException($"ExpData has no level {level}")).MpMaxCount;
        var perPoint = Tables.Float(10);
        var growth = Tables.Float(isA ? 6 : 7);
        var start = isA ? request.mpA : request.mpB;
        float energy = start < 1 ? Tables.Int(isA ? 8 : 9) : start;
        if (IsTrain)
            (energy, growth) = isA ? ((int)perPoint * 5, 60) : (energy, growth * 6);

        var team = new BattleTeam(
            side, new(energy, points, perPoint, growth, this),
            isA ? request.teamAHeroSkillQueues : request.teamBHeroSkillQueues,
            isA ? request.enableTeamASkillQueue : request.enableTeamBSkillQueue);
        var (skill, skillLevel) = isA ? (request.superSkillA, request.superSkillALevel) : (request.superSkillB, request.superSkillBLevel);
        if (Tables.FindSkill(skill) != null)
            team.Character = new(this, new BEXScriptChatacterTeamData(this, side, skill, skillLevel));
        return team;
    }

    void AddHeroes(List<HeroInfo> heroes, BATTLE_SIDE side)
    {
        var initial = side == BATTLE_SIDE.A ? finalData.heroAInit : finalData.heroBInit;
        var buffs = side == BATTLE_SIDE.A ? mData!.teamAEnergySkillBuffIDs : mData!.teamBEnergySkillBuffIDs;
        foreach (var record in heroes)
        {
            var hero = record.Copy();
            hero.charid = charIdCount++;
            var data = new BEXScriptCharacterHeroData(this, hero, side);
            data.energySkillBuffIDs.AddRange(buffs);
            data.Initialize(hero.lastHp);
            var grid = mTableConfig.FormationCell(hero.loc, side);
            if (!Field.InTable(grid))
                throw new ArgumentException($"There is no place {hero.loc} on the field");
            AddCharacter(data, grid);
            hero.rawPosition = data.selfCenterGrid.ToString();
            initial.Add(hero);
        }
    }

    BEXScriptCharacter AddCharacter(BEXScriptCharacterData data, Int2 grid)
    {
        var unit = new BEXScriptCharacter(this, data) { faceDir = data.rootOriginSide == BATTLE_SIDE.A ? FaceDir.Right : FaceDir.Left };
        mCharacterList.Add(data.charID, unit);
        mCharacterHeroList.Add(unit);
        data.selfCenterGrid = grid;
        Field.SetValue(grid, data.charID);
        return unit;
    }

    void RefreshFocusHero(BattleTeam team)
    {
        if (team.BuffFocus.Count > 0)
        {
            team.Focus = -1;
            return;
        }

        if (IsManned(team, team.Focus))
            return;
        team.Focus = -1;
        foreach (var slot in focusOrder)
        {
            if (!IsManned(team, slot))
                continue;
            team.Focus = slot;
            return;
        }
    }

    bool IsManned(BattleTeam team, int slot)
    {
        foreach (var unit in mCharacterHeroList)
            if (unit.mData.loc == slot && unit.mData.originSide == team.Side && !unit.IsDead)
                return true;
        return false;
    }

    /// <summary>Counts the step, notes the time as its first record and lets the pauses run.</summary>
    void BeginStep(float deltaTime)
    {
        timeStamp++;

        // Where only the last step is kept, one record serves for all of them.
        var clock = style == BATTLE_STYLE.MANUAL && !KeepsScript ? stepClock : new();
        clock.mCode = new() { a = timeLeft, r = recordTime };
        AddAction(clock);
        UpdatePauses(teamA, deltaTime);
        UpdatePauses(teamB, deltaTime);
    }

    void UpdateBuff(float deltaTime)
    {
        if (IsComboSkillEffectAct())
            return;
        for (int i = 0, count = mCharacterHeroList.Count; i < count; i++)
            mCharacterHeroList[i].mBuffController.OnUpdate(deltaTime);
    }

    void UpdateEffect(float deltaTime)
    {
        if (!IsComboSkillEffectAct())
            mEffectManager.OnUpdate(deltaTime);
    }

    /// <summary>A wipe-out counts even when the clock ends while its last effects play.</summary>
    void DecideTimeOut()
    {
        if (timeLeft <= 0 && !CheckIsFinish())
            lastWinSide = battletype == BATTLE_TYPE.REALTIMEPVP ? CheckRealTimeResult() : BATTLE_SIDE.NONE;
    }

    IEnumerable<BEXScriptCharacter> HeroesOf(BATTLE_SIDE side) =>
        mCharacterHeroList.Where(unit => unit.mData.rootOriginSide == side && unit.mData.heroType != BattleHeroType.Summoned);

    void FillResult(int enemyHpMulti)
    {
        var request = mData!;
        finalData.sceneID = request.sceneID;
        finalData.timeLeft = MathF.Truncate(timeLeft * 10) / 10;
        finalData.timeLimit = request.timeLimit;
        finalData.timeScale = TimeScale;
        finalData.winSide = (int)lastWinSide;
        finalData.actionTimeCount = timeStamp;
        finalData.mpA = Math.Max(1, (int)teamAmp.value);
        finalData.mpB = Math.Max(1, (int)teamBmp.value);
        (finalData.levelA, finalData.levelB) = (request.levelA, request.levelB);
        (finalData.avatarIDA, finalData.avatarIDB) = (request.avatarIDA, request.avatarIDB);
        (finalData.superSkillA, finalData.superSkillB) = (request.superSkillA, request.superSkillB);
        (finalData.superSkillALevel, finalData.superSkillBLevel) = (request.superSkillALevel, request.superSkillBLevel);
        finalData.finalTeamA = [.. HeroesOf(BATTLE_SIDE.A).Select(hero => FinalRecord(hero, 1))];
        finalData.finalTeamB = [.. HeroesOf(BATTLE_SIDE.B).Select(hero => FinalRecord(hero, enemyHpMulti))];
    }

    /// <summary>A side that was wiped out reports no HP, whatever is left of its heroes on the other side.</summary>
    HeroInfo FinalRecord(BEXScriptCharacter hero, int hpMulti)
    {
        var data = hero.mData;
        var undecided = style == BATTLE_STYLE.MANUAL && lastWinSide == BATTLE_SIDE.NONE;
        var lost = lastWinSide != data.rootOriginSide && timeLeft > 0 && !undecided;
        var maxHp = data.GetAttr(HeroAttr.MaxHp) * hpMulti;
        var hp = Math.Clamp(data.hp, 0, maxHp);
        return new()
        {
            charid = data.charID,
            contentID = data.tableID,
            loc = data.mData!.loc,
            lastHp = lost || hp <= 0 ? 0 : Math.Max(1, (int)hp),
            lParams = BattleUnits.Values([new(HeroAttr.MaxHp, maxHp)]),
            totalOutputDamage = (int)hero.totalOutputDamage,
            lSkills =
            [
                .. new[] { data.mSuperSkill, data.mAwakenSkill }.OfType<BEXScript_SkillData>()
                    .Select(skill => new SkillInfo { skillID = skill.tableID, skillLevel = skill.skillLevel, skillCD = Math.Max(0.01f, skill.coolTime) }),
            ],
        };
    }
}
