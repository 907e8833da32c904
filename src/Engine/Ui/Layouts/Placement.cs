using Microsoft.Xna.Framework;

namespace Engine.Ui.Layouts;

/// <summary>
/// Turns the short placement attributes into anchors. With a length, an edge holds the element there and none centres it;
/// without one it stretches between its edges, which are the parent's where not given. Distances are measured inwards.
/// </summary>
static class Placement
{
    public static bool TryRead(string attribute, string value, ref Values values)
    {
        switch (attribute)
        {
            case "left": values.Left = LayoutTypes.Number(value); break;
            case "right": values.Right = LayoutTypes.Number(value); break;
            case "top": values.Top = LayoutTypes.Number(value); break;
            case "bottom": values.Bottom = LayoutTypes.Number(value); break;
            case "width": values.Width = LayoutTypes.Number(value); break;
            case "height": values.Height = LayoutTypes.Number(value); break;
            case "x": values.X = LayoutTypes.Number(value); break;
            case "y": values.Y = LayoutTypes.Number(value); break;
            // A single number is a text's own size.
            case "size" when value.Contains(','): (values.Width, values.Height) = Pair(value); break;
            case "pivot": values.Pivot = new(Pair(value).Item1, Pair(value).Item2); break;
            case "margin":
                var edges = LayoutTypes.Edges(value);
                (values.Left, values.Top, values.Right, values.Bottom) = (edges.Left, edges.Top, edges.Right, edges.Bottom);
                break;
            default: return false;
        }

        return true;
    }

    public static void Apply(in Values values, Rect rect)
    {
        // What takes its size from its content grows away from the edge that holds it.
        var pivot = values.Pivot ?? new(Holding(values.Left, values.Right, values.Width), Holding(values.Bottom, values.Top, values.Height));
        var fills = values == default(Values) with { Pivot = values.Pivot };
        var (minX, maxX, widthDelta, x) = Axis(fills, values.Left, values.Right, values.Width, values.X, pivot.X);
        var (minY, maxY, heightDelta, y) = Axis(fills, values.Bottom, values.Top, values.Height, values.Y, pivot.Y);
        rect.Pivot = pivot;
        rect.AnchorMin = new(minX, minY);
        rect.AnchorMax = new(maxX, maxY);
        rect.SizeDelta = new(widthDelta, heightDelta);
        rect.AnchoredPosition = new(x, y);
    }

    /// <summary>The pivot never changes where an element stands, only what it turns and grows around.</summary>
    static (float Min, float Max, float Delta, float Position) Axis(bool fills, float? low, float? high, float? length, float? offset, float pivot)
    {
        if (fills || (low is not null && high is not null) || (length is null && (low ?? high) is not null))
        {
            var (l, h) = (low ?? 0, high ?? 0);
            return (0, 1, -l - h, l * (1 - pivot) - h * pivot + (offset ?? 0));
        }

        var size = length ?? 0;
        if (low is { } near)
            return (0, 0, size, near + size * pivot + (offset ?? 0));
        if (high is { } far)
            return (1, 1, size, -far - size * (1 - pivot) + (offset ?? 0));
        return length is null ? (0, 1, 0, offset ?? 0) : (0.5f, 0.5f, size, (pivot - 0.5f) * size + (offset ?? 0));
    }

    static float Holding(float? low, float? high, float? length) => (low, high, length) switch
    {
        (not null, null, null) => 0,
        (null, not null, null) => 1,
        _ => 0.5f,
    };

    static (float, float) Pair(string value) =>
        LayoutTypes.Numbers(value) is [var a, var b] ? (a, b) : throw new FormatException($"\"{value}\" is not a pair of numbers");

    public record struct Values(
        float? Left, float? Right, float? Top, float? Bottom, float? Width, float? Height, float? X, float? Y, Vector2? Pivot);
}
