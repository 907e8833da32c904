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
        RefreshTasks();
        RefreshHeroToCall();
        RefreshStarBoxes();
        RefreshFreeBoat();
    }

    /// <summary>A task or an achievement waits to be claimed.</summary>
    public void RefreshTasks() => Set(RedTipsType.Tasks, AClientApis.myAvatar is not null && GameCommon.CheckIsShowRedPoint());

    /// <summary>The player holds all keepsakes of a hero.</summary>
    public void RefreshHeroToCall() => Set(RedTipsType.HeroToCall, GameCommon.CanCallHero());

    /// <summary>The player has the stars for a chapter's box that is still closed. Some of them hold heroes.</summary>
    public void RefreshStarBoxes() => Set(RedTipsType.StarBoxes, AClientApis.myAvatar?.HasFullBox() == true);

    /// <summary>The first brass boat costs nothing and brings a hero. Whoever skips the guide hears of it nowhere else.</summary>
    public void RefreshFreeBoat() => Set(RedTipsType.FreeBoat, AClientApis.myAvatar is { } avatar && DrawKind.Of(DrawKind.Brass)!.IsFirst(avatar));

    /// <summary>Friends have written, and the player's level lets them read it.</summary>
    public void RefreshChat() => Set(RedTipsType.Chat, DataManager.Instance.friendsData.isNewChatInfo && GameCommon.FunctionIsOpen(FunctionOpenType.Chat));

    /// <summary>Activities with something to claim, and the monthly sign-in.</summary>
    public void RefreshAcvitity()
    {
        Set(RedTipsType.Acitivity, false);
        if (AClientApis.myAvatar is not { } avatar)
            return;
        var claims = GameCommon.CheckMonthlySignIn();
        Set(RedTipsType.SignIn, claims);
        Set(RedTipsType.LoginAward, avatar.CanSevenDayCheck);
        foreach (var activity in GameTables.Current.Activities)
        {
            var isSeen = avatar.IsOpen(activity);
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

        for (var day = 1; day <= 7; day++)
            Set(RedTipsType.SevenTaskOne + day - 1, avatar.CreatedDay <= GameCommon.LastLoginTaskDay
                && GameTables.Current.LoginTasks.Any(task => task.Day == day && avatar.GetTaskState(task) == TaskState.Clam));
    }

    /// <summary>Passes with something to claim. The summary also stands for the pass that is only sold.</summary>
    public void RefreshQualifications()
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        for (var type = EPaymentType.DoubleTask1; type < EPaymentType.DoubleTask5; type++)
            Set(RedTipsType.QualificationsPvp + (type - EPaymentType.DoubleTask1), IsClaimable((int)type));
        Set(RedTipsType.QualificationsSummary, IsClaimable((int)EPaymentType.DoubleTask5) || IsClaimable((int)EPaymentType.DoubleTask6));

        bool IsClaimable(int pass) => GameTables.Current.DoubleTaskRewards.Any(step => step.PayType == pass && avatar.CanClaim(step));
    }

    void Set(RedTipsType type, bool state) => AddTipsTypeState(type.ToString(), state);
}
