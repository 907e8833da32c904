namespace Engine.Scene;

/// <summary>One frame's time. Delta follows the global time scale, Unscaled does not.</summary>
public readonly record struct Time(float Delta, float Unscaled, double Total, long Frame);
