using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Engine.Scene;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Guides;

/// <summary>Where the player is, and what can be pointed at there.</summary>
public sealed partial class NewPlayerGuideManager
{
    public void AddGuideObject(int id, Node target) => guideObejctDataList[id] = new(target);

    /// <summary>It is still there but no longer to be tapped.</summary>
    internal void ForgetGuideObject(int id)
    {
        // Its mark would make it known again as soon as it comes back into the picture.
        if (guideObejctDataList.Remove(id, out var known) && known.TryGetTarget(out var place) && place.Exists() && place.Get<UIPlayerGuideObjectEvent>() is { } mark)
            place.Remove(mark);
    }

    /// <summary>What the guide can point at; null when nothing shown has this id.</summary>
    public Node? GetGuideObject(int id)
    {
        if (FindGuideObject(id) is { } target)
            return target;
        AOutput.LogError($"No place {id} for the guide");
        return null;
    }

    internal Node? FindGuideObject(int id)
    {
        // The cells of long lists come to stand for others.
        if (guideObejctDataList.TryGetValue(id, out var seen) && seen.TryGetTarget(out var known) && known.Exists() && known.ActiveInTree
            && (known.Get<UIPlayerGuideObjectEvent>() is not { objectId: var present } || present == id))
            return known;
        if (GuidePlaces.Find(id) is not { } place)
            return null;
        var tag = place.GetOrAdd<UIPlayerGuideObjectEvent>();
        (tag.objectId, tag.eventId) = (id, id);
        tag.Reset();
        return place;
    }

    /// <summary>
    /// Players go their own ways: they leave a screen, lose a fight, take another door or come back another day. When nothing
    /// that the present step points at can be tapped, this shows the nearest step of the group that can be taken from here.
    /// </summary>
    void FindPlace(float seconds)
    {
        var isLost = tableData is not null && mCurrentEvent != PlayerGuideType.ClickScreen && !isWaitGuideEnd && moving is null
            && newplayerguide!.IsSilent && SceneManager.Instance is { isChangeScene: false, sceneType: SceneType.CityMain };
        lostFor = isLost ? lostFor + seconds : 0;
        if (lostFor < Patience)
            return;
        lostFor = 0;

        // What a step chooses depends on what is on the screen by now, and what it waits for may have happened while the tower or the team was open.
        if (!CheckPlayerGuideEvent(tableData!))
            return;
        CheckCanOpenGuide();

        // Between two groups there is nothing to be picked up for.
        if (!newplayerguide!.IsSilent || tableData is null || tableData.Id % 100 == 0)
            return;
        var step = FindAhead() ?? (IsOver(tableData!) ? null : FindBehind());
        if (step is { EventId: (int)PlayerGuideType.GuideHeroBattle })
            Begin(step.Id); // and choose who joins
        else if (step is not null)
            BeginNextGuide(step);
        else if (IsOver(tableData!) && IsInCity)
            LeaveGroup(tableData!);
    }

    /// <summary>The player has come here by another way. Nothing that has to happen first is left out.</summary>
    ZOR_Data_NewPlayerGuide? FindAhead()
    {
        for (var step = tableData; step is not null && step.Id / 100 == tableData!.Id / 100 && !HasToHappen((PlayerGuideType)step.EventId); step = GameTables.Current.NewPlayerGuide.GetElement(step.NextGuideId))
            if (newplayerguide!.CanPointAt(step) || (step.EventId == (int)PlayerGuideType.GuideHeroBattle && WhoCanJoin(step) > 0))
                return step;
        return null;
    }

    ZOR_Data_NewPlayerGuide? FindBehind()
    {
        var table = GameTables.Current.NewPlayerGuide;
        for (var step = table.GetElement(tableData!.Id - 1); step is not null; step = step.Id % 100 == 0 ? null : table.GetElement(step.Id - 1))
            if (newplayerguide!.CanPointAt(step))
                return step;
        return null;
    }

    static bool HasToHappen(PlayerGuideType type) => type is PlayerGuideType.ExitPveBattle or PlayerGuideType.ExitAppointLevel
        or PlayerGuideType.ExitPveBattleFail or PlayerGuideType.ExtractHero or PlayerGuideType.LuckyShowItemComplete;

    /// <summary>The player has won what the present group leads to.</summary>
    internal bool HasGoal => tableData is { } step && GoalOf(step) is { } goal && Has(goal.SkipGuideEvent);

    /// <summary>The player has what the group leads to: a won stage, a hero or gear, and whoever is to join the team is in it.</summary>
    static bool IsOver(ZOR_Data_NewPlayerGuide step) => GoalOf(step) is { } goal && Has(goal.SkipGuideEvent) && !IsSomebodyMissing(step);

    /// <summary>The first step of the group that waits for no event itself; it names what the group leads to.</summary>
    static ZOR_Data_NewPlayerGuide? GoalOf(ZOR_Data_NewPlayerGuide step)
    {
        var first = GameTables.Current.NewPlayerGuide.GetElement(step.Id / 100 * 100);
        while (first is not null && !TABLE.IsInvalid(first.EventId))
            first = GameTables.Current.NewPlayerGuide.GetElement(first.Id + 1);
        return first;
    }

    /// <summary>The hero whom the group brings into the team.</summary>
    static int? NewcomerOf(ZOR_Data_NewPlayerGuide step) => Number(GoalOf(step)?.EventParams);

    /// <summary>The newcomer stays at home although the team that sets out has a free place.</summary>
    static bool IsSomebodyMissing(ZOR_Data_NewPlayerGuide step) =>
        NewcomerOf(step) is { } hero && FormationStore.Load(new(ForMationType.Pve)).FreePlaceFor(hero) >= 0;

    static bool Has(int what) => what switch
    {
        // Nothing is left to be done with them either.
        GuidePlaces.Tale => DataManager.Instance.bagData.GetMaterialItemList(MaterialType.ExpBottle).Count == 0,
        GuidePlaces.WearAll => Heroes.Keys.Any(WearsAny) || FreeSlot(InitValueDefs.FirstHero, isOldEnough: true) < 0,
        _ => !TABLE.IsInvalid(what) && (HasPlayed(what) || Heroes.ContainsKey(what)),
    };

    static bool HasPlayed(int stage) => AClientApis.myAvatar?.GetLevelInfo(stage) is not null;
}
