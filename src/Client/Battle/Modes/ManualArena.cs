using Client.Battle.Flow;
using Client.Ui.Formation;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>An arena fight under conditions that the player has chosen. It is worked out here at once and then shown.</summary>
public sealed record ManualArena(ChosenTeam Team, List<HeroInfo> Opponents, IReadOnlyList<ItemInfo> Rewards) : BattleRequest
{
    const string Conditions = "PvpManual";

    public override BattlePlan Plan()
    {
        var rules = FormationRules.Stored(Conditions);
        var request = OwnTeam.Chosen(Team);
        (request.teamAStartSkills, request.teamBHeroList, request.levelB) = (rules.Skills, Opponents, Math.Max(Opponents[^1].level, 1));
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
            Answer = UEvents.CmdChallengePvpEnd,
            Report = outcome => new CGChallengePvpEndRequest { bonusCount = outcome.IsWon ? rules.Points : 0 },
            ClosedNews = "Battle_ClosedLost",
            Mention = OwnTeam.MentionCombos,
            Rewards = Rewards,
            Win = new() { Gold = null, Exp = null },
            Return = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_PvpMain),
        };
    }
}
