using Shared.Net.Packets;

namespace Client.App.Events;

/// <summary>Something that one part of the client tells the others at once, within the same call.</summary>
public interface IModuleEvent<TSelf> : IEvent<TSelf> where TSelf : IModuleEvent<TSelf>
{
    static IDisposable IEvent<TSelf>.Listen(Action<TSelf> handler) => ModuleEventManager.Listen(handler);
}

/// <summary>Raised in each frame in which the pointer is held down.</summary>
public readonly record struct ClickScreenEvent : IModuleEvent<ClickScreenEvent>;

/// <summary>The link stands again, and the player is in the city; elsewhere only SelectAvatarEvent tells. What was asked over the old one gets no answer any more.</summary>
public readonly record struct NetReconnectEvent : IModuleEvent<NetReconnectEvent>;

/// <summary>The player chose a server. The list tells it once more when it closes.</summary>
public readonly record struct SelectServerEvent(string id, string name) : IModuleEvent<SelectServerEvent>;

public readonly record struct PlayerUpgradeEvent : IModuleEvent<PlayerUpgradeEvent>;

/// <summary>The bag has changed.</summary>
public readonly record struct UpdateItemEvent(IReadOnlyList<BagItemInfo> items) : IModuleEvent<UpdateItemEvent>;

public readonly record struct UpdateHeroEvent(int heroId) : IModuleEvent<UpdateHeroEvent>;

/// <summary>A hero wears something else.</summary>
public readonly record struct RefreshSkinEvent : IModuleEvent<RefreshSkinEvent>;

/// <summary>The server has stored a team.</summary>
public readonly record struct SetForMationEvent : IModuleEvent<SetForMationEvent>;

/// <summary>Other conditions were chosen for the team.</summary>
public readonly record struct ForMationConditionRefreshEvent : IModuleEvent<ForMationConditionRefreshEvent>;

/// <summary>The player has reached a new bracket of the live duels, or was told of it.</summary>
public readonly record struct DuelBracketEvent : IModuleEvent<DuelBracketEvent>;
