using Shared.Util;

namespace Client.Startup;

/// <summary>Limits the time that minors play where the law asks for it.</summary>
public sealed partial class PreventionIndulgeManager : Singleton<PreventionIndulgeManager>
{
    public void Init() { }

    public void Update(float deltaTime) { }
}
