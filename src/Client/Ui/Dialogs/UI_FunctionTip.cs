using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Dialogs;

/// <summary>Short messages, one after the other. The last one stays until it has been read; a newer one replaces it sooner.</summary>
[Panel(UITYPE.UI_FunctionTip, "Game/UI/SystemPrompt/UI_FunctionTip", Layer = UI_PRIORITY.SYSTEMPROMPT, IsKept = true, Back = 0)]
public sealed partial class UI_FunctionTip : UIBase
{
    const float spacetime = 0.65f;
    const float LeastRest = 1.6f;
    const float FadeSeconds = 0.2f;
    const float RiseSeconds = 0.18f;
    const float Rise = 24;

    /// <summary>Until a message is noticed, and how much of it is read in a second from then on. A Chinese character says as much as three letters.</summary>
    const float NoticeSeconds = 0.5f, LettersPerSecond = 18;
    const int LettersOfCharacter = 3;

    readonly Queue<TipsData> showTipList = [];
    TipsData? curShowData;
    Vector3 home;
    float shownFor, restSeconds;

    sealed record TipsData(string Content, TipsType Type);

    public override void OnInit() => home = tipspanel.Node.Position;

    public override void OnShow()
    {
        base.OnShow();
        tipspanel.Node.Active = curShowData is not null;
    }

    /// <summary>What was on screen is gone; the same message must appear again. Those behind it would come late, with the next one in another scene.</summary>
    public override void OnHide()
    {
        (tipspanel.Node.Active, curShowData) = (false, null);
        showTipList.Clear();
    }

    public void AddTipContent(string? text, TipsType kind)
    {
        if (string.IsNullOrEmpty(text))
            return;
        var tip = new TipsData(text, kind);
        if (tip != curShowData)
        {
            showTipList.Enqueue(tip);
            return;
        }

        shownFor = 0;
        fade.Alpha = 1;
        tipspanel.Node.Scale = Vector3.One;
        tipspanel.Node.Punch(0.08f, 0.25f).InRealTime();
    }

    protected override void Update(Time time)
    {
        // Nobody can read them behind the loading screen.
        if (UIManager.Instance.IsOpen(UITYPE.UI_Loading))
            return;
        shownFor += time.Unscaled;
        if (curShowData is not null && shownFor < spacetime)
            return;
        if (showTipList.TryDequeue(out var next))
            Show(next);
        else if (curShowData is not null)
            Linger();
    }

    void Show(TipsData tip)
    {
        curShowData = tip;
        shownFor = 0;
        restSeconds = Math.Max(LeastRest, NoticeSeconds + tip.Content.Sum(static letter => char.IsAscii(letter) ? 1 : LettersOfCharacter) / LettersPerSecond);
        redImage.Node.Active = tip.Type == TipsType.Error;
        blueImage.Node.Active = tip.Type == TipsType.Reward;
        contentText.Text = tip.Content;
        fade.Alpha = 1;

        // Where the gain itself is heard, the message would only drown it.
        if (tip.Type == TipsType.Error)
            Stage.PlaySound("refuse");
        else if (!SoundManager.Instance.IsCelebrating)
            Stage.PlaySound("toast");

        var body = tipspanel.Node;
        body.Active = true;
        body.Stage!.Tweens.Kill(body);
        body.Scale = Vector3.One;
        body.Position = home - new Vector3(0, Rise, 0);
        body.MoveTo(home, RiseSeconds).InRealTime();
    }

    void Linger()
    {
        fade.Alpha = Math.Clamp((restSeconds + FadeSeconds - shownFor) / FadeSeconds, 0, 1);
        if (fade.Alpha > 0)
            return;
        tipspanel.Node.Active = false;
        curShowData = null;
    }
}
