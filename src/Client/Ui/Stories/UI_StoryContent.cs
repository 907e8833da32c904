using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Stories;

/// <summary>Someone says a line, which is written letter by letter.</summary>
public sealed partial class UI_StoryContent : LayoutScript
{
    const string Idle = "idle", Talking = "talk";

    /// <summary>From here on a speaker's face is seen above the paper.</summary>
    const float Tall = 200;

    Tween? entering;
    Vector2 home;
    bool isShowNextButton;

    /// <summary>Seconds since the first letter; negative before it.</summary>
    float typed;

    /// <summary>Seconds for each letter.</summary>
    public float delayBetweenSymbols { get; set; } = 0.04f;

    /// <summary>The line is still being written.</summary>
    public bool iseffecting { get; private set; }

    /// <param name="heroid">Who speaks; without a hero the drawing, the portrait and the name that are given.</param>
    /// <param name="rendertype">How the drawing looks, as for <see cref="GameCommon.SetHeroDrawRenderType" />.</param>
    /// <param name="active">Shows the mark that leads on when the line is complete.</param>
    public void SetStoryContent(int heroid, string? herodraw, Float3 scale, int rendertype, string? headicon, string? headiconpath, string name, string content, bool active, float delay, float drawscale)
    {
        var hero = GameTables.Current.HeroBase.GetElement(heroid);
        if (hero is not null)
            (herodraw, scale, headicon, headiconpath, name) =
                (hero.DrawModelResource, hero.DrawModelScale, hero.BustResource, hero.BustResourcePath, LanguageManager.GetValue(hero.NameKey));
        if (name != "")
            nameText.Text = name;
        contentText.Text = content;
        contentText.MostVisible = 0;
        (isShowNextButton, typed, iseffecting) = (active, -delay, true);
        nextButton.Active = false;
        ShowSpeaker(herodraw, scale, drawscale, rendertype, headicon, headiconpath);
    }

    /// <summary>Shows the whole line at once.</summary>
    public void CompleteEffect()
    {
        contentText.MostVisible = int.MaxValue;
        iseffecting = false;
        nextButton.Active = isShowNextButton;
        heroDraw.Play(Idle, loops: true);
    }

    /// <summary>Shows the mark that leads on, also while the line is being written.</summary>
    public void ShowNextButton() => nextButton.Active = isShowNextButton = true;

    /// <summary>The paper takes all the width that it may have.</summary>
    public void ShowFullScreen()
    {
        var paper = dialogueImage.Node.Rect!;
        paper.AnchoredPosition = paper.AnchoredPosition with { X = 0 };
        paper.SizeDelta = paper.SizeDelta with { X = 0 };
    }

    /// <summary>The speaker comes a long way from the left.</summary>
    public void LeftAnimation() => Enter(-500, 1);

    /// <summary>And from the right.</summary>
    public void RightAnimation() => Enter(500, 1);

    /// <summary>Somebody else takes the word: a step from the side.</summary>
    /// <param name="side">-1 for the left one.</param>
    public void StepIn(int side) => Enter(80 * side, 0.22f);

    public void Clear()
    {
        iseffecting = false;
        (nameText.Text, contentText.Text) = ("", "");
        heroDraw.Data = null;
        headImage.Node.Active = false;
    }

    protected override void Created() => home = heroDraw.Node.Parent!.Rect!.AnchoredPosition;

    void Enter(float way, float seconds)
    {
        var place = heroDraw.Node.Parent!;
        entering?.Kill();
        place.Rect!.AnchoredPosition = home + new Vector2(way, 0);
        entering = place.Animate(seconds, t => place.Rect!.AnchoredPosition = home + new Vector2(way * (1 - t), 0));
    }

    void ShowSpeaker(string? drawing, Float3 scale, float factor, int look, string? portrait, string? atlas)
    {
        heroDraw.Data = string.IsNullOrEmpty(drawing) ? null : UIManager.Instance.Assets.GetFigure(drawing);
        heroDraw.Node.Scale = new Vector3(scale.field1, scale.field2, 1) * factor;
        GameCommon.SetHeroDrawRenderType(heroDraw.Node, look);
        heroDraw.Play(Talking, loops: true);

        // Small ones step up, so that the paper does not hide their faces.
        var behindPaper = Math.Max(-home.Y, 0) / heroDraw.Node.Parent!.Scale.Y;
        heroDraw.Node.Rect!.AnchoredPosition = new(0, Math.Clamp(Tall - heroDraw.GetBone("touding").Position.Y * heroDraw.Node.Scale.Y, 0, behindPaper));
        headImage.Node.Active = heroDraw.Data is null && !(string.IsNullOrEmpty(portrait) && string.IsNullOrEmpty(atlas));
        if (headImage.Node.Active)
            GameCommon.SetSprite(headImage, atlas, portrait);
    }

    protected override void Update(Time time)
    {
        if (!iseffecting)
            return;
        typed += time.Delta;
        contentText.MostVisible = Math.Max((int)(typed / delayBetweenSymbols), 0);
        if (contentText.MostVisible >= contentText.LetterCount)
            CompleteEffect();
    }
}
