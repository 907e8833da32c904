using Engine.Scene;

namespace Client.Battle.Results;

/// <summary>Won or lost, in one word over the field. Closes by itself, or with a press once it has been seen.</summary>
[Panel(UITYPE.UI_BattleVictory, "Game/UI/BattleUI/UI_BattleVictory", Back = 0)]
public sealed partial class UI_BattleVictory : UIBase
{
    const float Lasts = 3.8f, BeforeWord = 0.5f;

    /// <summary>Seconds until the last star has landed.</summary>
    const float Arrival = 1.6f;

    float delayClose = Lasts;
    Node? fanfare;

    public override void OnShow()
    {
        base.OnShow();
        SoundManager.Instance.StopBGM();
    }

    public override void OnHide()
    {
        if (SceneManager.Instance.IsBattleScene())
            SoundManager.Instance.PlayBGM("Game/Sound/BGS/newpvemusic");
        else
            SoundManager.Instance.PlayBGM();
    }

    public override bool GoBack()
    {
        // The next music would play over it.
        if (fanfare.Exists())
            fanfare.Destroy();
        CloseUI();
        return true;
    }

    /// <param name="stars">What the player has earned; all of them where nobody counts.</param>
    public void SetVictory(int stars = 3)
    {
        GameCommon.ShowStars(star, stars);
        Call(skeletonObject, "victory");
    }

    public void SetDefeated() => Call(battleDefeatedEffect, "defeated");

    protected override void Update(Time time)
    {
        if ((delayClose -= time.Delta) <= 0)
            CloseUI();
    }

    /// <summary>The first presses may still be meant for the fight.</summary>
    void GoOn()
    {
        if (delayClose < Lasts - Arrival)
            GoBack();
    }

    void Call(Node word, string sound) => After(BeforeWord, () =>
    {
        fanfare = SoundManager.Instance.PlaySE($"Game/Sound/SE/{sound}");
        word.Active = true;
    });
}
