using Client.Ui.Pve.Farm;
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>A bed for each faction, open on some days of the week.</summary>
[Panel(UITYPE.UI_PveFarmCorporateFactions, "Game/UI/PveFarm/UI_PveFarmCorporateFactions", Bar = PanelBar.Standard)]
public sealed partial class UI_PveFarmCorporateFactions : UIBase
{
    CountryType curSelectType;

    /// <summary>The faction to begin with, such as that of a fight that has just ended.</summary>
    public void SetInitType(CountryType type) => curSelectType = type;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        foreach (var bed in corPorateItems)
            bed.Chosen = SelectionCountryType;
    }

    public override void OnShow()
    {
        base.OnShow();
        PlayMusic(Farms.Music);
        Listen<ResourcesUpdateEvent>(_ => RefreshCostInfo());
        Listen<LevelInfoUpdateEvent>(_ => SelectionCountryType(curSelectType));
        Refresh();
    }

    public override void Refresh()
    {
        foreach (var bed in corPorateItems)
            bed.SetActivationState(Refresh);

        // Open beds come first.
        foreach (var (place, bed) in corPorateItems.OrderBy(static bed => !bed.isOpen).Index())
            bed.Node.SiblingIndex = place;
        if (curSelectType == CountryType.None)
            curSelectType = corPorateItems.OrderBy(static bed => !bed.isOpen).First().countryType;
        SelectionCountryType(curSelectType);
    }

    void SelectionCountryType(CountryType type)
    {
        curSelectType = type;
        foreach (var bed in corPorateItems)
            bed.SetSelectState(bed.countryType == type);
        var levels = Farms.OfFaction(type);
        framLevelItemPrefab.Fill(levels, (item, level) => item.SetData(level, () => Farms.Enter(this, level)));
        countryIconPrefab.Fill([(int)type], static (icon, faction) => GameCommon.SetSprite(icon, GameCommon.GetCountryIcon(faction)));
        helperIconPrefab.Fill([.. levels.SelectMany(static level => level.allowType).Distinct()], static (icon, faction) => GameCommon.SetSprite(icon, GameCommon.GetCountryIcon(faction)));
        RefreshCostInfo();
    }

    void RefreshCostInfo() => costText.Text = Farms.Left(FarmType.CorporateFactions, "PveFarm_CostKey");
}
