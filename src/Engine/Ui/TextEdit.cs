using System.Globalization;

namespace Engine.Ui;

/// <summary>
/// A text with a caret and a selection. Both always stand between whole characters as people see them,
/// however many chars those take.
/// </summary>
public sealed class TextEdit
{
    public string Text { get; private set; } = "";
    public int Caret { get; private set; }

    /// <summary>The other end of the selection.</summary>
    public int Anchor { get; private set; }

    public int First => Math.Min(Caret, Anchor);
    public int Last => Math.Max(Caret, Anchor);
    public string Selected => Text[First..Last];

    /// <summary>Replaces everything and stands at the end.</summary>
    public void Reset(string text)
    {
        Text = text;
        Caret = Anchor = text.Length;
    }

    /// <summary>Replaces everything too, but stays in front of what follows the caret, if that is still there.</summary>
    public void Correct(string text)
    {
        var rest = Text[Caret..];
        Reset(text);
        if (text.EndsWith(rest, StringComparison.OrdinalIgnoreCase))
            Place(text.Length - rest.Length);
    }

    public void Place(int index, bool extend = false)
    {
        index = Math.Clamp(index, 0, Text.Length);
        Caret = index == Text.Length ? index : Previous(index + 1);
        if (!extend)
            Anchor = Caret;
    }

    /// <summary>To the start or the end of the paragraph.</summary>
    public void ToEdge(int direction, bool extend) =>
        Place(direction < 0 ? Text.AsSpan(0, Caret).LastIndexOf('\n') + 1 : Text.IndexOf('\n', Caret) is >= 0 and var end ? end : Text.Length, extend);

    public void SelectAll() => (Anchor, Caret) = (0, Text.Length);

    public void SelectWord()
    {
        var at = Caret;
        Place(StepFrom(Math.Min(at + 1, Text.Length), -1, true));
        Place(StepFrom(Caret, 1, true), extend: true);
        while (Caret > at && char.IsWhiteSpace(Text[Caret - 1]))
            Caret--;
    }

    /// <summary>Without extending, a selection collapses to the side it is left by.</summary>
    public void Step(int direction, bool word, bool extend)
    {
        if (!extend && First != Last && !word)
            Place(direction < 0 ? First : Last);
        else
            Place(StepFrom(Caret, direction, word), extend);
    }

    /// <summary>Replaces the selection with as many whole characters as there is room for.</summary>
    public void Insert(string text, int mostChars = int.MaxValue)
    {
        var room = mostChars - (Text.Length - (Last - First));
        var length = 0;
        while (length < text.Length && length + StringInfo.GetNextTextElementLength(text, length) is var next && next <= room)
            length = next;
        Replace(text[..length]);
    }

    /// <summary>Removes the selection, or else what is next to the caret.</summary>
    public void Erase(int direction, bool word)
    {
        if (First == Last)
            Place(StepFrom(Caret, direction, word), extend: true);
        Replace("");
    }

    void Replace(string text)
    {
        var first = First;
        Text = string.Concat(Text.AsSpan(0, first), text, Text.AsSpan(Last));
        Place(first + text.Length);
    }

    int StepFrom(int index, int direction, bool word)
    {
        if (!word)
            return direction < 0 ? Previous(index) : Next(index);
        if (direction < 0)
        {
            while (index > 0 && char.IsWhiteSpace(Text[index - 1]))
                index--;
            while (index > 0 && !char.IsWhiteSpace(Text[index - 1]))
                index--;
            return index;
        }

        while (index < Text.Length && !char.IsWhiteSpace(Text[index]))
            index++;
        while (index < Text.Length && char.IsWhiteSpace(Text[index]))
            index++;
        return index;
    }

    int Next(int index) => index >= Text.Length ? index : index + StringInfo.GetNextTextElementLength(Text, index);

    /// <summary>The last boundary before an index; characters can only be told apart from the start.</summary>
    int Previous(int index)
    {
        var boundary = 0;
        for (var next = 0; next < index; next = Next(next))
            boundary = next;
        return boundary;
    }
}
