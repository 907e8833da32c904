using Client.Api;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Dialogs;

/// <summary>News with a hero, and a button that leads to where it happens.</summary>
[Panel(UITYPE.UI_ApplicationInNews, "Game/UI/LoginAward/UI_ApplicationInNews", Back = 2)]
public sealed partial class UI_ApplicationInNews : UIBase
{
    ZOR_Data_Messages? messageData;

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        gobutton.Clicked = Go;
    }

    public void SetData(int message)
    {
        if (GameTables.Current.Messages.GetElement(message) is not { } row)
            return;
        messageData = row;
        var hero = HeroOf(row);
        titleText.Text = GameCommon.GetTaleText(row.title);
        descText.Text = GameCommon.Format(row.desc, GameTables.Current.HeroBase.GetElement(hero) is { } guest ? LanguageManager.GetValue(guest.NameKey) : "");
        gobutton.Node.Active = !TABLE.IsInvalid(row.UIType) && row.UIType != 0;
        ShowHero(hero);
    }

    /// <summary>The festival's guest, the hero that the message names, or the one who can be tried at present.</summary>
    static int HeroOf(ZOR_Data_Messages row)
    {
        if (row.ID == (int)ETriggers.MonthlyThirdMonday)
            return AClientApis.myAvatar?.ServerCouponHeroID ?? 0;
        if (!TABLE.IsInvalid(row.HeroID))
            return row.HeroID;
        return TABLE.IsInvalid(row.TrailHeroType)
            ? 0
            : GameTables.Current.TrailHero.FirstOrDefault(t => t.month == ApiDateTime.TwoWeekIndex1to12 && t.type == row.TrailHeroType)?.heroID ?? 0;
    }

    /// <summary>A moving figure, or the picture where there is none.</summary>
    void ShowHero(int id)
    {
        var hero = GameTables.Current.HeroBase.GetElement(id);
        var figure = string.IsNullOrEmpty(hero?.DrawModelResource) ? null : UIManager.Instance.Assets.GetFigure(hero.DrawModelResource);
        heroObejct.Data = figure;
        heroObejct.Node.Active = figure is not null;
        if (hero?.DrawModelScale is { } scale)
            heroObejct.Node.Scale = new(scale.field1, scale.field2, scale.field3);
        stand.Active = hero is not null;
        heroHeadImage.Node.Active = figure is null && hero is not null;
        if (figure is null && hero is not null)
            GameCommon.SetSprite(heroHeadImage, hero.BustResourcePath, hero.BustResource);
    }

    void Go()
    {
        if (messageData is null or { UIType: (int)UITYPE.UI_ApplicationInNews })
            return;
        var target = (UITYPE)messageData.UIType;
        if (target == UITYPE.UI_Recharge)
            GameCommon.CommonOpenVipRecharge();
        else if (GameCommon.FunctionuiIsOpen(target, isShowTips: true) && GameCommon.OpenScreen(target, messageData.UITypeParameter))
            CloseUI();
    }
}
