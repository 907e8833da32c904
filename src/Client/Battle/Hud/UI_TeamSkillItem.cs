using System.Globalization;
using Client.Battle.Flow;
using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Battle;
using Shared.Battle.Skills;

namespace Client.Battle.Hud;

/// <summary>The captain's own skill: one large button with the seconds until it is there again.</summary>
public sealed partial class UI_TeamSkillItem : LayoutScript
{
    SceneAI_BattleAuto battle = null!;
    BATTLE_SIDE side;
    int tenths;

    protected override void Created() => (skillButton.Clicked, skillButton.Sound) = (Cast, ""); // a call is heard by itself

    /// <summary>Nothing is shown for a team without such a skill.</summary>
    public void Show(BATTLE_SIDE whose, SceneAI_BattleAuto controller)
    {
        (side, battle, tenths) = (whose, controller, -1);
        Node.Active = Skill is not null;
        if (Skill is not { } skill)
            return;
        GameCommon.SetSprite(skillIconImage, skill.Row.Data._Iconway, skill.Row.Data.SkillIcon);
        Refresh();
    }

    /// <summary>Every frame; what has not changed costs nothing.</summary>
    public void Refresh()
    {
        if (!Node.Active || Skill is not { } skill)
            return;
        var rest = skill.coolTimeMax > 0 ? Math.Clamp(skill.coolTime / skill.coolTimeMax, 0, 1) : 0;
        skillCdImage.FillAmount = MathF.Ceiling(rest * 100) / 100;
        skillCdImageEffect.Node.Active = battle.BattlePhash == BattlePhase.Battle && skill.RefreshCanUse(0);
        var left = (int)MathF.Ceiling(Math.Max(skill.coolTime, 0) * (skill.coolTime < 10 ? 10 : 1)) * (skill.coolTime < 10 ? 1 : 10);
        if (tenths == left)
            return;
        tenths = left;
        remainingSecondsText.Text = left <= 0 ? "" : (left / 10f).ToString(left < 100 ? "0.0" : "0", CultureInfo.InvariantCulture);
    }

    /// <summary>A tap would cast it.</summary>
    public bool IsReady => Node.Active && Skill?.RefreshCanUse(0) == true;

    /// <summary>May stop the fight until the skill is cast.</summary>
    public UI_BattleGuide Guide { get; set; } = null!;

    /// <summary>Told whenever the player casts it.</summary>
    public Action? Called { get; set; }

    BEXScript_SkillData? Skill => battle.Fight.CaptainOf(side)?.mData.mSuperSkill;

    void Cast()
    {
        if (battle.BattlePhash != BattlePhase.Battle || battle.Clock.IsHeldBeside(Guide) || !Guide.AllowsCaptain || !battle.Fight.OrderTeam(side, SKILL_TYPE.ACTIVE))
        {
            Stage.PlaySound("click");
            return;
        }

        SoundManager.StaticPlaySE("Game/Sound/SE/ultimate");
        Called?.Invoke();
        Guide.TriggerM(UI_BattleGuide.TriggerType.TEAMSKILLCLOSE, battle, -1, null);
    }
}
