/*
 * Checks that a picture hidden after one Prepare is gone from the next, even if a hit test has
 * looked at the changed tree in between.
 */
using Microsoft.Xna.Framework;
using Xunit;

namespace Game.Tests.Ui;

public sealed class CanvasTests
{
    [Fact]
    public void What_was_hidden_is_not_drawn_even_if_the_pointer_looked_first()
    {
        var screen = new TestScreen("<Node><Image name=\"Only\" /></Node>");
        var canvas = screen.Root.GetAbove<Canvas>()!;
        canvas.Prepare(picturesInBatch: 8);
        Assert.Equal(1, canvas.QuadCount);

        screen["Only"].Active = false;
        Assert.Null(screen.Stage.Pointer.Hits.At(Vector2.One));
        canvas.Prepare(picturesInBatch: 8);
        Assert.Equal(0, canvas.QuadCount);
    }
}
