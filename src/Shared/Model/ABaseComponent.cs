namespace Shared.Model;

/// <summary>A part of an avatar with a matter of its own: its bag, its shops, its place on the map.</summary>
public abstract class ABaseComponent(AAvatarCommon owner)
{
    public AAvatarCommon owner { get; } = owner;
}
