using System.Net;

namespace Client.Startup.Updates;

/// <summary>The system's proxy, which is never asked the way to this machine: it would look for the local server where it runs itself.</summary>
sealed class DistantProxy : IWebProxy
{
    public ICredentials? Credentials { get => HttpClient.DefaultProxy.Credentials; set => HttpClient.DefaultProxy.Credentials = value; }

    public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

    public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
}
