using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>What a hero has in the wardrobe: everything may be tried on, and what is owned may be worn.</summary>
public sealed partial class HeroLooks : LayoutScript
{
    /// <summary>How an outfit is had that the player has not got.</summary>
    const int FromTailor = 1, FromEvents = 2;

    /// <summary>The hero whose outfits hang here, and what that one wore when they were last looked through.</summary>
    (int Hero, int Worn) hung = (0, -1);

    (int Hero, int Skin) inMirror;

    /// <summary>The outfit in the mirror; 0 for everyday clothes.</summary>
    public int curSelectSkinId { get; private set; }

    /// <summary>Nothing can be tried on or worn before the last change is on the hero.</summary>
    public bool isLoadSkinModeling { get; private set; }

    /// <summary>Tells whose outfit is in the mirror now.</summary>
    public Action<int>? TriedOn { get; set; }

    public static bool HasAny(int hero) => DataManager.Instance.heroTeamData.GetHeroSkinList(hero).Any();

    // The hero waits behind the stall.
    protected override void Created() => skinshopButton.Clicked = static () => GameCommon.OpenShop(ERandomShopType.SkinShop, isClosePop: false);

    protected override void Deactivated() => (hung, inMirror, isLoadSkinModeling) = ((0, -1), default, false);

    public void Show(HeroInfoData hero)
    {
        if (hung != (hero.heroId, hero.skinId))
        {
            hung = (hero.heroId, hero.skinId);
            isLoadSkinModeling = false;
            int[] wardrobe = [0, .. DataManager.Instance.heroTeamData.GetHeroSkinList(hero.heroId)];
            skinItem.Fill(wardrobe, (item, skin) => item.SetData(skin, hero.heroId, TryOn, Wear));

            // Fetched at once, so that nobody stands there undressed while the next outfit is on its way.
            UIManager.Instance.Assets.Load([.. wardrobe.Select(skin => GameCommon.GetModelResource(hero.heroId, skin))]);
            TryOn(hero.skinId);
        }

        foreach (var item in skinItem.Shown)
            item.RefreshSkinData();
        ShowWayToGet();
    }

    public void TryOn(int skin)
    {
        if (isLoadSkinModeling)
            return;
        curSelectSkinId = skin;
        foreach (var item in skinItem.Shown)
            item.SetSelectState(item.skinId == skin);
        skinLineText.Text = LanguageManager.GetValue(skin == 0 ? "HeroSkin_Default_Line" : $"HeroSkin_{skin}_Line");
        ShowWayToGet();
        if (inMirror == (hung.Hero, skin))
            return;
        inMirror = (hung.Hero, skin);
        heroSkinObejct.Show(hung.Hero, skin);
        TriedOn?.Invoke(skin);
    }

    void Wear(int skin)
    {
        if (isLoadSkinModeling || skin == hung.Worn)
            return;
        isLoadSkinModeling = true;
        AClientApis.OnChangeSkin(hung.Hero, skin);
    }

    /// <summary>What was put on comes with the hero's own news; only a refusal ends here.</summary>
    public void OnChanged(CmdChangeSkin answer)
    {
        isLoadSkinModeling = false;
        if (answer.heroID == hung.Hero)
            TryOn(answer.bSuccess ? answer.skinID : hung.Worn);
    }

    /// <summary>The link was lost, so no answer comes any more.</summary>
    public void OnReconnected() => isLoadSkinModeling = false;

    void ShowWayToGet()
    {
        var channel = GameTables.Current.HeroSkin.GetElement(curSelectSkinId) is { } skin && AClientApis.myAvatar?.IsSkinUnlocked(skin.Id) == false ? skin.Channel : 0;
        skinGetpahtText.Node.Active = channel == FromEvents;
        skinshopButton.Node.Active = channel == FromTailor;
    }
}
