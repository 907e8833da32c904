namespace Shared.Util;

public static class CheckCn
{
    /// <summary>Whether two or more characters are wide: capital letters, "?", "@" or anything outside ASCII.</summary>
    public static bool isHasChzn_C(string str) => str.Count(c => c is (>= '?' and <= 'Z') or > '\x7F') >= 2;
}
