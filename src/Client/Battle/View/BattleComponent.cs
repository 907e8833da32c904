using Client.Battle.Flow;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;

namespace Client.Battle.View;

/// <summary>
/// The battlefield: places, fighters and all that flies between them. It shows records and knows neither modes nor panels;
/// who wants to know what happened listens.
/// </summary>
public sealed class BattleComponent : Component
{
    readonly OrderedDictionary<int, BattleExCharacter> characters = [];

    /// <summary>Where battle time comes from; everything on the field runs at its pace.</summary>
    public BattleClock Clock { get; set; } = new();

    /// <summary>Everybody on the field by character id, the fallen too.</summary>
    public IReadOnlyDictionary<int, BattleExCharacter> Characters => characters;

    public BattleExCharacter? GetCharacter(int character) => characters.GetValueOrDefault(character);

    /// <summary>Every record, after it was shown.</summary>
    public event Action<BEXScript_ActionBase>? Shown;

    /// <summary>Loads places and fighters of a fight and keeps ready what its skills will need. Everybody stands outside the picture afterwards.</summary>
    public IEnumerator<Wait> Load(Fight fight, IReadOnlyList<int> places)
    {
        yield break;
    }

    /// <summary>Seats the fighters who have come with a new wave and takes the fallen enemies away.</summary>
    public IEnumerator<Wait> LoadWave(Fight fight)
    {
        yield break;
    }

    /// <summary>Everybody who is alive runs to his place; in later waves the view travels along.</summary>
    public IEnumerator<Wait> WalkIn()
    {
        yield break;
    }

    /// <summary>Shows one record of the fight.</summary>
    public void Show(BEXScript_ActionBase record) => Shown?.Invoke(record);

    /// <summary>The living of one side cheer, the view comes closer.</summary>
    public void Celebrate(BATTLE_SIDE side) { }

    /// <summary>Darkens or colours the world behind the fighters; a share of 0 brings the light back.</summary>
    public void Dim(float share, float seconds, Color? color = null) { }

    public void ViewShake(float seconds, Vector2 power) { }

    /// <summary>Where a fighter's bone stands on the screen, in the units of panels.</summary>
    public Vector2 OnScreen(BattleExCharacter character, string bone = "zhongxin") => default;

    /// <summary>Gives everything back to the pool.</summary>
    public void Clear() => characters.Clear();
}
