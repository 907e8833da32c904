namespace Client.Startup;

/// <summary>The servers that players can choose from, as the service lists them.</summary>
public sealed record ServerList(string err, IReadOnlyList<ServerInfo> list);

/// <param name="name">Key of the name to show.</param>
/// <param name="endpoint">Host and port of its front end.</param>
/// <param name="tag">"recommand", "new" or "test".</param>
/// <param name="district">Group in the list, and the key of its name.</param>
/// <param name="status">1 crowded, 2 fluent, 3 under maintenance.</param>
public sealed record ServerInfo(string name, string id, string endpoint, string tag = "", string district = "", string status = "");
