namespace Engine.Ui;

/// <summary>Visible texts by key. Layouts write "@Key"; what they show follows a change of language at once.</summary>
public sealed class Texts
{
    public event Action? Changed;

    /// <summary>Raised once the layouts have followed, so that what code has written over their texts can be written anew.</summary>
    public event Action? Followed;

    /// <summary>Answers a key with its text in the present language; a missing key shows itself.</summary>
    public Func<string, string> Lookup
    {
        get;
        set
        {
            field = value;
            Changed?.Invoke();
            Followed?.Invoke();
        }
    } = static key => key;

    public string this[string key] => Lookup(key);
}
