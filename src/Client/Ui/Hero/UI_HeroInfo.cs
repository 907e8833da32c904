namespace Client.Ui.Hero;

/// <summary>What there is to see of a hero.</summary>
public enum HeroPage { Equipment = 1, Skills = 2, Attributes = 3, StarUp = 4, MemorySpace = 5, Skins = 6 }

public sealed partial class UI_HeroInfo : UIBase
{
    /// <summary>The page on show; whoever opens the panel may choose it before the first frame.</summary>
    public HeroPage page { get; set; } = HeroPage.Equipment;

    /// <summary>Which skill of the list was trained last.</summary>
    public int skillIndex { get; set; }

    // Keepsakes spent on the last new star: the hero's own, those of its friends and those of its faction.
    public int orgPieces { get; set; }
    public int frndPieces { get; set; }
    public int fctnPieces { get; set; }
}
