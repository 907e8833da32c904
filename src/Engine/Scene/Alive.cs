using System.Diagnostics.CodeAnalysis;

namespace Engine.Scene;

/// <summary>The one test for references that may be absent or already destroyed.</summary>
public static class Alive
{
    public static bool Exists([NotNullWhen(true)] this Node? node) => node is { IsDestroyed: false };

    public static bool Exists([NotNullWhen(true)] this Component? component) => component is { IsDestroyed: false };
}
