namespace Client.Ui.Hero;

public sealed partial class UI_UseExpProcessors : UIBase
{
    /// <summary>The potion to give; set by whoever opens the panel.</summary>
    public int itemID { get; set; } = -1;
}
