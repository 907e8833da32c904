using Shared.Tables;

namespace Shared.Model;

/// <summary>The frames around portraits. Screens offer those that a captain may wear, and the server takes no others.</summary>
public static class HeadFrames
{
    public const string Plain = "HeadFrame_0";

    /// <summary>Up to this level nobody has a rank to show.</summary>
    const int BeginnerLevel = 5;

    const int EarnedFramesRow = 1;

    /// <summary>Number of the arena bracket among the pictures, which have room for more.</summary>
    public static int PictureOf(EBracket bracket) => bracket switch
    {
        EBracket.Growth => 2,
        EBracket.Breakout => 3,
        EBracket.SaWW100000 => 7,
        EBracket.SaWW10000 => 8,
        _ => 1,
    };

    public static int PictureOf(ERealtimeBattleBracket bracket) => Enum.IsDefined(bracket) ? (int)bracket + 1 : 1;

    public static string Of(EBracket bracket) => Enum.IsDefined(bracket) ? $"HeadFrame_{PictureOf(bracket)}" : "";
    public static string Of(ERealtimeBattleBracket bracket) => $"HeadFrame_{PictureOf(bracket) + 8}";

    extension(AAvatarCommon avatar)
    {
        /// <summary>In the order in which they are offered: by privilege, the plain one, by rank, earned ones.</summary>
        public IEnumerable<string> OnGetHeadFrames()
        {
            var tables = avatar.Rules.Tables;
            var ranks = avatar.Level <= BeginnerLevel ? [] : Enum.GetValues<EBracket>().Where(rank => rank <= avatar.Bracket).Select(Of)
                .Concat(Enum.GetValues<ERealtimeBattleBracket>().Where(rank => (int)rank <= avatar.realtimeBracket).Select(Of));
            var earned = tables.CommonArguments.GetElement(EarnedFramesRow)?.strValues.Intersect(avatar.lUnlockedBorders) ?? [];
            return tables.VIPData.Where(vip => vip.id <= avatar.VipLevel).SelectMany(static vip => vip.FramePack).Append(Plain).Concat(ranks).Concat(earned).Where(static name => name != "");
        }
    }
}
