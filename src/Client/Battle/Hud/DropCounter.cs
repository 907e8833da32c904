/*
 * Keeps running totals of gold and chests for the battle display; amounts below one are ignored,
 * others are added and make the label that changed pop.
 */
using Engine.Motion;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;

namespace Client.Battle.Hud;

/// <summary>What has fallen from the enemies so far.</summary>
public sealed partial class DropCounter : LayoutScript
{
    int gold, chests;

    public void Reset()
    {
        gold = chests = 0;
        dropgold.Text = dropTreasure.Text = "0";
    }

    public void AddDropGold(int amount)
    {
        if (amount <= 0)
            return;
        gold += amount;
        Pop(dropgold, gold);
    }

    public void AddTreasure(int count)
    {
        if (count <= 0)
            return;
        chests += count;
        Pop(dropTreasure, chests);
    }

    static void Pop(Label label, int value)
    {
        label.Text = GameCommon.Count(value);
        // Set before the tween starts, so each gain shrinks visibly from 1.35 back to 1.
        label.Node.Scale = new Vector3(1.35f);
        label.Node.ScaleTo(1, 0.2f);
    }
}
