using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>What a VIP level brings, as the table has it.</summary>
public sealed partial class UI_VIPPrivilegeItem : LayoutScript
{
    public void SetData(int vipLevel)
    {
        titleText.Text = GameCommon.Format("Recharg_PrivilegeTitle", vipLevel);
        if (GameTables.Current.VIPData.GetElement(vipLevel) is { } row)
            contentText.Text = GameCommon.Format("Recharg_PrivilegeContent", row.buyEnergy, row.exchangeGold, row.raidTickets, row.maxEnergyInc, row.friendCount);
    }
}
