using Shared.Model;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Api;

/// <summary>Turns what the network reports into named events, which reach the main thread with its next frame.</summary>
public sealed partial class OnlineSubsystem : AClientAppComm
{
    public override void tellClientDebugLog(string slog) => AOutput.Log("[client log]" + slog);

    public override void resultCmdJoinGuild(GCJoinGuildResult.EResult eResult, List<string> lJoiningGuilds)
    {
        Raise(UEvents.JoinGuildEvent, eResult);
        if (eResult == GCJoinGuildResult.EResult.Success)
            resultCmdJoiningGuildList(lJoiningGuilds);
    }

    public override void resultCmdYuanzhengMove(GCYuanzhengMoveData? data)
    {
        if (data is not null)
            Raise(UEvents.CmdYuanzhengMove, data.curPoint, data.nextRoot, data.dice, data.moveCount);
    }

    public override void receiveParamUpdate(List<ParamUpdate> lParamList)
    {
        foreach (var parameter in lParamList)
        {
            var name = ParamNameDefs.GetDef(parameter.paramHash);
            if (name == ParamNameDefs.CurGuildID)
                AClientApis.OnGuildInfo(parameter.paramValue);
            if (name.StartsWith("Rs", StringComparison.Ordinal))
                AOutput.Log($"{name} {parameter.paramValue}");
        }

        Raise(UEvents.ResourcesUpdateEvent, lParamList);
    }

    /// <summary>Runs on the network's worker: while that waits, nothing more is taken off the link.</summary>
    public override void receiveReceivePacket(int packetID)
    {
        Raise(UEvents.ReceivePacketEvent, packetID);
        while (UEventListener.Instance.IsFull && AConnections.Instance.Gateway.connected)
            Thread.Sleep(1);
    }

    // One value travels as it is, several as an array.
    static void Raise(string name, params object?[] values) => UEventListener.Instance.DispatchEvent(name, values switch
    {
        [] => null,
        [var value] => value,
        _ => values,
    });
}
