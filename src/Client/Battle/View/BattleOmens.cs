using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle.Skills;

namespace Client.Battle.View;

/// <summary>Shows the pictures of ultimates on their way. What they do to anybody is told by records, which they are timed to meet.</summary>
sealed class BattleOmens(BattleComponent field, BattleVoices voices)
{
    const int Most = 32, PiecesForEach = 3;

    /// <summary>Everybody near the blow of an ultimate holds his breath for so long.</summary>
    const float Shock = 0.13f;

    /// <summary>Pictures that would strike together do so one after the other, each still with its blow, and leave the next one the room.</summary>
    const float Turn = 0.08f, Leaving = 0.14f;

    /// <summary>They come quicker, smaller and so far beside one another.</summary>
    const float Haste = 0.28f, Small = 0.72f, Aside = 170;

    /// <summary>Of what crosses the field, in units a second.</summary>
    const float Pace = 1700;

    /// <summary>So far a picture may reach up behind the display.</summary>
    const float Above = 60;

    readonly Piece[] pieces = new Piece[Most];
    readonly Dictionary<int, Sprite?> pictures = [];

    /// <summary>An ultimate begins.</summary>
    /// <param name="blow">Seconds until it reaches those it is meant for.</param>
    public void Send(in Call call, ReadOnlySpan<BattleExCharacter> aims, float blow)
    {
        var place = call.Turn - (call.Turns - 1) / 2f;
        blow += place * Turn;
        if (call.Omen.Way != Way.Rains)
        {
            Start(call, aims, new(place * Aside, 0), blow, breaks: true);
            return;
        }

        for (var i = 0; i < aims.Length * PiecesForEach; i++)
        {
            var side = i % PiecesForEach;
            Start(call, aims.Slice(i / PiecesForEach, 1), new((side - 1) * 70, side == 1 ? -24 : 14), blow + i * 0.618f % 1 * 0.16f, breaks: i == 0);
        }
    }

    /// <summary>It flies with a shot.</summary>
    public void Follow(in Call call, Node shot, float seconds) => Start(call, [], Vector2.Zero, seconds, breaks: true, shot);

    /// <summary>A cast is broken off: what has not come down yet stays away.</summary>
    public void Stop(BattleExCharacter caster, int skill)
    {
        foreach (ref var piece in pieces.AsSpan())
            if (piece.IsOn && piece.Age < 0 && piece.Call.Caster == caster && piece.Call.Skill.Id == skill)
                End(ref piece);
    }

    /// <summary>The caster has leapt at somebody else than he seemed to mean.</summary>
    public void Redirect(BattleExCharacter caster, BattleExCharacter victim)
    {
        foreach (ref var piece in pieces.AsSpan())
            if (piece.IsOn && piece.Age < 0 && piece.Call.IsHostile && piece.Call.Caster == caster && piece.Aims.Count == 1)
                piece.Aims[0] = victim;
    }

    /// <summary>Where the light of a picture comes from that stands or hangs over the field.</summary>
    public Vector2? SourceOf(BattleExCharacter caster)
    {
        foreach (ref readonly var piece in pieces.AsSpan())
            if (piece.IsOn && piece.Call.Caster == caster && piece.Call.Omen.Way is Way.Hangs or Way.Rises)
                return new Vector2(piece.Node.Position.X, piece.Node.Position.Y) + new Vector2(0, piece.Call.Omen.Way == Way.Rises ? 98 * piece.Call.Omen.Size : -40);
        return null;
    }

    /// <param name="stands">The fight waits: what is on its way hangs in the air, what has struck fades.</param>
    public void Advance(float delta, bool stands)
    {
        foreach (ref var piece in pieces.AsSpan())
        {
            if (!piece.IsOn || stands && piece.Age < 0)
                continue;
            var before = piece.Age;
            piece.Age += delta;
            if (piece.Age < -piece.Lead)
                continue;
            if (before < 0 && piece.Age >= 0)
                Land(ref piece);
            if (piece.Age >= piece.Call.Omen.Stay)
                End(ref piece);
            else
                Place(ref piece);
        }
    }

    public void Clear()
    {
        foreach (ref var piece in pieces.AsSpan())
            if (piece.IsOn)
                End(ref piece);
    }

    void Start(in Call call, ReadOnlySpan<BattleExCharacter> aims, Vector2 beside, float blow, bool breaks, Node? shot = null)
    {
        if (!pictures.TryGetValue(call.Skill.Id, out var picture))
            pictures.Add(call.Skill.Id, picture = UIManager.Instance.Assets.GetSprite(Omen.PictureOf(call.Skill)));
        if (picture is null)
            return;
        foreach (ref var piece in pieces.AsSpan())
        {
            if (piece.IsOn)
                continue;
            piece.Node ??= new("Omen", field.Sky);
            piece.Image ??= piece.Node.Add(new Image { TakesHits = false });
            piece.Aims ??= new(8);
            piece.Aims.AddRange(aims);
            (piece.Node.Parent, piece.Node.Active) = (call.Omen.Way is Way.Hangs or Way.Rises ? field.Back : field.Sky, true);
            (piece.Image.Sprite, piece.Image.Color) = (picture, Color.Transparent);
            (piece.IsOn, piece.Call, piece.To, piece.Beside, piece.Breaks, piece.Shot) = (true, call, Vector2.Zero, beside, breaks, shot);
            piece.Age = -Math.Max(blow, 0.01f);
            piece.Lead = call.Omen.Way switch { Way.Falls => 0.62f, Way.Rains => 0.34f, Way.Sweeps => 0.45f, Way.Flies => 10, _ => 0.6f };
            if (call.Turns > 1)
                piece.Lead = Math.Min(piece.Lead, Haste);
            return;
        }
    }

    /// <summary>The blow: air and ground break, everybody stands still for a moment.</summary>
    void Land(ref Piece piece)
    {
        var (call, way) = (piece.Call, piece.Call.Omen.Way);
        piece.Trail?.StopEffects();
        piece.Trail = null;
        foreach (ref var other in pieces.AsSpan())
            if (other.IsOn && other.Age > 0 && other.Call.Skill != call.Skill)
                other.Age = Math.Max(other.Age, other.Call.Omen.Stay - Leaving);
        if (way is Way.Falls or Way.Sweeps)
            piece.Node.Parent = field.Back; // it must not hide those whom it has struck
        if (!piece.Breaks)
            return;
        if (!call.IsHostile)
        {
            field.ViewShake(0.2f, new(3, 5));
            return;
        }

        voices.Play("strike", field.Clock.Speed, isImportant: true);

        // What is larger weighs more.
        var weight = (0.6f + 0.4f * call.Omen.Size) * call.Size;
        var (below, size) = way == Way.Flies ? (60, 0.8f) : (0, 1.25f * weight);
        field.Effect(call.Look.Landing.Effect, piece.To - new Vector2(0, below), size);
        field.ViewShake(0.45f * weight, new Vector2(16, 13) * weight);
        field.Flare(call.Look.Color);
        call.Caster?.Hold(Shock * weight);
        foreach (var fighter in field.Fighters)
            if (call.Caster is null || field.SideOf(fighter) != field.SideOf(call.Caster))
                fighter.Hold(Shock * weight);
    }

    void Place(ref Piece piece)
    {
        Aim(ref piece);
        var (omen, facing, come) = (piece.Call.Omen, piece.Call.Facing, Math.Min(1 + piece.Age / piece.Lead, 1));
        var gone = Math.Max(piece.Age, 0) / omen.Stay;
        var (place, size, turn) = (piece.To, omen.Size * piece.Call.Size, omen.Spin * facing * (1 - come));
        var stretch = Vector2.One;
        var middle = piece.Image.Sprite!.PictureSize.Y / 2;
        switch (omen.Way)
        {
            case Way.Falls or Way.Rains:
                place = Vector2.Lerp(piece.To + piece.From, piece.To + new Vector2(0, omen.Points ? 0 : middle * 0.8f * size), come * come);
                size *= 0.45f + 0.55f * come;
                stretch = Squeeze(piece.Age);
                piece.Trail ??= piece.Age < 0 && omen.Way == Way.Falls ? field.Effect(piece.Call.Look.Trail.Effect, field.Over, new(place, 0)) : null;
                break;
            case Way.Sweeps:
                place += new Vector2(facing * piece.Age * Pace, 62 + 10 * MathF.Sin(piece.Age * 14));
                turn = 5 * MathF.Sin(piece.Age * 11);
                break;
            case Way.Hangs:
                place.Y = Math.Min(place.Y + 300, field.Ceiling - middle * size + Above) + 8 * MathF.Sin(piece.Age * 6);
                size *= Ease.OutBack.At(come) * (1 + 0.25f * Beat(piece.Age));
                break;
            case Way.Rises:
                stretch.Y = Ease.OutBack.At(come);
                place.Y = Math.Min(place.Y + middle * size, field.Ceiling - middle * size + Above) - middle * size * 2 * (1 - Math.Min(stretch.Y, 1));
                break;
            case Way.Flies when piece.Shot is { } shot && piece.Age < 0:
                piece.To = place = new(shot.Position.X, shot.Position.Y);
                break;
        }

        var mirror = facing;
        if (omen.Points)
        {
            var course = piece.Shot is { } shot ? shot.Rotation.Z : MathHelper.ToDegrees(MathF.Atan2(-piece.From.Y, -piece.From.X));
            (turn, mirror) = (course, 1);
            if (facing < 0)
                stretch.Y = -stretch.Y;
        }

        (piece.Node.Position, piece.Node.Rotation) = (new(place, 0), new(0, 0, turn));
        piece.Node.Scale = new(mirror * size * stretch.X, size * stretch.Y, 1);
        piece.Trail?.Position = new(place, 0);
        piece.Image.Color = new(Color.White, Math.Min(Math.Min(come * 6, 1), (1 - gone) * 2.5f));
    }

    /// <summary>Whom it is meant for may walk on until it strikes.</summary>
    static void Aim(ref Piece piece)
    {
        if (piece.Age > 0 && piece.To != default)
            return;
        var (sum, top, living) = (Vector2.Zero, float.MinValue, 0);
        foreach (var aim in piece.Aims)
            if (!aim.IsDead)
                (sum, top, living) = (sum + aim.Goal, Math.Max(aim.Goal.Y, top), living + 1);
        if (living > 0)
            piece.To = (piece.Call.Omen.Way == Way.Rises ? new(sum.X / living, top + 24) : sum / living) + piece.Beside;
    }

    /// <summary>What has just come down is flat for a moment.</summary>
    static Vector2 Squeeze(float age) => age <= 0 ? Vector2.One : new(1 + 0.3f * Beat(age), 1 - 0.3f * Beat(age));

    static float Beat(float age) => age <= 0 ? 0 : MathF.Exp(-age * 9) * MathF.Cos(age * 22);

    static void End(ref Piece piece)
    {
        piece.Trail?.StopEffects();
        piece.Node.Active = false;
        piece.Aims.Clear();
        (piece.IsOn, piece.Trail, piece.Shot) = (false, null, null);
    }

    /// <summary>Whose ultimate it is and how it looks.</summary>
    /// <param name="Caster">Null for a captain.</param>
    /// <param name="IsHostile">It strikes instead of helping.</param>
    /// <param name="Turn">Its place among those that come together, from 0.</param>
    /// <param name="Turns">How many there are.</param>
    public readonly record struct Call(SkillRow Skill, Omen Omen, SkillLook Look, BattleExCharacter? Caster, bool LooksRight, bool IsHostile, int Turn = 0, int Turns = 1)
    {
        public float Size => Turns > 1 ? Small : 1;

        public int Facing => LooksRight ? 1 : -1;
    }

    struct Piece
    {
        public bool IsOn;
        public Node Node;
        public Image Image;
        public Call Call;
        public List<BattleExCharacter> Aims;

        /// <summary>The middle of them on the ground, and how far beside it this piece lands.</summary>
        public Vector2 To, Beside;

        /// <summary>Where it comes down, the ground breaks; only the first of many pieces does that.</summary>
        public bool Breaks;

        /// <summary>Seconds since the blow, below 0 before it, and how long before it comes into sight.</summary>
        public float Age, Lead;
        public Node? Trail, Shot;

        /// <summary>Where it comes from, seen from where it lands.</summary>
        public readonly Vector2 From => Call.Omen.Way == Way.Rains ? new(-Call.Facing * 230, 620) : new(-Call.Facing * (Call.Omen.Points ? 760 : 260), 660);
    }
}
