using System.Collections.Immutable;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Tables;
using Shared.Util;

namespace Client.Battle.View;

/// <summary>Where he goes and how: one course at a time, which the next one replaces.</summary>
public sealed partial class BattleExCharacter
{
    /// <summary>The fallen lie for so long.</summary>
    const float Lying = 1.6f;

    /// <summary>The last part of it, in which he fades.</summary>
    const float Fading = 0.3f;

    /// <summary>About as long as one leap of those who hop.</summary>
    const float HopTime = 0.42f;

    /// <summary>Whoever is knocked out slides back to his cell in this time, since his feet don't carry him.</summary>
    const float SlideTime = 0.2f;

    const float FewSteps = 120;

    /// <summary>An ultimate strikes down so hard that one sees it happen.</summary>
    const float SlowDeath = 0.5f;

    enum Gait { None, Walk, Dash, Leap, Thrown, Slide }

    Int2 cell;
    (Int2 From, Int2 To) lastMove;
    Vector2 place, aside;
    float height, turn, spin;
    bool isLookingRight, isTravelling;
    Vector2 growth = Vector2.One;

    Gait gait;
    Vector2 from, to;
    float age, length, arc;
    int hops;
    float untilGone;
    float untilReturn = -1;
    float untilBlow, untilLeap;
    (Vector2 Target, float Seconds) leap;

    /// <summary>Added to his place while the field travels.</summary>
    internal Vector2 Shift { get; set; }

    /// <summary>Where his feet are, or will be when he has arrived.</summary>
    public Vector2 Goal => gait == Gait.None ? place : to;

    /// <summary>Whether the fight has him on this cell, wherever he is seen.</summary>
    internal bool IsOn(Int2 grid) => cell == grid;

    internal Int2 Cell => cell;

    /// <summary>The place of his cell.</summary>
    internal Vector2 Home => Ground.At(cell) + aside;

    public bool IsMoving => gait != Gait.None;

    /// <summary>Stands on a cell at once.</summary>
    public void SetCenterGrid(Int2 grid)
    {
        (cell, aside) = (grid, Vector2.Zero);
        (place, gait, height, turn, spin) = (Home, Gait.None, 0, 0, 0);
        Pose();
    }

    /// <summary>Stands beside his cell until he leaves it.</summary>
    internal void StandAside(Vector2 where)
    {
        aside = where - Ground.At(cell);
        place = where;
        Pose();
    }

    /// <summary>Finds his place in the formation again.</summary>
    internal void Regroup(Int2 grid)
    {
        if (IsDead)
            return;
        (cell, aside, Opponent, Aim, untilReturn) = (grid, Vector2.Zero, null, null, -1);
        if ((Home - Goal).Length() > 4)
            Go(Gait.Dash, Home, Math.Clamp((Home - place).Length() / 600, 0.1f, 1));
    }

    /// <summary>Walks to a cell.</summary>
    public void MoveTo(Int2 grid, float seconds)
    {
        if (IsDead)
            return;

        // Who finds no way past the others changes between two cells until they make room. He is seen to wait for that.
        var waits = lastMove == (grid, cell);
        if (waits)
            isLookingRight = Field.SideOf(this) == BATTLE_SIDE.A;
        else if (grid.field1 != cell.field1)
            isLookingRight = grid.field1 > cell.field1;
        (lastMove, cell, Opponent, untilReturn) = ((cell, grid), grid, null, -1);
        if (waits)
        {
            aside = Goal - Ground.At(grid);
            return;
        }

        FindRoom();
        Go(Gait.Walk, Home, seconds);
    }

    /// <summary>Waits on a cell, and runs back there when he is somewhere else and nothing holds him.</summary>
    public void Idle(Int2 grid)
    {
        if (IsDead)
            return;
        cell = grid;
        if (gait != Gait.None || Opponent is { IsDead: false } || (Home - place).Length() <= 30)
            return;
        FindRoom();
        if ((Home - place).Length() <= 30)
            return;
        if (mCharaData.IsStunned)
            Go(Gait.Slide, Home, SlideTime);
        else
            Go(Gait.Dash, Home, (Home - place).Length() / 700);
    }

    /// <summary>Cells lie so close together that he stands beside his own where others would hide him.</summary>
    void FindRoom() => aside = Field.ClearingNear(this, Ground.At(cell), 90) - Ground.At(cell);

    /// <summary>Stands and breathes.</summary>
    internal bool IsAtEase => !IsDead && !IsFrozen && !IsMoving && !IsStriking && untilReturn <= 0 && !mCharaData.IsStunned && Figure?.IsPlaying(Idling) == true;

    /// <summary>Takes a few steps to a better place without turning away.</summary>
    internal void StepTo(Vector2 where)
    {
        if (Opponent is not { IsDead: false })
            aside = where - Ground.At(cell);
        Go(Gait.Walk, where, (where - place).Length() / 240);
    }

    /// <summary>Runs up to the one he will strike.</summary>
    internal void Approach(Vector2 stance, float seconds)
    {
        var way = (stance - place).Length();
        if (way > 8)
            Go(Gait.Dash, stance, Math.Clamp(way / 1000, 0.1f, Math.Max(seconds, 0.1f)));
    }

    /// <summary>A skill carries him to a cell in an arc; afterwards he returns.</summary>
    /// <param name="delays">Seconds from now until he leaps and until he returns, as far as the skill says so.</param>
    public void AddSkillMove(Vector2 target, float seconds, ImmutableArray<float> delays)
    {
        if (IsDead)
            return;
        (leap, untilLeap) = ((target, Math.Max(seconds, 0.1f)), delays is [var first, ..] ? first : 0);
        untilReturn = delays is [_, var second, ..] ? second : untilLeap + seconds + 0.5f;
        if (untilLeap <= 0)
            Leap();
    }

    void Leap()
    {
        untilLeap = 0;
        Go(Gait.Leap, leap.Target, leap.Seconds, 46 + (leap.Target - place).Length() * 0.12f);
    }

    /// <summary>Is on another cell at once, which the eye must be able to follow.</summary>
    public void Warp(Int2 grid)
    {
        (cell, aside) = (grid, Vector2.Zero);
        Field.Effect("dust", place, 1.2f);
        Go(Gait.Leap, Home, 0.09f);
    }

    public void ChangeFaceTo(FaceDir direction)
    {
        if (!IsDead && Opponent is null)
            isLookingRight = direction == FaceDir.Right;
    }

    /// <summary>Thrown back to a cell, or made to flinch.</summary>
    public void Hit(HitShowType type, string? parameter, Int2 grid)
    {
        if (IsDead)
            return;
        if (type == HitShowType.Repel)
        {
            var course = Float3.Parse(parameter ?? "");
            var way = Ground.At(grid) - Ground.At(cell);
            cell = grid;
            Go(Gait.Thrown, new(FallTo(way.X), place.Y + way.Y), Math.Max(course.field3, 0.25f), 34 + course.field2 * 40);
        }

        Figure?.Play("Hit", false);
        Figure?.Queue(Idling, true);
    }

    /// <summary>Plays a clip once, and those that follow it, and breathes on. Its blow lands after so many seconds.</summary>
    public void Strike(string clip, float hitAfter, params ReadOnlySpan<string> next)
    {
        if (IsDead || Figure is not { } figure)
            return;
        if (figure.Data?.LengthOf(clip) is null)
            clip = "attack1";
        var (hitAt, speed) = (figure.Data?.HitAt(clip) ?? hitAfter, 1f);

        // A clip that comes too soon waits, one that comes too late hurries.
        if (hitAt > hitAfter && hitAfter > 0)
            speed = hitAt / hitAfter;
        var wait = Math.Max(hitAfter - hitAt / speed, 0);
        var play = wait > 0.02f ? figure.Queue(clip, false, wait) : figure.Play(clip, false);
        play?.Speed = speed;
        foreach (var follower in next)
            figure.Queue(follower, false);
        figure.Queue(Idling, true);
        untilBlow = hitAfter;
    }

    /// <summary>He has drawn back and not struck yet.</summary>
    internal bool IsStriking => untilBlow > 0;

    /// <summary>His skill ends. One that was broken off before its blow must not strike any more.</summary>
    internal void ConstraintStopSkill()
    {
        if (IsDead || !IsStriking)
            return;
        untilBlow = 0;
        Rest();
    }

    /// <summary>Falls, and leaves the field after a while.</summary>
    /// <param name="flies">Struck off his feet in a high arc: the blow that ends a fight.</param>
    /// <param name="killer">Whom he turns to for the last time, so that he falls away from him.</param>
    public void Die(DIE_TYPE type, bool flies = false, BattleExCharacter? killer = null)
    {
        if (IsDead)
            return;
        isLookingRight = IsRightOfMe(killer);
        var clip = DeathClip;
        IsDead = true;
        (mCharaData.Hp, mCharaData.Casting) = (0, 0);
        BuffController.ClearBuff(); // at once, as he may rise in the same moment
        Opponent = null;
        (untilGone, untilBlow, untilLeap, untilReturn) = (Lying, 0, 0, -1);
        Node.Pace = type == DIE_TYPE.SUPERSKILL && !flies ? SlowDeath : 1;
        spin = flies ? 58 : 0;
        Release();
        Figure?.Play(flies ? "Hit" : clip, false);
        var (far, high, seconds) = flies ? (250f, 130f, 0.6f) : type == DIE_TYPE.SUPERSKILL ? (110f, 70f, 0.5f) : (46f, 26f, 0.34f);
        Go(Gait.Thrown, new(FallTo(isLookingRight ? -far : far), place.Y), seconds, high);
    }

    /// <summary>Where he comes down who is thrown so far. Lying he takes his height.</summary>
    float FallTo(float way) => Field.InPicture(place.X, way, Math.Max(Height / 2, Breadth));

    /// <summary>A skill that is ready when he falls may show itself in the way he does.</summary>
    string DeathClip
    {
        get
        {
            foreach (var skill in Hero.lSkills)
                if (skill.skillLevel > 0 && GameTables.Current.SkillBase.GetElement(skill.skillID) is { DeathAnimation: { Length: > 0 } clip }
                    && mCharaData.HasRested(skill.skillID) && Figure?.Data?.LengthOf(clip) is not null)
                    return clip;
            return Fallen;
        }
    }

    /// <summary>Stands up again, on another cell perhaps.</summary>
    public void Resurrection(float hp, Int2 grid)
    {
        (IsDead, mCharaData.Hp) = (false, hp);
        (Node.Active, Node.Pace, Node.GetOrAdd<Group>().Alpha) = (true, 1, 1);
        SetCenterGrid(grid);
        Rest();
        Flash(Color.White, 0.25f);
    }

    /// <summary>Joins the others who have won.</summary>
    internal void Gather(float x, float seconds)
    {
        Release();
        (Opponent, untilReturn, untilLeap) = (null, -1, 0);
        Go(Gait.Dash, new(x, place.Y), seconds);
    }

    public void Victory()
    {
        if (IsDead || Figure is not { } figure)
            return;
        Release();
        gait = Gait.None;
        figure.Play("win", true);
    }

    /// <summary>Lifts his weapon before the fight, unless he has something better to do.</summary>
    internal void Challenge()
    {
        if (IsMoving || IsStriking || Figure is not { } figure || !figure.IsPlaying(Idling))
            return;
        figure.Play("show", false);
        figure.Queue(Idling, true);
        Field.Effect("dust", place, 0.8f);
    }

    /// <summary>Runs on the spot while the field travels.</summary>
    internal void Run(bool runs)
    {
        if (IsDead || Figure is not { } figure)
            return;
        (isLookingRight, isTravelling) = (Side == BATTLE_SIDE.A, runs);
        if (runs)
            figure.Play(Running, true);
        else
            Rest();
    }

    /// <summary>Neighbours never breathe in step.</summary>
    void Rest() => Figure?.Play(Idling, true)?.Time = charId * 0.618f % 1.6f;

    /// <summary>Runs in from beside the picture.</summary>
    internal void Enter(float distance, float seconds)
    {
        place = Home - new Vector2(Side == BATTLE_SIDE.A ? distance : -distance, 0);
        isLookingRight = Side == BATTLE_SIDE.A;
        Go(Gait.Walk, Home, seconds);
        Pose();
    }

    void Go(Gait how, Vector2 where, float seconds, float rise = 0)
    {
        (gait, from, to, age, length, arc, hops) = (how, place, where, 0, Math.Max(seconds, 0.001f), rise, 0);
        if (how is not (Gait.Walk or Gait.Dash) || Figure is not { } figure)
            return;
        if (how == Gait.Dash)
        {
            Field.Effect("dust", place);

            // A few steps to a better place don't make him turn away from his opponent.
            if (Math.Abs(where.X - place.X) > (Opponent is { IsDead: false } ? FewSteps : 4))
                isLookingRight = where.X > place.X;
        }

        if (walking == OneWay)
        {
            // As many leaps as the time allows, each of which ends on the ground. For less than one he flies all the way.
            hops = (int)MathF.Round(length / HopTime);
            var leaps = Math.Max(hops, 1);
            arc = (to - from).Length() / leaps * 0.14f;
            figure.Play(OneWay, loops: true)?.Speed = figure.Data!.LengthOf(OneWay)!.Value * leaps / length;
            return;
        }

        Walk(figure);
    }

    void Walk(Figure figure)
    {
        if (!figure.IsPlaying(walking))
            figure.Play(walking, loops: true);
        figure.Current?.Speed = Math.Clamp((to - from).Length() / length / 330, 0.8f, 2);
    }

    /// <summary>Who hops gets ahead only while he is in the air.</summary>
    (float Way, float Height) Hop(float share)
    {
        const float Off = 0.17f, Down = 0.72f;
        var hop = MathF.Min(MathF.Floor(share * hops), hops - 1);
        var flight = Math.Clamp((share * hops - hop - Off) / (Down - Off), 0, 1);
        return ((hop + flight) / hops, arc * MathF.Sin(flight * MathF.PI));
    }

    void Move(float delta)
    {
        if (held > 0)
        {
            held -= delta;
            if (held > 0)
                return;
            Release();
        }

        if (gait != Gait.None)
        {
            age += delta;
            var share = Math.Min(age / length, 1);
            var eased = gait switch
            {
                Gait.Dash or Gait.Thrown => 1 - (1 - share) * (1 - share),
                _ => share,
            };
            (eased, height) = hops > 0 ? Hop(share) : (eased, arc * MathF.Sin(share * MathF.PI));
            place = Vector2.Lerp(from, to, eased);
            turn = (isLookingRight ? spin : -spin) * share;
            if (share >= 1)
                Arrive();
            else if (gait is Gait.Walk or Gait.Dash && hops == 0 && !IsStriking && Figure is { } figure && figure.IsPlaying(Idling))
                Walk(figure); // a blow has stopped his feet
        }

        untilBlow -= delta;

        if (IsDead)
        {
            if (untilGone > Fading && untilGone - delta <= Fading)
                Field.Effect("death", place + new Vector2(0, 24));
            untilGone -= delta;
            Node.GetOrAdd<Group>().Alpha = Math.Clamp(untilGone / Fading, 0, 1);
            if (untilGone <= 0)
                Leave();
            return;
        }

        if (untilLeap > 0 && (untilLeap -= delta) <= 0)
            Leap();
        if (untilReturn > 0 && (untilReturn -= delta) <= 0)
        {
            FindRoom();
            Go(Gait.Leap, Home, 0.26f, 40);
        }
    }

    /// <summary>Looks at whom he fights, on whichever side of him the other has come to stand.</summary>
    void Face()
    {
        const float Beside = 20;
        if (gait == Gait.None && !IsDead && (Opponent ?? Aim) is { IsDead: false } other && Math.Abs(other.place.X - place.X) > Beside)
            isLookingRight = other.place.X > place.X;
    }

    void Arrive()
    {
        var how = gait;
        (gait, height) = (Gait.None, 0);
        if (how is Gait.Leap or Gait.Thrown)
            Field.Effect("dust", place, 1.1f);
        if (!IsDead && !isTravelling && Figure is { } figure && figure.IsPlaying(walking))
            Rest();
        if (!IsDead && (how == Gait.Dash || how == Gait.Leap && untilReturn <= 0))
            isLookingRight = Opponent is { IsDead: false } opponent ? opponent.place.X > place.X : Field.SideOf(this) == BATTLE_SIDE.A;
    }

    /// <summary>Fades sooner than he would, so that he is gone in time.</summary>
    internal void Leave(float within) => untilGone = Math.Min(untilGone, within);

    internal void Leave()
    {
        // What has not ended would begin anew when he rises.
        Field.TakeFrom(this);
        Node.Active = false;
    }
}
