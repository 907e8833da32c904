/*
 * Shows the strength of two sides as numbers and as a share bar. Show sets the layout for one or
 * two sides, then writes the numbers at once or animates them through Write, which records what is
 * shown so that an interrupted run continues from there.
 */
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;

namespace Client.Ui.Cells;

/// <summary>How strong two sides are. The numbers run to their new values while they are seen.</summary>
public sealed partial class PowerCompare : LayoutScript
{
    const float CountSeconds = 0.4f;
    const float WidthAlone = 180;

    float width;

    Tween? counting;
    /// <summary>
    /// Negative means that nothing has been shown yet, so the first numbers appear without a run.
    /// </summary>
    long own = -1;
    long other = -1;

    protected override void Created() => width = Node.Rect!.Width;

    /// <param name="other">0 while nobody is known on the other side.</param>
    public void Show(long own, long other)
    {
        var (ownBefore, otherBefore) = (this.own, this.other);
        theirs.Active = other > 0;
        Node.Rect!.Width = other > 0 ? width : WidthAlone;
        if (own == ownBefore && other == otherBefore)
            return;
        counting?.Kill();
        if (Node.ActiveInTree && ownBefore >= 0)
            counting = Node.Animate(CountSeconds, part => Write(Between(ownBefore, own, part), Between(otherBefore, other, part)));
        else
            Write(own, other);
    }

    void Write(long own, long other)
    {
        (this.own, this.other) = (own, other);
        ownText.Text = GameCommon.Count(own);
        theirText.Text = GameCommon.Count(other);
        // Two zeros would divide by zero; the bar stands in the middle instead.
        share.Value = own + other > 0 ? (float)own / (own + other) : 0.5f;
    }

    /// <summary>
    /// Returns the target itself at the end, since float rounding could miss a large number.
    /// </summary>
    static long Between(long from, long to, float part) => part >= 1 ? to : from + (long)((to - from) * part);
}
