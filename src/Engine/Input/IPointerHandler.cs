namespace Engine.Input;

/// <summary>
/// A component that hears the pointer. An event goes to the nearest node, from the touched one upward, where any component
/// handles it, and there to all that do; what a node does not handle passes on to the nodes above.
/// </summary>
public interface IPointerHandler
{
    PointerEvents Handles { get; }

    void Handle(PointerEvents what, Pointer pointer);
}
