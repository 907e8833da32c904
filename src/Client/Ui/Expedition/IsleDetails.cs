using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Expedition;

/// <summary>The chosen cell of the explore grid: who lives there, what can be gathered, or how the crew is doing.</summary>
public sealed partial class IsleDetails : LayoutScript
{
    const int Contested = 1, BackRow = 3;

    ZOR_Data_ExploreData? cell;
    GridState state;

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    /// <summary>The panel that waits while the player is elsewhere.</summary>
    public UIBase Panel { get; set; } = null!;

    ExploreInfo? Record => cell is null ? null : Avatar.OnGetExploreInfo(cell.ID);

    protected override void Created()
    {
        startBattleButton.Clicked = Land;
        setUpLineupButton.Clicked = () =>
        {
            if (HasRoom())
                GameCommon.SetOut(Panel, new(ForMationType.ExploreGrid, cell!.ID) { Excluded = Busy() });
        };
        challengeModeButton.Clicked = () =>
        {
            if (!HasRoom())
                return;
            if (Avatar.DailyExploreChallengeLastCount < 1)
                GameCommon.ShowBuyResourceWindow(ResourceType.VipLevel);
            else
                Contest();
        };
        ContinueChallengeButton.Clicked = Contest;
        claimButton.Clicked = () =>
        {
            if (Record is not { } record || Harvest.Of(record) is not { Count: > 0 } harvest)
                return;
            AClientApis.OnExploreGatherResource(record.dataID);
            Report("Claim", record, harvest.Count);
        };
        adandonButton.Clicked = () => GameCommon.Confirm(LanguageManager.GetValue("ExploreGrid_AdandonGrid"), Abandon, "CommonPrompt");
    }

    protected override void Activated() => EverySecond(() =>
    {
        if (mineInfoPanel.Active)
            ShowHarvest();
    });

    /// <summary>Heroes who are at work somewhere.</summary>
    public static List<int> Busy() => [.. Harvest.Running.SelectMany(static place => place.lHeroes).Distinct()];

    /// <param name="chosen">Null for none.</param>
    public void Show(ZOR_Data_ExploreData? chosen, GridState gridState)
    {
        (cell, state) = (chosen, gridState);
        minablePanel.Active = cell is not null && state == GridState.CanExplored;
        miningPanel.Active = cell is not null && state == GridState.HaveExplored;
        inaccessiblePanel.Active = !minablePanel.Active && !miningPanel.Active;
        gridLevelText.Text = cell is null ? "" : GameCommon.Format("ExploreGrid_Level", cell.resourceLevel);
        resourceImage.Node.Active = cell is { mainlyResourceType.Length: > 0 };
        if (cell is null)
            return;
        if (resourceImage.Node.Active)
            GameCommon.SetSprite(resourceImage, "Game/UIAtlas/CommonImage", cell.mainlyResourceType);
        if (minablePanel.Active)
            ShowGuards();
        else if (miningPanel.Active)
            ShowGathering();
    }

    void ShowGuards()
    {
        var guards = FormationFoes.Of(new(ForMationType.ExploreGridBattle, cell!.ID)).SelectMany(static wave => wave).DistinctBy(static foe => foe.Place).OrderBy(static foe => foe.Place).ToList();
        frontHero.Fill(guards.FindAll(static foe => foe.Place < BackRow), static (card, foe) => card.heroItem.SetData(foe.Hero));
        backHero.Fill(guards.FindAll(static foe => foe.Place >= BackRow), static (card, foe) => card.heroItem.SetData(foe.Hero));
    }

    void ShowGathering()
    {
        var isEmpty = cell!.mainlyResourceType.Length == 0;
        var isWorking = !isEmpty && Record is { startTime: > 0, lHeroes.Count: > 0 };
        noResourceText.Node.Active = isEmpty;
        normalBack.Node.Active = setUpMark.Active = !isEmpty && !isWorking;
        mineInfoPanel.Active = isWorking;
        if (isWorking)
            ShowHarvest();
        if (!setUpMark.Active)
            return;
        normalItem.SetData(new ItemBase(cell.resource1) { size = cell.resourceMaxCount1 });
        challengeItem.SetData(new ItemBase(cell.resource1) { size = (int)(cell.resourceMaxCount1 * Harvest.ShareOf(1)) });
    }

    void ShowHarvest()
    {
        if (Record is not { startTime: > 0, lHeroes.Count: > 0 } record)
            return;
        var harvest = Harvest.Of(record);
        var left = record.startTime + Harvest.FullAfterSeconds - ApiDateTime.SecondsFromBegin();
        normalModeLogo.Node.Active = record.type != Contested;
        challengeModeLogo.Node.Active = ContinueChallengeButton.Node.Active = record.type == Contested;
        challengeRankText.Text = record is { type: Contested, rank: > 0 } ? GameCommon.Format("Mist_Place", record.rank) : "";
        GameCommon.SetSprite(minedIcon, "Game/UIAtlas/CommonImage", cell!.mainlyResourceType);
        minedText.Text = GameCommon.Format("ExploreGrid_AssetInfo", GameCommon.Count(harvest.Count), GameCommon.Count(harvest.Most));
        mineTimeText.Text = harvest.IsFull ? "" : GameCommon.GetTimeString(Math.Max(left, 0));
        miningProgress.Value = harvest.IsFull ? 1 : 1 - Math.Clamp((float)left / Harvest.FullAfterSeconds, 0, 1);
        completeText.Node.Active = harvest.IsFull;
        claimButton.Interactable = harvest.Count > 0;
    }

    void Land()
    {
        if (Avatar.ExplorePoint < 1)
            GameCommon.Refuse("ExploreGrid_MaxPointTips");
        else
            GameCommon.SetOut(Panel, new(ForMationType.ExploreGridBattle, cell!.ID));
    }

    void Contest()
    {
        if (cell is not { ID: var id })
            return;
        Panel.Push();
        UIManager.Instance.Open<UI_ExoloreGridChallengeMode>(holders => holders.SetData(id));
    }

    /// <summary>Whether another crew may go out, and to this place. Places at the same spot of two pages share a crew.</summary>
    bool HasRoom()
    {
        if (cell is null)
            return false;
        var (running, room) = (Harvest.Running, Avatar.vipData.maxExploreGatherCount);
        if (running.Exists(place => place.dataID != cell.ID && GameTables.Current.ExploreData.GetElement(place.dataID)?.x == cell.x))
            GameCommon.Refuse("ExploreGrid_Error03");
        else if (running.Count < room)
            return true;
        else if (room < 3)
            UI_ExploreGridInfo.OfferVip();
        else
            GameCommon.Refuse("ExploreGrid_Error01");
        return false;
    }

    void Abandon()
    {
        if (Record is not { } record)
            return;
        AClientApis.OnAbondonGather(record.dataID);
        Report("Abandon", record, Harvest.Of(record).Count);
    }

    internal static void Report(string kind, ExploreInfo record, int amount)
    {
        if (GameTables.Current.ExploreData.GetElement(record.dataID) is { } place)
            FaceBookAnalyticsaManager.OnEvent_Mine(kind, place.mainlyResourceType, place.resourceMaxCount1, amount, record.lHeroes.Count);
    }
}
