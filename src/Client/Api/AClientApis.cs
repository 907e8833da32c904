using Shared.Model;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Api;

/// <summary>
/// The road to the game server: an operation for each request and a handler for each answer and pushed message. Most of them
/// only copy fields and come from commands.schema. Handlers run on a network worker: they bring the shared state up to date
/// and tell the receiver, whose events reach the main thread with the next frame.
/// </summary>
public static partial class AClientApis
{
    static AGatewayClient Gateway => AConnections.Instance.Gateway;

    static AClientAppComm? Receiver => AConnections.Instance.netReceiver as AClientAppComm;

    /// <summary>What the server last told about its tables.</summary>
    public static GCTableInfoInform? curTableInfo { get; private set; }

    /// <summary>The token of a login through a store. Empty after a refusal, so that the next login asks the store again.</summary>
    public static string? _token { get; set; }

    public static string sUserName { get; private set; } = "";

    /// <summary>A selection is under way or done; further ones are ignored.</summary>
    public static bool selectingAvatar { get; private set; }

    /// <summary>The player's avatar; null until one was selected.</summary>
    public static AAvatarClient? myAvatar { get; set; }

    public static int contentID { get; private set; }

    /// <summary>For the scripts, which alone use it.</summary>
    public static bool inQueueing { get; set; }

    /// <summary>Prepares everything that is not the answer to a request. The network's start calls it once.</summary>
    public static void Init(AFactoryPacket handlers)
    {
        (myAvatar, selectingAvatar, createdAvatarID, checknameTime) = (null, false, null, 0);
        RegistPushes(handlers);
        UEventListener.Instance.Listen<ResourcesUpdateEvent>(static update => (GameMain.Instance.isInitialization, GameCommon.listParamUpdate) = (true, update.lParamList));
        AConnections.Instance.FrontEnd.OnGate = () => OnGate("", "");
        Gateway.Disconnected = () =>
        {
            selectingAvatar = false;
            if (myAvatar is not null)
                Gateway.Hold(NeedsNoPlayer);
        };
    }

    /// <summary>What leads to an avatar in the game, and the heartbeat.</summary>
    static bool NeedsNoPlayer(PacketBase request) => request is CMGateRequest or CLLoginRequest or CLRegistRequest or CGEnterGameRequest
        or CGGetRandomUsernameRequest or CGNameCheckRequest or CGCreateAvatarRequest or CGSelectAvatarRequest or CGHeartBeat;

    /// <summary>An empty avatar for scripts that work without a server.</summary>
    public static void SetOffLineAvatarDate() => myAvatar = NewAvatar();

    static void Send<TAnswer>(IRequest<TAnswer> request, Action<TAnswer> answered) where TAnswer : PacketBase, new() =>
        Gateway.RemoteCall(request, answered);

    static AAvatarClient NewAvatar() => new(new GameRules(AItemDataManager.Instance, ApiDateTime.Clock));

    static bool HasBannedWord(string text, int gap) => WordFilter.filter(text, out _, gap, check_only: true, bTrim: false, "*");

    /// <summary>With stars in place of banned words.</summary>
    internal static string Masked(string text)
    {
        WordFilter.filter(text, out var masked, 1, check_only: false, bTrim: false, "*");
        return masked;
    }
}
