using Engine.Motion;
using Microsoft.Xna.Framework;

namespace Client.Battle.View;

/// <summary>How somebody comes who was called in the middle of a fight.</summary>
public sealed partial class BattleExCharacter
{
    static readonly Vector2 Sprout = new(0.3f, 1.5f);

    /// <summary>Stays hidden while the light opens, then grows out of it.</summary>
    internal void Appear(float after)
    {
        Body.Active = shadow.Active = false;
        After(after, () =>
        {
            Body.Active = shadow.Active = true;
            Flash(Color.White, 0.16f);
            Figure?.Play("show", false);
            Figure?.Queue(Idling, true);
            Node.Animate(0.3f, share => growth = Vector2.Lerp(Sprout, Vector2.One, share)).Eased(Ease.OutBack);
        });
    }
}
