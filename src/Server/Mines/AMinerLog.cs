/*
 * Keeps the fights of one robbery and turns them into packets. Each fight joins a list and raises
 * a separate count that is emptied when collected. Without a miner, ids become 0 and its heroes an
 * empty list.
 */
using Shared.Net.Packets;
using Shared.Util;

namespace Server.Mines;

/// <summary>What a robber did to a miner.</summary>
public sealed class AMinerLog(AMiner? miner, string attackerName)
{
    /// <summary>
    /// Raised before use, so the first log gets 1; numbering starts over with the process.
    /// </summary>
    static int s_minerLogID;

    int minerRobCount;

    public int minerLogID { get; } = ++s_minerLogID;
    public int minerID => miner?.ID ?? 0;
    public string attackerName { get; } = attackerName;
    public long startTime { get; } = ApiDateTime.SecondsFromBegin();
    public List<AMinerBattleLog> lBattleInfos { get; } = [];

    public void OnAddBattleInfo(List<HeroInfo> lAttackerHeros, bool bImWin)
    {
        lBattleInfos.Add(new(miner, lAttackerHeros, bImWin));
        minerRobCount++;
    }

    /// <summary>Fights since the last call.</summary>
    public int OnGetMinerRobCount()
    {
        var count = minerRobCount;
        minerRobCount = 0;
        return count;
    }

    /// <summary>
    /// Leaves the count as it is: after two fights it reports 2, but 0 once OnGetMinerRobCount has
    /// run. myMinerType carries the id of the mine's data, not its minerType.
    /// </summary>
    public MinerLogInfo ToMinerLogInfo() => new()
    {
        minerLogID = minerLogID,
        lBattleInfos = [.. lBattleInfos.Select(static battle => battle.ToBattleInfo())],
        minerRobCountNum = minerRobCount,
        attackerName = attackerName,
        myMinerType = miner?.data?.id ?? 0,
        robStartTime = startTime,
    };
}

/// <summary>One fight of a robbery.</summary>
public sealed class AMinerBattleLog(AMiner? miner, List<HeroInfo> attackerHeroes, bool imWin)
{
    public int minerID => miner?.ID ?? 0;

    /// <summary>
    /// Takes the miner's heroes as they are at this call, not as they were in the fight.
    /// </summary>
    public MinerLogBattleInfo ToBattleInfo() => new() { lAttackHeroes = attackerHeroes, lMyHeroes = miner?.lHeroes ?? [], bImWin = imWin };
}
