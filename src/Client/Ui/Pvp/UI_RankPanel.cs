using System.Globalization;
using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pvp;

/// <summary>The leaderboards, one for each thing that one can be best at.</summary>
[Panel(UITYPE.UI_RankPanel, "Game/UI/Rank/UI_RankPanel")]
public sealed partial class UI_RankPanel : UIBase
{
    const int LengthRow = 5, ArenaBracket = (int)EBracket.SaWW10000;

    readonly Dictionary<ERankType, (Toggle Tab, string Title, string Refresh)> boards = [];
    ERankType curShowType = ERankType.TotalRank;

    static int itemMaxNumber => int.TryParse(GameTables.Current.GameConfig.GetElement(LengthRow)?.Value, CultureInfo.InvariantCulture, out var length) ? length : 20;

    /// <summary>Opens with the board of the tower. For whoever opens the panel, before the first frame.</summary>
    public void OnShowTower() => curShowType = ERankType.Tower;

    public override void OnInit()
    {
        const string always = "Rank_EvenRefresh", daily = "Rank_RefreshCountdown";
        boards[ERankType.TotalRank] = (totalRankToggle, "ObjLanguageKey_-113902", daily);
        boards[ERankType.RealtimeBattle] = (realRankToggle, "ObjLanguageKey_-113880", always);
        boards[ERankType.Arena] = (pvpRankToggle, "ObjLanguageKey_-265878", always);
        boards[ERankType.Arena3v3] = (pvp3v3RankToggle, "Rank_Arena3v3", always);
        boards[ERankType.PVE] = (pveRankToggle, "HeroSpeciality_Pve", daily);
        boards[ERankType.Tower] = (towerToggle, "Rank_Tower", "");
        foreach (var (type, (tab, _, _)) in boards)
            tab.Changed = on =>
            {
                if (on && type != curShowType)
                    ChangeRankType(type);
            };
        closeButton.Clicked = Pop;
        podium.Node.Active = false;
        rankInfoButton.Clicked = static () => GameCommon.OpenIntroduction([.. new[] { "General", "Rt", "PVP", "PVE" }.Select(static board => new HelpData(
            $"{board}boardHelpTitle01", board == "General" ? "GeneralboardContent01" : $"{board}boardHelpContent01"))]);
        rankRewardButton.Clicked = () => UIManager.Instance.Open<UI_RealTimeReward>(panel =>
        {
            if (curShowType == ERankType.Arena)
                panel.ShowArenaReward();
            else
                panel.ShowRealTimeReward();
        });
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<GetRankEvent>(answer => Show(answer.rankType, answer.lRanks.Select(Rival.Of), answer.lRanks));
        Listen<CmdGet3v3Rank>(answer => Show(ERankType.Arena3v3, Rival.BestOfThree(answer.lRanks), answer.lRanks));
        Listen<NetReconnectEvent>(_ => Refresh());
        boards[curShowType].Tab.IsOn = true;
    }

    /// <summary>Asks for the list as well: a new week clears that of the duels.</summary>
    public override void Refresh()
    {
        if (curShowType == ERankType.Arena3v3)
            AClientApis.OnGet3v3Rank();
        else
            AClientApis.OnGetRank(curShowType, 1, itemMaxNumber, curShowType == ERankType.Arena ? ArenaBracket : -1);
        pvp3v3RankToggle.Node.Active = GameCommon.FunctionIsOpen(FunctionOpenType.PVP3v3);
        towerToggle.Node.Active = GameCommon.FunctionuiIsOpen(UITYPE.UI_TowerPanel) || curShowType == ERankType.Tower;
        var (_, title, refresh) = boards[curShowType];
        rankTypeText.Text = LanguageManager.GetValue(title);
        rankRewardButton.Node.Active = curShowType is ERankType.Arena or ERankType.RealtimeBattle;
        refreshTimeText.Node.Parent!.GetBelow<Image>()!.Node.Active = refresh != "";
        if (refresh == "Rank_RefreshCountdown")
        {
            // Tomorrow brings a new list.
            Countdown.Start(refreshTimeText, static () => ApiDateTime.SecondsToTomorrow, time => GameCommon.Format(refresh, time), () => After(1, Refresh));
            return;
        }

        Countdown.Stop(refreshTimeText);
        refreshTimeText.Text = refresh == "" ? "" : LanguageManager.GetValue(refresh);
    }

    void ChangeRankType(ERankType type)
    {
        boardScroll.ToStart();
        playerItem.Fill(Array.Empty<Rival>(), static (_, _) => { });
        podium.Node.Active = false;
        curShowType = type;
        Refresh();
    }

    /// <summary>A late answer for another board is not shown.</summary>
    void Show(ERankType type, IEnumerable<Rival> players, List<RankInfo> answer)
    {
        if (type != curShowType)
            return;
        var known = answer.Where(static player => player.yesterdayRank > 0).Select(static player => player.avatarID).ToHashSet();
        var ranked = players.OrderBy(static player => player.Rank).ToList();
        UI_RankItem[] steps = [first, second, third];
        podium.Node.Active = ranked.Count > 0;
        foreach (var (place, step) in steps.Index())
        {
            step.Node.GetOrAdd<Group>().Alpha = place < ranked.Count ? 1 : 0;
            if (place < ranked.Count)
                Show(step, ranked[place]);
        }

        playerItem.Fill([.. ranked.Skip(steps.Length)], Show);

        void Show(UI_RankItem row, Rival player) => row.SetData(player, type == ERankType.Arena3v3, !known.Contains(player.Id));
    }
}

/// <summary>A place on a leaderboard.</summary>
public sealed partial class UI_RankItem : LayoutScript
{
    ThreeTeams? teams;

    /// <param name="isNew">Was not there yesterday.</param>
    internal void SetData(Rival player, bool ofThree, bool isNew)
    {
        foreach (var (place, medal) in new[] { rankOneImage, rankTwoImage, rankThreeImage, rankfourImage }.Index())
            medal.Node.Active = place == Math.Min(player.Rank, 4) - 1;
        rankingText.Text = GameCommon.Count(player.Rank);
        heroItem.SetData(player.Head, 1, player.Level, player.Name, 1, player.Frame);
        newImage.Node.Active = isNew;
        headGrop.Active = !ofThree;
        if (ofThree)
            (teams ??= threeHeroGroup.New()).RestoreTeamHero();
        teams?.Node.Active = ofThree;
        battleValueText.Text = GameCommon.Count(ofThree ? teams!.Cards.Zip(player.Teams).Sum(static team => TeamCards.Show(team.First, team.Second)) : TeamCards.Show(oneHeroItem, player.Teams[0]));
    }
}
