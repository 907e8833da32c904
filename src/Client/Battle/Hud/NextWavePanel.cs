/*
 * Slides a preview of the coming enemies in and out along X. Showing activates the node, fills the
 * first enemy's item and attribute texts, then spreads the others over the fixed slots; hiding
 * deactivates the node only once the slide has ended.
 */
using System.Globalization;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Net.Packets;

namespace Client.Battle.Hud;

/// <summary>Who waits in the next round: the first enemy with his strength, and the others.</summary>
public sealed partial class NextWavePanel : LayoutScript
{
    const float Shown = 615, Hidden = 1016;

    public void ShowExitInfo(IReadOnlyList<HeroInfo> enemies)
    {
        Node.Active = true;
        Slide(Shown, 0.2f);
        if (enemies.Count > 0)
        {
            strongestHeroItem.SetData(enemies[0]);
            var strength = enemies[0].lParams;
            Tell(hptext, "ObjLanguageKey_-6033252", HeroAttr.MaxHp);
            Tell(pAttkText, "ObjLanguageKey_-6049030", HeroAttr.PhyAtk);
            Tell(mAttkText, "ObjLanguageKey_-6053944", HeroAttr.MagicAttack);
            Tell(pDefText, "ObjLanguageKey_-6072180", HeroAttr.PhyDef);
            Tell(mDefText, "ObjLanguageKey_-6077508", HeroAttr.MagicDef);

            void Tell(Label label, string key, HeroAttr attribute)
            {
                // A missing attribute gives null, which fails to parse and leaves 0; a fraction is
                // cut off, so "12.9" shows as 12.
                var value = strength.Find(known => known.paramHash == (int)attribute)?.paramValue;
                _ = float.TryParse(value, CultureInfo.InvariantCulture, out var amount);
                label.Text = GameCommon.Format(key, (long)amount);
            }
        }

        for (var i = 0; i < exitHerosItem.Length; i++)
        {
            // Enemy 0 has his own item, so with three enemies slots 0 and 1 are filled.
            exitHerosItem[i].Node.Active = i + 1 < enemies.Count;
            if (i + 1 < enemies.Count)
                exitHerosItem[i].SetData(enemies[i + 1]);
        }
    }

    public void HideExitInfo()
    {
        if (Node.Active)
            Slide(Hidden, 0.5f).Then(() => Node.Active = false);
    }

    Tween Slide(float to, float seconds)
    {
        // Otherwise a hide still under way would switch off a panel just shown again.
        Stage.Tweens.Kill(Node);
        return Node.MoveTo(Node.Position with { X = to }, seconds);
    }
}
