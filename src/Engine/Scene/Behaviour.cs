namespace Engine.Scene;

/// <summary>A component that layouts attach to the element it is written in, unless it contains elements itself.</summary>
public abstract class Behaviour : Component;
