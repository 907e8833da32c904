namespace Shared.Net;

/// <summary>The connections that somebody keeps open; whoever leaves the list is closed.</summary>
public sealed class ClientList : IDisposable
{
    readonly Lock m_ListLockObj = new();
    readonly List<ClientConnection> m_ConnectedClients = [];

    /// <summary>Those listed at this moment.</summary>
    public ClientConnection[] Clients
    {
        get
        {
            lock (m_ListLockObj)
                return [.. m_ConnectedClients];
        }
    }

    public void Add(ClientConnection client)
    {
        lock (m_ListLockObj)
            m_ConnectedClients.Add(client);
    }

    public void Remove(ClientConnection client)
    {
        lock (m_ListLockObj)
            m_ConnectedClients.Remove(client);
        client.CloseConnection();
    }

    public void Dispose()
    {
        foreach (var client in Clients)
            Remove(client);
    }
}
