using System.Globalization;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;

namespace Client.Battle.Hud;

/// <summary>How long the last combo was, what it has done, and the best of this battle.</summary>
public sealed partial class ComboCounter : LayoutScript
{
    float hurt;

    /// <summary>The most damage of a single combo.</summary>
    public float comboMaxHurt { get; private set; }

    public void Reset()
    {
        hurt = comboMaxHurt = 0;
        comboMaxHurtValue.Text = "0";
        Node.Active = false;
    }

    /// <summary>A combo has grown; its damage counts from the second skill on.</summary>
    public void Extend(int level)
    {
        if (level <= 1)
            hurt = 0;
        Node.Active = true;
        GameCommon.SetSprite(comboCount, UI_BattleMain.ComboPicture(level), native: true);
        Pop(comboCount.Node, 1.25f);
        conboHurtValue.Text = Number(hurt);
    }

    public void AddHurt(float damage)
    {
        if (damage <= 0)
            return;
        hurt += damage;
        conboHurtValue.Text = Number(hurt);
        Pop(conboHurtValue.Node, 1);
        if (hurt <= comboMaxHurt)
            return;
        comboMaxHurt = hurt;
        comboMaxHurtValue.Text = Number(hurt);
    }

    static string Number(float value) => value.ToString("0", CultureInfo.InvariantCulture);

    static void Pop(Node node, float size)
    {
        node.Stage?.Tweens.Kill(node);
        node.Scale = new Vector3(size * 1.5f);
        node.ScaleTo(size, 0.2f).Eased(Ease.OutBack);
    }
}
