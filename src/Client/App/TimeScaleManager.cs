using Shared.Util;

namespace Client.App;

/// <summary>Speed factors that skill actions take out, by number.</summary>
public sealed class TimeScaleManager : Singleton<TimeScaleManager>
{
    readonly Dictionary<int, float> mDict = [];
    int currentCount;

    public static TimeScaleManager instance => Instance;

    public float this[int id]
    {
        get => mDict.TryGetValue(id, out var scale) ? scale : throw new IndexOutOfRangeException("Invalid index!");
        set
        {
            if (!SetTimeScale(id, value))
                throw new IndexOutOfRangeException("Invalid index!");
        }
    }

    public int AddTimeScale()
    {
        mDict.Add(currentCount, 1);
        return currentCount++;
    }

    public bool SetTimeScale(int id, float scale)
    {
        if (!HadTimeScale(id))
            return false;
        mDict[id] = scale;
        return true;
    }

    public bool HadTimeScale(int id) => mDict.ContainsKey(id);

    public void Clear()
    {
        mDict.Clear();
        currentCount = 0;
    }
}
