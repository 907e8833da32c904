namespace Shared.Tables;

/// <summary>
/// One table of each kind, never changed once built. Code that needs tables is handed a set; tests build one from a few
/// rows. The tables' own Instance properties look at the set published last.
/// </summary>
public sealed partial class GameTables
{
    static GameTables current = new();

    public static GameTables Current => Volatile.Read(ref current);

    public static void Publish(GameTables tables) => Volatile.Write(ref current, tables);

    /// <summary>Voyages and expeditions lead through all places of fights in turn.</summary>
    public int PlaceOnWay(int step) => SceneList.ElementAt(step % SceneList.Count).ID;
}
