using Client.Api;
using Client.Modules;
using Shared.Battle;
using Shared.Tables;

namespace Client.Battle.Hud;

/// <summary>Speed, automatic mode, pause, skipping and the list of effects.</summary>
public sealed partial class UI_BattleMain
{
    static readonly float[] Speeds = [1, 1.5f, 2, 2.5f, 4, 1.25f];

    int curbattleSpeedIndex, curbattleAutoIndex;

    void PrepareButtons()
    {
        gameSpeedButton.Clicked = GameSpeedSetting;
        autoButton.Clicked = AutoSetting;
        settingButton.Clicked = trainSettingButton.Clicked = () => UIManager.Instance.OpenUIWindow(UITYPE.UI_BattleSetting);
        giveUpButton.Clicked = AskToGiveUp;
        buffdesButton.Clicked = () => UIManager.Instance.OpenUIWindow(UITYPE.UI_BuffDescribe);
        spikButton.Clicked = () => battle?.SkipBattle();
    }

    /// <summary>What this kind of battle offers.</summary>
    void ShowLook()
    {
        gameSpeedButton.Node.Active = Offer.CanChooseSpeed || Offer.ShowsPace;
        autoButton.Node.Active = Offer.CanChooseAuto || Offer.ShowsPace;
        settingButton.Node.Active = Offer.CanPause && !Offer.IsTraining;
        giveUpButton.Node.Active = battle!.Plan.IsLive;
        trainSettingButton.Node.Active = Offer.CanPause && Offer.IsTraining;
        spikButton.Node.Active = Offer.CanSkip;
        trainImage.Node.Active = Offer.IsTraining;
        trainComboInfoPanel.Active = Offer.IsTraining;
        dropObjec.Node.Active = Offer.ShowsDrops;
        dropObjec.Reset();
        comboPanel.Reset();
        realtimebattleObject.Node.Active = Offer.Header is not null;
        gameTimeObject.Node.Active = Offer.Header is null;
        if (Offer.Header is { } match)
            realtimebattleObject.Show(match, Offer.OwnSide);
        ShowOpponentAway(battle.Plan.IsLive && DataManager.Instance.duelData.IsOpponentAway);
        gameTimeObject.Show(Offer);
        (mpBSlider.Node.Active, mpLeftSlider.Node.Active) = (Foe == BATTLE_SIDE.B, Foe == BATTLE_SIDE.A);
    }

    void ShowOpponentAway(bool isAway) =>
        (battle is { Plan.Hud.OwnSide: BATTLE_SIDE.B } ? realtimebattleObject.sideA : realtimebattleObject.sideB).SetNetState(isAway);

    /// <summary>Brings back what the player chose in the last battle of this kind.</summary>
    void ApplyChoices()
    {
        curbattleSpeedIndex = Offer.SpeedKey is { } speed ? PlayerPrefsManager.GetInt(speed, Offer.Speed) : Offer.Speed;
        curbattleAutoIndex = Offer.AutoKey is { } auto ? PlayerPrefsManager.GetInt(auto, Offer.IsAutomatic ? 1 : 0) : Offer.IsAutomatic ? 1 : 0;
        SetGameBattleSpeed();
        SetGameBattleAutoState();
    }

    /// <summary>Takes effect at once and is remembered for this kind of battle.</summary>
    public void SetGameBattleSpeed()
    {
        if (curbattleSpeedIndex >= 0 && curbattleSpeedIndex < Speeds.Length)
        {
            battle!.Clock.Speed = Speeds[curbattleSpeedIndex];
            speedText.Text = LanguageManager.GetValue($"Battle_GameSpeedSetting0{curbattleSpeedIndex + 1}");
        }

        SoundManager.Instance.RefreshBattleSEVolume();
        if (Offer.SpeedKey is { } key)
            PlayerPrefsManager.SetInt(key, curbattleSpeedIndex);
    }

    public void SetGameBattleAutoState()
    {
        fight!.IsAutomatic = curbattleAutoIndex == 1;
        battleAutoState.Text = LanguageManager.GetValue(fight.IsAutomatic ? "BattleOneAuto" : "BattleOneManual");
        if (Offer.AutoKey is { } key)
            PlayerPrefsManager.SetInt(key, curbattleAutoIndex);
    }

    /// <summary>A live fight goes on while the player thinks about it.</summary>
    void AskToGiveUp() => GameCommon.Confirm(LanguageManager.GetValue("RealTimeBattle_Quit"), () => battle?.Leave());

    void SetButtons(bool areOn)
    {
        giveUpButton.Interactable = spikButton.Interactable = areOn;
        gameSpeedButton.Interactable = areOn && Offer.CanChooseSpeed;
        autoButton.Interactable = areOn && Offer.CanChooseAuto;
    }

    void GameSpeedSetting()
    {
        if (AClientApis.myAvatar is { VipLevel: var level } && !OpensSpeed(level))
        {
            GameCommon.Refuse("Battle_GameSpeedError01", LevelThatOpensSpeed(level));
            return;
        }

        curbattleSpeedIndex = (curbattleAutoIndex, curbattleSpeedIndex) switch
        {
            (1, 3) => 4,
            (1, 4) => 0,
            (1, _) => 3,
            (_, 0) => 1,
            (_, 1) => 2,
            _ => 0,
        };
        SetGameBattleSpeed();
    }

    /// <summary>Fights that go by themselves have faster speeds, so the speed changes as well.</summary>
    void AutoSetting()
    {
        curbattleAutoIndex = 1 - curbattleAutoIndex;
        SetGameBattleAutoState();
        curbattleSpeedIndex = (curbattleAutoIndex, curbattleSpeedIndex) switch
        {
            (1, 3) => 4,
            (1, 4) => 0,
            (1, _) => 3,
            (_, 1) => 2,
            (_, 2) => 0,
            _ => 1,
        };
        SetGameBattleSpeed();
        Discover(AutoKey);
        mGuide.TriggerM(UI_BattleGuide.TriggerType.BATTLEAUTOCLOSE, battle!, AutoStory, autoButton.Node);
    }

    static bool OpensSpeed(int level) => GameTables.Current.VIPData.GetElement(level) is { BttleSpeedOpenLevel: > 0 };

    static int LevelThatOpensSpeed(int level)
    {
        while (GameTables.Current.VIPData.GetElement(level) is { BttleSpeedOpenLevel: < 1 })
            level++;
        return level;
    }
}
