using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Battle.View;

/// <summary>What a blow does to him: he stands still for a moment, lights up, is squeezed and pushed back.</summary>
public sealed partial class BattleExCharacter
{
    const float PushTime = 0.3f, SqueezeTime = 0.25f, GlowTime = 0.22f;

    /// <summary>Blows that follow one another more closely light him up once, or nobody would see him suffer.</summary>
    const float Dazzle = 0.35f;

    /// <summary>Blows that are no further apart land together.</summary>
    const float Moment = 0.16f;

    int strongest;
    float sinceImpact = 10;
    float held;
    float sinceBlow = 10, push, pushedBefore;
    float flashLeft, flashLength, flashShare, sinceDazzle = 10;
    Color flashColor, glowColor;

    /// <summary>Whom he strikes in close combat, and stays with.</summary>
    public BattleExCharacter? Opponent { get; internal set; }

    /// <summary>Whom he has shot at last.</summary>
    internal BattleExCharacter? Aim { get; set; }

    /// <summary>What shows the strongest blow of this moment on him.</summary>
    internal Node? Impact { get; set; }

    /// <summary>Whether a blow may show on him. It takes away what a weaker one has left.</summary>
    internal bool Outshines(int strength)
    {
        if (sinceImpact < Moment)
        {
            if (strength <= strongest)
                return false;
            if (Impact is { } weaker && weaker.Exists() && weaker.Parent == Before)
                Field.Take(weaker);
        }

        (strongest, sinceImpact, Impact) = (strength, 0, null);
        return true;
    }

    /// <summary>Stops figure and way for a moment; effects run on.</summary>
    public void Hold(float seconds)
    {
        if (IsDead || Figure is null)
            return;
        held = Math.Max(held, seconds);
        Figure.Speed = 0;
    }

    /// <summary>Lights up for a moment.</summary>
    public void Flash(Color color, float seconds, float share = 0.9f) => (flashColor, flashLeft, flashLength, flashShare) = (color, seconds, seconds, share);

    /// <param name="stop">Seconds that he and the one who strikes stand still.</param>
    /// <param name="distance">How far he is pushed; he comes back at once.</param>
    /// <param name="light">Colour that remains for a moment.</param>
    /// <param name="striker">Whoever strikes from behind pushes him forwards.</param>
    public void Suffer(float stop, float distance, Color light, BattleExCharacter? striker)
    {
        Hold(stop);
        if (sinceDazzle >= Dazzle)
        {
            Flash(Color.White, stop + 0.03f);
            sinceDazzle = 0;
        }

        pushedBefore = Reaction.Shift.X;
        (sinceBlow, push, glowColor) = (0, IsRightOfMe(striker) ? -distance : distance, light);
        if (Figure is { } figure && (figure.IsPlaying(Idling) || figure.IsPlaying(walking)))
            Flinch();
    }

    /// <summary>Where a blow has come from; without a striker it came from the front.</summary>
    bool IsRightOfMe(BattleExCharacter? striker) => striker is null || striker == this ? isLookingRight : striker.place.X > place.X;

    /// <summary>Shows pain, unless he is about to strike himself.</summary>
    internal void Flinch()
    {
        if (IsDead || IsStriking || Figure is not { } figure)
            return;
        figure.Play("Hit", false);
        figure.Queue(Idling, true);
    }

    /// <summary>Displacement and squeeze of the last blow, which goes on from where the one before has pushed him.</summary>
    (Vector2 Shift, float Squeeze) Reaction
    {
        get
        {
            if (sinceBlow >= PushTime)
                return default;
            var share = sinceBlow / PushTime;
            var squeezed = Math.Min(sinceBlow / SqueezeTime, 1);
            var way = MathHelper.Lerp(pushedBefore, push, MathF.Sin(Math.Min(share * 4, 1) * MathF.PI / 2));
            return (new(way * (1 - share), 0), MathF.Cos(squeezed * MathF.PI * 2.5f) * (1 - squeezed) * 0.08f);
        }
    }

    void Release()
    {
        held = 0;
        Figure?.Speed = 1;
    }

    void Endure(float delta)
    {
        sinceBlow = Math.Min(sinceBlow + delta, 10);
        sinceDazzle = Math.Min(sinceDazzle + delta, 10);
        sinceImpact = Math.Min(sinceImpact + delta, 10);
        if (Figure is not { } figure)
            return;
        if (flashLeft > 0)
        {
            flashLeft -= delta;
            figure.Fill = new(flashColor, flashShare * Math.Clamp(2 * flashLeft / flashLength, 0, 1));
        }
        else
        {
            var glow = sinceBlow < GlowTime ? 0.4f * (1 - sinceBlow / GlowTime) : 0;
            figure.Fill = glow > 0 ? new(glowColor, glow) : Color.Transparent;
        }
    }
}
