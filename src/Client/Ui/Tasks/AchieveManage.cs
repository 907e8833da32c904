using Engine.Scene;

namespace Client.Ui.Tasks;

/// <summary>Draws only those rows of a list that are near its view. Whoever builds the rows tells of them; layouts call <see cref="VCValueChanged"/> when the list moves.</summary>
public sealed class AchieveManage : Behaviour
{
    const float SettleSeconds = 0.3f;

    readonly List<Node> list = [];

    /// <summary>The view.</summary>
    public Node? scroRect { get; set; }

    /// <summary>A row as tall as all others.</summary>
    public Node? prefab_item { get; set; }

    float scroRect_MinHight => prefab_item?.Rect?.Size.Y ?? 0;
    float scroRect_MaxHight => (scroRect?.WorldPosition.Y ?? 0) + scroRect_MinHight;

    // The rows have their places once the list was laid out.
    protected override void Created() => After(SettleSeconds, VCValueChanged);

    public void CreateAchieve(Node? item)
    {
        if (item is null || list.Contains(item))
            return;
        list.Add(item);
        Check(item);
    }

    public void RemoveAchieve(Node item) => list.Remove(item);

    public void Clear() => list.Clear();

    public void VCValueChanged()
    {
        list.RemoveAll(static item => !item.Exists());
        list.ForEach(Check);
    }

    void Check(Node item)
    {
        if (item.Get<UIWrapItem>()?.activeObject is { } content)
            content.Active = item.WorldPosition.Y >= -scroRect_MinHight && item.WorldPosition.Y <= scroRect_MaxHight;
    }
}
