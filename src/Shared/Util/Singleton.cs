namespace Shared.Util;

/// <summary>Gives a class one instance for the whole process, safe to reach first from any thread.</summary>
public abstract class Singleton<T> where T : Singleton<T>, new()
{
    static readonly Lock gate = new();
    static volatile T? sInstance;

    public static T Instance => sInstance ?? Create();

    static T Create()
    {
        lock (gate)
        {
            if (sInstance is { } known)
                return known;
            var created = new T();
            Singletons.Add(() => sInstance = null);
            return sInstance = created;
        }
    }
}

/// <summary>Lets a process that starts the game more than once, such as the tests, begin afresh.</summary>
public static class Singletons
{
    static readonly Lock gate = new();
    static List<Action> known = [];

    /// <summary>Forgets all instances; each is made anew when it is asked for next.</summary>
    public static void Clear()
    {
        List<Action> all;
        lock (gate)
            (all, known) = (known, []);
        foreach (var forget in all)
            forget();
    }

    internal static void Add(Action forget)
    {
        lock (gate)
            known.Add(forget);
    }
}
