namespace Engine.Scene;

/// <summary>The steps of a frame in their order. Steps without a name here (components, motion, destruction) run between them.</summary>
public enum FramePhase
{
    Input,
    Events,
    Root,
    // components, tweens, routines, late steps
    EndOfFrame,
    // destruction, first steps of what has just appeared
    Layout,
}
