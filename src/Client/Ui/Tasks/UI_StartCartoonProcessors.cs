using Client.App;
using Client.Ui.Core;
using Engine.Scene;

namespace Client.Ui.Tasks;

/// <summary>The story that a new player sees before the city.</summary>
public sealed partial class UI_StartCartoonProcessors : UIBase
{
    const float SkipDelay = 6;
    const string Music = "Game/Sound/BGS/Expedition";

    int index;
    CartoonPage? curShowPage;

    /// <summary>Seconds before the first page.</summary>
    public float startDelay { get; set; }

    /// <summary>Seconds from the end of the last page to the closing.</summary>
    public float endDelay { get; set; }

    public override void OnShow()
    {
        base.OnShow();
        skipButton.Node.Active = false;
        SoundManager.Instance.StopBGM();
        SoundManager.Instance.PlayBGM(Music);
        index = 0;
        if (cartoonPages.Length == 0)
        {
            Timers.Timer.CallOne(CloseUI, endDelay);
            return;
        }

        foreach (var page in cartoonPages)
            page.Node.Active = false;
        curShowPage = cartoonPages[0];
        Timers.Timer.CallOne(() => Show(curShowPage?.Node), startDelay);
        Timers.Timer.CallOne(() => Show(skipButton.Node), SkipDelay);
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
            Timers.Timer.CallOne(CloseUI, endDelay);
        }
    }

    public override void OnHide() => GameMain.Instance.EnterScene();

    void Skip()
    {
        Timers.Timer.ClearAll();
        CloseUI();
    }

    // The timers outlive a panel that something else closed.
    static void Show(Node? node)
    {
        if (node.Exists())
            node.Active = true;
    }
}
