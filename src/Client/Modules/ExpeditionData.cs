using Client.Api;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules;

/// <summary>Who waits on the islands of the expedition, how worn out everybody is, and how the autopilot is doing.</summary>
public sealed class ExpeditionData
{
    /// <summary>Health that is left to heroes who have fought on this voyage.</summary>
    public OrderedDictionary<int, int> battleHeroHpList { get; } = [];

    public List<YuanZhengInfo> lYuanZhengs { get; } = [];

    /// <summary>Who waits at the resting place where the player stands.</summary>
    public YuanZhengInfo? subLevelInfo { get; set; }

    /// <summary>The autopilot is at work.</summary>
    public bool isAutoBattleing { get; set; }

    /// <summary>The autopilot began the last fight, so nobody watches it, not even if the player has left the chart meanwhile.</summary>
    public bool isLastBattleAuto { get; set; }

    public static int YuanZhengDifficulty => AClientApis.myAvatar?.YuanZhengDifficulty ?? 0;

    public bool IsBattle(int hero) => battleHeroHpList.ContainsKey(hero);

    public bool ExpeditionIsDeath(int hero) => battleHeroHpList.GetValueOrDefault(hero, 1) < 1;

    public List<int> GetDeathHeroIds() => [.. battleHeroHpList.Keys.Where(ExpeditionIsDeath)];

    /// <summary>Takes everything anew, as the server tells it.</summary>
    public void SetData(IEnumerable<YuanZhengInfo> places, IEnumerable<IntIntPair> heroes)
    {
        battleHeroHpList.Clear();
        foreach (var hero in heroes)
            battleHeroHpList[hero.Left] = hero.Right;
        lYuanZhengs.Clear();
        foreach (var place in places)
            if (place.slot == -1)
                subLevelInfo = place;
            else
                lYuanZhengs.Add(place);
    }

    /// <summary>Who waits at a point of the chart; resting places are known only where the player stands.</summary>
    public YuanZhengInfo? InfoOf(int point) => lYuanZhengs.Find(place => place.slot == point) ?? subLevelInfo;

    /// <summary>Whether somebody's island still has a chest for the player, once they are beaten.</summary>
    public static bool HasChest(YuanZhengInfo place) => !place.ReceivedRewards && RowOf(place.slot) is { drops.Length: > 0 };

    /// <summary>What an island looks like and offers in the weather of this voyage. The table counts them from 1.</summary>
    public static ZOR_Data_YuanZhengRewards? RowOf(int slot) =>
        GameTables.Current.YuanZhengRewards.FirstOrDefault(row => row.Difficulty == YuanZhengDifficulty && row.Slot == slot + 1);
}
