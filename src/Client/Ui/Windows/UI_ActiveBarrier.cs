using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Windows;

/// <summary>The name of a map, or a lock while the player's level is too low for it.</summary>
public sealed partial class UI_ActiveBarrier : LayoutScript
{
    public int tableid { get; private set; } = -1;

    static int Level => AClientApis.myAvatar?.Level ?? 1;

    int OpenLevel => GameTables.Current.PVEMap.GetElement(tableid) is { OpenLevel: var level } && !TABLE.IsInvalid(level) ? level : 0;

    protected override void Created()
    {
        Node.Get<Button>()!.Clicked = () =>
        {
            if (Level < OpenLevel)
                UIManager.Instance.PushFunctionTip(GameCommon.Format("Activity_NeedLevelPrompt", OpenLevel), TipsType.Error);
        };
        barrierNameText.Node.Active = false;
    }

    public void SetData(int map)
    {
        tableid = map;
        if (GameTables.Current.PVEMap.GetElement(map) is not { } row)
            return;
        barrierNameText.Text = LanguageManager.GetValue(row.Name);
        lockImage.Node.Active = Level < OpenLevel;
        barrierNameText.Node.Active = !lockImage.Node.Active;
    }
}
