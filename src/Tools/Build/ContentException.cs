namespace Tools.Build;

/// <summary>A fault in something that people edit; says where.</summary>
public sealed class ContentException(string file, int line, string message, Exception? cause = null)
    : Exception(line > 0 ? $"{file}({line}): {message}" : $"{file}: {message}", cause)
{
    public ContentException(string file, string message, Exception? cause = null) : this(file, 0, message, cause)
    {
    }
}
