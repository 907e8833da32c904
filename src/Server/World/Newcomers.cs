using System.Runtime.InteropServices;
using Shared.Model;

namespace Server.World;

/// <summary>Counts the captains that an address would like to bring into the world, so that none can fill it.</summary>
public sealed class Newcomers(GameRules rules)
{
    const int Minute = 60;

    readonly Dictionary<string, int> counts = [];
    long since;

    /// <summary>From one address in a minute.</summary>
    public int Most { get; set; } = 30;

    /// <returns>Whether there were not too many before.</returns>
    internal bool Admit(Session session)
    {
        if (session.Address is not { } address)
            return true;
        if (rules.Now / Minute != since)
        {
            counts.Clear();
            since = rules.Now / Minute;
        }

        return ++CollectionsMarshal.GetValueRefOrAddDefault(counts, address, out _) <= Most;
    }
}
