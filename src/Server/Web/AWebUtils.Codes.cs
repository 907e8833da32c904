using Shared.Util;

namespace Server.Web;

public static partial class AWebUtils
{
    /// <summary>Without the letters that people take for digits.</summary>
    const string startChars = "7k3x9fq2wz5hb8m4tn6vcyr0jdgp1eusia";

    static readonly Random rdm = new();

    public static string GetRandomString(int count) =>
        string.Create(count, 0, (text, _) =>
        {
            foreach (ref var character in text)
                character = startChars[ApiRandom.Instance.Next(startChars.Length)];
        });

    /// <summary>A code whose later characters follow from its first ones, so that a mistyped one is noticed without a list.</summary>
    public static string GetEncryptCode(int length, int ikeyCount)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(ikeyCount, 1);
        var slots = new int[ikeyCount];
        lock (rdm)
            foreach (ref var slot in slots.AsSpan())
                slot = rdm.Next(startChars.Length);

        var code = slots.Select(slot => startChars[slot]).ToList();
        for (var i = ikeyCount; i < length; i++)
            code.Add(Next(slots, i));
        return string.Concat(code);
    }

    /// <summary>Looks at the characters that follow from the first one.</summary>
    public static bool DetectEncryptCode(string scode, int ikeyCount)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(ikeyCount, 1);
        var slots = scode.Take(ikeyCount).Select(character => startChars.IndexOf(character, StringComparison.Ordinal)).ToArray();
        for (var i = ikeyCount; i < scode.Length; i += ikeyCount)
            if (scode[i] != Next(slots, i))
                return false;
        return true;
    }

    static char Next(int[] slots, int position)
    {
        ref var slot = ref slots[position % slots.Length];
        slot += (position * 5) + 3;
        return startChars[slot % startChars.Length];
    }
}
