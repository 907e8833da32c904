using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Windows;

/// <summary>Which panel stands in front of which, and the veil and the resource bar that go with the one in front.</summary>
public sealed partial class UIManager
{
    const int MainDepth = 100;
    const int FunctionStep = 200;
    const int SystemStep = 1000;
    const int VeilBelowPanel = 50;
    const int AboveEverything = 2000;

    static readonly Dictionary<UITYPE, int> systempromptDepthList = new()
    {
        [UITYPE.UI_Loading] = 2000,
        [UITYPE.UI_CommonResource] = 1000,
        [UITYPE.UI_SecondConfirm] = 1100,
        [UITYPE.UI_PveFramSecondConfirm] = 1100,
        [UITYPE.UI_FunctionIntroduce] = 1100,
        [UITYPE.UI_FunctionTip] = 1900,
        [UITYPE.UI_Connect] = 1800,
        [UITYPE.UI_GetAward] = 1100,
        [UITYPE.UI_FunctionIntroduceGuide] = 1200,
        [UITYPE.UI_CommonTips] = 1100,
        [UITYPE.UI_CommonSelectItem] = 1100,
        [UITYPE.UI_NewPlayerGuide] = 1700,
        [UITYPE.UI_LinkAccountPanel] = 1800,
        [UITYPE.UI_PreventionIndulge] = 1800,
        [UITYPE.UI_TouchEffect] = 2000,
        [UITYPE.UI_GlobalAnnouncement] = 2100,
    };

    /// <summary>Where a system prompt stands.</summary>
    public static int DepthOf(UITYPE type) => systempromptDepthList.GetValueOrDefault(type, SystemStep);

    /// <summary>Holds a panel above all others until it closes, so that later openings do not push it down again.</summary>
    public void RaisePanel(UITYPE type)
    {
        if (GetUIData(type) is not { uiObejct: { } panel } record)
            return;
        record.RaisedDepth = AboveEverything;
        SetPanelDepth(panel, AboveEverything);
    }

    /// <summary>Moves a panel in the drawing order together with the parts that have an order of their own.</summary>
    public static void SetPanelDepth(Node? panel, int depth)
    {
        if (panel is null)
            return;
        var own = panel.Get<Canvas>();
        var shift = depth - (own?.Order ?? 0);
        foreach (var canvas in panel.AllBelow<Canvas>())
            if (canvas == own)
                canvas.Order = depth;
            else if (canvas.Order is { } order)
                canvas.Order = order + shift;
    }

    void UISortLayer(UIData panel)
    {
        if (panel.uiObejct is not { } node || !uiMountPoint.TryGetValue(panel.uipriority, out var mount))
            return;
        node.Parent = mount;
        node.Scale = Vector3.One;
        node.AddRect().Stretch();
        node.SiblingIndex = mount.Children.Count - 1;
        node.GetOrAdd<Canvas>();
        SetDepths();

        switch (panel.uipriority)
        {
            case UI_PRIORITY.MAIN when panel.showResourceType.Count > 0:
                ShowResources(panel.showResourceType);
                break;
            case UI_PRIORITY.FUNCTION when panel.isBack != 0:
                ShowVeil(panel);
                break;
            case UI_PRIORITY.FUNCTION:
                Hide(UITYPE.UI_BlackBackGround);
                Hide(UITYPE.UI_CommonResource);
                break;
        }
    }

    void SetDepths()
    {
        int functions = 0, prompts = 0;
        foreach (var panel in mOpenUIList)
            if (panel.IsOpen() && panel.uitype != UITYPE.UI_BlackBackGround)
            {
                var depth = panel.uipriority switch
                {
                    UI_PRIORITY.MAIN => MainDepth,
                    UI_PRIORITY.FUNCTION => FunctionStep * ++functions,
                    _ => SystemStep * ++prompts,
                };
                if (panel.uipriority == UI_PRIORITY.SYSTEMPROMPT && systempromptDepthList.TryGetValue(panel.uitype, out var own))
                    depth = own;
                SetPanelDepth(panel.uiObejct, panel.RaisedDepth ?? depth);
            }
    }

    void ShowVeil(UIData panel)
    {
        if (!OpenUIWindow(UITYPE.UI_BlackBackGround))
        {
            Hide(UITYPE.UI_CommonResource);
            return;
        }

        ShowResources(panel.showResourceType);
        var veil = GetUIData(UITYPE.UI_BlackBackGround)!.uiObejct!;
        veil.SiblingIndex = 0;
        veil.GetOrAdd<Group>().Alpha = 1;
        SetPanelDepth(veil, panel.uiObejct!.Get<Canvas>()!.Depth - VeilBelowPanel);
    }

    void ShowResources(IReadOnlyList<ResourceType> kinds)
    {
        if (kinds.Count > 0)
            OpenUIWindow(UITYPE.UI_CommonResource);
        (GetUIData(UITYPE.UI_CommonResource)?.uibase as UI_CommonResources)?.SetShowType(kinds);
    }

    /// <summary>Hides a panel that stays open, ready for the next panel that needs it.</summary>
    void Hide(UITYPE type)
    {
        if (mOpenUIList.Find(p => p.uitype == type) is { } panel && panel.IsOpen())
            panel.Leave();
    }

    /// <summary>After something closed, the veil and the resource bar serve the panel that is now in front.</summary>
    void OnHideSortLayer()
    {
        if (IsOnlyOpenMain())
        {
            Hide(UITYPE.UI_BlackBackGround);
            if (GetUIData(UITYPE.UI_CityMain) is { showResourceType.Count: > 0 } city && city.IsOpen())
                ShowResources(city.showResourceType);
            else
                Hide(UITYPE.UI_CommonResource);
        }
        else if (mOpenUIList.FindLast(p => p.uipriority == UI_PRIORITY.FUNCTION && p.IsOpen()) is { } front)
        {
            UISortLayer(front);
        }
    }
}
