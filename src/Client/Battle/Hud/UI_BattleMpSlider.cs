/*
 * Shows one team's energy as a bar, points, growth and affordable combo. The battle display calls
 * Refresh with each update, so the last shown numbers are kept and texts are rewritten only when
 * they differ. AddMpPoint comes separately, when a record reports a change, and plays a short
 * popup beside the steady values.
 */
using System.Globalization;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Battle;

namespace Client.Battle.Hud;

/// <summary>The energy of a team in points, and the largest combo that it could pay for.</summary>
public sealed partial class UI_BattleMpSlider : LayoutScript
{
    static readonly Color Gained = new(140, 240, 106), Lost = new(242, 80, 95);

    /// <summary>What combos of two, three, four and five cost with their discounts, two points each.</summary>
    static readonly int[] comboNeedMp = [585, 855, 1080, 1200];

    /// <summary>
    /// No real value is -1, so the first Refresh fills in everything, even a combo level of 0.
    /// </summary>
    int value = -1, growth = -1, points = -1, most = -1, combo = -1;
    Tween? popup;

    public void Refresh(BEXScript_MpData energy)
    {
        // The share of the next point already charged: 250 energy at 100 a point with 2 full
        // points gives 0.5. At the maximum the bar is simply full, where the subtraction could
        // leave it empty.
        var charged = energy.value >= energy.MpvalueMax ? 1 : energy.value / energy.mpPerPoint - energy.skillPoint;
        slideSprite.FillAmount = MathF.Round(charged * 100) / 100;
        if (value != (int)energy.value)
        {
            value = (int)energy.value;
            mpText.Text = string.Create(CultureInfo.InvariantCulture, $"{value}/{(int)energy.valueMax}");
            // Needs the costs in ascending order. 900 pays for 585 and 855, so the last index is 1
            // and the level 2; below 585 the index is -1 and the level 0.
            ShowCombo(Array.FindLastIndex(comboNeedMp, need => value >= need) + 1);
        }

        if (growth != (int)energy.MpGrowSpeed)
        {
            growth = (int)energy.MpGrowSpeed;
            mpSpeed.Text = string.Create(CultureInfo.InvariantCulture, $"{growth}/s");
        }

        ShowPoints(energy.skillPoint, energy.SkillMaxPoint);
        freezingEffect.Node.Active = energy.MpGrowSpeed < energy.normalSpeed;
        accelerateEffect.Node.Active = energy.MpGrowSpeed > energy.normalSpeed;
        increaseUpperLimitEffect.Node.Active = energy.MpvalueMax > energy.normalValueMax;
        reduceUpperLimit.Node.Active = energy.MpvalueMax < energy.normalValueMax;
    }

    /// <summary>A skill has given or taken energy.</summary>
    public void AddMpPoint(int change)
    {
        if (change == 0)
            return;
        // An older popup left running would shrink the new number and wipe it at its end.
        popup?.Kill();
        Flare((change > 0 ? addMpPointEffect : reduceMpPointEffect).Node);
        addMpNumText.Text = change.ToString("+0;-0", CultureInfo.InvariantCulture);
        addMpNumText.Color = change > 0 ? Gained : Lost;
        addMpNumText.Node.Scale = Vector3.One;
        popup = addMpNumText.Node.ScaleTo(0, 0.5f).Eased(Ease.InBack).Delayed(1).Then(() => addMpNumText.Text = "");
    }

    void Flare(Node light)
    {
        // Likewise, an earlier flare must not switch the light off in the middle of this one.
        Stage.Tweens.Kill(light);
        light.Active = true;
        light.Scale = Vector3.One;
        light.ScaleTo(0, 1.2f).Eased(Ease.InQuad).Then(() => light.Active = false);
    }

    void ShowPoints(int full, int maximum)
    {
        if ((points, most) == (full, maximum))
            return;
        (points, most) = (full, maximum);
        staticSprite.Node.Active = full > 0;
        for (var i = 0; i < activePoints.Length; i++)
        {
            // With 3 full points and a maximum of 5, the first three are lit, the next two are
            // empty and the rest are barred.
            activePoints[i].Node.Active = i < full;
            noActivePoints[i].Node.Active = i >= full && i < maximum;
            stopPoints[i].Node.Active = i >= maximum;
        }
    }

    void ShowCombo(int level)
    {
        if (combo == level)
            return;
        combo = level;
        markObject.Active = level > 0;
        comboImage.Text = GameCommon.GetComBoLevel(level);
    }
}
