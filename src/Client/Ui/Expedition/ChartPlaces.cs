using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;

namespace Client.Ui.Expedition;

/// <summary>An island of the expedition.</summary>
public sealed partial class UI_ExpeditionBuildingItem : LayoutScript
{
    const string Pictures = "Game/UIAtlas/Final_ExpeditionBackImage";

    public void Show(int slot, Voyage voyage, bool isChoice, bool isAutomatic)
    {
        var (isHere, isCleared) = (slot == voyage.Point, voyage.IsCleared(slot));
        pointImage.Node.Active = isHere;
        arrowImage.Node.Active = isChoice || isHere && !isAutomatic && voyage is { HasBegun: true, IsComplete: false } && (!isCleared || voyage.Steps < 1);
        autobattleEffect.Node.Active = isHere && isAutomatic && !isCleared;
        if (ExpeditionData.RowOf(slot) is not { } row)
            return;
        GameCommon.SetSprite(logoImage, Pictures, row.IconName);
        logoImage.Look = isCleared ? Look.Grey : Look.Normal;
        GameCommon.SetSprite(rewardOpenImage, isCleared ? row.OpenBoxIcon : row.BoxIcon);
    }
}

/// <summary>A resting place on a road.</summary>
public sealed partial class UI_ExpeditionPointItem : LayoutScript
{
    const float PulseSeconds = 0.8f;

    Tween? pulse;

    /// <param name="isCalling">The player may tap it.</param>
    public void Show(bool isCleared, bool isCalling, bool isFighting)
    {
        notCompleteImage.Node.Active = isCleared;
        arrowImage.Node.Active = isCalling;
        autobattleEffect.Node.Active = isFighting && !isCleared;
        pulse?.Kill();
        pointImage.Color = Color.White;
        if (isCalling)
            pulse = Node.Animate(PulseSeconds, share => pointImage.Color = Color.White * (1 - 0.6f * share)).Eased(Ease.InOutSine).Repeated(-1, Repeat.BackAndForth);
    }
}

/// <summary>A road between two islands. Its left end is where it begins.</summary>
public sealed partial class UI_ExpeditionLinkItem : LayoutScript
{
    public void SetData(Vector3 from, Vector3 to)
    {
        var way = to - from;
        Node.Position = from;
        Node.Rotation = new(0, 0, MathHelper.ToDegrees(MathF.Atan2(way.Y, way.X)));
        Node.Rect!.Width = way.Length();
    }
}

/// <summary>The chest of an island, seen while what is in it waits for the player.</summary>
public sealed partial class UI_ExpeditionBoxRewardItem : LayoutScript
{
    const float RockAngle = 6, RockSeconds = 0.5f;

    YuanZhengInfo? expeditionInfo;
    Tween? rocking;

    protected override void Created() => notOpenBoxImage.Clicked = () =>
    {
        if (expeditionInfo is null || DataManager.Instance.expeditionData.isAutoBattleing)
            return;
        AClientApis.OnReceiveYuanZhengReward(expeditionInfo.slot);
        NetPromptManager.Instance.AddConnectingPrompt("ReceiveYuanZhengReward", 5);
    };

    public void SetData(YuanZhengInfo? info, bool isCleared)
    {
        expeditionInfo = info;
        rocking?.Kill();
        Node.Active = isCleared && info is not null && ExpeditionData.HasChest(info);
        if (!Node.Active)
            return;
        var box = notOpenBoxImage.Node;
        box.Rotation = new(0, 0, -RockAngle);
        rocking = box.RotateTo(new Vector3(0, 0, RockAngle), RockSeconds).Eased(Ease.InOutSine).Repeated(-1, Repeat.BackAndForth);
    }
}
