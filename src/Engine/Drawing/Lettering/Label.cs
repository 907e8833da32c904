using Engine.Ui;
using Microsoft.Xna.Framework;

namespace Engine.Drawing.Lettering;

public enum Align { Start, Middle, End }

/// <summary>Text in the node's rectangle, sharp at every window size. Sizes are canvas units.</summary>
public sealed class Label : Graphic, IMeasured
{
    /// <summary>More than anybody reads. Each letter takes a hundred times the memory of its text.</summary>
    const int Longest = 50_000;

    /// <summary>In pixels. Larger letters are only magnified for a moment, as when a word stamps down: painting them for it would hold up the game.</summary>
    const float LargestEnlarged = 256;

    readonly List<Letter> letters = [];
    readonly TextLayout layout = new();
    bool read;
    bool arranged;
    int arrangedSize = -1;
    float density;
    int paintedAt;

    public string Text { get; set => Reread(ref field, value is { Length: > Longest } ? value[..Longest] : value ?? ""); } = "";

    /// <summary>Off for text from outside, which is shown as it came.</summary>
    public bool Tags { get; set => Reread(ref field, value); } = true;

    /// <summary>The screen's own font where none is given.</summary>
    public Font? Font { get; set => Rearrange(ref field, value); }

    public float Size { get; set => Rearrange(ref field, value); } = 16;

    /// <summary>Height of a line as a multiple of the size.</summary>
    public float LineSpacing { get; set => Rearrange(ref field, value); } = 1.3f;

    /// <summary>Breaks lines at the rectangle's width.</summary>
    public bool Wraps { get; set => Rearrange(ref field, value); }

    /// <summary>Cuts off what does not fit and ends in three dots.</summary>
    public bool Ellipsis { get; set => Rearrange(ref field, value); }

    /// <summary>Left, centred or right.</summary>
    public Align Horizontal { get; set => Rebuild(ref field, value); }

    /// <summary>At the top, centred or at the bottom.</summary>
    public Align Vertical { get; set => Rebuild(ref field, value); } = Align.Middle;

    /// <summary>Outline around the letters; also widens blanks, which it would eat otherwise.</summary>
    public Color? Edge { get; set => Rearrange(ref field, value); }

    /// <summary>Whole width of the outline's stroke, half of which lies outside the letters.</summary>
    public float? EdgeWidth { get; set => Rebuild(ref field, value); }

    /// <summary>How far below the outline appears again, as a solid foot.</summary>
    public float? EdgeDrop { get; set => Rebuild(ref field, value); }

    /// <summary>From the letters' heads to their feet; multiplies the colour.</summary>
    public (Color Top, Color Bottom)? Gradient { get; set => Rebuild(ref field, value); }

    /// <summary>Shows only the first letters, for text that appears as if typed.</summary>
    public int MostVisible { get; set => Rebuild(ref field, value); } = int.MaxValue;

    /// <summary>For text in motion: its letters are painted once, as large as they are in the end, however they grow and shrink on the way.</summary>
    public bool Flies { get; set => Rebuild(ref field, value); }

    /// <summary>Letters without tags.</summary>
    public int LetterCount
    {
        get
        {
            Read();
            return letters.Count;
        }
    }

    /// <summary>Size of the text as it stands in the rectangle.</summary>
    public Vector2 TextSize
    {
        get
        {
            Arrange();
            return new(layout.Width, layout.Height);
        }
    }

    internal override bool SnapsToPixels => true;

    /// <summary>Size that the text would take with lines no longer than this.</summary>
    public Vector2 Measure(float width = float.PositiveInfinity)
    {
        arranged = false;
        Read();
        if (UsedFont is not { } font)
            return Vector2.Zero;
        layout.Arrange(letters, font, Size, LineSpacing, Blank, width);
        return new(layout.Width, layout.Height);
    }

    /// <summary>Foot and head of a caret before the char at this index of the text, in the node's coordinates.</summary>
    public (Vector2 Bottom, Vector2 Top) GetCaret(int index)
    {
        Arrange();
        if (layout.Lines.Count == 0)
            return default;
        var at = 0;
        while (at < layout.Letters.Count && layout.Letters[at].Letter.Index < index)
            at++;
        var line = layout.Lines.Count - 1;
        float x = 0;
        if (at < layout.Letters.Count)
            (line, x) = (layout.Letters[at].Line, layout.Letters[at].X);
        else if (layout.Lines[line].Count > 0)
            x = layout.Letters[^1].X + layout.Letters[^1].Advance;
        var place = layout.Lines[line];
        var corner = Corner(place);
        return (new(corner.X + x, corner.Y - place.Top - place.Height), new(corner.X + x, corner.Y - place.Top));
    }

    /// <summary>Index of the char before which a caret set at this point of the node stands.</summary>
    public int GetIndex(Vector2 point)
    {
        Arrange();
        if (layout.Lines.Count == 0)
            return 0;
        var number = 0;
        while (number < layout.Lines.Count - 1 && Corner(layout.Lines[number]).Y - layout.Lines[number].Top - layout.Lines[number].Height > point.Y)
            number++;
        var line = layout.Lines[number];
        var x = point.X - Corner(line).X;
        for (var i = line.First; i < line.First + line.Count; i++)
            if (x < layout.Letters[i].X + layout.Letters[i].Advance / 2 || layout.Letters[i].Letter.Code == '\n')
                return layout.Letters[i].Letter.Index;
        return number < layout.Lines.Count - 1 ? layout.Letters[line.First + line.Count].Letter.Index : Text.Length;
    }

    /// <summary>The areas that the chars from one index to another cover, one for each line.</summary>
    public void GetAreas(int first, int last, List<(Vector2 Min, Vector2 Max)> areas)
    {
        Arrange();
        foreach (var line in layout.Lines)
        {
            float from = float.NaN, to = 0;
            for (var i = line.First; i < line.First + line.Count; i++)
                if (layout.Letters[i] is var letter && letter.Letter.Index >= first && letter.Letter.Index < last)
                {
                    from = float.IsNaN(from) ? letter.X : from;
                    to = letter.X + letter.Advance;
                }

            var corner = Corner(line);
            if (!float.IsNaN(from))
                areas.Add((new(corner.X + from, corner.Y - line.Top - line.Height), new(corner.X + to, corner.Y - line.Top)));
        }
    }

    float IMeasured.NaturalWidth => Measure().X;
    float IMeasured.NaturalHeight => Measure(Wraps && Node.Rect is { } rect ? rect.Size.X : float.PositiveInfinity).Y;

    internal override void Check()
    {
        // Hidden texts hear of neither.
        if (density != Density() || paintedAt != Stage.Screen.Glyphs.Start)
            Rebuild();
    }

    protected override void Build(Mesh mesh)
    {
        Arrange();
        (density, paintedAt) = (Density(), Stage.Screen.Glyphs.Start);
        if (Edge is { } edge)
        {
            var width = Math.Max(EdgeWidth ?? Size * 0.2f, EdgeWidth is null ? 3 : 0) / 2 * density;
            var drop = (EdgeDrop ?? Size * 0.07f) * density;
            Add(mesh, edge, Quarters(width), Quarters(drop));
        }

        Add(mesh, null, 0, 0);
    }

    static float Quarters(float pixels) => MathF.Round(pixels * 4) / 4;

    void Add(Mesh mesh, Color? edge, float width, float drop)
    {
        var glyphs = Stage.Screen.Glyphs;
        var count = Math.Min(layout.Letters.Count, MostVisible);
        for (var i = 0; i < count; i++)
        {
            var letter = layout.Letters[i];
            if (letter.Letter.Code is ' ' or '\n')
                continue;
            var line = layout.Lines[letter.Line];
            var corner = Corner(line);

            // Whole pixels from the node's origin, with the rest of the way inside the painted letter.
            var x = (corner.X + letter.X) * density;
            var whole = MathF.Floor(x);
            var step = Flies || letter.Letter.Code >= 0x2e80 ? 0 : (int)((x - whole) * Glyphs.Steps);
            var y = MathF.Round((corner.Y - line.Baseline) * density);
            var glyph = glyphs.Get(new(letter.Font, letter.Glyph, MathF.Round(letter.Size * density * 16) / 16, step, width, drop));
            if (glyph.Page is null)
                continue;

            Vector2 min = (new Vector2(whole, y) + glyph.Min) / density, max = (new Vector2(whole, y) + glyph.Max) / density;
            var thickened = letter.Letter.Style.Bold && letter.Font.Bold is null && Font?.Bold is null;
            for (var copy = 0; copy < (thickened ? 2 : 1); copy++)
            {
                var corners = mesh.Add(glyph.Page, min, max, glyph.UvMin, glyph.UvMax);
                min.X += letter.Size * 0.04f;
                max.X += letter.Size * 0.04f;
                if (letter.Letter.Style.Italic)
                    Slant(corners, y / density);
                Paint(corners, letter, y / density, edge);
            }
        }
    }

    static void Slant(Span<Vertex> corners, float baseline)
    {
        foreach (ref var corner in corners)
            corner.Position.X += (corner.Position.Y - baseline) * 0.2f;
    }

    void Paint(Span<Vertex> corners, in TextLayout.Placed letter, float baseline, Color? edge)
    {
        var own = edge ?? letter.Letter.Style.Color;
        if (own is null && Gradient is null)
            return;
        foreach (ref var corner in corners)
        {
            Color color;
            if (own is { } fixedColor)
                (color, corner.OwnColor) = (fixedColor, 1);
            else
                color = Color.Lerp(Gradient!.Value.Bottom, Gradient.Value.Top, (corner.Position.Y - baseline) / (letter.Font.CapHeight * letter.Size));
            corner.Tint = Color.FromNonPremultiplied(color.R, color.G, color.B, color.A);
        }
    }

    /// <summary>Upper left corner of the text as seen from this line.</summary>
    Vector2 Corner(in TextLayout.Line line)
    {
        Vector2 min = Node.Rect?.Min ?? Vector2.Zero, max = Node.Rect?.Max ?? Vector2.Zero;
        return new(
            Horizontal switch { Align.Start => min.X, Align.Middle => (min.X + max.X - line.Width) / 2, _ => max.X - line.Width },
            Vertical switch { Align.Start => max.Y, Align.Middle => (min.Y + max.Y + layout.Height) / 2, _ => min.Y + layout.Height });
    }

    Font? UsedFont => Font ?? Node.Stage?.Screen.Font;
    float Blank => Edge is null ? 1 : 2;

    // Letters are painted for the size they have on the device; in between, as while a window pops up, they are scaled.
    float Density()
    {
        var screen = Stage.Screen;
        if (Flies)
            return screen.Density;
        ref readonly var world = ref Node.World;
        var scale = MathF.Sqrt(world.M21 * world.M21 + world.M22 * world.M22 + world.M23 * world.M23) * screen.Magnification(Node);
        if (scale is not (> 0.01f and < 100))
            return screen.Density;
        var step = MathF.Pow(2, MathF.Round(MathF.Log2(scale)));
        return step > 1 && Size * screen.Density * step > LargestEnlarged ? screen.Density : screen.Density * step;
    }

    void Read()
    {
        if (read)
            return;
        read = true;
        Markup.Read(Text, Tags, letters);
    }

    void Arrange()
    {
        var size = Node.Rect?.SizeCount ?? 0;
        if (arranged && arrangedSize == size)
            return;
        Read();
        if (UsedFont is not { } font)
            return;
        (arranged, arrangedSize) = (true, size);
        var room = Node.Rect is { } rect && (Wraps || Ellipsis) ? rect.Size.X : float.PositiveInfinity;
        layout.Arrange(letters, font, Size, LineSpacing, Blank, room, Ellipsis ? Wraps ? Node.Rect!.Size.Y : 0 : float.PositiveInfinity);
    }

    void Reread<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        read = false;
        Rearrange(ref field, value);
    }

    void Rearrange<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        arranged = false;
        Rebuild(ref field, value);
        Node?.Rect?.ContentChanged();
    }
}
