/*
 * Examines the node tree of a panel and yields one sentence for each fault. Faults collects the
 * visible lines of text through LinesOf, judges each label once with Fault, compares the lines of
 * different labels in pairs and finally looks for buttons without effect. Boxes are in world
 * coordinates with the origin in the middle of the screen, so those of different nodes can be
 * compared. The sequence is lazy: the panel must stay open and unchanged until it has been read to
 * its end.
 */
using System.Text.RegularExpressions;
using Engine.Input;
using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;
using Group = Engine.Drawing.Group;

namespace Game.Tests.Road;

/// <summary>What a careful eye finds on a panel: texts that are missing, untranslated, cut off or on top of each other, and buttons that do nothing.</summary>
static partial class PanelReview
{
    /// <summary>Units by which letters may touch or leave what they stand in.</summary>
    const float Tolerance = 2;

    /// <summary>Half the height of capital letters, as a share of a line's.</summary>
    const float HalfLetters = 0.27f;

    readonly record struct Box(Vector2 Min, Vector2 Max)
    {
        public static Box Screen { get; } = new(new(-Engine.Drawing.Screen.Width / 2, -Engine.Drawing.Screen.Height / 2), new(Engine.Drawing.Screen.Width / 2, Engine.Drawing.Screen.Height / 2));

        /// <summary>
        /// Boxes that do not meet give a Min beyond Max: 0 to 10 within 20 to 30 becomes 20 to 10,
        /// a width of -10, for which HasRoom is false.
        /// </summary>
        public Box Within(Box other) => new(Vector2.Max(Min, other.Min), Vector2.Min(Max, other.Max));

        public bool HasRoom => Max.X - Min.X > Tolerance && Max.Y - Min.Y > Tolerance;

        public bool Holds(Box other) =>
            other.Min.X >= Min.X - Tolerance && other.Min.Y >= Min.Y - Tolerance && other.Max.X <= Max.X + Tolerance && other.Max.Y <= Max.Y + Tolerance;

        public static Box Of(Node node, Vector2 min, Vector2 max)
        {
            // A mirrored node swaps the corners, so they are sorted again after the
            // transformation.
            var (a, b) = (Vector3.Transform(new(min, 0), node.World), Vector3.Transform(new(max, 0), node.World));
            return new(new(Math.Min(a.X, b.X), Math.Min(a.Y, b.Y)), new(Math.Max(a.X, b.X), Math.Max(a.Y, b.Y)));
        }
    }

    public static IEnumerable<string> Faults(Node panel)
    {
        // A label with no line in sight, such as a row scrolled out of its mask, drops out here
        // and is not judged at all.
        var texts = panel.AllBelow<Label>(inactiveToo: false).Where(IsSeen).SelectMany(LinesOf).ToList();
        foreach (var label in texts.Select(static t => t.Label).Distinct())
            if (Fault(label) is { } fault)
                yield return $"{label.Node.Path} \"{label.Text}\": {fault}";

        for (var i = 0; i < texts.Count; i++)
            for (var k = i + 1; k < texts.Count; k++)
                if (texts[i].Label != texts[k].Label && texts[i].Box.Within(texts[k].Box).HasRoom)
                    yield return $"\"{texts[i].Label.Text}\" and \"{texts[k].Label.Text}\" overlap";

        // A button without a subscriber still counts as working if another component on the same
        // node handles clicks.
        foreach (var button in panel.AllBelow<Button>(inactiveToo: false))
            if (button is { Interactable: true, Clicked: null } && !button.Node.Components.Any(c => c != button && c is IPointerHandler other && other.Handles.HasFlag(PointerEvents.Click)))
                yield return $"{button.Node.Path} does nothing";
    }

    static bool IsSeen(Label label)
    {
        if (label is { Color.A: 0 } || string.IsNullOrWhiteSpace(label.Text))
            return false;
        // Each group is tested by itself; one below 0.05 anywhere above the label hides it.
        for (var node = label.Node; node is not null; node = node.Parent!)
            if (node.Get<Group>() is { Alpha: < 0.05f })
                return false;
        return true;
    }

    static string? Fault(Label label)
    {
        // Finds keys shown in place of their text, such as "Bag_Sell" or "CommonConfirm".
        if (KeyLike().IsMatch(label.Text))
            return "has no text";
        // Tags are removed first, or the word in a colour tag would pass for English.
        if (LanguageManager.systemLanguage == LanguageManager.Chinese && label.Tags && EnglishWords().IsMatch(Tag().Replace(label.Text, "")))
            return "is not translated";
        // With an ellipsis the text is measured anew, at the label's width if it wraps and without
        // limit if not, to compare the room it needs with the room it has.
        var (size, room) = (label.Ellipsis ? label.Measure(label.Wraps ? label.Node.Rect!.Width : float.PositiveInfinity) : label.TextSize, label.Node.Rect!.Size);
        if (label.Ellipsis && (size.X > room.X + Tolerance || label.Wraps && size.Y > room.Y + Tolerance))
            return "is cut off";
        if (label.Wraps && size.Y > room.Y + label.Size * 0.4f)
            return "is higher than its place";
        // Only text without a narrowing mask can leave the screen, since a scrolled list may
        // rightly cut its lines. Places up to 10 units wide are not judged by width.
        return LinesOf(label).Any(line => !line.Clip.Holds(line.Box) && line.Clip.Equals(Box.Screen)) ? "leaves the screen"
            : size.X > room.X + Tolerance && room.X > 10 ? "is wider than its place"
            : null;
    }

    /// <summary>Where its letters are seen, line by line, within the masks above it.</summary>
    static IEnumerable<(Label Label, Box Box, Box Clip)> LinesOf(Label label)
    {
        var clip = Box.Screen;
        for (var node = label.Node; node is not null; node = node.Parent!)
            if (node.Get<Mask>() is not null)
                clip = clip.Within(Box.Of(node, node.Rect!.Min, node.Rect.Max));
        var areas = new List<(Vector2 Min, Vector2 Max)>();
        label.GetAreas(0, label.Text.Length, areas);
        foreach (var (min, max) in areas)
        {
            var (middle, half) = ((min.Y + max.Y) / 2, (max.Y - min.Y) * HalfLetters);
            var box = Box.Of(label.Node, new(min.X, middle - half), new(max.X, middle + half));
            // Unmasked lines keep their full box so that Fault can see them stick out of the
            // screen; masked ones are reduced to the part in sight, so hidden letters overlap
            // nothing.
            if (box.Within(clip) is { HasRoom: true } seen)
                yield return (label, clip.Equals(Box.Screen) ? box : seen, clip);
        }
    }

    [GeneratedRegex("^@|^[A-Za-z]+(_-?[A-Za-z0-9]+)+$|^(Common|Heroinfo)[A-Z]")]
    private static partial Regex KeyLike();

    // The game is called so everywhere.
    [GeneratedRegex("(?!Halyard)\\b[A-Za-z]*[a-z]{3,}")]
    private static partial Regex EnglishWords();

    [GeneratedRegex("<[^>]*>")]
    private static partial Regex Tag();
}
