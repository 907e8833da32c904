namespace Engine.Scene;

/// <summary>One frame's time. Delta follows the global time scale, Unscaled does not.</summary>
public readonly record struct Time(float Delta, float Unscaled, double Total, long Frame)
{
    /// <summary>As those see it who live at another pace.</summary>
    internal Time At(float pace) => pace == 1 ? this : this with { Delta = Delta * pace };
}
