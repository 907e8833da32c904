using Engine.Scene;

namespace Client.App;

/// <summary>The root of the running game: what has to be done once at its start, and in every frame.</summary>
public sealed class Main : Component
{
    /// <summary>A build for testers.</summary>
    public static bool TestVersion { get; private set; }

    public bool testVersion { get; init; }

    protected override void Created()
    {
        TestVersion = testVersion;
        CoroutineManagerMonoBehaviour.Init(Stage);
    }
}
