using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>Leads new players through their first steps.</summary>
public sealed partial class NewPlayerGuideManager : Singleton<NewPlayerGuideManager>
{
    /// <summary>Goes on where the player left off.</summary>
    public void SetGuideInfo() { }
}
