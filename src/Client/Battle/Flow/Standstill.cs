/*
 * Keeps two countdowns per side, combo for hero casts and team for others; Add starts them,
 * Advance runs them down, and IsOn holds while one is left.
 */
using Shared.Battle;
using Shared.Battle.Script;

namespace Client.Battle.Flow;

/// <summary>Counts how long a fight waits where no simulator can be asked.</summary>
sealed class Standstill
{
    const float ForCombo = 2, ForTeam = 1, ForEachMember = 0.15f;

    readonly float[] combo = new float[3], team = new float[3];
    readonly int[] members = new int[3];

    /// <summary>
    /// Exact comparison works because Advance ends both countdowns on exactly 0, never below.
    /// </summary>
    public bool IsOn => combo.AsSpan().ContainsAnyExcept(0) || team.AsSpan().ContainsAnyExcept(0);

    public int MembersOf(BATTLE_SIDE side) => members[(int)side];

    public void Add(in BEXScript_ActionSuperSkill.CodeClass code)
    {
        var side = Math.Clamp(code.p, 0, 2);
        if (code.h != (int)CharacterType.HeroCharacter)
        {
            team[side] = ForTeam;
            return;
        }

        // With 1.5 seconds left, a cast whose c is 0 queues behind them, giving 3.5; any other
        // restarts at 2.
        combo[side] = code.c < 1 && combo[side] > 0 ? combo[side] + ForCombo : ForCombo;
        members[side]++;
    }

    public void Advance(float delta)
    {
        for (var side = 0; side < combo.Length; side++)
        {
            team[side] = Math.Max(team[side] - delta, 0);
            if (combo[side] == 0 || (combo[side] -= delta) > 0)
                continue;
            // Three casts add 3 * 0.15 = 0.45 seconds; with the count then zeroed, the next expiry
            // ends the wait.
            combo[side] = members[side] > 1 ? members[side] * ForEachMember : 0;
            members[side] = 0;
        }
    }

    public void Clear()
    {
        Array.Clear(combo);
        Array.Clear(team);
        Array.Clear(members);
    }
}
