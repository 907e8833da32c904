/*
 * Builds the web requests about heroes and turns their JSON answers into callbacks. Each public
 * method returns the Download it creates, with form fields from the small helpers at the end.
 * Answers go through Read, which turns a missing or malformed body into null, so callbacks need no
 * error handling of their own.
 */
using System.Globalization;
using System.Text.Json;
using Client.Api;
using Client.Modules;

namespace Client.Ui.Hero;

/// <summary>Asks the web service about heroes: how many captains know them, and what is said about them. Whoever gets no answer hears null or false.</summary>
public static class HeroService
{
    sealed record AcquisitionMessage(string? err, string? per);

    /// <summary>The share of all captains who have the hero, in whole percent.</summary>
    public static Download AskShare(int hero, Action<string> arrived) => new(GameCommon.AcquisitionRateUrl, (_, body, _) =>
    {
        // Rounds up, so "12.3" arrives as 13%. With any other err, or a per that is no number,
        // arrived is not called at all.
        if (Read<AcquisitionMessage>(body) is { err: "0", per: { } text } && float.TryParse(text, CultureInfo.InvariantCulture, out var share))
            arrived($"{GameCommon.Count((int)MathF.Ceiling(share))}%");
    }, [Hero(hero), Server]);

    public static Download AskComments(int hero, Action<CommentMessage?> arrived) =>
        new(GameCommon.CommentUrl, (_, body, _) => arrived(Read<CommentMessage>(body)), [Hero(hero), Avatar], AClientApis.SessionToken);

    public static Download Comment(int hero, string text, Action<bool> answered) =>
        new(GameCommon.SendCommentUrl, (_, body, _) => answered(IsDone(body)), [Hero(hero), new("content", text), Avatar, Server], AClientApis.SessionToken);

    public static Download Vote(string comment, bool isUp, Action<bool> answered) =>
        new(GameCommon.voteCommentUrl, (_, body, _) => answered(IsDone(body)), [new("discussID", comment), new("bUp", isUp ? "true" : "false"), Avatar], AClientApis.SessionToken);

    static KeyValuePair<string, string> Hero(int id) => new("contentID", id.ToString(CultureInfo.InvariantCulture));
    static KeyValuePair<string, string> Server => new("serverid", GameMain.Instance.curSelectServerId);
    static KeyValuePair<string, string> Avatar => new("avatarID", AClientApis.myAvatar?.AvatarID ?? "");

    /// <summary>
    /// Success is the text "0" in err; an unreadable body counts as failure.
    /// </summary>
    static bool IsDone(byte[]? body) => Read<AcquisitionMessage>(body) is { err: "0" };

    /// <summary>
    /// An empty body is malformed JSON and gives null too. Exceptions other than JsonException pass
    /// through to the caller.
    /// </summary>
    static T? Read<T>(byte[]? body) where T : class
    {
        try
        {
            return body is null ? null : JsonSerializer.Deserialize<T>(body);
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
