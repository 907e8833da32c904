namespace Shared.Util;

/// <summary>An item of a weighted pick.</summary>
public class RandomObject
{
    public int Weight { get; set; }

    /// <summary>Free for the caller, to find the record behind the item again.</summary>
    public int arg { get; set; }
}
