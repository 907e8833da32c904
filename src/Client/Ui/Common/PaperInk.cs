namespace Client.Ui.Common;

/// <summary>Colours for single words on paper, dark enough to be read there. Layouts know them by the same names.</summary>
public static class PaperInk
{
    public const string Gain = "#2d7a27", Loss = "#c62f3d", Amber = "#a85c00";
}
