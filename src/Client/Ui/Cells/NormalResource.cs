/*
 * Shows an amount as text and lets it run from the old number to the new one. SetData stores the
 * target and either writes it at once through Finish or starts a run, which Update carries on
 * frame by frame until Finish ends it. Numbers reach the label through Write, which also records
 * what is shown, so the next run starts from there.
 */
using Engine.Scene;
using Engine.Ui.Layouts;

namespace Client.Ui.Cells;

/// <summary>A counter that runs to its new value while it is seen. A tap on its icon explains what it counts.</summary>
public sealed partial class NormalResource : LayoutScript
{
    /// <summary>
    /// Ends the run and the shine, whatever becameTime says. With becameTime 0.5, a run from 100 to
    /// 300 shows 200 after 0.25 seconds, reaches 300 at 0.5 and shines on until 1.
    /// </summary>
    const float CountSeconds = 1;

    long startValue;
    long currentValue;
    long targetValue;
    float tickTime;

    public ResourceType type { get; set; }

    /// <summary>Written before the number.</summary>
    public string symbolValue { get; set; } = "";

    /// <summary>How long the number runs; the shine around it stays a full second.</summary>
    public float becameTime { get; set; } = 1;

    public bool isBeginBecame { get; private set; }

    /// <param name="atOnce">Does not run; nor does a counter that nobody sees.</param>
    public void SetData(long value, bool atOnce)
    {
        targetValue = value;
        if (atOnce || !Node.ActiveInTree)
        {
            Finish();
            return;
        }

        if (value == currentValue)
            return;
        (startValue, tickTime) = (currentValue, 0);
        // A new value during a run starts from the number now shown, so the label does not jump.
        isBeginBecame = effect.Node.Active = true;
    }

    /// <summary>
    /// Adds to the target, not to the number shown: 50 more while 150 is shown on the way to 200
    /// gives 250.
    /// </summary>
    public void AddData(long more) => SetData(targetValue + more, atOnce: true);

    public void ClearData()
    {
        SetData(0, atOnce: true);
        // SetData has just written a zero; this leaves the label blank instead.
        labelResourceNum.Text = "";
    }

    protected override void Created()
    {
        if (resourceTypeIcon is { } icon)
            icon.Clicked = Explain;
        Finish();
    }

    protected override void Update(Time time)
    {
        if (!isBeginBecame)
            return;
        tickTime += time.Delta;
        if (tickTime >= CountSeconds)
            Finish();
        else
            Write(startValue + (long)((targetValue - startValue) * Math.Min((double)tickTime / becameTime, 1)));
    }

    /// <summary>
    /// A counter hidden during its run lands on its target, not on a number in between.
    /// </summary>
    protected override void Deactivated()
    {
        if (isBeginBecame)
            Finish();
    }

    void Finish()
    {
        isBeginBecame = effect.Node.Active = false;
        Write(targetValue);
    }

    void Write(long value)
    {
        currentValue = value;
        labelResourceNum.Text = symbolValue + GameCommon.Count(value);
    }

    void Explain()
    {
        var icon = resourceTypeIcon!.Node;
        switch (type)
        {
            case ResourceType.Money:
                GameCommon.PushTips(LanguageManager.GetValue("GoldDescribe_Tips"), LanguageManager.GetValue("GoldDescribe_Content"), icon.WorldPosition, icon.Rect!.Size);
                break;
            case ResourceType.Diamonds:
                GameCommon.PushTips(LanguageManager.GetValue("DiamondsDescribe_Tips"), LanguageManager.GetValue("DiamondsDescribe_Content"), icon.WorldPosition, icon.Rect!.Size);
                break;
            case ResourceType.Stamina:
                GameCommon.PushTips("", GameCommon.StaminaTip(), icon.WorldPosition, icon.Rect!.Size, type: type);
                break;
            default:
                // The enum's values are item ids, so the other types can be explained as items.
                GameCommon.PushItemTips((int)type, icon);
                break;
        }
    }
}
