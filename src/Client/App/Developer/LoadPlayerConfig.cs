using System.Xml.Linq;
using Shared.Util;

namespace Client.App.Developer;

/// <summary>Names and values for trials, from an XML file beside the package.</summary>
public sealed class LoadPlayerConfig : Singleton<LoadPlayerConfig>
{
    public string filePath { get; set; } = Path.Combine(RuntimeCommon.streamPath, "PlayerConfig.xml");

    /// <summary>All values in the order of the file.</summary>
    public List<string> nowDataName { get; } = [];

    public void Init()
    {
        nowDataName.Clear();
        LoadXml();
    }

    public void LoadXml() => nowDataName.AddRange(Values(XDocument.Load(filePath)).Select(value => value.Value));

    /// <summary>Changes the values with a name and writes the file.</summary>
    public void UpdateXML(string key, string Value)
    {
        if (!File.Exists(filePath))
            return;
        var document = XDocument.Load(filePath);
        foreach (var value in Values(document).Where(value => (string?)value.Attribute("name") == key))
            value.Value = Value;
        document.Save(filePath);
    }

    static IEnumerable<XElement> Values(XDocument document) => document.Elements("infos").Elements().Elements();
}
