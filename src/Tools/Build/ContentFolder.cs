using System.Xml;
using System.Xml.Linq;

namespace Tools.Build;

/// <summary>Finds and reads what people edit; names files as they do, from the project's folder.</summary>
public sealed class ContentFolder(string project)
{
    public string Project { get; } = project;

    /// <summary>Spelt in one way on every system, as paths are compared.</summary>
    public string Full(string path) => Path.GetFullPath(Path.Combine(Project, "content", path));

    public string Named(string path) => Path.GetRelativePath(Project, path).Replace('\\', '/');

    /// <summary>Full paths in an order that is the same on every machine.</summary>
    public string[] Files(string folder, string pattern)
    {
        var full = Full(folder);
        return Directory.Exists(full)
            ? [.. Directory.GetFiles(full, pattern, SearchOption.AllDirectories).Order(StringComparer.Ordinal)]
            : [];
    }

    public XElement Xml(string path)
    {
        try
        {
            return XDocument.Load(Path.Combine(Project, "content", path), LoadOptions.SetLineInfo).Root!;
        }
        catch (XmlException error)
        {
            throw new ContentException(Named(Full(path)), error.LineNumber, error.Message, error);
        }
        catch (Exception error) when (error is FileNotFoundException or DirectoryNotFoundException)
        {
            throw new ContentException(Named(Full(path)), 0, "the file is missing", error);
        }
    }

    public ContentException Fault(string path, XObject place, string message) =>
        new(Named(Full(path)), ((IXmlLineInfo)place).LineNumber, message);
}
