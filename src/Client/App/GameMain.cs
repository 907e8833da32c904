using Client.Startup;
using Engine.Motion;
using Shared.Net.Packets;
using Shared.Util;
using ServerInfo = Client.Startup.ServerInfo;

namespace Client.App;

/// <summary>Everything about the present sign-in. Outlives a restart of the game.</summary>
public sealed partial class GameMain : Singleton<GameMain>
{
    /// <summary>The running features; null until the game has started.</summary>
    public ModuleList? moduleList { get; private set; }

    public Channel channel { get; set; } = Channel.AppleUSA;

    public string serverListUrl { get; set; } = "http://127.0.0.1:7802/servers";
    public string serverChannel { get; set; } = "";

    /// <summary>Shows servers and texts that are not for players.</summary>
    public bool testVersion { get; set; }

    /// <summary>The chosen server's front end.</summary>
    public string ip { get; set; } = "127.0.0.1";
    public string port { get; set; } = "7801";

    public ServerList? serverList { get; set; }
    public ServerInfo? serverInfo { get; set; }
    public string serverName { get; set; } = "";
    public string curSelectServerId { get; set; } = "";

    /// <summary>What the platform's login handed over.</summary>
    public string id { get; set; } = "";
    public string token { get; set; } = "";
    public string parameter { get; set; } = "";
    public string parameter2 { get; set; } = "";

    /// <summary>The account's name for plain and guest logins.</summary>
    public string userName { get; set; } = "";

    /// <summary>The avatar's name.</summary>
    public string username { get; set; } = "";
    public string avatarID { get; set; } = "";
    public List<AvatarInfo> mAvatarsList { get; set; } = [];

    /// <summary>The opening story is due.</summary>
    public bool isNewAccount { get; set; }

    /// <summary>The player's level rose in a battle; shown with its result.</summary>
    public bool isShowPlayerPanel { get; set; }

    /// <summary>What the city needs has arrived since the login.</summary>
    public bool newPlayerInitia { get; set; }
    public bool loginAwardInitia { get; set; }
    public bool isInitialization { get; set; }

    /// <summary>Half the time that the last heartbeat took, in milliseconds.</summary>
    public long heartbeatDelay { get; set; }

    /// <summary>Hides what has not been approved yet.</summary>
    public bool mAuditMode { get; private set; }

    /// <summary>Starts the features as soon as the tables are loaded.</summary>
    public IEnumerator<Wait> StartGame()
    {
        yield break;
    }

    public void SetData(string _id, string _token, string parma, string parms2) => (id, token, parameter, parameter2) = (_id, _token, parma, parms2);

    /// <summary>Connects the chosen server, or the gateway that its front end granted. Never blocks.</summary>
    public Task<bool> ConnectedServer() => Task.FromResult(false);

    /// <summary>Connects if need be and signs in with what the platform handed over.</summary>
    public void SdkLogin() { }

    /// <summary>Signs in again after the connection was lost.</summary>
    public void AgainLogin() { }

    /// <summary>Back to the login screen.</summary>
    public void LoginOut() { }

    /// <summary>Takes the game down and starts it afresh.</summary>
    public void GameCancellation() { }

    /// <summary>Shows the opening story.</summary>
    public void StartCartoon() { }

    /// <summary>An avatar was selected: goes where the player belongs, at the first login as after a lost connection.</summary>
    public void EnterScene() { }

    /// <summary>Waits for a purchase.</summary>
    public void BuyItemLoading() { }
}
