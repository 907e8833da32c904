using Shared.Battle;
using Shared.Net.Packets;

namespace Client.Ui.Formation;

/// <summary>
/// The order in which a team uses its skills. Neighbouring skills of different heroes can be linked into a combo, which is
/// used at once; its entries share a number from 1 on.
/// </summary>
public sealed class SkillPlan
{
    const int None = -1;

    readonly List<HeroSkillQueue> entries;

    public SkillPlan(IEnumerable<HeroSkillQueue> entries) => this.entries = Copy(entries);

    public IReadOnlyList<HeroSkillQueue> Entries => entries;

    public int Count => entries.Count;

    /// <summary>For whoever keeps or sends the plan while it goes on changing.</summary>
    public List<HeroSkillQueue> ToList() => Copy(entries);

    public void Add(int hero, int skill, CharacterType type) =>
        entries.Add(new() { heroID = hero, skillID = skill, bCombo = None, type = (int)type });

    public void RemoveAt(int index)
    {
        Unlink(index);
        entries.RemoveAt(index);
    }

    public void RemoveAll(Predicate<HeroSkillQueue> match)
    {
        entries.RemoveAll(match);
        Mend(int.MaxValue);
    }

    public void Clear() => entries.Clear();

    /// <summary>Swaps an entry with the one before or after it; neither stays in a combo.</summary>
    public bool Move(int index, int step)
    {
        var other = index + step;
        if (index < 0 || other < 0 || index >= Count || other >= Count)
            return false;
        Unlink(index);
        Unlink(other);
        (entries[index], entries[other]) = (entries[other], entries[index]);
        return true;
    }

    /// <summary>The last entry that a combo may reach which begins here.</summary>
    public int Reach(int first, int longest)
    {
        var last = first;
        while (last + 1 < Count && last + 1 - first < longest && CanJoin(first, last + 1))
            last++;
        return last;
    }

    /// <summary>Makes a combo of all entries from one to another, which leave the ones they were in.</summary>
    public void Link(int first, int last)
    {
        for (var i = first; i <= last; i++)
            Unlink(i);
        if (last <= first)
            return;
        var combo = 1;
        while (entries.Exists(e => e.bCombo == combo))
            combo++;
        for (var i = first; i <= last; i++)
            entries[i].bCombo = combo;
    }

    /// <summary>Dissolves the combo that an entry belongs to.</summary>
    public void Unlink(int index)
    {
        if (entries[index].bCombo is > 0 and var combo)
            foreach (var entry in entries.Where(e => e.bCombo == combo))
                entry.bCombo = None;
    }

    public void UnlinkAll() => entries.ForEach(static e => e.bCombo = None);

    /// <summary>Place of an entry within its combo, from 0, and the combo's length; a length of 1 outside of any.</summary>
    public (int Place, int Length) ComboAt(int index)
    {
        if (entries[index].bCombo < 1)
            return (0, 1);
        int first = index, last = index;
        while (first > 0 && entries[first - 1].bCombo == entries[index].bCombo)
            first--;
        while (last + 1 < Count && entries[last + 1].bCombo == entries[index].bCombo)
            last++;
        return (index - first, last - first + 1);
    }

    /// <summary>When it is an entry's turn, from 1; a combo takes one.</summary>
    public int TurnOf(int index)
    {
        var turn = 1;
        for (var i = 0; i < index; i++)
            if (entries[i].bCombo < 1 || entries[i].bCombo != entries[i + 1].bCombo)
                turn++;
        return turn;
    }

    /// <summary>Dissolves combos that could not be linked like this, as in plans that were torn or made at a higher level.</summary>
    public void Mend(int longest)
    {
        for (var i = 0; i < Count; i++)
        {
            var combo = entries[i].bCombo;
            if (combo < 1)
                continue;
            var (_, length) = ComboAt(i);
            if (length < 2 || length > longest || Reach(i, length) < i + length - 1 || entries.Count(e => e.bCombo == combo) > length)
                Unlink(i);
            else
                i += length - 1;
        }
    }

    public bool IsSame(SkillPlan other) => Count == other.Count
        && entries.Zip(other.entries).All(static pair => (pair.First.heroID, pair.First.skillID, pair.First.bCombo) == (pair.Second.heroID, pair.Second.skillID, pair.Second.bCombo));

    bool CanJoin(int first, int next) => entries[next].type == (int)CharacterType.HeroCharacter && entries[first].type == (int)CharacterType.HeroCharacter
        && !entries[first..next].Exists(e => e.heroID == entries[next].heroID);

    static List<HeroSkillQueue> Copy(IEnumerable<HeroSkillQueue> entries) =>
        [.. entries.Select(static e => new HeroSkillQueue { heroID = e.heroID, skillID = e.skillID, bCombo = e.bCombo, type = e.type })];
}
