/*
 * Describes one leg of a voyage as a battle and links it to the next. Enter announces a request
 * that holds voyage and leg, then asks the server; Plan needs the monsters as well and turns it
 * all into a BattlePlan. After a victory the plan's Next leads through NextLeg back to Enter with
 * the following leg.
 */
using Client.Api;
using Client.Battle.Flow;
using Client.Ui.Formation;
using Client.Ui.Pve;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>Voyages are sailed leg by leg; the server names who waits on each.</summary>
public sealed record VoyageBattle(int Voyage, int Leg) : BattleRequest
{
    /// <summary>
    /// Empty in the request that Enter makes; Plan gives null as long as nobody in it can be
    /// placed.
    /// </summary>
    public List<int> Monsters { get; init; } = [];

    /// <summary>A skill that the team begins with; 0 for none.</summary>
    public int Burden { get; init; }
    public IReadOnlyList<ItemInfo> Rewards { get; init; } = [];

    public static void Enter(int voyage, int leg)
    {
        // Announced before the server is asked, so that the battle is already expected when an
        // answer arrives.
        SceneManager.Instance.Expect(new VoyageBattle(voyage, leg));
        AClientApis.OnEnterDungeon(voyage, leg);
    }

    public override BattlePlan? Plan()
    {
        if (GameTables.Current.EndlessDoungon.GetElement(Voyage) is not { } voyage || Opponents.Arrange(GameTables.Current, Monsters) is not { Count: > 0 } monsters)
            return null;
        var avatar = AClientApis.myAvatar!;
        var request = OwnTeam.Saved(InitValueDefs.TowerHeroQueueType);
        request.teamAStartSkills = Burden > 0 ? [Burden] : [];
        // Leg chooses the place, goes into the report beside the grade, and counts up by one for
        // Next, which looks at the energy only when it is called.
        return new()
        {
            StageId = voyage.ID,
            Title = LanguageManager.GetValue(voyage.EventName),
            Bouts = [() => Enemies.Fight(request, [new(monsters, [])])],
            Places = [GameTables.Current.PlaceOnWay(Leg)],
            Hud = new()
            {
                SpeedKey = $"pveReplicaSpeed{avatar.AvatarID}", AutoKey = $"pveReplicaAutoState{avatar.AvatarID}", Speed = 1,
                CanChooseSpeed = true, CanChooseAuto = true, ShowsDrops = true,
            },
            Answer = UEvents.CmdEndDungeon,
            Report = outcome => new CGEndDungeonRequest { dungeonID = voyage.ID, stage = Leg, star = outcome.Grade },
            Mention = OwnTeam.MentionCombos,
            Team = new(ForMationType.ReplicaStage, Leg) { Entry = voyage.ID, Monsters = Monsters },
            Rewards = Rewards,
            Win = new() { Exp = voyage.SucExp, HeroExp = voyage.SucExp, ShowsStars = true, Next = () => NextLeg(voyage, Leg + 1) },
            Return = () => UIManager.Instance.Open<UI_PveMainMap>(map => map.ReturnToVoyage(voyage)),
        };
    }

    /// <summary>
    /// With a cap of 30 and a start of 10, leg 19 is still offered and leg 20 gives null. Energy
    /// has to cover entering and winning together: at costs of 6 and 4, a player with 9 is offered
    /// nothing.
    /// </summary>
    static Action? NextLeg(ZOR_Data_EndlessDoungon voyage, int leg) =>
        leg >= voyage.MaxStageCap - voyage.StartingLvl || AClientApis.myAvatar!.Energy < voyage.EnterEnergy + voyage.WinEnergy ? null : () => Enter(voyage.ID, leg);
}
