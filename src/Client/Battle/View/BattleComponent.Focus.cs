using System.Globalization;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Battle.Skills;
using Shared.Tables;
using Shared.Util;

namespace Client.Battle.View;

/// <summary>Who aims at whom: the marks at the feet, the hero whom the player watches, and where close combat takes place.</summary>
public sealed partial class BattleComponent
{
    const int FocusOrder = 19;

    /// <summary>For whose height the arrow is drawn.</summary>
    const float ArrowHeight = 236;

    /// <summary>What the signs above a health bar take, in the units of the figure.</summary>
    const float SignHeight = 38;

    /// <summary>Places around a victim for those who strike it, nearest first: x as a share of their distance, y in canvas units.</summary>
    static readonly Vector2[] Stances =
    [
        new(1, 0), new(0.84f, -88), new(0.84f, 88), new(-0.95f, 0), new(-0.8f, -88), new(-0.8f, 88),
        new(1.3f, -44), new(1.3f, 44), new(-1.3f, -44), new(-1.3f, 44), new(0.6f, -130), new(0.6f, 130), new(-0.6f, -130), new(-0.6f, 130),
        new(1.7f, -44), new(1.7f, 44), new(-1.65f, -44), new(-1.65f, 44),
    ];

    /// <summary>Two fighters who are nearer to each other, to the side and in depth, are in each other's way, however small they are.</summary>
    static readonly Vector2 Closest = new(100, 50);

    const float BarFading = 0.3f;

    /// <summary>Figures stand so far from the picture's edge at least.</summary>
    const float Rim = 96;

    readonly BattleExCharacter?[] focus = new BattleExCharacter?[2];

    /// <summary>He draws the blows himself, and only for a while.</summary>
    readonly bool[] isDrawn = new bool[2];

    /// <summary>At the feet and above the head: of side A, then of side B.</summary>
    readonly Node?[] focusMarks = new Node?[4], selectionMarks = new Node?[2];

    /// <summary>Whose turn it is to look for a better place, and how long until the next one.</summary>
    int turn;
    float untilTurn;

    /// <summary>The hero whom the player tapped: his victims and those whom he helps are marked.</summary>
    public BattleExCharacter? Selected { get; private set; }

    /// <summary>Watches a living fighter, or the same one no longer.</summary>
    public void Select(BattleExCharacter? character)
    {
        Selected = Selected == character || character is { IsDead: true } ? null : character;
        Mark(selectionMarks, "042_xuanzhong_c", "pointer_c", Selected);
    }

    /// <summary>Whom the other side aims at first.</summary>
    public BattleExCharacter? FocusOf(BATTLE_SIDE side) => focus[side == BATTLE_SIDE.A ? 0 : 1] is { IsDead: false } known ? known : null;

    /// <summary>For whom he fights now: whoever is raised by the enemy changes sides.</summary>
    internal BATTLE_SIDE SideOf(BattleExCharacter character) => UnitOf(character.charId)?.mData.originSide ?? character.originSide;

    /// <summary>Whom he strikes: the other side, or his own while he is charmed.</summary>
    internal BATTLE_SIDE TargetsOf(BattleExCharacter character) =>
        SideOf(character) == BATTLE_SIDE.A != character.mCharaData.IsCharmed ? BATTLE_SIDE.B : BATTLE_SIDE.A;

    void Raise(in BEXScript_ActionResurrection.CodeClass code)
    {
        if (GetCharacter(code.a) is not { } risen)
            return;
        risen.Resurrection(code.d, code.p);
        Join(risen, SideOf(risen));
    }

    /// <summary>Whom somebody else's side raises fights for it from then on. The record of his revival does not tell, but that of the buff does.</summary>
    void Follow(in BEXScript_ActionBuff.CodeClass code)
    {
        if (code.m != 1 || GetCharacter(code.a) is not { IsDead: false } risen || UnitOf(code.a) is not null
            || BattleTables.Of(GameTables.Current).FindBuff(code.i) is not { Revives: true } || GetCharacter(code.c) is not { } giver || SideOf(giver) == risen.Side)
            return;
        Join(risen, SideOf(giver));
        RefreshFocus();
    }

    void Join(BattleExCharacter risen, BATTLE_SIDE side)
    {
        if (risen.originSide != side)
            GiveBar(risen, side);
        risen.originSide = side;
        risen.ChangeFaceTo(side == BATTLE_SIDE.A ? FaceDir.Right : FaceDir.Left);
    }

    internal void RefreshFocus()
    {
        if (Selected is { IsDead: true } fallen)
            Select(fallen);
        for (var side = 0; side < focus.Length; side++)
        {
            var whose = side == 0 ? BATTLE_SIDE.A : BATTLE_SIDE.B;
            var present = FindFocus(whose);
            var marks = focusMarks.AsSpan(side * 2, 2);
            if (present == focus[side] && marks[0].Exists())
                continue;
            focus[side] = present;
            Mark(marks, whose == OwnSide ? "042_xuanzhong" : "042_xuanzhong_h", whose == OwnSide ? "pointer" : "pointer_h", present);
        }
    }

    /// <summary>The winners cheer, without bars and signs.</summary>
    internal bool IsOver { get; private set; }

    /// <summary>The fight is over: only the fighters themselves remain to be seen.</summary>
    void Unmark()
    {
        IsOver = true;
        barHome.Animate(BarFading, ShowBars);
        numbers.FadeAll();
        if (Selected is { } watched)
            Select(watched);
        Despawn(focusMarks);
    }

    /// <param name="gone">Share of them that has faded.</param>
    void ShowBars(float gone) => (barHome.Active, barHome.GetOrAdd<Group>().Alpha) = (gone < 1, 1 - gone);

    /// <summary>A hero who draws the enemies goes first, then whom they strike already, then the order of the tables.</summary>
    BattleExCharacter? FindFocus(BATTLE_SIDE side)
    {
        var team = characters.Values.Where(c => SideOf(c) == side && !c.IsDead).ToList();
        if (team.Count == 0)
            return null;
        var i = side == BATTLE_SIDE.A ? 0 : 1;
        if (team.Find(c => fight.UnitOf(c.charId) is { } unit ? unit.mMaker.GetTeam(side)?.IsFocus(unit.mData.loc) == true : c.BuffController.HasFocus) is { } drawn)
        {
            isDrawn[i] = true;
            return drawn;
        }

        if (!isDrawn[i] && focus[i] is { } present && team.Contains(present))
            return present;
        isDrawn[i] = false;
        var order = GameTables.Current.BattleConfig.GetElement(FocusOrder)?.Value.Split(',') ?? [];
        return team.MinBy(c => Array.IndexOf(order, c.Hero.loc.ToString(CultureInfo.InvariantCulture)) is >= 0 and var place ? place : order.Length);
    }

    /// <summary>Shows what the watched hero has done to somebody.</summary>
    void Aim(BattleExCharacter? attacker, BattleExCharacter victim, float total)
    {
        if (total != 0 && attacker is not null && attacker == Selected)
            Effect(total > 0 ? "043_mubiao_h" : "043_mubiao_l", victim.Before, victim.Heart);
    }

    /// <summary>Whom he is about to strike: where the fight is simulated by its own rules, elsewhere whom he has struck last or the one whom everybody aims at.</summary>
    internal BattleExCharacter? OpponentOf(BattleExCharacter caster, EffectRow effect)
    {
        if (caster.Simulated is { mBuffController.HasCharm: false } unit && effect.Sort is SKILL_TARGET_SORT_TYPE.FOCUSHERO or SKILL_TARGET_SORT_TYPE.LASTATTACK
            && TargetOf(unit, effect) is { } target && GetCharacter(target.mcharId) is { IsDead: false } known)
            return known;
        var side = TargetsOf(caster);
        if (caster.Opponent is { IsDead: false } last && SideOf(last) == side)
            return last;
        if (FocusOf(side) is { } focused && focused != caster)
            return focused;
        foreach (var other in characters.Values)
            if (other != caster && !other.IsDead && SideOf(other) == side)
                return other;
        return null;
    }

    static BEXScriptBaseCharacter? TargetOf(BEXScriptCharacter unit, EffectRow effect)
    {
        if (effect.Sort == SKILL_TARGET_SORT_TYPE.LASTATTACK)
            return unit.lastAttartCharacter;

        // Whoever stands in the row that the skill seeks goes before the one whom everybody aims at.
        var row = effect.Scope switch { SKILLSCOPE_TYPE.FRONT => StationType.Front, SKILLSCOPE_TYPE.BACK => StationType.Back, _ => StationType.None };
        return unit.mMaker.mCharacterHeroList.Where(other => !other.IsDead && other.mData.originSide != unit.mData.originSide)
            .MaxBy(other => (other.mData.currentStationType == row, unit.mMaker.GetTeam(other.mData.originSide)?.IsFocus(other.mData.loc) == true));
    }

    /// <summary>A free place around the victim, so that all who strike it can be seen. Fights drift to where the field is wide.</summary>
    Vector2 StanceOf(BattleExCharacter caster, BattleExCharacter opponent)
    {
        const float Loyalty = 40, Detour = 50;
        var goal = opponent.Goal;
        var reach = (SideOf(opponent) == BATTLE_SIDE.B ? -1 : 1) * (opponent.Girth + caster.Girth * 0.6f + 78) * Ground.SizeAt(goal.Y);
        var (best, least) = (goal, float.MaxValue);

        // Who has met his victim already moves only for a much better place.
        var apart = caster.Goal - goal;
        if (Math.Abs(apart.X / reach) is > 0.5f and < 1.3f && Math.Abs(apart.Y) < 90)
            (best, least) = (caster.Goal, CostOf(caster.Goal) - Loyalty + (apart.X / reach < 0 ? Detour : 0));
        for (var i = 0; i < Stances.Length; i++)
        {
            var stance = new Vector2(goal.X + Stances[i].X * reach, Ground.Clamp(goal.Y + Stances[i].Y));
            if (!IsInView(stance.X))
                continue;
            var cost = CostOf(stance) + i * 8 + (Stances[i].X < 0 ? Detour : 0) + Vector2.Distance(stance, caster.Goal) * 0.3f;
            if (cost < least)
                (best, least) = (stance, cost);
        }

        return best;

        float CostOf(Vector2 stance) => CrowdAt(stance, caster) * 800
            + Math.Abs(stance.Y - goal.Y) * 0.35f + Math.Abs(stance.Y - Ground.Middle) * 0.6f;
    }

    /// <summary>Between two blows whoever stands too close to others finds a better place. They look around in turns, so that no two go for the same one.</summary>
    void SpreadOut(float delta)
    {
        const float Turn = 0.04f, Leeway = 240, Worth = 0.2f;
        if ((untilTurn -= delta) > 0 || characters.Count == 0 || IsOver)
            return;
        untilTurn = Turn;
        turn = (turn + 1) % characters.Count;
        var who = characters.GetAt(turn).Value;
        if (!who.IsAtEase || IsBesieged(who) || DiscomfortAt(who.Goal, who) is var present && present < Worth)
            return;
        var place = who.Opponent is { IsDead: false } opponent ? StanceOf(who, opponent) : ClearingNear(who, Ground.At(who.Cell), Leeway);
        if (DiscomfortAt(place, who) < present * 0.75f)
            who.StepTo(place);
    }

    /// <summary>Somebody stands before him to strike him, who would strike the air.</summary>
    bool IsBesieged(BattleExCharacter character)
    {
        foreach (var other in characters.Values)
            if (other is { IsDead: false } && other.Opponent == character)
                return true;
        return false;
    }

    /// <summary>Skills carry to a cell before their victim, who may have found another place.</summary>
    Vector2 LandingOf(BattleExCharacter caster, Int2 cell)
    {
        if (VictimAt(caster, cell) is not { } victim)
            return Ground.At(cell);
        skills.Aim(caster, victim);
        return StanceOf(caster, victim);
    }

    BattleExCharacter? VictimAt(BattleExCharacter caster, Int2 cell)
    {
        const int Before = 2;
        foreach (var other in characters.Values)
            if (!other.IsDead && SideOf(other) is var side && side == TargetsOf(caster) && other.IsOn(cell + new Int2(side == BATTLE_SIDE.A ? -Before : Before, 0)))
                return other;
        return null;
    }

    /// <summary>As near to his cell as somebody can be seen without hiding others.</summary>
    /// <param name="farthest">From the cell, to the side and in depth.</param>
    internal Vector2 ClearingNear(BattleExCharacter who, Vector2 cell, float farthest)
    {
        const int Steps = 8;
        var (best, least) = (cell, float.MaxValue);
        for (var x = -Steps; x <= Steps; x++)
            for (var y = -Steps; y <= Steps; y++)
            {
                var way = new Vector2(x, y) * (farthest / Steps);
                var place = cell + way;
                if (!IsInView(place.X) || place.Y != Ground.Clamp(place.Y))
                    continue;
                var cost = way.Length() / 280 + 4 * DiscomfortAt(place, who);
                if (cost < least)
                    (best, least) = (place, cost);
            }

        return best;
    }

    /// <summary>The view follows the fight a little to the sides, and shows no more of it than fits into the picture.</summary>
    bool IsInView(float x)
    {
        const float Wide = Screen.Width - 2 * Rim, Beyond = 120;
        return Math.Abs(x) < Wide / 2 + Beyond && x > outermost.Y - Wide && x < outermost.X + Wide;
    }

    /// <summary>Too near to others, or far from everybody.</summary>
    float DiscomfortAt(Vector2 place, BattleExCharacter who)
    {
        const float Company = 220, Loneliness = 160;
        var nearest = float.MaxValue;
        foreach (var other in characters.Values)
            if (other != who && !other.IsDead)
                nearest = Math.Min(nearest, Math.Abs(other.Goal.X - place.X));
        return CrowdAt(place, who) + (nearest < float.MaxValue ? Math.Max(nearest - Company, 0) / Loneliness : 0);
    }

    /// <summary>How much of somebody there would be hidden or hide others: 1 for each who stands in the very same place.</summary>
    float CrowdAt(Vector2 place, BattleExCharacter who)
    {
        // Bars hang over the heads, and half of a figure is its face.
        const float Bar = 24, Face = 0.5f;
        var (sum, size) = (0f, Ground.SizeAt(place.Y));
        foreach (var other in characters.Values)
        {
            if (other == who || other.IsDead)
                continue;
            var (front, behind) = other.Goal.Y < place.Y ? (other, who) : (who, other);
            var depth = Math.Max((front.Height - behind.Height * Face) * size + Bar, Closest.Y);
            sum += Math.Max(1 - Math.Abs(other.Goal.X - place.X) / Math.Max((who.Breadth + other.Breadth) * size, Closest.X), 0)
                * Math.Clamp(2 - 2 * Math.Abs(other.Goal.Y - place.Y) / depth, 0, 1);
        }

        return sum;
    }

    /// <summary>Moves a ring and the arrow above the head to somebody, or takes them away.</summary>
    static void Mark(Span<Node?> marks, string ring, string arrow, BattleExCharacter? character)
    {
        Despawn(marks);
        if (character is null)
            return;
        marks[0] = Mark(ring, character, 0);
        marks[1] = Mark(arrow, character, character.Height - ArrowHeight);
    }

    static Node? Mark(string effect, BattleExCharacter character, float height)
    {
        if (CachePoolManager.Instance.GetModel($"Game/Effect/Battle/{effect}", AssetsType.EffectModel) is not { } mark)
            return null;
        mark.Parent = character.Behind;
        (mark.Position, mark.Scale) = (new(0, height, 0), Vector3.One);
        return mark;
    }

    /// <summary>Arrows stand clear of the signs above a bar. Whoever draws all blows has a larger mark there.</summary>
    void PlaceArrows()
    {
        Place(selectionMarks[1], Selected);
        for (var side = 0; side < focus.Length; side++)
            Place(focusMarks[side * 2 + 1], focus[side]);

        static void Place(Node? arrow, BattleExCharacter? character)
        {
            if (arrow.Exists() && character is not null)
                arrow.Position = new(0, character.Height - ArrowHeight + (character.mCharaData.ShownBuffs.Count > 0 && !character.BuffController.HasFocus ? SignHeight : 0), 0);
        }
    }

    static void Despawn(Span<Node?> marks)
    {
        foreach (ref var mark in marks)
        {
            CachePoolManager.Instance.Despawn(mark);
            mark = null;
        }
    }
}
