using Engine.Ui;
using Engine.Ui.Layouts;

namespace Client.Ui.Pve.Map;

/// <summary>One leg of a voyage.</summary>
public sealed partial class UI_ReplicaStageItem : LayoutScript
{
    /// <summary>The first leg is 0.</summary>
    public int stageIndex { get; private set; }
    public int star { get; private set; }

    public Action<UI_ReplicaStageItem>? Chosen { get; set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () => Chosen?.Invoke(this);

    public void SetData(int index, int stars, int energy)
    {
        (stageIndex, star) = (index, stars);
        stageName.Text = GameCommon.Format("ReplicaStageName", index + 1);
        strengText.Text = GameCommon.Count(energy);
        stageLevel.Text = "";
        GameCommon.ShowStars(starObjList, stars);
        SetActive(false);
    }

    public void SetActive(bool isChosen) => selectionObject.Node.Active = isChosen;
}
