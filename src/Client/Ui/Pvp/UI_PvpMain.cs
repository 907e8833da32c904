using Client.Api;
using Client.Modules.Pvp;
using Engine.Scene;
using Engine.Ui;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>The arena: who stands near the player, who stands first, and what has happened lately, for one team and for three.</summary>
[Panel(UITYPE.UI_PvpMain, "Game/UI/PvpMain/UI_PvpMain", Back = 2, Bar = PanelBar.Standard)]
public sealed partial class UI_PvpMain : UIBase
{
    const int ColdTimePrice = InitValueDefs.ArenaRestPrice;
    const int Best = 10;

    readonly List<(Toggle Tab, PvpShowType Page, Node Node)> pages = [];
    UI_PvpPlayerItem? myRankItem;

    /// <summary>Where the player stood when the page on show was asked for.</summary>
    int myRank;

    /// <summary>How many places the last fight has won, until the list has shown it.</summary>
    int climbed;

    static AAvatarClient Avatar => AClientApis.myAvatar!;
    static bool MayEndRest => Avatar.vipData.disablePvpTimer != 0;

    public PvpBattleType curBattleType { get; private set; } = PvpBattleType.OneBattle;

    /// <summary>The page on show; whoever opens the panel may choose it before the first frame.</summary>
    public PvpShowType curShowType { get; set; } = PvpShowType.Challenge;

    bool IsTrio => curBattleType == PvpBattleType.ThreeBattle;
    int Rank => IsTrio ? Avatar.Arena3V3Rank : Avatar.BracketRank;

    /// <summary>The best of the highest bracket see each other among their opponents.</summary>
    static bool IsAmongBest => Avatar is { Bracket: EBracket.SaWW10000, BracketRank: <= Best };

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        infoButton.Clicked = static () => GameCommon.OpenIntroduction(
            [new("PVPHelpTitle01", "PVPHelpContent01"), new("PVPHelpTitle02", "PVPHelpContent02"), new("PVPboard3vs3HelpTitle01", "PVPboard3vs3HelpContent01")]);
        buybattleCountButton.Clicked = ClearBattleCdTime;
        TopTenButton.Clicked = () => Show(PvpShowType.Fierce);
        shopButton.Clicked = static () => GameCommon.OpenShop(ERandomShopType.ArenaShop);
        currencyvalueText.Text = GameCommon.Count(ColdTimePrice);

        pages.AddRange([
            (SearchTargetToggle, PvpShowType.Challenge, dekaronPanel), (bracketTopTenToggle, PvpShowType.Fierce, dekaronPanel),
            (battleLogToggle, PvpShowType.Log, playBackPanel), (topVideosToggle, PvpShowType.TopVideos, topVideosPanel),
        ]);
        foreach (var (tab, page, _) in pages)
            tab.Changed = on =>
            {
                if (on && page != curShowType)
                    Show(page);
            };
        oneBattleToggle.Changed = on => Change(on, PvpBattleType.OneBattle);
        threeBattleToggle.Changed = on => Change(on, PvpBattleType.ThreeBattle);
        AClientApis.OnDisableTrigger(ETriggers.UnlockPVPAndNotEntry);
    }

    public override void OnShow()
    {
        base.OnShow();

        // What was asked before the link was lost may never be answered.
        Listen<NetReconnectEvent>(_ => RequestData());
        PlayMusic("newpvemusic");
        Listen<SelectArenaListEvent>(answer => ShowRivals(PvpShowType.Challenge, PvpBattleType.OneBattle, answer.lArenaInfo.Select(Rival.Of)));
        Listen<CmdGet3v3ForChallenge>(answer => ShowRivals(PvpShowType.Challenge, PvpBattleType.ThreeBattle, answer.lCells.Select(Rival.Of)));
        Listen<GetRankEvent>(answer =>
        {
            if (answer.rankType == ERankType.Arena)
                ShowRivals(PvpShowType.Fierce, PvpBattleType.OneBattle, answer.lRanks.Select(Rival.Of));
        });
        Listen<CmdGet3v3Rank>(answer => ShowRivals(PvpShowType.Fierce, PvpBattleType.ThreeBattle, Rival.BestOfThree(answer.lRanks)));
        Listen<ArenaLogEvent>(answer => ShowLogs(PvpBattleType.OneBattle, answer.lLogs, static (row, log) => row.SetData(log)));
        Listen<Get3V3Logs>(answer => ShowLogs(PvpBattleType.ThreeBattle, answer.cells, static (row, log) => row.SetData(log)));
        Listen<CmdGetBracketTopLogs>(answer => ShowTopFights(answer.lLogs));
        Listen<ArenaChallengeEvent>(answer =>
        {
            // Somebody else has the place now.
            if (answer.answer.eResult == GCArenaChallengeResult.EResult.SystemError)
                RequestData();
        });
        Listen<CmdChallenge3v3Begin>(answer =>
        {
            if (answer.eResult == GCChallenge3v3BeginResult.EResult.RankChanged)
                RequestData();
        });
        Listen<ResourcesUpdateEvent>(_ => RefreshStanding());

        climbed = IsTrio || PvpProcessors.lastBraketLevel != Avatar.Bracket ? 0 : Math.Max(PvpProcessors.lastBracketRank - Avatar.BracketRank, 0);
        PvpProcessors.Remember();
        if (PvpProcessors.lastOpenPvpBattleType == PvpBattleType.ThreeBattle)
        {
            curBattleType = PvpBattleType.ThreeBattle;
            threeBattleToggle.IsOn = true;
        }

        PvpProcessors.lastOpenPvpBattleType = PvpBattleType.OneBattle;
        Turn(curShowType);
    }

    public override void Refresh()
    {
        threeBattleToggle.Node.Active = GameCommon.FunctionIsOpen(FunctionOpenType.PVP3v3);
        (bracketImage.Node.Active, bracket3v3Image.Node.Active) = (!IsTrio, IsTrio);
        GameCommon.SetSprite(bracketImage, GameCommon.GetPvpBrackeIamge(Avatar.Bracket));
        bracketNameText.Text = IsTrio ? LanguageManager.GetValue("Arena_Three") : GameCommon.GetPvpBrackeName(Avatar.Bracket);
        breakTipsText.Node.Active = !IsTrio;
        breakTipsText.Text = LanguageManager.GetValue(Avatar is { Bracket: EBracket.SaWW10000, BracketRank: 1 } ? "Arena_First" : "Arena_Rise");
        topVideosToggle.Node.Active = !IsTrio;
        bracketTopTenToggle.Node.Active = IsTrio || !IsAmongBest;
        RefreshCount();
        RequestData();
    }

    void Change(bool on, PvpBattleType type)
    {
        if (!on || type == curBattleType)
            return;
        curBattleType = type;
        Show(IsTrio && curShowType == PvpShowType.TopVideos ? PvpShowType.Challenge : curShowType);
    }

    void Show(PvpShowType page)
    {
        playerItem.Fill<Rival?>([], static (_, _) => { });
        Turn(page);
        Refresh();
    }

    void Turn(PvpShowType page)
    {
        curShowType = page == PvpShowType.None ? PvpShowType.Challenge : page;
        var shown = pages.Find(entry => entry.Page == curShowType);
        shown.Tab.IsOn = true;
        foreach (var (_, _, node) in pages)
            node.Active = node == shown.Node;
        noBattleLogText.Node.Active = topvideosNotLogText.Node.Active = false;
    }

    /// <summary>Every page is as fresh as its last tap.</summary>
    void RequestData()
    {
        myRank = Rank;
        switch (curShowType, curBattleType)
        {
            case (PvpShowType.Challenge, PvpBattleType.OneBattle):
                AClientApis.OnSelectArenaListForChallenge();
                break;
            case (PvpShowType.Challenge, _):
                AClientApis.OnGet3v3ForChallenge();
                break;
            case (PvpShowType.Fierce, PvpBattleType.OneBattle):
                AClientApis.OnGetRank(ERankType.Arena, 1, Best, (int)Avatar.Bracket);
                break;
            case (PvpShowType.Fierce, _):
                AClientApis.OnGet3v3Rank();
                break;
            case (PvpShowType.Log, PvpBattleType.OneBattle):
                AClientApis.OnArenaLog();
                break;
            case (PvpShowType.Log, _):
                AClientApis.OnGet3V3Logs();
                break;
            case (PvpShowType.TopVideos, _):
                AClientApis.OnGetBracketTopLogs();
                break;
        }
    }

    /// <summary>The player stands among the others, or behind them when the list ends before.</summary>
    void ShowRivals(PvpShowType page, PvpBattleType type, IEnumerable<Rival> rivals)
    {
        if (page != curShowType || type != curBattleType)
            return;
        List<Rival?> rows = [.. rivals.Where(static rival => rival.Id != Avatar.AvatarID).OrderBy(static rival => rival.Rank)];
        var own = rows.FindIndex(rival => rival!.Rank > Rank);
        rows.Insert(own = own < 0 ? rows.Count : own, null);
        var isNew = !playerItem.Shown.Any();
        playerItem.Fill(rows, (row, rival) =>
        {
            if (rival is null)
                (myRankItem = row).SetMyData(curBattleType);
            else
                row.SetData(rival, curBattleType);
        });
        if (isNew || climbed > 0)
            Arrive([.. playerItem.Shown], own);
        NewPlayerGuideManager.Instance.Tell(IsTrio ? PlayerGuideType.Pvp3v3SyncMessageComplete : PlayerGuideType.PvpSyncMessageComplete);
    }

    /// <summary>Rows come in from the right. After a victory the player's jumps to its new place, and the others make room.</summary>
    void Arrive(List<UI_PvpPlayerItem> rows, int own)
    {
        const float distance = 40, pause = 0.05f, seconds = 0.25f, jumpPause = 0.3f, jumpSeconds = 0.35f;
        dekaronScrollRect.Position = new(0, 1 - (own + 1f) / rows.Count);
        var (jump, height) = (Math.Min(climbed, rows.Count - 1 - own), rows.Count > 1 ? rows[0].Node.Position.Y - rows[1].Node.Position.Y : 0);
        foreach (var (place, row) in rows.Index())
            if (jump == 0)
                row.Come(new(distance, 0), seconds, pause * place);
            else if (place >= own && place <= own + jump)
                row.Come(new(0, place == own ? -jump * height : height), jumpSeconds, jumpPause);
        climbed = 0;
    }

    void ShowLogs<T>(PvpBattleType type, List<T> logs, Action<UI_PvpBattleLogItem, T> show)
    {
        if (curShowType != PvpShowType.Log || type != curBattleType)
            return;
        noBattleLogText.Node.Active = logs.Count == 0;
        playerLogItem.Fill([.. Enumerable.Reverse(logs)], show);
    }

    void ShowTopFights(List<PktAreneLog> logs)
    {
        topvideosNotLogText.Node.Active = logs.Count == 0;
        topVideosLogItem.Fill([.. Enumerable.Reverse(logs)], static (row, log) => row.SetData(log));
    }

    /// <summary>Whoever loses or wins a place has other opponents, and another fight to look back on.</summary>
    void RefreshStanding()
    {
        RefreshCount();
        if (myRank == Rank)
            return;
        myRankItem?.SetMyData(curBattleType);
        Refresh();
    }

    /// <summary>What is left for today, and how long the team still rests.</summary>
    void RefreshCount()
    {
        var vip = Avatar.vipData;
        var (left, most) = IsTrio ? (vip.ThreePVPChallenage - Avatar.Arena3V3ChallengeCount, vip.ThreePVPChallenage) : (Avatar.ArenaDailyLastChallengeCount, vip.pvpReplay);
        remainingNumber.Text = $"{GameCommon.Count(left)}/{GameCommon.Count(most)}";
        var isResting = !IsTrio && left > 0 && Avatar.ArenaChallengeColdTime > 0;
        buybattleCountButton.Node.Active = isResting;
        buybattleCountButton.Node.IsGrey = !MayEndRest;
        if (isResting)
        {
            Countdown.Start(coolingTimeText, static () => Avatar.ArenaChallengeColdTime, static time => LanguageManager.GetValue("CommonCoolDown") + time, RefreshCount);
            return;
        }

        Countdown.Stop(coolingTimeText);
        coolingTimeText.Text = LanguageManager.GetValue(left > 0 ? "Arena_Ready" : "Arena_Tomorrow");
    }

    void ClearBattleCdTime()
    {
        if (Avatar.ArenaChallengeColdTime < 1)
            return;
        if (MayEndRest)
            GameCommon.AskToPay(GameCommon.Format("PVP_BuyClearBattleCD", ColdTimePrice), ResourceType.Diamonds, ColdTimePrice, AClientApis.OnClearArenaColdTime);
        else
            GameCommon.Confirm(LanguageManager.GetValue("Arena_RestVipLevel"), GameCommon.CommonOpenVipLevels);
    }
}
