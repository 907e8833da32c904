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
    const float SlideWay = 900;

    NormalResource[] counters = [];
    Vector2 home;
    float refreshTimeSpace;
    bool isFolded;

    protected override IReadOnlyDictionary<string, EventCallback> ListenModuleEvents() => new Dictionary<string, EventCallback>
    {
        [CommonEvent.SetResourcesType] = data => SetShowType((IReadOnlyList<ResourceType>)data.sender![0]!),
        [CommonEvent.UpdateItemEvent] = _ => Refresh(),
        [CommonEvent.PlayerUpgradeEvent] = _ => RefreshChat(),
    };

    public override void OnShow()
    {
        base.OnShow();
        Listen<ResourcesUpdateEvent>(_ => Refresh());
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
    void SetShowType(IReadOnlyList<ResourceType> kinds)
    {
        foreach (var counter in counters)
            counter.Node.Active = kinds.Contains(counter.type);
        go.Node.Active = arrow.Node.Active = kinds.Count > 0;

        // The city has its own way to the chat, and its corner stays in view behind the settings and the chat itself.
        chatButton.Node.Active = kinds.Count > 0 && !UIManager.Instance.IsOnlyOpenMain() && !UIManager.Instance.IsOpen(UITYPE.UI_PersonalInfo) && !UIManager.Instance.IsOpen(UITYPE.UI_ChatSystem);
    }

    /// <summary>The lucky draw shows midnight cards only on some of its pages.</summary>
    public void ForceOpen(ResourceType kind) => Force(kind, true);

    public void ForceNotOpen(ResourceType kind) => Force(kind, false);

    void Force(ResourceType kind, bool isShown)
    {
        if (kind == ResourceType.BlackShadowCard)
            materialBlackShadowCard.Node.Active = isShown;
    }

    protected override void Activated()
    {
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
