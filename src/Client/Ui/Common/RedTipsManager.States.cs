using Client.Api;
using Client.Modules;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>What switches the dots on and off.</summary>
public sealed partial class RedTipsManager
{
    const string SevenLogin = "10002";
    const int MiddleOfMonth = 15;

    /// <summary>At the first entry into the city.</summary>
    public void Init()
    {
        RefreshAcvitity();
        RefreshSevenLogin();
    }

    /// <summary>Activities with something to claim, and the monthly sign-in.</summary>
    public void RefreshAcvitity()
    {
        Set(RedTipsType.Acitivity, false);
        if (AClientApis.myAvatar is not { } avatar)
            return;
        var claims = !ApiDateTime.IsSameDay(avatar.MonthlyCheckTime);
        foreach (var activity in GameTables.Current.Activities)
        {
            var isSeen = avatar.Level >= activity.OpenPlayerLevel && avatar.VipLevel >= activity.OpenLevelVipLevel;
            switch ((EActivity)activity.ActivityType)
            {
                case EActivity.Tower:
                    var isOn = isSeen && ApiDateTime.Now.Day >= MiddleOfMonth;
                    AddTipsTypeState($"Activity{activity.ID}", isOn);
                    claims |= isOn && GameTables.Current.DoubleTaskRewards.Any(step => step.ActivityID == activity.ID
                        && !avatar.CheckPaiedDoubleTaskRewardReceived(step.ID)
                        && DataManager.Instance.resourceData.GetResourceNum(step.NeedScoreType) >= step.NeedScoreCount);
                    break;
                case EActivity.ReceiveGift:
                    var isToday = isSeen && ApiDateTime.NowDayOfWeek == activity.validWeekDay && !avatar.IsActivityReceived(activity.ID);
                    AddTipsTypeState($"Activity{activity.ID}", isToday);
                    claims |= isToday;
                    break;
            }
        }

        Set(RedTipsType.Acitivity, claims);
    }

    /// <summary>Days of the first week with a task to claim. Tasks in a chain wait for the one before them.</summary>
    public void RefreshSevenLogin()
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        AddTipsTypeState(SevenLogin, !GameCommon.SevenLoginTaskAllComplete(), callone: true);

        var marked = new bool[8];
        if (avatar.CreatedDay <= GameCommon.LastLoginTaskDay)
        {
            (int Day, bool IsClaimed) before = default;
            foreach (var task in GameTables.Current.LoginTasks.Where(task => avatar.CreatedDay >= task.Day && !marked[task.Day]))
            {
                var isClaimed = avatar.CheckLoginTaskRewardReceived(task.ID);
                var isBlocked = !TABLE.IsInvalid(task.Order) && task.Order >= 2 && before.Day == task.Day && !before.IsClaimed;
                marked[task.Day] = !isClaimed && !isBlocked && ProgressOf(avatar, task) >= task.CompleteCount;
                before = (task.Day, isClaimed);
            }
        }

        for (var day = 1; day <= 7; day++)
            Set(RedTipsType.SevenTaskOne + day - 1, marked[day]);
    }

    /// <summary>The pass has something to claim.</summary>
    public void RefreshQualifications()
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        Set(RedTipsType.QualificationsSummary, GameTables.Current.DoubleTaskRewards.Any(step =>
            step.PayType == (int)EPaymentType.DoubleTask6
            && (avatar.CheckDoubleTaskRewardReceived(step.ID)
                ? !avatar.CheckPaiedDoubleTaskRewardReceived(step.ID) && avatar.IfPayTypeBought(step.PayType)
                : ScoreOf(avatar, step.NeedScoreType) >= step.NeedScoreCount)));
    }

    /// <summary>Everything that the other passes give was claimed, which opens the summary pass.</summary>
    public static bool IsReceiveAllReward() => AClientApis.myAvatar is { } avatar && GameTables.Current.DoubleTaskRewards.All(step =>
        step.PayType == (int)EPaymentType.DoubleTask5 || (avatar.CheckDoubleTaskRewardReceived(step.ID) && avatar.CheckPaiedDoubleTaskRewardReceived(step.ID)));

    void Set(RedTipsType type, bool state) => AddTipsTypeState(type.ToString(), state);

    internal static int ProgressOf(AAvatarCommon avatar, ZOR_Data_LoginTasks task) =>
        TABLE.IsInvalid(task.ExtraIntArg) ? avatar.GetIntParamValue(task.ParamName) : avatar.GetParamDictionaryValue(task.ParamName, task.ExtraIntArg);

    static int ScoreOf(AAvatarCommon avatar, int score) =>
        GameTables.Current.ItemParams.GetElement(score) is { } row ? avatar.GetIntParamValue(row.ParamDBName) : 0;
}
