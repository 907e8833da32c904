using System.Numerics;
using System.Text.Json;
using Engine.Assets;
using Engine.Motion;
using SkiaSharp;

namespace Tools.Art;

/// <summary>Draws figures in their poses from what lies in the package, to be compared by eye.</summary>
public sealed class FigureSheets(string assets)
{
    const int Cell = 330;

    readonly Dictionary<string, SKImage> pages = [];

    /// <summary>One row a figure; the columns are clips at the given time.</summary>
    public SKImage Draw(IReadOnlyList<string> figures, IReadOnlyList<(string Clip, float Time)> moments, float scale, int ground = 40)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Cell * moments.Count, Cell * figures.Count));
        surface.Canvas.Clear(new SKColor(0xa9, 0xdc, 0xf9));
        for (var row = 0; row < figures.Count; row++)
            for (var column = 0; column < moments.Count; column++)
            {
                surface.Canvas.ResetMatrix();
                surface.Canvas.Translate((column + 0.5f) * Cell, (row + 1) * Cell - ground);
                surface.Canvas.Scale(scale);
                Draw(surface.Canvas, figures[row], moments[column].Clip, moments[column].Time);
            }

        return surface.Snapshot();
    }

    public ClipRecord[] ClipsOf(string figure) => Read<SkeletonFile>($"{figure}.skeleton.json").Clips;

    void Draw(SKCanvas canvas, string path, string clipName, float time)
    {
        var skeleton = Read<SkeletonFile>($"{path}.skeleton.json");
        var atlas = Read<AtlasFile>($"{skeleton.Atlas}.atlas.json");
        var clip = skeleton.Clips.Single(clip => clip.Name == clipName);
        var next = Math.Max(1, Array.FindIndex(clip.Keys, key => key.Time > time));
        KeyRecord from = clip.Keys[next - 1], to = clip.Keys[next];
        var share = to.Ease == "Hold" ? 0 : Enum.Parse<Ease>(to.Ease).At((time - from.Time) / (to.Time - from.Time));

        var bones = new Dictionary<string, Matrix3x2>();
        foreach (var bone in skeleton.Bones)
        {
            float Value(int i, float neutral) => float.Lerp(
                from.Bones.GetValueOrDefault(bone.Name)?.ElementAtOrDefault(i, neutral) ?? neutral,
                to.Bones.GetValueOrDefault(bone.Name)?.ElementAtOrDefault(i, neutral) ?? neutral,
                share);
            bones[bone.Name] = Matrix3x2.CreateScale(Value(3, 1), Value(4, 1))
                * Matrix3x2.CreateRotation((bone.Rotation + Value(0, 0)) * MathF.PI / 180)
                * Matrix3x2.CreateTranslation(bone.X + Value(1, 0), bone.Y + Value(2, 0))
                * (bone.Parent is null ? Matrix3x2.Identity : bones[bone.Parent]);
        }

        var order = from.Order?.Select(name => skeleton.Slots.Single(slot => slot.Name == name)) ?? skeleton.Slots;
        foreach (var slot in order)
        {
            var sprite = atlas.Sprites.Single(sprite => sprite.Name == from.Sprites.GetValueOrDefault(slot.Name, slot.Sprite!));
            var place = bones[slot.Bone];

            // The canvas counts down, skeletons up.
            canvas.Save();
            canvas.Concat(new SKMatrix(place.M11, -place.M21, place.M31, -place.M12, place.M22, -place.M32, 0, 0, 1));
            canvas.Scale(slot.Scale / sprite.Scale);
            var source = SKRect.Create(sprite.X, sprite.Y, sprite.Width, sprite.Height);
            var target = SKRect.Create(-sprite.OriginX * sprite.Scale, -sprite.OriginY * sprite.Scale, sprite.Width, sprite.Height);
            canvas.DrawImage(PageOf(atlas.Pages[sprite.Page]), source, target, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
            canvas.Restore();
        }
    }

    T Read<T>(string file) => JsonSerializer.Deserialize<T>(File.ReadAllBytes(Path.Combine(assets, file)))!;

    SKImage PageOf(string file)
    {
        if (!pages.TryGetValue(file, out var image))
        {
            using var stream = File.OpenRead(Path.Combine(assets, file));
            pages[file] = image = ContactSheets.Image(PageFile.Read(stream));
        }

        return image;
    }
}

file static class Arrays
{
    public static float ElementAtOrDefault(this float[] values, int i, float missing) => i < values.Length ? values[i] : missing;
}
