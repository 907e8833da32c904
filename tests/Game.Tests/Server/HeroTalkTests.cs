/*
 * Starts the web services on a local port, in front of a game server that shares the test's world,
 * and asks them with real HTTP requests. Two captains take part: the one of TestWorld and a second
 * one signed in by the constructor. Comment, Vote and Talk build the queries, Send adds the
 * captain's token and Read turns the answer into JSON. Changes to the world during a test go
 * through the server's Ask.
 */
using System.Net;
using System.Text.Json;
using Server;
using Server.Web;
using Shared.Util;
using Testing;
using Xunit;

namespace Game.Tests.Server;

/// <summary>The web service where captains talk about heroes, asked over the network as clients do.</summary>
public sealed class HeroTalkTests : IAsyncLifetime
{
    const int Bram = 10106;

    /// <summary>
    /// Shared by all tests of the class, so no token may be kept in its default headers; Send puts
    /// it on each request.
    /// </summary>
    static readonly HttpClient Web = new();

    readonly TestWorld game = new();
    readonly TestSession other;
    readonly GameServer server;
    readonly WebServices services;
    readonly string address;

    public HeroTalkTests()
    {
        other = new(game.World);
        // Signing in comes before the avatar, and the tests need both: the token and the player's
        // id.
        other.SignIn("4712", "other device");
        other.MakeAvatar();
        // Has to be known before the services start, because the address and the services must use
        // the same port.
        var port = FreePort.Find();
        address = $"http://127.0.0.1:{port}/account/api/HeroStat/";
        server = new(game.World, new AOutput(), port: 0);
        // The key "1" is what serverid=1 in the queries refers to.
        services = new(new(port, "1", []), new Dictionary<string, GameServer> { ["1"] = server }, new AOutput());
    }

    /// <summary>
    /// The constructor has already started everything, so nothing is left to wait for.
    /// </summary>
    public ValueTask InitializeAsync() => ValueTask.CompletedTask;

    public async ValueTask DisposeAsync()
    {
        // Taken down in reverse order: the services use the server, and the server uses the world.
        await services.DisposeAsync();
        server.Dispose();
        game.Dispose();
    }

    /// <summary>
    /// Refusals also come with a success status; only err tells them apart, "0" for accepted and
    /// "1" for refused.
    /// </summary>
    [Fact]
    public async Task Everybody_says_one_thing_and_votes_once_on_others()
    {
        // Without banned words, on one line, and markup is only text. Clients write a plus as it is.
        var banned = game.Tables.ShieldLanguage.Select(static row => row.English).First(static word => word.Length > 3);
        Assert.Equal("0", await Comment(game.Session, $"  <b>Bold</b>\n +1 {banned}"));
        Assert.Equal("1", await Comment(game.Session, "And another thing"));
        // Refused because nothing but white space is left, not because this captain has spoken
        // before.
        Assert.Equal("1", await Comment(other, " \t "));

        var read = await Talk(other);
        var comment = Assert.Single(read.GetProperty("recent").EnumerateArray());
        // Outer spaces are gone, the line break and the space after it have become one space, and
        // a banned word of four letters reads ****.
        Assert.Equal($"<b>Bold</b> +1 {new string('*', banned.Length)}", comment.GetProperty("c").GetString());
        Assert.Equal(game.Avatar.AvatarName, comment.GetProperty("a").GetString());
        Assert.Equal("1", comment.GetProperty("Lv").GetString());
        // The list depends on who asks: the refused blank comment has left nothing behind for this
        // captain, while the author finds one.
        Assert.Equal(JsonValueKind.Null, read.GetProperty("mine").ValueKind);
        Assert.Equal(JsonValueKind.Object, (await Talk(game.Session)).GetProperty("mine").ValueKind);

        var id = comment.GetProperty("_id").GetString();
        // The author may not vote on their own comment; the other captain may, but only once.
        Assert.Equal("1", await Vote(game.Session, id));
        Assert.Equal("0", await Vote(other, id));
        Assert.Equal("1", await Vote(other, id));
        comment = Assert.Single((await Talk(other)).GetProperty("hot").EnumerateArray());
        // One vote in all, so the two refused ones were not counted.
        Assert.Equal(("1", "0", "1"), (comment.GetProperty("voteUp").GetString(), comment.GetProperty("voteDown").GetString(), comment.GetProperty("myvote").GetString()));

        // Nobody reads those whom they have blocked.
        await server.Ask(world => { world.Store.SaveLink(other.Player!.Id, global::Server.Storage.Link.Blocked, game.Player.Id, 1); return 0; });
        Assert.Empty((await Talk(other)).GetProperty("hot").EnumerateArray());
    }

    [Fact]
    public async Task Nobody_speaks_for_somebody_else()
    {
        // The last token is a valid one, but of another captain than avatarID names.
        foreach (var token in new[] { null, "", "wrong", other.Token })
            Assert.Equal(HttpStatusCode.Unauthorized, (await Send($"HeroDiscussAdd?contentID={Bram}&content=Me&avatarID={game.Player.Id}&serverid=1", token)).StatusCode);
        // A refusal must not leave a comment behind either.
        Assert.Empty((await Talk(game.Session)).GetProperty("recent").EnumerateArray());
    }

    /// <summary>
    /// There are two captains. Both have Bram, which makes 100, and only one is given 10101, which
    /// makes 50. No server is registered as 7, so that row expects an error and no share.
    /// </summary>
    [Theory]
    [InlineData(Bram, "1", "0", "100")]
    [InlineData(10101, "1", "0", "50")]
    [InlineData(Bram, "7", "1", null)]
    public async Task The_share_of_captains_is_that_of_their_server(int hero, string id, string error, string? share)
    {
        await server.Ask(world =>
        {
            world.Change(other, static player => player.AddHero(player.Tables.HeroBase.GetElement(10101)!));
            return 0;
        });
        // Sent without a token: this page answers those who are not signed in too.
        var answer = await Read(await Send($"HeroGainedPercentage?contentID={hero}&serverid={id}", null));
        Assert.Equal((error, share), (answer.GetProperty("err").GetString(), answer.GetProperty("per").GetString()));
    }

    /// <summary>
    /// The first question fixes the share at 0, and a hero gained afterwards does not show until
    /// the world's clock has moved on. An hour later it has to be 1 of 2, or 50.
    /// </summary>
    [Fact]
    public async Task Captains_are_not_counted_anew_for_everybody_who_asks()
    {
        Assert.Equal("0", await Share());
        await server.Ask(world =>
        {
            world.Change(other, static player => player.AddHero(player.Tables.HeroBase.GetElement(10101)!));
            return 0;
        });
        Assert.Equal("0", await Share());
        game.SetTime(TestWorld.Start.AddHours(1));
        Assert.Equal("50", await Share());

        async Task<string?> Share() => (await Read(await Send("HeroGainedPercentage?contentID=10101&serverid=1", null))).GetProperty("per").GetString();
    }

    /// <summary>
    /// Escaping turns a plus into %2B, which is put back to a bare plus. Form decoding would read
    /// that as a space, so the test shows that the service keeps it.
    /// </summary>
    async Task<string?> Comment(TestSession session, string text) =>
        (await Read(await Send($"HeroDiscussAdd?contentID={Bram}&content={Uri.EscapeDataString(text).Replace("%2B", "+", StringComparison.Ordinal)}&avatarID={session.Player!.Id}&serverid=1", session.Token))).GetProperty("err").GetString();

    async Task<string?> Vote(TestSession session, string? comment) =>
        (await Read(await Send($"HeroDiscussVote?discussID={comment}&bUp=true&avatarID={session.Player!.Id}", session.Token))).GetProperty("err").GetString();

    async Task<JsonElement> Talk(TestSession session) => await Read(await Send($"HeroDiscussList?contentID={Bram}&avatarID={session.Player!.Id}", session.Token));

    /// <summary>
    /// Null sends no header at all, while an empty or wrong token is sent as it is, without the
    /// client checking its form.
    /// </summary>
    Task<HttpResponseMessage> Send(string page, string? token)
    {
        var request = new HttpRequestMessage(HttpMethod.Get, address + page);
        if (token is not null)
            request.Headers.TryAddWithoutValidation("Authorization", $"Bearer {token}");
        return Web.SendAsync(request, TestContext.Current.CancellationToken);
    }

    /// <summary>
    /// Throws on any status but success, so a test that expects a refusal by status looks at the
    /// answer of Send itself. The document is not disposed, because the returned element still
    /// reads from it.
    /// </summary>
    static async Task<JsonElement> Read(HttpResponseMessage answer)
    {
        answer.EnsureSuccessStatusCode();
        return JsonDocument.Parse(await answer.Content.ReadAsStringAsync()).RootElement;
    }
}
