using Client.Api;
using Client.Battle.Flow;
using Shared.Battle;

namespace Client.Battle.Hud;

/// <summary>When a fight has something to teach: a combo and the captain's skill in the first ones, later that fights can go by themselves.</summary>
public sealed partial class UI_BattleMain
{
    const int ComboLesson = 500, AutoStory = 999999, CaptainStory = 1000000;
    const int FirstStage = 100100, AutoLevel = 6;

    /// <summary>Energy for two skills that join, and for the captain's.</summary>
    const float ComboEnergy = 585, CaptainEnergy = 150;

    const string ComboKey = "ActComboSkillKey", CaptainKey = "ActTeamSkillKey", AutoKey = "ClickAutoButton";

    readonly Queue<int> skillComBoIndex = [];
    string lesson = "";

    /// <summary>Each lesson is given once.</summary>
    void ChooseLesson()
    {
        skillComBoIndex.Clear();
        mGuide.Initialization();
        lesson = "";
        if (SceneManager.Instance.sceneType != SceneType.PVEBattle || AClientApis.myAvatar is not { } avatar)
            return;
        lesson = avatar.Level == AutoLevel && !PlayerPrefsManager.HasAvatarKey(AutoKey) ? AutoKey
            : avatar.Level > 1 ? ""
            : !PlayerPrefsManager.HasAvatarKey(ComboKey) ? ComboKey
            : !PlayerPrefsManager.HasAvatarKey(CaptainKey) && avatar.GetLevelInfo(FirstStage) is null ? CaptainKey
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
            case ComboKey when energy >= ComboEnergy:
                for (var i = 0; i < heroitemList.Count && skillComBoIndex.Count < 2; i++)
                    if (heroitemList[i].Hero is { IsDead: false } hero && hero.mCharaData.CanCast(SKILL_TYPE.ACTIVE))
                        skillComBoIndex.Enqueue(i);
                if (skillComBoIndex.Count < 2)
                {
                    skillComBoIndex.Clear();
                    return;
                }

                Learned();
                TeachNext();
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
