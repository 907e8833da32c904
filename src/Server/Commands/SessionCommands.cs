/*
 * Leads a client from the gate to its avatars in steps that build on each other. The gate request
 * tells where the gateway is, Login puts an account and a fresh token on the session, and
 * EnterGame compares that token before it pushes the list of avatars. Heartbeats are answered at
 * once and change nothing.
 */
using System.Security.Cryptography;
using System.Text;
using Server.Storage;
using Server.World;
using Shared.Net.Packets;

namespace Server.Commands;

/// <summary>From the gate to an avatar in the game.</summary>
static class SessionCommands
{
    const int LongestAccount = 256;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.Add<CMGateRequest>((session, _) => session.Answer(new MCGateResult
        {
            ip = world.Gateway.Address,
            port = world.Gateway.Port,
            eResult = MCGateResult.EResult.Success,
        }));
        on.Add<CLLoginRequest>((session, request) => Login(world, session, request));
        on.Add<CGEnterGameRequest>((session, request) => EnterGame(world, session, request));
        on.Add<CGHeartBeat>((session, request) => session.Answer(new CGHeartBeat()));
    }

    /// <summary>
    /// An account belongs to the device that has made its first captain, and that knows a secret which the account's name does
    /// not give away.
    /// </summary>
    static void Login(GameWorld world, Session session, CLLoginRequest request)
    {
        // A missing or empty username falls back to the token; when both are empty, the check
        // below refuses the login.
        var name = request.username is { Length: > 0 } user ? user : request.token;
        var answer = new LCLoginResult { iPartnerID = request.partnerID, sAccount = name, deviceID = request.deviceID };
        // A name of 256 characters still passes, one of 257 does not. The name that Neighbours
        // uses is reserved.
        if (string.IsNullOrEmpty(name) || name.Length > LongestAccount || name == Neighbours.Account)
        {
            answer.eResult = LCLoginResult.EResult.AutoLoginTimeOut;
            session.Answer(answer);
            return;
        }

        // The digest covers name, device and password in this order, parted by line feeds. Another
        // order or separator would give every account a different digest.
        var account = new Account(name, SHA256.HashData(Encoding.UTF8.GetBytes($"{name}\n{request.deviceID}\n{request.password}")));
        if (!world.Store.Accepts(account))
        {
            answer.eResult = LCLoginResult.EResult.AutoLoginTimeOut;
            session.Answer(answer);
            return;
        }

        world.Store.KeepAccount(account);
        session.Account = account;
        // Sixteen random bytes become 32 hex digits. Each login replaces the token, so a sessionID
        // from an earlier login no longer matches in EnterGame.
        session.Token = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));
        answer.sToken = session.Token;
        session.Answer(answer);
    }

    static void EnterGame(GameWorld world, Session session, CGEnterGameRequest request)
    {
        if (world.AccountOf(session) is not { } account || request.sessionID != session.Token)
        {
            session.Answer(new GCEnterGameResult { result = GCEnterGameResult.EResult.SessionError });
            return;
        }

        session.Answer(new GCEnterGameResult { serverTime = world.Rules.Now });
        session.Push(new GCAvatarListNotify { avatars = [.. world.Store.FindAvatars(account).Select(a => AvatarCommands.Describe(world.Find(a.Id)))] });
    }
}
