namespace Client.Ui.Expedition;

/// <summary>Before the autopilot takes over in a thunderstorm: the mischief that it shall play on everybody it meets.</summary>
[Panel(UITYPE.UI_ExpeditionSelectDeBuffPanel, "Game/UI/Expedition/UI_ExpeditionSelectDeBuffPanel")]
public sealed partial class UI_ExpeditionSelectDeBuffPanel : UIBase
{
    SkillPair mischief = null!;
    int slot;

    /// <summary>The player has chosen, and not only closed the panel.</summary>
    public Action? Confirmed { get; set; }

    public override void OnInit()
    {
        mischief = new("B", skillGroupB1, skillGroupB2);
        closebutton.Clicked = CloseUI;
        battleButton.Clicked = () =>
        {
            mischief.Keep();
            Confirmed?.Invoke();
            CloseUI();
        };
    }

    public void SetData(int island) => slot = island;

    public override void Refresh()
    {
        var skills = StartSkills.MischiefOf(slot);
        mischief.Show(skills);
        skillGroup.Active = skills.Length > 0;
    }
}
