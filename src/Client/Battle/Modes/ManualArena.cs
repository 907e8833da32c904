using Client.Api;
using Client.Battle.Flow;
using Shared.Battle;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>An arena fight under conditions that the player has chosen. It is worked out here at once and then shown.</summary>
static class ManualArena
{
    const string Conditions = "PvpManual";

    public static BattlePlan? Plan(SceneManager scenes)
    {
        if (scenes.Teams is not [var team, ..] || scenes.beChallengedHeroList is not { Count: > 0 } opponents)
            return null;
        var (skills, points) = OwnTeam.Conditions(Conditions);
        var request = OwnTeam.Chosen(team);
        (request.teamAStartSkills, request.teamBHeroList, request.levelB) = (skills, opponents, Math.Max(opponents[^1].level, 1));
        return new()
        {
            Title = LanguageManager.GetValue("Arena_Title"),
            Bouts =
            [
                () =>
                {
                    var maker = new BEX_ScriptMaker(GameTables.Current);
                    var result = maker.RunBattle(request, 1, BATTLE_TYPE.PVP);
                    return new ReplayFight(result, [.. maker.currentList]) { Casts = new(0, 0, maker.teamAComboCount) };
                },
            ],
            Hud = new() { Speed = 3, IsAutomatic = true, CanSkip = true, CanPause = false, ShowsDrops = true },
            Mention = outcome =>
            {
                AClientApis.OnChallengePvpEnd(outcome.IsWon ? points : 0);
                OwnTeam.MentionCombos(outcome);
            },
            Rewards = scenes.clearanceReward,
            Return = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_PvpMain),
        };
    }
}
