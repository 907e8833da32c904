using Client.Api;
using Client.Modules;
using Client.Ui.Shop.Draw;
using Engine.Motion;
using Engine.Scene;
using Shared.Net;
using Shared.Tables;
using Shared.Util;

namespace Client.App;

/// <summary>Signing in, first and again after a lost connection.</summary>
public sealed partial class GameMain
{
    public void SetData(string _id, string _token, string parma, string parms2)
    {
        (id, token, parameter, parameter2) = (_id, _token, parma, parms2);
    }

    /// <summary>
    /// Connects the chosen server's front end, or the gateway that it granted. Never blocks: wait for the result in a
    /// routine. A later call gives up one that still runs.
    /// </summary>
    public Task<bool> ConnectedServer()
    {
        AOutput.Log($"ip:{ip}    port:{port}");
        return typeParser.intParse(port) is > 0 and <= ushort.MaxValue and var number ? AConnections.Instance.Gateway.OnConnect(ip, number) : Task.FromResult(false);
    }

    /// <summary>Connects if need be and signs in with what the platform handed over.</summary>
    public void SdkLogin() => CoroutineManagerMonoBehaviour.DoCoroutine(Connected(() =>
    {
        if (SdkPlugins.isLoginBind)
        {
            AOutput.Log($"Signing in to link {SdkPlugins.currentBindType}");
            AClientApis.OnSDKLogin((int)SdkPlugins.currentBindType, token, parameter, SdkPlugins.deviceId, false, []);
        }
        else if (SdkPlugins.currentLoginType == LoginType.Tourist)
        {
            AClientApis.OnNormalLogin(0, SdkPlugins.openUDID, "", SdkPlugins.deviceId);
        }
        else
        {
            SendPlatformLogin(token);
        }
    }));

    /// <summary>The same with an account of the game's own.</summary>
    public void NormalLogin(string account, string password) =>
        CoroutineManagerMonoBehaviour.DoCoroutine(Connected(() => AClientApis.OnNormalLogin(0, account, password, SdkPlugins.deviceId)));

    /// <summary>Signs in again after the connection was lost, as the player did before.</summary>
    public void AgainLogin()
    {
        SdkPlugins.isLoginBind = false;
        CoroutineManagerMonoBehaviour.DoCoroutine(Connected(() =>
        {
            var type = SdkPlugins.currentLoginType;
            if (type is LoginType.None or LoginType.Tourist)
            {
                AClientApis.RepeatNormalLogin(userName, SdkPlugins.deviceId);
            }
            else if (type is LoginType.WeChatiOS or LoginType.WeChatAndroid or LoginType.WeChatiOS_F && Store.GetSecret(TencentWXSupport.RefreshTokenKey) is { Length: > 0 } stored)
            {
                AOutput.Log("Connected again; signing in through the platform");
                SendPlatformLogin(stored);
            }
            else if (string.IsNullOrEmpty(AClientApis._token))
            {
                SdkPlugins.Login(type, false);
            }
            else
            {
                AOutput.Log("Connected again; signing in");
                SendPlatformLogin(AClientApis._token);
            }
        }));
    }

    /// <summary>An avatar was selected: goes where the player belongs, at the first login as after a lost connection.</summary>
    public void EnterScene()
    {
        var scenes = SceneManager.Instance;
        switch (scenes.sceneType)
        {
            case SceneType.CityMain:
                UIManager.Instance.OpenUIWindow(UITYPE.UI_CityMain);
                ModuleEventManager.DispatchEvent(new NetReconnectEvent());
                break;
            case SceneType.None or SceneType.GameMain:
                FaceBookAnalyticsaManager.LogBucketEvent();
                scenes.EnterCityMain();
                break;
            default:
                if (scenes.mSceneAI is { } battle && battle.Exists())
                    battle.Reconnected();
                break;
        }

        // A match may have ended meanwhile, also one whose fight is still loading. Whoever knows the end already stays with its results.
        if (DataManager.Instance.duelData.IsRunning)
            AClientApis.OnRealtimeBattleEnqueue(true, true);

        if (UIManager.Instance.GetUIScript<UI_LuckyDrawProcessors>() is { } draw)
            draw.isReconnect = true;
    }

    /// <summary>Waits for a purchase; what happens when nothing comes depends on the shop.</summary>
    public void BuyItemLoading()
    {
        var (limit, text, expired) = channel switch
        {
            Channel.TencentYYB => (5, "", (Action)SdkPlugins.QueryRecharge),
            Channel.HuaWei => (5, "", SdkPlugins.SupplementOrder),
            Channel.TapTap => (10, LanguageManager.GetValue("BuyItemLoadingTips"), static () => AClientApis.OnCheckOrder(SdkPlugins.lastPaymentOrder, "", [])),
            _ => (30, "", static () => { }),
        };
        NetPromptManager.Instance.AddConnectingPrompt("BuyItem", limit, new(mErrorEvent: _ =>
        {
            AOutput.Log("The purchase was not answered in time");
            expired();
        }), text);
    }

    void SendPlatformLogin(string token)
    {
        var type = SdkPlugins.currentLoginType;
        AClientApis.OnSDKLogin((int)type, token, parameter, SdkPlugins.deviceId, false, type == LoginType.Apple ? [parameter2] : []);
    }

    /// <summary>Signs in over the gateway. Without one the front end is asked first, and the login follows from its answer.</summary>
    IEnumerator<Wait> Connected(Action signIn)
    {
        var gateway = AConnections.Instance.Gateway;
        if (!gateway.connected)
        {
            // A front end may grant its gateway within the same frame, and its answer must not bring a second login.
            var isGranted = gateway.GateEnterred;
            var connecting = ConnectedServer();
            yield return Wait.For(connecting);
            if (!connecting.Result)
                UEventListener.Instance.DispatchEvent(UEvents.ServerDisconnectedEvent);
            if (!isGranted)
                yield break;
        }

        if (gateway.connected)
            signIn();
    }
}
