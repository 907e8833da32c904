using Shared.Model;
using Shared.Tables;

namespace Server.World;

/// <summary>
/// Who stands where in the arena. There are five brackets with ranks from 1. Below the highest, the first of each guards the
/// way up: whoever beats the guard goes on at the end of the next bracket.
/// </summary>
sealed class Ladder
{
    public const EBracket Highest = EBracket.SaWW10000;

    readonly GameWorld world;
    readonly List<string>[] brackets = [.. Enum.GetValues<EBracket>().Select(_ => new List<string>())];

    public Ladder(GameWorld world)
    {
        this.world = world;
        foreach (var player in world.Store.FindWith(ParamNameDefs.BracketRank).Select(world.Find).Where(player => player.Avatar.BracketRank > 0).OrderBy(player => player.Avatar.BracketRank))
            brackets[(int)player.Avatar.Bracket].Add(player.Id);

        // Neighbours spread over all brackets by their level.
        var newcomers = Neighbours.All(world).Where(player => player.Avatar.BracketRank < 1).OrderByDescending(player => player.Avatar.Level).ToList();
        for (var i = 0; i < newcomers.Count; i++)
            brackets[brackets.Length - 1 - i * brackets.Length / newcomers.Count].Add(newcomers[i].Id);
        foreach (var bracket in Enum.GetValues<EBracket>())
            Number(bracket, 0);
    }

    public IReadOnlyList<string> this[EBracket bracket] => brackets[(int)bracket];

    public static bool IsGuard(EBracket bracket, int rank) => rank == 1 && bracket != Highest;

    /// <summary>Newcomers start at the very end.</summary>
    public void Enter(Player player)
    {
        if (player.Avatar.BracketRank < 1)
            Append(player.Id, EBracket.Novel);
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
            Number(bracket, own - 1);
            Append(player.Id, bracket + 1);
            return true;
        }

        if (rank < own)
        {
            (members[rank - 1], members[own - 1]) = (members[own - 1], members[rank - 1]);
            Number(bracket, rank - 1);
        }

        return false;
    }

    void Append(string id, EBracket bracket)
    {
        brackets[(int)bracket].Add(id);
        Number(bracket, brackets[(int)bracket].Count - 1);
    }

    /// <summary>Tells everybody from a place on where they stand.</summary>
    void Number(EBracket bracket, int from)
    {
        var members = brackets[(int)bracket];
        for (var i = from; i < members.Count; i++)
        {
            var player = world.Find(members[i]);
            if (player.Avatar.BracketRank == i + 1 && player.Avatar.Bracket == bracket)
                continue;
            (player.Avatar.Bracket, player.Avatar.BracketRank) = (bracket, i + 1);
            player.Save(world.Store);
        }
    }
}
