using Engine.Ui.Layouts;

namespace Client.Gallery;

/// <summary>One sheet of the gallery; its window can be closed like any other.</summary>
public sealed partial class GalleryPage : LayoutScript
{
    void Close() => Node.Active = false;
}
