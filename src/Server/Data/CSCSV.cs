namespace Server.Data;

/// <summary>Cuts text tables into rows of fields. Quotes carry no meaning: a tab between them still ends the field.</summary>
public static class CSCSV
{
    public static bool OpenCSVFile(List<string[]> mycsvdt, string filepath)
    {
        ParseFile(mycsvdt, File.ReadAllText(filepath));
        return true;
    }

    /// <summary>Appends the rows of a text; blank lines are none.</summary>
    public static void ParseFile(List<string[]> mycsvdt, string sContent) => ParseFile(mycsvdt, sContent, int.MaxValue, '\t');

    /// <summary>Cuts lines into at most <paramref name="countLimit"/> fields, of which the last keeps the rest.</summary>
    public static void ParseFile(List<string[]> mycsvdt, string sContent, int countLimit, params char[] spliters)
    {
        foreach (var line in sContent.Split(['\r', '\n'], StringSplitOptions.RemoveEmptyEntries))
            mycsvdt.Add(line.Replace("\"", "", StringComparison.Ordinal).Split(spliters, countLimit));
    }
}
