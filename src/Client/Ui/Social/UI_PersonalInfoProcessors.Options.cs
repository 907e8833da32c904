/*
 * Covers the options of the personal panel: sound, language and the boosts that run for a while.
 * BindSound and BindLanguages are called once from OnInit; they copy the present settings into the
 * widgets and attach handlers that write to SoundManager and Game. RefreshBoosts is called every
 * second while the avatar's end times stay the source, so no countdown is kept here.
 */
using Engine.Scene;
using Engine.Ui;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Social;

/// <summary>Sound, language, and what helps the player for a while.</summary>
public sealed partial class UI_PersonalInfoProcessors
{
    static SoundManager Sound => SoundManager.Instance;

    IEnumerable<(Button Button, Label Text, Image Mark, int Language, string Name)> Languages =>
    [
        (englishBn, engilshText, englishMark, LanguageManager.English, "CommonEnglish"),
        (simplifiedChineseBn, chineseText, simplifiedChineseMark, LanguageManager.Chinese, "CommonChinese"),
        (traditionalChineseBn, chineseTraditionalText, traditionalChineseMark, LanguageManager.TraditionalChinese, "CommonChineseTraditional"),
    ];

    /// <summary>Of the last sample that moving the slider let the player hear.</summary>
    float heardVolume;

    /// <summary>
    /// Switches and sliders get their values before their handlers, so that filling them in neither
    /// writes settings back nor plays a click.
    /// </summary>
    void BindSound()
    {
        (musicGo.IsOn, effectGo.IsOn) = (Sound.isMusicOn, Sound.isEffectOn);
        musicGo.Changed = isOn => Sound.isMusicOn = isOn;
        effectGo.Changed = isOn =>
        {
            Sound.isEffectOn = isOn;
            LetHear(isOn);
        };

        ShowVolumes();
        bgmSoundSlider.Changed = volume =>
        {
            Sound.bgmVolume = volume;
            soundEffectGo.IsOn = volume > 0;
        };
        seSoundSlider.Changed = volume =>
        {
            Sound.seVolume = volume;
            // A drag gives many small changes, so a sample is played only after a step of 0.1 from
            // the last one heard. From 0.50, a move to 0.55 is silent, while 0.61 is heard and
            // becomes the new mark.
            if (Math.Abs(volume - heardVolume) < 0.1f)
                return;
            heardVolume = volume;
            LetHear(true);
        };
        soundEffectGo.Changed = SoundEffect;
    }

    /// <summary>All sound at once. The slider moves this switch too, and keeps its volume then.</summary>
    void SoundEffect(bool isOn)
    {
        // ShowVolumes sets this switch again, so a call that brings nothing new has to end here or
        // the two could go round in a circle.
        if (isOn == Sound.isSoundOn)
            return;
        Sound.isSoundOn = isOn;
        ShowVolumes();
        LetHear(isOn);
    }

    /// <summary>The switch itself clicked while effects were still off.</summary>
    void LetHear(bool isOn)
    {
        if (isOn)
            Stage.PlaySound("click");
    }

    void ShowVolumes()
    {
        // Taken over before the slider is set, so that a change raised by setting it finds no
        // difference and plays no sample.
        heardVolume = Sound.seVolume;
        (bgmSoundSlider.Value, seSoundSlider.Value) = (Sound.bgmVolume, Sound.seVolume);
        soundEffectGo.IsOn = Sound.isSoundOn;
    }

    void BindLanguages()
    {
        var current = Game.SystemLanguage;
        foreach (var (button, text, mark, language, name) in Languages)
        {
            text.Text = LanguageManager.GetValue(name);
            GameCommon.SetSprite(mark, "Game/UIAtlas/CommonButton", language == current ? "Selected" : "Normal");
            if (language == current)
                languageText.Text = text.Text;
            // Each button keeps its own language and whether it was the current one when the list
            // was bound.
            button.Clicked = () => ChangeLanguage(language, isCurrent: language == current);
        }

        dropDownBn.Clicked = () => ShowLanguages(!dropDownGroup.Node.Active);
        ShowLanguages(true);
    }

    void ShowLanguages(bool isOpen)
    {
        dropDownGroup.Node.Active = isOpen;
        arrow.Rotation = new(0, 0, isOpen ? 180 : 0);
    }

    void ChangeLanguage(int language, bool isCurrent)
    {
        // Picking the language in use only folds the list. Another one is set after the player
        // confirms, and GameCancellation follows at once.
        if (isCurrent)
        {
            ShowLanguages(false);
            return;
        }

        GameCommon.Confirm(LanguageManager.GetValue("ChangeLanguageTip"), () =>
        {
            Game.SystemLanguage = language;
            Game.GameCancellation();
        }, "CommonPrompt");
    }

    /// <summary>
    /// Works from the seconds left until each end time, which may be below zero once a boost is
    /// over; Show lifts those to 0.
    /// </summary>
    void RefreshBoosts()
    {
        if (Avatar is not { } avatar)
            return;
        var now = ApiDateTime.SecondsFromBegin();
        Show(doubleGoldBack, doubleGoldTimeText, doublepercen, avatar.MultiGold, avatar.MultiGoldValidTime - now, avatar.MultiGoldValidItem);
        Show(tempExpBack, tempExpTimeText, tempExpPercen, avatar.MultiExp, avatar.MultiExpValidTime - now, avatar.MultiExpValidItem);
        Show(tempDropBack, tempDropTimeText, tempDropPercen, avatar.MultiDrop, avatar.MultiDropValidTime - now, avatar.MultiDropValidItem);

        var vipSeconds = avatar.TempVIPEndTime - now;
        Show(tempVipBack, tempVipTimeText, tempVippercen, avatar.TempVIP, vipSeconds, item: 0);
        // Show has just written this bar from an item, which the temporary VIP does not have, so
        // its own value must be set afterwards.
        tempVippercen.Value = 1 - vipSeconds / (float)InitValueDefs.MonthlyCardSeconds;
        // Reads the four flags that the calls above have just set, so it has to stay behind them.
        noBoost.Node.Active = !(doubleGoldBack.Active || tempExpBack.Active || tempDropBack.Active || tempVipBack.Active);
    }

    /// <param name="item">What started it; tells how long it lasts in all.</param>
    static void Show(Node back, Label time, Bar bar, int factor, long seconds, int item)
    {
        // The factor alone decides whether a boost is shown, not the time left.
        back.Active = factor > 0;
        seconds = Math.Max(seconds, 0);
        time.Text = GameCommon.GetTimeString(seconds);
        // The bar is the share of time left: an item valid for 2 hours with 1800 seconds to go
        // gives 1800 / 7200, or 0.25. An unknown item or one without hours gives 0, which also
        // avoids dividing by zero.
        bar.Value = GameTables.Current.ItemMaterial.GetElement(item) is { validHours: > 0 and var hours } ? seconds / (hours * 3600f) : 0;
    }
}
