using Shared.Util;

namespace Client.Ui.Common;

/// <summary>Which red dots are on. Markers follow as soon as a state is set.</summary>
public sealed partial class RedTipsManager : Singleton<RedTipsManager>
{
    readonly Dictionary<string, List<UIRedTipsItem>> tipsObjects = [];
    readonly Dictionary<string, bool> tipsTypeState = [];

    /// <summary>Dots that the player has put out for good.</summary>
    readonly HashSet<string> callOneList = [];

    public void AddTips(string key, UIRedTipsItem marker)
    {
        if (!tipsObjects.TryGetValue(key, out var markers))
            tipsObjects.Add(key, markers = []);
        if (!markers.Contains(marker))
            markers.Add(marker);
    }

    public void RemoveTips(string key, UIRedTipsItem marker)
    {
        if (tipsObjects.TryGetValue(key, out var markers) && markers.Remove(marker) && markers.Count == 0)
            tipsObjects.Remove(key);
    }

    public void AddTipsTypeState(string key, bool state)
    {
        tipsTypeState[key] = state;
        if (tipsObjects.TryGetValue(key, out var markers))
            foreach (var marker in markers.ToArray())
                marker.RefreshItemState();
    }

    /// <param name="callone">Once put out, the dot stays out, whatever asks for it later with this set.</param>
    public void AddTipsTypeState(string key, bool state, bool callone)
    {
        if (callone && state && callOneList.Contains(key))
            return;
        if (callone && !state)
            callOneList.Add(key);
        AddTipsTypeState(key, state);
        if (!state && SeenMark(key) is { } mark)
            PlayerPrefsManager.SetAvatarInt(mark, ApiDateTime.DaysFromBegin());
    }

    public bool RefreshTipsState(string key) => tipsTypeState.GetValueOrDefault(key);

    /// <summary>Forgets all states; the markers stay.</summary>
    public void ClearAll()
    {
        tipsTypeState.Clear();
        callOneList.Clear();
    }
}
