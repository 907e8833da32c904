using Engine.Scene;

namespace Engine.Ui.Layouts;

/// <summary>Reads layouts from the folder where people edit them and reloads them as soon as one is saved.</summary>
public sealed class LayoutWatcher : IDisposable
{
    readonly FileSystemWatcher files;
    readonly Stage stage;
    readonly LayoutLibrary layouts;
    int pending;

    public LayoutWatcher(Stage stage, LayoutLibrary layouts, string folder)
    {
        (this.stage, this.layouts) = (stage, layouts);
        files = new FileSystemWatcher(folder, "*.xml") { IncludeSubdirectories = true };
        files.Changed += Notice;
        files.Created += Notice;
        files.Renamed += Notice;

        // Linux lets each user watch only so much, and other programs may have taken all of it.
        stage.Guard(() => files.EnableRaisingEvents = true, "watching the layouts");
    }

    public void Dispose() => files.Dispose();

    // Editors write a file in several steps; one reload a moment later covers them all.
    void Notice(object sender, FileSystemEventArgs e)
    {
        if (Interlocked.Exchange(ref pending, 1) == 1)
            return;
        Task.Delay(150).ContinueWith(_ =>
        {
            Interlocked.Exchange(ref pending, 0);
            stage.Post(layouts.Reload);
        }, TaskScheduler.Default);
    }
}
