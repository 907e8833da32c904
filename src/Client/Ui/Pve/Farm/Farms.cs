using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Shared.Battle;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pve.Farm;

/// <summary>What all farms have in common: their days, their daily rewards, and the way into them.</summary>
static class Farms
{
    public const string Music = "battleLineup";

    static AAvatarClient? Avatar => AClientApis.myAvatar;

    public static IReadOnlyList<ZOR_Data_PVEStageFarm> OfFaction(CountryType faction) =>
        [.. GameTables.Current.PVEStageFarm.Where(row => row.farmType == (int)FarmType.CorporateFactions && row.stageCountry == (int)faction)];

    /// <param name="day">Monday is 1.</param>
    public static IReadOnlyList<ZOR_Data_PVEStageFarm> OfDay(int day) =>
        [.. GameTables.Current.PVEStageFarm.Where(row => row.farmType == (int)FarmType.RestraintRelationship && row.validTimes is [var first, ..] && first == day)];

    /// <summary>What a weekday's bed shows: the level to win next, and the one before it.</summary>
    /// <param name="levels">All of that day.</param>
    public static ZOR_Data_PVEStageFarm[] Ripe(IReadOnlyList<ZOR_Data_PVEStageFarm> levels)
    {
        var current = levels.FirstOrDefault(static level => StarsOf(level.ID) is null && IsReached(level)) ?? levels.LastOrDefault();
        return [.. new[] { current, levels.FirstOrDefault(level => level.ID == current?.ParentStageID) }.OfType<ZOR_Data_PVEStageFarm>()];
    }

    /// <summary>The player has won so much more that the bed shows this level no longer.</summary>
    public static bool IsOver(IFarmRow level) => StarsOf(level.id) is not null
        && level is ZOR_Data_PVEStageFarm { farmType: (int)FarmType.RestraintRelationship, validTimes: [var day, ..] } && !Ripe(OfDay(day)).Contains(level);

    public static ZOR_Data_PVEStageFarmEndless? Ground(TrainingGroundType type) =>
        GameTables.Current.PVEStageFarmEndless.FirstOrDefault(row => row.farmType == (int)FarmType.GoldCoin && row.allowTeamCount == (int)type);

    /// <summary>Days of all levels together, in their order.</summary>
    public static int[] DaysOf(IEnumerable<IFarmRow> levels) => [.. levels.SelectMany(static row => row.validTimes).Distinct()];

    public static bool IsOpen(IEnumerable<int> days) => Openings.IsFarmOpen(days, ApiDateTime.Now);

    /// <summary>The days on which a farm opens, in words.</summary>
    public static string Days(IEnumerable<int> days) => string.Join(LanguageManager.GetValue("Common_Comma"), days.Select(GameCommon.WeekDateTransformation)) + LanguageManager.GetValue("Common_OpenUp");

    /// <summary>Keeps the time until it closes written, and tells when it does.</summary>
    /// <param name="text">What is written around the time.</param>
    public static void CountDown(Label label, int[] days, Action changed, Func<string, string>? text = null)
    {
        if (Openings.UntilFarmChanges(days, ApiDateTime.Now) is not { } left)
            return;
        var end = ApiDateTime.Now + left;
        Countdown.Start(label, () => (long)Math.Ceiling((end - ApiDateTime.Now).TotalSeconds), text, changed);
    }

    /// <summary>How many more wins of this kind are paid better today.</summary>
    public static string Left(FarmType kind, string key)
    {
        if (Avatar is not { } avatar)
            return "";
        var limit = avatar.MostExtraRewards(kind);
        var left = Math.Max(limit - avatar.OnGetDailyFarmRewardCount((int)kind), 0);
        return GameCommon.Format(key, left > 0 ? GameCommon.Count(left) : $"<color=#FB0000FF>{left}</color>", limit);
    }

    public static int? StarsOf(int level) => Avatar?.GetLevelInfo(level)?.levelStar;

    public static bool IsReached(IFarmRow level) => Avatar?.IsReached(level) == true;

    public static bool IsOldEnough(IFarmRow level) => (Avatar?.Level ?? 1) >= level.difficulty;

    /// <summary>Shows the stars of a level. Those still to be won stay empty.</summary>
    public static void ShowStars(Image[] stars, int level) => GameCommon.ShowStars(stars, StarsOf(level) ?? 0);

    /// <summary>Leads into a level, or says why not. What the player knows by heart may be swept.</summary>
    public static void Enter(UIBase from, IFarmRow level)
    {
        if (!IsOldEnough(level))
            GameCommon.Refuse("PveFarm_ErrorNotLevel", level.difficulty);
        else if (!IsOpen(level.validTimes))
            GameCommon.Refuse("PveFarm_NotOpenToday");
        else if (!IsReached(level))
            GameCommon.Refuse("PveFarm_WinBefore");
        else if (!GameCommon.IsMaterialEnough(ResourceType.Stamina, level.EnterEnergy + level.WinEnergy, autoBuy: true))
            return;
        else if (StarsOf(level.id) >= Chapters.AllStars)
            GameCommon.OpenPveFramSecondUI(LanguageManager.GetValue("PveFarm_SweepTips"), "", [new("Common_Sweep", Sweep), new("ObjLanguageKey_80684", Fight)], showClose: true);
        else
            Fight();

        void Fight() => GameCommon.SetOut(from, new(level is ZOR_Data_PVEStageFarmEndless ? ForMationType.PveTrainingGround : ForMationType.PveFarm, level.id));

        void Sweep()
        {
            if (GameCommon.GetItemNum(ResourceType.SweepTicket) < 1)
            {
                GameCommon.Refuse("CommonNotEnoughTicket");
                return;
            }

            DataManager.Instance.pveStageData.SweepHasBonus = level is ZOR_Data_PVEStageFarmEndless;
            AClientApis.OnRushFarm(level.id);
        }
    }
}
