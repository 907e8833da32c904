using Engine.Scene;

namespace Client.Battle.Results;

/// <summary>Won or lost, in one word over the field. Closes by itself.</summary>
[Panel(UITYPE.UI_BattleVictory, "Game/UI/BattleUI/UI_BattleVictory", Back = 0)]
public sealed partial class UI_BattleVictory : UIBase
{
    const float BeforeWord = 0.5f;

    float delayClose = 3.8f;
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

    void Call(Node word, string sound) => After(BeforeWord, () =>
    {
        fanfare = SoundManager.Instance.PlaySE($"Game/Sound/SE/{sound}");
        word.Active = true;
    });
}
