/*
 * Steers a voyage from island to island: throw, sail, fight, and throw again. Each step sends a
 * request, and the handlers registered in OnShow carry on when the answer comes. GoOn picks the
 * next step from voyage, which Refresh builds anew from the avatar. While isSailing or
 * Data.isAutoBattleing is set, steps by hand are refused. The autopilot shares voyage, isSailing,
 * ending and lastAnswer with these handlers, which leave the next move to it while it runs.
 */
using Client.Api;
using Client.Modules;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>The expedition: a chart above the clouds, a wheel that says how far to go, and somebody on nearly every island.</summary>
[Panel(UITYPE.UI_Expedition, "Game/UI/Expedition/UI_Expedition")]
public sealed partial class UI_ExpeditionProcessor : UIBase
{
    const string InfoPrompt = "RequestYuanZhengInfo";
    /// <summary>
    /// The first passes between arriving news and the offer of the wheel, the second between a
    /// stopped wheel and the departure.
    /// </summary>
    const float WheelPause = 0.9f, ThrowPause = 1;

    /// <summary>
    /// Null until the first Refresh, which takes that as the sign to place the ship on the chart.
    /// </summary>
    Voyage voyage = null!;

    /// <summary>The ship flies, or the server was asked whether it may.</summary>
    bool isSailing;
    /// <summary>
    /// True until the first successful news, so that the ship arrives and the wheel is offered even
    /// though the point hasn't changed.
    /// </summary>
    bool isInPort = true;

    static AAvatarClient Avatar => AClientApis.myAvatar!;
    static ExpeditionData Data => DataManager.Instance.expeditionData;
    static UIManager Windows => UIManager.Instance;

    public override void OnInit()
    {
        chart.Tapped = Tap;
        closeButton.Clicked = roulettePanel.chartButton.Clicked = Leave;
        forwardButton.Clicked = roulettePanel.onceAgainforwardButton.Clicked = GoOn;
        restartButton.Clicked = selectDiffcultyButton.Clicked = StartAnew;
        storeButton.Clicked = expeditionShopPanel.Open;
        coinButton.Clicked = () => GameCommon.PushItemTips((int)ResourceType.ExpeditionaryCoin, coinButton.Node);
        autoBattleButton.Clicked = AutoBattle;
        // Only leaves a reason; the autopilot looks at it between its steps and finishes the one
        // under way. A reason that is already there is kept.
        cancelAutoBattleButton.Clicked = () => (ending, cancelAutoBattleButton.Interactable) = (ending ?? "Chart_EndHelm", false);
        functionIntroduce.Clicked = static () => GameCommon.OpenIntroduction("ExpeditionHelp", 3);
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<UpdateItemEvent>(_ => ShowCounts());
        // The answer to a move may be lost with the connection, and isSailing would then block the
        // chart for good. Silence also ends the autopilot's waiting at once.
        Listen<NetReconnectEvent>(_ =>
        {
            (isSailing, ending) = (false, Silence);
            roulettePanel.Hide();
            AskForNews();
        });
        PlayMusic("Expedition");
        Listen<CmdRequestYuanZhengInfo>(OnInfo);
        // Only the autopilot looks at this; it waits for lastAnswer to become the result of its
        // fight.
        Listen<CmdEnterYuanZhengLevel>(answer => lastAnswer = answer);
        Listen<CmdYuanzhengDice>(OnThrown);
        Listen<CmdYuanzhengMove>(OnMoved);
        Listen<CmdReceiveYuanZhengReward>(OnChest);
        Listen<ResourcesUpdateEvent>(_ => ShowCounts());
        Listen<UltimateSkillInfoInform>(_ => expeditionShopPanel.Refresh());
        Listen<CmdUSkillUp>(answer =>
        {
            if (answer.eResult == GCUSkillUpResult.EResult.Success)
                expeditionShopPanel.Celebrate(answer.skillID);
        });
        cancelAutoBattleButton.Node.Active = false;
        // Has to come before AskForNews, which looks at unlockPanel to decide whether a difficulty
        // may be chosen.
        ShowHours();
        AskForNews();
        EverySecond(() =>
        {
            // The panel is up when the expedition is closed, so equal values mean that the two
            // have fallen out of step. A hidden panel (false) and a state that just became false
            // call for ShowHours.
            if (unlockPanel.Active == GameCommon.RefreshYuanZhengState())
                ShowHours();
        });
    }

    public override void Refresh()
    {
        // Has to be read before the next line replaces the voyage.
        var isFirst = voyage is null;
        voyage = new(Avatar);
        chart.Show(voyage, Data.isAutoBattleing);
        // Placed once; after that the ship is moved by Arrive and Fly, and a mere refresh leaves
        // it alone.
        if (isFirst)
            chart.ShowShip(voyage.Point, isComing: !Data.isAutoBattleing);
        ShowCounts();
    }

    /// <summary>At midnight every voyage rests until the morning.</summary>
    void ShowHours()
    {
        unlockPanel.Active = !GameCommon.RefreshYuanZhengState();
        if (!unlockPanel.Active)
            return;
        // Sends the autopilot home too, as it stops once there is a reason.
        ending = "Chart_EndNight";
        roulettePanel.Hide();
        expeditionShopPanel.Close();
        Countdown.Start(realTimeOpenTimeText, static () => GameCommon.RefreshYuanZhengOpenTime(), static time => GameCommon.Format("RealTime_UnlocksTime", time));
    }

    void ShowCounts()
    {
        if (!IsInitialization)
            return;
        // Built from the avatar as it is now. The field stays untouched, because updates of items
        // may come in the middle of a flight or a spin.
        var now = new Voyage(Avatar);
        surplusCount.Text = GameCommon.Format("Expedition_SurplusCount", Avatar.LastYuanZhengPoints, Avatar.vipData.dailyYuanZhengCount);
        getBoxCount.Text = GameCommon.Format("Expedition_Tips09", Data.lYuanZhengs.Count(static island => island.ReceivedRewards), Voyage.LastIsland);
        roulettePanel.SetThrows(now.ThrowsLeft);
        forwardButton.Node.IsGrey = autoBattleButton.Node.IsGrey = now.IsComplete;
        selectDiffcultyButton.Node.Active = now.HasBegun;
        if (now.HasBegun)
        {
            var (text, picture) = (ExpeditionDifficulty)Avatar.YuanZhengDifficulty switch
            {
                ExpeditionDifficulty.Hell => ("Expedition_HellPattern", "yuanzheng_emeng"),
                ExpeditionDifficulty.Hard => ("Expedition_HardPattern", "yuanzheng_kunnan"),
                _ => ("Expedition_NormalPattern", "yuanzheng_putong"),
            };
            selectDiffcultyText.Text = LanguageManager.GetValue(text);
            GameCommon.SetSprite(selectDiffcultyImage, "Game/UIAtlas/Final_ExpeditionBackImage", picture);
        }

        // What was thrown stays a secret until the wheel stops.
        if (roulettePanel.IsSpinning)
            return;
        expeditionGoldText.Text = GameCommon.Count(GameCommon.GetItemNum(ResourceType.ExpeditionaryCoin));
        // During a flight the sentence stays as it was; the Refresh on arrival renews it.
        if (!isSailing)
            selectPathText.Text = NextStep(now);
    }

    /// <summary>What there is to do now, in a sentence.</summary>
    string NextStep(Voyage now) =>
        Data.isAutoBattleing ? LanguageManager.GetValue("Chart_NextAuto")
        : !now.HasBegun ? LanguageManager.GetValue("Chart_Weather")
        : now.IsComplete ? LanguageManager.GetValue("Chart_NextDone")
        : !now.IsFree ? LanguageManager.GetValue("Chart_NextFight")
        : now.Steps > 0 ? GameCommon.Format("Chart_NextWay", now.Steps)
        : LanguageManager.GetValue(now.ThrowsLeft > 0 ? "Chart_NextThrow" : "Chart_NextRest");

    void AskForNews()
    {
        // Without a difficulty there is no voyage to ask about, so the choice is offered instead,
        // unless the expedition is closed.
        if (ExpeditionData.YuanZhengDifficulty < 1)
        {
            if (!unlockPanel.Active)
                Windows.OpenUIWindow(UITYPE.UI_ExpeditionSelectDifficulty);
            return;
        }

        AClientApis.OnRequestYuanZhengInfo();
        NetPromptManager.Instance.AddConnectingPrompt(InfoPrompt, 15);
    }

    void OnInfo(CmdRequestYuanZhengInfo answer)
    {
        // A failure leaves lastAnswer as it is, so a waiting autopilot runs into its time limit
        // and ends with Silence.
        if (answer.eResult != GCRequestYuanZhengInfoResult.EResult.Success)
            return;
        // Remembered before Refresh replaces the voyage, to tell below whether the ship has got
        // anywhere.
        var (before, hadBegun) = (voyage.Point, voyage.HasBegun);
        Refresh();
        // By now voyage is renewed, and the autopilot reads from voyage.IsFree whether its fight
        // was won.
        lastAnswer = answer;
        // News after a fight on the same island changes no point, so nothing arrives. A voyage
        // that has only just begun does, even at an equal point.
        if (Data.isAutoBattleing || !isInPort && hadBegun && before == voyage.Point)
            return;
        isInPort = false;
        chart.Arrive(voyage.Point);
        After(WheelPause, OfferWheel);
    }

    /// <summary>Every tap on the chart: a place to sail to, or the one where the ship lies.</summary>
    void Tap(int point)
    {
        if (isSailing || Data.isAutoBattleing)
        {
            // A tap during a flight or under the autopilot never sets a course.
            chart.Land();
            return;
        }

        // Keys are points on the chart and values the islands they lead to. With a pair of 101 and
        // 5, a tap on either 101 or 5 sails to 5.
        var choices = voyage.Choices;
        if (choices.TryGetValue(point, out var island))
            Sail(island, isAutomatic: false);
        else if (choices.Values.Contains(point))
            Sail(point, isAutomatic: false);
        else if (point == voyage.Point || !voyage.HasBegun || voyage.IsComplete)
            GoOn();
        else
            Windows.PushFunctionTip(NextStep(voyage), TipsType.Error);
    }

    /// <summary>Does what comes next, or says what does.</summary>
    void GoOn()
    {
        // Keeps a second tap from throwing or meeting again while an earlier step is still under
        // way.
        if (isSailing || Data.isAutoBattleing || roulettePanel.IsSpinning)
            return;
        // The cases below need the current state, and their order matters: a fight comes before
        // remaining steps, and those before a new throw.
        Refresh();
        if (!voyage.HasBegun)
            Windows.OpenUIWindow(UITYPE.UI_ExpeditionSelectDifficulty);
        else if (voyage.IsComplete)
            GameCommon.Refuse("ExpeditionCompleteTips_01");
        else if (!voyage.IsFree)
            Meet();
        else if (voyage.Steps > 0)
        {
            // Steps are left from the last throw, so the wheel makes room for the chart, where the
            // way has to be tapped.
            roulettePanel.Hide();
            GameCommon.Refuse("YuanZhengError_Tips01");
        }
        else if (voyage.ThrowsLeft < 1)
            AskForThrows();
        else
        {
            // The wheel is shown and pushed before the request; where it stops is known only when
            // OnThrown has the answer.
            roulettePanel.Show(Avatar.YuanZhengDifficulty, voyage.ThrowsLeft);
            roulettePanel.Push();
            AClientApis.OnYuanzhengDice();
        }
    }

    static void AskForThrows() => GameCommon.AskToPay(
        GameCommon.Format("Expedition_Tips08", InitValueDefs.RefreshYuanzhengDiceCount), ResourceType.RefreshTicket, 1, AClientApis.OnRefreshYuanzhengDiceCount);

    void OfferWheel()
    {
        // Checked here and not by the callers, since this may run after a pause in which the
        // player sailed off or the night began.
        if (voyage.CanThrow && voyage.ThrowsLeft > 0 && !unlockPanel.Active && !Data.isAutoBattleing && !isSailing)
            roulettePanel.Show(Avatar.YuanZhengDifficulty, voyage.ThrowsLeft);
    }

    void OnThrown(CmdYuanzhengDice answer)
    {
        // The autopilot needs no wheel, and a face missing from the table can't be shown.
        if (Data.isAutoBattleing || GameTables.Current.YuanZhengDice.GetElement(answer.dice) is not { } face)
        {
            roulettePanel.Hide();
            return;
        }

        // The field still dates from before the throw, so the throws left are counted from a new
        // Voyage.
        roulettePanel.Show(face.Difficulty, new Voyage(Avatar).ThrowsLeft);
        roulettePanel.Spin(face, () =>
        {
            // Catches up on the coins and the sentence held back during the spin. A face without
            // steps is a present and opens its rewards; otherwise the ship departs, unless the
            // wheel was closed meanwhile, since Leave has then called Walk itself.
            ShowCounts();
            if (TABLE.IsInvalid(face.move) || face.move < 1)
                Windows.Open<UI_BoxRewardPreview>(chest => chest.SetData([.. face.reward]));
            else if (roulettePanel.Node.Active)
                After(ThrowPause, Walk);
        });
    }

    /// <summary>Where only one way leads on, nobody is asked.</summary>
    void Walk()
    {
        roulettePanel.Hide();
        // Brings the thrown steps into voyage, from which Choices are then read. Where several
        // ways are open the player taps one.
        Refresh();
        if (voyage.Choices is { Count: 1 } choices && !isSailing && !Data.isAutoBattleing)
            Sail(choices.Values.First(), isAutomatic: false);
    }

    void Sail(int island, bool isAutomatic)
    {
        // Set before the request, so no other course can be given while the answer is out. It is
        // cleared at the end of the flight, on a reconnect or when the autopilot stops.
        isSailing = true;
        chart.Show(voyage, isAutomatic: true);
        AClientApis.OnYuanzhengMove(island, isAutomatic);
    }

    void OnMoved(CmdYuanzhengMove answer)
    {
        if (answer.moveCount > 0)
            GameCommon.Tell("Expedition_Tips04", TipsType.Reward, answer.moveCount);
        // The new state is taken over only when the ship has landed. The autopilot waits for
        // isSailing to fall and goes on by itself; by hand, a free island offers the wheel and any
        // other its opponents.
        chart.Fly(answer.curPoint, () =>
        {
            isSailing = false;
            Refresh();
            if (Data.isAutoBattleing)
                return;
            if (voyage.IsFree)
                OfferWheel();
            else
                Meet();
        });
    }

    void Meet()
    {
        // Without data for the island no window opens.
        if (Data.InfoOf(voyage.Point) is { } info)
            Windows.Open<UI_ExpeditionBattlePanel>(panel => panel.SetData(info));
    }

    void OnChest(CmdReceiveYuanZhengReward answer)
    {
        // Comes before the check, so the prompt also goes away when the chest held nothing.
        NetPromptManager.Instance.RemoveConnectingPrompt("ReceiveYuanZhengReward");
        if (answer.lRewards.Count == 0)
            return;
        // Marks the chest in the client's own list, so that the Refresh after it already counts
        // it.
        Data.lYuanZhengs.Find(place => place.slot == answer.YuanZhengSlot)?.ReceivedRewards = true;
        Refresh();
        Windows.Open<UI_BoxRewardPreview>(chest => chest.SetData(answer.lRewards));
    }

    void StartAnew()
    {
        // Another voyage needs at least one point left for today; without any, the way to more is
        // offered.
        if (Avatar.LastYuanZhengPoints < 1)
            GameCommon.ShowBuyResourceWindow(ResourceType.VipLevel);
        else
            Windows.OpenUIWindow(UITYPE.UI_ExpeditionSelectDifficulty);
    }

    /// <summary>Back to the chart first.</summary>
    void Leave()
    {
        // One layer closes at a time: the shop, then the wheel, then the panel. The wheel closes
        // through Walk, so steps already thrown are still sailed.
        if (expeditionShopPanel.Node.Active)
            expeditionShopPanel.Close();
        else if (roulettePanel.Node.Active)
            Walk();
        else
            Pop();
    }
}
