/*
 * Previews a hero's outfits and unlocks the chosen one. SetData fills the list and selects an
 * outfit; a click on a row comes back through Choose, which moves the mark, the price and both
 * figures to the new choice. Buy only sends the request. The listeners set in OnShow react to the
 * answer, so the rows and the price change once the avatar's data says so.
 */
using Client.Api;
using Client.Modules;
using Engine.Motion;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>The tailor's mirror: a hero in the outfits made for them, before one is bought.</summary>
[Panel(UITYPE.UI_SkinBuyConfirm, "Game/UI/BuyConfirm/UI_SkinBuyConfirm")]
public sealed partial class UI_SkinBuyConfirm : UIBase
{
    /// <summary>
    /// Values of an outfit's Channel: the first shows the buy button, the second the event tip, and
    /// any other shows neither.
    /// </summary>
    const int Sold = 1, FromEvents = 2;
    const float FlashSeconds = 0.2f;

    int heroId, curSlelectskinId;

    /// <summary>
    /// Looked up anew on each use, so it follows curSlelectskinId; null when the table has no such
    /// outfit.
    /// </summary>
    ZOR_Data_HeroSkin? Skin => GameTables.Current.HeroSkin.GetElement(curSlelectskinId);

    /// <summary>Outfits cannot be changed faster than they are put on.</summary>
    bool isLoadModeling => heroDraw.Node.Get<FigurePlace>() is { IsLoading: true } || heroModel.Node.Get<FigurePlace>() is { IsLoading: true };

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        buyButton.Clicked = Buy;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<ResourcesUpdateEvent>(_ =>
        {
            foreach (var row in skinItem.Shown)
                row.RefreshSkinData();
            ShowPrice();
        });
        Listen<CmdUnlockSkin>(answer =>
        {
            // The celebration depends on the avatar's own data, so an answer that left the outfit
            // locked passes silently.
            if (AClientApis.myAvatar?.IsSkinUnlocked(answer.skinID) != true)
                return;
            SoundManager.Instance.PlaySE("Game/Sound/SE/goumaichenggong");
            heroDraw.Play("show", loops: false);
            heroDraw.Queue("idle", loops: true);
            GameCommon.Tell("Skin_InWardrobe", TipsType.Reward);
        });
    }

    public void SetData(int hero, int skin)
    {
        (heroId, curSlelectskinId) = (hero, skin);
        skinItem.Fill([.. DataManager.Instance.heroTeamData.GetHeroSkinList(hero)], (row, id) =>
        {
            row.SetData(id, hero, Choose);
            // Has to follow SetData, which clears the mark on the row.
            row.SetSelectState(id == skin);
        });
        ShowModels();
    }

    void Choose(int skin)
    {
        // A click is dropped, not kept for later, while either figure is loading.
        if (isLoadModeling || skin == curSlelectskinId)
            return;
        curSlelectskinId = skin;
        foreach (var row in skinItem.Shown)
            row.SetSelectState(row.skinId == skin);
        ShowModels();
    }

    void ShowModels()
    {
        ShowPrice();
        heroModel.Node.GetOrAdd<FigurePlace>().Show(heroId, curSlelectskinId);
        // Only the drawing flashes on arrival; the model appears without it.
        heroDraw.Node.GetOrAdd<FigurePlace>().Show(heroId, curSlelectskinId, drawing: true, arrived: Flash);
    }

    /// <summary>The new outfit appears out of a white flash.</summary>
    static void Flash(Figure figure) => figure.Node.Animate(FlashSeconds, way => figure.Fill = Color.White * (1 - way));

    void ShowPrice()
    {
        // Compares with false on purpose: without an avatar the result is null, and neither tip
        // nor button is shown. A true value also proves that Skin isn't null for the lines below.
        var isOffered = Skin is { } skin && AClientApis.myAvatar?.IsSkinUnlocked(skin.Id) == false;
        activityTip.Node.Active = isOffered && Skin!.Channel == FromEvents;
        buyButton.Node.Active = isOffered && Skin!.Channel == Sold;
        if (buyButton.Node.Active)
            GameCommon.SetCost(costText, Skin!.Cost, costIcon);
    }

    void Buy()
    {
        // Stops for an owned outfit, and also without an avatar, since null differs from false.
        if (Skin is not { } skin || AClientApis.myAvatar?.IsSkinUnlocked(skin.Id) != false)
            return;
        if (!GameCommon.IsMaterialEnough((ResourceType)skin.Cost.field1, skin.Cost.field2, autoBuy: true, Push))
            return;
        // The outfit can be bought without owning its hero, but the player then has to confirm
        // first.
        if (GameCommon.IsHaveHero(heroId))
            AClientApis.OnUnlockSkin(skin.Id);
        else
            GameCommon.Confirm(LanguageManager.GetValue("BuyHeroSkin_Tips01"), () => AClientApis.OnUnlockSkin(skin.Id), "CommonPrompt");
    }
}
