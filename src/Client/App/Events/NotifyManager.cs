/*
 * Keeps two tables of handlers by notification type, one for lasting handlers and one for those
 * that are called a single time. OnTrigger calls the lasting ones first, then detaches and calls
 * the others, all inside the raising call.
 */
using Shared.Util;

namespace Client.App.Events;

/// <summary>News of panels and of the player's steps, mostly for the guide of new players. Main thread only.</summary>
public sealed class NotifyManager : Singleton<NotifyManager>
{
    public delegate void NotifyEvent(object?[]? eventParams);

    readonly Dictionary<NOTIYFY_TYPE, ObserverList<NotifyEvent>> eventList = [];
    readonly Dictionary<NOTIYFY_TYPE, ObserverList<NotifyEvent>> eventListOnlyOnce = [];

    public static NotifyManager instance => Instance;

    /// <param name="onlyOnce">The handler hears the next notification and no other.</param>
    public void AddNotify(NOTIYFY_TYPE ntype, NotifyEvent? notify, bool onlyOnce = false)
    {
        if (notify is null)
            return;
        var list = onlyOnce ? eventListOnlyOnce : eventList;
        if (!list.TryGetValue(ntype, out var handlers))
            list.Add(ntype, handlers = new());
        // Duplicates are kept: a handler added twice runs twice and has to be deleted twice.
        handlers.Add(notify);
    }

    public void DeleteNotify(NOTIYFY_TYPE ntype, NotifyEvent? notify, bool onlyOnce = false)
    {
        // The onlyOnce flag must be the one used when adding, or the wrong table is searched and
        // the handler stays.
        if (notify is not null && (onlyOnce ? eventListOnlyOnce : eventList).TryGetValue(ntype, out var handlers))
            handlers.RemoveLast(notify);
    }

    public void OnTrigger(NOTIYFY_TYPE ntype, params object?[]? eventParams)
    {
        if (eventList.TryGetValue(ntype, out var handlers))
            handlers.ForEach(eventParams, static (notify, eventParams) => notify(eventParams));
        // Taken out before the calls, so a handler that adds itself again lands in a new list and
        // waits for the next notification, and a nested trigger of this type does not repeat it.
        if (eventListOnlyOnce.Remove(ntype, out var once))
            once.ForEach(eventParams, static (notify, eventParams) => notify(eventParams));
    }
}
