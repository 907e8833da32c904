using Engine.Motion;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

/// <summary>Calls the player to the stage that it stands over.</summary>
public sealed partial class UI_MapStageItem : LayoutScript
{
    Tween? bobbing;

    public ZOR_Data_PVEStage? stageData { get; private set; }

    /// <summary>Told the stage; null where the guild's ship lies.</summary>
    public Action<ZOR_Data_PVEStage?>? Tapped { get; set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () => Tapped?.Invoke(stageData);

    protected override void Activated()
    {
        arrowImage.Position = Vector3.Zero;
        bobbing = arrowImage.MoveTo(new(0, 10, 0), 1).Eased(Ease.InOutSine).Repeated(-1, Repeat.BackAndForth);
    }

    protected override void Deactivated() => bobbing?.Kill();

    public void SetData(int stage)
    {
        if (GameTables.Current.PVEStage.GetElement(stage) is not { } row)
            return;
        stageData = row;

        // Where the way is still closed, it says from which level on it is not.
        var closed = AdventureWorld.ClosedAt(row);
        GameCommon.SetSprite(sign, closed is null ? "icons/battle" : "icons/lock");
        stageNameText.Text = closed is null ? Chapters.NumberOf(row) : GameCommon.Format("Map_FromLevel", closed.OpenLevel);
        ShowProgress(GameCommon.GetStageProgress(row));
    }

    /// <summary>Calls to a stop of the guild's voyage.</summary>
    public void SetStop(int number)
    {
        stageData = null;
        GameCommon.SetSprite(sign, "icons/battle");
        stageNameText.Text = GameCommon.Count(number);
        ShowProgress("");
    }

    void ShowProgress(string text)
    {
        progressText.Text = text;
        progressText.Node.Parent!.Active = text != "";
    }
}
