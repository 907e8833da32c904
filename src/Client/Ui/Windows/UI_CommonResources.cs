using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Windows;

/// <summary>What the player owns, along the top of the screen. The window manager says what each panel needs to see.</summary>
[Panel(UITYPE.UI_CommonResource, "Game/UI/SystemPrompt/UI_CommonResources", Layer = UI_PRIORITY.SYSTEMPROMPT, IsKept = true, Back = 2)]
public sealed partial class UI_CommonResources : UIBase
{
    const float SlideSeconds = 0.2f;
    const float SlideWay = 1020;
    const float HalfWay = 0.09f;

    /// <summary>Small windows that leave the city's corner in view, which has its own way to the chat.</summary>
    static readonly UITYPE[] besideCorner = [UITYPE.UI_PersonalInfo, UITYPE.UI_ChatSystem, UITYPE.UI_ExchangeEnergy, UITYPE.UI_ExchangeMoney, UITYPE.UI_Friend];

    readonly HashSet<ResourceType> shown = [];
    NormalResource[] counters = [];
    Tween? changing;
    bool isNew;
    Vector2 home;
    float refreshTimeSpace;
    bool isFolded;

    public override void OnShow()
    {
        base.OnShow();
        Listen<ResourcesUpdateEvent>(_ => Refresh());
        Listen<UpdateItemEvent>(_ => Refresh());
        Listen<PlayerUpgradeEvent>(_ => RefreshChat());
        RefreshChat();
    }

    protected override void Created()
    {
        base.Created();
        counters = [.. go.Node.AllBelow<NormalResource>()];

        // Seen from its edge of the screen: the panel has no size before it is on one.
        home = go.Node.Rect!.AnchoredPosition;
    }

    /// <summary>Shows these counters and no others.</summary>
    public void SetShowType(IReadOnlyList<ResourceType> kinds)
    {
        shown.Clear();
        shown.UnionWith(kinds);
        Change();
    }

    /// <summary>The lucky draw shows midnight cards only on some of its pages.</summary>
    public void ForceOpen(ResourceType kind)
    {
        if (shown.Add(kind))
            Change();
    }

    public void ForceNotOpen(ResourceType kind)
    {
        if (shown.Remove(kind))
            Change();
    }

    /// <summary>Changes in the middle of the way from one screen to the next, so that neither is seen with the bar of the other.</summary>
    void Change()
    {
        changing?.Kill();
        var hasOthers = counters.Any(counter => counter.Node.Active != shown.Contains(counter.type));
        if (isNew || !hasOthers && chatButton.Node.Active == HasChat)
        {
            isNew = false;
            Arrange();
            look.Alpha = 1;
            return;
        }

        changing = Node.Animate(HalfWay, way => look.Alpha = hasOthers ? MathF.Min(look.Alpha, 1 - way) : look.Alpha).InRealTime().Then(() =>
        {
            Arrange();
            changing = Node.Animate(HalfWay, way => look.Alpha = MathF.Max(look.Alpha, way)).InRealTime();
        });
    }

    void Arrange()
    {
        foreach (var counter in counters)
            counter.Node.Active = shown.Contains(counter.type);
        go.Node.Active = arrow.Node.Active = shown.Count > 0;
        chatButton.Node.Active = HasChat;
    }

    bool HasChat => shown.Count > 0 && !UIManager.Instance.IsOnlyOpenMain() && !Array.Exists(besideCorner, UIManager.Instance.IsOpen);

    protected override void Activated()
    {
        isNew = true;
        Count(atOnce: true);
        refreshTimeSpace = 0;
    }

    public override void Refresh() => Count(atOnce: false);

    void Count(bool atOnce)
    {
        foreach (var counter in counters)
            counter.SetData(DataManager.Instance.resourceData.GetResourceNum(counter.type), atOnce);
    }

    protected override void Update(Time time)
    {
        refreshTimeSpace -= time.Unscaled;
        if (refreshTimeSpace > 0)
            return;
        refreshTimeSpace = 1;
        RefreshDoubleGoldInfo();
    }

    /// <summary>Grey until the player's level opens it; a click then tells which.</summary>
    void RefreshChat() => chatLook.Look = GameCommon.FunctionIsOpen(FunctionOpenType.Chat) ? Look.Normal : Look.Grey;

    /// <summary>The time is written only in the last hour.</summary>
    void RefreshDoubleGoldInfo()
    {
        var isOn = AClientApis.myAvatar is { MultiGold: >= 1 };
        doubleGoldIcon.Active = isOn;
        if (!isOn)
            return;
        var left = Math.Max(AClientApis.myAvatar!.MultiGoldValidTime - ApiDateTime.SecondsFromBegin(), 0);
        doubleGoldBack.Active = left <= 3600;
        doubleGoldTimeText.Text = GameCommon.GetTimeString(left);
    }

    void CommonOpenExchangeMoney() => GameCommon.CommonOpenExchangeMoney();
    void CommonOpenExchangeEnergy() => GameCommon.CommonOpenExchangeEnergy();
    void CommonOpenVipRecharge() => GameCommon.CommonOpenVipRecharge();
    void CommonOpenShopCard() => GameCommon.CommonOpenCardShop();
    void CommonOpenShopBlackCard() => GameCommon.CommonOpenBlackCardShop();

    void CommonOpenChat()
    {
        if (!GameCommon.FunctionIsOpen(FunctionOpenType.Chat, isShowTips: true))
            return;
        UIManager.Instance.OpenUIWindow(UITYPE.UI_ChatSystem);
        FaceBookAnalyticsaManager.LogCustom_EventEvent("Chat");
    }

    void TranslateGo() => Fold(!isFolded);

    protected override void Deactivated() => Fold(false);

    void Fold(bool folded)
    {
        isFolded = folded;
        arrowIcon.Node.Rotation = new(0, 0, folded ? 0 : 180);
        var rect = go.Node.Rect!;
        var (from, to) = (rect.AnchoredPosition, home + new Vector2(folded ? SlideWay : 0, 0));
        if (Node.ActiveInTree)
            go.Node.Animate(SlideSeconds, way => rect.AnchoredPosition = Vector2.Lerp(from, to, way));
        else
            rect.AnchoredPosition = to;
    }
}
