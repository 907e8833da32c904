/*
 * Lets the player pick a Formation's captain skill on a panel that the close button hides again.
 * Show has to run first, since Refresh and Choose both work on the formation it stores. A tap on
 * an item travels through the callback given to SetData back to Choose, which changes the team and
 * redraws the list.
 */
using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>The choice of the skill that serves the whole team.</summary>
public sealed partial class FormationCaptain : LayoutScript
{
    Formation formation = null!;

    /// <summary>Told after another skill was chosen.</summary>
    public Action? Changed { get; set; }

    protected override void Created() => ultimateSkillCloseButton.Clicked = () => Node.Active = false;

    public void Show(Formation formation)
    {
        this.formation = formation;
        Node.Active = true;
        Refresh();
    }

    /// <summary>Shows the icon of the team's skill, or nothing.</summary>
    public static void ShowIcon(Image icon, int skill)
    {
        var row = GameTables.Current.SkillBase.GetElement(skill);
        icon.Node.Active = row is not null;
        GameCommon.SetSprite(icon, row?._Iconway, row?.SkillIcon);
    }

    void Refresh()
    {
        var (player, tables, chosen) = (DataManager.Instance.platerData, GameTables.Current, formation.Team.CaptainSkill);
        // A skill has to be unlocked and also have a row in SkillBase, so that each item offered
        // has an icon to show.
        ultimateSkillItem.Fill(tables.PlayerUltimateSkill.Where(row => player.IsUnlockSkill(row.id) && tables.SkillBase.GetElement(row.skillid) is not null).ToList(),
            (choice, row) => choice.SetData(row.skillid, row.skillid == chosen, Choose));

        var skill = tables.SkillBase.GetElement(chosen);
        var level = player.GetUltimateSkillLevel(chosen);
        selectionSkillNameText.Text = skill is null ? "" : LanguageManager.GetValue(skill.NameKey);
        selectionSkillLevelText.Text = skill is null ? "" : GameCommon.Format("ExploreGrid_Level", level);
        selectionSkillDesText.Text = skill is null ? LanguageManager.GetValue("Formation_NoCaptain") : SkillText.Describe(skill, level);
    }

    void Choose(int skill)
    {
        // The team changes first, because Refresh reads CaptainSkill from it to mark the chosen
        // item.
        formation.ChooseCaptainSkill(skill);
        Refresh();
        Changed?.Invoke();
        NewPlayerGuideManager.Instance.Tell(PlayerGuideType.TeamSkillBattleComplete);
    }
}

public sealed partial class UI_UltimateSkillItem : LayoutScript
{
    public void SetData(int skill, bool isChosen, Action<int> clicked)
    {
        FormationCaptain.ShowIcon(skillIconImage, skill);
        skillSelectionState.Node.Active = isChosen;
        // Assigned, not added: filling the same item again replaces its handler, so a tap reports
        // the new skill alone.
        Node.Get<Button>()!.Clicked = () => clicked(skill);
        NewPlayerGuideManager.Instance.AddGuideObject(skill, Node);
    }
}
