/*
 * Fills the pause between two rounds: SetData shows both heads and the heroes with which the given
 * side began the bout, and OnShow counts down to Duel.ChoiceEnds. The close button asks before it
 * quits the duel.
 */
using Client.Api;
using Client.Modules;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Ui.Pvp;

/// <summary>Between two rounds: the winner waits while the other changes the team.</summary>
[Panel(UITYPE.UI_RealTimeBattleWaiting, "Game/UI/RealTimeBattle/UI_RealTimeBattleWaiting", Back = 2)]
public sealed partial class UI_RealTimeBattleWaiting : UIBase
{
    static DuelData Duel => DataManager.Instance.duelData;

    public void SetData(BATTLE_SIDE side, RealtimeAvatarInfo? avatarInfo)
    {
        DuelHead.Show(new(playerAHeadImage, playerAHeadFrameImage, playerAlevelText, playerANameText), new(playerBHeadImage, playerBHeadFrameImage, playerBlevelText, playerBNameText), side, avatarInfo);
        // Without a bout an empty list is passed.
        TeamCards.Show(lineupItems, side == BATTLE_SIDE.A ? Duel.Bout?.Start.heroAInit ?? [] : Duel.Bout?.Start.heroBInit ?? []);
    }

    public override void OnInit() => closeButton.Clicked = static () => GameCommon.Confirm(LanguageManager.GetValue("RealTimeBattle_Quit"), AClientApis.OnRealtimeQuit);

    public override void OnShow()
    {
        base.OnShow();
        // Worked out from the end time at each call, with fractions cut off: 9.8 seconds left give
        // 9.
        Countdown.Start(time, static () => (long)(Duel.ChoiceEnds - ApiDateTime.Now).TotalSeconds);
    }
}
