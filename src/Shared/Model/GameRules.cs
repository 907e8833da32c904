using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>What the game objects read besides themselves. Passed in, so that every rule can be tried with any tables at any date.</summary>
public sealed record GameRules(AItemDataManager Items, GameClock Clock)
{
    /// <summary>A server may read its tables anew while players are there: look here each time.</summary>
    public AItemDataManager Items { get; set; } = Items;

    public GameTables Tables => Items.Tables;

    /// <summary>Whole seconds since the game's epoch, the unit of nearly all time parameters.</summary>
    public long Now => Clock.SecondsFromBegin();
}
