using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>The row of a task. Its rules also serve the red dots.</summary>
public sealed partial class DailyTaskPrefab : LayoutScript
{
    const int EnergyBottle = 2, RaidTickets = 10;
    const int AccountLevelChain = 2, HeroLevelChain = 3;

    public static TaskState GetTaskState(ZOR_Data_DailyTask? row, GCDailyTaskInfo? record) => row switch
    {
        null => TaskState.Go,
        { ID: EnergyBottle } => AClientApis.myAvatar?.LastDailyEnergyBottleSecond < 1 ? TaskState.Clam : TaskState.Normal,
        { ID: RaidTickets } => AClientApis.myAvatar?.vipData.raidTickets is not >= 1 ? TaskState.Go : record is null ? TaskState.Clam : TaskState.Finish,
        _ when record is { bRewardReceived: true } => TaskState.Finish,
        _ => ClaimIf((record?.dailyTaskArg ?? 0) >= row.count),
    };

    public static TaskState GetTaskState(ZOR_Data_Assignment? row, GCAssignmentInfo? record) => row switch
    {
        null => TaskState.Go,
        _ when record is null => TaskState.Go,
        _ when record.receivedRewards => TaskState.Finish,
        { AssignmentType: HeroLevelChain } => ClaimIf(TABLE.IsInvalid(row.argumentID)
            || DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(row.argumentID, out var hero) && hero.heroLevel >= row.argumentCount),
        { AssignmentType: AccountLevelChain } => ClaimIf(TABLE.IsInvalid(row.neededAccountLevel) || AClientApis.myAvatar?.Level >= row.neededAccountLevel),
        _ => ClaimIf(TABLE.IsInvalid(row.argumentCount) || record.arg1 >= row.argumentCount),
    };

    static TaskState ClaimIf(bool isDone) => isDone ? TaskState.Clam : TaskState.Go;
}
