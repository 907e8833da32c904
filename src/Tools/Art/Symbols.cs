using System.Text.Json;
using System.Text.RegularExpressions;
using Tools.Build;
using static System.FormattableString;

namespace Tools.Art;

/// <summary>One-colour symbols from the icon package.</summary>
public sealed partial class Symbols(ContentFolder content)
{
    const double CanvasSize = 512;

    readonly Lazy<JsonElement> icons = new(() => JsonDocument
        .Parse(File.ReadAllBytes(content.Full("node_modules/@iconify-json/game-icons/icons.json"))).RootElement.GetProperty("icons"));

    public bool Has(string name) => icons.Value.TryGetProperty(name, out _);

    /// <summary>The symbol around the origin, running from white into the tint.</summary>
    /// <param name="edge">Width of the ink edge on the symbol's own canvas; none below 26 units of size.</param>
    public string Draw(string name, double size, string tint, double edge = 0)
    {
        if (!icons.Value.TryGetProperty(name, out var icon))
            throw new InvalidDataException($"there is no symbol {name}");

        var path = PathData().Match(icon.GetProperty("body").GetString()!).Groups[1].Value;
        var (paint, definition) = Svg.Gradient(across: false, (0, Colors.White), (0.45, Colors.Mix(Colors.White, tint, 0.3)), (1, tint));
        var ink = edge > 0 ? Svg.Place(0, 14, Svg.Swollen(path, Colors.Ink, edge)) + Svg.Swollen(path, Colors.Ink, edge) : "";
        return definition + Svg.Group(Invariant($"translate({-size / 2} {-size / 2}) scale({size / CanvasSize})"), ink + Svg.Fill(path, paint));
    }

    [GeneratedRegex(" d=\"([^\"]+)\"")]
    private static partial Regex PathData();
}
