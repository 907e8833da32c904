using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>Conditions of one kind, of which one may be chosen.</summary>
public sealed partial class UI_ForMationConditionGroup : LayoutScript
{
    ZOR_Data_ConditionFilters[] rows = [];
    int chosen = -1;

    /// <summary>Points of the chosen one.</summary>
    public int GetPoint => Array.Find(rows, row => row.ID == chosen)?.Points ?? 0;

    /// <summary>The player has chosen another one, or none.</summary>
    public Action? Changed { get; set; }

    public IEnumerable<int> GetSelectionCondition => chosen > 0 ? [chosen] : [];

    /// <param name="stored">What was chosen last time, of all kinds.</param>
    public void SetData(ConditionGroupType kind, IReadOnlyList<int> stored)
    {
        rows = [.. GameTables.Current.ConditionFilters.Where(row => row.GroupID == (int)kind)];
        chosen = Array.Find(rows, row => stored.Contains(row.ID))?.ID ?? -1;
        groupName.Text = GameCommon.GetConditionFilterTitle(kind);
        Refresh();
    }

    public void ClearAllData()
    {
        chosen = -1;
        Refresh();
    }

    void OnSelectConditionItem(int id)
    {
        chosen = id == chosen ? -1 : id;
        Refresh();
        Changed?.Invoke();
    }

    void Refresh() => conditionItem.Fill(rows, (item, row) => item.SetData(row, row.ID == chosen, OnSelectConditionItem));
}

public sealed partial class UI_ForMationConditionItem : LayoutScript
{
    public void SetData(ZOR_Data_ConditionFilters row, bool isChosen, Action<int> clicked)
    {
        levelText.Text = GameCommon.Count(row.Points);
        // The icon has room for one faction only.
        contentText.Text = GameCommon.Format(row.Desc, string.Join(" + ", row.GroupID == (int)ConditionGroupType.TypeAllow ? row.ParaVariable.Select(GameCommon.GetCountryDes) : []));
        GameCommon.SetSprite(iconImage, GameCommon.GetConditionFilterIcon(row.ID));
        selectingImage.Node.Active = isChosen;
        Node.Get<Button>()!.Clicked = () => clicked(row.ID);
    }
}
