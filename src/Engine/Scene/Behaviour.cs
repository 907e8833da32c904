namespace Engine.Scene;

/// <summary>A component that layouts attach to the element it is written in, instead of giving it an element of its own.</summary>
public abstract class Behaviour : Component;
