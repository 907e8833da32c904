using Client.Ui.Core;

namespace Client.Ui.Hero;

/// <summary>What there is to see of a hero.</summary>
public enum HeroPage { Equipment = 1, Skills = 2, Attributes = 3, StarUp = 4, MemorySpace = 5, Skins = 6 }

public sealed partial class UI_HeroInfo : UIBase
{
    /// <summary>The page on show; whoever opens the panel may choose it before the first frame.</summary>
    public HeroPage page { get; set; } = HeroPage.Equipment;
}
