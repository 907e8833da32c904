using Client.Api;
using Client.Modules;
using Client.Ui.Expedition;
using Client.Ui.Formation;
using Engine.Motion;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>A memory of a hero: a fight that makes the dreams richer, and a chest for whoever wins it with three stars.</summary>
public sealed partial class UI_MemorySpaceItem : LayoutScript
{
    const float RockAngle = 6, RockSeconds = 0.5f;

    ZOR_Data_SoulMine? soulMineData;
    Tween? rocking;

    protected override void Created()
    {
        battleButton.Clicked = Fight;
        memorySpaceNotOpenImage.Clicked = static () => GameCommon.Refuse("Map_StageDark");
        receivedButton.Clicked = () =>
        {
            if (soulMineData is { } row)
                UIManager.Instance.Open<UI_MemorySpaceRewardPreview>(preview => preview.SetData(row.ID));
        };
    }

    public void SetData(int scene)
    {
        if (GameTables.Current.SoulMine.GetElement(scene) is not { } row)
            return;
        soulMineData = row;
        var avatar = AClientApis.myAvatar!;
        var (won, isOpen) = (avatar.GetLevelInfo(scene), avatar.IsReached(row));
        memorySpaceNameText.Text = LanguageManager.GetValue(row.Name);
        memorySpaceLvText.Text = GameCommon.Count(row.resourceLevel);
        costValueText.Text = GameCommon.Count(row.EnterEnergy + row.WinEnergy);
        memorySpaceImage.Active = isOpen && row.resourceMaxCount1 > 0 && !TABLE.IsInvalid(row.resourceMaxCount1);
        memoryProduceText.Text = GameCommon.Format("SoulMine_Tips01", row.resourceMaxCount1);
        canBattleImage.Node.Active = battleButton.Node.Active = costImageObject.Active = isOpen;
        notCanBattleImage.Node.Active = memorySpaceNotOpenImage.Node.Active = !isOpen;
        notOpenTipsText.Text = "";
        GameCommon.ShowStars(stars, won?.levelStar ?? 0);

        var isReceived = avatar.IsSoulMineRewardReceived(scene);
        var canReceive = won is { levelStar: >= Chapters.AllStars } && !isReceived;
        canReceivedImage.Node.Active = canReceive;
        haveReceivedImage.Node.Active = isReceived;
        boxImage.Node.Active = !isReceived;
        rocking?.Kill();
        boxImage.Node.Rotation = new(0, 0, canReceive ? -RockAngle : 0);
        if (canReceive)
            rocking = boxImage.Node.RotateTo(new Microsoft.Xna.Framework.Vector3(0, 0, RockAngle), RockSeconds).Eased(Ease.InOutSine).Repeated(-1, Repeat.BackAndForth);
    }

    void Fight()
    {
        if (soulMineData is not { } row || Node.GetAbove<UI_HeroInfo>() is not { } panel || !GameCommon.IsMaterialEnough(ResourceType.Stamina, row.EnterEnergy + row.WinEnergy, autoBuy: true))
            return;
        panel.page = HeroPage.MemorySpace;
        GameCommon.SetOut(panel, FormationRequest.Memory(row));
    }
}
