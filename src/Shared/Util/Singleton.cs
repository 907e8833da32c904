namespace Shared.Util;

/// <summary>Gives a class one instance for the whole process, safe to reach first from any thread.</summary>
public abstract class Singleton<T> where T : Singleton<T>, new()
{
    static readonly Lazy<T> sInstance = new(() => new T());

    public static T Instance => sInstance.Value;
}
