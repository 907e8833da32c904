using Client.Api;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>A small gift for each day of the week, to be fetched on that day.</summary>
[Panel(UITYPE.UI_Activity, "Game/UI/Activity/UI_Activity")]
public sealed partial class UI_Activity : UIBase
{
    public override void OnInit() => closeButton.Clicked = Pop;

    public override void OnShow()
    {
        base.OnShow();
        Listen<CmdReceiveActivityReward>(OnReceived);
        Listen<ResourcesUpdateEvent>(_ => Refresh());
    }

    public override void Refresh()
    {
        if (AClientApis.myAvatar is { } avatar)
            activityItem.Fill([.. GameTables.Current.Activities.Where(row => row.ActivityType == (int)EActivity.ReceiveGift && avatar.IsOpen(row))],
                static (item, row) => item.SetData(row));
    }

    void OnReceived(CmdReceiveActivityReward answer)
    {
        if (answer.eResult == GCReceiveActivityRewardResult.EResult.Success && GameTables.Current.Activities.GetElement(answer.activityID) is { } row)
            GameCommon.ShowAwards(GameCommon.RewardsOf(row.Rewards));
        else
            GameCommon.Refuse("ReceiveFail");
        Refresh();
    }
}

public sealed partial class UI_ActivityItem : LayoutScript
{
    public void SetData(ZOR_Data_Activities row)
    {
        var isTaken = AClientApis.myAvatar?.IsActivityReceived(row.ID) == true;
        var isToday = ApiDateTime.NowDayOfWeek == row.validWeekDay;
        dayText.Text = GameCommon.WeekDateTransformation(row.validWeekDay);
        (titleText.Text, desText.Text) = (LanguageManager.GetValue(row.ActivityTitle), LanguageManager.GetValue(row.ActivityDes));
        GameCommon.SetSprite(activityIcon, row.ActivityIcon);
        reward.Fill(row.Rewards);
        GameCommon.SetSprite(backImage, isToday && !isTaken ? "ui/card-ready" : isTaken ? "ui/card-done" : "ui/card");
        (receiveButton.Node.Active, completeImage.Node.Active) = (isToday && !isTaken, isTaken);
        receiveButton.Clicked = () => AClientApis.OnReceiveActivityReward(row.ID);
    }
}
