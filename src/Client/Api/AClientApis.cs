using Shared.Model;

namespace Client.Api;

public static partial class AClientApis
{
    /// <summary>The player's avatar; null until one was selected.</summary>
    public static AAvatarClient? myAvatar { get; set; }
}
