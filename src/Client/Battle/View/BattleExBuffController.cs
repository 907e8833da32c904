using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Buffs;
using Shared.Battle.Script;
using Shared.Model;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>
/// The buffs of a fighter as they are seen: signs above his head, the effects of the two most important ones on his body, and
/// his size and colour. One that runs out leaves no record, so a simulator is asked what is left, and without one the same
/// formula counts.
/// </summary>
sealed class BattleExBuffController(BattleExCharacter character)
{
    const int MostEffects = 2;
    const string Shield = "shield_hold_";

    /// <summary>What hangs over the head stays clear of the bar and the small signs there.</summary>
    const string HeadTop = "touding";
    static readonly Vector3 AboveBar = new(0, 96, 0);

    /// <summary>Nobody shrinks to less.</summary>
    const float Smallest = 0.1f;

    readonly List<Buff> buffs = [];

    /// <summary>One that hangs on a bone moves with it, and a shield names what shows when it breaks.</summary>
    readonly List<(int Id, Node Node, Bone? Bone, string AtEnd)> effects = [];

    bool hadFocus;

    /// <summary>Draws the blows of the other side.</summary>
    public bool HasFocus
    {
        get
        {
            foreach (var buff in buffs)
                if ((buff.Row.States & 1 << (int)BATTLE_STATELIMIT.Focus) != 0)
                    return true;
            return false;
        }
    }

    /// <summary>A buff was given, or all of its group were taken away.</summary>
    public void Record(in BEXScript_ActionBuff.CodeClass code)
    {
        if (character.Simulated is not null)
            return;
        if (code.m == 1)
            AddBuff(code);
        else
            DeleteBuff(code.i);
    }

    void DeleteBuff(int group)
    {
        if (buffs.RemoveAll(buff => buff.Row.Group == group) > 0)
            Refresh();
    }

    void AddBuff(in BEXScript_ActionBuff.CodeClass code)
    {
        if (BattleTables.Of(GameTables.Current).FindBuff(code.i) is not { } row)
        {
            character.Stage.Failed(new InvalidDataException($"There is no buff {code.i}"), nameof(BattleExBuffController));
            return;
        }

        if (row is not { Group: not 0, LifeTime.IsSet: true })
            return;
        var old = buffs.Find(buff => buff.Row.Group == row.Group);
        buffs.Remove(old);
        var seconds = row.LifeTime.Value(new() { SkillLevel = code.b * code.l, ProfileLevel = 1 });
        buffs.Add(new(row, null, code.l, seconds, old.Row == row ? Math.Min(old.Count + 1, Math.Max(row.Data.CountMax, 1)) : 1));
        Refresh();
    }

    public void ClearBuff()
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
            ClearBuff();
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
        foreach (var (_, node, slot, _) in effects)
            if (slot is { } bone)
                node.Position = PlaceOn(bone);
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
        Shape();
        if (hadFocus == HasFocus)
            return;
        hadFocus = !hadFocus;
        if (!character.Field.IsOver)
            character.Field.RefreshFocus();
    }

    /// <summary>All that make him grow or shrink count together; he has the colour of the most important one that has any.</summary>
    void Shape()
    {
        var (scale, color) = (Vector2.One, Color.White);
        foreach (var (row, _, _, _, count) in buffs)
        {
            if (row.Data.ModelScale is var grown && !TABLE.IsInvalid(grown))
                scale += new Vector2(grown.field1, grown.field2) * count;
            if (color == Color.White && row.Data.ModelColor is var tint && !TABLE.IsInvalid(tint))
                color = new((int)tint.field1, (int)tint.field2, (int)tint.field3, (int)tint.field4);
        }

        (character.mCharaData.MoreHealth, character.mCharaData.MoreSpeed) = (Sum(HeroAttr.MaxHp_Ratio), Sum(HeroAttr.CombatSpeed));
        character.Reshape(Vector2.Max(scale, new(Smallest)), color);
    }

    /// <summary>By how much all of them together change an attribute.</summary>
    float Sum(HeroAttr attribute)
    {
        var sum = 0f;
        foreach (var (row, _, level, _, count) in buffs)
            sum += row.ChangeOf(attribute, new() { SkillLevel = level, HeroLevel = character.Hero.level, ProfileLevel = 1 }) * count;
        return sum / Math.Max(GameTables.Current.HeroAttrType.GetElement((int)attribute)?.NumberScale ?? 1, 1);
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
            var (id, node, _, atEnd) = effects[i];
            if (most.IndexOf(id) is >= 0 and var place)
            {
                isShown |= 1 << place;
                continue;
            }

            character.Field.Take(node);
            effects.RemoveAt(i);
            if (atEnd != "" && !character.IsDead && !character.Field.IsOver && !character.Field.IsCatchingUp)
                character.Field.Effect(atEnd, character.Before, Middle, 1.06f);
        }

        foreach (var buff in buffs)
            if (most.IndexOf(buff.Row.Id) is >= 0 and var place && (isShown & 1 << place) == 0 && !character.IsDead)
                Show(buff.Row);
    }

    void Show(BuffRow row)
    {
        // A shield has the colour of the skill that gave it.
        var name = SkillLook.FileOf(row.Data.EffectResource);
        Bone? slot = character.Figure is { } figure && figure.HasBone(row.Data.EffectSlot) ? figure.GetBone(row.Data.EffectSlot) : null;
        var isShield = name.StartsWith(Shield, StringComparison.Ordinal);
        if (character.Field.Effect(isShield ? Shield + character.Element : name, character.Before, slot is { } bone ? PlaceOn(bone) : Middle, 1.06f) is { } node)
            effects.Add((row.Id, node, slot, isShield ? $"shield_break_{character.Element}" : ""));
    }

    Vector3 PlaceOn(Bone bone) => character.PlaceOf(bone) + (bone.Name == HeadTop ? AboveBar : Vector3.Zero);

    record struct Buff(BuffRow Row, BEXScript_BuffData? Data, int Level, float Left, int Count)
    {
        public readonly int Priority => Row.Data.Priority is int.MaxValue or int.MinValue ? 0 : Row.Data.Priority;
    }
}
