using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>Someone says a line, which is written letter by letter.</summary>
public sealed partial class UI_StoryContent : LayoutScript
{
    bool isShowNextButton;

    /// <summary>Seconds since the first letter; negative before it.</summary>
    float typed;

    /// <summary>Seconds for each letter.</summary>
    public float delayBetweenSymbols { get; set; } = 0.04f;

    /// <summary>The line is still being written.</summary>
    public bool iseffecting { get; private set; }

    /// <param name="heroid">Who speaks; without a hero the drawing, the portrait and the name that are given.</param>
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
        ShowSpeaker(herodraw, scale, drawscale, headicon, headiconpath);
    }

    /// <summary>Shows the whole line at once.</summary>
    public void CompleteEffect()
    {
        contentText.MostVisible = int.MaxValue;
        iseffecting = false;
        nextButton.Active = isShowNextButton;
    }

    public void Clear()
    {
        iseffecting = false;
        (nameText.Text, contentText.Text) = ("", "");
        heroDraw.Data = null;
        headImage.Node.Active = false;
    }

    void ShowSpeaker(string? drawing, Float3 scale, float factor, string? portrait, string? atlas)
    {
        heroDraw.Data = string.IsNullOrEmpty(drawing) ? null : UIManager.Instance.Assets.GetFigure(drawing);
        heroDraw.Node.Scale = new Vector3(scale.field1, scale.field2, 1) * factor;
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
