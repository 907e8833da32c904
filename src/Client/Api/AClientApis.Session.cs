/*
 * Takes the player from the gate to a running avatar. OnGate asks the front end for a server and
 * EnterGate connects to it; a login method fills the static fields and DoLogin sends them; LoginCb
 * keeps the session and enters the game. CreateAvatar and SelectAvatar then lead to
 * SelectAvatarCb, which sets up myAvatar and repeats requests that are still unconfirmed. Later
 * messages, such as moves and parameter updates, are applied to that avatar before the listener is
 * told. The static fields carry the state between calls and their callbacks, so the order of
 * assignments and sends matters throughout.
 */
using Shared.Model;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Api;

public static partial class AClientApis
{
    /// <summary>
    /// In seconds: how long an unanswered name check blocks another one.
    /// </summary>
    const int NameCheckTimeout = 61;

    /// <summary>
    /// Filled by OnSDKLogin or OnNormalLogin and read when DoLogin builds the request.
    /// </summary>
    static int _channelID;
    static string? _username;
    static string? _password;
    static string? _externInfo;
    static string? _deviceID;
    static bool _bReconnecting;
    static string stoken = "";
    static int iSessionArg;
    static int iPartnerID;
    /// <summary>
    /// Set when an avatar has been created and cleared when that avatar is first selected, which is
    /// how SelectAvatarCb recognises a first entry.
    /// </summary>
    static string? createdAvatarID;

    // Messages are dealt with one after the other, so the next bag is the one that follows the selection.
    static bool isBagWhole;

    /// <summary>Shows services beside the game who is signed in.</summary>
    internal static string SessionToken => stoken;

    // The account that the server accepted last. Kept in memory only.
    static (string Username, string Password)? sentAccount;
    /// <summary>
    /// Taken over from sentAccount only when a login succeeds, so a refused attempt leaves it as it
    /// was.
    /// </summary>
    static (string Username, string Password)? acceptedAccount;

    // 0 while no name is being checked, 1 once it passed, else when the check was sent.
    static long checknameTime;

    public static void OnGate(string md5, string clientVersion) =>
        AConnections.Instance.FrontEnd.RemoteCall(new CMGateRequest { md5 = md5 }, new CallerClient<MCGateResult>(GateCb));

    public static void OnSDKLogin(
        int channelID, string token, string externInfo, string deviceID, bool bReconnecting, IEnumerable<string> customInfos)
    {
        (_channelID, _token, _externInfo, _deviceID, _bReconnecting) = (channelID, token, externInfo, deviceID, bReconnecting);
        DoLogin(customInfos);
    }

    public static void OnNormalLogin(int channelID, string username, string password, string deviceID)
    {
        (_channelID, _username, _password, _deviceID) = (channelID, username, password, deviceID);
        // Must be noted before the login goes out, because LoginCb takes it over on success.
        sentAccount = (username, password);
        DoLogin([]);
    }

    /// <summary>Signs in once more with the account that was accepted last, whatever has been typed since.</summary>
    /// <param name="otherwise">The account when none was accepted yet.</param>
    public static void RepeatNormalLogin(string otherwise, string deviceID)
    {
        var (username, password) = acceptedAccount ?? (otherwise, "");
        OnNormalLogin(0, username, password, deviceID);
    }

    /// <summary>
    /// Session, partner and user name come from the last login answer, so this is of use only after
    /// LoginCb has stored them; LoginCb itself calls it.
    /// </summary>
    public static void OnEnterGame(int selectedServerID) => Send(
        new CGEnterGameRequest
        {
            partnerID = iPartnerID,
            sessionID = stoken,
            username = sUserName,
            selectedServerID = selectedServerID,
            sessionArg = iSessionArg,
        },
        EnterGameCb);

    /// <summary>Has the name checked first; the creation itself follows once it passed.</summary>
    public static void CreateAvatar(string sNickName, int iContentID)
    {
        // Runs twice for one avatar: the first call finds 0 and sends the check, then NameCheckCb
        // sets 1 and calls again, which sends the creation. Calls in between are ignored until the
        // timeout: after a check sent at second 1000, another is possible from 1061.
        if (checknameTime == 1)
        {
            // Uses up the passed check, so the next creation has to be checked anew.
            checknameTime = 0;
            Send(new CGCreateAvatarRequest { nickName = sNickName, contentID = iContentID }, CreateAvatarCb);
        }
        else if (checknameTime == 0 || ApiDateTime.SecondsFromBegin() - checknameTime >= NameCheckTimeout)
        {
            OnNameCheck(sNickName, iContentID);
        }
    }

    public static void OnNameCheck(string nickname, int iContentID)
    {
        // Names with the random prefix skip the word check. A banned name is reported like a
        // server refusal, without a request and without touching checknameTime.
        if (!nickname.StartsWith(InitValueDefs.RandomNamePrefix, StringComparison.Ordinal) && HasBannedWord(nickname, 0))
        {
            Receiver?.resultCmdNameCheck((int)GCCreateAvatarResult.EResult.InvalidNickName);
            return;
        }

        // Set before sending, so that the answer's 1 or 0 is the later write; the other way round
        // a quick answer would be overwritten and creation blocked until the timeout.
        checknameTime = ApiDateTime.SecondsFromBegin();
        Send(new CGNameCheckRequest { nickname = nickname, contentID = iContentID }, NameCheckCb);
    }

    public static void SelectAvatar(string sAvatarID, string deviceToken)
    {
        // Further calls are dropped while a selection is under way. A refusal, a new login, the
        // first entry of a created avatar or a move answer ends it.
        if (selectingAvatar)
            return;
        selectingAvatar = true;
        Send(new CGSelectAvatarRequest { avatarID = sAvatarID, deviceToken = deviceToken }, SelectAvatarCb);
    }

    public static void OnMove(float x, float y, float z, int mapID, int bMoving, int followerID)
    {
        var request = new CGMoveRequest { mapID = mapID, targetX = x, targetY = y, targetZ = z, bMoving = bMoving, followerID = followerID };
        // The server answers this one request under its own id.
        Gateway.RemoteCall(request, new CallerClient<GCMoveResult>(receiveMoveResult, request.packetDefs));
    }

    public static void OnChangeName(string NickName)
    {
        if (HasBannedWord(NickName, 1))
            Receiver?.resultCmdChangeName(GCChangeNameResult.EResult.InvalidNickName);
        else
            Send(new CGChangeNameRequest { NickName = NickName }, ChangeNameCb);
    }

    public static void OnChangeLanguage(string sLanguage)
    {
        // Without an avatar the comparison is with null, so a given language is still sent.
        if (sLanguage != myAvatar?.Language)
            Gateway.RemoteCall(new CGChangeLanguageRequest { sLanguage = sLanguage });
    }

    public static void OnQueryParam(IEnumerable<string> queryParams) =>
        Send(new CGQueryParamRequest { lParamHashes = [.. queryParams.Select(ParamNameDefs.GetIndex)] }, Tell);

    public static void OnSyncComboCount(IReadOnlyDictionary<int, int> dCombos) =>
        Gateway.RemoteCall(new CGSyncComboCountRequest { combos = [.. dCombos.Keys], combosCounts = [.. dCombos.Values] });

    static void DoLogin(IEnumerable<string> customInfos)
    {
        // Login data that was not set goes out as empty text, never as null.
        Send(
            new CLLoginRequest
            {
                partnerID = _channelID,
                username = _username ?? "",
                password = _password ?? "",
                token = _token ?? "",
                externInfo = _externInfo ?? "",
                deviceID = _deviceID ?? "",
                bReconnecting = _bReconnecting,
                customInfos = [.. customInfos],
            },
            LoginCb);
        _username = null;
        // A check that is pending or passed does not outlive a new login; the next creation begins
        // with a check.
        checknameTime = 0;
    }

    static void GateCb(MCGateResult answer)
    {
        // The front end is needed for this one question only, so its link is closed whatever the
        // answer.
        AConnections.Instance.FrontEnd.OnDisconnect();
        // The task is not awaited: the callback returns at once, and EnterGate reports success or
        // failure itself.
        if (answer.eResult == MCGateResult.EResult.Success)
            _ = EnterGate(answer);
        else
            TellGateFailure(answer.eResult);
    }

    static async Task EnterGate(MCGateResult answer)
    {
        Gateway.EnterGate(answer.ip, answer.port);
        // The listener hears of success only once the link stands, so it can send its login in
        // reaction. If connecting fails, LeaveGate takes back the EnterGate above and the failure
        // is reported as NoValidServerError.
        if (await Gateway.OnConnect(answer.ip, answer.port).ConfigureAwait(false))
        {
            Tell(answer);
            return;
        }

        Gateway.LeaveGate();
        TellGateFailure(MCGateResult.EResult.NoValidServerError);
    }

    static void TellGateFailure(MCGateResult.EResult result) =>
        Receiver?.receiveServerPushedInform(GCServerPushedInform.EType.Normal, result.ToString());

    static void LoginCb(LCLoginResult answer)
    {
        (stoken, iSessionArg, iPartnerID, sUserName) = (answer.sToken, answer.iSessionArg, answer.iPartnerID, answer.sAccount);
        Receiver?.tellClientDebugLog($"login {answer.eResult}");
        // A refused token is emptied so that it is not offered again by a later login that sets
        // none.
        if (answer.eResult != LCLoginResult.EResult.Success)
            _token = "";
        // Refusals are told too; what follows is for successful logins only.
        Tell(answer);
        if (answer.eResult != LCLoginResult.EResult.Success)
            return;

        acceptedAccount = sentAccount;
        OnEnterGame(1);
        // Frees a selection that was still waiting when the former session ended.
        selectingAvatar = false;
    }

    /// <summary>Of two logins close together the first is refused, which tells no time.</summary>
    static void EnterGameCb(GCEnterGameResult answer)
    {
        if (answer.result == GCEnterGameResult.EResult.EnterSucc)
            new AServerTimeManager(ApiDateTime.Clock).OnSetServerTime(answer.serverTime);
    }

    static void RegistCb(LCRegistResult answer) => Receiver?.tellClientDebugLog($"regist {answer.iResult}");

    static void NameCheckCb(GCNameCheckResult answer)
    {
        if (answer.iResult == 0)
        {
            // Must be set before the call below, which sends the creation only when it finds 1.
            // Name and content id come from the answer, so nothing else has to be remembered.
            checknameTime = 1;
            CreateAvatar(answer.nickname, answer.contentID);
            return;
        }

        // Allows another name at once, without waiting for the timeout.
        checknameTime = 0;
        Receiver?.resultCmdNameCheck(answer.iResult);
    }

    static void CreateAvatarCb(GCCreateAvatarResult answer)
    {
        // Noted before the listener is told, as it may select the new avatar in reaction.
        createdAvatarID = answer.avatarID;
        Tell(answer);
        Receiver?.tellClientDebugLog($"CreateAvatarCb {answer.result},{answer.avatarID}");
    }

    static void SelectAvatarCb(GCSelectAvatarResult answer)
    {
        if (answer.result != GCSelectAvatarResult.EResult.SelectSucc)
        {
            selectingAvatar = false;
            Tell(answer);
            return;
        }

        // Whoever has logged out begins with what the server knows.
        var known = myAvatar;
        // An avatar that is already there means the same player is back over a new link, so the
        // held requests are kept. Without one they belong to an earlier login and must not be sent
        // for this player.
        if (known is null)
        {
            unconfirmedQueues.Clear();
            lastFriendlyFight = null;
        }

        // The existing object is reused where there is one, so whoever holds it keeps seeing the
        // current avatar. A new one is initialised before myAvatar shows it to others.
        var avatar = known ?? NewAvatar();
        avatar.reinit(answer.avatarID, answer.avatarName, answer.avatarContentID);
        contentID = answer.avatarContentID;
        isBagWhole = true;

        // The player may log out meanwhile, and the next login must not find this one's.
        if (known is null)
            myAvatar = avatar;
        // True once per created avatar, since the id is cleared inside. It gets its starting
        // position here, and the selection ends here instead of with the first move answer.
        if (createdAvatarID == answer.avatarID)
        {
            createdAvatarID = null;
            avatar.mapData.Move(avatar.mapData.mapID, 6, 2.5f, 44, 0, -90, 0);
            selectingAvatar = false;
            Receiver?.resultCmdFirstSelectAvatar();
        }

        // Values of a ConcurrentDictionary is a snapshot, so answers that remove entries meanwhile
        // do not disturb the loop. These requests and the last fight go out before Release, and
        // the listener is told last.
        foreach (var queue in unconfirmedQueues.Values)
            Send(queue, SetHeroQueueCb);
        if (lastFriendlyFight is { } fight)
            Gateway.RemoteCall(fight);
        Gateway.Release();
        Tell(answer);
    }

    static void receiveMoveResult(GCMoveResult answer)
    {
        // Comes before the avatar test so that a move answer ends the selection even when the
        // player has logged out meanwhile.
        selectingAvatar = false;
        if (myAvatar is not { } avatar)
            return;

        // Gets the answer before bIn may be set to 0 below. An answer without a moving avatar
        // serves only this map data and is not reported.
        avatar.mapManagerClient.ReceivedMoveData(answer);
        if (answer.movingAvatar is not { } mover)
            return;
        // Somebody's follower never enters on its own.
        if (mover.ownerID.Length > 0)
            answer.bIn = 0;

        Receiver?.resultCmdMoveResult(
            answer.bIn, answer.bOut, answer.mapID, mover.targetX, mover.targetY, mover.targetZ,
            mover.rotationX, mover.rotationY, mover.rotationZ, mover.bMoving, mover.avatarID);
        if (answer.mapID == 1 && mover.ownerID == avatar.AvatarID && answer.bIn == 1)
            avatar.combatState = AAvatarCommon.ECombatState.None;
    }

    static void RequeryAvatarParamsCb(GCRequeryAvatarParamsResult answer)
    {
        // Creates the avatar when there is none yet, so the parameters have somewhere to go.
        var avatar = myAvatar ??= NewAvatar();
        Apply(answer.lParams, avatar);
        // An empty id leaves the avatar's own in place.
        if (answer.avatarID.Length > 0)
            avatar.AvatarID = answer.avatarID;
        Tell(answer);
    }

    static void ChangeNameCb(GCChangeNameResult answer)
    {
        if (answer.eResult == GCChangeNameResult.EResult.Success && myAvatar is { } avatar)
            avatar.AvatarName = answer.NickName;
        Tell(answer);
    }

    static void receiveParamUpdateList(GCParamUpdateList message)
    {
        // Without an avatar the update is dropped and the listener not told.
        if (myAvatar is not { } avatar)
            return;
        Apply(message.lParamList, avatar);
        // Runs after the new values are in, so that it sees a refresh time that came with them,
        // and before the listener is told, so that screens already find the new day.
        BeginDay(avatar.ZeroRefreshTime);
        Tell(message);
    }

    /// <summary>The client hears whole seconds and may be a little late. A day that begins while it is still yesterday here would look like yesterday.</summary>
    static void BeginDay(long start)
    {
        const int longestDelay = 5;
        // With a start at 1000, a clock at 997 is moved on to 1000. One at 990 is too far off and
        // stays, as does one at 1000 or later, so the clock is never set back here.
        if (start - ApiDateTime.SecondsFromBegin() is > 0 and <= longestDelay)
            ApiDateTime.SetTime((int)start);
    }

    static void Apply(IEnumerable<ParamUpdate> parameters, AAvatarClient avatar)
    {
        foreach (var parameter in parameters)
            avatar.SetParamValue(parameter.paramHash, parameter.paramValue, false);
    }

    static void receiveGCAvatarListNotify(GCAvatarListNotify message)
    {
        AOutput.Log($"avatar list {message.avatars.Count}");
        foreach (var avatar in message.avatars)
            AOutput.Log($"\tavatar {avatar.avatarID} {avatar.nickName} {avatar.level}");
        Tell(message);
    }

    static void receiveTableInfoInform(GCTableInfoInform message)
    {
        // Stored first, so the listener can already read it from curTableInfo.
        curTableInfo = message;
        Tell(message);
    }

    static void MasterOperationInformCb(MGMasterOperationInform message)
    {
        // An announcement must bring at least two arguments, which are passed on singly; other
        // operations hand over the whole list.
        if (message.eOpType == MGMasterOperationInform.EOpType.Announce)
            Receiver?.receiveAnnounceInform(message.lArgs[0], message.lArgs[1]);
        else
            Receiver?.receiveMasterOperationInform(message.eOpType, message.lArgs);
    }
}
