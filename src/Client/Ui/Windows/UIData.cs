using Engine.Motion;
using Engine.Scene;

namespace Client.Ui.Windows;

/// <summary>What the window manager knows of one panel, and its living object.</summary>
/// <param name="isKept">When the panel closes, its object is hidden and kept for the next time instead of destroyed.</param>
/// <param name="isBack">Panels of the function layer: 0 for no dark veil behind the panel, anything else for one.</param>
/// <param name="showResourceType">What the resource bar shows with this panel.</param>
public sealed class UIData(
    UITYPE uitype, UI_PRIORITY uipriority, string uiPath, bool isKept = false, int isBack = 2, IReadOnlyList<ResourceType>? showResourceType = null)
{
    /// <summary>The moving parts of a closed panel that still fades out.</summary>
    PopupMotion[] leaving = [];
    Tween? ending;

    public UITYPE uitype { get; } = uitype;
    public UI_PRIORITY uipriority { get; } = uipriority;
    public string uiPath { get; } = uiPath;
    public string uiName { get; } = uiPath[(uiPath.LastIndexOf('/') + 1)..];
    public bool isKept { get; } = isKept;
    public int isBack { get; } = isBack;

    /// <summary>Screens may change this when their pages need other counters.</summary>
    public IReadOnlyList<ResourceType> showResourceType { get; set; } = showResourceType ?? [];

    public Node? uiObejct { get; private set; }
    public UIBase? uibase { get; private set; }

    /// <summary>Opens it with what it was told when it was opened; null where it was told nothing.</summary>
    internal Action? OpenAgain { get; set; }

    /// <summary>A depth that was asked for beyond the layer's rule; it holds until the panel closes.</summary>
    internal int? RaisedDepth { get; set; }

    public void SetObejct(Node panel)
    {
        uiObejct = panel;
        uibase = panel.Get<UIBase>();
        uibase?.SetUIData(this);
    }

    /// <summary>Ends the showing at once, by the panel's rule: hides or destroys the object.</summary>
    public void DestroyObject()
    {
        if (isKept)
        {
            SetActive(false);
            return;
        }

        var panel = uiObejct;
        LetGo();
        panel?.DestroyNow();
    }

    /// <summary>A closed panel may weigh megabytes, so nothing here may hold on to it.</summary>
    void LetGo() => (uiObejct, uibase, leaving, ending, OpenAgain) = (null, null, [], null, null);

    /// <summary>
    /// Ends the showing as <see cref="DestroyObject"/> does, but lets what moves fade out. For everyone else the panel is
    /// gone at once: it is not open, its script rests, and the next opening does not wait.
    /// </summary>
    internal void Leave()
    {
        if (uiObejct is not { ActiveInTree: true } panel || panel.AllBelow<PopupMotion>(inactiveToo: false).ToArray() is not { Length: > 0 } motions)
        {
            DestroyObject();
            return;
        }

        uibase?.Rest();
        FadeOut(panel, motions, isKept ? () => SetActive(false) : panel.DestroyNow);
        if (!isKept)
            LetGo();
    }

    /// <summary>Hides the panel until it is shown again, and fades out meanwhile what moves.</summary>
    internal void StepBack()
    {
        if (uiObejct is not { ActiveInTree: true } panel || leaving.Length > 0 || panel.AllBelow<PopupMotion>(inactiveToo: false).ToArray() is not { Length: > 0 } motions)
        {
            SetActive(false);
            return;
        }

        uibase?.Doze();
        FadeOut(panel, motions, () => SetActive(false));
    }

    void FadeOut(Node panel, PopupMotion[] motions, Action ended)
    {
        ending?.Kill();
        leaving = motions;
        foreach (var motion in motions)
            motion.Leave();

        // The panel's own time: a moving part may be hidden before it has left.
        ending = panel.Animate(PopupMotion.LeaveSeconds, static _ => { }).InRealTime().Then(ended);
    }

    public void SetActive(bool active)
    {
        if (uiObejct is not { } panel)
            return;
        if (leaving.Length > 0)
        {
            ending?.Kill();
            foreach (var motion in leaving)
                if (active)
                    motion.Interrupt();
            leaving = [];
            panel.Active = false;
            uibase?.Wake();
        }

        panel.Active = active;
    }

    /// <summary>Shown, whatever stands above it.</summary>
    public bool IsOpen() => uiObejct is { Active: true } && leaving.Length == 0;
}
