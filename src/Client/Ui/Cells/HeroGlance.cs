using Client.Modules;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Cells;

/// <summary>The most important about a hero, in a bubble that points at the hero's card.</summary>
public sealed partial class HeroGlance : LayoutScript
{
    const float Margin = 16;

    protected override void Created() => closeButton.Clicked = () => Node.Active = false;

    public void Show(HeroInfoData hero, Node card)
    {
        if (GameTables.Current.HeroBase.GetElement(hero.heroId) is not { } row)
            return;
        Node.Active = true;
        var at = Node.Parent!.Rect!.ToLocal(new(card.WorldPosition.X, card.WorldPosition.Y));
        var reach = (UIManager.Instance.SizeDelta.X - window.Rect!.Width) / 2 - Margin;
        Node.Position = new(Math.Clamp(at.X, -reach, reach), Node.Position.Y, 0);
        arrowImage.Node.Position = arrowImage.Node.Position with { X = Math.Clamp(at.X - Node.Position.X, -window.Rect.Width / 2 + 30, window.Rect.Width / 2 - 30) };

        heroItem.SetData(hero);
        heroNameText.Text = LanguageManager.GetValue(row.NameKey);
        heroLevelText.Text = GameCommon.Format("ExploreGrid_Level", hero.heroLevel);
        heroBattleValueText.Text = GameCommon.Count(hero.heroBattleValue);
        HeroBadge.Show(window, row);
        Fill(superSkill, SKILL_TYPE.ACTIVE);
        Fill(awakeSkill, SKILL_TYPE.AWAKEN);

        void Fill(SkillIcon icon, SKILL_TYPE type)
        {
            var skill = hero.equipedSkills.Find(id => GameTables.Current.SkillBase.GetElement(id)?.Type == (int)type);
            icon.SetData(skill, hero.mSkillList.GetValueOrDefault(skill), hero);
        }
    }
}
