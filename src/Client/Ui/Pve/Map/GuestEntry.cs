using Engine.Ui.Layouts;

namespace Client.Ui.Pve.Map;

/// <summary>The same guest in the list at the left, with what it guards and how long it stays.</summary>
public sealed partial class GuestEntry : LayoutScript
{
    /// <param name="left">Seconds until it has gone.</param>
    /// <param name="gone">Runs when it has.</param>
    public void Show(string title, int item, int energy, Func<long> left, Action tapped, Action gone)
    {
        eventTitleText.Text = LanguageManager.GetValue(title);
        itemCommon.SetData(item);
        needStrengthText.Text = GameCommon.Count(energy);
        enterButton.Clicked = tapped;
        Countdown.Start(remainingTime, left, ended: gone);
    }
}
