/*
 * Tracks open connections in a set, with a count per address beside it so that CountFrom need not
 * walk the set. One lock guards both, and they change together under it. Dispose closes those
 * listed when it starts.
 */
using System.Net;
using System.Runtime.InteropServices;

namespace Shared.Net;

/// <summary>The connections that somebody keeps open; whoever leaves the list is closed.</summary>
public sealed class ClientList : IDisposable
{
    readonly Lock m_ListLockObj = new();
    readonly HashSet<ClientConnection> m_ConnectedClients = [];
    readonly Dictionary<IPAddress, int> addresses = [];

    /// <summary>Those listed at this moment.</summary>
    public ClientConnection[] Clients
    {
        get
        {
            lock (m_ListLockObj)
                return [.. m_ConnectedClients];
        }
    }

    public int Count
    {
        get
        {
            lock (m_ListLockObj)
                return m_ConnectedClients.Count;
        }
    }

    /// <summary>How many of them come from an address.</summary>
    public int CountFrom(IPAddress address)
    {
        lock (m_ListLockObj)
            return addresses.GetValueOrDefault(address);
    }

    public void Add(ClientConnection client)
    {
        lock (m_ListLockObj)
            if (m_ConnectedClients.Add(client))
                CollectionsMarshal.GetValueRefOrAddDefault(addresses, client.Address, out _)++;
    }

    public void Remove(ClientConnection client)
    {
        // Only a client that was listed lowers the count, and an address leaves the dictionary at
        // zero.
        lock (m_ListLockObj)
            if (m_ConnectedClients.Remove(client) && --CollectionsMarshal.GetValueRefOrAddDefault(addresses, client.Address, out _) == 0)
                addresses.Remove(client.Address);
        // Runs outside the lock, and also for a client that was not listed.
        client.CloseConnection();
    }

    public void Dispose()
    {
        // Clients is a copy, so Remove can change the set during the loop.
        foreach (var client in Clients)
            Remove(client);
    }
}
