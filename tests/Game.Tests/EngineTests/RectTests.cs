using System.Globalization;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Xunit;

namespace Game.Tests.EngineTests;

public class RectTests
{
    // In a parent of 200 x 100 with its pivot in the middle: anchors, pivot, position, size delta; then left, bottom, width, height from the parent's pivot.
    [Theory]
    [InlineData("0.5,0.5 0.5,0.5", "0.5,0.5", "0,0", "20,10", "-10,-5,20,10")]
    [InlineData("0,0 0,0", "0,0", "5,6", "20,10", "-95,-44,20,10")]
    [InlineData("1,1 1,1", "1,1", "-5,-6", "20,10", "75,34,20,10")]
    [InlineData("0,0 1,1", "0.5,0.5", "0,0", "-20,-10", "-90,-45,180,90")]
    [InlineData("0,0.5 1,0.5", "0,1", "10,0", "-30,8", "-90,-8,170,8")]
    [InlineData("0.25,0 0.75,1", "0.5,0.5", "0,0", "0,0", "-50,-50,100,100")]
    public void Lies_in_its_parent(string anchors, string pivot, string position, string size, string expected)
    {
        var parent = new Node();
        parent.AddRect().Size = new(200, 100);
        var node = new Node("", parent);
        var rect = node.AddRect();
        (rect.AnchorMin, rect.AnchorMax) = (Read(anchors.Split(' ')[0]), Read(anchors.Split(' ')[1]));
        (rect.Pivot, rect.AnchoredPosition, rect.SizeDelta) = (Read(pivot), Read(position), Read(size));
        Assert.Equal(expected, Place());

        // Grown and moved, and back: nothing may stick to what was computed before.
        parent.Rect!.Size = new(400, 300);
        _ = Place();
        node.Position += new Vector3(7, 3, 0);
        node.Position -= new Vector3(7, 3, 0);
        parent.Rect.Size = new(200, 100);
        Assert.Equal(expected, Place());

        string Place()
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            rect.GetWorldCorners(corners);
            return string.Create(CultureInfo.InvariantCulture, $"{corners[0].X},{corners[0].Y},{corners[2].X - corners[0].X},{corners[2].Y - corners[0].Y}");
        }
    }

    static Vector2 Read(string text)
    {
        var parts = text.Split(',');
        return new(float.Parse(parts[0], CultureInfo.InvariantCulture), float.Parse(parts[1], CultureInfo.InvariantCulture));
    }
}
