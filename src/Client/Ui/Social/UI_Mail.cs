using Client.Api;
using Client.Ui.Tasks;
using Shared.Net.Packets;

namespace Client.Ui.Social;

/// <summary>The post office: letters with what was put in, and what friends have sent. A letter goes once its gift is taken.</summary>
[Panel(UITYPE.UI_Mail, "Game/UI/DailyTask/UI_Mail", Bar = PanelBar.Standard)]
public sealed partial class UI_Mail : UIBase
{
    /// <summary>Whoever left before the answer would not see what the letters held.</summary>
    const string Prompt = "ExtractAllMails";

    List<MailItemInfo> mailItemInfoData = [];
    bool isKnown;

    static int GiftCount => AClientApis.myAvatar?.lFriends?.Count(static friend => friend.giftCanReceive) ?? 0;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        onKeyReceiveButton.Clicked = TakeAll;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<SelectMailListEvent>(SelectMailListCb);
        Listen<ExtractMailAttachmentEvent>(OnExtractMailAttachmentEvent);
        Listen<DeleteMailEvent>(DeleteMailCb);
        Listen<DeleteAllReadMailEvent>(_ => OnDeleteAllReadMailEvent());
        Listen<FriendGiftReceiveEvent>(FriendGiftReceiveCb);
        Listen<FriendListEvent>(_ => Refresh());
        AClientApis.SelectMailList();
    }

    public override void Refresh()
    {
        List<MailItemInfo?> rows = [.. mailItemInfoData];
        if (GiftCount > 0)
            rows.Add(null);

        letters.Fill(mailPrefab, rows, (row, mail) =>
        {
            if (mail is null)
                row.SetFriendsInfo(GiftCount);
            else
                row.SetTaskInfo(mail);
        });
        noMailText.Active = isKnown && rows.Count == 0;
        onKeyReceiveButton.Interactable = rows.Count > 0;
    }

    void SelectMailListCb(SelectMailListEvent answer)
    {
        (mailItemInfoData, isKnown) = ([.. answer.mails], true);
        Refresh();
    }

    void TakeAll()
    {
        if (mailItemInfoData.Count > 0)
        {
            // More may have come since, and the player is to see all that is taken.
            AClientApis.SelectMailList();
            AClientApis.OnExtractAllMails();
            NetPromptManager.Instance.AddConnectingPrompt(Prompt, 5);
        }

        if (GiftCount > 0)
            AClientApis.OnFriendGiftReceive("");
    }

    void OnExtractMailAttachmentEvent(ExtractMailAttachmentEvent answer)
    {
        if (answer.result == GCExtractMailAttachmentResult.EResult.ExtractSucc && mailItemInfoData.Find(mail => mail.mailID == answer.mailID) is { } mail)
            GameCommon.ShowAwards(DailyTaskPrefab.Attached(mail));
        AClientApis.DeleteMail(answer.mailID);
    }

    void DeleteMailCb(DeleteMailEvent answer)
    {
        // A letter that the server no longer has is not there for the player either.
        mailItemInfoData.RemoveAll(mail => mail.mailID == answer.mailID);
        Refresh();
    }

    void OnDeleteAllReadMailEvent()
    {
        NetPromptManager.Instance.RemoveConnectingPrompt(Prompt);
        GameCommon.ShowAwards(mailItemInfoData.SelectMany(DailyTaskPrefab.Attached));
        mailItemInfoData.Clear();
        Refresh();
    }

    void FriendGiftReceiveCb(FriendGiftReceiveEvent answer)
    {
        if (answer.eResult == GCFriendGiftReceiveResult.EResult.Success)
            GameCommon.ShowAwards(DailyTaskPrefab.Hearts(answer.giftCount));
        Refresh();
    }
}
