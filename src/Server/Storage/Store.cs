using System.Globalization;
using System.Security.Cryptography;
using Microsoft.Data.Sqlite;
using Shared.Model;
using SQLitePCL;

namespace Server.Storage;

/// <summary>One changed value of an avatar (hero 0) or of one of its heroes.</summary>
public readonly record struct StoredParam(int Hero, string Name, string Value);

/// <summary>A record of an avatar in the form in which it travels; none when it is gone.</summary>
public readonly record struct StoredRecord(string Kind, int Id, byte[]? Body);

public sealed record Account(string Name, byte[] Secret);

/// <summary>What one avatar is to another, with the time since when.</summary>
public enum Link
{
    Friend,
    Request,
    Blocked,
    Gift,
    GiftTaken,

    /// <summary>To the guild that an avatar belongs to, and to those it would like to.</summary>
    Member,
    Applicant,
}

/// <summary>
/// Everything that outlives the server, in one database file. What was <see cref="Sync"/>ed is there again after the process
/// was killed or the power failed at any moment.
/// </summary>
public sealed partial class Store : IDisposable
{
    /// <summary>A room that has become full is emptied down to the words that are kept.</summary>
    const int MostChat = 190, ChatKept = 150;

    /// <summary>
    /// Each step brings a world from one version to the next. Steps are only ever added. Those before a parameter was renamed
    /// need its old name, in place of the constant that now holds the new one.
    /// </summary>
    static readonly string[] Steps =
    [
        """
        CREATE TABLE IF NOT EXISTS accounts (name TEXT PRIMARY KEY, secret BLOB NOT NULL);
        CREATE TABLE IF NOT EXISTS avatars (id TEXT PRIMARY KEY, account TEXT NOT NULL, name TEXT NOT NULL UNIQUE COLLATE NOCASE);
        CREATE TABLE IF NOT EXISTS params (avatar TEXT, hero INTEGER, name TEXT, value TEXT NOT NULL, PRIMARY KEY (avatar, hero, name)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS bag (avatar TEXT, item TEXT, count INTEGER NOT NULL, time INTEGER NOT NULL, PRIMARY KEY (avatar, item)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS records (avatar TEXT, kind TEXT, id INTEGER, body BLOB NOT NULL, PRIMARY KEY (avatar, kind, id)) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS links (avatar TEXT, kind INTEGER, other TEXT, time INTEGER NOT NULL, PRIMARY KEY (avatar, kind, other)) WITHOUT ROWID;
        CREATE INDEX IF NOT EXISTS linksBack ON links (other, kind);
        CREATE TABLE IF NOT EXISTS usedCodes (code TEXT PRIMARY KEY) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS chat (id INTEGER PRIMARY KEY, body BLOB NOT NULL);
        """,
        """
        ALTER TABLE avatars ADD COLUMN look TEXT NOT NULL DEFAULT '';
        UPDATE avatars SET look = look_of(name);
        CREATE INDEX looks ON avatars (look);
        CREATE TABLE places (avatar TEXT PRIMARY KEY, bracket INTEGER NOT NULL, place INTEGER NOT NULL) WITHOUT ROWID;
        INSERT INTO places SELECT r.avatar, COALESCE((SELECT CAST(b.value AS INTEGER) FROM params b WHERE b.avatar = r.avatar AND b.hero = 0 AND b.name = 'bracket'), 0), CAST(r.value AS INTEGER)
            FROM params r WHERE r.hero = 0 AND r.name = 'brak' AND CAST(r.value AS INTEGER) > 0;
        """,
        """
        CREATE TABLE standings (board INTEGER, avatar TEXT, place INTEGER NOT NULL, PRIMARY KEY (board, avatar)) WITHOUT ROWID;
        INSERT INTO standings SELECT bracket, avatar, place FROM places;
        DROP TABLE places;
        """,
        """
        CREATE TABLE bestFights (board INTEGER, number INTEGER, log BLOB NOT NULL, bout BLOB NOT NULL, PRIMARY KEY (board, number)) WITHOUT ROWID;
        CREATE TABLE guards (bracket INTEGER PRIMARY KEY, defences INTEGER NOT NULL, fight BLOB NOT NULL);
        CREATE TABLE pastPlaces (board INTEGER, day INTEGER, avatar TEXT, place INTEGER NOT NULL, PRIMARY KEY (board, day, avatar)) WITHOUT ROWID;
        CREATE TABLE prizes (avatar TEXT, board INTEGER, place INTEGER NOT NULL, PRIMARY KEY (avatar, board)) WITHOUT ROWID;
        """,
        """
        CREATE TABLE guilds (id TEXT PRIMARY KEY, name TEXT NOT NULL UNIQUE COLLATE NOCASE, look TEXT NOT NULL, body BLOB NOT NULL);
        ALTER TABLE chat ADD COLUMN room TEXT NOT NULL DEFAULT '';
        CREATE INDEX rooms ON chat (room, id);
        """,
        $"""
        CREATE TABLE comments (id INTEGER PRIMARY KEY, hero INTEGER NOT NULL, avatar TEXT NOT NULL, text TEXT NOT NULL, time INTEGER NOT NULL,
            up INTEGER NOT NULL DEFAULT 0, down INTEGER NOT NULL DEFAULT 0, UNIQUE (hero, avatar));
        CREATE INDEX lovedComments ON comments (hero, up - down);
        CREATE INDEX newComments ON comments (hero, id);
        CREATE TABLE votes (comment INTEGER, avatar TEXT, isUp INTEGER NOT NULL, PRIMARY KEY (comment, avatar)) WITHOUT ROWID;
        CREATE INDEX owners ON params (hero) WHERE name = '{ParamNameDefs.Star}';
        """,

        // Rows bear checksums from here on, which older programs cannot write.
        "",
        $"""
        CREATE INDEX avatarsOfAccount ON avatars (account);
        CREATE INDEX levels ON params (CAST(value AS INTEGER) DESC, avatar) WHERE hero = 0 AND name = '{ParamNameDefs.Level}';
        CREATE INDEX stars ON params (CAST(value AS INTEGER) DESC, avatar) WHERE hero = 0 AND name = '{ParamNameDefs.TotalStar}';
        CREATE INDEX floors ON params (CAST(value AS INTEGER) DESC, avatar) WHERE hero = 0 AND name = '{ParamNameDefs.TowerFloor}';
        CREATE TABLE pastBoards (board INTEGER, day INTEGER, part INTEGER, avatars TEXT NOT NULL, PRIMARY KEY (board, day, part));
        INSERT INTO pastBoards SELECT board, day, 0, group_concat(avatar, char(10) ORDER BY place) FROM pastPlaces GROUP BY board, day;
        INSERT INTO pastBoards SELECT -1, MAX(day), 0, '' FROM pastPlaces WHERE board <= 11 HAVING COUNT(*) > 0;
        DROP TABLE pastPlaces;
        """,
        """
        ALTER TABLE chat RENAME TO oldChat;
        CREATE TABLE chat (id INTEGER PRIMARY KEY, body BLOB NOT NULL, room TEXT NOT NULL, partner TEXT NOT NULL);
        INSERT INTO chat SELECT id, body, room, '' FROM oldChat;
        DROP TABLE oldChat;
        CREATE INDEX rooms ON chat (room, partner, id);
        """,
        """
        DROP INDEX linksBack;
        CREATE INDEX linksBack ON links (other, kind, time, avatar);
        """,

        // Whoever was never there is a neighbour, whose floors belong to no month.
        $"""
        DROP INDEX floors;
        INSERT OR REPLACE INTO params SELECT f.avatar, 0, '{ParamNameDefs.TowerFloorScore}',
            COALESCE(CAST(strftime('%Y%m', '2018-01-01', z.value || ' seconds') AS INTEGER), 0) * 1000 + CAST(f.value AS INTEGER)
            FROM params f LEFT JOIN params z ON z.avatar = f.avatar AND z.hero = 0 AND z.name = '{ParamNameDefs.ZeroRefreshTime}'
            WHERE f.hero = 0 AND f.name = '{ParamNameDefs.TowerFloor}' AND CAST(f.value AS INTEGER) > 0;
        CREATE INDEX climbers ON params (CAST(value AS INTEGER) DESC, avatar) WHERE hero = 0 AND name = '{ParamNameDefs.TowerFloorScore}';
        """,

        // What is forged into gear counts in points ten times as large.
        $"UPDATE params SET value = CAST(CAST(value AS INTEGER) / 10 AS TEXT) WHERE name GLOB '{ParamNameDefs.EquipMultiPointPre}*';",
    ];

    readonly SqliteConnection database;
    readonly Dictionary<string, SqliteCommand> commands = [];
    readonly HashSet<string> touched = [];
    bool isOpen;
    bool isSaving;

    /// <param name="file">Null keeps everything in memory.</param>
    /// <param name="newest">The version that a world is brought to, if not that of this program.</param>
    /// <exception cref="InvalidDataException">A newer version of the game has written the file.</exception>
    public Store(string? file, int? newest = null)
    {
        if (file is not null)
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
            Create(file);
        }

        database = Connect(file);
        database.CreateFunction("look_of", (string name) => Names.Look(name));
        Run("PRAGMA journal_mode = WAL");
        Run("PRAGMA synchronous = FULL");
        var version = Version;
        if (version > Steps.Length)
            throw new InvalidDataException($"{file} was written by a newer version of the game.");
        for (; version < (newest ?? Steps.Length); version++)
            Run($"BEGIN; {Steps[version]} PRAGMA user_version = {(version + 1).ToString(CultureInfo.InvariantCulture)}; COMMIT");
        Seal();
    }

    Store(SqliteConnection database) => this.database = database;

    /// <summary>
    /// Whether changes wait for <see cref="Sync"/>, which writes those of many commands at once. Otherwise each command is
    /// written for itself.
    /// </summary>
    public bool IsGrouping { get; set; }

    /// <summary>The avatars that the last <see cref="Save"/> has written to, whether it was completed or not.</summary>
    public IReadOnlySet<string> Touched => touched;

    /// <summary>Whether it has written to any board.</summary>
    public bool HasTouchedPlaces { get; private set; }

    int Version => Read("PRAGMA user_version", static row => row.GetInt32(0)).Single();

    public void Dispose()
    {
        Sync();
        foreach (var command in commands.Values)
            command.Dispose();
        database.Dispose();
    }

    /// <summary>Makes all changes or none of them. Within another call it is part of that.</summary>
    /// <exception cref="GroupLostException">The database has given up the changes of earlier commands with these.</exception>
    public void Save(Action changes)
    {
        if (isSaving)
        {
            changes();
            return;
        }

        touched.Clear();
        HasTouchedPlaces = false;
        if (!isOpen)
            Run("BEGIN");
        (isOpen, isSaving) = (true, true);
        Run("SAVEPOINT command");
        try
        {
            changes();
            Run("RELEASE command");
        }
        catch (Exception error)
        {
            // A full disk may have ended the whole transaction.
            if (raw.sqlite3_get_autocommit(database.Handle) != 0)
            {
                isOpen = false;
                throw IsGrouping ? new GroupLostException(error) : new InvalidOperationException("Nothing was saved", error);
            }

            Run("ROLLBACK TO command");
            Run("RELEASE command");
            throw;
        }
        finally
        {
            isSaving = false;
        }

        if (!IsGrouping)
            Sync();
    }

    /// <summary>Brings everything that was saved to the disk. Only then may anybody hear of it.</summary>
    /// <exception cref="GroupLostException">It could not be written; all of it is undone.</exception>
    public void Sync()
    {
        if (!isOpen)
            return;
        isOpen = false;
        try
        {
            Run("COMMIT");
        }
        catch (SqliteException error)
        {
            if (raw.sqlite3_get_autocommit(database.Handle) == 0)
                Run("ROLLBACK");
            throw new GroupLostException(error);
        }
    }

    /// <summary>Writes a copy of the whole world to a new file. One that was not finished goes, as it may have filled the disk.</summary>
    public void CopyTo(string file)
    {
        try
        {
            Create(file);
            Run("VACUUM INTO $0", file);
        }
        catch (SqliteException)
        {
            File.Delete(file);
            File.Delete($"{file}-journal");
            throw;
        }
    }

    /// <summary>What people say to each other and what proves whose an account is are for no other user of the machine.</summary>
    static void Create(string file)
    {
        if (File.Exists(file))
            return;
        var options = new FileStreamOptions { Mode = FileMode.OpenOrCreate, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        new FileStream(file, options).Dispose();
    }

    /// <summary>Whether the account is nobody's, or belongs to whoever knows this secret.</summary>
    public bool Accepts(Account account) =>
        Read("SELECT secret FROM accounts WHERE name = $0", row => (byte[])row[0], account.Name).TrueForAll(secret => CryptographicOperations.FixedTimeEquals(secret, account.Secret));

    /// <summary>Keeps whose an account is, once it has an avatar: whoever only signs in fills no disk.</summary>
    public void KeepAccount(Account account) =>
        Run("INSERT OR IGNORE INTO accounts SELECT $0, $1 WHERE EXISTS (SELECT 1 FROM avatars WHERE account = $0)", account.Name, account.Secret);

    public List<(string Id, string Name)> FindAvatars(string account) =>
        Read("SELECT id, name FROM avatars WHERE account = $0 ORDER BY rowid", row => (row.GetString(0), row.GetString(1)), account);

    public string? FindAvatarByName(string name) =>
        Read("SELECT id FROM avatars WHERE name = $0", row => row.GetString(0), name).FirstOrDefault();

    public bool HasAvatar(string id) => Read("SELECT 1 FROM avatars WHERE id = $0", _ => true, id).Count > 0;

    public bool IsOn(string account, string avatar) => Read("SELECT 1 FROM avatars WHERE id = $0 AND account = $1", _ => true, avatar, account).Count > 0;

    /// <summary>The avatars with the highest values of a parameter, within limits if need be. There is an index for each that is asked for.</summary>
    public List<(string Id, long Value)> FindHighest(string param, int count, long from = long.MinValue, long to = long.MaxValue) => Read(
        $"SELECT avatar, CAST(value AS INTEGER) FROM params WHERE hero = 0 AND name = '{param}' AND CAST(value AS INTEGER) BETWEEN $1 AND $2 ORDER BY CAST(value AS INTEGER) DESC, avatar LIMIT $0",
        row => (row.GetString(0), row.GetInt64(1)), count, from, to);

    /// <summary>How many avatars have a value of such a parameter within limits, of so many at most.</summary>
    public int Count(string param, int most, long from, long to) => Read(
        $"SELECT COUNT(*) FROM (SELECT 1 FROM params WHERE hero = 0 AND name = '{param}' AND CAST(value AS INTEGER) BETWEEN $1 AND $2 LIMIT $0)", row => row.GetInt32(0), most, from, to).Single();

    /// <summary>Somebody whose name cannot be told from this one.</summary>
    public string? FindAvatarByLook(string name) =>
        Read("SELECT id FROM avatars WHERE name = $0 OR look = $1", row => row.GetString(0), name, Names.Look(name)).FirstOrDefault();

    public void AddAvatar(string id, string account, string name) => Run("INSERT INTO avatars (id, account, name, look) VALUES ($0, $1, $2, $3)", id, account, name, Names.Look(name));

    /// <exception cref="InvalidDataException">Somebody else has this name.</exception>
    public void RenameAvatar(string id, string name)
    {
        if (FindAvatarByName(name) is { } owner && owner != id)
            throw new InvalidDataException($"Somebody else is called {name}");
        Run("UPDATE avatars SET name = $1, look = $2 WHERE id = $0", id, name, Names.Look(name));
    }

    /// <summary>Who stands on a board, from the first to the last. Places count up, but not without gaps.</summary>
    public List<(string Avatar, long Place)> LoadPlaces(int board) =>
        Read("SELECT avatar, place FROM standings WHERE board = $0 ORDER BY place, avatar", row => (row.GetString(0), row.GetInt64(1)), board);

    public bool HasPlaces() => Read("SELECT 1 FROM standings LIMIT 1", _ => true).Count > 0;

    public void SavePlace(int board, string avatar, long place)
    {
        HasTouchedPlaces = true;
        Run("INSERT OR REPLACE INTO standings VALUES ($0, $1, $2)", board, avatar, place);
    }

    public void RemovePlace(int board, string avatar)
    {
        HasTouchedPlaces = true;
        Run("DELETE FROM standings WHERE board = $0 AND avatar = $1", board, avatar);
    }

    public List<StoredParam> LoadParams(string avatar) => Read(
        "SELECT hero, name, value FROM params WHERE avatar = $0",
        row => new StoredParam(row.GetInt32(0), row.GetString(1), row.GetString(2)), avatar);

    public List<(string Item, int Count, long Time)> LoadBag(string avatar) => Read(
        "SELECT item, count, time FROM bag WHERE avatar = $0",
        row => (row.GetString(0), row.GetInt32(1), row.GetInt64(2)), avatar);

    public List<StoredRecord> LoadRecords(string avatar) => Read(
        "SELECT kind, id, body FROM records WHERE avatar = $0 ORDER BY id",
        row => new StoredRecord(row.GetString(0), row.GetInt32(1), (byte[])row[2]), avatar);

    public List<string> FindAvatarsWithout(string kind) =>
        Read("SELECT id FROM avatars a WHERE NOT EXISTS (SELECT 1 FROM records WHERE avatar = a.id AND kind = $0)", row => row.GetString(0), kind);

    public byte[]? FindRecord(string avatar, string kind, int id = 0) =>
        Read("SELECT body FROM records WHERE avatar = $0 AND kind = $1 AND id = $2", row => (byte[])row[0], avatar, kind, id).FirstOrDefault();

    public void SaveParam(string avatar, StoredParam param)
    {
        touched.Add(avatar);
        Run("INSERT OR REPLACE INTO params VALUES ($0, $1, $2, $3)", avatar, param.Hero, param.Name, param.Value);
    }

    /// <summary>What is used up stays known with a count of 0.</summary>
    public void SaveItem(string avatar, string item, int count, long time)
    {
        touched.Add(avatar);
        Run("INSERT OR REPLACE INTO bag VALUES ($0, $1, $2, $3)", avatar, item, count, time);
    }

    public void SaveRecord(string avatar, StoredRecord record)
    {
        touched.Add(avatar);
        if (record.Body is not null)
            Run("INSERT OR REPLACE INTO records VALUES ($0, $1, $2, $3)", avatar, record.Kind, record.Id, record.Body);
        else
            Run("DELETE FROM records WHERE avatar = $0 AND kind = $1 AND id = $2", avatar, record.Kind, record.Id);
    }

    public List<string> FindLinks(string avatar, Link kind) => Read(
        "SELECT other FROM links WHERE avatar = $0 AND kind = $1 ORDER BY time, other", row => row.GetString(0), avatar, (int)kind);

    /// <summary>Who has such a link to the avatar; if there are more, those who have come last.</summary>
    public List<string> FindLinksTo(string avatar, Link kind, int most = int.MaxValue)
    {
        var others = Read("SELECT avatar FROM links WHERE other = $0 AND kind = $1 ORDER BY time DESC, avatar DESC LIMIT $2", row => row.GetString(0), avatar, (int)kind, most);
        others.Reverse();
        return others;
    }

    /// <summary>How many members a guild has, and how many of them have come since a moment. Neighbours never come and are always there.</summary>
    public (int All, int Awake) CountMembers(string guild, long since) => Read(
        $"""
        SELECT COUNT(*), COALESCE(SUM(COALESCE(CAST(p.value AS INTEGER) > $1, 1)), 0) FROM links l
            LEFT JOIN params p ON p.avatar = l.avatar AND p.hero = 0 AND p.name = '{ParamNameDefs.LastLoginTime}' WHERE l.other = $0 AND l.kind = {(int)Link.Member}
        """, row => (row.GetInt32(0), row.GetInt32(1)), guild, since).Single();

    /// <summary>Since when there is the link; 0 without one.</summary>
    public long FindLink(string avatar, Link kind, string other) => Read(
        "SELECT time FROM links WHERE avatar = $0 AND kind = $1 AND other = $2", row => row.GetInt64(0), avatar, (int)kind, other).FirstOrDefault();

    public void SaveLink(string avatar, Link kind, string other, long time) =>
        Run("INSERT OR REPLACE INTO links VALUES ($0, $1, $2, $3)", avatar, (int)kind, other, time);

    public void RemoveLink(string avatar, Link kind, string other) =>
        Run("DELETE FROM links WHERE avatar = $0 AND kind = $1 AND other = $2", avatar, (int)kind, other);

    /// <summary>True only for the first who uses this code.</summary>
    public bool UseCode(string code)
    {
        var isFirst = Read("SELECT 1 FROM usedCodes WHERE code = $0", _ => true, code).Count == 0;
        if (isFirst)
            Run("INSERT INTO usedCodes VALUES ($0)", code);
        return isFirst;
    }

    /// <summary>What was said last, from old to new. Each channel, each guild and each captain's private talk has a room of its own.</summary>
    public List<byte[]> LoadChat(string room = "") => Read("SELECT body FROM chat WHERE room = $0 ORDER BY id", row => (byte[])row[0], room);

    /// <param name="partner">With whom a captain talks. All of them share the room evenly, so nobody pushes out what others have said.</param>
    public void AddChat(byte[] body, string room = "", string partner = "")
    {
        Run("INSERT INTO chat (body, room, partner) VALUES ($0, $1, $2)", body, room, partner);
        if (Read("SELECT COUNT(*) FROM chat WHERE room = $0", static row => row.GetInt32(0), room).Single() < MostChat)
            return;
        Run("""
            DELETE FROM chat WHERE id IN (SELECT id FROM (SELECT id, ROW_NUMBER() OVER (PARTITION BY partner ORDER BY id DESC) AS age FROM chat WHERE room = $0)
                ORDER BY age, id DESC LIMIT -1 OFFSET $1)
            """, room, ChatKept);
    }

    public void MoveChat(string from, string to) => Run("UPDATE chat SET room = $1 WHERE room = $0", from, to);

    public List<(string Id, byte[] Body)> LoadGuilds() => Read("SELECT id, body FROM guilds ORDER BY rowid", row => (row.GetString(0), (byte[])row[1]));

    public byte[]? FindGuild(string id) => Read("SELECT body FROM guilds WHERE id = $0", row => (byte[])row[0], id).FirstOrDefault();

    public void SaveGuild(string id, string name, byte[] body) => Run(
        "INSERT INTO guilds VALUES ($0, $1, $2, $3) ON CONFLICT (id) DO UPDATE SET body = excluded.body", id, name, Names.Look(name), body);

    /// <summary>A guild whose name cannot be told from this one.</summary>
    public string? FindGuildByLook(string name) =>
        Read("SELECT id FROM guilds WHERE name = $0 OR look = $1", row => row.GetString(0), name, Names.Look(name)).FirstOrDefault();

    /// <summary>With all that was said there and who wished to come.</summary>
    public void RemoveGuild(string id)
    {
        Run("DELETE FROM guilds WHERE id = $0", id);
        Run("DELETE FROM records WHERE avatar = $0", id);
        Run("DELETE FROM links WHERE other = $0 AND kind IN ($1, $2)", id, (int)Link.Member, (int)Link.Applicant);
        Run("DELETE FROM chat WHERE room = $0", id);
    }

    void Run(string sql, params ReadOnlySpan<object> values)
    {
        Prepare(sql, values).ExecuteNonQuery();
    }

    List<T> Read<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object> values)
    {
        using var rows = Prepare(sql, values).ExecuteReader();
        var list = new List<T>();
        while (rows.Read())
            list.Add(read(rows));
        return list;
    }

    /// <summary>Statements are parsed once and used again.</summary>
    SqliteCommand Prepare(string sql, ReadOnlySpan<object> values)
    {
        if (!commands.TryGetValue(sql, out var command))
        {
            commands.Add(sql, command = database.CreateCommand());
            command.CommandText = sql;
            for (var i = 0; i < values.Length; i++)
                command.Parameters.Add(new SqliteParameter { ParameterName = $"${i}" });
        }

        for (var i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i];
        return command;
    }
}
