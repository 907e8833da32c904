using Engine.Scene;

namespace Client.Ui.Cells;

/// <summary>Shows its element while any of its red dots is on. The element has to start active, or it never hears of them.</summary>
public sealed class UIRedTipsItem : Behaviour
{
    readonly List<string> keys = [];

    /// <summary>Names of <see cref="RedTipsType"/> and other keys.</summary>
    public IReadOnlyList<string> Keys { get => keys; set => keys.AddRange(value); }

    protected override void Activated()
    {
        foreach (var key in keys)
            RedTipsManager.Instance.AddTips(key, this);
        RefreshItemState();
    }

    protected override void Destroyed()
    {
        foreach (var key in keys)
            RedTipsManager.Instance.RemoveTips(key, this);
    }

    public void RefreshItemState() => Node.Active = keys.Exists(RedTipsManager.Instance.RefreshTipsState);

    public void AddCustomType(string key)
    {
        if (keys.Contains(key))
            return;
        keys.Add(key);
        RedTipsManager.Instance.AddTips(key, this);
        RefreshItemState();
    }
}
