using Shared.Tables;

namespace Server.World;

/// <summary>
/// Who stands where in the arena. There are five brackets with ranks from 1. Below the highest, the first of each guards the
/// way up: whoever beats the guard goes on at the end of the next bracket. Who is beaten hears of the new rank at once, and
/// those who move up meanwhile with their own next command.
/// </summary>
sealed class Ladder
{
    public const EBracket Highest = EBracket.SaWW10000;

    /// <summary>The boards of the brackets bear their numbers; this is that of the arena of three teams.</summary>
    public const int TrioBoard = 10;
    public const int DuelBoard = 11;
    const int FirstDuellists = 20;
    const int FirstCellBoard = 1000;

    readonly GameWorld world;
    readonly Standings[] brackets;
    readonly Dictionary<int, Standings> cells = [];

    public Ladder(GameWorld world)
    {
        this.world = world;
        brackets = [.. Enum.GetValues<EBracket>().Select(bracket => new Standings(world.Store, (int)bracket))];
        Trio = new(world.Store, TrioBoard);
        Duels = new(world.Store, DuelBoard);

        // Neighbours spread over all brackets by their level; the last of them are the strongest.
        var newcomers = Neighbours.Ids(world).Where(id => !Array.Exists(brackets, bracket => bracket.Contains(id))).Reverse().ToList();
        for (var i = 0; i < newcomers.Count; i++)
            brackets[brackets.Length - 1 - i * brackets.Length / newcomers.Count].Append(newcomers[i]);
        foreach (var id in Neighbours.Ids(world).Where(id => !Trio.Contains(id)).Reverse())
            Trio.Append(id);
        if (Duels.Members.Count == 0)
            foreach (var id in Neighbours.Ids(world).Reverse().Take(FirstDuellists))
                Duels.Append(id);
        foreach (var player in world.Loaded)
            Place(player);
    }

    /// <summary>The arena of three teams has one order for everybody.</summary>
    public Standings Trio { get; }

    /// <summary>Live duels: those who have reached the highest bracket.</summary>
    public Standings Duels { get; }

    /// <summary>Those that a day ends on.</summary>
    public IEnumerable<Standings> Boards => [.. brackets, Trio, Duels];

    /// <summary>Who gathers in a contested cell of the explore grid. Three neighbours were there before everybody else, about as strong as whoever comes so far.</summary>
    public Standings Cell(int id)
    {
        const int first = 3, neighboursOfLevel = 3;
        if (!cells.TryGetValue(id, out var cell))
        {
            cells.Add(id, cell = new(world.Store, FirstCellBoard + id));
            if (cell.Members.Count == 0)
                foreach (var neighbour in Neighbours.Ids(world).Skip((world.Rules.Tables.ExploreData.GetElement(id)?.resourceLevel ?? 0) * neighboursOfLevel + id % 5).Take(first).Reverse())
                    cell.Append(neighbour);
        }

        return cell;
    }

    public IReadOnlyList<string> this[EBracket bracket] => brackets[(int)bracket].Members;

    /// <summary>Where somebody stands at this moment; rank 0 for nowhere.</summary>
    public (EBracket Bracket, int Rank) PlaceOf(string id)
    {
        var bracket = Math.Max(Array.FindIndex(brackets, standings => standings.Contains(id)), 0);
        return ((EBracket)bracket, brackets[bracket].RankOf(id));
    }

    public static bool IsGuard(EBracket bracket, int rank) => rank == 1 && bracket != Highest;

    /// <summary>Newcomers start at the very end.</summary>
    public void Enter(Player player)
    {
        if (!Array.Exists(brackets, bracket => bracket.Contains(player.Id)))
            brackets[(int)EBracket.Novel].Append(player.Id);
        if (!Trio.Contains(player.Id))
            Trio.Append(player.Id);
        Place(player);
    }

    /// <summary>Takes the place of somebody who was beaten, or goes up when that was the guard.</summary>
    /// <returns>Whether the player has left the bracket.</returns>
    public bool Beat(Player player, int rank)
    {
        var (bracket, own) = (player.Avatar.Bracket, player.Avatar.BracketRank);
        var standings = brackets[(int)bracket];
        if (IsGuard(bracket, rank))
        {
            standings.Remove(player.Id);
            brackets[(int)bracket + 1].Append(player.Id);
            Place(player);
            return true;
        }

        if (rank < own)
            Swap(standings, player.Id, standings.Members[rank - 1]);
        return false;
    }

    /// <summary>Takes the place of somebody whose three teams were beaten, if it was the better one.</summary>
    public void BeatTrio(Player player, string other)
    {
        if (Trio.RankOf(other) < Trio.RankOf(player.Id))
            Swap(Trio, player.Id, other);
    }

    /// <summary>A live victory over somebody who stands higher takes his place; any other leads one place up.</summary>
    public void BeatDuellist(Player player, string other)
    {
        if (!Duels.Contains(player.Id))
            Duels.Append(player.Id);
        var own = Duels.RankOf(player.Id);
        if (own > 1)
            Swap(Duels, player.Id, Duels.RankOf(other) is > 0 and var rank && rank < own ? other : Duels.Members[own - 2]);
        else
            Place(player);
    }

    /// <summary>A new season: the highest bracket of the duels belongs to the neighbours again.</summary>
    public void ClearDuels()
    {
        foreach (var id in Duels.Members.Except(Neighbours.Ids(world)).ToList())
            Duels.Remove(id);
    }

    /// <summary>Tells a player where he stands now.</summary>
    public void Place(Player player)
    {
        var avatar = player.Avatar;
        var bracket = Array.FindIndex(brackets, standings => standings.Contains(player.Id));
        if (bracket >= 0 && (brackets[bracket].RankOf(player.Id), (EBracket)bracket) is var place && place != (avatar.BracketRank, avatar.Bracket))
            (avatar.BracketRank, avatar.Bracket) = place;
        if (Trio.RankOf(player.Id) is > 0 and var rank && rank != avatar.Arena3V3Rank)
            avatar.Arena3V3Rank = rank;
        if (Duels.RankOf(player.Id) is var duellist && duellist != avatar.realtimeRank)
            avatar.realtimeRank = duellist;
    }

    void Swap(Standings standings, string one, string other)
    {
        standings.Swap(one, other);
        Place(world.Touch(one));
        Place(world.Touch(other));
    }
}
