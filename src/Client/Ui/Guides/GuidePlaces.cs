using Client.Battle.Results;
using Client.Ui.Formation;
using Client.Ui.Hero;
using Client.Ui.Pve;
using Client.Ui.Shop.Draw;
using Client.Ui.Tasks;
using Engine.Scene;

namespace Client.Ui.Guides;

/// <summary>What the guide points at on screens that need not know of it, under the ids that the steps name.</summary>
static class GuidePlaces
{
    /// <summary>On the map, the stage to play.</summary>
    public const int NextStage = 2102;

    /// <summary>A boat that the player may choose.</summary>
    public const int Boat = 2114;

    /// <summary>A tale that a hero may be given.</summary>
    public const int Tale = 2133;

    /// <summary>Puts on whatever a hero can wear.</summary>
    public const int WearAll = 2135;

    public static Node? Find(int id) => id switch
    {
        2101 => On<UI_PveMainMap>()?.closeButton.Node,
        NextStage => On<UI_PveMainMap>()?.world.mStageMapList.FirstOrDefault(static call => call.Node.ActiveInTree)?.Node,
        2103 => On<UI_PveMainMap>()?.stages.enterBattleButton.Node,
        2104 => On<UI_ForMationProcessors>() is { IsForAdventure: true } team ? team.battleButton.Node : null,
        2105 => On<UI_BattleWin>() is { } win ? (NewPlayerGuideManager.Instance.HasGoal || !win.nextshutButton.Node.Active ? win.buttonClose : win.nextshutButton).Node
            : On<UI_BattleFail>()?.buttonClose.Node,

        2111 => On<UI_LuckyDrawProcessors>()?.srbutton.Node,
        2112 => On<UI_LuckyDrawProcessors>()?.diamondOneButton.Node,
        Boat => On<UI_LuckyDrawProcessors>()?.NextCard?.Node,
        2113 => On<UI_LuckyDrawProcessors>()?.closeButton.Node,

        2121 => Menu(static city => city.friendButton.Node),
        2122 => On<UI_DailyTaskProgress>()?.Node.AllBelow<DailyTaskPrefab>(inactiveToo: false).FirstOrDefault(static task => task.completedBN.Node.ActiveInTree)?.completedBN.Node,
        2123 => On<UI_DailyTaskProgress>()?.closeButton.Node,
        2124 => On<UI_CityMainProcessors>()?.chatSystemButton.Node,

        2131 => Menu(static city => city.heroTeamButton.Node),
        2132 => On<UI_HeroInfo>()?.usePotionButton.Node,
        Tale => On<UI_HeroExpProcessor>()?.Node.AllBelow<UI_HeroExpItem>(inactiveToo: false).FirstOrDefault()?.item.Node,
        2134 => On<UI_HeroExpProcessor>()?.closeButton.Node,
        WearAll => On<UI_HeroInfo>()?.EquipContent.onekeyEquipButton.Node,
        _ => null,
    };

    static T? On<T>() where T : UIBase => UIManager.Instance.GetShown<T>();

    /// <summary>While the menu of the city is folded, the arrow that unfolds it.</summary>
    static Node? Menu(Func<UI_CityMainProcessors, Node> button) => On<UI_CityMainProcessors>() is not { } city ? null
        : city.menu.IsFolded ? city.onButtonGroup.Node : button(city);
}
