using Engine.Ui.Layouts;

namespace Client.Battle.Results;

/// <summary>What one fighter has done to the other side.</summary>
public sealed partial class UI_DamageRow : LayoutScript
{
    public HeroItem Head => head;

    /// <param name="most">By the strongest of both sides.</param>
    public void SetDamage(int damage, int most)
    {
        HurtValueText.Text = GameCommon.Count(damage);
        Slider.Value = most > 0 ? (float)damage / most : 0;
    }
}
