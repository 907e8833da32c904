using Client.Api;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>A strip with one ranked player.</summary>
public sealed partial class UI_PvpShowInfo : LayoutScript
{
    /// <summary>The player shown; null while there is none.</summary>
    public RankInfo? pktArenaInfo { get; private set; }

    /// <summary>Honours the first of a ranking; without one the strip is hidden.</summary>
    public void SetData(RankInfo? record)
    {
        pktArenaInfo = record;
        Panelobject.Active = record is not null;
        if (record is not null)
            Show(record.avatarName, record.headImage, record.headImageBorder, (EBracket)record.bracket, place: null);
    }

    /// <summary>Shows the player's own place. Newcomers of the arena have none worth a strip.</summary>
    public void SetMyInfo()
    {
        if (AClientApis.myAvatar is not { Bracket: not EBracket.Novel } avatar)
        {
            Panelobject.Active &= pktArenaInfo is not null;
            return;
        }

        Panelobject.Active = true;
        Show(avatar.AvatarName, avatar.HeadImage, avatar.HeadImageBorder, avatar.Bracket, GameCommon.Format("CommonRankContent", UI_PvpPlayerItem.RankText(avatar.Bracket, avatar.BracketRank)));
    }

    /// <param name="place">Null for the first of all, who wears a crown instead.</param>
    void Show(string player, string head, string frame, EBracket bracket, string? place)
    {
        anCrown.Node.Active = place is null;
        rank.Node.Active = place is not null;
        rank.Text = place ?? "";
        name.Text = player;
        GameCommon.SetPlayerHead(headImage, head);
        GameCommon.SetPlayerHeadFrame(headFrameImage, frame);
        GameCommon.SetSprite(bracketImage, GameCommon.GetPvpBrackeIamge(bracket));
    }
}
