/*
 * Shows the current month's sign-in rewards and handles the daily claim. InitData picks the
 * month's rows and must run before UpdateState has leaves to fill; UpdateState then marks each
 * leaf as taken, waiting or still to come. A tap sends the request through Sign, and the answer
 * comes back as an event to OnSigned, which redraws, stamps the leaf and shows the award. The row
 * list and isStamped are shared by these steps.
 */
using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>The month, a leaf for each day that somebody looks in. Missed days only move the rest.</summary>
public sealed partial class DailySignInPrefab : LayoutScript
{
    List<ZOR_Data_MonthlyDailyCheck> monthlyDailyCheckData = [];
    bool isStamped;

    protected override void Created()
    {
        signButton.Clicked = Sign;
        Own(UEventListener.Instance.Listen<MonthlyCheckEvent>(OnSigned));
        Own(UEventListener.Instance.Listen<ResourcesUpdateEvent>(_ =>
        {
            // Whoever looks at midnight may stamp again.
            if (isStamped && GameCommon.CheckMonthlySignIn() && Node.ActiveInTree)
                InitData();
        }));
    }

    public void InitData()
    {
        // The table has a 29 February, most years have none.
        var today = ApiDateTime.Now;
        monthlyDailyCheckData = [.. GameTables.Current.MonthlyDailyCheck.Where(row => row.Month == today.Month && row.Day <= DateTime.DaysInMonth(today.Year, today.Month))];
        UpdateState();
        var (signed, days) = (AClientApis.myAvatar?.MonthlyCheckRewardTimes ?? 0, Math.Max(monthlyDailyCheckData.Count, 1));
        // Runs from 1 with nothing taken down to 0 with all taken: 10 of 30 gives about 0.67.
        // Counting at least one day avoids a division by zero when the month has no rows.
        scrollView.Position = new Vector2(0, 1 - Math.Min(signed / (float)days, 1));
    }

    public void UpdateState()
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        // CheckMonthlySignIn is true while today's reward can still be taken, hence the negation.
        isStamped = !GameCommon.CheckMonthlySignIn();
        var signed = avatar.MonthlyCheckRewardTimes;
        (receiveObject.Active, finishBK.Node.Active) = (!isStamped && signed < monthlyDailyCheckData.Count, isStamped);
        signinPrefab.Fill(monthlyDailyCheckData, (leaf, day) =>
        {
            // Leaves are judged by their place in the list, not by the date. With 7 rewards taken,
            // places 0 to 6 are ticked and place 7, the eighth leaf, glows if today is still open.
            var place = monthlyDailyCheckData.IndexOf(day);
            leaf.SetData(day);
            leaf.IsGet(place < signed);
            leaf.SetEffectState(place == signed && !isStamped);
        });
    }

    static void Sign() => AClientApis.OnMonthlyCheck();

    void OnSigned(MonthlyCheckEvent answer)
    {
        if (!Node.ActiveInTree)
            return;
        UpdateState();
        // rewardTimes counts from 1, so an answer of 8 means place 7. A count outside the list
        // finds no row and is refused like a failed answer.
        if (!answer.bSuccess || monthlyDailyCheckData.ElementAtOrDefault(answer.rewardTimes - 1) is not { } day)
        {
            GameCommon.Refuse("ReceiveFail");
            return;
        }

        FaceBookAnalyticsaManager.LogClaim_Daily_RewardEvent(AClientApis.myAvatar!.DailyCheckNum);
        signinPrefab.Shown.ElementAtOrDefault(answer.rewardTimes - 1)?.Stamp();
        GameCommon.ShowAwards([new() { contentID = day.ItemNumber, num = day.AmountFor(AClientApis.myAvatar!.VipLevel) }]);
    }
}

public sealed partial class SigninPrefab : LayoutScript
{
    const float StampSeconds = 0.12f;

    public void SetData(ZOR_Data_MonthlyDailyCheck row)
    {
        var item = new ItemBase(row.ItemNumber);
        // Without an avatar the amount is that of VIP level 0.
        GameCommon.SetSprite(itemIcon, item.atlasPath, item.iconName);
        (day.Text, itemNum.Text) = (GameCommon.Format("Common_Day", row.Day), GameCommon.Count(row.AmountFor(AClientApis.myAvatar?.VipLevel ?? 0)));
        dayButton.Clicked = () => GameCommon.PushItemTips(row.ItemNumber, Node);
    }

    /// <summary>Taken already.</summary>
    public void IsGet(bool isTaken)
    {
        GameCommon.SetSprite(itemBk, isTaken ? "ui/leaf-past" : "ui/leaf");
        check.Node.Active = isTaken;
    }

    /// <summary>Waits to be taken now.</summary>
    public void SetEffectState(bool isOn) => receiveEffect.Node.Active = itemBorder.Node.Active = isOn;

    public void Stamp() => check.Node.Spring(2, StampSeconds);
}
