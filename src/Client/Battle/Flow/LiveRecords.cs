using Shared.Battle.Script;
using Shared.Net.Packets;

namespace Client.Battle.Flow;

/// <summary>
/// What the server has told of a live bout so far. Much of it may come before anybody can show it, and after a lost link all
/// of it comes once more.
/// </summary>
/// <param name="number">How many bouts the match had before.</param>
public sealed class LiveRecords(GCPVPBattleResult start, int number)
{
    /// <summary>No bout has as many steps, and whoever comes late goes through all that were missed.</summary>
    const int MostSteps = 100_000;

    readonly Queue<BEXScript_ActionBase> records = [];
    int known, shown;

    public GCPVPBattleResult Start => start;
    public int Number => number;

    /// <summary>Steps that nobody has seen yet.</summary>
    public int Waiting => known - shown;

    /// <summary>Who has lost the bout; null while it goes on. Nothing more will come then.</summary>
    public string? Loser { get; private set; }

    public void End(string loser) => Loser ??= loser;

    /// <exception cref="InvalidDataException">The text is no script.</exception>
    public void Add(string script)
    {
        var before = known;
        foreach (var record in BattleScript.Read(script))
            if (record.t > before && record.t <= MostSteps)
            {
                records.Enqueue(record);
                known = Math.Max(known, record.t);
            }
    }

    public void ShowNext(Action<BEXScript_ActionBase> show)
    {
        for (shown++; records.TryPeek(out var next) && next.t <= shown; show(next))
            records.Dequeue();
    }
}
