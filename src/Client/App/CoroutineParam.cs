namespace Client.App;

/// <summary>Carries the result of a routine to the one that waits for it.</summary>
public sealed class CoroutineParam
{
    public object? param { get; set; }
    public object? param2 { get; set; }
}
