using System.Globalization;
using System.Text;
using Shared.Tables;

namespace Shared.Model;

/// <summary>What a name may be made of, and which names people would take for the same.</summary>
public static class Names
{
    // Letters to the standard, blanks to the eye. The last is no sign at all, and nothing that holds it can be normalized.
    const string Invisible = "\u115F\u1160\u17B4\u17B5\u3164\uFFA0\uFFFE";

    // Each letter of the first text looks like the one below it.
    const string OddLetters = "Il1|!Ι0OОоοΟеЕΕаАαΑрРρΡсСϲуУΥхХχΧіІјЈѕЅһНнΗкКκΚмМΜтТτΤвВΒΖΝνυ";
    const string LooksLike = "llllllooooooeeeaaaappppcccyyyxxxxiijjsshhhhkkkkmmmttttbbbznvu";

    /// <summary>How wide a name is, in narrow letters; Chinese ones count twice.</summary>
    public static int Width(string name) => name.Sum(static letter => letter < 0x80 ? 1 : 2);

    /// <summary>Whether a captain may be called so.</summary>
    public static bool IsAllowed(string name) => Width(name) is >= InitValueDefs.ShortestNameLength and <= InitValueDefs.LongestNameLength && IsReadable(name);

    /// <summary>Letters and digits that can be seen, with single signs and blanks between them.</summary>
    public static bool IsReadable(string name)
    {
        if (name.Any(Invisible.Contains) || !name.IsNormalized(NormalizationForm.FormKC))
            return false;
        var hasLetter = false;
        var wasSign = true;
        foreach (var rune in name.EnumerateRunes())
        {
            var isLetter = Rune.IsLetterOrDigit(rune);
            var isAllowed = isLetter || !wasSign && (rune.Value == ' ' || Rune.IsPunctuation(rune) || Rune.GetUnicodeCategory(rune) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark);
            if (!isAllowed)
                return false;
            (hasLetter, wasSign) = (hasLetter || isLetter, !isLetter);
        }

        return hasLetter && !name.EndsWith(' ');
    }

    /// <summary>The same text for names that cannot be told apart at a glance.</summary>
    public static string Look(string name)
    {
        var look = new StringBuilder(name.Length);
        foreach (var letter in name)
            look.Append(OddLetters.IndexOf(letter) is >= 0 and var odd ? LooksLike[odd] : char.ToLowerInvariant(letter));
        return look.ToString();
    }
}
