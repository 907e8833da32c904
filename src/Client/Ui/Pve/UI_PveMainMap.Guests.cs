using Client.Api;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pve;

// Who has turned up on the map, and the menus that list them.
public sealed partial class UI_PveMainMap
{
    ZOR_Data_EndlessDoungon? returned;

    void BindMenus()
    {
        replicaActivituPanel.Panel = this;
        troubleClose.Clicked = voyageClose.Clicked = CloseMenus;
        operationButton.Clicked = () => Toggle(troubleDrawer, voyageDrawer);
        chronicleButton.Clicked = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_StoryAllContent);
        replicaoperationButton.Clicked = () => Toggle(voyageDrawer, troubleDrawer);

        static void Toggle(SideDrawer menu, SideDrawer other)
        {
            if (other.IsOpen)
                other.Close();
            if (menu.IsOpen)
                menu.Close();
            else
                menu.Open();
        }
    }

    void CloseMenus()
    {
        if (troubleDrawer.IsOpen)
            troubleDrawer.Close();
        if (voyageDrawer.IsOpen)
            voyageDrawer.Close();
    }

    void ShowTrouble()
    {
        var events = (AClientApis.myAvatar?.AllPVEWorldEventInfo ?? [])
            .Select(static record => (Record: record, Row: GameTables.Current.PVEWorldEvent.GetElement(record.eventID)!))
            .Where(static e => e.Row is not null && UI_MapEvent.TimeLeft(e.Record) > 0).ToList();
        var places = world.mapEventList;
        foreach (var place in places)
            place.Clear();
        if (world.Map == StageMapType.PveStage)
            foreach (var (record, row) in events)
                if (Math.Max(record.eventPos - 1, 0) is var place && place < places.Length)
                    places[place].Show(UI_MapEvent.BossOf(row)?.HeroId ?? 0, row.EnterEnergy + row.WinEnergy, () => OpenTrouble(record));

        meunEventItem.Fill(events, (entry, e) =>
        {
            entry.Show(e.Row.EventName, e.Row.rewardIDs.LastOrDefault(), e.Row.EnterEnergy + e.Row.WinEnergy, () => UI_MapEvent.TimeLeft(e.Record), () => OpenTrouble(e.Record), ShowTrouble);
            entry.proposalLevelText!.Text = GameCommon.Count(Math.Max(e.Row.lvl, 0));
        });
        (notMapEventTips.Node.Active, mapEventTipsPoint.Node.Active) = (events.Count == 0, events.Count > 0);
    }

    void ShowVoyages()
    {
        var voyages = AClientApis.myAvatar is not { } avatar ? []
            : GameTables.Current.EndlessDoungon.Where(avatar.Rules.Items.IsEndlessDoungeonInTime).GroupBy(static row => row.EventID).Select(static voyage => (IReadOnlyList<ZOR_Data_EndlessDoungon>)[.. voyage]).ToList();
        var places = world.replicamapEventList;
        foreach (var place in places)
            place.Clear();
        if (world.Map == StageMapType.PveStage)
            foreach (var voyage in voyages)
                if (Math.Max(voyage[0].StagePosition - 1, 0) is var place && place < places.Length)
                    places[place].Show(voyage[0].HeroID, EnergyOf(voyage[0]), () => OpenVoyage(voyage));

        replicameunEventItem.Fill(voyages, (entry, voyage) =>
        {
            var row = voyage[0];
            var end = GameClock.TimeFromString(row.EndTimeTmp);
            entry.Show(row.EventName, row.HeroID, EnergyOf(row), () => (long)(end - ApiDateTime.Now).TotalSeconds + 1, () => OpenVoyage(voyage), ShowVoyages);
            if (GameTables.Current.HeroBase.GetElement(row.HeroID) is { } hero)
                GameCommon.SetSprite(entry.campimage, GameCommon.GetCountryIcon(hero.Type));
        });
        (replicanotMapEventTips.Node.Active, replicamapEventTipsPoint.Node.Active) = (voyages.Count == 0, voyages.Count > 0);

        // Its season may end while the player looks at it.
        if (replicaActivituPanel.Voyage is { } open && !voyages.Exists(voyage => voyage[0].EventID == open))
            replicaActivituPanel.Node.Active = false;

        static int EnergyOf(ZOR_Data_EndlessDoungon row) => row.EnterEnergy + row.WinEnergy;
    }

    void OpenVoyage(IReadOnlyList<ZOR_Data_EndlessDoungon> voyage, int length = 0)
    {
        CloseMenus();
        replicaActivituPanel.Show(voyage, length);
    }

    /// <summary>Shows the voyage again from which the player went to fight.</summary>
    public void ReturnToVoyage(ZOR_Data_EndlessDoungon row)
    {
        SetMapStageType(StageMapType.PveStage);
        returned = row;
        if (IsInitialization)
            PresentVoyage();
    }

    void PresentVoyage()
    {
        if (returned is null)
            return;
        var voyage = GameTables.Current.EndlessDoungon.Where(row => row.EventID == returned.EventID).ToList();
        OpenVoyage(voyage, voyage.FindIndex(row => row.ID == returned.ID));
        returned = null;
    }

    void OpenTrouble(PktPVEWorldEventInfo record)
    {
        CloseMenus();
        Windows.Open<UI_MapEvent>(panel => panel.SetData(record));
    }
}
