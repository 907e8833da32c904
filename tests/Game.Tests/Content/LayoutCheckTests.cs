using Testing;
using Tools.Build;
using Tools.Checks;
using Xunit;

namespace Game.Tests.Content;

public sealed class LayoutCheckTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("layouts").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>With the package as it is, so that only the layouts differ.</summary>
    string[] Check()
    {
        var assets = new AssetIndex(BuiltPackage.Folder);
        return [.. new LayoutChecks(new ContentFolder(folder), assets, new HashSet<string>()).Run().Select(fault => $"{fault.File}({fault.Line}): {fault.Message}")];
    }

    void Write(string path, string layout)
    {
        path = Path.Combine(folder, "content", "ui", path);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, layout);
    }

    [Fact]
    public void Every_fault_is_told_where_its_author_wrote_it()
    {
        Write("theme/shelves.xml", """
            <Theme>
              <Part name="Shelf" space="4">
                <Grid spacing="{space},{space}"><Slot /></Grid>
              </Part>
            </Theme>
            """);
        Write("Sound.xml", """<Shelf columns="7"><Label template="true" text="A" /></Shelf>""");
        Write("Misspelt.xml", "<Node>\n  <Shelf colums=\"7\" />\n</Node>");
        Write("Wrong.xml", "<Node>\n\n  <Shelf space=\"wide\" />\n</Node>");
        Write("Hidden.xml", "<Node>\n  <Label template=\"true\" txt=\"A\" />\n</Node>");
        Write("Lost.xml", "<Node>\n  <ObjectSetActive active=\"door\" />\n</Node>");
        Write("Deaf.xml", "<Node>\n  <Button><Image takesHits=\"false\" /></Button>\n</Node>");
        Write("Dark.xml", "<Node>\n  <UIRedTipsItem keys=\"Tasks,Taks\" />\n</Node>");
        Write("Silent.xml", "<Node>\n  <Button sound=\"clsoe\"><Image /></Button>\n</Node>");
        Write("Shallow.xml", "<Node>\n  <Sea />\n</Node>");
        Assert.Equal(["content/ui/Dark.xml(2)", "content/ui/Deaf.xml(2)", "content/ui/Hidden.xml(2)", "content/ui/Lost.xml(2)", "content/ui/Misspelt.xml(2)", "content/ui/Shallow.xml(2)", "content/ui/Silent.xml(2)", "content/ui/Wrong.xml(3)"], Check().Select(static fault => fault.Split(':')[0]).Order());

        Write("theme/more.xml", "<Theme>\n  <Part name=\"Shelf\"><Node /></Part>\n</Theme>");
        Assert.Contains("content/ui/theme/shelves.xml(2): there is already a Part Shelf", Check());
    }

    [Fact]
    public void The_layouts_of_the_game_can_all_be_built()
    {
        var content = new ContentFolder(TestContent.Project);
        var texts = content.Files("texts", "*.tsv").SelectMany(File.ReadLines).Select(static line => line.Split('\t')[0]).ToHashSet();
        Assert.Empty(new LayoutChecks(content, new AssetIndex(BuiltPackage.Folder), texts).Run());
    }
}
