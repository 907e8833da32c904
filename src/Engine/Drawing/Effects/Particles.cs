using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Drawing.Effects;

/// <summary>Particles of an effect file, on a panel or in the world. Starts whenever it is shown.</summary>
public sealed class Particles : Graphic
{
    struct Particle
    {
        public Vector2 Place, Flight;
        public float Age, Life, Size, Rotation, Spin;
    }

    sealed class Source(EffectData.Emitter emitter)
    {
        public readonly EffectData.Emitter Emitter = emitter;
        public readonly Particle[] Live = new Particle[emitter.Most];
        public int Count;
        public float Age, Owed;
        public bool Burst, Done;
    }

    Source[] sources = [];
    bool stopped;

    public EffectData? Data
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            sources = value is null ? [] : [.. value.Emitters.Select(e => new Source(e))];
            MakeRoom(Reserve);
            Play();
        }
    }

    /// <summary>What flies in place of the effect's own shapes, so that one sees whose it is.</summary>
    public Sprite? Sign { get; set => Rebuild(ref field, value); }

    /// <summary>Flies on while the game is paused.</summary>
    public bool InRealTime { get; set; }

    /// <summary>Nothing flies and nothing will come.</summary>
    public bool IsFinished
    {
        get
        {
            foreach (var source in sources)
                if (source.Count > 0 || !source.Done && !stopped)
                    return false;
            return true;
        }
    }

    internal override int Reserve
    {
        get
        {
            var most = 0;
            foreach (var source in sources)
                most += source.Live.Length;
            return most;
        }
    }

    /// <summary>From the beginning, without what still flies.</summary>
    public void Play()
    {
        stopped = false;
        foreach (var source in sources)
            (source.Count, source.Age, source.Owed, source.Burst, source.Done) = (0, 0, 0, false, false);
        Rebuild();
    }

    /// <summary>No new particles; those in the air fly on.</summary>
    public void Stop() => stopped = true;

    protected override void Activated() => Play();

    protected override void Update(Time time)
    {
        var delta = InRealTime ? time.Unscaled : time.Delta;
        if (delta <= 0 || IsFinished)
            return;
        foreach (var source in sources)
        {
            Move(source, delta);
            if (!stopped && !source.Done)
                Emit(source, delta);
        }

        Rebuild();
    }

    static void Move(Source source, float delta)
    {
        var record = source.Emitter.Record;
        var pull = new Vector2(record.Pull[0], record.Pull[1]) * delta;
        var kept = MathF.Pow(1 - Math.Clamp(record.Drag, 0, 0.999f), delta);
        for (var i = source.Count - 1; i >= 0; i--)
        {
            ref var particle = ref source.Live[i];
            particle.Age += delta;
            if (particle.Age >= particle.Life)
            {
                // Keeps the others in the order in which they came, so that none jumps in front.
                source.Count--;
                Array.Copy(source.Live, i + 1, source.Live, i, source.Count - i);
                continue;
            }

            particle.Flight = (particle.Flight + pull) * kept;
            particle.Place += particle.Flight * delta;
            particle.Rotation += particle.Spin * delta;
        }
    }

    void Emit(Source source, float delta)
    {
        var record = source.Emitter.Record;
        source.Age += delta;
        var age = source.Age - record.Delay;
        if (age < 0)
            return;
        if (!source.Burst)
        {
            source.Burst = true;
            for (var i = 0; i < record.Burst; i++)
                Add(source);
        }

        for (source.Owed += Math.Min(delta, age) * record.Rate; source.Owed >= 1; source.Owed--)
            Add(source);
        if (age < record.Duration)
            return;
        if (record.Loop && record.Duration > 0)
            (source.Age, source.Burst) = (record.Delay + age % record.Duration, false);
        else
            source.Done = true;
    }

    void Add(Source source)
    {
        if (source.Count == source.Live.Length)
            return;
        var record = source.Emitter.Record;
        var (sin, cos) = MathF.SinCos(MathHelper.ToRadians(Pick(record.Angle)));
        var (sideways, upwards) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        var reach = MathF.Sqrt(Random.Shared.NextSingle()) / 2;
        var place = new Vector2(sideways * record.Area[0], upwards * record.Area[1]) * reach;
        var flight = new Vector2(cos, sin) * Pick(record.Speed);
        if (record.StaysBehind)
        {
            ref readonly var world = ref Node.World;
            (place, flight) = (Vector2.Transform(place, world), Vector2.TransformNormal(flight, world));
        }

        source.Live[source.Count++] = new()
        {
            Place = place,
            Flight = flight,
            Life = Pick(record.Life),
            Size = Pick(record.Size),
            Rotation = Pick(record.Rotation),
            Spin = Pick(record.Spin),
        };
    }

    protected override void Build(Mesh mesh)
    {
        foreach (var source in sources)
        {
            if (source.Count == 0)
                continue;
            var (record, sprite, colors) = source.Emitter;
            if (record.IsSign && Sign is { } sign)
                sprite = sign;
            var back = record.StaysBehind ? Matrix.Invert(Node.World) : Matrix.Identity;
            Vector2 low = -sprite.Origin, high = sprite.PictureSize - sprite.Origin;
            for (var i = 0; i < source.Count; i++)
            {
                ref readonly var particle = ref source.Live[i];
                var age = particle.Age / particle.Life;
                var rotation = particle.Rotation + (record.AlongFlight ? MathHelper.ToDegrees(MathF.Atan2(particle.Flight.Y, particle.Flight.X)) : 0);
                var place = new Transform(record.StaysBehind ? Vector2.Transform(particle.Place, back) : particle.Place, rotation, new(particle.Size * Over(record.SizeOver, age)));
                var color = Over(colors, age);
                var tint = Color.FromNonPremultiplied(color.R, color.G, color.B, color.A);
                foreach (ref var corner in mesh.Add(sprite.Picture, low, high, sprite.UvMin, sprite.UvMax))
                {
                    corner.Position = new(place.Apply(new(corner.Position.X, corner.Position.Y)), 0);
                    corner.Tint = tint;
                    corner.Glow = record.Additive ? (byte)1 : (byte)0;
                }
            }
        }
    }

    static float Pick(float[] pair) => pair[0] + (pair[1] - pair[0]) * Random.Shared.NextSingle();

    static float Over(float[] values, float age)
    {
        var at = age * (values.Length - 1);
        var index = Math.Min((int)at, values.Length - 1);
        return index + 1 < values.Length ? MathHelper.Lerp(values[index], values[index + 1], at - index) : values[index];
    }

    static Color Over(Color[] values, float age)
    {
        var at = age * (values.Length - 1);
        var index = Math.Min((int)at, values.Length - 1);
        return index + 1 < values.Length ? Color.Lerp(values[index], values[index + 1], at - index) : values[index];
    }
}

/// <summary>Effects are often made of several nodes.</summary>
public static class EffectTrees
{
    public static void StopEffects(this Node node)
    {
        // Without an enumerator: shots end all the time.
        foreach (var component in node.ComponentList)
            (component as Particles)?.Stop();
        foreach (var child in node.ChildList)
            child.StopEffects();
    }
}
