using Client.Api;
using Shared.Battle;
using Shared.Net.Packets;

namespace Client.Ui.Pvp;

/// <summary>Portrait, frame, level and name of a player on one side.</summary>
readonly record struct DuelHead(Image Head, Image Frame, Label Level, Label Name)
{
    /// <summary>Shows the player on his own side and the opponent on the other.</summary>
    public static void Show(DuelHead a, DuelHead b, BATTLE_SIDE own, RealtimeAvatarInfo? opponent)
    {
        if (AClientApis.myAvatar is { } avatar)
            (own == BATTLE_SIDE.A ? a : b).Show(avatar.HeadImage, avatar.HeadImageBorder, avatar.Level, avatar.AvatarName);
        if (opponent is not null)
            (own == BATTLE_SIDE.A ? b : a).Show(opponent.headImage, opponent.headImageBorder, opponent.level, opponent.avatarName);
    }

    void Show(string head, string frame, int level, string name)
    {
        GameCommon.SetPlayerHead(Head, head);
        GameCommon.SetPlayerHeadFrame(Frame, frame);
        Level.Text = GameCommon.Count(level);
        Name.Text = name;
    }
}
