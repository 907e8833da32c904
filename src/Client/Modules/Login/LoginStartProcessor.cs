using Client.Api;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Modules.Login;

/// <summary>Leads from the server's answer to a login into the game, and back there after a lost link.</summary>
public sealed partial class LoginStartProcessor : BaseProcessor
{
    /// <summary>The prompt that stands from the loss of the link until the player is signed in again.</summary>
    public const string Reconnect = "Reconnect";

    const string Login = "Login", Unreachable = "ServerDisconnect";
    const int NameAttempts = 5;
    const float NameInterval = 1;

    readonly GatewayLink link;
    int nameAttempts;

    // What the server has said when it sent the player away; until they are back, the question says it too.
    string? farewell;

    // A question about a login elsewhere waits; until it is answered nothing connects again.
    bool isForceDisconnect;

    public LoginStartProcessor(Module module) : base(module)
    {
        link = new()
        {
            Connect = Game.ConnectedServer,
            Login = Game.AgainLogin,
            // The login screen connects by itself; both would sign in twice.
            IsWanted = () => !isForceDisconnect && SdkPlugins.currentLoginType != LoginType.None && !UIManager.Instance.IsOpen(UITYPE.UI_Login),
            IsMissed = static () => SceneManager.Instance.mSceneAI is not { NeedsServer: false },
            EndureSilence = EndureSilence,
        };
        link.Lost += OnLost;
        link.Asks += AskToReconnect;
        link.AsksNoMore += () =>
        {
            GameCommon.Withdraw(LanguageManager.GetValue(Unreachable));
            GameCommon.Withdraw(LanguageManager.GetValue(farewell));
        };
        link.Confirmed += OnConfirmed;
    }

    static GameMain Game => GameMain.Instance;

    static bool IsInGame => SceneManager.Instance.sceneType is not (SceneType.None or SceneType.GameMain);

    protected override void OnInit()
    {
        Listen<AvatarListEvent>(news => AvatarListCb(news.avatars));
        Listen<SelectAvatarEvent>(SelectAvatarCb);
        Listen<CreateAvatarEvent>(CreateAvatarCb);
        Listen<ServerDisconnectedEvent>(_ => link.OnDisconnect());
        Listen<ResourcesUpdateEvent>(news => ReceiveParamUpdate(news.lParamList));
        Listen<LoginEvent>(OnLoginEvent);
        Listen<AccountBindEvent>(answer => OnAccountBindEvent(answer.eResult));
        Listen<AccountUnbindEvent>(OnAccountUnbindEvent);
        Listen<GatewayServerConnectedEvent>(_ => link.OnGatewayServerConnected());
        Listen<CmdHeartBeatCbEvent>(_ => link.OnCmdHeartBeatCbEvent());
        Listen<QueryParamEvent>(static answer => OnQueryParamEvent(answer.lParams));
        Listen<GetRandomUsernameEvent>(answer => OnGetRandomUsernameEvent(answer.randomName));
        Listen<receiveServerPushedInform>(OnServerPushed);
    }

    protected override void OnRemove() => link.Stop();

    protected internal override void OnUpdate()
    {
        if (isForceDisconnect)
        {
            // A change of scene takes the question along, and without it nobody would get out of here.
            if (!UIManager.Instance.IsOpen(UITYPE.UI_SecondConfirm))
                AskToLeave();
            return;
        }

        link.OnUpdate(CoroutineManagerMonoBehaviour.Stage.Time.Unscaled);
        Game.heartbeatDelay = link.heartbeatDelay;
    }

    void OnLost()
    {
        AOutput.LogError("The link is lost; connecting again");
        ForgetLinking();
        Game.isInitialization = false;
        if (SceneManager.Instance.mSceneAI is { NeedsServer: true } battle)
            battle.SetPause(true);
        NetPromptManager.Instance.AddConnectingPrompt(Reconnect);
    }

    void OnConfirmed()
    {
        AOutput.Log("Connected");

        // In the game the player goes on waiting until they are signed in again: a server may take the link and stay silent.
        if (!IsInGame)
            NetPromptManager.Instance.RemoveConnectingPrompt(Reconnect);
    }

    void AskToReconnect() => Ask(farewell ?? Unreachable, new DataSecondButton("ServerReconnect", link.TryOnce));

    // Whoever still signs in tries again by hand, and training needs no server.
    static bool EndureSilence()
    {
        if (UIManager.Instance.GetUIScript<LoginPanel>() is not { } login)
            return SceneManager.Instance.IsTrainBattle();
        login.OnNoConnection();
        return true;
    }

    void OnLoginEvent(LoginEvent answer)
    {
        switch (answer.eResult)
        {
            case LCLoginResult.EResult.Success:
                link.Expect(isSelection: false);
                Game.LastLoginServer = Game.curSelectServerId;
                if (SdkPlugins.isLoginBind && SdkPlugins.isBindWanted)
                    BindAccount(answer.sAccount, answer.ClientToken);
                SdkPlugins.GetCurLoginType()?.LoginSuccess(answer.ClientToken);
                break;
            case LCLoginResult.EResult.OtherDeviceLogined:
                OnOtherDeviceLogined();
                break;
            // The login screen deals with its own refusals. In the game nobody else would notice.
            case var _ when IsInGame:
                link.Stop();
                NetPromptManager.Instance.RemoveConnectingPrompt(Reconnect);
                Ask("Login_Refused", new DataSecondButton("CommonConfirm", SdkPlugins.LoginOut));
                break;
        }
    }

    // Connecting again would only throw out the other device, which would do the same.
    void OnServerPushed(receiveServerPushedInform news)
    {
        if (news.eType == GCServerPushedInform.EType.BeKick)
            OnOtherDeviceLogined();
        else if (LanguageManager.isHasKey(news.serverMessage))
            farewell = news.serverMessage;
    }

    void OnOtherDeviceLogined()
    {
        if (isForceDisconnect)
            return;
        isForceDisconnect = true;
        link.Stop();
        NetPromptManager.Instance.RemoveConnectingPrompt(Login);
        NetPromptManager.Instance.RemoveConnectingPrompt(Reconnect);
        AskToLeave();
    }

    void AskToLeave() => Ask("Login_OtherDeviceLogined", new DataSecondButton("CommonConfirm", () =>
    {
        isForceDisconnect = false;
        SdkPlugins.LoginOut();
    }));

    void AvatarListCb(List<AvatarInfo> avatars)
    {
        // Whoever was refused, or has not signed in yet, still needs the login screen.
        if (!SdkPlugins.isLoginBind && SdkPlugins.currentLoginType == LoginType.None)
            return;
        NetPromptManager.Instance.Initialize();
        UIManager.Instance.CloseUI(UITYPE.UI_Login);
        var chosen = SdkPlugins.isLoginBind ? null : Choose(avatars);
        if (chosen is null && (SdkPlugins.isLoginBind || avatars.Count > 0))
            link.OnAnswered();
        if (SdkPlugins.isLoginBind)
            return;

        Game.mAvatarsList = avatars;

        // The right world may have come back while the question stood.
        if (avatars.Count > 0)
            GameCommon.Withdraw(LanguageManager.GetValue("Login_CaptainUnknown"));
        if (chosen is not null)
        {
            Game.isNewAccount = false;
            link.Expect(isSelection: true);
            Game.avatarID = chosen.avatarID;
            AClientApis.SelectAvatar(chosen.avatarID, SdkPlugins.deviceToken);
        }
        else if (avatars.Count == 0)
        {
            Game.isNewAccount = true;
            if (SdkPlugins.currentLoginType == LoginType.Tourist && Game.LastLoginAvatarId != "")
                AskToBeginAnew();
            else
                AskForName();
        }
        else
        {
            UIManager.Instance.OpenUIWindow(UITYPE.UI_SelectAvatar);
        }
    }

    /// <summary>The avatar to go on with, or null if the player has to say.</summary>
    static AvatarInfo? Choose(List<AvatarInfo> avatars)
    {
        if (avatars.Count == 1)
            return avatars[0];
        // A lost link must not change who is playing, whatever was chosen at the last start.
        var id = IsInGame ? AClientApis.myAvatar?.AvatarID : Game.IsAutoLoginAvatar.Length > 0 ? Game.LastLoginAvatarId : null;
        return avatars.Find(avatar => avatar.avatarID == id);
    }

    /// <summary>This device's captain is gone, such as where an older copy of the world came back. Whoever has the right one may bring it instead.</summary>
    void AskToBeginAnew()
    {
        link.OnAnswered();
        Ask("Login_CaptainUnknown", new DataSecondButton("Login_BeginAnew", AskForName), new DataSecondButton("App_Quit", CApplicationQuit.Quit));
    }

    void AskForName()
    {
        nameAttempts = 0;
        link.Expect(isSelection: false);
        AClientApis.OnGetRandomUsername();
    }

    void OnGetRandomUsernameEvent(string name)
    {
        if (name.Length == 0)
        {
            AskForAnotherName(GCCreateAvatarResult.EResult.InvalidNickName);
            return;
        }

        Game.username = name;
        AClientApis.CreateAvatar(name, 1);
    }

    void CreateAvatarCb(CreateAvatarEvent answer)
    {
        var (result, id, name) = (answer.result, answer.avatarID, answer.nickName);
        var typed = UIManager.Instance.GetUIScript<UI_LoginCreateAvatar>();
        if (result != GCCreateAvatarResult.EResult.CreateSucc)
        {
            if (typed is not null)
                typed.Refuse(result == GCCreateAvatarResult.EResult.MaxAvatarNum ? "CreateAvatar_Most" : "CreateAvatar_Taken");
            else
                AskForAnotherName(result);
            return;
        }

        // Whoever makes a further captain wants to play it, now and at the next start.
        if (typed is not null)
            Game.IsAutoLoginAvatar = UI_SelectAvatar.AutoLogin;
        if (IsInGame)
        {
            Game.LastLoginAvatarId = id;
            Game.LoginOut();
            return;
        }

        UIManager.Instance.CloseUI(UITYPE.UI_CreateAvatar);
        (Game.avatarID, Game.username) = (id, name);
        link.Expect(isSelection: true);
        AClientApis.SelectAvatar(id, SdkPlugins.deviceToken);
        SdkPlugins.CreateRole(name, id);
    }

    // Another name helps only against a refused name. The pause spares a server that refuses them all.
    void AskForAnotherName(GCCreateAvatarResult.EResult result)
    {
        var isName = result is not (GCCreateAvatarResult.EResult.SystemError or GCCreateAvatarResult.EResult.InvalidContentID
            or GCCreateAvatarResult.EResult.MaxAvatarNum or GCCreateAvatarResult.EResult.ServerPreCreateFull);
        if (isName && ++nameAttempts < NameAttempts)
        {
            Timers.Timer.CallOne(AClientApis.OnGetRandomUsername, NameInterval, isReal: true);
            return;
        }

        AOutput.LogError($"create avatar: {result}");
        link.OnAnswered();
        Ask("Login_CreateFailed", new DataSecondButton("App_Retry", AskForName));
    }

    void SelectAvatarCb(SelectAvatarEvent answer)
    {
        link.OnAnswered();
        farewell = null;
        var (result, lockReason) = (answer.result, answer.lockReason);
        NetPromptManager.Instance.RemoveConnectingPrompt(Login);
        AOutput.Log($"Select avatar result:{result} {lockReason}");
        UIManager.Instance.CloseUI(UITYPE.UI_CreateAvatar);
        if (result != GCSelectAvatarResult.EResult.SelectSucc)
            OnAvatarRefused(lockReason);
        else if (Game.isNewAccount)
            Game.StartCartoon();
        // A link that was lost during the opening story does not end it; its own end leads on.
        else if (!UIManager.Instance.IsOpen(UITYPE.UI_StartCartoon))
            Game.EnterScene();
    }

    /// <summary>Leads back to the login. Neither a lost link nor the next start may choose the same avatar again by itself.</summary>
    static void OnAvatarRefused(string reason)
    {
        Game.IsAutoLoginAvatar = "";
        SdkPlugins.ClearLoginState();
        Ask(reason != "" ? reason : "Login_Refused", new DataSecondButton("CommonConfirm", () =>
        {
            SdkPlugins.LoginOut();
            UIManager.Instance.GetUIScript<LoginPanel>()?.IsLeftToPlayer = true;
        }));
    }

    static void Ask(string text, params DataSecondButton[] buttons) =>
        GameCommon.OpenSecondUI(LanguageManager.GetValue(text), LanguageManager.GetValue("CommonPrompt"), buttons, onTop: true);
}
