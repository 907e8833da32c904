using System.Globalization;
using Client.Battle.Flow;
using Engine.Ui.Layouts;
using Shared.Battle;

namespace Client.Battle.Hud;

/// <summary>Round, time left, the health of both teams, and the stars that can still be won.</summary>
public sealed partial class RoundClock : LayoutScript
{
    const string Own = "icons/shield", Foe = "icons/skull";

    IReadOnlyList<(float Seconds, int Stars)> times = [];
    string starText = "";
    (int Wave, int Seconds, int Left, int Stars) shown;

    public void Show(HudLook look)
    {
        (times, starText) = (look.StarTimes, look.StarText);
        shown = (-1, -1, -1, -1);
        starChip.Active = false;
        var isB = look.OwnSide == BATTLE_SIDE.B;
        GameCommon.SetSprite(teamAMark, isB ? Foe : Own);
        GameCommon.SetSprite(teamBMark, isB ? Own : Foe);
        Paint(teamALife, isB ? "foe" : "own", isB);
        Paint(teamBLife, isB ? "own" : "foe", isB);
    }

    /// <summary>The colour of the other end needs its picture turned over.</summary>
    static void Paint(Image life, string whose, bool isTurned)
    {
        GameCommon.SetSprite(life, $"ui/team-life-{whose}-fill");
        life.Node.Scale = new(isTurned ? -1 : 1, 1, 1);
        life.FillReversed = whose == "foe";
    }

    public void Refresh(Fight fight, float lifeA, float lifeB)
    {
        (teamA.Value, teamB.Value) = (lifeA, lifeB);
        if (shown.Wave != fight.Wave)
        {
            shown.Wave = fight.Wave;
            sceneProgress.Text = string.Create(CultureInfo.InvariantCulture, $"{fight.Wave + 1} / {Math.Max(fight.Waves, 1)}");
        }

        // Where time never runs out there is none to tell.
        var seconds = fight.TimeLeft > 86400 ? int.MaxValue : (int)Math.Max(fight.TimeLeft, 0);
        if (shown.Seconds != seconds)
        {
            shown.Seconds = seconds;
            labelTime.Text = seconds == int.MaxValue ? "--:--" : GameCommon.GetTimeString(seconds);
        }

        ShowStars(fight.TimeElapsed);
    }

    void ShowStars(float elapsed)
    {
        var (left, stars) = Next(times, elapsed);
        if ((shown.Left, shown.Stars) == (left, stars))
            return;
        (shown.Left, shown.Stars) = (left, stars);
        starChip.Active = stars > 1;
        if (stars > 1)
            completionConditionsText.Text = GameCommon.Format(starText, left, stars);
    }

    /// <summary>How many stars a win would bring now, and for how many seconds yet. A single star is certain.</summary>
    public static (int Left, int Stars) Next(IReadOnlyList<(float Seconds, int Stars)> times, float elapsed)
    {
        for (var i = times.Count - 1; i >= 0; i--)
            if (elapsed < times[i].Seconds)
                return ((int)(times[i].Seconds - elapsed), times[i].Stars);
        return (0, Math.Min(times.Count, 1));
    }
}
