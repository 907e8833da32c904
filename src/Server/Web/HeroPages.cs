/*
 * Answers HTTP requests for hero comments, votes and a percentage per hero out of the running game
 * worlds. Map puts a query rewrite into the pipeline and registers the same four pages under two
 * roots. The list, add and vote pages go through For, which finds the world where the avatar is
 * signed in and runs the page there; the percentage page picks its world by id and needs no token.
 * What HeroTalk returns is turned into private records whose member names are the JSON names
 * clients read.
 */
using System.Globalization;
using System.Text.Json;
using Server.Storage;
using Server.World;

namespace Server.Web;

/// <summary>The talk about heroes. Whoever reads or writes is a player who is in the game, and shows the token of their login.</summary>
static class HeroPages
{
    const string Scheme = "Bearer ";

    /// <summary>Clients know the members by their very names.</summary>
    static readonly JsonSerializerOptions AsNamed = new();

    /// <param name="worlds">By the id under which players choose them.</param>
    public static void Map(WebApplication web, IReadOnlyDictionary<string, GameServer> worlds)
    {
        // Clients write a plus as it is.
        web.Use(static (context, next) =>
        {
            // Query parsing turns a bare plus into a space, so "a+b" would reach a handler as "a
            // b". This runs for every request of the web application, not only for these pages.
            context.Request.QueryString = new(context.Request.QueryString.Value?.Replace("+", "%2B", StringComparison.Ordinal));
            return next(context);
        });

        // Channels at home and abroad ask under different addresses.
        foreach (var root in new[] { "/account/api/HeroStat", "/web/api/HeroStat" })
        {
            var pages = web.MapGroup(root);
            // An unknown server id gives err "1" with status 200. The share has at most two
            // decimals and a point in any culture: 7 becomes "7", 12.5 becomes "12.5".
            pages.MapGet("HeroGainedPercentage", async (int contentID, string serverid) => worlds.GetValueOrDefault(serverid) is { } server
                ? Results.Json(new Answer("0", (await server.Ask(world => HeroTalk.FindShare(world, contentID))).ToString("0.##", CultureInfo.InvariantCulture)))
                : Results.Json(Answer.Of(false)));
            pages.MapGet("HeroDiscussList", (HttpRequest request, int contentID, string avatarID) => For(request, avatarID, world =>
            {
                var (hot, recent, mine) = HeroTalk.Read(world, contentID, avatarID);
                return new Talk([.. hot.Select(Comment.Of)], [.. recent.Select(Comment.Of)], mine is null ? null : Comment.Of(mine));
            }));
            pages.MapGet("HeroDiscussAdd", (HttpRequest request, int contentID, string content, string avatarID) =>
                For(request, avatarID, world => Answer.Of(HeroTalk.Comment(world, contentID, avatarID, content))));
            pages.MapGet("HeroDiscussVote", (HttpRequest request, long discussID, bool bUp, string avatarID) =>
                For(request, avatarID, world => Answer.Of(HeroTalk.Vote(world, discussID, avatarID, bUp))));
        }

        // A null from Ask means "not signed in here" and moves on to the next world, so a page
        // must never return null itself. Login check and page share one Ask.
        async Task<IResult> For<T>(HttpRequest request, string avatar, Func<GameWorld, T> page) where T : class
        {
            var token = request.Headers.Authorization.ToString();
            // The match is case-sensitive, and a missing header reads as empty text; both end in
            // 401.
            if (token.StartsWith(Scheme, StringComparison.Ordinal))
                foreach (var server in worlds.Values)
                    if (await server.Ask(world => world.IsSignedIn(avatar, token[Scheme.Length..]) ? page(world) : null) is { } answer)
                        return Results.Json(answer, AsNamed);
            return Results.Unauthorized();
        }
    }

    /// <param name="err">"0" if it was done.</param>
    sealed record Answer(string err, string? per = null)
    {
        public static Answer Of(bool isDone) => new(isDone ? "0" : "1");
    }

    sealed record Talk(IReadOnlyList<Comment> hot, IReadOnlyList<Comment> recent, Comment? mine);

    /// <summary>
    /// Default web options would send Lv as "lv", hence AsNamed. With eight strings in a row, the
    /// compiler won't notice swapped arguments.
    /// </summary>
    sealed record Comment(string _id, string oid, string Lv, string a, string c, string myvote, string voteUp, string voteDown)
    {
        public static Comment Of(HeroComment comment) => new(comment.Id.ToString(CultureInfo.InvariantCulture), comment.Author, comment.Level, comment.Name, comment.Text,
            comment.Vote switch { true => "1", false => "-1", null => "0" }, comment.Up.ToString(CultureInfo.InvariantCulture), comment.Down.ToString(CultureInfo.InvariantCulture));
    }
}
