using Client.Api;
using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>One outfit in a hero's wardrobe, everyday clothes included.</summary>
public sealed partial class UI_HeroSkinItem : LayoutScript
{
    public int heroId { get; private set; }
    public int skinId { get; private set; }

    /// <param name="skin">0 for everyday clothes.</param>
    public void SetData(int skin, int hero, Action<int> tryOn, Action<int> wear)
    {
        (skinId, heroId) = (skin, hero);
        if (GameTables.Current.HeroSkin.GetElement(skin) is { } row)
        {
            GameCommon.SetSprite(skinImage, row.SkinResourcePath, row.SkinResource);
            skilNameText.Text = LanguageManager.GetValue(row.SkinName);
        }
        else if (GameTables.Current.HeroBase.GetElement(hero) is { } usual)
        {
            GameCommon.SetSprite(skinImage, usual.SkinResourcePath, usual.SkinResource);
            skilNameText.Text = LanguageManager.GetValue("HeroSkin_Default");
        }

        Node.Get<Button>()!.Clicked = () => tryOn(skin);
        equipButton.Clicked = () => wear(skin);
        SetSelectState(false);
    }

    public void SetSelectState(bool isSelected) => selectImage.Node.Active = isSelected;

    public void RefreshSkinData()
    {
        if (DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(heroId) is not { } hero)
            return;
        var (isWorn, isOwned) = (hero.skinId == skinId, skinId == 0 || AClientApis.myAvatar?.IsSkinUnlocked(skinId) == true);
        equippedObject.Node.Active = isWorn;
        equipButton.Node.Active = !isWorn && isOwned;
        notAvailable.Node.Active = !isWorn && !isOwned;
    }
}
