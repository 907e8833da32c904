using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Cells;

/// <summary>The cell in which every screen shows an item, a resource or a keepsake.</summary>
public sealed partial class ItemCommon : LayoutScript
{
    public int tableId { get; private set; }
    public ItemBase? item { get; private set; }
    public ItemType itemType { get; private set; } = ItemType.None;

    /// <summary>Shown beside the owned count; -1 for the owned count alone.</summary>
    public int needNumber { get; private set; } = -1;

    /// <summary>-1 hides the forging stars.</summary>
    public int needStar { get; private set; } = -1;

    /// <summary>How many of it the player has chosen; kept by the owner of the cell.</summary>
    public int clickNum { get; set; }

    /// <summary>Runs when the cell is tapped. Without it the cell explains its item.</summary>
    public Action<ItemCommon>? eventCall { get; set; }

    /// <summary>Told after one was taken back; its owner keeps the sum.</summary>
    public Action<ItemCommon>? minusCall { get; set; }

    protected override void Created()
    {
        Node.Get<Button>()!.Clicked = OnCLick;
        minus.Clicked = MinusNum;
    }

    public void SetData(int id, int need = -1, int star = -1, int enhance = 0) => SetData(new ItemBase(id), need, star, enhance);

    public void SetData(ItemInfo record, int need = -1, int star = -1) => SetData(record.contentID, need, star);

    /// <summary>The cell shows this very object.</summary>
    public void SetData(ItemBase item, int need = -1, int star = -1, int enhance = 0)
    {
        Restore();
        (this.item, tableId, itemType, needNumber, needStar) = (item, item.mTableId, item.mTableType, need, star);
        item.enhanceExp = enhance;
        Refresh();
    }

    void Restore()
    {
        itemNumText.Text = itemNameText.Text = synthesisNumText.Text = "";
        Icon.Node.Active = classLvBorder.Node.Active = itemNumBk.Active = synthesisNumBK.Active = false;
        selectBorder.Node.Active = minus.Node.Active = doubleGoldIcon.Node.Active = stars.Node.Active = false;
        GameCommon.SetSprite(classLvSprit, GameCommon.GetItemClassLevelSprite(0));
        SetGraycolor(true);
        item = null;
    }

    public void Refresh()
    {
        if (item is not { mTableId: > 0 })
            return;
        GameCommon.SetSprite(Icon, item.atlasPath, item.iconName);
        Icon.Node.Active = true;
        GameCommon.SetImageNormal(Icon, on: false);
        ShowCount();
        SetItemStar(needStar);
        itemNameText.Text = LanguageManager.GetValue(item.itemName);
        SetBKAndFrame(item);
    }

    void ShowCount()
    {
        var isPart = item is { mTableType: ItemType.Material, materialType: MaterialType.SynthesisItem };
        var count = item!.size;
        synthesisNumBK.Active = isPart && count > 0;
        itemNumBk.Active = !isPart && (needNumber != -1 || count > 0);
        synthesisNumText.Text = $"{Count(count)}/{Count(item.useNumber)}";
        itemNumText.Text = needNumber == -1 ? Count(count) : $"{Count(count)}/{Count(needNumber)}";
    }

    /// <summary>Writes the owned count in red while it is too small.</summary>
    public void RefreshNeedColor()
    {
        if (item is null)
            return;
        ShowCount();
        if (needNumber != -1 && item.size < needNumber)
            itemNumText.Text = $"<color=#FF0000FF>{Count(item.size)}</color>/{Count(needNumber)}";
    }

    void SetBKAndFrame(ItemBase item)
    {
        var quality = item.quality;
        var (back, border) = (item.mTableType, item.materialType) switch
        {
            (ItemType.HeroFragment, MaterialType.HeroFragment) => (GameCommon.GetHeroFragmentSprite(quality), GameCommon.GetHeroFragmentSpriteBorder(quality)),
            (ItemType.HeroFragment, MaterialType.DesignChartFragment) => (GameCommon.GetItemFragmentSprite(quality), GameCommon.GetItemFragmentSpriteBorder(quality)),
            (ItemType.HeroFragment, _) => (GameCommon.GetItemFragmentSprite(quality), ""),
            // The frames of hero cards are upright; in a cell the colour tells the rarity.
            (ItemType.Hero, _) => (GameCommon.GetLuckDrawHeroClassLevelBackSprite(quality), ""),
            (ItemType.Material, MaterialType.DesignChart) => (GameCommon.GetItemBorderClassLevelSprite(quality), ""),
            _ => (GameCommon.GetItemClassLevelSprite(quality), ""),
        };
        GameCommon.SetSprite(classLvSprit, back);
        GameCommon.SetSprite(classLvBorder, border);
        classLvBorder.Node.Active = border != "";
    }

    /// <summary>Shows how far a piece of equipment is forged.</summary>
    public void SetItemStar(int flag)
    {
        stars.Node.Active = flag != -1 && item is { forgingExp.Count: > 0 };
        if (!stars.Node.Active)
            return;
        GameCommon.ShowStars(grayStar, item!.forgingExp.Count);
        GameCommon.ShowStars(star, GetItemForgingLevel());
    }

    /// <summary>The number of thresholds that its experience has reached.</summary>
    public int GetItemForgingLevel() => item?.GetForgingLevel(item.enhanceExp) ?? 0;

    public int GetItemMaxExp() => item?.forgingExp.LastOrDefault() ?? 0;

    /// <param name="normal">False darkens the cell.</param>
    public void SetGraycolor(bool normal) => Icon.Color = classLvSprit.Color = normal ? Color.White : new Color(128, 128, 128);

    public void SetEvent(Action<ItemCommon>? clicked) => eventCall = clicked;

    public void OnCLick()
    {
        if (eventCall is not null)
            eventCall(this);
        else if (item is { mTableId: > 0 })
            GameCommon.PushItemTips(tableId, Node);
    }

    /// <summary>Takes back one of those that the player has chosen.</summary>
    public void MinusNum()
    {
        if (item is null || clickNum < 1)
            return;
        clickNum--;
        minus.Node.Active = clickNum > 0;
        itemNumText.Text = $"{Count(clickNum)}/{Count(item.size)}";
        minusCall?.Invoke(this);
    }

    static string Count(long number) => GameCommon.Count(number);
}
