/*
 * Fills a bubble with one hero's name, level, strength and two skills, and places it beside the
 * tapped card. Show does nothing for a hero without a table row; otherwise it activates the node,
 * lets Place set bubble and arrow, then fills the contents. The close button only deactivates the
 * node, so the bubble can be shown again.
 */
using Client.Modules;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Cells;

/// <summary>The most important about a hero, in a bubble that points at the hero's card.</summary>
public sealed partial class HeroGlance : LayoutScript
{
    const float Margin = 16;
    const float CardHalf = 66;
    const float ArrowMargin = 40;

    protected override void Created() => closeButton.Clicked = () => Node.Active = false;

    public void Show(HeroInfoData hero, Node card)
    {
        if (GameTables.Current.HeroBase.GetElement(hero.heroId) is not { } row)
            return;
        Node.Active = true;
        Place(card);

        heroItem.SetData(hero);
        heroNameText.Text = LanguageManager.GetValue(row.NameKey);
        heroLevelText.Text = GameCommon.Format("ExploreGrid_Level", hero.heroLevel);
        heroBattleValueText.Text = GameCommon.Count(hero.heroBattleValue);
        HeroBadge.Show(window, row);
        Fill(superSkill, SKILL_TYPE.ACTIVE);
        Fill(awakeSkill, SKILL_TYPE.AWAKEN);

        void Fill(SkillIcon icon, SKILL_TYPE type)
        {
            // Find gives 0 when no equipped skill has this type, and the icon hides itself if the
            // id has no row. A skill missing from mSkillList gets level 0, which the icon draws
            // grey.
            var skill = hero.equipedSkills.Find(id => GameTables.Current.SkillBase.GetElement(id)?.Type == (int)type);
            icon.SetData(skill, hero.mSkillList.GetValueOrDefault(skill), hero);
        }
    }

    /// <summary>Below the card, or above one in the lower half of the screen.</summary>
    void Place(Node card)
    {
        var (at, size) = (Node.Parent!.Rect!.ToLocal(new(card.WorldPosition.X, card.WorldPosition.Y)), window.Rect!.Size);
        // Math.Clamp throws on a negative reach, so the window must leave Margin free on both
        // sides.
        var reach = (UIManager.Instance.SizeDelta.X - size.X) / 2 - Margin;
        var side = at.Y < 0 ? 1 : -1;
        Node.Position = new(Math.Clamp(at.X, -reach, reach), at.Y + side * (CardHalf + size.Y / 2), 0);
        arrowImage.Node.Position = new(Math.Clamp(at.X - Node.Position.X, ArrowMargin - size.X / 2, size.X / 2 - ArrowMargin), -side * size.Y / 2, 0);
        arrowImage.Node.Rotation = new(0, 0, side > 0 ? 0 : 180);
    }
}
