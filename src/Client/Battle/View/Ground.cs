using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.Battle.View;

/// <summary>
/// Where the cells of a battle lie on the picture. Rows count away from the viewer, so those far up are drawn smaller and
/// closer together. All of them stand clear of the display's edges.
/// </summary>
static class Ground
{
    /// <summary>What the tables measure in: so many units of the canvas.</summary>
    public const float Unit = 75;

    /// <summary>The column between the teams.</summary>
    const int MiddleColumn = 10;

    /// <summary>From one column to the next for a figure of its full size, between the teams, in the formations and behind them.</summary>
    const float Between = 100, Within = 148, Behind = 36;
    const int FrontColumn = 3, LastColumn = 7;

    /// <summary>Feet of each row, down from the upper edge of the canvas, and the size of who stands there.</summary>
    static readonly (float Y, float Size)[] Rows = [(606, 0.69f), (588, 0.68f), (544, 0.66f), (500, 0.64f), (459, 0.62f), (418, 0.60f)];

    /// <summary>How much nearer to the enemy the middle lane stands, so that nobody hides behind the one before him.</summary>
    const float Arrow = 90;

    /// <summary>In close combat both sides stand on a slanted line instead, further to the right the higher up they are.</summary>
    const float Slant = 56;

    /// <summary>Around the middle of the canvas, y up.</summary>
    public static Vector2 At(Int2 cell)
    {
        var row = Math.Clamp(cell.field2, 0, Rows.Length - 1);
        var (y, size) = Rows[row];
        var column = cell.field1 - MiddleColumn;
        var ahead = Arrow * Math.Clamp(column / 3f, -1, 1) * Math.Max(1 - Math.Abs(row - 3) / 2f, 0);
        var slant = Slant * (row - 3) / 2 * (1 - Math.Min(Math.Abs(column) / 3f, 1));
        return new(Math.Sign(column) * Along(Math.Abs(column)) * size - ahead + slant, Screen.Height / 2 - y);
    }

    /// <summary>Fighters in close combat stand near to each other, and those in formation have room.</summary>
    static float Along(int columns) =>
        Math.Min(columns, FrontColumn) * Between
        + Math.Clamp(columns - FrontColumn, 0, LastColumn - FrontColumn) * Within
        + Math.Max(columns - LastColumn, 0) * Behind;

    /// <summary>How high up the middle lane lies.</summary>
    public static float Middle => Screen.Height / 2 - Rows[3].Y;

    /// <summary>Nobody stands higher than the last row or lower than the first.</summary>
    public static float Clamp(float height) => Math.Clamp(height, Screen.Height / 2 - Rows[0].Y, Screen.Height / 2 - Rows[^1].Y + 6);

    /// <summary>Of a figure whose feet are so high up.</summary>
    public static float SizeAt(float height)
    {
        var y = Screen.Height / 2 - height;
        for (var row = 1; row < Rows.Length; row++)
        {
            var (near, far) = (Rows[row - 1], Rows[row]);
            if (y >= far.Y)
                return MathHelper.Lerp(far.Size, near.Size, Math.Min((y - far.Y) / (near.Y - far.Y), 1));
        }

        return Rows[^1].Size;
    }
}
