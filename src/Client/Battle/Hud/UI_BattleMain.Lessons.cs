using Client.Api;
using Client.Battle.Flow;
using Engine.Motion;
using Shared.Battle;

namespace Client.Battle.Hud;

/// <summary>When a fight has something to teach: a combo and the captain's skill in the first ones, later that fights can go by themselves.</summary>
public sealed partial class UI_BattleMain
{
    const int ComboLesson = 500, SecondLesson = 600, TrainingLesson = 700;
    const int TrainingStory = 999987, AutoStory = 999999, CaptainStory = 1000000;
    const int AutoLevel = 6;

    /// <summary>Energy for two skills that join, and for the captain's.</summary>
    const float ComboEnergy = 585, CaptainEnergy = 150;

    /// <summary>Energy for three skills that join, the seconds in which their effects fade, and those that the player has for a combo of their own.</summary>
    const float TrainingEnergy = 855, AfterCombo = 4, OwnTry = 30;

    const string ComboKey = "ActComboSkillKey", CaptainKey = "ActTeamSkillKey", AutoKey = "ClickAutoButton";

    readonly Queue<int> skillComBoIndex = [];
    string lesson = "";
    int lastCombo;

    /// <summary>Each lesson is given once.</summary>
    void ChooseLesson()
    {
        skillComBoIndex.Clear();
        mGuide.Initialization();
        lesson = "";
        if (SceneManager.Instance.sceneType == SceneType.NewPlayerGuideBattle)
        {
            Run(Train());
            return;
        }

        if (SceneManager.Instance.sceneType != SceneType.PVEBattle || AClientApis.myAvatar is not { } avatar)
            return;
        lesson = avatar.Level == AutoLevel && !PlayerPrefsManager.HasAvatarKey(AutoKey) ? AutoKey
            : avatar.Level >= AutoLevel ? ""
            : !PlayerPrefsManager.HasAvatarKey(ComboKey) ? ComboKey
            : !PlayerPrefsManager.HasAvatarKey(CaptainKey) ? CaptainKey
            : "";
        mGuide.SetData(ComboLesson, battle!, heroitemList);
        mGuide.endEvent = _ => ChooseLesson();
        mGuide.Skipped = () =>
        {
            skillComBoIndex.Clear();
            lesson = "";
        };
    }

    /// <summary>Every frame: the moment for the lesson may have come.</summary>
    void Teach(Fight present)
    {
        if (lesson == "" || phase != BattlePhase.Battle || present.IsAutomatic || IsSkillEffectAct || mGuide.isDoing)
            return;
        var energy = present.EnergyOf(Offer.OwnSide).value;
        switch (lesson)
        {
            case ComboKey when energy >= ComboEnergy && heroitemList.FindAll(IsReady) is [var first, var second, ..]:
                Learned();
                Lead([first, second]);
                break;
            case CaptainKey when energy >= CaptainEnergy && teamRightSkillItem.IsReady:
                Learned();
                mGuide.TriggerM(UI_BattleGuide.TriggerType.TEAMSKILL, battle!, CaptainStory, teamRightSkillItem.Node);
                break;
            case AutoKey when Offer.CanChooseAuto:
                Learned();
                mGuide.TriggerM(UI_BattleGuide.TriggerType.BATTLEAUTO, battle!, AutoStory, autoButton.Node);
                break;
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
        mGuide.SetData(TrainingLesson, battle, heroitemList);
        yield return Wait.Until(() => IsReadyFor(TrainingEnergy, 3));
        lastCombo = 0;
        Lead(heroitemList.FindAll(IsReady));
        yield return Wait.Until(() => lastCombo > 1);
        yield return Wait.Seconds(AfterCombo);
        if (UIManager.Instance.OpenUIWindow(UITYPE.UI_Story))
            App.Features.Frame.DispatchEvent(CommonEvent.OpenStoryEvent, new(TrainingStory));
        battle.Clock.Hold(this);
        while (UIManager.Instance.IsOpen(UITYPE.UI_Story))
            yield return Wait.EndOfFrame;
        battle.Clock.Release(this);

        lastCombo = 0;
        for (var left = OwnTry; left > 0 && lastCombo < 2; left -= Stage.Time.Unscaled)
            yield return Wait.NextFrame;
        if (lastCombo < 2)
        {
            mGuide.SetData(SecondLesson, battle, heroitemList);
            yield return Wait.Until(() => lastCombo > 1 || IsReadyFor(ComboEnergy, 2));
            if (lastCombo < 2)
                Lead(heroitemList.FindAll(IsReady).Take(2));
            yield return Wait.Until(() => lastCombo > 1);
        }

        yield return Wait.Seconds(AfterCombo);
        battle.SkipBattle();
    }

    bool IsReadyFor(float energy, int heroes) =>
        phase == BattlePhase.Battle && !IsSkillEffectAct && fight!.EnergyOf(Offer.OwnSide).value >= energy && heroitemList.FindAll(IsReady).Count >= heroes;

    bool IsReady(UI_BattleHeroItem card) => card.Hero is { IsDead: false } hero && hero.Side == Offer.OwnSide && hero.mCharaData.CanCast(SKILL_TYPE.ACTIVE);

    /// <summary>Points at these cards one after the other.</summary>
    void Lead(IEnumerable<UI_BattleHeroItem> cards)
    {
        foreach (var card in cards)
            skillComBoIndex.Enqueue(card.Place);
        TeachNext();
    }

    void Learned()
    {
        PlayerPrefsManager.SetAvatarInt(lesson, 1);
        lesson = "";
    }

    /// <summary>The next skill of the combo, while the one before is being called out.</summary>
    void TeachNext()
    {
        if (skillComBoIndex.TryDequeue(out var card))
            mGuide.Trigger(UI_BattleGuide.TriggerType.N_SKILL, card);
    }
}
