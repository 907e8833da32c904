using Shared.Tables;
using Tools.Tables;

namespace Tools.Build;

/// <summary>The packed tables, the game's texts among them.</summary>
public sealed class TableProducts(ContentFolder content)
{
    /// <summary>The tables' columns are part of the code, so new code means new files.</summary>
    static string Schema => typeof(GameTables).Assembly.Location;

    public Product Product() => new("tables", [Schema, .. content.Files("tables", "*.tsv"), .. content.Files("texts", "*"), .. content.Files(TraditionalChinese.Words, "*.js")], package =>
    {
        if (TableContent.Compile(content.Full(""), Path.GetDirectoryName(package.Folder)!) is { Count: > 0 } faults)
            throw new ContentException([.. faults.Select(fault => fault with { File = content.Named(fault.File) })]);
        package.Include("tables");
    }) { Programs = ["Tables"] };
}
