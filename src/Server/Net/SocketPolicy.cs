using System.Text;
using System.Xml.Linq;

namespace Server.Net;

/// <summary>What a web page's plug-in asks for before it opens a link: which sites may connect to which ports.</summary>
public static class SocketPolicy
{
    /// <param name="access">Sites and their ports, as in "*.example.com:7801,7802|example.org:7801".</param>
    public static byte[] Create(string metaPolicy, string access)
    {
        var policy = new XElement("cross-domain-policy", new XElement("site-control", new XAttribute("permitted-cross-domain-policies", metaPolicy)));
        foreach (var entry in access.Split('|', StringSplitOptions.RemoveEmptyEntries))
        {
            var colon = entry.LastIndexOf(':');
            if (colon < 1)
                throw new FormatException($"\"{entry}\" in policyAccess names no ports");
            policy.Add(new XElement("allow-access-from", new XAttribute("domain", entry[..colon]), new XAttribute("to-ports", entry[(colon + 1)..])));
        }

        return Encoding.UTF8.GetBytes($"<?xml version=\"1.0\"?>{policy.ToString(SaveOptions.DisableFormatting)}\0");
    }
}
