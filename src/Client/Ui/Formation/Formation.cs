using Client.Modules;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>The teams that are being set up, with all rules for them and without a screen.</summary>
public sealed class Formation
{
    /// <summary>There are six places, but not all may be taken.</summary>
    public const int MostHeroes = InitValueDefs.TeamHeroCount;

    /// <param name="heroes">Everybody who can be chosen, as strong as they are in this fight.</param>
    /// <param name="teams">As they were stored. Who cannot come any more leaves them.</param>
    public Formation(FormationRequest request, IReadOnlyDictionary<int, HeroInfoData> heroes, IReadOnlyList<FormationTeam> teams)
    {
        (Request, Heroes, Teams) = (request, heroes, teams);
        foreach (var team in teams)
        {
            for (var place = 0; place < FormationTeam.Places; place++)
                if (team.Heroes[place] is > 0 and var hero && (!MayFight(hero) || team.PlaceOf(hero) != place))
                    team.Put(place, 0);
            SeatInRows(team);
            CleanPlan(team);
        }
    }

    public FormationRequest Request { get; set; }
    public FormationMode Mode => FormationModes.Of(Request.Mode);
    public IReadOnlyDictionary<int, HeroInfoData> Heroes { get; }
    public IReadOnlyList<FormationTeam> Teams { get; }

    /// <summary>Number of the team on show, from 0.</summary>
    public int Current { get; set; }

    public FormationTeam Team => Teams[Current];

    public int MaxHeroes { get; private set; } = MostHeroes;

    /// <summary>Skills that may be linked to one combo.</summary>
    public int LongestCombo { get; init; } = 1;

    /// <summary>Rules that the player has chosen on top.</summary>
    public FormationRules Rules { get; private set; } = FormationRules.None;

    public bool IsFull => Team.Count >= MaxHeroes;

    /// <summary>The hero stands in a team where that matters: two teams that train against each other may share heroes.</summary>
    public bool IsPlaced(int hero) => Mode.SharesHeroes ? Team.Holds(hero) : Teams.Any(team => team.Holds(hero));

    /// <summary>Number of the other team that a hero stands in, from 1; 0 for none that matters.</summary>
    public int OtherTeamOf(int hero) => Mode.SharesHeroes || Team.Holds(hero) ? 0 : Teams.Index().Where(team => team.Item.Holds(hero)).Select(static team => team.Index + 1).FirstOrDefault();

    public bool MayFight(int hero) => Heroes.TryGetValue(hero, out var info) && !Request.Excluded.Contains(hero) && Mode.Admits(info) && Rules.Allow(hero);

    /// <summary>0 for the front row, 1 for the back row.</summary>
    public static int RowOf(int hero) => GameTables.Current.HeroBase.GetElement(hero)?.StationType == (int)StationType.Back ? 1 : 0;

    /// <summary>The first free place in the row of a hero who could join; -1 when there is none for this hero.</summary>
    public int FreePlaceFor(int hero)
    {
        if (IsFull || IsPlaced(hero) || !MayFight(hero))
            return -1;
        var first = RowOf(hero) * FormationTeam.Row;
        for (var place = first; place < first + FormationTeam.Row; place++)
            if (Team.Heroes[place] == 0)
                return place;
        return -1;
    }

    /// <summary>Puts a hero on the first free place of their row.</summary>
    /// <returns>The place; -1 when there is none for this hero.</returns>
    public int Place(int hero)
    {
        var place = FreePlaceFor(hero);
        if (place >= 0)
        {
            Team.Put(place, hero);
            Team.Plan.UnlinkAll();
        }

        return place;
    }

    /// <summary>Text key of why there is no place for a hero.</summary>
    public string WhyNot(int hero) =>
        Request.Excluded.Contains(hero) ? Mode.ExcludedAs
        : !Mode.Admits(Heroes[hero]) ? Mode.NobodyAdmitted
        : !Rules.Allow(hero) ? "Formation_AgainstRules"
        : IsPlaced(hero) ? "Formation_InOtherTeam"
        : IsFull ? "Formation_Full"
        : "Formation_RowFull";

    /// <summary>Takes a hero out of the team on show, and out of its plan.</summary>
    /// <returns>The place that is free now; -1 for who was not in the team.</returns>
    public int Remove(int hero)
    {
        var place = Team.PlaceOf(hero);
        if (place < 0)
            return -1;
        Team.Put(place, 0);
        Team.Plan.RemoveAll(entry => entry.heroID == hero);
        Team.Plan.UnlinkAll();
        return place;
    }

    /// <summary>Moves a hero to another place of the same row; who stands there changes places.</summary>
    public bool Move(int from, int to)
    {
        if (from == to || from / FormationTeam.Row != to / FormationTeam.Row || Team.Heroes[from] == 0)
            return false;
        Team.Swap(from, to);
        return true;
    }

    /// <summary>How strong the team on show is.</summary>
    public int Strength => StrengthOf(Team);

    internal int StrengthOf(FormationTeam team) => team.Heroes.Sum(hero => Heroes.TryGetValue(hero, out var info) ? info.heroBattleValue : 0);

    /// <summary>Chooses the captain's skill, or none if it is chosen already; the old one leaves the plan.</summary>
    public void ChooseCaptainSkill(int skill)
    {
        var chosen = Team.CaptainSkill == skill ? 0 : skill;

        // Two teams that train against each other have their own captains.
        foreach (var team in Mode.SharesHeroes ? [Team] : Teams)
        {
            team.CaptainSkill = chosen;
            team.Plan.RemoveAll(entry => entry.type == (int)CharacterType.TeamCharacter && entry.skillID != team.CaptainSkill);
            team.Plan.UnlinkAll();
        }
    }

    /// <summary>Sends home whom the rules do not allow, and then whoever is too many.</summary>
    /// <param name="most">Fewer than usual where a place has room for less.</param>
    public void Apply(FormationRules rules, int most = MostHeroes)
    {
        (Rules, MaxHeroes) = (rules, Math.Min(rules.MaxHeroes, most));
        var shown = Current;
        for (Current = 0; Current < Teams.Count; Current++)
        {
            foreach (var hero in Team.Heroes.Where(hero => hero > 0 && !MayFight(hero)).ToList())
                Remove(hero);
            while (Team.Count > MaxHeroes)
                Remove(Team.Heroes.First(static hero => hero > 0));
        }

        Current = shown;
    }

    /// <summary>Against how many opponents a hero's school has the better of it, less those who have the better of the hero.</summary>
    public int BalanceOf(int hero)
    {
        return SchoolOf(hero) is { } own ? Request.Opponents.Sum(other => SchoolOf(other.contentID) is { } school ? Schools.Counters(own, school) ? 1 : Schools.Counters(school, own) ? -1 : 0 : 0) : 0;

        static ROLETYPE? SchoolOf(int hero) => (ROLETYPE?)GameTables.Current.HeroBase.GetElement(hero)?.RoleType;
    }

    /// <summary>Text key of what keeps the fight from beginning; null when nothing does.</summary>
    public string? Obstacle =>
        Teams.All(static team => team.Count > 0) ? null
        : Heroes.Keys.Any(MayFight) ? Teams.Any(static team => team.Count > 0) ? "Formation_TeamEmpty" : "AssignLineupTip"
        : Rules.Points > 0 ? "Formation_NobodyAllowed"
        : Heroes.Values.Any(Mode.Admits) ? "Formation_NobodyFree"
        : Mode.NobodyAdmitted;

    /// <summary>Whoever was put on a place of the other row takes a free one of their own, or stays at home.</summary>
    static void SeatInRows(FormationTeam team)
    {
        var misplaced = team.Heroes.Index().Where(static seat => seat.Item > 0 && RowOf(seat.Item) != seat.Index / FormationTeam.Row).ToList();
        foreach (var (place, _) in misplaced)
            team.Put(place, 0);
        foreach (var (_, hero) in misplaced)
            for (var place = RowOf(hero) * FormationTeam.Row; place < (RowOf(hero) + 1) * FormationTeam.Row; place++)
                if (team.Heroes[place] == 0)
                {
                    team.Put(place, hero);
                    break;
                }
    }

    /// <summary>A plan may be older than the team, its skills or the captain's level.</summary>
    void CleanPlan(FormationTeam team)
    {
        team.Plan.RemoveAll(entry => entry.type == (int)CharacterType.TeamCharacter
            ? entry.skillID != team.CaptainSkill
            : !team.Holds(entry.heroID) || !Heroes[entry.heroID].equipedSkills.Contains(entry.skillID));
        team.Plan.Mend(LongestCombo);
    }
}
