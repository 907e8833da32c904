/*
 * Draws one outfit as a row and hands its id to the callback of the owning list, which decides
 * what is selected and calls SetSelectState and RefreshSkinData on the rows.
 */
using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>One outfit of a hero in the tailor's list.</summary>
public sealed partial class UI_HeroBugSkinItem : LayoutScript
{
    public int skinId { get; private set; }

    public void SetData(int skin, int hero, Action<int> clicked)
    {
        skinId = skin;
        Node.Get<Button>()!.Clicked = () => clicked(skin);
        if (GameTables.Current.HeroSkin.GetElement(skin) is not { } row)
            return;
        skinNameText.Text = LanguageManager.GetValue(row.SkinName);
        heroNameText.Text = LanguageManager.GetValue(GameTables.Current.HeroBase.GetElement(hero)?.NameKey ?? "");
        lineText.Text = LanguageManager.GetValue($"HeroSkin_{skin}_Line");
        GameCommon.SetSprite(skinIcon, row.SkinResourcePath, row.SkinResource);
        // Clears any mark left from earlier use, so a caller that wants the row selected must call
        // SetSelectState after SetData.
        SetSelectState(false);
        RefreshSkinData();
    }

    public void SetSelectState(bool isSelected) => selectImage.Node.Active = isSelected;

    /// <summary>
    /// Reads skinId, so SetData must have run; without an avatar the mark stays hidden.
    /// </summary>
    public void RefreshSkinData() => ownedImage.Node.Active = AClientApis.myAvatar?.IsSkinUnlocked(skinId) == true;
}
