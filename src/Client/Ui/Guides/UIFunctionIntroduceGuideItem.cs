using Engine.Scene;

namespace Client.Ui.Guides;

/// <summary>Can be lifted above a veil, with an explanation beside it, and put back.</summary>
public sealed class UIFunctionIntroduceGuideItem : Behaviour
{
    readonly Dictionary<Canvas, int?> originalItemOrderLayers = [];
    Canvas? added;
    bool? tookHits;

    /// <summary>Elements of one page are explained together.</summary>
    public int page { get; set; } = 1;

    /// <summary>The explanation: a node of this name below. Hidden until the element is lifted.</summary>
    public string introduceObejct { get; set; } = "";

    /// <summary>Without it only the explanation appears.</summary>
    public bool isUnordered { get; set; } = true;

    Node? Explanation => introduceObejct == "" ? null : Node.Find(introduceObejct);

    protected override void Created() => Explanation?.Active = false;

    public void HighlightUI(int layer)
    {
        Explanation?.Active = true;
        if (!isUnordered || originalItemOrderLayers.Count > 0 || added is not null)
            return;
        var own = Node.Get<Canvas>();
        foreach (var canvas in Node.AllBelow<Canvas>())
        {
            originalItemOrderLayers.Add(canvas, canvas.Order);
            if (canvas != own && canvas.Order is { } order)
                canvas.Order = order + layer;
        }

        if (own is null)
            own = added = Node.Add<Canvas>();
        own.Order = layer + 1;

        // It is there to be read about: a tap turns the page.
        var touches = Node.GetOrAdd<Group>();
        (tookHits, touches.TakesHits) = (touches.TakesHits, false);
    }

    public void RestoreUI()
    {
        foreach (var (canvas, order) in originalItemOrderLayers)
            canvas.Order = order;
        originalItemOrderLayers.Clear();
        if (added is not null)
            Node.Remove(added);
        if (tookHits is { } before)
            Node.Get<Group>()!.TakesHits = before;
        (added, tookHits) = (null, null);
        Explanation?.Active = false;
    }
}
