using Client.Modules;
using Client.Modules.Pvp;
using Client.Ui.Pve;
using Client.Ui.Pvp;
using Client.Ui.Tasks;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>Something that a new level of the captain has opened, and the way there.</summary>
public sealed partial class LevelOpening : LayoutScript
{
    static readonly Dictionary<FunctionOpenType, Action> Screens = new()
    {
        [FunctionOpenType.Friends] = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_Friend),
        [FunctionOpenType.Chat] = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_ChatSystem),
        [FunctionOpenType.WeeklyTasksReward] = static () => UIManager.Instance.Open<UI_DailyTaskProgress>(static panel => panel.ChangeToggleState(UI_DailyTaskProgress.TaskEnum.WeeklyTask)),
        [FunctionOpenType.PVP3v3] = static () =>
        {
            PvpProcessors.lastOpenPvpBattleType = PvpBattleType.ThreeBattle;
            UIManager.Instance.OpenUIWindow(UITYPE.UI_PvpMain);
        },
    };

    public ZOR_Data_ExpData? Row { get; private set; }

    /// <param name="leave">Closes what it is shown on.</param>
    public void Show(ZOR_Data_ExpData row, Action leave)
    {
        Row = row;
        GameCommon.SetSprite(functionImage, row.AtlasName);
        newFunctionTitle.Text = LanguageManager.GetValue(row.NewFunctionTitle);
        newFunctionIntroduce.Text = LanguageManager.GetValue(row.NewFunctionIntroduce);
        var way = WayTo(row.id);

        // The guide leads there by itself.
        visitButton.Node.Active = way is not null && !NewPlayerGuideManager.Instance.isGuideOpen;
        visitButton.Clicked = () =>
        {
            leave();
            NewPlayerGuideManager.Instance.SkipLevelGuide(row.id);
            if (SceneManager.Instance.IsBattleScene())
                SceneManager.Instance.LeaveBattleFor(way!);
            else
                way!();
        };
    }

    /// <summary>A building that opens with the level, or else a screen.</summary>
    static Action? WayTo(int level)
    {
        if (GameTables.Current.Building.Where(building => building.MinPlayerLevel == level).ToList() is { Count: > 0 } opened)
            return () =>
            {
                // Of two the later one is the greater news: the Tower, not the forge, unless it is shut for now.
                var buildings = opened.Select(static building => DataManager.Instance.buildData.GetBuildingScript(building.ID)).OfType<UI_BuildingItem>().ToList();
                (buildings.FindLast(static building => !building.IsShut) ?? buildings.LastOrDefault())?.Visit();
            };
        return Screens.FirstOrDefault(screen => GameCommon.GetFunctionOpenLevel(screen.Key) == level).Value;
    }
}
