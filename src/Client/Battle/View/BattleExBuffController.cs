using Engine.Drawing.Effects;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Buffs;
using Shared.Battle.Script;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>
/// The buffs of a fighter as they are seen: signs above his head, and the effects of the two most important ones on his body.
/// One that runs out leaves no record, so a simulator is asked what is left, and without one the same formula counts.
/// </summary>
sealed class BattleExBuffController(BattleExCharacter character)
{
    const int MostEffects = 2;
    const string Shield = "shield_hold_";

    /// <summary>What hangs over the head stays clear of the bar and the small signs there.</summary>
    const string HeadTop = "touding";
    static readonly Vector3 AboveBar = new(0, 96, 0);

    readonly List<Buff> buffs = [];

    /// <summary>A shield names what shows when it breaks.</summary>
    readonly List<(int Id, Node Node, string AtEnd)> effects = [];

    /// <summary>A buff was given, or all of its group were taken away.</summary>
    public void Record(in BEXScript_ActionBuff.CodeClass code)
    {
        var tables = BattleTables.Of(GameTables.Current);
        if (code.m != 1)
        {
            var group = code.i;
            if (character.Simulated is null && buffs.RemoveAll(buff => buff.Row.Group == group) > 0)
                Refresh();
            return;
        }

        if (character.Simulated is not null || tables.FindBuff(code.i) is not { Group: not 0, LifeTime.IsSet: true } row)
            return;
        var old = buffs.Find(buff => buff.Row.Group == row.Group);
        buffs.Remove(old);
        var seconds = row.LifeTime.Value(new() { SkillLevel = code.b * code.l, ProfileLevel = 1 });
        buffs.Add(new(row, null, code.l, seconds, old.Row == row ? Math.Min(old.Count + 1, Math.Max(row.Data.CountMax, 1)) : 1));
        Refresh();
    }

    public void Clear()
    {
        if (buffs.Count == 0 && effects.Count == 0)
            return;
        buffs.Clear();
        Refresh();
    }

    /// <param name="delta">Seconds of the fight; none while it waits for an ultimate.</param>
    public void OnUpdate(float delta)
    {
        if (character.IsDead || character.Field.IsOver)
        {
            Clear();
            return;
        }

        if (character.Simulated is { } unit)
        {
            if (!IsSame(unit.mBuffController.Buffs))
            {
                buffs.Clear();
                for (var i = 0; i < unit.mBuffController.Buffs.Count; i++)
                {
                    var data = unit.mBuffController.Buffs[i];
                    buffs.Add(new(data.Row, data, data.level, data.TimeLeft, data.addCount));
                }

                Refresh();
            }
        }
        else
        {
            var ended = false;
            for (var i = buffs.Count - 1; i >= 0; i--)
            {
                buffs[i] = buffs[i] with { Left = buffs[i].Left - delta };
                if (buffs[i].Left >= 0)
                    continue;
                buffs.RemoveAt(i);
                ended = true;
            }

            if (ended)
                Refresh();
        }

        var shown = character.mCharaData.ShownBuffs;
        for (var i = 0; i < shown.Count; i++)
            shown[i] = shown[i] with { Left = buffs[i].Data?.TimeLeft ?? buffs[i].Left };
    }

    Vector3 Middle => character.Heart + new Vector3(0, 16, 0);

    bool IsSame(IReadOnlyList<BEXScript_BuffData> running)
    {
        if (running.Count != buffs.Count)
            return false;
        for (var i = 0; i < running.Count; i++)
        {
            var found = false;
            foreach (var buff in buffs)
                found |= buff.Data == running[i];
            if (!found)
                return false;
        }

        return true;
    }

    void Refresh()
    {
        // The most important first; equal ones stay in the order in which they came.
        for (var i = 1; i < buffs.Count; i++)
        {
            var buff = buffs[i];
            var place = i;
            for (; place > 0 && buff.Priority > buffs[place - 1].Priority; place--)
                buffs[place] = buffs[place - 1];
            buffs[place] = buff;
        }

        var shown = character.mCharaData.ShownBuffs;
        shown.Clear();
        foreach (var buff in buffs)
            shown.Add(new(buff.Row.Id, buff.Level, buff.Left, buff.Count));
        character.mCharaData.BuffChanges++;
        ShowEffects();
    }

    void ShowEffects()
    {
        Span<int> most = stackalloc int[MostEffects];
        var count = 0;
        foreach (var buff in buffs)
            if (count < MostEffects && buff.Row.Data.EffectResource != "")
                most[count++] = buff.Row.Id;
        most = most[..count];

        var isShown = 0;
        for (var i = effects.Count - 1; i >= 0; i--)
        {
            var (id, node, atEnd) = effects[i];
            if (most.IndexOf(id) is >= 0 and var place)
            {
                isShown |= 1 << place;
                continue;
            }

            character.Field.Take(node);
            effects.RemoveAt(i);
            if (atEnd != "" && !character.IsDead && !character.Field.IsOver)
                character.Field.Effect(atEnd, character.Before, Middle, 1.06f);
        }

        foreach (var buff in buffs)
            if (most.IndexOf(buff.Row.Id) is >= 0 and var place && (isShown & 1 << place) == 0 && !character.IsDead)
                Show(buff.Row);
    }

    void Show(BuffRow row)
    {
        var place = row.Data.EffectSlot is { Length: > 0 } bone ? character.PlaceOf(bone) + (bone == HeadTop ? AboveBar : Vector3.Zero) : Middle;

        // A shield has the colour of the skill that gave it.
        var name = SkillLook.FileOf(row.Data.EffectResource);
        var isShield = name.StartsWith(Shield, StringComparison.Ordinal);
        if (character.Field.Effect(isShield ? Shield + character.Element : name, character.Before, place, 1.06f) is { } node)
            effects.Add((row.Id, node, isShield ? $"shield_break_{character.Element}" : ""));
    }

    record struct Buff(BuffRow Row, BEXScript_BuffData? Data, int Level, float Left, int Count)
    {
        public readonly int Priority => Row.Data.Priority is int.MaxValue or int.MinValue ? 0 : Row.Data.Priority;
    }
}
