namespace Client.Ui.Stories;

/// <summary>A panel that tells a story and closes at its end.</summary>
public interface IStoryPanel
{
    /// <summary>Begins a story. Whoever opens the panel says which.</summary>
    void SetStoryData(int story);
}
