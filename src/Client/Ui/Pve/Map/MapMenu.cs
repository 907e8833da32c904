using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

/// <summary>The player's own things at hand while they travel, and the gift for staying.</summary>
public sealed partial class MapMenu : LayoutScript
{
    bool hasArrived;

    /// <summary>The panel that steps back for them.</summary>
    public UIBase Panel { get; set; } = null!;

    protected override void Created()
    {
        onButtonGroup.Clicked = menu.Toggle;
        menu.Opening = isOpen => onlineGifObject.HasRoom = isOpen;
        menu.Moved = share =>
        {
            buttonsGroupBack.Scale = new(share, 1, 1);
            groupArrow.Node.Scale = new(share < 0.5f ? -1 : 1, 1, 1);
            foldedNews.Active = share <= 0;
        };
        Opens(tradeUnionButton, UITYPE.UI_TradeUnion, FunctionOpenType.Guild);
        Opens(heroTeamButton, UITYPE.UI_HeroTeam);
        Opens(friendButton, UITYPE.UI_DailyTask);
        Opens(backPackButton, UITYPE.UI_BackPack);
        Opens(forgingButton, UITYPE.UI_Forging, FunctionOpenType.Forging);
        Opens(generalShopButton, UITYPE.UI_GeneralShop);
        menu.FoldAtOnce();
    }

    /// <summary>The menu comes out of its arrow when the map is first shown. Later it stays as the player left it.</summary>
    public void Arrive()
    {
        if (!hasArrived)
            After(0.1f, () =>
            {
                hasArrived = true;
                menu.Unfold();
            });
    }

    public void Refresh()
    {
        onlineGifObject.Refresh();
        GameCommon.ShowOpening(forgingButton, FunctionOpenType.Forging);
        GameCommon.ShowOpening(tradeUnionButton, FunctionOpenType.Guild);
    }

    void Opens(Button button, UITYPE screen, FunctionOpenType? needs = null) => button.Clicked = () =>
    {
        if (needs is { } function && !GameCommon.FunctionIsOpen(function, isShowTips: true))
            return;
        Panel.Push();
        UIManager.Instance.OpenUIWindow(screen, isRepeat: true); // the player may have come from there
    };
}
