using Client.Api;
using Client.Modules;
using Client.Ui.Social;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Ui.Hero;

/// <summary>What captains say about a hero. Each may say one thing, and vote on what others have said.</summary>
public sealed partial class HeroTalk : LayoutScript
{
    /// <summary>Wide letters count twice.</summary>
    const int LongestComment = 280;

    int hero;
    bool isKnown;
    Download? asking, sending;

    protected override void Created()
    {
        commentSendButton.Clicked = Send;
        commentInputField.Submitted = _ => Send();
        commentInputField.Ended = text => commentInputField.Text = Trimmed(text);
    }

    /// <summary>Whoever comes back to a page without an answer tries again.</summary>
    protected override void Deactivated()
    {
        if (!isKnown)
            Forget();
    }

    /// <summary>Asks anew only for another hero: the screen is drawn again with each change of the player.</summary>
    public void Show(int id)
    {
        if (hero == id)
            return;
        hero = id;
        commentInputField.Text = "";
        Ask();
    }

    /// <summary>Nobody waits for an answer any more.</summary>
    public void Forget()
    {
        hero = 0;
        asking?.Destroy();
        sending?.Destroy();
    }

    void Ask()
    {
        Fill(null);
        silenceText.Node.Active = false;
        asking?.Destroy();
        asking = HeroService.AskComments(hero, Fill);
    }

    void Fill(CommentMessage? answer)
    {
        isKnown = answer is not null;
        var (hot, recent, mine) = (answer?.hot ?? [], answer?.recent ?? [], answer?.mine);
        hotCommentObject.Node.Active = hot.Length > 0;
        hotComment.Fill(hot, static (row, comment) => row.SetData(comment, isHot: true));
        recentCommentObject.Node.Active = recent.Length > 0;
        recentComment.Fill(recent, static (row, comment) => row.SetData(comment, isHot: false));
        scrollView.ToStart();
        commentInputField.Interactable = commentSendButton.Interactable = isKnown && string.IsNullOrEmpty(mine?.c);
        if (!string.IsNullOrEmpty(mine?.c))
            commentInputField.Text = mine.c;
        silenceText.Node.Active = hot.Length + recent.Length == 0;
        silenceText.Text = LanguageManager.GetValue(isKnown ? "Comment_Nothing" : "Comment_Unreachable");
    }

    void Send()
    {
        var text = Trimmed(commentInputField.Text);
        if (text == "" || !commentSendButton.Interactable)
            return;
        sending?.Destroy();
        commentInputField.Interactable = commentSendButton.Interactable = false;
        var about = hero;
        sending = HeroService.Comment(about, AClientApis.Masked(text), isDone =>
        {
            GameCommon.Tell(isDone ? "Comment_Tips02" : "Comment_Unreachable", isDone ? TipsType.Reward : TipsType.Error);

            // Meanwhile the player may read about somebody else.
            if (about != hero)
                return;
            if (isDone)
                Ask();
            else
                commentInputField.Interactable = commentSendButton.Interactable = true;
        });
    }

    /// <summary>Without needless blanks, and not longer than allowed.</summary>
    internal static string Trimmed(string text)
    {
        text = string.Join(' ', text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries));
        var weight = 0;
        for (var i = 0; i < text.Length; i++)
            if ((weight += text[i] < 0x80 ? 1 : 2) > LongestComment)
                return text[..(char.IsLowSurrogate(text[i]) ? i - 1 : i)];
        return text;
    }

    /// <summary>The player has got to know somebody here, or wants to read no more of them.</summary>
    internal void OnMet(FriendOperationEvent answer)
    {
        if (answer is { eOp: CGFriendOperationRequest.EOp.ToBlackList, eResult: GCFriendOperationResult.EResult.Success } && hero > 0)
            Ask();
        else if (answer.eOp == CGFriendOperationRequest.EOp.Add && !UIManager.Instance.IsOpen(UITYPE.UI_ChatSystem))
            FriendAnswers.Tell(answer);
    }

    /// <summary>Shows a vote that was accepted wherever the comment stands.</summary>
    internal void RefeshVoteInfo(string id, bool isUp)
    {
        foreach (var row in hotComment.Shown.Concat(recentComment.Shown).Where(row => row.commentData._id == id))
            row.RefreshVoteInfo(isUp);
    }
}

/// <summary>What somebody thinks of a hero, with two thumbs to vote on it.</summary>
public sealed partial class UI_CommentItem : LayoutScript
{
    const float PulseSeconds = 0.8f, PulseScale = 1.08f;

    readonly List<Tween> invitations = [];

    public CommentData commentData { get; private set; } = null!;

    bool IsOwn => commentData.oid == AClientApis.myAvatar?.AvatarID;

    protected override void Created()
    {
        upButton.Clicked = () => Vote(true);
        downButton.Clicked = () => Vote(false);
        authorButton.Clicked = () => StrangerMenu.Open(commentData.oid, commentData.a);

        // The thumb that was chosen keeps its colour.
        upButton.GreyWhenOff = downButton.GreyWhenOff = false;
    }

    public void SetData(CommentData comment, bool isHot)
    {
        commentData = comment;
        authorButton.Interactable = !IsOwn;
        hotIcon.Node.Active = isHot;
        (playerNameText.Text, playerLevelText.Text) = (comment.a, GameCommon.Format("ExploreGrid_Level", comment.Lv));
        (commentContent.Text, upNumberText.Text, downNumberText.Text) = (comment.c, comment.voteUp, comment.voteDown);
        ShowVote(comment.myvote switch { "1" => true, "-1" => false, _ => null });
    }

    public void RefreshVoteInfo(bool isUp)
    {
        var count = isUp ? upNumberText : downNumberText;
        count.Text = GameCommon.Count(typeParser.intParse(count.Text, 0) + 1);
        ShowVote(isUp);
    }

    /// <summary>Both thumbs invite until one was chosen, which then keeps its colour.</summary>
    void ShowVote(bool? vote)
    {
        invitations.ForEach(static tween => tween.Kill());
        invitations.Clear();
        upImage.Look = vote is true || IsOwn ? Look.Normal : Look.Grey;
        downImage.Look = vote is false || IsOwn ? Look.Normal : Look.Grey;
        upButton.Interactable = downButton.Interactable = vote is null;
        foreach (var thumb in new[] { upImage.Node, downImage.Node })
        {
            thumb.Scale = new(1);
            if (vote is null && !IsOwn)
                invitations.Add(thumb.ScaleTo(PulseScale, PulseSeconds).Eased(Ease.InOutSine).Repeated(-1, Repeat.BackAndForth));
        }
    }

    void Vote(bool isUp)
    {
        if (IsOwn)
        {
            GameCommon.Refuse("Comment_ErrorTips01");
            return;
        }

        // One vote at a time, so that what is shown is what was counted.
        upButton.Interactable = downButton.Interactable = false;
        var id = commentData._id;
        _ = HeroService.Vote(id, isUp, isDone =>
        {
            if (isDone)
            {
                GameCommon.Tell("Comment_Tips01", TipsType.Reward);
                UIManager.Instance.GetUIScript<UI_HeroInfo>()?.commonPanel.RefeshVoteInfo(id, isUp);
            }
            else
            {
                GameCommon.Refuse("Comment_Unreachable");
                if (Node.Exists() && commentData._id == id)
                    upButton.Interactable = downButton.Interactable = true;
            }
        });
    }
}
