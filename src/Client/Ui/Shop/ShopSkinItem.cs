/*
 * Shows one outfit for sale, and a click opens the window that confirms buying it. SetItemInfo
 * stores the row and fills the card; before that, clicks do nothing. RefreshSkinData is enough
 * when only ownership may have changed.
 */
using Client.Api;
using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>An outfit on its hanger.</summary>
public sealed partial class ShopSkinItem : LayoutScript
{
    ZOR_Data_HeroSkin? heroSkinData;

    protected override void Created() => Node.Get<Button>()!.Clicked = () =>
    {
        if (heroSkinData is { } skin)
            UIManager.Instance.Open<UI_SkinBuyConfirm>(panel => panel.SetData(skin.HeroId, skin.Id));
    };

    public void SetItemInfo(ZOR_Data_HeroSkin skin)
    {
        heroSkinData = skin;
        skinNameText.Text = LanguageManager.GetValue(skin.SkinName);
        heroNameText.Text = LanguageManager.GetValue(GameTables.Current.HeroBase.GetElement(skin.HeroId)?.NameKey ?? "");
        GameCommon.SetSprite(skinIcon, skin.SkinResourcePath, skin.SkinResource);
        // The var pattern always matches; it names the item so that the next argument can use it
        // too.
        GameCommon.SetSprite(costIcon, new ItemBase(skin.Cost.field1) is var item ? item.atlasPath : "", item.iconName);
        costText.Text = GameCommon.Count(skin.Cost.field2);
        RefreshSkinData();
    }

    public void RefreshSkinData()
    {
        selloutObject.Active = heroSkinData is { } skin && AClientApis.myAvatar?.IsSkinUnlocked(skin.Id) == true;
        // Without an avatar the outfit counts as not owned and stays clickable.
        Node.Get<Button>()!.Interactable = !selloutObject.Active;
    }
}
