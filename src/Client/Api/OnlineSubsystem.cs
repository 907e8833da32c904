using Client.App;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Api;

/// <summary>Turns what the network reports into named events for the main thread.</summary>
/// <param name="raise">Queues an event by its name and value; called on any thread.</param>
public sealed partial class OnlineSubsystem(Action<string, object?> raise) : AClientAppComm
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

    public override void receiveParamUpdate(List<ParamUpdate> lParamList) => Raise(UEvents.ResourcesUpdateEvent, lParamList);

    /// <summary>One value travels as it is, several as an array.</summary>
    void Raise(string name, params object?[] values) => raise(name, values switch
    {
        [] => null,
        [var value] => value,
        _ => values,
    });
}
