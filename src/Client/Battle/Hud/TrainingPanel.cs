using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Tables;

namespace Client.Battle.Hud;

/// <summary>On the training field: everything that a touched hero can do, to be cast at once.</summary>
public sealed partial class TrainingPanel : LayoutScript
{
    const float Aside = 210;

    protected override void Created() => Node.Get<Button>()!.Clicked = () => Node.Active = false;

    /// <param name="place">Where the fighter stands; the panel's arrow points there.</param>
    public void Show(BattleExCharacter hero, OwnFight fight, Vector2 place)
    {
        Node.Active = true;
        var towards = hero.Side == BATTLE_SIDE.A ? 1 : -1;
        Node.Position = new(Math.Clamp(place.X + towards * Aside, -520, 520), Math.Clamp(place.Y + 38, -80, 190), 0);
        var row = GameTables.Current.HeroBase.GetElement(hero.Hero.contentID);
        var skills = GameTables.Current.SkillBase;
        int[] all = row is null ? [] : [.. row.AttackList, .. row.SkillList.Where(id => skills.GetElement(id) is { Type: 1 or 2 })];

        // In the first training nobody has learnt everything yet.
        var known = all.Where(id => fight.UnitOf(hero.charId)?.mData.FindSkill(id) is not null).ToList();
        trainSkillItem.Fill(known, (item, skill) => item.SetData(skill, hero, fight));
    }
}

public sealed partial class UI_TrainSkillItem : LayoutScript
{
    BattleExCharacter hero = null!;
    OwnFight fight = null!;
    int skillid;

    protected override void Created() => Node.Get<Button>()!.Clicked = () => fight.Release(hero.charId, skillid);

    public void SetData(int skill, BattleExCharacter whose, OwnFight where)
    {
        (skillid, hero, fight) = (skill, whose, where);
        heroNameText.Text = "";
        UI_ComboSkillItem.Show(skill, whose, skillIconImage, skillNameText);
    }

    /// <summary>Nobody does two things at once.</summary>
    protected override void Update(Time time) =>
        Node.Get<Button>()!.Interactable = fight.UnitOf(hero.charId) is { currentAction: not (CHARACTER_ACTION.ATTACK or CHARACTER_ACTION.SKILL) };
}

/// <summary>What was cast, for who wants to know how it works.</summary>
public sealed partial class UI_ComboSkillItem : LayoutScript
{
    BEXScriptCharacterData? caster;
    int skillid, level;

    protected override void Created() => Node.Get<Button>()!.Clicked = Explain;

    public void SetData(int skill, int skillLevel, BattleExCharacter whose)
    {
        (skillid, level, caster) = (skill, skillLevel, whose.Field.UnitOf(whose.charId)?.mData);
        Show(skill, whose, skillIconImage, heronameText);
    }

    /// <summary>A skill with its sign and name; a plain attack has the face of the hero instead.</summary>
    internal static void Show(int skill, BattleExCharacter whose, Image icon, Label name)
    {
        if (GameTables.Current.SkillBase.GetElement(skill) is not { } row)
            return;
        if (row.Type == (int)SKILL_TYPE.NORMAL)
            GameCommon.SetHeroHead(icon, GameCommon.GetHeadResource(whose.Hero.contentID, whose.Hero.skinID));
        else
            GameCommon.SetSprite(icon, row._Iconway, row.SkillIcon);
        name.Text = LanguageManager.GetValue(row.Type == (int)SKILL_TYPE.NORMAL ? "SillType_Normal" : row.NameKey);
    }

    void Explain()
    {
        if (GameTables.Current.SkillBase.GetElement(skillid) is { } row)
            GameCommon.PushTips("", SkillText.Describe(row, level, caster), Node.WorldPosition, Node.Rect!.Size);
    }
}
