namespace Client.Ui.Common;

/// <summary>The game's pages and services on the web.</summary>
public static partial class GameCommon
{
    /// <summary>Scheme, host and port of the services.</summary>
    public static string webService { get; set; } = "http://127.0.0.1:7802";

    /// <summary>The game's own pages.</summary>
    public static string webSite { get; set; } = "http://127.0.0.1:7802";

    /// <summary>Where the store that sells this build takes reviews; empty where none does.</summary>
    public static string reviewPage { get; set; } = "";

    /// <summary>How many players have a hero.</summary>
    public static string AcquisitionRateUrl { get; private set; } = "";
    public static string CommentUrl { get; private set; } = "";
    public static string SendCommentUrl { get; private set; } = "";
    public static string voteCommentUrl { get; private set; } = "";

    /// <summary>Looks up identities for the play-time limit.</summary>
    public static string PreventionIndulgeUrl { get; private set; } = "";

    /// <summary>Whoever tells the game its version also has the services and pages.</summary>
    public static void SetWebServer(string configUrl)
    {
        if (!Uri.TryCreate(configUrl, UriKind.Absolute, out var address))
            return;
        webService = webSite = address.GetLeftPart(UriPartial.Authority);
        SetUrlPath();
    }

    /// <summary>Chooses the services for the channel; called once it is known.</summary>
    public static void SetUrlPath()
    {
        var root = webService + (IsGlobalChannel ? "/web" : "/account");
        AcquisitionRateUrl = root + "/api/herostat/HeroGainedPercentage";
        CommentUrl = webService + "/account/api/HeroStat/HeroDiscussList";
        SendCommentUrl = root + "/api/HeroStat/HeroDiscussAdd";
        voteCommentUrl = root + "/api/HeroStat/HeroDiscussVote";
        PreventionIndulgeUrl = root + "/api/Common/GetIDCardInfo";
    }

    public static void OpenTermsoFservice() => OpenPage(IsGlobalChannel ? "/terms-of-services" : "/");
    public static void OpenPrivacypolicy() => OpenPage(IsGlobalChannel ? "/privacy-policy" : "/");

    static void OpenPage(string path) => WebPage.Open(webSite + path);
}
