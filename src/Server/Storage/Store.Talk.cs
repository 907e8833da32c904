using Microsoft.Data.Sqlite;
using Shared.Model;

namespace Server.Storage;

/// <summary>What an avatar has said about a hero.</summary>
/// <param name="Vote">How the reader has voted on it; null for not at all.</param>
public sealed record HeroComment(long Id, string Author, string Name, string Level, string Text, int Up, int Down, bool? Vote);

// What captains say about heroes, and how many have them.
public sealed partial class Store
{
    /// <summary>Nobody reads those whom they have blocked.</summary>
    const string Comments = $"""
        SELECT c.id, c.avatar, a.name, COALESCE(l.value, '1'), c.text, c.up, c.down, v.isUp FROM comments c
            JOIN avatars a ON a.id = c.avatar
            LEFT JOIN params l ON l.avatar = c.avatar AND l.hero = 0 AND l.name = '{ParamNameDefs.Level}'
            LEFT JOIN votes v ON v.comment = c.id AND v.avatar = $1
            WHERE c.hero = $0 AND NOT EXISTS (SELECT 1 FROM links b WHERE b.avatar = $1 AND b.kind = $2 AND b.other = c.avatar)
        """;

    /// <summary>What pleased most, as long as it pleased more readers than not.</summary>
    public List<HeroComment> FindLoved(int hero, string reader, int count) =>
        Read($"{Comments} AND c.up > c.down ORDER BY c.up - c.down DESC, c.id DESC LIMIT $3", ReadComment, hero, reader, (int)Link.Blocked, count);

    public List<HeroComment> FindNewest(int hero, string reader, int count) => Read($"{Comments} ORDER BY c.id DESC LIMIT $3", ReadComment, hero, reader, (int)Link.Blocked, count);

    public HeroComment? FindComment(int hero, string author) => Read($"{Comments} AND c.avatar = $1", ReadComment, hero, author, (int)Link.Blocked).FirstOrDefault();

    public string? FindCommentAuthor(long id) => Read("SELECT avatar FROM comments WHERE id = $0", static row => row.GetString(0), id).FirstOrDefault();

    /// <summary>Each avatar says one thing about a hero.</summary>
    /// <returns>Whether it was the first.</returns>
    public bool AddComment(int hero, string author, string text, long time)
    {
        if (FindComment(hero, author) is not null)
            return false;
        Run("INSERT INTO comments (hero, avatar, text, time) VALUES ($0, $1, $2, $3)", hero, author, text, time);
        return true;
    }

    /// <returns>Whether it was the reader's first vote on this comment.</returns>
    public bool AddVote(long comment, string reader, bool isUp)
    {
        if (Read("SELECT 1 FROM votes WHERE comment = $0 AND avatar = $1", static _ => true, comment, reader).Count > 0)
            return false;
        Run("INSERT INTO votes VALUES ($0, $1, $2)", comment, reader, isUp ? 1 : 0);
        Run("UPDATE comments SET up = up + $1, down = down + 1 - $1 WHERE id = $0", comment, isUp ? 1 : 0);
        return true;
    }

    /// <summary>How many avatars there are, and how many of them have the hero.</summary>
    public (int All, int Owners) CountOwners(int hero) => Read(
        $"SELECT (SELECT COUNT(*) FROM avatars), (SELECT COUNT(*) FROM params WHERE hero = $0 AND name = '{ParamNameDefs.Star}')", static row => (row.GetInt32(0), row.GetInt32(1)), hero).Single();

    static HeroComment ReadComment(SqliteDataReader row) => new(row.GetInt64(0), row.GetString(1), row.GetString(2), row.GetString(3), row.GetString(4),
        row.GetInt32(5), row.GetInt32(6), row.IsDBNull(7) ? null : row.GetInt32(7) == 1);
}
