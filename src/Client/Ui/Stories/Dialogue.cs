using System.Globalization;
using Client.Battle.Hud;
using Shared.Tables;

namespace Client.Ui.Stories;

/// <summary>Two places to speak from, one at each side of a screen, of which one is shown. The panel says which line comes next.</summary>
sealed class Dialogue(UI_StoryContent left, UI_StoryContent right)
{
    /// <summary>Stands in a line's name for a hero of the player's team, with the place in it behind.</summary>
    const string TeamMember = "LocaHero";

    /// <summary>Seconds that a line stays at least, so that a second tap does not take it away.</summary>
    const float LeastSeconds = 1;

    float showTime;
    string speaker = "";

    public UI_StoryContent? currentActive { get; private set; }

    /// <summary>A tap leads to the next line.</summary>
    public bool CanGoOn => currentActive is not { iseffecting: true } && showTime <= 0;

    public void Update(float seconds) => showTime = Math.Max(showTime - seconds, 0);

    /// <param name="active">Shows the mark that leads on when the line is complete.</param>
    /// <param name="enters">The speaker comes from far, before the line begins.</param>
    public void Show(ZOR_Data_Story row, bool active, bool enters = false, float delay = 0, float drawscale = 1)
    {
        showTime = LeastSeconds;
        CloseAll();
        if ((row.Position switch { 1 => left, 2 => right, _ => null }) is not { } box)
            return;
        currentActive = box;
        box.Node.Parent!.Active = true;

        var (name, portrait, path) = SpeakerOf(row);
        box.SetStoryContent(row.HeroId, row.HeroDrwaModel, row.HeroDrwaModelScale, row.HeroDrawRenderType, portrait, path, name,
            GameCommon.GetTaleText(row.TextKey), active, delay, drawscale);

        var isNew = speaker != (speaker = $"{row.Position} {row.HeroId} {row.HeroDrwaModel} {row.NameKey}");
        if (enters && box == left)
            box.LeftAnimation();
        else if (enters)
            box.RightAnimation();
        else if (isNew)
            box.StepIn(box == left ? -1 : 1);
    }

    public void CompleteLine()
    {
        if (currentActive is { iseffecting: true } box)
            box.CompleteEffect();
    }

    public void CloseAll()
    {
        foreach (var box in new[] { left, right })
        {
            box.Clear();
            box.Node.Parent!.Active = false;
        }
    }

    public void ShowNextButton()
    {
        left.ShowNextButton();
        right.ShowNextButton();
    }

    public void ShowFullScreen()
    {
        left.ShowFullScreen();
        right.ShowFullScreen();
    }

    static (string Name, string? Portrait, string? Path) SpeakerOf(ZOR_Data_Story row)
    {
        var key = row.NameKey ?? "";
        if (!key.Contains(TeamMember, StringComparison.Ordinal))
            return (key == "" ? "" : LanguageManager.GetValue(key), null, row.Face);
        var team = UIManager.Instance.GetUIScript<UI_BattleMain>()?.Team ?? [];
        return int.TryParse(key.Replace(TeamMember, "", StringComparison.Ordinal), CultureInfo.InvariantCulture, out var place)
            && team.ElementAtOrDefault(place - 1) is not 0 and var id && GameTables.Current.HeroBase.GetElement(id) is { } hero
            ? (LanguageManager.GetValue(hero.NameKey), hero.BustResource, hero.BustResourcePath)
            : ("", null, null);
    }
}
