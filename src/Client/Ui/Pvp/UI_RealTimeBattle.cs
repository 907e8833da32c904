/*
 * Runs the lobby of the live duels. OnInit wires tabs and buttons, OnShow subscribes to server
 * answers and settles the mode, and Refresh redraws team, standing, rewards and tabs. The mode is
 * kept in Player.patternType, in the shared player data, while realTimeState holds whether the
 * hours for real players are open. DuelSearch does the waiting: Seek checks hours, daily count and
 * team before it calls Begin, Update advances it, and enqueue events reach it through Hear.
 * RefreshMatchingPanel has to run before Seek, because it loads the team that Seek examines.
 */
using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Engine.Motion;
using Engine.Scene;
using Shared.Model;
using Shared.Net;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>The stage of the live duels: the player's team under the lights, and the search for somebody to fight.</summary>
[Panel(UITYPE.UI_RealTimeBattle, "Game/UI/RealTimeBattle/UI_RealTimeBattle", Back = 2)]
public sealed partial class UI_RealTimeBattle : UIBase
{
    /// <summary>
    /// Width of one place in the row of heroes. RefreshMatchingPanel moves the row right by half of
    /// it for each free place: two free places give 2 * 118 / 2 = 118, which keeps the heroes that
    /// are shown in the middle.
    /// </summary>
    const float PlaceWidth = 118;

    DuelSearch search = null!;
    /// <summary>
    /// Null until RefreshMatchingPanel has loaded it, and replaced at each later call.
    /// </summary>
    Formation.Formation team = null!;
    /// <summary>
    /// The endless pulse of the lineup button, kept so that Invite can end it before it starts
    /// another.
    /// </summary>
    Tween? pulse;
    bool realTimeState;

    static AAvatarClient Avatar => AClientApis.myAvatar!;
    static PlayerData Player => DataManager.Instance.platerData;

    public override void OnInit()
    {
        AClientApis.OnDisableTrigger(ETriggers.UnlockRealtimeAndNotEntry);
        // Has to exist before the buttons are wired: search.Cancel is bound to this very instance
        // below, and a null would fail there.
        search = new(seekTipText, seekTimeText, isSeeking => seekPanel.Active = isSeeking);
        matchingToggle.Changed = isOn => matchingPanel.Active = isOn;
        tryoutHeroToggle.Changed = OnClickTryoutHero;
        rankToggle.Changed = OnRank;
        topVideosToggle.Changed = OnTopVideos;
        chatToggle.Changed = isOn => chatPanel.Active = isOn;
        closeButton.Clicked = Leave;
        introduceButton.Clicked = static () => GameCommon.OpenIntroduction("RealTimeHelp", 3);
        seekButton.Clicked = Seek;
        cancelSeekButton.Clicked = search.Cancel;
        setLineupButton.Clicked = SetLineup;
        realUsersButton.Clicked = () => Choose(RealTimePatternType.RealUsers);
        quickMatchingButton.Clicked = () => Choose(RealTimePatternType.QuickMatching);
        rewardButton.Clicked = static () => UIManager.Instance.Open<UI_RealTimeReward>(static panel => panel.ShowRealTimeReward());
        PrepareTryOut();
        PrepareChat();
        search.Show(false);
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<SetForMationEvent>(_ => RefreshMatchingPanel());
        Listen<NetReconnectEvent>(_ => search.LoseLink());
        PlayMusic("realtimebattlebgm");
        Listen<RealtimeBattleEnqueueEvent>(search.Hear);
        Listen<CmdRealtimePvpIgnoreRobotCount>(OnRealtimePvpIgnoreRobotCount);
        Listen<GetRankEvent>(GetRankCb);

        // A new week may begin while somebody waits here.
        Listen<ResourcesUpdateEvent>(_ => ShowBracket());

        // After midnight the city hears who is on loan now.
        Listen<CmdMonthHero>(_ => Refresh());
        Listen<CmdGetRealtimeBattleLogs>(OnGetRealtimeBattleLogs);

        ListenToChat();

        // Hidden until the server answers with a count, so that one from an earlier visit is not
        // shown as new.
        realUsersBadge.Node.Active = false;
        // Must come before the test of realTimeState, which would otherwise use the hours as they
        // were at the last visit.
        RefreshRealTimeState();
        if (realTimeState)
            AClientApis.OnRealtimePvpIgnoreRobotCount();
        else if (!search.isSeekIng) // one for players ends by itself, and says why
            ChangePatternType(RealTimePatternType.QuickMatching);
    }

    public override void Refresh()
    {
        RefreshMatchingPanel();
        // Sets the stored mode to itself, which redraws the two marks and starts the countdown
        // anew.
        ChangePatternType(Player.patternType);
        // What is left today, held at zero or above: with 5 allowed and 3 counted it shows 2, with
        // 6 counted it shows 0.
        var most = Avatar.vipData.dailyRealtimeBattleInstantRewardCount;
        dailyRewardText.Text = GameCommon.Format("RealTimeBattle_DailyRewardCount", Math.Max(most - Avatar.RealtimePVPInstantReward, 0), most);

        // A new week clears the ranking, and a new month brings others to try out. Whoever opens the panel may have chosen the tab.
        matchingPanel.Active = matchingToggle.IsOn;
        OnRank(rankToggle.IsOn);
        OnClickTryoutHero(tryoutHeroToggle.IsOn);
        OnTopVideos(topVideosToggle.IsOn);
    }

    /// <summary>A fight may begin from here as well. Nobody is called away from it.</summary>
    public override void OnHide()
    {
        // IsInitialization guards search, which is null until OnInit has run.
        if (IsInitialization && AConnections.Instance.Gateway.connected)
            search.Cancel();
    }

    protected override void Update(Time time)
    {
        search.Advance(time);
        RefreshChat();
    }

    void RefreshMatchingPanel()
    {
        // The comparison below drops empty places on both sides but minds the order: a server
        // queue of [7, 0, 9] equals the team [7, 9], while [9, 7] is saved again. A missing queue
        // counts as empty.
        team = FormationStore.Load(FormationRequest.Duel(ForMationType.RealTimeBattle));

        // The server has to know before the next fight who has come over from the adventure, and that whoever is on loan no longer has left.
        if (!(Avatar.OnGetHeroQueue(InitValueDefs.RealtimeBattleHeroQueueType) ?? []).Where(static hero => hero > 0).SequenceEqual(team.Team.Heroes.Where(static hero => hero > 0)))
            FormationStore.Save(team);
        // Empty places are left out, so the shown heroes close up: [7, 0, 9] fills the first two
        // items and hides the others.
        var heroes = team.Team.Heroes.Where(static hero => hero > 0).ToList();
        for (var i = 0; i < lineupItems.Length; i++)
        {
            lineupItems[i].Node.Parent!.Active = i < heroes.Count;
            if (i >= heroes.Count)
                continue;
            lineupItems[i].SetData(team.Heroes[heroes[i]]);
            // This runs at each refresh, so GetOrAdd takes up the FigurePlace of the last one
            // instead of adding a second.
            lineupFigures[i].Node.GetOrAdd<FigurePlace>().Show(heroes[i], team.Heroes[heroes[i]].skinId);
        }

        // The free places are those at the right.
        lineupGroup.Position = lineupGroup.Position with { X = (lineupItems.Length - heroes.Count) * PlaceWidth / 2 };
        battleValueText.Text = GameCommon.Count(team.Strength);
        ShowBracket();
        Invite(heroes.Count == 0);
    }

    /// <summary>
    /// Kept apart from the team so that a resources update can redraw the standing without loading
    /// or saving a formation.
    /// </summary>
    void ShowBracket()
    {
        var bracket = (ERealtimeBattleBracket)Avatar.realtimeBracket;
        var isHighest = bracket == ERealtimeBattleBracket.B1_Highest;
        GameCommon.SetSprite(bracketImage, GameCommon.GetRealTimeBrackeIamge(bracket));
        starGroup.Node.Active = !isHighest;
        DuelStars.Show(grayStars, grapStars, Avatar.realtimeBracket, Avatar.realtimeScore);
        rankText.Text = ownPlaceText.Text = isHighest ? DuelStars.RankText(Avatar.realtimeRank) : GameCommon.GetRealTimeBrackeName(bracket);
        ownHead.SetData(Avatar.HeadImage, 1, Avatar.Level, Avatar.AvatarName, 1, Avatar.HeadImageBorder);
    }

    /// <summary>Whoever has no team yet sees where to begin.</summary>
    void Invite(bool isEmpty)
    {
        // The old pulse may stop anywhere between 1 and 1.08, so the scale is put back before a
        // new one starts from it.
        pulse?.Kill();
        setLineupButton.Node.Scale = new(1);
        if (isEmpty)
            pulse = setLineupButton.Node.ScaleTo(1.08f, 0.5f).Repeated(-1, Repeat.BackAndForth);
    }

    /// <summary>Real players come at certain hours only.</summary>
    void RefreshRealTimeState()
    {
        // Also handed to both countdowns as their callback, so that the flag is read afresh and
        // the other countdown takes over when the hours change.
        realTimeState = GameCommon.RefreshRealTimeState();
        ShowHours();
    }

    void ShowHours()
    {
        // Quick matching hides both notices. For real players exactly one is shown: the lock
        // outside the hours, the closing time within them.
        var isReal = Player.patternType == RealTimePatternType.RealUsers;
        unlockPanel.Active = isReal && !realTimeState;
        realTimeOpenText.Node.Parent!.Active = isReal && realTimeState;
        if (realTimeState)
            Countdown.Start(realTimeOpenText, static () => GameCommon.RefreshRealTimeCloseTime(), static time => GameCommon.Format("RealTime_OpenUntilTime", time), RefreshRealTimeState);
        else
            Countdown.Start(realTimeOpenTimeText, static () => GameCommon.RefreshRealTimeOpenTime(), static time => GameCommon.Format("RealTime_UnlocksTime", time), RefreshRealTimeState);
    }

    /// <summary>
    /// Leaves a running search alone; Choose cancels it first when the player changes the mode.
    /// </summary>
    void ChangePatternType(RealTimePatternType type)
    {
        Player.patternType = type;
        realUsersSelect.Node.Active = type == RealTimePatternType.RealUsers;
        quickMatchingSelect.Node.Active = type == RealTimePatternType.QuickMatching;
        ShowHours();
    }

    void Choose(RealTimePatternType type)
    {
        // A tap on the mode already chosen must not end a running search.
        if (Player.patternType == type)
            return;
        // The search was begun under the old mode, so it ends before that mode is overwritten.
        search.Cancel();
        ChangePatternType(type);
        if (type == RealTimePatternType.RealUsers)
            AClientApis.OnRealtimePvpIgnoreRobotCount();
    }

    /// <summary>The player is one of those who wait.</summary>
    void OnRealtimePvpIgnoreRobotCount(CmdRealtimePvpIgnoreRobotCount answer)
    {
        // Takes the player off the count only while they wait for real players: a count of 1 then
        // gives 0 and hides the badge, and 5 gives 4.
        var others = answer.count - (search.isSeekIng && Player.patternType == RealTimePatternType.RealUsers ? 1 : 0);
        realUsersBadge.Node.Active = others > 0;
        realUsersCount.Text = GameCommon.Count(others);
    }

    void Seek()
    {
        if (search.isSeekIng)
            return;
        // The first obstacle found decides the message: hours, then daily count, then team. Only
        // an obstacle in the team also opens the formation, where it can be dealt with.
        if (Player.patternType == RealTimePatternType.RealUsers && !realTimeState)
            GameCommon.Refuse("RealTime_ErroeTips01");
        else if (Avatar.DailyRealtimeBattleCount >= Avatar.vipData.dailyRealtimeBattleCount)
            GameCommon.Refuse("RealTime_NoTimesToday");
        else if (team.Obstacle is { } obstacle)
        {
            SetLineup();
            GameCommon.Refuse(obstacle);
        }
        else
            search.Begin();
    }

    void SetLineup()
    {
        // The team stays as it is during a search. Seek gets past this check, since it has
        // returned already if a search is running.
        if (search.isSeekIng)
        {
            GameCommon.Refuse("RealTimeBattle_Failed01");
            return;
        }

        Push();
        GameCommon.OpenFormation(FormationRequest.Duel(ForMationType.RealTimeBattle));
    }

    void Leave()
    {
        // During a search Pop is only the callback of the question, so a refusal leaves panel and
        // search as they are.
        if (!search.isSeekIng)
            Pop();
        else
            GameCommon.Confirm(LanguageManager.GetValue("RealBattle_QuiteTips"), Pop, onTop: true);
    }
}
