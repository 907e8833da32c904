using Server.Storage;
using Shared.Net.Packets;

namespace Server.World;

/// <summary>One client's link, whatever carries it.</summary>
public abstract class Session
{
    List<(PacketBase Packet, bool IsAnswer)>? held;

    /// <summary>Tells sessions apart in the log.</summary>
    public abstract string Name { get; }

    /// <summary>The address that the client comes from; null within the process.</summary>
    public virtual string? Address => null;

    /// <summary>Set by a login that was accepted. It may be somebody else's by now, see <see cref="GameWorld.AccountOf"/>.</summary>
    public Account? Account { get; set; }

    /// <summary>What the client shows to the game server after a login.</summary>
    public string? Token { get; set; }

    public Player? Player { get; set; }

    /// <summary>What the last command has left to work out.</summary>
    internal Func<Action>? Work { get; set; }

    /// <summary>Whether the client has taken what others have caused so far. However many there are, the game itself needs the link as well.</summary>
    public virtual bool HasRoom => true;

    public void Answer(PacketBase packet) => Take(packet, true);

    public void Push(PacketBase packet) => Take(packet, false);

    /// <summary>Sends what is worth nothing later, such as the next step of a live fight.</summary>
    public virtual void Stream(PacketBase packet)
    {
        if (held is not null)
            held.Add((packet, false));
        else
            Send(packet, false);
    }

    public abstract void Close();

    /// <summary>Ends the link. Of all that has not left yet, only the reason still does.</summary>
    public virtual void Abort(PacketBase? reason)
    {
        if (reason is not null)
            Send(reason, false);
        Close();
    }

    /// <summary>Takes what the client's own doing has brought.</summary>
    protected abstract void Send(PacketBase packet, bool isAnswer);

    /// <summary>Takes what others caused, such as their talk. The same packet may go to many.</summary>
    protected virtual void Hear(PacketBase packet) => Send(packet, false);

    /// <summary>From now on nothing leaves: what a command tells must be stored first.</summary>
    internal void Hold() => held = [];

    internal void Drop() => held = null;

    /// <summary>Lets out what was held, changes of the player's state first.</summary>
    internal void Release()
    {
        var waiting = held ?? [];
        held = null;
        foreach (var update in Player?.TakeUpdates() ?? [])
            Send(update, false);
        foreach (var (packet, isAnswer) in waiting)
            Send(packet, isAnswer);
    }

    void Take(PacketBase packet, bool isAnswer)
    {
        if (held is not null)
            held.Add((packet, isAnswer));
        else if (isAnswer)
            Send(packet, true);
        else
            Hear(packet);
    }
}
