/*
 * Shows the enemies of one wave at a time and lets the player leaf through the waves. SetData
 * stores them, works out their joint strength and opens the first; the two buttons go through
 * Turn, which swaps the wave while it is out of sight. Both paths end in RefreshEnemyInfoPanel,
 * which ignores pages that are out of range or already shown.
 */
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Battle;

namespace Client.Ui.Formation;

/// <summary>Who waits on the other side, wave by wave.</summary>
public sealed partial class FormationEnemies : LayoutScript
{
    const float Away = 420;
    const float LeaveSeconds = 0.16f;
    const float ComeSeconds = 0.2f;

    IReadOnlyList<IReadOnlyList<Foe>> waves = [];
    Tween? motion;

    public int curSelectPage { get; private set; } = -1;

    /// <summary>Told after another wave has been chosen.</summary>
    public Action? Changed { get; set; }

    /// <summary>That of all waves together: whoever sets out has to beat them all.</summary>
    public int Strength { get; private set; }

    protected override void Created()
    {
        leftButton.Clicked = () => Turn(-1);
        rightButton.Clicked = () => Turn(1);
    }

    public void SetData(IReadOnlyList<IReadOnlyList<Foe>> waves)
    {
        this.waves = waves;
        Node.Active = waves.Count > 0;
        waveButtons.Node.Active = waves.Count > 1;
        // Without this reset, page 0 would count as already shown and new waves would leave the
        // old foes standing.
        curSelectPage = -1;
        Strength = Opponents.Strength(waves.Select(static wave => wave.Sum(static foe => foe.Strength)));
        if (waves.Count > 0)
            RefreshEnemyInfoPanel(0);
    }

    public void RefreshEnemyInfoPanel(int page)
    {
        if (page == curSelectPage || page < 0 || page >= waves.Count)
            return;
        curSelectPage = page;
        // Places count on from the front row into the back: with three to a row, place 4 is
        // backFoes[1]. If two foes name one place, the later one is shown.
        foreach (var (places, first) in new[] { (frontFoes, 0), (backFoes, FormationTeam.Row) })
            for (var i = 0; i < places.Length; i++)
                if (waves[page].LastOrDefault(foe => foe.Place == first + i) is { } foe)
                    places[i].Show(foe.Hero);
                else
                    places[i].Clear();
        Refresh();
        Changed?.Invoke();
    }

    public void Refresh()
    {
        waveText.Text = GameCommon.Format("Stage_Wave", curSelectPage + 1, waves.Count);
        (leftButton.Interactable, rightButton.Interactable) = (curSelectPage > 0, curSelectPage < waves.Count - 1);
    }

    /// <summary>The old wave leaves sideways, and the new one follows.</summary>
    void Turn(int step)
    {
        // Taps during either half of the move are dropped, because motion is replaced by the
        // second tween.
        if (motion is { IsRunning: true })
            return;
        motion = wave.MoveTo(new(-step * Away, 0, 0), LeaveSeconds).Eased(Ease.InQuad).Then(() =>
        {
            RefreshEnemyInfoPanel(curSelectPage + step);
            // Jumps to the opposite side: with step 1 the wave leaves to -420 and returns from
            // 420.
            wave.Position = new Vector3(step * Away, 0, 0);
            motion = wave.MoveTo(Vector3.Zero, ComeSeconds).Eased(Ease.OutBack, 0.8f);
        });
    }
}
