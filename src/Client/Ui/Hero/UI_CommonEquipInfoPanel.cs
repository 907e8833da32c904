using Client.Api;
using Client.Modules;

namespace Client.Ui.Hero;

/// <summary>A piece of gear for a hero: what it adds, and how to get it on.</summary>
[Panel(UITYPE.UI_CommonEquipInfoPanel, "Game/UI/EquipPanel/UI_CommonEquipInfoPanel")]
public sealed partial class UI_CommonEquipInfoPanel : UIBase
{
    ItemBase? item;
    int slot;
    int hero;
    bool isWorn;

    public void SetData(ItemBase item, int slot, bool isequiped, int heroID) => (this.item, this.slot, isWorn, hero) = (item, slot, isequiped, heroID);

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        synthesisButton.Clicked = Act;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<UpdateItemEvent>(_ => Refresh());
        Listen<UpdateHeroEvent>(_ => Refresh());
    }

    public override void Refresh()
    {
        if (item is null)
            return;
        itemcommon.SetData(new ItemBase(item.mTableId) { size = GameCommon.GetItemNum(item.mTableId) });
        equipNameText.Text = LanguageManager.GetValue(item.itemName);
        var needs = GameCommon.Format("CommonUseLevel", item.useLevel);
        var isOldEnough = DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(hero)?.heroLevel >= item.useLevel;
        equipTipsText.Text = isOldEnough ? needs : $"<color={PaperInk.Loss}>{needs}</color>";
        var lines = item.attributeList.Select(static a => (Name: GameCommon.GetAttrName(a.field1), Value: a.field2)).Where(static a => a.Name != "").ToList();
        equipAttrNameText.Text = string.Join('\n', lines.Select(static a => a.Name));
        equipAttrValueText.Text = string.Join('\n', lines.Select(static a => GameCommon.Count(a.Value)));

        var isHere = GameCommon.GetItemNum(item.mTableId) > 0;
        synthesisTipsText.Text = LanguageManager.GetValue(isWorn ? "CommonAlreadyInstalled" : isHere ? "CommonEquip" : DataManager.Instance.bagData.GetItemCompositeFunction(item.mTableId) > 0 ? "Equip_Make" : "Equip_Find");
        synthesisButton.Interactable = isWorn || !isHere || isOldEnough;
    }

    void Act()
    {
        CloseUI();
        if (isWorn || item is null)
            return;
        if (GameCommon.GetItemNum(item.mTableId) > 0)
            AClientApis.OnHeroEquip(hero, slot, item.mTableId);
        else if (DataManager.Instance.bagData.GetItemCompositeFunction(item.mTableId) > 0)
            UIManager.Instance.Open<UI_CommonEquipPanel>(panel => panel.SetData(item, slot, isWorn, hero));
        else
            GameCommon.OpenItemDetails(item.mTableId, new() { heroid = hero, slot = slot, getItemId = item.mTableId });
    }
}
