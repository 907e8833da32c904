/*
 * Drops a player's expired map events first, which frees their rows and places, then adds at most
 * one new event per call, spaced by the time kept on the avatar.
 */
using Shared.Tables;

namespace Server.World;

// What shows up on the player's map for some hours.
public sealed partial class Player
{
    const int EventSeconds = 2 * InitValueDefs.OneHourSeconds;
    const int MapPlaces = 5;

    /// <summary>Old events go, and every two hours there is a new one.</summary>
    internal void RenewEvents()
    {
        foreach (var old in WorldEvents.All.Where(old => old.StartTime + old.LastHours * InitValueDefs.OneHourSeconds <= rules.Now).ToList())
            WorldEvents.Remove(old.eventID);
        if (rules.Now - Avatar.LastWorldEventTime < EventSeconds)
            return;
        // Set before the checks below, so a round with no choice or a full map is spent too, and
        // the next try waits two hours.
        Avatar.LastWorldEventTime = rules.Now;
        var choices = rules.Items.dPVEWorldEvents.Keys.Select(type => rules.Items.OnGetRandomPVEWorldEvent(type, Avatar.Level)).OfType<ZOR_Data_PVEWorldEvent>()
            .Where(row => WorldEvents[row.ID] is null).ToList();
        if (choices.Count == 0 || WorldEvents.All.Count >= InitValueDefs.MaxPVEWorldEventCount)
            return;
        var row = choices[DrawFor((int)(rules.Now / EventSeconds)).Next(choices.Count)];
        // The event gets the lowest free place: with 1 and 3 taken, 2. First throws when none is
        // free, so the count limit above must not exceed MapPlaces.
        WorldEvents.Put(new()
        {
            eventID = row.ID,
            eventType = row.Type,
            StartTime = rules.Now,
            LastHours = InitValueDefs.MaxPVEWorldEventLastHours,
            eventPos = Enumerable.Range(1, MapPlaces).First(place => WorldEvents.All.All(other => other.eventPos != place)),
        });
    }
}
