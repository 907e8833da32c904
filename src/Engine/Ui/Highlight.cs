using Microsoft.Xna.Framework;

namespace Engine.Ui;

/// <summary>Marks part of a label's text.</summary>
sealed class Highlight : Graphic
{
    readonly List<(Vector2 Min, Vector2 Max)> areas = [];

    public void Show(Label label, int first, int last)
    {
        if (first == last && areas.Count == 0)
            return;
        areas.Clear();
        label.GetAreas(first, last, areas);
        Rebuild();
    }

    protected override void Build(Mesh mesh)
    {
        foreach (var (min, max) in areas)
            mesh.Add(Picture.White, min, max, Vector2.Zero, Vector2.One);
    }
}
