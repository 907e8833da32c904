/*
 * Keeps action limits as bits of one number and, once started, logs on each mapped key press
 * whether that key's bit is set.
 */
using Engine.Scene;
using Microsoft.Xna.Framework.Input;
using Shared.Util;

namespace Client.App.Developer;

/// <summary>Tries out the limits of a fighter's actions: keys print their state.</summary>
public sealed class Test : Component
{
    static readonly Dictionary<Keys, (string Name, int Bit)> Limits = new()
    {
        [Keys.A] = ("STOP_ATTACK", 1),
        [Keys.S] = ("STOP_SKILL", 2),
        [Keys.D] = ("STOP_VERTIGO", 3),
        [Keys.F] = ("MUDEKI", 4),
        [Keys.G] = ("STOP_COMMONSKILL", 6),
    };

    public int actionLimit { get; private set; }

    /// <summary>
    /// The shift binds before the mask: with 80 stored, type 4 gives 80 &amp; 16, so true, and type
    /// 1 gives 80 &amp; 2, so false.
    /// </summary>
    public bool hasLimit(int limitType) => (actionLimit & 1 << limitType) != 0;

    public void hit() => AOutput.Log("HIT");

    protected override void Started()
    {
        // 64 + 16 = 80, so only F and G print True.
        actionLimit = 1 << 6 | 1 << 4;
        var keyboard = Stage.Keyboard;
        keyboard.Pressed += Print;
        Own(new Subscription(() => keyboard.Pressed -= Print));
    }

    void Print(Keys key)
    {
        if (Limits.TryGetValue(key, out var limit))
            AOutput.LogError($"{limit.Name}  {hasLimit(limit.Bit)}");
    }
}
