/*
 * Measures the hero list in a running client: its first opening, the median of nine more, its
 * garbage at rest and its slowest frame while scrolling. Gather must come before the list is
 * opened, since it swaps the hero table for a larger one and lets half of those heroes join. The
 * read-ahead then runs to its end, so that it doesn't fall into the timed parts. Open leaves the
 * list open, which the measurements after it rely on.
 */
using System.Diagnostics;
using Client.Modules;
using Client.Ui.Hero;
using Engine.Motion;
using Shared.Tables;

namespace Bench;

/// <summary>The hero list with 200 heroes, half of whom have joined: opening, at rest and scrolled from end to end.</summary>
static class HeroListBenchmark
{
    const int Heroes = 200;
    const double Budget = 200;
    const int Frames = 300;

    public static void Run(Report report)
    {
        using var shown = new ShownGame();
        UIManager.Instance.OpenUIWindow(UITYPE.UI_CityMain);
        Gather();

        // As the game does while the player looks at the city.
        var isReady = false;
        // The routine advances only while frames are stepped; Until does that and stops once the
        // routine's last line has set the flag.
        shown.Stage.Routines.Start(ReadAhead());
        shown.Until(() => isReady);

        shown.Host.GraphicsDevice.Present();
        report.Add("ui.heroes.first", Open(), "ms", "at most", Budget);
        report.Add("ui.heroes.open", Report.Median([.. Enumerable.Range(0, 9).Select(_ => Open())]), "ms", "at most", Budget);
        report.Add("ui.heroes.garbage", Report.AllocatedBytes(shown.Frame, Frames), "bytes a frame", "none", 0);

        var list = UIManager.Instance.GetUIScript<UI_HeroTeamProcessors>()!;
        var slowest = 0.0;
        for (var i = 0; i <= Frames; i++)
        {
            // What the card still has to do is no part of a frame.
            shown.Host.GraphicsDevice.Present();
            var start = Stopwatch.GetTimestamp();
            // Runs from 1 at i = 0 through 0.5 at i = 150 to 0 at i = 300, hence the inclusive
            // bound of the loop.
            list.scrollView.Position = new(0, 1 - i / (float)Frames);
            shown.Frame();
            slowest = Math.Max(slowest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }

        report.Add("ui.heroes.scrolled", slowest, "ms, slowest frame", "at most", 1000 / 60.0);

        IEnumerator<Wait> ReadAhead()
        {
            yield return Wait.For(shown.Stage.Routines.Start(UIManager.Instance.PreloadingUI()));
            yield return Wait.For(shown.Stage.Routines.Start(UIManager.Instance.ReadAhead()));
            isReady = true;
        }

        // Closing, a frame without the list and the present stay outside the clock. The time
        // covers the opening call and the two frames after it.
        double Open()
        {
            UIManager.Instance.CloseUI(UITYPE.UI_HeroTeam);
            shown.Frame();
            shown.Host.GraphicsDevice.Present();
            var start = Stopwatch.GetTimestamp();
            UIManager.Instance.OpenUIWindow(UITYPE.UI_HeroTeam);
            shown.Frame();
            shown.Frame();
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
    }

    static void Gather()
    {
        var rows = GameTables.Current.HeroBase.Where(static hero => hero.Enable == 1).ToList();
        var properties = typeof(ZOR_Data_HeroBase).GetProperties().Where(static property => property.CanWrite).ToList();
        // Copies the enabled rows in turn until there are 200. With 30 such rows, i = 31 copies
        // row 1 and gets ID 50,031. At least one row must be enabled, or the remainder divides by
        // zero.
        ZOR_Table_HeroBase many = [.. Enumerable.Range(0, Heroes).Select(i =>
        {
            var copy = new ZOR_Data_HeroBase();
            foreach (var property in properties)
                property.SetValue(copy, property.GetValue(rows[i % rows.Count]));
            // Has to follow the copying loop, which also writes the source row's ID; otherwise
            // copies of one row would share it.
            typeof(ZOR_Data_HeroBase).GetProperty(nameof(copy.ID))!.SetValue(copy, 50_000 + i);
            return copy;
        })];
        typeof(GameTables).GetProperty(nameof(GameTables.HeroBase))!.SetValue(GameTables.Current, many);
        foreach (var hero in GameTables.Current.HeroBase.Take(Heroes / 2))
            DataManager.Instance.heroTeamData.AddHero(hero.ID);
    }
}
