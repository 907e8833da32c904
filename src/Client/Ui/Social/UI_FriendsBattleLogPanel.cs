/*
 * Shows the past fights with one friend, row by row. SetData has to be called before the panel is
 * shown, because OnShow sends the stored id with its request. The answer comes later as a
 * CmdGetFriendChallenge event and goes to Show, which fills the list; a reconnect sends the
 * request again.
 */
using Client.Api;
using Engine.Ui.Layouts;
using Shared.Net.Packets;

namespace Client.Ui.Social;

/// <summary>How the fights with one friend went.</summary>
[Panel(UITYPE.UI_FriendsBattleLogPanel, "Game/UI/DailyTask/UI_FriendsBattleLogPanel")]
public sealed partial class UI_FriendsBattleLogPanel : UIBase
{
    string friend = "";

    public void SetData(string avatarId) => friend = avatarId;

    public override void OnInit() => closeButton.Clicked = CloseUI;

    public override void OnShow()
    {
        base.OnShow();
        Listen<CmdGetFriendChallenge>(answer => Show(answer.lResults));
        Listen<NetReconnectEvent>(_ => AClientApis.OnGetFriendChallenge(friend));
        AClientApis.OnGetFriendChallenge(friend);
    }

    /// <summary>The last fight stands first.</summary>
    void Show(List<FriendChallengeEnd> fights)
    {
        noBattleLogText.Active = fights.Count == 0;
        // AsEnumerable picks LINQ's Reverse, which yields a new sequence. The list's own Reverse
        // would turn the answer's list around in place and return nothing to spread here.
        playerLogItem.Fill([.. fights.AsEnumerable().Reverse()], static (row, fight) => row.SetData(fight));
    }
}

public sealed partial class UI_FriendsBattleLogItem : LayoutScript
{
    public void SetData(FriendChallengeEnd fight)
    {
        (winResultText.Node.Active, finalResltText.Node.Active) = (fight.bWin, !fight.bWin);
        heroItem.SetData(fight.headImage, 1, fight.flevel, fight.fname, 1, fight.headImageBorder);
        opponentName.Text = fight.fname;
        heroPlace.Fill(fight.fHeroes, static (place, hero) =>
        {
            place.heroItem.SetData(hero);
            place.heroItem.SetHeroRarityIcon();
        });
        // Widened to long before adding, so that the total may outgrow a narrower type. No heroes
        // give 0.
        battleValuetext.Text = GameCommon.Count(fight.fHeroes.Sum(static hero => (long)hero.fightPower));
        battleTimeText.Text = GameCommon.GetTimeFormatSeconds(fight.startTime);
    }
}
