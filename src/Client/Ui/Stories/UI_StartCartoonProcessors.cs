using Engine.Motion;
using Engine.Scene;

namespace Client.Ui.Stories;

/// <summary>The story that a new player sees before the city. It turns its pages by itself, or when clicked.</summary>
[Panel(UITYPE.UI_StartCartoon, "Game/UI/Login/UI_StartCartoon")]
public sealed partial class UI_StartCartoonProcessors : UIBase
{
    const float SkipDelay = 6;

    int index;
    CartoonPage? curShowPage;

    /// <summary>Seconds before the first page.</summary>
    public float startDelay { get; set; }

    /// <summary>Seconds from the end of the last page to the closing.</summary>
    public float endDelay { get; set; }

    // The frame before the first step must not show a page yet.
    protected override void Created()
    {
        base.Created();
        skipButton.Node.Active = false;
        foreach (var page in cartoonPages)
            page.Node.Active = false;
    }

    public override void OnShow()
    {
        base.OnShow();
        PlayMusic("Expedition");
        index = 0;
        if (cartoonPages.Length == 0)
        {
            After(endDelay, CloseUI);
            return;
        }

        curShowPage = cartoonPages[0];
        After(startDelay, () => cartoonPages[0].Node.Active = true);
        After(SkipDelay, () => skipButton.Node.Active = true);
        Run(ReadAhead());
    }

    public void TurnPage()
    {
        if (curShowPage is { isComplete: false, Node.ActiveInTree: true } page)
            page.OnComplete();
    }

    /// <summary>While a page is seen, the pictures of the others are read.</summary>
    IEnumerator<Wait> ReadAhead()
    {
        foreach (var page in cartoonPages)
            yield return Wait.For(Stage.Screen.ReadAhead(page.Node));
    }

    /// <summary>Until it can be skipped the key does nothing: nobody who has just come wants to be asked whether to leave.</summary>
    public override bool GoBack()
    {
        base.GoBack();
        return true;
    }

    protected override void Update(Time time)
    {
        if (curShowPage is not { isComplete: true } done)
            return;
        index++;
        if (index < cartoonPages.Length)
        {
            done.Node.Active = false;
            curShowPage = cartoonPages[index];
            curShowPage.Node.Active = true;
        }
        else
        {
            // The last page stays and fades.
            curShowPage = null;
            After(endDelay, CloseUI);
        }
    }

    public override void OnHide() => GameMain.Instance.EnterScene();
}
