/*
 * Turns a tower floor or a hero's mine into a BattlePlan, the record of settings and callbacks
 * that carries a battle from its bouts through the report to the way back. Each Plan looks up its
 * table row first and gives null when there is nothing to fight, then builds one request that its
 * bout captures together with the row. The tower takes floor and team from the player's current
 * state, so its plan fits the moment of the call, while the mine is given its id and its team.
 */
using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Formation;
using Client.Ui.Hero;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>The next floor of the tower, where only three stars count.</summary>
/// <param name="Burden">A skill that weakens the guards; 0 for none.</param>
public sealed record TowerBattle(List<int> Monsters, int Burden) : BattleRequest
{
    /// <summary>
    /// One threshold for the time limit, the clock on the screen, the victory and the report; these
    /// have to agree, or a fight could be shown as won and reported as lost.
    /// </summary>
    const int ThreeStars = 3;

    public override BattlePlan? Plan()
    {
        // The server names the monsters of the floor after the last one.
        var avatar = AClientApis.myAvatar!;
        // A player who has finished floor 12 gets row 13. No such row, or no monster that can be
        // placed, gives null instead of a plan.
        if (GameTables.Current.Tower.GetElement(avatar.TowerFloor + 1) is not { } floor || Opponents.Arrange(GameTables.Current, Monsters) is not { Count: > 0 } monsters)
            return null;
        var request = OwnTeam.Saved(InitValueDefs.TowerHeroQueueType);
        request.teamAStartSkills = Burden > 0 ? [Burden] : [];
        // The same list serves twice below: its entry for three stars limits the fight, and is the
        // one time that the screen shows.
        var times = StarConditions.Times(floor.CompletionConditions, floor.ConditionsParameter);
        // Victory and report apply the same test: three stars are sent as 3, two as -1. The cast
        // drops fractions, so 41.9 seconds are reported as 41. Next counts from the floor captured
        // here rather than from the avatar, whose floor can change once the battle is reported,
        // and gives null after the last row.
        return new()
        {
            StageId = floor.ID,
            Title = $"{LanguageManager.GetValue("Building_11")} {GameCommon.Format("TowerTips01", floor.ID)}",
            Bouts = [() => Enemies.Fight(request, [new(monsters, [])], setup => setup with { Limit = times.FirstOrDefault(static time => time.Stars == ThreeStars).Seconds })],
            Places = [floor.BattleSceneId],
            Hud = new()
            {
                SpeedKey = $"pveReplicaSpeed{avatar.AvatarID}", AutoKey = $"pveReplicaAutoState{avatar.AvatarID}", Speed = 1,
                CanChooseSpeed = true, CanChooseAuto = true, ShowsDrops = true,

                // Fewer stars count for nothing here.
                StarTimes = [.. times.Where(static time => time.Stars == ThreeStars)], StarText = "PveReplica_StageCompletionFixedTime",
            },
            Grade = StarConditions.Of(floor.CompletionConditions, floor.ConditionsParameter),
            IsVictory = static outcome => outcome.Stars >= ThreeStars,
            Answer = UEvents.CmdEndTower,
            Report = static outcome => new CGEndTowersRequest { star = outcome.Stars >= ThreeStars ? outcome.Stars : -1, costTime = (int)outcome.Seconds, maxComboDamage = outcome.Casts.BestCombo },
            Mention = OwnTeam.MentionCombos,
            Team = new(ForMationType.ReplicaStage, Burden) { Entry = floor.ID, Monsters = Monsters },
            Rewards = [.. floor.rewards.Select(static reward => new ItemInfo { contentID = reward.field1, num = reward.field2 })],

            // With the same burden, if it is offered for this floor as well; the server chooses otherwise.
            Again = () => AClientApis.OnEnterTower(Burden),
            Win = new() { Exp = null, ShowsStars = true, Next = () => GameTables.Current.Tower.GetElement(floor.ID + 1) is null ? null : () => AClientApis.OnEnterTower(Burden) },
            Return = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_TowerPanel),
        };
    }
}

/// <summary>The mine of a single hero.</summary>
public sealed record MineBattle(int Mine, ChosenTeam Team) : BattleRequest
{
    public override BattlePlan? Plan()
    {
        // A mine without a row gives null before the chosen team is touched.
        if (GameTables.Current.SoulMine.GetElement(Mine) is not { } row)
            return null;
        // Team is the player's choice here; the Team set in the plan below is another thing, a
        // formation request made from the row.
        var request = OwnTeam.Chosen(Team);
        // Worked out once, since both the bout and the screen's list of bosses read these waves.
        var waves = Enemies.Of(row);
        return new()
        {
            StageId = row.ID,
            Title = LanguageManager.GetValue(row.Name),
            Bouts = [() => Enemies.Fight(request, waves)],
            Places = row.BattleSceneId,
            Hud = new() { Speed = 1, CanChooseSpeed = true, CanChooseAuto = true, ShowsDrops = true, Bosses = Enemies.WithBosses(waves) },

            // What a hero remembers ends as it did, whoever wins today.
            Stories = new(row.StartStoryID, row.SuccessStoryID, [], row.SuccessStoryID),
            Answer = UEvents.CmdEndSoulMineLevel,
            Report = outcome => new CGEndSoulMineLevelRequest { id = row.ID, star = OwnTeam.BestGrade(row.ID, outcome) },
            Mention = OwnTeam.MentionCombos,
            Team = FormationRequest.Memory(row),
            Rewards = [.. row.dropItem.Select(static drop => new ItemInfo { contentID = drop.field1, num = drop.field2 })],
            Win = new() { Exp = row.SuccExp, HeroExp = row.SuccHeroExp, ShowsStars = true },
            Return = () => Return(row.HeroID),
        };
    }

    /// <summary>
    /// Leads back to the memory page of the hero whose mine this was.
    /// </summary>
    static void Return(int id)
    {
        // Without the hero among the player's own there is no page to show, so no window is
        // opened.
        if (!DataManager.Instance.heroTeamData.havaHeroList.ContainsKey(id))
            return;
        UIManager.Instance.Push(UITYPE.UI_HeroTeam);
        UIManager.Instance.Open<UI_HeroInfo>(page =>
        {
            // Tab and hero are set on the very page that Open hands over, so it turns to this hero
            // and not to one chosen earlier.
            page.page = HeroPage.MemorySpace;
            page.preSelectionId = id;
        });
    }
}
