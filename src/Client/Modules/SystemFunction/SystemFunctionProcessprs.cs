using System.Globalization;
using Shared.Net.Packets;

namespace Client.Modules.SystemFunction;

/// <summary>Says for which answers the player has to wait, and shows what the server has to say.</summary>
public sealed partial class SystemFunctionProcessprs(Module module) : BaseProcessor(module)
{
    protected override void OnInit()
    {
        Listen<receiveServerPushedInform>(OnReceiveServerPushedInform);
        RegisterConnection();
    }

    static void OnReceiveServerPushedInform(receiveServerPushedInform news)
    {
        if (news.serverMessage is { Length: > 0 } message)
            GameCommon.Refuse(message);
    }

    /// <summary>The build writes it: requests that a player has to wait for are marked in commands.schema.</summary>
    static partial void RegisterConnection();

    /// <param name="seconds">The longest that an answer is waited for.</param>
    static void Wait<TAnswer>(IRequest<TAnswer> request, float seconds) where TAnswer : PacketBase, new() =>
        NetPromptManager.RegisterConnectionTrigger(NetPromptManager.SERVER_TYPE.GAME, IdOf((PacketBase)request), IdOf(new TAnswer()), timeout: seconds);

    static string IdOf(PacketBase packet) => packet.packetDefs.ToString(CultureInfo.InvariantCulture);
}
