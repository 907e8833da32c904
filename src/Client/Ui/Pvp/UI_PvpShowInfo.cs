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
        if (record is null)
            return;
        anCrown.Node.Active = true;
        rank.Node.Active = false;
        name.Text = record.avatarName;
        GameCommon.SetPlayerHead(headImage, record.headImage);
        GameCommon.SetPlayerHeadFrame(headFrameImage, record.headImageBorder);
        GameCommon.SetSprite(bracketImage, GameCommon.GetPvpBrackeIamge((EBracket)record.bracket));
    }
}
