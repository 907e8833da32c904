/*
 * Fills a row with a letter or with the collected gifts of friends. Both setters mark the row as
 * claimable, store what a claim sends, and leave rewards, button text and picture to ShowLetter.
 * Attachments are read from the letter's text by Attached, while Hearts multiplies a table reward
 * by the number of friends.
 */
using System.Globalization;
using Client.Api;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>Letters, and the gifts of friends that wait among them.</summary>
public sealed partial class DailyTaskPrefab
{
    /// <summary>
    /// The lifetime of a letter is read from this config row; 30 days apply when the row is missing
    /// or holds no whole number.
    /// </summary>
    const int MailDaysRow = 16, UsualMailDays = 30, FriendGiftRow = 1;

    public MailItemInfo? mailItemInfo { get; private set; }

    public void SetTaskInfo(MailItemInfo mail)
    {
        mailItemInfo = mail;
        showAgain = () => SetTaskInfo(mail);
        Show(TaskRowKind.Mail, 0, TaskState.Clam, LanguageManager.GetValue(mail.subject), LanguageManager.GetValue(mail.content));
        claim = () => AClientApis.ExtractMailAttachment(mail.mailID);
        ShowLetter(Attached(mail), "icons/mail");
        var left = TimeSpan.FromDays(int.TryParse(GameTables.Current.GameConfig.GetElement(MailDaysRow)?.Value, out var days) ? days : UsualMailDays)
            - GameCommon.GetOffLineTime(mail.sendtime);
        dailyRewardTime.Node.Active = true;
        // Fractions are cut off: 2.9 days left reads as 2 days. Below one day the hours are told
        // instead, so 29.5 days gone out of 30 leave 12 hours, and a letter past its time shows 0.
        dailyRewardTime.Text = left < TimeSpan.FromDays(1)
            ? GameCommon.Format("MailEndTime_Hour", Math.Max((int)left.TotalHours, 0))
            : GameCommon.Format("MailEndTime_Day", (int)left.TotalDays);
    }

    /// <param name="count">Friends who have sent something.</param>
    public void SetFriendsInfo(int count)
    {
        // Drops the letter that this row may have shown before, so that mailItemInfo is set only
        // for mail.
        mailItemInfo = null;
        showAgain = () => SetFriendsInfo(count);
        Show(TaskRowKind.FriendGifts, 0, TaskState.Clam, LanguageManager.GetValue("ReceiveFriendGift"), LanguageManager.GetValue("ReceiveFriendGiftContent"));
        claim = static () => AClientApis.OnFriendGiftReceive("");
        // The table reward is for one friend: 2 of an item from 3 friends makes 6.
        ShowLetter(Hearts(count), "icons/heart");
    }

    /// <summary>What so many friends have sent.</summary>
    internal static List<ItemInfo> Hearts(int count) =>
        GameCommon.RewardsOf((GameTables.Current.RewardConfig.GetElement(FriendGiftRow)?.reward ?? []).Select(item => new Int2(item.field1, item.field2 * count)));

    void ShowLetter(IReadOnlyList<ItemInfo> items, string icon)
    {
        ShowRewards(items);
        SetBnState();
        notItemText.Node.Active = items.Count == 0;
        notItemText.Text = LanguageManager.GetValue("Mail_NothingAttached");
        // Only the word on the button depends on the attachments. A letter without any stays
        // claimable, and "close" sends the same claim.
        claimText.Text = LanguageManager.GetValue(items.Count == 0 ? "Notice_Close" : "Task_Claim");
        GameCommon.SetSprite(letterImage, icon);

        // Long letters are cut off in their row.
        readButton!.Clicked = () => GameCommon.PushTips(taskName.Text, taskDes.Text, letterImage!.Node.WorldPosition, letterImage.Node.Rect!.Size);
    }

    /// <summary>What was put in, written as pairs of item and count. Pieces that are none are left out.</summary>
    internal static List<ItemInfo> Attached(MailItemInfo mail) =>
    [
        .. from piece in mail.sAttachment.Split('|')
           let pair = piece.Split(',')
           where pair.Length == 2
           let item = Number(pair[0])
           let count = Number(pair[1])
           where item > 0 && count > 0
           select new ItemInfo { contentID = item, num = count },
    ];

    /// <summary>
    /// Text that is no number, or too large for an int, becomes 0, which Attached then leaves out.
    /// So "1001,5|x,3|7" yields just item 1001, five times.
    /// </summary>
    static int Number(string text) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : 0;
}
