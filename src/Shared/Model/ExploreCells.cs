namespace Shared.Model;

/// <summary>The explore grid: pages of cells, numbered from 1 in rows of ten.</summary>
public static class ExploreCells
{
    const int Row = 10;

    /// <summary>The numbers of the cells around one; not all of them need exist or lie on its page.</summary>
    public static IEnumerable<int> Around(int cell)
    {
        yield return cell - Row;
        yield return cell + Row;
        if (cell % Row != 1)
            yield return cell - 1;
        if (cell % Row != 0)
            yield return cell + 1;
    }
}
