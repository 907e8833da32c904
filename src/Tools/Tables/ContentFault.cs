namespace Tools.Tables;

/// <summary>Something wrong in a text that people edit.</summary>
public sealed record ContentFault(string File, int Line, string Message)
{
    public override string ToString() => Line > 0 ? $"{File}({Line}): {Message}" : $"{File}: {Message}";
}
