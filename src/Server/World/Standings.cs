using Server.Storage;

namespace Server.World;

/// <summary>
/// An order of players in which one can take the place of another. Ranks follow from the order, so that a change writes no
/// more than the two who have changed.
/// </summary>
sealed class Standings
{
    readonly Store store;
    readonly int board;
    readonly List<string> members = [];
    readonly Dictionary<string, long> places = [];

    public Standings(Store store, int board)
    {
        (this.store, this.board) = (store, board);
        foreach (var (avatar, place) in store.LoadPlaces(board))
            Add(avatar, place);
    }

    public int Board => board;

    /// <summary>From the first to the last.</summary>
    public IReadOnlyList<string> Members => members;

    public bool Contains(string id) => places.ContainsKey(id);

    /// <summary>From 1, and 0 for those who do not stand here.</summary>
    public int RankOf(string id) => Contains(id) ? IndexOf(id) + 1 : 0;

    public void Append(string id)
    {
        Add(id, members.Count == 0 ? 1 : places[members[^1]] + 1);
        store.SavePlace(board, id, places[id]);
    }

    public void Remove(string id)
    {
        if (!Contains(id))
            return;
        members.RemoveAt(IndexOf(id));
        places.Remove(id);
        store.RemovePlace(board, id);
    }

    public void Swap(string one, string other)
    {
        var (first, second) = (IndexOf(one), IndexOf(other));
        (members[first], members[second]) = (other, one);
        (places[one], places[other]) = (places[other], places[one]);
        foreach (var id in new[] { one, other })
            store.SavePlace(board, id, places[id]);
    }

    int IndexOf(string id)
    {
        var (place, first, last) = (places[id], 0, members.Count - 1);
        while (first < last)
        {
            var middle = (first + last) / 2;
            if (places[members[middle]] < place)
                first = middle + 1;
            else
                last = middle;
        }

        // Worlds of long ago may have two on one place.
        return members.IndexOf(id, first);
    }

    void Add(string id, long place)
    {
        members.Add(id);
        places[id] = place;
    }
}
