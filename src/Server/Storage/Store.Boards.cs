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

    /// <summary>The last day that was ended on the boards up to this one; null before the first.</summary>
    public int? FindLastDay(int lastBoard) =>
        Read("SELECT MAX(day) FROM pastPlaces WHERE board <= $0", row => row.IsDBNull(0) ? (int?)null : row.GetInt32(0), lastBoard).Single();

    /// <summary>Keeps how the boards up to this one stand at the end of a day.</summary>
    public void EndDay(int day, int lastBoard)
    {
        Run("DELETE FROM pastPlaces WHERE board <= $0", lastBoard);
        Run("INSERT INTO pastPlaces SELECT board, $0, avatar, ROW_NUMBER() OVER (PARTITION BY board ORDER BY place, avatar) FROM standings WHERE board <= $1", day, lastBoard);
    }

    /// <summary>Keeps a board that is not made of <see cref="LoadPlaces"/>, and the one of the day before it.</summary>
    public void SavePastPlaces(int board, int day, IEnumerable<string> avatars)
    {
        Run("DELETE FROM pastPlaces WHERE board = $0 AND (day >= $1 OR day < (SELECT MAX(day) FROM pastPlaces WHERE board = $0 AND day < $1))", board, day);
        foreach (var (place, avatar) in avatars.Index())
            Run("INSERT INTO pastPlaces VALUES ($0, $1, $2, $3)", board, day, avatar, place + 1);
    }

    public bool HasPastPlaces(int board, int before) => Read("SELECT 1 FROM pastPlaces WHERE board = $0 AND day < $1 LIMIT 1", _ => true, board, before).Count > 0;

    /// <summary>Where somebody stood when the last day before this one ended; 0 for nowhere.</summary>
    public int FindPastPlace(int board, int before, string avatar) => Read(
        "SELECT place FROM pastPlaces WHERE board = $0 AND avatar = $2 AND day = (SELECT MAX(day) FROM pastPlaces WHERE board = $0 AND day < $1)",
        row => row.GetInt32(0), board, before, avatar).FirstOrDefault();

    /// <summary>Has everybody's place on the boards up to this one paid, as the last day has left it.</summary>
    public void AwardPlaces(int lastBoard) => Run("INSERT OR REPLACE INTO prizes SELECT avatar, board, place FROM pastPlaces WHERE board <= $0", lastBoard);

    /// <summary>Has places paid that follow from two parameters, the more important one first. Who has none of them has no place.</summary>
    public void AwardHighest(int board, string param, string second) => Run(
        """
        INSERT OR REPLACE INTO prizes SELECT avatar, $0, ROW_NUMBER() OVER (ORDER BY SUM(value * (name = $1)) DESC, SUM(value * (name = $2)) DESC, avatar)
            FROM params WHERE hero = 0 AND name IN ($1, $2) AND CAST(value AS INTEGER) > 0 GROUP BY avatar
        """, board, param, second);

    /// <summary>Has the places of one board paid as a prize of another number, in place of what was awarded there before.</summary>
    public void AwardBoard(int board, int prize) => Run("INSERT OR REPLACE INTO prizes SELECT avatar, $1, place FROM pastPlaces WHERE board = $0", board, prize);

    /// <summary>The places that a player is still to be paid for. They are given out once.</summary>
    public List<(int Board, int Place)> TakePrizes(string avatar)
    {
        var prizes = Read("SELECT board, place FROM prizes WHERE avatar = $0 ORDER BY board", row => (row.GetInt32(0), row.GetInt32(1)), avatar);
        if (prizes.Count > 0)
            Run("DELETE FROM prizes WHERE avatar = $0", avatar);
        return prizes;
    }
}
