using System.Globalization;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>Who aims at whom: the marks at the feet, the hero whom the player watches, and where close combat takes place.</summary>
public sealed partial class BattleComponent
{
    const int FocusOrder = 19;

    /// <summary>Places around a victim for those who strike it, nearest first: x as a share of their distance, y in canvas units.</summary>
    static readonly Vector2[] Stances = [new(1, 0), new(-0.95f, 8), new(0.4f, 56), new(0.5f, -50), new(1.62f, 34), new(1.66f, -30)];

    /// <summary>What a fighter needs around him to be seen, half of it.</summary>
    static readonly Vector2 Room = new(86, 48);

    readonly BattleExCharacter?[] focus = new BattleExCharacter?[2];
    readonly Node?[] focusMarks = new Node?[2];
    Node? selectionMark;

    /// <summary>The hero whom the player tapped: his victims and those whom he helps are marked.</summary>
    public BattleExCharacter? Selected { get; private set; }

    /// <summary>Watches a living fighter, or the same one no longer.</summary>
    public void Select(BattleExCharacter character)
    {
        Despawn(ref selectionMark);
        Selected = Selected == character || character.IsDead ? null : character;
        if (Selected is not null)
            selectionMark = Mark("042_xuanzhong_c", character);
    }

    /// <summary>Whom the other side aims at first.</summary>
    public BattleExCharacter? FocusOf(BATTLE_SIDE side) => focus[side == BATTLE_SIDE.A ? 0 : 1] is { IsDead: false } known ? known : null;

    /// <summary>For whom he fights now: whoever is raised by the enemy changes sides.</summary>
    internal BATTLE_SIDE SideOf(BattleExCharacter character) => UnitOf(character.charId)?.mData.originSide ?? character.Side;

    void Raise(in BEXScript_ActionResurrection.CodeClass code)
    {
        if (GetCharacter(code.a) is not { } risen)
            return;
        risen.Resurrection(code.d, code.p);
        if (SideOf(risen) is var side && side != risen.Side)
            GiveBar(risen, side);
    }

    void RefreshFocus()
    {
        for (var side = 0; side < focus.Length; side++)
        {
            var present = FindFocus(side == 0 ? BATTLE_SIDE.A : BATTLE_SIDE.B);
            if (present == focus[side] && focusMarks[side].Exists())
                continue;
            focus[side] = present;
            Despawn(ref focusMarks[side]);
            if (present is not null)
                focusMarks[side] = Mark(side == 0 ? "042_xuanzhong" : "042_xuanzhong_h", present);
        }
    }

    /// <summary>The fight is over: only the fighters themselves remain to be seen.</summary>
    void Unmark()
    {
        barHome.Active = false;
        if (Selected is { } watched)
            Select(watched);
        foreach (ref var mark in focusMarks.AsSpan())
            Despawn(ref mark);
    }

    /// <summary>A hero who draws the enemies goes first, then the order of the tables.</summary>
    BattleExCharacter? FindFocus(BATTLE_SIDE side)
    {
        var team = characters.Values.Where(c => SideOf(c) == side && !c.IsDead).ToList();
        if (team.Count == 0)
            return null;
        if (team.Find(c => fight.UnitOf(c.charId) is { } unit && unit.mMaker.GetTeam(side)?.IsFocus(unit.mData.loc) == true) is { } drawn)
            return drawn;
        var order = GameTables.Current.BattleConfig.GetElement(FocusOrder)?.Value.Split(',') ?? [];
        return team.MinBy(c => Array.IndexOf(order, c.Hero.loc.ToString(CultureInfo.InvariantCulture)) is >= 0 and var place ? place : order.Length);
    }

    /// <summary>Shows what the watched hero has done to somebody.</summary>
    void Aim(BattleExCharacter? attacker, BattleExCharacter victim, float total)
    {
        if (total != 0 && attacker is not null && attacker == Selected)
            Effect(total > 0 ? "043_mubiao_h" : "043_mubiao_l", victim.Before, victim.Heart);
    }

    /// <summary>Whom he has struck last, else the one whom everybody aims at.</summary>
    BattleExCharacter? OpponentOf(BattleExCharacter caster) =>
        caster.Opponent is { IsDead: false } last ? last : FocusOf(caster.Side == BATTLE_SIDE.A ? BATTLE_SIDE.B : BATTLE_SIDE.A);

    /// <summary>A free place around the victim, so that all who strike it can be seen.</summary>
    Vector2 StanceOf(BattleExCharacter caster, BattleExCharacter opponent)
    {
        var goal = opponent.Goal;
        var reach = (caster.Side == BATTLE_SIDE.A ? -1 : 1) * (opponent.Girth + caster.Girth * 0.6f + 78) * Ground.SizeAt(goal.Y);
        var (best, least) = (goal, float.MaxValue);

        // Two who strike each other stay where they have met.
        var apart = caster.Goal - goal;
        if (apart.X / reach is > 0.5f and < 1.3f && Math.Abs(apart.Y) < 56 && IsFree(caster.Goal))
            return caster.Goal;
        for (var i = 0; i < Stances.Length; i++)
        {
            var stance = new Vector2(goal.X + Stances[i].X * reach, Ground.Clamp(goal.Y + Stances[i].Y));
            var cost = Vector2.Distance(stance, caster.Goal) * 0.3f + i * 30 + (IsFree(stance) ? 0 : 1000);
            if (cost < least)
                (best, least) = (stance, cost);
        }

        return best;

        bool IsFree(Vector2 place)
        {
            foreach (var other in characters.Values)
                if (other != caster && other != opponent && !other.IsDead && ((other.Goal - place) / Room).Length() < 1)
                    return false;
            return true;
        }
    }

    Node? Mark(string effect, BattleExCharacter character)
    {
        if (CachePoolManager.Instance.GetModel($"Game/Effect/Battle/{effect}", AssetsType.EffectModel) is not { } mark)
            return null;
        mark.Parent = character.Behind;
        (mark.Position, mark.Scale) = (Vector3.Zero, Vector3.One);
        return mark;
    }

    static void Despawn(ref Node? mark)
    {
        CachePoolManager.Instance.Despawn(mark);
        mark = null;
    }
}
