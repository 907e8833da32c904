/*
 * Keeps the battle display in step with the battle that the scene manager holds at present. Update
 * and Refresh both go through CatchUp, which follows a new battle, rebuilds the cards when fight,
 * wave, team or number of fighters differ, enters the phase and then shows the current values.
 * Between these polls the battle's events call Enter for phases and Hear for records. Follow and
 * Leave are a pair: one subscribes and sets battle and field, the other undoes both, and members
 * that read Offer need a battle in between.
 */
using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Input;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Script;

namespace Client.Battle.Hud;

/// <summary>
/// What lies over a fight. It follows the present battle by itself, so whoever leads the battle only opens it. What it offers
/// stands in the plan's <see cref="HudLook"/>; each of its parts is a script of its own.
/// </summary>
[Panel(UITYPE.UI_BattleMain, "Game/UI/BattleUI/UI_BattleMain", Layer = UI_PRIORITY.MAIN, Back = 2)]
public sealed partial class UI_BattleMain : UIBase
{
    /// <summary>
    /// Index 0 belongs to level 1, and levels outside the range are clamped: 0 gives Combo2 and 7
    /// gives Combo5.
    /// </summary>
    static readonly string[] Combos = ["Combo2", "Combo3", "Combo4", "Combo5"], Savings = ["ComboMp5", "ComboMp10", "ComboMp25", "ComboMp60"];

    /// <summary>How far a touch may miss a fighter's middle.</summary>
    static readonly Vector2 TouchReach = new(80, 120);

    /// <summary>
    /// A copy of the field's characters, taken in Initialize; CatchUp compares its count with the
    /// field's to notice a summoned fighter.
    /// </summary>
    readonly List<BattleExCharacter> fighters = [];
    /// <summary>
    /// Holds just the cards on show, in the order of their Place; cards without a hero are left
    /// out.
    /// </summary>
    readonly List<UI_BattleHeroItem> heroitemList = [];
    SceneAI_BattleAuto? battle;
    BattleComponent? field;
    /// <summary>
    /// Stays null from Leave until Initialize, so a newly followed battle cannot pass CatchUp's
    /// comparison and gets its cards.
    /// </summary>
    Fight? fight;
    (int Wave, int Team) seated;
    /// <summary>
    /// Set by Enter alone. Comparisons with it rely on the order in which the phases are declared.
    /// </summary>
    BattlePhase phase;

    /// <summary>The picture for a combo that has grown to this level, 1 being the first skill to join.</summary>
    public static string ComboPicture(int level) => $"Game/UIAtlas/BattleAtlas/{Combos[Math.Clamp(level, 1, Combos.Length) - 1]}";

    /// <summary>And for the energy that its members save.</summary>
    public static string SavingPicture(int level) => $"Game/UIAtlas/BattleAtlas/{Savings[Math.Clamp(level, 1, Savings.Length) - 1]}";

    /// <summary>The player's heroes, as their cards stand below.</summary>
    public IEnumerable<int> Team => heroitemList.Select(static card => card.Hero?.Hero.contentID ?? 0);

    /// <summary>
    /// Throws while no battle is followed, and so do CommandsBoth, Foe and FoeEnergy, which build
    /// on it.
    /// </summary>
    HudLook Offer => battle!.Plan.Hud;

    /// <summary>The player commands both teams. The first lessons are about his own.</summary>
    bool CommandsBoth => Offer is { IsTraining: true, Lessons: not Lessons.FirstSteps };

    BATTLE_SIDE Foe => Offer.OwnSide == BATTLE_SIDE.B ? BATTLE_SIDE.A : BATTLE_SIDE.B;

    /// <summary>The other team's energy, where that team stands.</summary>
    UI_BattleMpSlider FoeEnergy => Foe == BATTLE_SIDE.A ? mpLeftSlider : mpBSlider;

    public override void OnInit()
    {
        base.OnInit();
        PrepareEdges();
        PrepareButtons();
        skillRightPanel.Ended = skillLeftPanel.Ended = OnCutInEnded;
        ground.Node.Add(new PointerListener { Clicked = TouchField });
        teamRightSkillItem.Guide = teamLeftSkillItem.Guide = mGuide;
        teamRightSkillItem.Called = () => Discover(CaptainKey);
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<RealtimeTargetOfflineInformEvent>(news => ShowOpponentAway(news.offline));
    }

    public override void OnHide()
    {
        base.OnHide();
        // Unsubscribes, so that a hidden display no longer reacts to the battle; the next CatchUp
        // finds battle null and follows it afresh.
        Leave();
    }

    public override void Refresh() => CatchUp();

    protected override void Update(Time time)
    {
        if (CatchUp() is not { } present)
            return;
        // The frame's time is scaled by the battle clock's pace, so cut-ins run at the speed of
        // the fight.
        AdvanceCutIns(time.Delta * present.Clock.Pace);
        Teach(present.Fight);
    }

    /// <summary>Shows how things stand in the present battle.</summary>
    SceneAI_BattleAuto? CatchUp()
    {
        if (SceneManager.Instance.mSceneAI is not SceneAI_BattleAuto { Fight: not null, Field: not null } present || !present.Exists())
            return null;
        var isNew = battle != present;
        if (isNew)
            Follow(present);
        // Follow has already cleared fight through Leave, so this holds for each new battle. Later
        // it catches a new fight, wave or team, or a changed number of fighters.
        if (fight != present.Fight || seated != (present.Fight.Wave, present.Fight.Team) || fighters.Count != present.Field.Characters.Count)
            Initialize();
        // PhaseChanged reports later changes only, so the phase already reached is entered by
        // hand. This has to wait for Initialize, because Enter may read fight.
        if (isNew)
            Enter(present.BattlePhash);
        ShowValues(present.Fight);
        return present;
    }

    /// <summary>Takes up with a battle that has just begun.</summary>
    void Follow(SceneAI_BattleAuto present)
    {
        // The former battle must be let go before the fields are overwritten, or its events would
        // stay attached.
        Leave();
        (battle, field) = (present, present.Field);
        battle.PhaseChanged += Enter;
        field.Shown += Hear;
        field.LastBlow += OnLastBlow;
        field.InSight += exitScenePanel.HideExitInfo;
        ShowLook();
        ArrangeHeads();
        HideEdges();
        // The second argument is a random multiple of 1 / Phrases: with 4 phrases it is 0, 0.25,
        // 0.5 or 0.75.
        SoundManager.Instance.PlayBGM($"Game/Sound/BGS/{Offer.Music}", Random.Shared.Next(Offer.Phrases) / (float)Offer.Phrases);
        ChooseLesson();
    }

    void Leave()
    {
        // Each handler added in Follow is removed here while the references still exist. With
        // nothing followed these lines do nothing, so Leave may be called repeatedly.
        field?.Shown -= Hear;
        field?.LastBlow -= OnLastBlow;
        field?.InSight -= exitScenePanel.HideExitInfo;
        battle?.PhaseChanged -= Enter;
        battle?.Clock.Release(this);
        (battle, field, fight, given) = (null, null, null, null);
        fighters.Clear();
        heroitemList.Clear();
    }

    /// <summary>Shows who fights now; again with every wave, and when somebody was summoned.</summary>
    void Initialize()
    {
        var present = battle!;
        var isNewFight = fight != present.Fight;
        // A change of team or a summoned fighter within the same wave keeps the count.
        if (isNewFight || seated.Wave != present.Fight.Wave)
            fallenEnemies = 0;
        fight = present.Fight;
        // Remembers what the cards were built for; without it CatchUp would rebuild them every
        // frame.
        seated = (fight.Wave, fight.Team);
        fighters.Clear();
        fighters.AddRange(field!.Characters.Values);
        if (isNewFight)
        {
            ApplyChoices();
            ShowScore();
        }

        ShowTeams(fight);

        // Places run on across both rows, so the list is emptied once before the two calls. With
        // three heroes seated on the left, the first on the right gets place 3.
        heroitemList.Clear();
        Seat(heroHeadList, Offer.OwnSide, Offer.OwnSide != BATTLE_SIDE.B);
        // The right row is always team B. A player on side B therefore has his cards here, and the
        // left row is hidden.
        Seat(heroHeadRList, BATTLE_SIDE.B, CommandsBoth || Offer.OwnSide == BATTLE_SIDE.B);
        teamRightSkillItem.Show(Offer.OwnSide, present);
        if (CommandsBoth)
            teamLeftSkillItem.Show(BATTLE_SIDE.B, present);
        else
            teamLeftSkillItem.Node.Active = false;
    }

    void Seat(UI_BattleHeroItem[] cards, BATTLE_SIDE side, bool isShown)
    {
        cards[0].Node.Parent!.Active = isShown;
        var team = side == BATTLE_SIDE.B ? fight!.Teams.heroBInit : fight!.Teams.heroAInit;
        for (var i = 0; i < cards.Length; i++)
        {
            // A hidden row, a card beyond the team's size and a hero missing from the field all
            // end as null: the card is switched off and takes no place.
            var hero = isShown && i < team.Count ? field!.GetCharacter(team[i].charid) : null;
            cards[i].Node.Active = hero is not null;
            if (hero is null)
                continue;
            (cards[i].Guide, cards[i].Place) = (mGuide, heroitemList.Count);
            cards[i].Show(hero, battle!);
            heroitemList.Add(cards[i]);
        }
    }

    /// <returns>The number of the present fight in its match, from 0.</returns>
    int ShowScore()
    {
        // The header brings the wins from before this battle, or 0 to 0 without one.
        var (a, b) = (Offer.Header?.WonByA ?? 0, Offer.Header?.WonByB ?? 0);
        var (bouts, won) = (battle!.Results.Count, battle.Results.Count(static result => result.winSide == (int)BATTLE_SIDE.A));
        var round = a + b + battle.Bout;
        // Each result that A did not win counts for B. With a header of 1 to 0, three results and
        // two of them won by A, the score is 3 to 1.
        realtimebattleObject.ShowScore(a + won, b + bouts - won, round);
        return round;
    }

    /// <summary>Which of the player's teams is fighting, where he has several.</summary>
    void ShowTeams(Fight present)
    {
        teamIndexGroup.Node.Active = present.TeamCount > 1;
        for (var i = 0; i < teamIndexIcon.Length; i++)
        {
            teamIndexIcon[i].Node.Parent!.Active = i < present.TeamCount;
            // Teams count from 0 and those already past turn grey: with Team 1 of three, the first
            // icon is grey, the second is marked and the third is plain.
            teamIndexIcon[i].Look = i < present.Team ? Look.Grey : Look.Normal;
            teamIndexSelecImage[i].Node.Active = i == present.Team;
        }
    }

    void Enter(BattlePhase next)
    {
        phase = next;
        SetButtons(next == BattlePhase.Battle);
        settingButton.Interactable = next <= BattlePhase.SwitchTeam;
        switch (next)
        {
            case BattlePhase.EnterBattleField:
                PlayInterludeAnimation(isCovering: false);
                break;

            // The next match begins on an empty field.
            case BattlePhase.SwitchTeam when battle!.Results.Count > battle.Bout:
                // ShowScore gives the present number from 0, so adding 1 names the next match. It
                // also runs before the result text is copied below.
                preludeText.Text = DuelHeader.Caption(ShowScore() + 1);
                preludeScore.Text = realtimebattleObject.battleResultText.Text;
                PlayInterludeAnimation(isCovering: true);
                break;
            case BattlePhase.ExitScene:
                exitScenePanel.ShowExitInfo(fight!.Teams.heroBInit);
                break;
            case BattlePhase.Start:
                PlayStartBattleEffect();
                break;
            case BattlePhase.Battle:
                ShowEdges();
                break;
            case BattlePhase.Finish or BattlePhase.Ending or BattlePhase.Result:
                // A single bout has no running score to bring up to date.
                if (battle!.Plan.Bouts.Count > 1)
                    ShowScore();
                PlayInterludeAnimation(isCovering: false);
                given = null;
                mGuide.Initialization();
                StopCutIns();
                fighterTip.Show(null, field!);
                HideEdges(0.3f);
                break;
        }
    }

    void ShowValues(Fight present)
    {
        foreach (var card in heroitemList)
        {
            card.SaysReady = KnowsSkills;
            card.Refresh();
        }

        // The left of the pair is the player's own energy whichever side he plays; FoeEnergy picks
        // the slider for the other team.
        mpASlider.Refresh(present.EnergyOf(Offer.OwnSide));
        FoeEnergy.Refresh(present.EnergyOf(Foe));
        teamRightSkillItem.Refresh();
        teamLeftSkillItem.Refresh();
        fighterTip.Refresh();

        var (lifeA, lifeB) = (LifeOf(BATTLE_SIDE.A), LifeOf(BATTLE_SIDE.B));
        if (realtimebattleObject.Node.Active)
            realtimebattleObject.Refresh(present, lifeA, lifeB);
        else
            gameTimeObject.Refresh(present, lifeA, lifeB);
    }

    float LifeOf(BATTLE_SIDE side)
    {
        float life = 0, most = 0;
        foreach (var fighter in fighters)
            if (fighter.Side == side)
            {
                most += fighter.mCharaData.MaxHp;
                // A fighter now on another side than his own still adds his maximum here, but no
                // life. With two fighters of 1000, one at 500 and the other gone over, the result
                // is 500 / 2000 = 0.25.
                life += fighter.IsDead || field!.SideOf(fighter) != side ? 0 : Math.Max(fighter.mCharaData.Hp, 0);
            }

        // A side without fighters counts as 0 and avoids a division by zero.
        return most > 0 ? life / most : 0;
    }

    /// <summary>What the records of the fight mean for the display.</summary>
    void Hear(BEXScript_ActionBase record)
    {
        // Runs for each record that the field shows. Records without a matching case, such as a
        // normal skill outside training, change nothing here.
        switch (record)
        {
            case BEXScript_ActionSuperSkill { mCode: var cast }:
                CallOut(cast);
                if (Offer.IsTraining)
                    AddShowSkillInfo(cast.a, cast.i, cast.l);
                break;
            case BEXScript_ActionNormalSkill { mCode: var cast } when Offer.IsTraining:
                AddShowSkillInfo(cast.a, cast.i, cast.l);
                break;
            case BEXScript_ActionSideBuff { mCode: var change }:
                ((BATTLE_SIDE)change.a == Offer.OwnSide ? mpASlider : FoeEnergy).AddMpPoint(change.l);
                break;
            case BEXScript_ActionDamage { mCode: var hit } when hit.k != BATTLEEX_DAMAGETYPE.B:
                // Adds only while isRecordHurtIng is set; a character the field does not know
                // yields null, which matches no side.
                if (isRecordHurtIng && field!.GetCharacter(hit.a)?.Side == Offer.OwnSide)
                    comboPanel.AddHurt(hit.d + hit.e);
                break;
            case BEXScript_ActionDie { mCode: var fallen }:
                OnFallen(fallen);
                break;
        }
    }
}
