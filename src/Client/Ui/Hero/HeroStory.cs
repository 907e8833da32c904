using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>Who a hero is, and how they sound.</summary>
public sealed partial class HeroStory : LayoutScript
{
    Node? playing;
    ZOR_Data_HeroBase? told;

    protected override void Created() => voiceToggle.Changed = isOn =>
    {
        heroinfoPanel.Active = !isOn;
        voicePanel.Active = isOn;
    };

    protected override void Deactivated() => playing?.Destroy();

    public void Show(ZOR_Data_HeroBase row)
    {
        // Nobody speaks on while somebody else is looked at.
        if (told != row)
            playing?.Destroy();
        told = row;
        heroInfoText.Text = LanguageManager.GetValue(row.HeroDes);
        biographyText.Text = LanguageManager.GetValue(row.HeroBiography);
        soundQualityText.Text = GameCommon.Format("SoundQualityName", LanguageManager.GetValue(row.SoundQuality));
        var calls = row.SkillList.Select(static id => GameTables.Current.SkillBase.GetElement(id)).OfType<ZOR_Data_SkillBase>()
            .Where(static skill => skill.Type is (int)SKILL_TYPE.ACTIVE or (int)SKILL_TYPE.AWAKEN && !string.IsNullOrEmpty(skill.SkillSound))
            .DistinctBy(static skill => skill.SkillSound)
            .Select(static skill => ("HeroInfo_SkillSound", LanguageManager.GetValue(skill.NameKey), $"Game/Sound/BattleSE/{skill.SkillSound}"));
        (string Name, string Words, string Path)[] all = [.. string.IsNullOrEmpty(row.BirthSound) ? [] : new[] { ("HeroInfo_BirthSound", Greeting(row), row.BirthSound) }, .. calls];
        voice.Fill(all, (entry, sound) => entry.SetData(sound.Name, sound.Words, () => Play(sound.Path)));

        // Not everybody has been recorded.
        voiceToggle.Node.Active = all.Length > 0;
        if (all.Length == 0)
            infoToggle.IsOn = true;
    }

    /// <summary>What was said at the lamp.</summary>
    static string Greeting(ZOR_Data_HeroBase row) =>
        GameTables.Current.Story.GetElement(row.OpeningDialogue * 1000) is { } first ? LanguageManager.GetValue(first.TextKey) : "";

    // One voice at a time.
    void Play(string sound)
    {
        if (!playing.Exists())
            playing = SoundManager.Instance.PlaySE(sound);
    }
}

public sealed partial class UI_VoiceItem : LayoutScript
{
    public void SetData(string name, string words, Action play)
    {
        voiceText.Text = LanguageManager.GetValue(name);
        wordsText.Text = words;
        Node.Get<Button>()!.Clicked = play;
    }
}
