using Shared.Battle.Characters;
using Shared.Net.Packets;

namespace Shared.Battle;

/// <summary>What the simulator keeps for one side of a battle.</summary>
public sealed class BattleTeam(BATTLE_SIDE side, BEXScript_MpData energy, List<HeroSkillQueue> queue, bool queueEnabled)
{
    readonly Dictionary<int, BEXScriptCharacter> comboCasters = [];
    List<HeroSkillQueue> given = queueEnabled ? queue : [];

    public BATTLE_SIDE Side => side;
    public BEXScript_MpData Energy => energy;

    /// <summary>The caster of the team skill, if the team has one.</summary>
    public BEXScriptTeamCharacter? Character { get; internal set; }

    /// <summary>The order in which the player wants ultimates cast, as far as the present units know them; used round and round.</summary>
    public List<HeroSkillQueue> Queue { get; private set; } = [];

    /// <summary>Without anything in that order everybody casts by themselves.</summary>
    public bool QueueEnabled => Queue.Count > 0;

    /// <summary>Place of the next queue entry.</summary>
    public int SkillIndex { get; private set; }

    public HeroSkillQueue? NextEntry => QueueEnabled ? Queue[SkillIndex %= Queue.Count] : null;

    /// <summary>The skills of the open combo, the opener first.</summary>
    public List<int> Combo { get; } = [];

    /// <summary>Seconds until the open combo closes.</summary>
    public float? ComboWait { get; internal set; }

    /// <summary>Pauses after a combo and after a team skill.</summary>
    public float ComboPause { get; internal set; }
    public float SkillPause { get; internal set; }

    /// <summary>Combos closed so far, by size.</summary>
    public Dictionary<int, int> ComboCount { get; } = new(6);

    /// <summary>Formation slot that enemies aim at first, -1 for none.</summary>
    public int Focus { get; internal set; } = -1;

    /// <summary>Slots of the heroes who draw the enemies' attention by a buff.</summary>
    public List<int> BuffFocus { get; } = [];

    /// <summary>An ultimate or combo is being shown, and the fight waits for it.</summary>
    public bool IsPausing => Combo.Count > 0 || ComboPause > 0 || SkillPause > 0;

    public bool IsFocus(int slot) => slot == Focus || BuffFocus.Contains(slot);

    public void Advance(int entries = 1) => SkillIndex = Queue.Count == 0 ? 0 : (SkillIndex + entries) % Queue.Count;

    public void SetQueue(List<HeroSkillQueue> entries, bool enabled) => given = enabled ? entries : [];

    /// <summary>Leaves out what nobody can cast, and notes who casts the skills of combos.</summary>
    public void BuildCombos(List<BEXScriptCharacter> units)
    {
        comboCasters.Clear();
        Queue = given.FindAll(entry => entry.type == (int)CharacterType.TeamCharacter ? Character is not null : HolderOf(entry) is not null);
        foreach (var entry in Queue)
            if (entry.bCombo > 0 && HolderOf(entry) is { } caster)
                comboCasters.TryAdd(entry.skillID, caster);

        BEXScriptCharacter? HolderOf(HeroSkillQueue entry) => units.Find(unit => unit.mData.rootOriginSide == side && unit.mData.tableID == entry.heroID
            && (unit.mData.mSuperSkill?.tableID == entry.skillID || unit.mData.mAwakenSkill?.tableID == entry.skillID));
    }

    public BEXScriptCharacter? CasterOf(int skill) => comboCasters.GetValueOrDefault(skill);

    /// <summary>Opens a combo or keeps it open for another skill.</summary>
    public void ExtendCombo(int skill, int level)
    {
        ComboWait = level < 1 && ComboWait > 0 ? ComboWait + 2 : 2;
        if (!Combo.Contains(skill))
            Combo.Add(skill);
    }

    /// <summary>Ends the open combo, after which the fight waits for a moment.</summary>
    public void CloseCombo(float pause)
    {
        if (Combo.Count > 0)
            ComboCount[Combo.Count] = ComboCount.GetValueOrDefault(Combo.Count) + 1;
        Combo.Clear();
        ComboWait = null;
        ComboPause = pause;
    }

    /// <summary>Forgets what a new wave cuts short.</summary>
    public void ResetCombo()
    {
        Combo.Clear();
        ComboWait = null;
    }
}
