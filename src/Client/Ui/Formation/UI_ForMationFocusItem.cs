/*
 * Fills one row of a team's plan and passes its buttons and drag gestures on to a FormationOrder.
 * SetData must come before any input, because it supplies the order, formation and index that the
 * handlers read when they fire. It writes what depends on the entry's skill, then calls
 * RefreshComBoInfo for what depends on the row's position and its combo.
 */
using Client.Modules;
using Engine.Input;
using Engine.Motion;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>One entry of the plan: whose turn it is, with which skill, and what is linked to it.</summary>
public sealed partial class UI_ForMationFocusItem : LayoutScript
{
    FormationOrder order = null!;
    Formation formation = null!;

    public int index { get; private set; }

    protected override void Created()
    {
        // The handlers read order and index when they fire, so a row that SetData gives another
        // index needs no new wiring.
        upButton.Clicked = () => order.SetGuildBattleSort(index, -1);
        downButton.Clicked = () => order.SetGuildBattleSort(index, 1);
        deleteButton.Clicked = () => order.DeleteSkillSort(index);
        skillComboButton.Clicked = () => order.Unlink(index);
        skillComboButton.Node.Add(new PointerListener { DragBegun = _ => order.OnBeginDrag(index), Dragged = pointer => order.OnDrag(pointer), DragEnded = _ => order.OnDragEnd() });
    }

    public void SetData(FormationOrder order, Formation formation, int index)
    {
        (this.order, this.formation, this.index) = (order, formation, index);
        var entry = formation.Team.Plan.Entries[index];
        var hero = formation.Heroes.GetValueOrDefault(entry.heroID);
        var isTeamSkill = entry.type == (int)CharacterType.TeamCharacter;
        heroitem.Node.Active = skillComboButton.Node.Active = !isTeamSkill;
        teamSkillIcon.Node.Active = isTeamSkill;
        heroitem.SetData(hero);
        // An unknown skill id leaves icon, name, level, cooldown and description as they were.
        if (GameTables.Current.SkillBase.GetElement(entry.skillID) is { } skill)
        {
            // A hero's skill counts as level 1 both when the hero is missing and when its skill
            // list lacks the skill.
            var level = isTeamSkill ? DataManager.Instance.platerData.GetUltimateSkillLevel(skill.Id) : hero?.mSkillList.GetValueOrDefault(skill.Id, 1) ?? 1;
            GameCommon.SetSprite(isTeamSkill ? teamSkillIcon : skillIcon, skill._Iconway, skill.SkillIcon);
            skillNameText.Text = LanguageManager.GetValue(skill.NameKey);
            skillLevelText.Text = GameCommon.Format("ExploreGrid_Level", level);
            cdText.Text = GameCommon.Format("CommonCD", SkillText.CoolTime(skill, level, hero));
            skillDescribeText.Text = SkillText.Describe(skill, level, hero);
        }

        RefreshComBoInfo();
    }

    public void RefreshComBoInfo()
    {
        var plan = formation.Team.Plan;
        // In a combo of three, places 0 and 1 draw the line onward and place 2 does not.
        var (place, length) = plan.ComboAt(index);
        upButton.Node.Active = index > 0;
        downButton.Node.Active = index + 1 < plan.Count;
        indexText.Text = GameCommon.Count(plan.TurnOf(index));
        comboBack.Node.Active = length > 1;
        comboLine.Node.Active = place < length - 1;
        // What joins a combo says what it gains instead of when it could be used alone.
        skillLevelText.Node.Active = cdText.Node.Active = place == 0;
        comboLevelImage.Node.Active = comboMpImage.Node.Active = place > 0;
        comboLevelImage.Text = GameCommon.GetComBoLevel(place);
        comboMpImage.Text = GameCommon.GetComBoLevelMp(place);
        SetShowErrorState(false);
    }

    /// <summary>This one cannot join the combo.</summary>
    public void SetShowErrorState(bool on) => errorImage.Node.Active = on;

    /// <summary>Comes from where its entry stood before.</summary>
    public void SlideFrom(Vector3 way, float seconds)
    {
        // The jump comes first, so the row seems to start at its old spot and glides back to zero,
        // its resting position.
        body.Node.Position = way;
        body.Node.MoveTo(Vector3.Zero, seconds);
    }
}
