using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server.World;

/// <summary>Modes in which the client fights. There is one battle of each at a time.</summary>
public enum BattleMode { Stage, Event, Duel, Farm, Tower, Dungeon, SoulMine, Explore }

// The battles that the player's client fights.
public sealed partial class Player
{
    // What a battle will bring was announced and paid for, so it outlives the server.
    public Records<RunningBattle> Battles { get; } = new("running", battle => battle.mode);

    /// <summary>Whoever does something else has left the fights before: those that cost energy count as lost.</summary>
    public void GiveUp()
    {
        foreach (var left in Battles.All.Where(static battle => battle is { isOver: false, energy: > 0 }).ToList())
            End((BattleMode)left.mode, left.id, isWon: false, static _ => { }, left.stage);
    }

    /// <summary>
    /// The last battle of its kind was paid for and never began: the client has not heard that it was let in, or has died on the way.
    /// It reports the end of every other, however that was left.
    /// </summary>
    public bool IsOwed(BattleMode mode) => Battles[(int)mode] is { isOver: false };

    /// <summary>Fixes what a battle will bring, when it begins, and takes all energy that a victory costs.</summary>
    /// <param name="heroes">Who fights, and learns from it. Clients may have named more than there is room for.</param>
    /// <param name="winEnergy">What a defeat gives back.</param>
    public void Begin(
        BattleMode mode, int id, IEnumerable<ItemInfo> rewards, IEnumerable<int> heroes, int enterEnergy = 0, int winEnergy = 0, int stage = 0, int teams = 1, bool hasExtraRewards = false)
    {
        Avatar.Energy -= enterEnergy + winEnergy;
        Battles.Put(new()
        {
            mode = (int)mode,
            id = id,
            stage = stage,
            rewards = [.. rewards],
            heroes = [.. heroes.Where(Heroes.ContainsKey).Distinct().Take(teams * InitValueDefs.TeamHeroCount)],
            hasExtraRewards = hasExtraRewards,
            energy = winEnergy,
        });
    }

    /// <summary>
    /// Takes the client's report of an end. Clients repeat it until they have heard the answer, so the battle is remembered
    /// until the next one begins, and only the first report counts.
    /// </summary>
    /// <param name="win">Pays for a victory.</param>
    /// <returns>The battle as its first report has left it; null when there was none.</returns>
    public RunningBattle? End(BattleMode mode, int id, bool isWon, Action<RunningBattle> win, int stage = 0)
    {
        if (Battles[(int)mode] is not { } battle || battle.id != id || battle.stage != stage)
            return null;
        if (battle.isOver)
            return battle;
        (battle.isOver, battle.isWon) = (true, isWon);
        if (isWon)
            win(battle);
        else
            Avatar.Energy += battle.energy;
        Battles.Put(battle);
        return battle;
    }

    /// <summary>Keeps the better of old and new stars of a stage, whatever kind it is.</summary>
    /// <returns>How many stars are new.</returns>
    public int Clear(int stage, int star)
    {
        const int most = 3;
        var record = Stages[stage] ?? new() { levelID = stage };
        var gained = Math.Max(Math.Min(star, most) - record.levelStar, 0);
        record.levelStar += gained;
        record.completeCount++;
        Stages.Put(record);
        return gained;
    }

    /// <summary>Numbers that are the same for this player each time that they are drawn for the same.</summary>
    public Random DrawFor(params ReadOnlySpan<int> reason)
    {
        var seed = 17L;
        foreach (var letter in Id)
            seed = seed * 31 + letter;
        foreach (var part in reason)
            seed = seed * 1_000_003 + part;
        return new SeededRandom(seed);
    }
}
