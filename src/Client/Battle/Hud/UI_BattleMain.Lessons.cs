using System.Globalization;
using Client.Api;
using Client.Battle.Flow;
using Engine.Motion;
using Shared.Battle;
using Shared.Tables;

namespace Client.Battle.Hud;

/// <summary>When a fight has something to teach: a combo and the captain's skill in the first ones, what its stage is for, and later what heroes learn.</summary>
public sealed partial class UI_BattleMain
{
    const int NoLesson = -1, ComboLesson = 500, SecondLesson = 600, TrainingLesson = 700, AwakenLesson = 800;
    const int TrainingStory = 999987, AutoStory = 999999, CaptainStory = 1000000;
    const int AutoLevel = 6;

    /// <summary>Energy for two skills that join, and for the captain's.</summary>
    const float ComboEnergy = 585, CaptainEnergy = 150;

    /// <summary>How much of the enemies' life the captain's skill needs to show what it can do. Otherwise its lesson waits for new enemies.</summary>
    const float CaptainTarget = 0.25f;

    /// <summary>Energy for three skills that join, the seconds in which their effects fade, and those that the player has for a combo of their own.</summary>
    const float TrainingEnergy = 855, AfterCombo = 4, OwnTry = 30;

    /// <summary>Seconds of a fight until everybody has met.</summary>
    const float FirstBlows = 1.5f;

    const string ComboKey = "ActComboSkillKey", CaptainKey = "ActTeamSkillKey", AwakenKey = "ActAwakenSkillKey", StageKey = "ActStageKey", AutoKey = "ClickAutoButton";

    /// <summary>What may still be taught in this fight; each begins when its moment has come.</summary>
    readonly List<(string Key, Func<Fight, bool> Begins)> lessons = [];
    string? given;
    int lastCombo;

    /// <summary>The first lesson about them has begun, or was given before.</summary>
    bool KnowsSkills => !lessons.Exists(static lesson => lesson.Key == ComboKey);

    /// <summary>Each lesson is given until it was followed to its end, or the player wants no more.</summary>
    void ChooseLesson()
    {
        lessons.Clear();
        mGuide.SetData(NoLesson, battle!, heroitemList);
        var look = battle!.Plan.Hud;
        if (look.Lessons == Lessons.FirstSteps)
        {
            Run(Train());
            return;
        }

        if (look.Lessons == Lessons.None || AClientApis.myAvatar is not { } avatar)
            return;
        mGuide.endEvent = _ =>
        {
            Learn();
            ChooseLesson();
        };
        mGuide.Skipped = () =>
        {
            Learn();
            lessons.Clear();
        };

        if (look.OwnLesson is > 0 and var own)
            Plan($"{StageKey}{own}", fight => TakeUp(own, fight));
        if (avatar.Level == AutoLevel)
            Plan(AutoKey, ShowAuto);
        if (avatar.Level < AutoLevel && !Plan(ComboKey, fight => IsReadyFor(ComboEnergy, 2) && TakeUp(ComboLesson, fight)))
            Plan(CaptainKey, ShowCaptain);
        Plan(AwakenKey, fight => TakeUp(AwakenLesson, fight));

        bool Plan(string key, Func<Fight, bool> begins)
        {
            var isNew = !PlayerPrefsManager.HasAvatarKey(key);
            if (isNew)
                lessons.Add((key, begins));
            return isNew;
        }
    }

    /// <summary>Every frame: the moment for a lesson, or for its next step, may have come.</summary>
    void Teach(Fight present)
    {
        if (mGuide.isDoing && !CanFollow(present))
            GiveUp();
        if (!mGuide.isDoing && mGuide.Next is null)
            Learn();
        if (phase != BattlePhase.Battle || present.IsAutomatic)
            return;
        for (var i = 0; i < lessons.Count && mGuide is { isDoing: false, Next: null } && !IsSkillEffectAct; i++)
            if (lessons[i].Begins(present))
            {
                given = lessons[i].Key;
                lessons.RemoveAt(i);
            }

        if (mGuide.isDoing || mGuide.Next is not { } step)
            return;

        // A combo is joined while the skill before is being called out, as the next one costs less only from then on. Everything else waits for a quiet moment.
        var skillsBefore = mGuide.id is ComboLesson or SecondLesson or TrainingLesson ? step.Id % 100 - 1 : 0;
        var joins = skillsBefore > 0;
        if (joins ? GetSideComboLevelCount(Offer.OwnSide) < skillsBefore : IsSkillEffectAct)
            return;
        if (MomentOf(step, present) is var (kind, whom))
            mGuide.Trigger(kind, whom);
        else if (joins)
            GiveUp();
    }

    /// <summary>The present lesson, if there is one, needs no repeating.</summary>
    void Learn()
    {
        if (given is not null)
            PlayerPrefsManager.SetAvatarInt(given, 1);
        given = null;
    }

    /// <summary>What the lesson waits for can still be done. Otherwise it would hold the fight for nothing.</summary>
    bool CanFollow(Fight present) => phase == BattlePhase.Battle && !present.IsAutomatic && mGuide.curTriggerType switch
    {
        UI_BattleGuide.TriggerType.N_SKILL => IsReady(heroitemList[mGuide.headIndex]),
        UI_BattleGuide.TriggerType.S_SKILL => IsReady(heroitemList[mGuide.headIndex], SKILL_TYPE.AWAKEN),
        UI_BattleGuide.TriggerType.C_HERO => field!.GetCharacter(mGuide.headIndex) is { IsDead: false },
        UI_BattleGuide.TriggerType.TEAMSKILL => teamRightSkillItem.IsReady,
        _ => true,
    };

    /// <summary>Whoever has found by themselves what a lesson is about needs no telling, and least of all in the middle of a fight.</summary>
    void Discover(string key)
    {
        PlayerPrefsManager.SetAvatarInt(key, 1);
        lessons.RemoveAll(lesson => lesson.Key == key);
    }

    void GiveUp()
    {
        given = null;
        mGuide.GiveUp();
    }

    bool ShowCaptain(Fight present)
    {
        if (present.EnergyOf(Offer.OwnSide).value < CaptainEnergy || !teamRightSkillItem.IsReady || LifeOf(Foe) < CaptainTarget)
            return false;
        mGuide.TriggerM(UI_BattleGuide.TriggerType.TEAMSKILL, battle!, CaptainStory, teamRightSkillItem.Node);
        return true;
    }

    bool ShowAuto(Fight present)
    {
        if (!Offer.CanChooseAuto)
            return false;
        mGuide.TriggerM(UI_BattleGuide.TriggerType.BATTLEAUTO, battle!, AutoStory, autoButton.Node);
        return true;
    }

    /// <summary>Begins a lesson whose steps wait for their own moments, if that of the first has come.</summary>
    bool TakeUp(int lesson, Fight present)
    {
        if (GameTables.Current.BattleGuide.GetElement(lesson * 100 + 1) is not { } first || MomentOf(first, present) is null)
            return false;
        mGuide.SetData(lesson, battle!, heroitemList);
        return true;
    }

    /// <summary>Who can do what a step is about, or is to be touched for it; null while nobody is.</summary>
    (UI_BattleGuide.TriggerType Kind, int Whom)? MomentOf(ZOR_Data_BattleGuide step, Fight present)
    {
        if (!Enum.TryParse<UI_BattleGuide.TriggerType>(step.Condition, out var kind) || !int.TryParse(step.ConditionParam, CultureInfo.InvariantCulture, out var wanted))
            return null;
        var whom = kind switch
        {
            // Without a name it is about the enemy whom everybody strikes.
            UI_BattleGuide.TriggerType.C_HERO when present.TimeElapsed >= FirstBlows =>
                (wanted < 0 ? field!.FocusOf(Foe) : field!.GetCharacter(wanted)) is { IsDead: false } fighter ? fighter.charId : -1,
            UI_BattleGuide.TriggerType.N_SKILL => CardFor(SKILL_TYPE.ACTIVE),
            UI_BattleGuide.TriggerType.S_SKILL => CardFor(SKILL_TYPE.AWAKEN),
            _ => -1,
        };
        return whom < 0 ? null : (kind, whom);

        int CardFor(SKILL_TYPE skill)
        {
            foreach (var card in heroitemList)
                if ((wanted < 0 || card.Place == wanted) && IsReady(card, skill))
                    return card.Place;
            return -1;
        }
    }

    /// <summary>
    /// The first training leads through a combo of three, then leaves the player alone for a while and helps with a second one.
    /// Whoever has made one without help needs no more, and the fight is over.
    /// </summary>
    IEnumerator<Wait> Train()
    {
        mGuide.endEvent = null;
        mGuide.Skipped = battle!.SkipBattle;
        lastCombo = 0;
        foreach (var wait in LeadToCombo(TrainingLesson, TrainingEnergy, 3))
            yield return wait;
        if (phase != BattlePhase.Battle)
            yield break;
        UIManager.Instance.Open<UI_Story>(static panel => panel.SetStoryData(TrainingStory));
        battle.Clock.Hold(this);
        while (UIManager.Instance.IsOpen(UITYPE.UI_Story))
            yield return Wait.EndOfFrame;
        battle.Clock.Release(this);

        lastCombo = 0;
        for (var left = OwnTry; left > 0 && lastCombo < 2; left -= battle.Clock.IsHeld ? 0 : Stage.Time.Unscaled)
            yield return Wait.NextFrame;
        foreach (var wait in LeadToCombo(SecondLesson, ComboEnergy, 2))
            yield return wait;
        battle.SkipBattle();
    }

    /// <summary>Leads anew whoever left the way, until a combo was made, and has faded, or nobody is left for one.</summary>
    IEnumerable<Wait> LeadToCombo(int lesson, float energy, int heroes)
    {
        yield return Wait.Until(() => phase == BattlePhase.Battle);
        while (lastCombo < 2 && LifeOf(BATTLE_SIDE.B) > 0 && heroitemList.Count(card => IsAlive(card)) >= heroes)
        {
            if (mGuide is { isDoing: false, Next: null } && IsReadyFor(0, heroes))
            {
                // Whoever uses every skill at once never gathers enough for several, so the hall lends the rest.
                var pool = fight!.EnergyOf(Offer.OwnSide);
                pool.value = Math.Max(pool.value, energy);
                mGuide.SetData(lesson, battle!, heroitemList);
            }

            yield return Wait.NextFrame;
        }

        yield return Wait.Seconds(AfterCombo);
        yield return Wait.Until(() => !battle!.Clock.IsHeld); // what follows does not break into a pause
    }

    bool IsReadyFor(float energy, int heroes) =>
        phase == BattlePhase.Battle && !IsSkillEffectAct && fight!.EnergyOf(Offer.OwnSide).value >= energy && heroitemList.Count(card => IsReady(card)) >= heroes;

    bool IsReady(UI_BattleHeroItem card, SKILL_TYPE skill = SKILL_TYPE.ACTIVE) => IsAlive(card) && card.Hero!.mCharaData.CanCast(skill);

    bool IsAlive(UI_BattleHeroItem card) => card.Hero is { IsDead: false } hero && hero.Side == Offer.OwnSide;
}
