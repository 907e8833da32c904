using Shared.Model;
using Shared.Tables;

namespace Server.World;

/// <summary>
/// Who stands where in the arena. There are five brackets with ranks from 1. Below the highest, the first of each guards the
/// way up: whoever beats the guard goes on at the end of the next bracket. A change of places moves nobody else in the store;
/// ranks follow from the order.
/// </summary>
sealed class Ladder
{
    public const EBracket Highest = EBracket.SaWW10000;

    readonly GameWorld world;
    readonly List<string>[] brackets = [.. Enum.GetValues<EBracket>().Select(_ => new List<string>())];
    readonly Dictionary<string, (EBracket Bracket, long Place)> places = [];

    public Ladder(GameWorld world)
    {
        this.world = world;
        foreach (var (avatar, bracket, place) in world.Store.LoadPlaces())
            Add(avatar, (EBracket)bracket, place);

        // Neighbours spread over all brackets by their level; the last of them are the strongest.
        var newcomers = Neighbours.Ids(world).Where(id => !places.ContainsKey(id)).Reverse().ToList();
        for (var i = 0; i < newcomers.Count; i++)
            Append(newcomers[i], (EBracket)(brackets.Length - 1 - i * brackets.Length / newcomers.Count));
        foreach (var player in world.Loaded)
            Place(player);
    }

    public IReadOnlyList<string> this[EBracket bracket] => brackets[(int)bracket];

    public static bool IsGuard(EBracket bracket, int rank) => rank == 1 && bracket != Highest;

    /// <summary>Newcomers start at the very end.</summary>
    public void Enter(Player player)
    {
        if (places.ContainsKey(player.Id))
            return;
        Append(player.Id, EBracket.Novel);
        Place(player);
    }

    /// <summary>Takes the place of somebody who was beaten, or goes up when that was the guard.</summary>
    /// <returns>Whether the player has left the bracket.</returns>
    public bool Beat(Player player, int rank)
    {
        var (bracket, own) = (player.Avatar.Bracket, player.Avatar.BracketRank);
        var members = brackets[(int)bracket];
        if (IsGuard(bracket, rank))
        {
            members.RemoveAt(own - 1);
            Append(player.Id, bracket + 1);
            Place(player);
            Tell(bracket, own);
            return true;
        }

        if (rank < own)
        {
            var other = members[rank - 1];
            (members[rank - 1], members[own - 1]) = (player.Id, other);
            (places[player.Id], places[other]) = (places[other], places[player.Id]);
            foreach (var id in new[] { player.Id, other })
            {
                world.Store.SavePlace(id, (int)bracket, places[id].Place);
                Tell(id, bracket, id == other ? own : rank);
            }
        }

        return false;
    }

    /// <summary>Tells a player who has come into memory of changes that were made meanwhile.</summary>
    public void Place(Player player)
    {
        if (places.TryGetValue(player.Id, out var place))
            Tell(player, place.Bracket, brackets[(int)place.Bracket].IndexOf(player.Id) + 1);
    }

    void Append(string id, EBracket bracket)
    {
        var place = brackets[(int)bracket].Count == 0 ? 1 : places[brackets[(int)bracket][^1]].Place + 1;
        Add(id, bracket, place);
        world.Store.SavePlace(id, (int)bracket, place);
    }

    void Add(string id, EBracket bracket, long place)
    {
        brackets[(int)bracket].Add(id);
        places[id] = (bracket, place);
    }

    /// <summary>Tells everybody in memory from a rank on where they stand.</summary>
    void Tell(EBracket bracket, int from)
    {
        var members = brackets[(int)bracket];
        for (var rank = from; rank <= members.Count; rank++)
            Tell(members[rank - 1], bracket, rank);
    }

    void Tell(string id, EBracket bracket, int rank)
    {
        if (world.FindLoaded(id) is not { } player)
            return;
        Tell(player, bracket, rank);
        player.Save(world.Store);
    }

    static void Tell(Player player, EBracket bracket, int rank)
    {
        if (player.Avatar.BracketRank != rank || player.Avatar.Bracket != bracket)
            (player.Avatar.Bracket, player.Avatar.BracketRank) = (bracket, rank);
    }
}
