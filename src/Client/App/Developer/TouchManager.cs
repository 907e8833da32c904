using Engine.Scene;

namespace Client.App.Developer;

/// <summary>Marks nodes in trials with touches.</summary>
public sealed class TouchManager : Component;
