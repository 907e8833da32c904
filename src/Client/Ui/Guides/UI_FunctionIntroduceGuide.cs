using Client.Battle.Flow;
using Engine.Scene;

namespace Client.Ui.Guides;

/// <summary>A first visit: lifts the parts of a screen above a veil, a page at a time, and says what they are for.</summary>
[Panel(UITYPE.UI_FunctionIntroduceGuide, "Game/UI/SystemPrompt/UI_FunctionIntroduceGuide", Layer = UI_PRIORITY.SYSTEMPROMPT, Back = 0)]
public sealed partial class UI_FunctionIntroduceGuide : UIBase
{
    readonly SortedDictionary<int, List<UIFunctionIntroduceGuideItem>> guildItems = [];
    SceneAI_BattleAuto? battle;
    int curShowIndex = -1;

    /// <summary>Opens it for a screen that has something to explain.</summary>
    public static bool Explain(Node screen) =>
        screen.AllBelow<UIFunctionIntroduceGuideItem>().Any() && UIManager.Instance.Open<UI_FunctionIntroduceGuide>(guide => guide.StartGuide(screen)) is not null;

    public override void OnInit() => closeButton.Clicked = TurnPage;

    public void StartGuide(Node? root)
    {
        if (root is null)
            return;
        guildItems.Clear();
        curShowIndex = -1;
        foreach (var item in root.AllBelow<UIFunctionIntroduceGuideItem>())
            if (guildItems.TryGetValue(item.page, out var page))
                page.Add(item);
            else
                guildItems.Add(item.page, [item]);
        TurnPage();
    }

    public override void OnShow()
    {
        base.OnShow();

        // A fight waits for its reader.
        battle = SceneManager.Instance.mSceneAI as SceneAI_BattleAuto;
        battle?.Clock.Hold(this);
    }

    public override void OnHide()
    {
        base.OnHide();
        battle?.Clock.Release(this);
        Restore();
    }

    void TurnPage()
    {
        Restore();
        var next = guildItems.Keys.FirstOrDefault(page => page > curShowIndex, -1);
        if (next == -1)
        {
            Leave();
            return;
        }

        curShowIndex = next;
        foreach (var item in guildItems[next])
            item.HighlightUI(Node.Get<Canvas>()?.Depth ?? 0);
    }

    void Restore()
    {
        foreach (var item in guildItems.GetValueOrDefault(curShowIndex) ?? [])
            if (item.Exists())
                item.RestoreUI();
    }

    void Leave()
    {
        if (SceneManager.Instance.IsBattleScene())
            Pop();
        else
            CloseUI();
    }
}
