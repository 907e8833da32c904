using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;

namespace Client.Ui.Widgets;

/// <summary>Lets a text run through a strip from right to left, a number of times.</summary>
public sealed partial class UITextRoll : LayoutScript
{
    const float FirstPause = 1;

    float curSpaceTime;
    int roundsLeft;

    /// <summary>Seconds between two rounds.</summary>
    public float rollSpaceTime { get; set; } = 2;

    /// <summary>Units a second.</summary>
    public float rollSpeed { get; set; } = 75;

    public bool isRoll { get; private set; }

    /// <param name="rounds">-1 for ever.</param>
    public void SetRollContent(string text, int rounds)
    {
        isRoll = true;
        curSpaceTime = FirstPause;
        roundsLeft = rounds < 0 ? int.MaxValue : Math.Max(rounds, 1);
        contentText.Text = text;
        contentText.Node.Rect!.Width = contentText.TextSize.X;
        ToStart();
    }

    public void StopRoll()
    {
        isRoll = false;
        contentText.Text = "";
    }

    protected override void Update(Time time)
    {
        if (!isRoll)
            return;
        if (curSpaceTime > 0)
        {
            curSpaceTime -= time.Delta;
            return;
        }

        var text = contentText.Node;
        text.Position -= new Vector3(rollSpeed * time.Delta, 0, 0);
        if (text.Position.X + text.Rect!.Max.X > Node.Rect!.Min.X)
            return;
        curSpaceTime = rollSpaceTime;
        ToStart();
        if (--roundsLeft == 0)
            StopRoll();
    }

    void ToStart()
    {
        var text = contentText.Node;
        text.Position = new(Node.Rect!.Max.X - text.Rect!.Min.X, text.Position.Y, 0);
    }
}
