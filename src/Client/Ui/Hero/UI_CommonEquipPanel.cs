using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Engine.Motion;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>The workbench makes a piece of gear, and before it whatever that piece is made of. It makes keepsakes as well.</summary>
[Panel(UITYPE.UI_ConmonEquipPanel, "Game/UI/EquipPanel/UI_CommonEquipPanel", Bar = PanelBar.Standard)]
public sealed partial class UI_CommonEquipPanel : UIBase
{
    const float FlightSeconds = 1;
    const float CheerSeconds = 1.5f;

    /// <summary>What is wanted, what that needs, and so on; the last is on the drawing.</summary>
    readonly List<int> path = [];

    ItemBase? piece;
    int equipSlot;
    int heroID;
    bool isEquiped;
    bool isMaking;

    static BackPakageData Bag => DataManager.Instance.bagData;

    ZOR_Data_Composite? Recipe => path.Count > 0 ? GameTables.Current.Composite.GetElement(Bag.GetItemCompositeFunction(path[^1])) : null;

    /// <param name="way">What was on the drawing before, and what led there; empty for the piece itself.</param>
    public void SetData(ItemBase item, int slot, bool isequiped, int heroID, IReadOnlyList<int>? way = null)
    {
        (piece, equipSlot, isEquiped, this.heroID) = (item, slot, isequiped, heroID);
        path.Clear();
        path.AddRange(way is { Count: > 0 } ? way : [item.mTableId]);
    }

    public override void OnInit()
    {
        buttonClose.Clicked = CloseUI;
        buttonEquip.Clicked = Make;
        sourcesButton.Clicked = () => Find(path[^1], path.SkipLast(1));
        universalDebrisToggle.Changed = _ => Refresh();
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<UpdateItemEvent>(_ => Refresh());
        isMaking = false;
        Listen<CompositeEvent>(answer =>
        {
            if (answer.eResult == GCCompositeResult.EResult.Success)
            {
                Run(Celebrate());
                FaceBookAnalyticsaManager.LogItem_ManagementEvent(path[^1], "ii. 合成", heroID, 0, 1);
            }
            else
            {
                isMaking = false;
                Refuse();
                Refresh();
            }
        });

        // No answer comes any more. What was made already is still celebrated.
        Listen<NetReconnectEvent>(_ =>
        {
            if (compositeeffect.Node.Active)
                return;
            isMaking = false;
            Refresh();
        });
    }

    // What was made stays on the drawing until everybody has seen it.
    public override void Refresh()
    {
        if (isMaking || Recipe is not { } recipe)
            return;
        var made = path[^1];
        currentSynthesisItem.SetData(made);
        EuipItem.SetData(new ItemBase(made) { size = recipe.targetCount > 1 ? recipe.targetCount : 0 });
        for (var i = 0; i < parentItems.Length; i++)
        {
            var place = path.Count - 2 - i;
            parentItems[i].Node.Active = place >= 0;
            if (place < 0)
                continue;
            parentItems[i].SetData(path[place]);
            parentItems[i].SetEvent(_ => GoBackTo(place));
        }

        var universal = ShowUniversal(recipe);
        for (var i = 0; i < synthesisItems.Length; i++)
        {
            var isNeeded = i < recipe.needItems.Length;
            synthesisItems[i].Node.Active = isNeeded;
            synthesisNotImage[i].Node.Active = !isNeeded;
            if (!isNeeded)
                continue;
            var need = recipe.needItems[i];
            synthesisItems[i].SetData(new ItemBase(need.field1) { size = GameCommon.GetItemNum(need.field1) + universal }, need.field2);
            synthesisItems[i].RefreshNeedColor();
            synthesisItems[i].SetGraycolor(synthesisItems[i].item!.size > 0);
            synthesisItems[i].SetEvent(_ => LookInto(need.field1));
        }

        needGoldText.Text = GameCommon.Count(recipe.Price);
        needLevel.Text = new ItemBase(made) is { mTableType: ItemType.Equipment, useLevel: > 0 and var level } ? GameCommon.Format("CommonUseLevel", level) : "";

        // Stages that have a whole piece ask for far less than the bench does.
        sourcesButton.Node.Active = GameTables.Current.ItemEquipment.Contains(made) && GameTables.Current.PVEStage.Any(stage => stage.DropItem.Any(drop => drop.field1 == made));
        buttonEquip.Interactable = recipe.needItems.All(need => GameCommon.GetItemNum(need.field1) + universal >= need.field2);
    }

    /// <summary>Some materials can be filled up with others.</summary>
    /// <returns>How many are used that way.</returns>
    int ShowUniversal(ZOR_Data_Composite recipe)
    {
        var filler = recipe.needItems is [var only] ? new AItemDataManager(GameTables.Current, Shared.Util.ApiDateTime.Clock).GetUniversalMaterial(only.field1) : 0;
        universalDebris.Active = filler > 0;
        if (filler == 0)
            return 0;
        var (missing, held) = (Math.Max(recipe.needItems[0].field2 - GameCommon.GetItemNum(recipe.needItems[0].field1), 0), GameCommon.GetItemNum(filler));
        var helps = missing > 0 && held >= missing;
        var used = helps && universalDebrisToggle.IsOn ? missing : 0;
        universalDebrisItem.SetData(new ItemBase(filler) { size = used }, held);
        universalDebrisItem.SetGraycolor(helps);
        universalDebrisEffect.Node.Active = helps && !universalDebrisToggle.IsOn;
        return used;
    }

    /// <summary>A material is made here as well, or found elsewhere.</summary>
    void LookInto(int material)
    {
        if (isMaking)
            return;
        if (Bag.GetItemCompositeFunction(material) <= 0)
        {
            Find(material, path);
            return;
        }

        path.Add(material);
        universalDebrisToggle.IsOn = false;
        Refresh();
    }

    /// <param name="way">What is still to be made when it is there.</param>
    void Find(int item, IEnumerable<int> way)
    {
        if (isMaking)
            return;

        // Who came from the bag has no place for it on a hero.
        GameCommon.OpenItemDetails(item, new()
        {
            returnPath = equipSlot < 0 ? ReturntTargetType.BackPack : ReturntTargetType.HeroInfo,
            heroid = heroID, slot = equipSlot, getItemId = piece!.mTableId, syntheticPath = [.. way],
        });
    }

    void GoBackTo(int place)
    {
        if (isMaking)
            return;
        path.RemoveRange(place + 1, path.Count - place - 1);
        universalDebrisToggle.IsOn = false;
        Refresh();
    }

    void Make()
    {
        if (isMaking || Recipe is not { } recipe || !GameCommon.IsMaterialEnough(ResourceType.Money, recipe.Price, autoBuy: true))
            return;
        isMaking = true;
        buttonEquip.Interactable = false;
        AClientApis.OnComposite(recipe.ID, 1, universalDebris.Active && universalDebrisToggle.IsOn);
    }

    IEnumerator<Wait> Celebrate()
    {
        SoundManager.Instance.PlaySE("Game/Sound/SE/SE_craft");
        var middle = EuipItem.Node.WorldPosition;
        var flying = synthesisItems.Where(static cell => cell.Node.Active).Select(static cell => (cell.Node, cell.Node.Position, cell.Node.WorldPosition, cell.Node.Scale)).ToList();
        foreach (var (node, _, from, scale) in flying)
            node.Animate(FlightSeconds, part =>
            {
                node.WorldPosition = from + (middle - from) * part;
                node.Scale = scale * (1 - part);
            });
        var size = EuipItem.Node.Scale;
        EuipItem.Node.Scale = default;
        EuipItem.Node.ScaleTo(size, FlightSeconds).Eased(Ease.OutBack);
        compositeeffect.Node.Active = true;
        try
        {
            // A hero's next rank may take dozens of pieces. The second press of a double click is no wish to go on.
            var end = Stage.Time.Total + CheerSeconds;
            yield return Wait.Until(() => Stage.Time.Total >= end || Stage.Pointer is { WentUp: true, PressCount: 1 });
        }
        finally
        {
            foreach (var (node, place, _, scale) in flying)
            {
                node.Stage?.Tweens.Kill(node);
                (node.Position, node.Scale) = (place, scale);
            }

            EuipItem.Node.Stage?.Tweens.Kill(EuipItem.Node);
            EuipItem.Node.Scale = size;
            compositeeffect.Node.Active = isMaking = false;
        }

        if (path.Count == 1 && equipSlot >= 0 && piece is { mTableType: ItemType.Equipment })
        {
            CloseUI();
            UIManager.Instance.Open<UI_CommonEquipInfoPanel>(panel => panel.SetData(piece, equipSlot, isEquiped, heroID));
            yield break;
        }

        // Of anything else most people want more. What fills up is spent only on what it was meant for.
        if (path.Count > 1)
            path.RemoveAt(path.Count - 1);
        universalDebrisToggle.IsOn = false;
        Refresh();
    }

    static void Refuse() => GameCommon.Refuse("CommonMaterialNotEnough");
}
