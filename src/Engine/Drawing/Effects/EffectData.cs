using System.Globalization;
using Engine.Assets;
using Microsoft.Xna.Framework;

namespace Engine.Drawing.Effects;

/// <summary>An effect file with its sprites and colours looked up.</summary>
public sealed class EffectData
{
    internal sealed record Emitter(EmitterRecord Record, Sprite Sprite, Color[] Colors)
    {
        /// <summary>Room for all particles that can live at the same time.</summary>
        public int Most { get; } = Math.Clamp(
            (int)Math.Ceiling(Record.Rate * Math.Min(Record.Life[1], Record.Loop ? float.MaxValue : Record.Duration + 0.1f)) + 1
            + Record.Burst * (Record.Loop && Record.Duration > 0 ? (int)Math.Ceiling(Record.Life[1] / Record.Duration) + 1 : 1), 1, 1000);
    }

    public EffectData(EffectFile file, Atlas atlas) =>
        Emitters = [.. file.Emitters.Select(e => new Emitter(Checked(e), atlas.Find(e.Sprite) ?? throw new InvalidDataException($"there is no sprite {e.Sprite}"), [.. e.ColorOver.Select(Read)]))];

    internal Emitter[] Emitters { get; }

    static EmitterRecord Checked(EmitterRecord e)
    {
        foreach (var (name, pair) in new[] { ("Life", e.Life), ("Speed", e.Speed), ("Angle", e.Angle), ("Size", e.Size), ("Rotation", e.Rotation), ("Spin", e.Spin), ("Area", e.Area), ("Pull", e.Pull) })
            if (pair.Length != 2)
                throw new InvalidDataException($"{name} of the emitter of {e.Sprite} needs two numbers");
        return e.SizeOver.Length > 0 && e.ColorOver.Length > 0 ? e : throw new InvalidDataException($"the emitter of {e.Sprite} needs a size and a colour");
    }

    static Color Read(string text) =>
        Markup.TryColor(text, out var color) ? color : throw new InvalidDataException(string.Create(CultureInfo.InvariantCulture, $"{text} is not a colour"));
}
