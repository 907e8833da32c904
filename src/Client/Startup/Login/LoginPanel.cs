using Engine.Motion;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Startup.Login;

/// <summary>What all login screens do: pick a server, and offer the login again when it comes to nothing. The avatar list closes them.</summary>
public abstract class LoginPanel : UIBase
{
    protected const string LoginPrompt = "Login";

    protected static GameMain Game => GameMain.Instance;

    protected ServerInfo? curSelectServerInfo { get; private set; }

    /// <summary>Nobody is signed in by themselves: the server has just refused them.</summary>
    internal bool IsLeftToPlayer { get; set; }

    /// <summary>Where the layout shows the chosen server.</summary>
    protected abstract (Label Name, Image State) ServerBox { get; }

    /// <summary>Key of what the player is told when the server does not let them in.</summary>
    protected virtual string Refusal => "Login_Refused";

    public override void OnShow()
    {
        base.OnShow();
        Listen<SelectServerEvent>(choice => OnSelectServerEvent(choice.id));
        Listen<GateEvent>(_ => OnGateEvent());
        Listen<ServerDisconnectedEvent>(_ => OnNoConnection());
        Listen<LoginEvent>(answer => OnLoginEvent(answer.eResult));
        Listen<receiveServerPushedInform>(news =>
        {
            // The front end answered, but has no server to play on.
            if (news.eType == GCServerPushedInform.EType.Normal)
                OnNoConnection();
        });
        Run(Begin());
    }

    /// <summary>Offers the accounts again after a login that came to nothing.</summary>
    public void ShowLoginButtons()
    {
        NetPromptManager.Instance.RemoveConnectingPrompt(LoginPrompt);
        ChangeLoginButtonState();
    }

    /// <summary>The front end has granted a gateway: now the login can be sent.</summary>
    protected abstract void OnGateEvent();

    /// <summary>Signs in as at the last start, once there is a server.</summary>
    protected virtual void AutoLoginServer() { }

    protected virtual void ChangeLoginButtonState() { }

    /// <summary>The server is gone or silent, which matters to whoever waits for it.</summary>
    internal void OnNoConnection()
    {
        if (!AConnections.Instance.Gateway.connected || NetPromptManager.Instance.HasConnectingPrompt(LoginPrompt))
            GiveUp();
    }

    protected void GiveUp()
    {
        GameCommon.Refuse("CommonConnectServerFail");
        ShowLoginButtons();
    }

    IEnumerator<Wait> Begin()
    {
        yield return Wait.For(Run(ServerDirectory.DownLoadServerList()));
        yield return Wait.For(Run(ServerDirectory.ChooseServer()));
        OnSelectServer(Game.curSelectServerId);
        if (IsLeftToPlayer)
            ChangeLoginButtonState();
        else
            AutoLoginServer();
    }

    void OnSelectServerEvent(string server)
    {
        Game.curSelectServerId = server;
        OnSelectServer(Game.curSelectServerId);
        ChangeLoginButtonState();
    }

    void OnSelectServer(string id)
    {
        if (Game.serverList?.list.FirstOrDefault(server => server.id == id) is not { } server)
        {
            AOutput.Log($"No server {id}");
            return;
        }

        if (server.Address is { } address)
            (Game.ip, Game.port) = address;
        else
            AOutput.LogError($"{server.endpoint} is no address of a server");
        (Game.serverName, Game.serverInfo, curSelectServerInfo) = (server.name, server, server);
        ServerBox.Name.Text = LanguageManager.GetValue(server.name);
        GameCommon.SetServerStatus(ServerBox.State, server.status);
    }

    void OnLoginEvent(LCLoginResult.EResult result)
    {
        if (result is LCLoginResult.EResult.Success or LCLoginResult.EResult.OtherDeviceLogined)
            return;
        GameCommon.Refuse(Refusal);
        ShowLoginButtons();

        // A platform can sign in anew with fresh credentials, and its answer has to find whose they are. Everybody else chooses again.
        if (result == LCLoginResult.EResult.AutoLoginTimeOut && SdkPlugins.GetCurLoginType() is { } support)
            support.LoginFail();
        else
            SdkPlugins.ClearLoginState();
    }
}
