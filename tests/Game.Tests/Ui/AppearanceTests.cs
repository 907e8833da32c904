/*
 * Checks small components that act on other parts over time: showing, hiding, destroying, turning,
 * following and counting down. Each test adds them to a screen built from one piece of markup,
 * moves time on with Step, and then looks at the parts. The components mostly sit on Timer,
 * because it is active while the part they act on may not be. Step counts are chosen to fall
 * clearly before or after a delay, so a change of delays or step length has to keep that distance.
 */
using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;
using Xunit;

namespace Game.Tests.Ui;

/// <summary>Parts that come, go and follow by themselves.</summary>
public sealed class AppearanceTests
{
    /// <summary>
    /// Late starts inactive so that something can make it appear. Names is narrower than Rows, so
    /// that a heading which takes over the table's width can be told from one that does not.
    /// </summary>
    readonly TestScreen screen = new("""
        <Node>
          <Image name="Late" size="40,40" active="false" />
          <Node name="Timer" size="4,4" />
          <Label name="Left" />
          <Scroll name="Heading" size="200,40" horizontal="true" vertical="false"><Node name="Names" size="400,40" /></Scroll>
          <Scroll name="Table" size="200,200" horizontal="true"><Node name="Rows" size="600,900" /></Scroll>
        </Node>
        """);

    [Theory]
    [InlineData(AppearMode.Normal)]
    [InlineData(AppearMode.Color)]
    [InlineData(AppearMode.MoveTo)]
    [InlineData(AppearMode.Scale)]
    public void A_part_appears_late_and_once(AppearMode mode)
    {
        var part = screen["Late"];
        screen["Timer"].Add(new DelayActiveComponent { obj = part, mode = mode, delay = 0.5f, duration = 0.5f, endColor = Color.Red, endposition = new(50, 0), endScale = new(2) });
        // 20 steps end within the delay of 0.5 seconds; the 50 that follow outlast both delay and
        // duration.
        screen.Step(20);
        Assert.False(part.Active);
        screen.Step(50);
        Assert.True(part.Active);
        // Only the property that belongs to the mode may have changed; in Normal mode none has.
        Assert.Equal((mode == AppearMode.Color, mode == AppearMode.MoveTo, mode == AppearMode.Scale),
            (part.Get<Image>()!.Color == Color.Red, part.Position.X == 50, part.Scale.X == 2));

        // Switching the timer off and on again must not start the component a second time, so the
        // hidden part stays hidden.
        part.Active = false;
        (screen["Timer"].Active, screen["Timer"].Active) = (false, true);
        screen.Step(60);
        Assert.False(part.Active);
    }

    [Fact]
    public void What_passes_is_gone_in_time_and_others_take_its_place()
    {
        var (part, timer) = (screen["Late"], screen["Timer"]);
        // Disabled before any step, so nothing has been switched yet; enabling it below takes
        // effect at once, without a step.
        timer.Add(new ObjectSetActive { active = [part], notActive = [screen["Table"]] }).Enabled = false;
        Assert.Equal((false, true), (part.Active, screen["Table"].Active));
        timer.Get<ObjectSetActive>()!.Enabled = true;
        Assert.Equal((true, false), (part.Active, screen["Table"].Active));

        part.Add(new DelayDestroy { delayTime = 0.5f });
        // Without a delay of its own this one never fires here: the timer outlives the 40 steps
        // that remove the part.
        timer.Add(new DelayDestroy());
        screen.Step(20);
        Assert.True(part.Exists());
        screen.Step(20);
        Assert.False(part.Exists());
        Assert.True(timer.Exists());
    }

    // From 350 to 10 degrees it is 20 on the shorter way; a turn by 10 ends at 360.
    [Theory]
    [InlineData(RotateMode.Fast, 370)]
    [InlineData(RotateMode.FastBeyond360, 10)]
    [InlineData(RotateMode.WorldAxisAdd, 360)]
    public void A_tween_waits_at_its_end_to_be_switched_on_again(RotateMode mode, float end)
    {
        // With completeActive false the tween disables itself at its end, which is what lets it be
        // enabled again.
        var tween = screen["Timer"].Add(new UITweenRotate { scaleObeject = screen["Table"], mode = mode, frame = 350, to = 10, duration = 0.5f, completeActive = false });
        screen.Step(40);
        Assert.Equal((false, end), (tween.Enabled, screen["Table"].Rotation.Z));
        tween.Enabled = true;
        // Enabling puts the part back to the start angle at once, before any step.
        Assert.Equal(350, screen["Table"].Rotation.Z);
        screen.Step(40);
        Assert.Equal(end, screen["Table"].Rotation.Z);
    }

    [Fact]
    public void A_heading_follows_its_table()
    {
        screen["Heading"].Add(new ScrollRectFollow { targetScrollRect = screen.Get<Scroll>("Table") });
        screen.Get<Scroll>("Table").Position = new(1, 0);
        screen.Step(2);
        // The names take the width of the rows, 600 instead of their own 400, and the same
        // horizontal offset.
        Assert.Equal((600, screen["Rows"].Position.X), (screen["Names"].Rect!.Width, screen["Names"].Position.X));
    }

    [Fact]
    public void A_countdown_may_begin_anew_when_it_ends()
    {
        var ends = 0;
        // No time is left from the outset, so the countdown ends once per step: 3 steps, 3 ends.
        // The old countdown must be cleared before its callback runs, or the one begun in there
        // would be lost and the count would stop at 1.
        Begin();
        screen.Step(3);
        Assert.Equal(3, ends);

        void Begin() => Countdown.Start(screen.Get<Label>("Left"), static () => 0, ended: () =>
        {
            ends++;
            Begin();
        });
    }
}
