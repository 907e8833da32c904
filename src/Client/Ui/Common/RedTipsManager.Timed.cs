using Client.Api;
using Client.Modules;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>Dots that come by themselves as time goes by, and those that a new hero lights.</summary>
public sealed partial class RedTipsManager
{
    const int MillisecondsBetween = 1000;

    /// <summary>For so many days at most a hero is a guest.</summary>
    const int LongestVisit = 15;

    long nextRefresh;

    /// <summary>Once a frame; does something once a second, in the city and in battles.</summary>
    public void OnUpdate()
    {
        var now = Environment.TickCount64;
        if (SceneManager.Instance.sceneType is SceneType.None or SceneType.GameMain || now < nextRefresh)
            return;
        nextRefresh = now + MillisecondsBetween;
        RefreshMemorySpace();
        RefreshExploreGrid();

        // Among the tasks of the day lamp oil comes and goes by the hour, whatever the player does.
        RefreshTasks();
        Follow(RedTipsType.RealTime, GameCommon.RefreshRealTimeState());
        Follow(RedTipsType.Expedition, GameCommon.RefreshYuanZhengState());
        Follow(RedTipsType.Tower, GameCommon.RefreshTowerState());
    }

    /// <summary>Opening lights a dot unless the player has put it out for good; closing always ends it.</summary>
    void Follow(RedTipsType type, bool isOpen)
    {
        if (isOpen != RefreshTipsState(type.ToString()))
            AddTipsTypeState(type.ToString(), isOpen, callone: isOpen);
    }

    /// <summary>A hero has dug out all that a mine gives at once.</summary>
    public void RefreshMemorySpace() => Set(RedTipsType.MemorySpace, DataManager.Instance.heroTeamData.soulMineInfos.Values.Any(static mine => Harvest.OfDream(mine).IsFull));

    /// <summary>A held cell has nothing left to gather.</summary>
    public void RefreshExploreGrid() => Set(RedTipsType.ExploreGrid, Harvest.Running.Exists(static cell => Harvest.Of(cell).IsFull));

    /// <summary>A guest of two weeks who was not looked at yet.</summary>
    public void RefreshMonthHero()
    {
        LightUnseen("10001");
        LightUnseen("10004");
    }

    /// <summary>The same for the hero of a coupon event, while it is open.</summary>
    public void RefreshTimeLimitHero()
    {
        if (AClientApis.myAvatar is not { ServerCouponOpened: true })
        {
            // The page that would put them out is gone.
            AddTipsTypeState("10003", false);
            AddTipsTypeState("10005", false);
            return;
        }

        LightUnseen("10003");
        LightUnseen("10005");
    }

    /// <summary>The same guests come again after some weeks, and are news each time.</summary>
    void LightUnseen(string key)
    {
        if (ApiDateTime.DaysFromBegin() - PlayerPrefsManager.GetAvatarInt(SeenMark(key)!, 0) > LongestVisit)
            AddTipsTypeState(key, true, callone: true);
    }

    /// <summary>Where it is kept on which day the player has last seen the hero that a dot points to; null for dots without one.</summary>
    static string? SeenMark(string key) => key switch
    {
        "10001" or "10004" => $"RedTip{key}-{DataManager.Instance.platerData.monthHeroid}",
        "10003" or "10005" => $"RedTip{key}-{AClientApis.myAvatar?.ServerCouponHeroID ?? 0}",
        _ => null,
    };
}
