using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Battle;

namespace Client.Ui.Pve.Farm;

/// <summary>The bed of a faction, with the time that it stays open or its days.</summary>
public sealed partial class UI_PveFarmCorporateItem : LayoutScript
{
    static readonly Color Resting = new(0xe3, 0xd9, 0xe6);

    public CountryType countryType { get; set; } = CountryType.Warlords;
    public bool isOpen { get; private set; }

    public Action<CountryType>? Chosen { get; set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () => Chosen?.Invoke(countryType);

    public void SetSelectState(bool isChosen) => selectImage.Node.Active = isChosen;

    /// <param name="changed">Told when it closes; others may open at the same time.</param>
    public void SetActivationState(Action changed)
    {
        var days = Farms.DaysOf(Farms.OfFaction(countryType));
        isOpen = Farms.IsOpen(days);
        (time.Node.Active, openTimeText.Node.Active) = (isOpen, !isOpen);
        openTimeText.Text = Farms.Days(days);
        GameCommon.SetImageNormal(emblem, on: false);
        itemBackImage.Color = isOpen ? Color.White : Resting;
        if (isOpen)
            Farms.CountDown(time, days, changed, static left => GameCommon.Format("MapEvent_RemainingTime", left));
        else
            GameCommon.SetImageGray(emblem, off: false);
    }
}
