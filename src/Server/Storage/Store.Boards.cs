namespace Server.Storage;

// How boards stood, who guards a bracket, and which fights are worth retelling.
public sealed partial class Store
{
    public List<byte[]> LoadBestFights(int board) => Read("SELECT log FROM bestFights WHERE board = $0 ORDER BY number", row => (byte[])row[0], board);

    public (byte[] Log, byte[] Bout)? FindBestFight(int board, int number) => Read(
        "SELECT log, bout FROM bestFights WHERE board = $0 AND number = $1", row => ((byte[], byte[])?)((byte[])row[0], (byte[])row[1]), board, number).FirstOrDefault();

    /// <summary>Adds one and forgets the oldest beyond a number.</summary>
    public void SaveBestFight(int board, int number, byte[] log, byte[] bout, int kept)
    {
        Run("INSERT OR REPLACE INTO bestFights VALUES ($0, $1, $2, $3)", board, number, log, bout);
        Run("DELETE FROM bestFights WHERE board = $0 AND number NOT IN (SELECT number FROM bestFights WHERE board = $0 ORDER BY number DESC LIMIT $1)", board, kept);
    }

    public (int Defences, byte[] Fight)? FindGuard(int bracket) =>
        Read("SELECT defences, fight FROM guards WHERE bracket = $0", row => ((int, byte[])?)(row.GetInt32(0), (byte[])row[1]), bracket).FirstOrDefault();

    public void SaveGuard(int bracket, int defences, byte[] fight) => Run("INSERT OR REPLACE INTO guards VALUES ($0, $1, $2)", bracket, defences, fight);

    public void RemoveGuard(int bracket) => Run("DELETE FROM guards WHERE bracket = $0", bracket);

    /// <summary>The last day whose end a board remembers; null before the first.</summary>
    public int? FindLastDay(int board) => Read("SELECT MAX(day) FROM pastBoards WHERE board = $0", row => row.IsDBNull(0) ? (int?)null : row.GetInt32(0), board).Single();

    /// <summary>
    /// Keeps a part of how a board stood at the end of a day. Before a certain day only the last is remembered, besides the last of
    /// so many weeks, and none that is still to come.
    /// </summary>
    public void SaveBoard(int board, int day, int part, string avatars, int since, int weeks)
    {
        if (part == 0)
            Run("""
                DELETE FROM pastBoards WHERE board = $0 AND (day >= $1 OR day < (SELECT MAX(day) FROM pastBoards WHERE board = $0 AND day < $2)
                    AND day NOT IN (SELECT MAX(day) FROM pastBoards WHERE board = $0 AND day >= $2 - 7 * $3 GROUP BY day / 7))
                """, board, day, since, weeks);
        Run("INSERT INTO pastBoards VALUES ($0, $1, $2, $3)", board, day, part, avatars);
    }

    /// <summary>How a board stood when the last day before this one ended.</summary>
    public (int Day, string[] Avatars)? FindBoard(int board, int before)
    {
        var parts = Read(
            "SELECT day, avatars FROM pastBoards WHERE board = $0 AND day = (SELECT MAX(day) FROM pastBoards WHERE board = $0 AND day < $1) ORDER BY part",
            row => (Day: row.GetInt32(0), Avatars: row.GetString(1).Split('\n')), board, before);
        return parts.Count == 0 ? null : (parts[0].Day, [.. parts.SelectMany(static part => part.Avatars)]);
    }

    /// <summary>The places that a player is still to be paid for from a time when they were worked out for everybody at once. They are given out once.</summary>
    public List<(int Board, int Place)> TakePrizes(string avatar)
    {
        var prizes = Read("SELECT board, place FROM prizes WHERE avatar = $0 ORDER BY board", row => (row.GetInt32(0), row.GetInt32(1)), avatar);
        if (prizes.Count > 0)
            Run("DELETE FROM prizes WHERE avatar = $0", avatar);
        return prizes;
    }
}
