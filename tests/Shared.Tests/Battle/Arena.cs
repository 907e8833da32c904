/*
 * Sets up small battles whose numbers a test can work out by hand. A caller fills the skill and
 * buff tables in the initializer, chains Add for the units and calls Start, which joins those
 * tables with two real ones and creates Maker. The indexer, Steps and Give work through Maker, so
 * they need Start first.
 */
using System.Globalization;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Shared.Tests.Battle;

/// <summary>A battle of plain units with the attributes that a case needs, and a few skills and buffs of its own.</summary>
sealed class Arena
{
    /// <summary>
    /// Start hands these lists to the request, so its callback finds the added units there in the
    /// order of the Add calls.
    /// </summary>
    readonly List<HeroInfo> a = [], b = [];

    public ZOR_Table_SkillBase Skills { get; init; } = [];
    public ZOR_Table_SkillEffect Effects { get; init; } = [];
    public ZOR_Table_SkillBuff Buffs { get; init; } = [];
    public bool Training { get; init; }
    public BATTLE_TYPE Type { get; init; } = BATTLE_TYPE.PVE;

    /// <summary>
    /// Null until Start has run.
    /// </summary>
    public BEX_ScriptMaker Maker { get; private set; } = null!;

    public BEXScriptCharacter this[int character] => Maker.GetCharacter(character)!;

    /// <summary>Adds a unit, all of 1000 HP, hitting always and hurting nobody unless told otherwise.</summary>
    public Arena Add(BATTLE_SIDE side, int slot, int[]? skills = null, int school = 1, params (HeroAttr Attribute, float Value)[] attributes)
    {
        (HeroAttr, float)[] plain = [(HeroAttr.MaxHp, 1000), (HeroAttr.Hit, 200), (HeroAttr.AtkSpd, 1), (HeroAttr.MoveSpd, 2), (HeroAttr.CombatSpeed, 1)];
        (side == BATTLE_SIDE.A ? a : b).Add(new()
        {
            contentID = school, level = 1, loc = slot, lastHp = -1,
            lParams = [.. plain.Concat(attributes).Select(pair => new ParamUpdate { paramHash = (int)pair.Item1, paramValue = pair.Item2.ToString(CultureInfo.InvariantCulture) })],
            lSkills = [.. (skills ?? []).Select(id => new SkillInfo { skillID = id, skillLevel = 1 })],
        });
        // The attributes of the case follow the plain ones in lParams, and the last entry of a
        // repeated attribute counts, so a case can override a plain value.
        return this;
    }

    /// <summary>
    /// The change callback runs on the finished request before the battle reads it, the last chance
    /// to set energy or skill queues.
    /// </summary>
    public Arena Start(Action<CGPVPBattleRequest>? change = null)
    {
        // A scale of 1 keeps attribute values as written, and the rows 1 to 16 bound the schools
        // that Add can use.
        var tables = new GameTables
        {
            BattleConfig = Content.Tables.BattleConfig,
            ExpData = Content.Tables.ExpData,
            HeroAttrType = [.. Enum.GetValues<HeroAttr>().Select(attribute => new ZOR_Data_HeroAttrType { Id = (int)attribute, NumberScale = 1 })],
            HeroBase = [.. Enumerable.Range(1, 16).Select(school => new ZOR_Data_HeroBase { Id = school, RoleType = school, StationType = 1, AttackRange = 40 })],
            SkillBase = Skills,
            SkillEffect = Effects,
            SkillBuff = Buffs,
        };
        var request = new CGPVPBattleRequest { timeScale = 0.1f, teamAHeroList = a, teamBHeroList = b };
        change?.Invoke(request);
        Maker = new(tables, 1) { IsTrain = Training };
        Maker.StartManualInit(request, Type);
        return this;
    }

    /// <summary>
    /// Rounding keeps float error from losing a tick: 0.5 gives 5 ticks of 0.1. The result of
    /// ManualDoNext is dropped, so ticking goes on even when the battle has ended.
    /// </summary>
    public Arena Steps(float seconds)
    {
        for (var i = 0; i < MathF.Round(seconds * 10); i++)
            Maker.ManualDoNext(out _, out _, 0.1f);
        return this;
    }

    /// <summary>
    /// Without a giver the target gives the buff to itself, which matters for revivals, where the
    /// giver decides the side.
    /// </summary>
    public void Give(int target, int buff, int giver = -1) =>
        this[target].AddBuff(Maker.Tables.FindBuff(buff)!, 1, 1, this[giver < 0 ? target : giver]);
}
