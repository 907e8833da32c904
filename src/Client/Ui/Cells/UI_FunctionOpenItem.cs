using Client.Api;
using Engine.Scene;

namespace Client.Ui.Cells;

/// <summary>Hides the way to the login awards once all seven were taken.</summary>
public sealed class UI_FunctionOpenItem : Behaviour
{
    const int Days = 7;

    public Node? loginAwardButton { get; set; }

    protected override void Created() => Own(UEventListener.Instance.Listen<ResourcesUpdateEvent>(_ => Refresh()));

    protected override void Activated() => Refresh();

    void Refresh()
    {
        if (loginAwardButton is { } button && AClientApis.myAvatar is { } avatar)
            button.Active = avatar.SevenDayCheckCount < Days;
    }
}
