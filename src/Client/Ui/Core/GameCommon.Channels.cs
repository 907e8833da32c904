using Shared.Tables;

namespace Client.Ui.Core;

public static partial class GameCommon
{
    /// <summary>Whom this build is distributed by; set once at the start.</summary>
    public static Channel channel { get; set; } = Channel.AppleUSA;

    /// <summary>Sold all over the world, and not only in China.</summary>
    static bool IsGlobalChannel => channel is Channel.AppleUSA or Channel.Google;
}
