using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Input;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Battle;
using Shared.Tables;

namespace Client.Battle.Hud;

/// <summary>A hero of the player at the lower edge: a tap casts the ultimate, a drag towards the enemy the awakening.</summary>
public sealed partial class UI_BattleHeroItem : LayoutScript
{
    /// <summary>A shorter drag has no direction.</summary>
    const float LeastDrag = 0.1f;

    const int Steps = 200;

    SceneAI_BattleAuto battle = null!;
    string hindrance = "";
    float home;

    public BattleExCharacter? Hero { get; private set; }

    /// <summary>May stop the fight until a certain hero gets his order.</summary>
    public UI_BattleGuide Guide { get; set; } = null!;

    /// <summary>Its number among the player's cards.</summary>
    public int Place { get; set; }

    /// <summary>Says in a word that the hero can be called on, for players who have heard what that means.</summary>
    public bool SaysReady { get; set; }

    protected override void Created()
    {
        var button = Node.Get<Button>()!;
        (button.Clicked, button.Sound) = (Cast, ""); // a call is heard by itself
    }

    public void Show(BattleExCharacter hero, SceneAI_BattleAuto controller)
    {
        (Hero, battle) = (hero, controller);
        Node.Active = true;
        comboEffectAnimation.Node.Active = BuffRoot.Active = false;
        hindrance = "";
        home = heroHead.Node.Position.X;
        GameCommon.SetSprite(heroHead, GameTables.Current.HeroBase.GetElement(hero.Hero.contentID)?.FaceResourcePath, GameCommon.GetFaceResource(hero.Hero.contentID, hero.Hero.skinID));

        var skills = BattleTables.Of(GameTables.Current);
        var ultimate = hero.Hero.lSkills.Select(skill => skills.FindSkill(skill.skillID)).FirstOrDefault(static skill => skill?.Type == SKILL_TYPE.ACTIVE);
        superSkillIcon.Node.Active = ultimate is not null;
        if (ultimate is not null)
            GameCommon.SetSprite(superSkillIcon, ultimate.Data._Iconway, ultimate.Data.SkillIcon);
        var canAwaken = hero.mCharaData.HasSkill(SKILL_TYPE.AWAKEN);
        awakeSkillLock.Node.Active = !canAwaken;

        // Without an awakening to drag for, a hasty click that slips still counts.
        Node.GetOrAdd<PointerListener>().DragEnded = canAwaken ? pointer => Awaken(pointer.Position.X - pointer.PressPosition.X) : null;
        Refresh();
    }

    /// <summary>Every frame; what has not changed costs nothing.</summary>
    public void Refresh()
    {
        if (Hero is not { } hero)
            return;
        var data = hero.mCharaData;

        // Whoever has been raised by the enemy is as lost to the team as the fallen.
        var isDown = hero.IsDead || data.Hp <= 0 || hero.Field.SideOf(hero) != hero.Side;
        lifeBar.FillAmount = isDown ? 0 : Step(data.Hp / Math.Max(data.MaxHp, 1));
        downMark.Active = isDown;
        dial.Get<Group>()!.Look = isDown ? Look.Grey : Look.Normal;

        // Both rings are halves: the golden one fills from the bottom up on the right, the violet one on the left.
        skillcd.FillAmount = isDown ? 0.5f : 0.5f + Step(1 - data.RestOf(SKILL_TYPE.ACTIVE)) / 2;
        awakenSkillCd.FillAmount = isDown || awakeSkillLock.Node.Active ? 0 : Step(1 - data.RestOf(SKILL_TYPE.AWAKEN)) / 2;

        var takesOrders = !isDown && battle.BattlePhash == BattlePhase.Battle;
        var isReady = takesOrders && data.CanCast(SKILL_TYPE.ACTIVE);
        var isAwake = takesOrders && data.CanCast(SKILL_TYPE.AWAKEN);
        var isNext = takesOrders && battle.Fight.NextHero == hero.Hero.contentID;
        ordinarySkillEffect.Node.Active = isReady && !isAwake;
        awakenSkillEffect.Node.Active = isAwake;

        // Only who takes orders calls for them.
        var waits = !battle.Fight.IsAutomatic;
        var calls = waits && isReady && !isAwake;
        if (calls && !superSkillEffect.Active)
            NewPlayerGuideManager.Instance.Tell(PlayerGuideType.SkillPowerFull);
        superSkillEffect.Active = calls;
        awakerSkillEffect.Active = waits && isAwake;
        readyTag.Node.Active = SaysReady && waits && (isReady || isAwake) && !isNext;
        queuedMark.Node.Active = queuedTag.Node.Active = isNext;
        ShowHindrance(isDown ? "" : HindranceOf(data));
    }

    /// <summary>His skill has joined a combo.</summary>
    public void PlayComBoEffect(int level)
    {
        if (level is < 1 or > 4)
            return;
        GameCommon.SetSprite(comboEffectAnimation, UI_BattleMain.ComboPicture(level), native: true);
        var badge = comboEffectAnimation.Node;
        badge.Active = true;
        badge.Scale = new(2.4f);
        badge.ScaleTo(1, 0.18f).Eased(Ease.InCirc);
        After(1, () => badge.Active = false);
    }

    void Cast()
    {
        if (!Order(SKILL_TYPE.ACTIVE))
        {
            Stage.PlaySound("click");
            return;
        }

        SoundManager.StaticPlaySE("Game/Sound/SE/special");
        NewPlayerGuideManager.Instance.Tell(PlayerGuideType.UseSkill);
    }

    void Awaken(float way)
    {
        var towards = Hero?.Side == BATTLE_SIDE.B ? -1 : 1;
        if (way * towards < LeastDrag || !Order(SKILL_TYPE.AWAKEN))
            return;
        SoundManager.StaticPlaySE("Game/Sound/SE/awaken");
        Nudge(30 * towards);
    }

    bool Order(SKILL_TYPE skill)
    {
        if (Hero is not { IsDead: false } hero || battle.BattlePhash != BattlePhase.Battle || battle.Clock.IsHeldBeside(Guide) || !Guide.Allows(Place, isDragged: skill == SKILL_TYPE.AWAKEN) || !battle.Fight.Order(hero.charId, skill))
            return false;
        Guide.Trigger(skill == SKILL_TYPE.AWAKEN ? UI_BattleGuide.TriggerType.S_SKILL_CLOSE : UI_BattleGuide.TriggerType.N_SKILL_CLOSE, Place);

        // Where others decide, an order may be given in vain.
        return hero.mCharaData.CanCast(skill);
    }

    void Nudge(float by)
    {
        var head = heroHead.Node;
        head.MoveTo(new(home + by, head.Position.Y, 0), 0.1f);
        head.Animate(0.3f, t => head.Position = new(home + by * (1 - t), head.Position.Y, 0)).Eased(Ease.OutElastic).Delayed(0.15f);
    }

    void ShowHindrance(string icon)
    {
        if (hindrance == icon)
            return;
        hindrance = icon;
        BuffRoot.Active = icon != "";
        if (icon != "")
            GameCommon.SetSprite(buffIcon, "Game/UIAtlas/BuffIcon", icon);
    }

    /// <summary>The sign of what keeps him from obeying, the worst first. What he has become immune to does not.</summary>
    static string HindranceOf(BattleDataCharacter data) =>
        data.IsStunned ? "EfIc_01_Stun" : data.IsSilenced ? "EfIc_03_Silence" : data.IsCharmed ? "EfIc_02_Confuse" : "";

    /// <summary>Shares change in steps that can be seen, so that a ring is not drawn anew in every frame.</summary>
    static float Step(float share) => MathF.Round(Math.Clamp(share, 0, 1) * Steps) / Steps;
}
