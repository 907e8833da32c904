using Tools.Build;
using Tools.Tables;

namespace Tools.Checks;

/// <summary>All that can be found wrong without starting the game.</summary>
public static class ContentChecks
{
    /// <param name="assets">None while parts of the package are missing: everything would seem to name something that is not there.</param>
    public static IReadOnlyCollection<ContentFault> Run(ContentFolder content, AssetIndex? assets)
    {
        var texts = content.Files("texts", "*.tsv").SelectMany(File.ReadLines).Select(line => line.Split('\t')[0]).ToHashSet();
        return
        [
            .. TableContent.Check(content.Full(""), assets).Select(fault => fault with { File = content.Named(fault.File) }),
            .. new LayoutChecks(content, assets, texts).Run(),
            .. CodeChecks.Run(content, assets, texts),
            .. assets is null ? [] : RecordChecks.Run(content, assets),
            .. ScriptChecks.Run(content),
        ];
    }
}
