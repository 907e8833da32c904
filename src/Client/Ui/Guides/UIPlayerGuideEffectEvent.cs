using Engine.Scene;

namespace Client.Ui.Guides;

/// <summary>An effect that the guide switches on.</summary>
public sealed class UIPlayerGuideEffectEvent : Behaviour
{
    public Node effect => Node;
}
