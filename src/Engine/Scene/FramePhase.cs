namespace Engine.Scene;

/// <summary>The steps of a frame in their order. Steps without a name here (components, motion, destruction) run between them.</summary>
public enum FramePhase
{
    Input,
    Events,
    Root,
    // components' first-frame and per-frame steps, tweens and routines, late steps
    EndOfFrame,
    // destruction
    Layout,
}
