/*
 * Shows one page of the explore grid at a time, with the selected cell, its details in isle and
 * the crews at work. OnInit picks the page through ChoosePage, ShowPage builds its cells, and
 * events and a timer then renew only crews and counts. Whoever wants another page sets curPage and
 * openGridId before calling ShowPage. The cell selected last and the cell won last are stored in
 * the player's preferences, so they outlast the panel.
 */
using Client.Api;
using Client.Modules;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>The Misty Isles: pages of cells that are uncovered fight by fight, and where crews gather what they find.</summary>
[Panel(UITYPE.UI_ExploreGrid, "Game/UI/ExplreGrid/UI_ExploreGrid")]
public sealed partial class UI_ExploreGrid : UIBase
{
    const int Row = 10;
    const float CellWidth = 134, CellHeight = 116, Margin = 190, MistPause = 0.5f, BetweenMists = 0.08f;

    /// <summary>
    /// By cell ID, and only for the page on show; ShowPage empties and refills it.
    /// </summary>
    readonly Dictionary<int, UI_GridItem> cells = [];
    UI_GridItem? selected;
    /// <summary>
    /// Pages count from 1. openGridId is the cell that ShowPage shall select; -1 leaves the choice
    /// to ShowPage.
    /// </summary>
    int curPage = 1, maxPage = 1, openGridId = -1;
    /// <summary>
    /// The deepest open page has a cell within reach. Only ChoosePage sets this, and ShowCounts
    /// uses it for the hint.
    /// </summary>
    bool hasMist;

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    /// <summary>The cell that the player looked at last; -1 for none.</summary>
    public static int LastSelectGrid
    {
        get => PlayerPrefsManager.GetAvatarInt("LastSelectGridKey", -1);
        set => PlayerPrefsManager.SetAvatarInt("LastSelectGridKey", value);
    }

    /// <summary>The cell that was won last, until the player has seen the mist go.</summary>
    public static int LastBattleGrid
    {
        get => PlayerPrefsManager.GetAvatarInt("LastBattleGridKey", -1);
        set => PlayerPrefsManager.SetAvatarInt("LastBattleGridKey", value);
    }

    static int LastPage => GameTables.Current.ExploreData.Max(static cell => cell.y);

    public override void OnInit()
    {
        AClientApis.OnDisableTrigger(ETriggers.UnlockResourceGridAndNotEntry);
        isle.Panel = this;
        closeButton.Clicked = () =>
        {
            GameCommon.OpenApplicationInNews();
            Pop();
        };
        guideButton.Clicked = Explain;
        leftPageButton.Clicked = () => Turn(-1);
        rightPageButton.Clicked = () => Turn(1);
        addExplorePointButton.Clicked = static () => GameCommon.AskToPay(
            GameCommon.Format("ExploreGrid_BuyPoint", 1, InitValueDefs.ExplorePointBuyCount), ResourceType.RefreshTicket, 1, static () => AClientApis.OnBuyExplorePoint(1));
        foreach (var slot in exploreGridInfos)
            slot.Clicked = MoveTo;
        // Must come before the first ShowPage, which relies on curPage and maxPage.
        ChoosePage();
    }

    public override void OnShow()
    {
        base.OnShow();
        PlayMusic("MistyIsles");
        Listen<ExploreUpdateInformEvent>(_ => ShowCrews());
        Listen<ExploreGatherResourceEvent>(answer =>
        {
            if (answer.lResources.Count > 0)
                UIManager.Instance.Open<UI_GetAwardProcessors>(award => award.ShowPanel(answer.lResources));
            ShowCrews();
        });
        Listen<AbondonGatherEvent>(_ => ShowCrews());
        Listen<ResourcesUpdateEvent>(_ =>
        {
            ShowCounts();
            ShowCrews();
        });
        // The wait for the next explore point runs on between events, so the text needs its own
        // beat.
        EverySecond(ShowCounts);
    }

    public override void Refresh()
    {
        ShowPage();
        ShowCrews();
        ShowCounts();
        // The key only marks that the help was shown once; later visits skip it.
        if (PlayerPrefsManager.HasAvatarKey("ExploreGrid"))
            return;
        PlayerPrefsManager.SetAvatarInt("ExploreGrid", 1);
        Explain();
    }

    static void Explain() => GameCommon.OpenIntroduction("MistHelp", 3);

    /// <summary>The deepest page that is open, unless the player looked at another one last. Who has just opened a page sees it.</summary>
    void ChoosePage()
    {
        var tables = GameTables.Current.ExploreData;
        // Counting stops at the first closed page, so an open one behind it is not reached. Page 1
        // has to be open, since Last needs an element.
        maxPage = Enumerable.Range(1, LastPage).TakeWhile(Avatar.ExploreCanEnterPage).Last();
        hasMist = tables.Any(cell => cell.y == maxPage && Avatar.CanExplore(cell));
        (curPage, openGridId) = (maxPage, -1);
        // With maxPage 3 and the last win on page 2, both stored cells are forgotten and page 3 is
        // shown. Otherwise the cell selected last decides, if its page is open.
        if (tables.GetElement(LastBattleGrid) is { } won && won.y < maxPage)
            LastSelectGrid = LastBattleGrid = -1;
        else if (tables.GetElement(LastSelectGrid) is { } last && last.y <= maxPage)
            (curPage, openGridId) = (last.y, last.ID);
    }

    void Turn(int way)
    {
        // The first refusal is for the end of the table, the second for a page that exists but is
        // still closed. Going back from page 1 does nothing.
        if (way > 0 && curPage >= LastPage)
            GameCommon.Refuse("ExploreGrid_Error02");
        else if (way > 0 && curPage >= maxPage)
            GameCommon.Refuse("ExploreGrid_Error04");
        else if (curPage + way >= 1)
        {
            curPage += way;
            openGridId = -1;
            ShowPage();
        }
    }

    void ShowPage()
    {
        var page = GameTables.Current.ExploreData.Where(cell => cell.y == curPage).ToList();
        // Remembered now, because selected is cleared below and the scrolling at the end depends
        // on it.
        var before = selected?.GridId;
        // Rounds up: 40 cells make 4 lines, 41 make 5.
        var lines = (page.Count + Row - 1) / Row;
        gridRoot.Node.Rect!.SizeDelta = new(Row * CellWidth, lines * CellHeight);
        // The margin is added once across and twice down: 5 lines give a grid of 1340 by 580 and a
        // target of 1530 by 960.
        target.Rect!.SizeDelta = new(Row * CellWidth + Margin, lines * CellHeight + 2 * Margin);
        cells.Clear();
        gridItem.Fill(page, (item, cell) =>
        {
            cells[cell.ID] = item;
            item.Clicked = Select;
            item.SetData(cell, StateOf(cell));
        });
        // Item.SetData leaves the boats alone, and MarkCrews goes through cells, so this follows
        // the filling.
        MarkCrews(Harvest.Running);
        depthText.Text = GameCommon.Format("Mist_Depth", curPage);
        leftPageButton.Node.IsGrey = curPage <= 1;
        rightPageButton.Node.IsGrey = curPage >= maxPage;
        // Compares the states of neighbouring cells, so all of them must be filled in by now.
        Uncover();
        selected = null;
        // The cell asked for comes first, then the first within reach, then the first of the page;
        // null only for a page without cells.
        var first = cells.GetValueOrDefault(openGridId) ?? cells.Values.FirstOrDefault(static cell => cell.gridState == GridState.CanExplored) ?? cells.Values.FirstOrDefault();

        if (first is null)
            return;

        // The cells stand at their places from the first picture on.
        Stage.Layout.Run();
        // Select copies the cell's world position to the marker, which would be wrong before the
        // layout has run.
        Select(first);

        // Whoever has looked on from the same cell goes on looking there.
        if (first.GridId != before)
            dragMap.SetTargetPos(first.Node);
    }

    static GridState StateOf(ZOR_Data_ExploreData cell) =>
        Avatar.IsExplored(cell.ID) ? GridState.HaveExplored : Avatar.CanExplore(cell) ? GridState.CanExplored : GridState.CanNotExplored;

    /// <summary>Around the cell that was won last the mist goes away, one place after the other. What could be seen before stays in sight.</summary>
    void Uncover()
    {
        // A win on another page stays stored until that page is shown.
        if (!cells.TryGetValue(LastBattleGrid, out var won))
            return;
        LastBattleGrid = -1;
        // Fresh is a neighbour within reach whose start is 0 and that touches no other won cell.
        // If cells 12 and 13 are both won and share a neighbour, winning 13 after 12 does not
        // uncover it again. Neighbours that are not on this page drop out.
        var fresh = ExploreCells.Around(won.GridId).Select(cells.GetValueOrDefault).OfType<UI_GridItem>().Where(cell => cell.gridState == GridState.CanExplored
            && cell.exporeData.start == 0 && !ExploreCells.Around(cell.GridId).Any(id => id != won.GridId && cells.GetValueOrDefault(id)?.gridState == GridState.HaveExplored)).ToList();
        if (fresh.Count == 0)
            return;
        After(MistPause, () => Stage.PlaySound("mist"));
        // The first cell begins with the sound after 0.5 seconds, the second after 0.58, the third
        // after 0.66.
        foreach (var (place, cell) in fresh.Index())
            cell.Clear(MistPause + place * BetweenMists);
    }

    void Select(UI_GridItem cell)
    {
        selected?.SetSelectState(false);
        selected = cell;
        // Keeping openGridId in step lets the next ShowPage return to this cell.
        openGridId = LastSelectGrid = cell.GridId;
        cell.SetSelectState(true);
        selectMarker.Node.Active = true;
        selectMarker.Node.WorldPosition = cell.Node.WorldPosition;
        isle.Show(cell.exporeData, cell.gridState);
        // A cell in the mist can be selected and looked at, but its click is not reported.
        if (cell.gridState != GridState.CanNotExplored)
            AClientApis.OnExploreClick(cell.GridId);
    }

    /// <summary>Goes to a cell, wherever it is.</summary>
    void MoveTo(int id)
    {
        // An unknown cell or a closed page is passed over without a message.
        if (GameTables.Current.ExploreData.GetElement(id) is not { } cell || !Avatar.ExploreCanEnterPage(cell.y))
            return;
        if (cell.y != curPage)
        {
            (curPage, openGridId) = (cell.y, id);
            // ShowPage selects the cell through openGridId and scrolls there itself.
            ShowPage();
            return;
        }

        Select(cells[id]);
        dragMap.Move(cells[id].Node);
    }

    void ShowCrews()
    {
        var running = Harvest.Running;
        // Places beyond the running crews get null. With two crews allowed, places 0 and 1 are
        // unlocked.
        foreach (var (place, slot) in exploreGridInfos.Index())
            slot.SetData(running.ElementAtOrDefault(place), place < Avatar.vipData.maxExploreGatherCount);
        MarkCrews(running);
        if (selected is not null)
            isle.Show(selected.exporeData, selected.gridState);
    }

    /// <summary>A boat lies where somebody of the player's is at work.</summary>
    void MarkCrews(List<ExploreInfo> running)
    {
        // Goes through all cells, so boats of crews that have left vanish too; crews on other
        // pages match nothing.
        foreach (var (id, cell) in cells)
            cell.crewImage.Node.Active = running.Exists(place => place.dataID == id);
    }

    void ShowCounts()
    {
        surplusBattleCountText.Text = FormattableString.Invariant($"{LanguageManager.GetValue("ObjLanguageKey_115256")}{Math.Max(Avatar.DailyExploreChallengeLastCount, 0)}/{Avatar.vipData.dailyExplorePvpCount}");
        explorePointsText.Text = GameCommon.Format("ExploreGrid_PointInfo", Avatar.ExplorePoint, Avatar.MaxExplorePoint);
        // No countdown when the points are full or no seconds are left.
        var isWaiting = Avatar.ExplorePoint < Avatar.MaxExplorePoint && Avatar.LastRestoreExplorePointSeconds > 0;
        explorePointUpdateText.Text = isWaiting ? GameCommon.GetTimeString(Avatar.LastRestoreExplorePointSeconds) : "";
        addExplorePointButton.Node.Active = Avatar.ExplorePoint < 1;
        // The first match wins: a full harvest is named before a landing, even if points are left,
        // and a free crew only when there is nowhere to land.
        nextStepText.Text = LanguageManager.GetValue(
            Harvest.Running.Exists(static place => Harvest.Of(place).IsFull) ? "Mist_NextClaim"
            : Avatar.ExplorePoint > 0 && hasMist ? "Mist_NextLand"
            : Harvest.Running.Count < Avatar.vipData.maxExploreGatherCount ? "Mist_NextCrew" : "Mist_NextRest");
    }
}
