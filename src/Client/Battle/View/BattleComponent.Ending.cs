using Engine.Motion;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;

namespace Client.Battle.View;

/// <summary>How fighters leave, and how a fight ends.</summary>
public sealed partial class BattleComponent
{
    /// <summary>Time runs so slowly when the last enemy falls, for so many real seconds.</summary>
    const float LastPace = 0.25f, LastSeconds = 1;
    const float LastCloseness = 1.55f;

    /// <summary>In the picture the winners stand between these heights, so that the word has room over their heads.</summary>
    const float BelowSign = 60, Bottom = -350;

    /// <summary>The last blow moves so far towards the middle of the picture, where he who flies off has room.</summary>
    const float Inwards = 0.6f;

    /// <summary>Room for the outermost winners, whom the picture must not cut off.</summary>
    const float Beside = 260;

    /// <summary>They come together before they cheer: so far from one to the next, and in so many seconds.</summary>
    const float Apart = 118, Gathering = 0.6f;

    Routine? ending, celebration;

    /// <summary>The blow that decides the whole fight has struck this one. Time runs slowly for a moment.</summary>
    public event Action<BattleExCharacter>? LastBlow;

    /// <summary>The player's. Nobody bathes its last fall in light.</summary>
    public BATTLE_SIDE OwnSide { get; set; } = BATTLE_SIDE.A;

    /// <summary>The view comes closer to the living of one side, who cheer. Once time has run out nobody does, and all who are left are seen.</summary>
    public void Celebrate(BATTLE_SIDE side)
    {
        celebration = Run(Steps());
        IEnumerator<Wait> Steps()
        {
            if (ending is { IsRunning: true } last)
                yield return Wait.For(last);
            Unmark();
            foreach (var character in characters.Values)
                if (character.IsDead)
                    character.Leave(Gathering); // the view that comes closer would cut him off
            var hasWinner = side != BATTLE_SIDE.NONE;
            var standing = characters.Values.Where(c => !c.IsDead && (!hasWinner || SideOf(c) == side)).OrderBy(static c => c.Goal.X).ToList();
            if (standing.Count == 0)
                yield break;
            var center = standing.Average(static c => c.Goal.X);
            for (var i = 0; i < standing.Count && hasWinner; i++)
                standing[i].Gather(center + (i - (standing.Count - 1) / 2f) * Apart, Gathering);
            var (left, right) = (standing[0].Goal.X, standing[^1].Goal.X);
            var (feet, heads) = (standing.Min(static c => c.Goal.Y), standing.Max(static c => c.Top.Y));
            var middle = new Vector2((left + right) / 2, standing.Average(static c => c.Chest.Y));
            var closeness = Math.Clamp(Math.Min(Screen.Width / (right - left + Beside), (BelowSign - Bottom) / (heads - feet)), 1, 1.3f);
            if (side == OwnSide)
                Effect("victory", Floor, new(middle, 0));
            yield return Wait.Seconds(Gathering);
            view.Look(closeness, new(middle.X, heads), new(0, BelowSign), 0.7f);
            for (var i = 0; i < standing.Count && hasWinner; i++)
            {
                standing[i].Victory();
                yield return Wait.Seconds(0.07f);
            }
        }
    }

    /// <summary>The next fight on this field begins with the whole of it in view, as the loading screen shows it.</summary>
    void ForgetEnding()
    {
        ending?.Stop();
        celebration?.Stop();
        view.Look(1, Vector2.Zero, 0.3f);
        Dim(0, 0);
    }

    void Die(in BEXScript_ActionDie.CodeClass code)
    {
        if (GetCharacter(code.a) is not { IsDead: false } fallen)
            return;
        var killer = (DIE_TYPE)code.k == DIE_TYPE.BUFF ? null : GetCharacter(code.i);
        var isDecisive = SideOf(fallen) == BATTLE_SIDE.A ? fight.Team == fight.TeamCount - 1 : fight.Wave == fight.Waves - 1;
        var isLast = isDecisive && !characters.Values.Any(c => c != fallen && SideOf(c) == SideOf(fallen) && !c.IsDead);
        fallen.Die((DIE_TYPE)code.k, isLast, killer);
        skills.Voices.Fall(fallen, Clock.Speed);
        RefreshFocus();
        if (Selected == fallen)
            Select(fallen);
        if (isLast && ending is not { IsRunning: true })
            ending = Run(End(fallen, killer));
    }

    /// <summary>Shows at once how a fight has ended that nobody wants to watch any longer.</summary>
    public void Settle(GCPVPBattleResult result)
    {
        foreach (var hero in result.finalTeamA.Concat(result.finalTeamB))
            if (GetCharacter(hero.charid) is not { IsDead: false } character)
                continue;
            else if (hero.lastHp < 1)
                character.Die(DIE_TYPE.NORMAL);
            else
                character.mCharaData.Hp = hero.lastHp;
    }

    /// <summary>The world grows dark around the last blow.</summary>
    IEnumerator<Wait> End(BattleExCharacter fallen, BattleExCharacter? killer)
    {
        var chest = fallen.Chest;
        var middle = killer is null || Vector2.Distance(killer.Chest, chest) > 420 ? chest : (killer.Chest + chest) / 2;
        LastBlow?.Invoke(fallen);
        try
        {
            Clock.Tempo = LastPace;
            view.Look(LastCloseness, middle, middle * (1 - Inwards), 0.12f);
            Dim(0.7f, 0.05f, lasting: LastSeconds);
            var size = Ground.SizeAt(fallen.Goal.Y);
            if (SideOf(fallen) != OwnSide)
                Effect("last", Floor, new(chest, 0), size * 1.5f);
            Effect("heavy", Floor, new(fallen.Node.Position.X, fallen.Node.Position.Y, 0), size * 1.4f);
            Effect("critical", Over, new(chest, 0), size);
            view.Shake(0.24f, new(12, 8));
            yield return Wait.RealSeconds(LastSeconds);
        }
        finally
        {
            Clock.Tempo = 1;
            view.Rest(0.5f);
        }

        yield return Wait.RealSeconds(0.35f);
    }
}
