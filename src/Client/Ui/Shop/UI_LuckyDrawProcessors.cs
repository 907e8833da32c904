namespace Client.Ui.Shop;

public sealed partial class UI_LuckyDrawProcessors : ComingPanel
{
    /// <summary>The connection was lost and is back: the answer of a draw may never come.</summary>
    public bool isReconnect { get; set; }

    /// <summary>The hero to reveal instead of the draw pages; -1 for none.</summary>
    public int shownewheroid { get; private set; } = -1;

    public void SetShowNewHero(int hero) => shownewheroid = hero;
}
