using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Windows;

/// <summary>The name of a map, or a lock while the player's level is too low for it.</summary>
public sealed partial class UI_ActiveBarrier : LayoutScript
{
    public int tableid { get; private set; } = -1;

    protected override void Created()
    {
        Node.Get<Button>()!.Clicked = () =>
        {
            if (GameTables.Current.PVEMap.GetElement(tableid) is { } row)
                GameCommon.Refuse("Activity_NeedLevelPrompt", row.OpenLevel);
        };
        barrierNameText.Node.Active = false;
    }

    public void SetData(int map)
    {
        tableid = map;
        if (GameTables.Current.PVEMap.GetElement(map) is not { } row)
            return;
        barrierNameText.Text = LanguageManager.GetValue(row.Name);
        lockImage.Node.Active = AClientApis.myAvatar?.IsOpen(row) != true;
        barrierNameText.Node.Active = !lockImage.Node.Active;
        Node.Get<Button>()!.Interactable = lockImage.Node.Active;
    }
}
