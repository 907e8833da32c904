using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Shop;

/// <summary>What a VIP level brings, as the table has it.</summary>
public sealed partial class UI_VIPPrivilegeItem : LayoutScript
{
    public void SetData(int vipLevel)
    {
        titleText.Text = GameCommon.Format("Recharg_PrivilegeTitle", vipLevel);
        if (GameTables.Current.VIPData.GetElement(vipLevel) is not { } row)
            return;

        // Each line of the text tells one number; nobody needs to read of nothing.
        int[] numbers = [row.buyEnergy, row.exchangeGold, row.raidTickets, row.maxEnergyInc, row.friendCount];
        var lines = GameCommon.Format("Recharg_PrivilegeContent", [.. numbers]).Split('\n');
        contentText.Text = string.Join('\n', lines.Where((_, line) => numbers[line] > 0));
    }
}
