/*
 * Decides from the kind of event in a guide row whether the row is passed over, what it is about
 * and when it is fulfilled. IsSkipGuide weighs a row against what the player has and may move the
 * chain on; CheckPlayerGuideEvent prepares the present step by setting the Other condition or
 * putting an id into specialGuildHeroId; IsAccepted judges a matching event once it arrives. The
 * first two tell by their result that the chain has moved, and the caller must then drop its row.
 * SkipGuideEvent and EventParams change their meaning with the kind: a hero, a stage, a panel, a
 * place in the team or a list of numbers.
 */
using System.Globalization;
using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Client.Ui.Pve;
using Client.Ui.Shop.Draw;
using Engine.Scene;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Guides;

/// <summary>What each kind of event asks: whom its step does not concern, what the step chooses, and what counts as done.</summary>
public sealed partial class NewPlayerGuideManager
{
    const int FirstLoginTask = 101;

    /// <summary>Slots of a hero's equipment, as the guide numbers them.</summary>
    const int FirstSlot = 1100;

    /// <summary>Lifted above the overlay, so that the player can drag them.</summary>
    readonly List<Node> specifiedClickObjList = [];

    /// <summary>Where something is to be dragged to.</summary>
    internal Node? DragEnd => mCurrentEvent == PlayerGuideType.DragHeroBattle ? specifiedClickObjList.LastOrDefault() : null;

    /// <summary>
    /// Null while the team screen is not shown, which many cases below use as their test for being
    /// there.
    /// </summary>
    static UI_ForMationProcessors? Setup =>
        UIManager.Instance.GetShown<UI_ForMationProcessors>();

    /// <summary>In the order of their places, the front row first.</summary>
    static List<int> Placed => [.. Setup?.Team?.Team.Heroes.Where(static hero => hero > 0) ?? []];

    static Dictionary<int, HeroInfoData> Heroes => DataManager.Instance.heroTeamData.havaHeroList;

    /// <summary>The step does not concern this player; the chain has gone on already.</summary>
    bool IsSkipGuide(ZOR_Data_NewPlayerGuide step)
    {
        // The kind comes from the row passed in, while mCurrentEvent may still name a different
        // event; the tests below use both.
        var kind = (PlayerGuideType)step.EventId;
        var names = !TABLE.IsInvalid(step.SkipGuideEvent);
        // Coming from AdvancedHero, these kinds are kept whatever the tests below would say.
        if (mCurrentEvent == PlayerGuideType.AdvancedHero && kind is PlayerGuideType.PlayerUpLevelToCityMain or PlayerGuideType.PlayerUpLevelCloseUI
            or PlayerGuideType.ComposeHeroWearEquipment or PlayerGuideType.IsOpenUIType or PlayerGuideType.TeamSkillBattle)
            return false;

        // The two kinds are opposites: outside a battle the first goes on and the second stays, in
        // a battle the other way round.
        var goesOn = kind switch
        {
            PlayerGuideType.PlayerUpLevelToCityMain => !SceneManager.Instance.IsBattleScene(),
            PlayerGuideType.PlayerUpLevelCloseUI => SceneManager.Instance.IsBattleScene(),
            _ => false,
        };
        // Most kinds that look at SkipGuideEvent keep a row that names nothing, but IsOpenUIType
        // skips it, as there is no panel to open. BindAccount stays only for the listed channels
        // and a player who is not logged in or is a tourist. ExitPveBattleFail stays when its text
        // is no pair, because null does not match the pattern. ComposeHeroWearEquipment asks about
        // gear for a hero who is owned, and about fragments for one who is not.
        var skips = kind switch
        {
            PlayerGuideType.ComposeHero => names && !CanJoin(step.SkipGuideEvent),
            PlayerGuideType.ExitAppointLevel => names && step.SkipGuideEvent != -1 && HasPlayed(step.SkipGuideEvent),
            PlayerGuideType.BindAccount => !(GameMain.Instance.channel is Channel.AppleUSA or Channel.AppleCHN or Channel.TapTap or Channel.Google
                && SdkPlugins.currentLoginType is LoginType.None or LoginType.Tourist),
            PlayerGuideType.BattleArray => Placed.Count >= 2,
            PlayerGuideType.ExitPveBattleFail => Pair(step.EventParams) is var (_, last) && HasPlayed(last),
            PlayerGuideType.WearEquipment => names && (!HasFirstTask() || !CanWear(step.SkipGuideEvent)),
            PlayerGuideType.ComposeHeroWearEquipment => names && (Heroes.ContainsKey(step.SkipGuideEvent) ? WearsAny(step.SkipGuideEvent) || !CanWear(step.SkipGuideEvent) : !CanJoin(step.SkipGuideEvent)),
            PlayerGuideType.IsOpenUIType => !names || UIManager.Instance.IsOpen((UITYPE)step.SkipGuideEvent),
            PlayerGuideType.TeamSkillBattle => mCurrentEvent != PlayerGuideType.AppointHeroBattle
                && (Setup is not { } setup || GameTables.Current.SkillBase.GetElement(setup.Team?.Team.CaptainSkill ?? -1) is not null),
            _ => false,
        };
        // SkipGuide learns which of the two reasons applied; when both hold, going on wins.
        if (skips || goesOn)
            SkipGuide(goesOn);
        return skips || goesOn;
    }

    /// <summary>Some events need no waiting for; others choose what the step is about.</summary>
    /// <returns>False when the chain has gone elsewhere.</returns>
    bool CheckPlayerGuideEvent(ZOR_Data_NewPlayerGuide step)
    {
        // A reference, so the cases write straight into the condition. After JumpAhead or
        // SkipCurGuide a case has to return at once, or its write could count for the step that
        // has begun.
        ref var isMet = ref Met(NewPlayerGuideCondition.Other);
        switch (mCurrentEvent)
        {
            case PlayerGuideType.LuckyExtractLandmark:
                if (Number(step.EventParams) is { } promised)
                    UIManager.Instance.GetUIScript<UI_LuckyDrawProcessors>()?.SetNewPlayerData(promised);
                isMet = true;
                break;
            case PlayerGuideType.BattleArray or PlayerGuideType.ComposeHeroWearEquipment or PlayerGuideType.IsOpenUIType:
                isMet = true;
                break;
            case PlayerGuideType.BindAccount:
                // Or-assignment here and below keeps a condition that an earlier event has already
                // met.
                isMet |= SdkPlugins.currentLoginType is LoginType.None or LoginType.Tourist;
                break;
            case PlayerGuideType.IsOpenOnlyCityMain:
                isMet |= UIManager.Instance.IsOnlyOpenMain();
                break;

            // What has happened already, perhaps on another day, does not happen again.
            case PlayerGuideType.ExitPveBattle or PlayerGuideType.ExtractHero
                when !SceneManager.Instance.IsBattleScene() && !UIManager.Instance.IsOpen(UITYPE.UI_LuckyDraw) && Setup is null && Has(step.SkipGuideEvent) && !IsSomebodyMissing(step):
                isMet = true;
                break;
            case PlayerGuideType.ComposeHero:
                // Met at once while the hero is still missing; for one who is owned already, the
                // event itself has to come.
                isMet |= TABLE.IsInvalid(step.SkipGuideEvent) || !Heroes.ContainsKey(step.SkipGuideEvent);
                break;
            case PlayerGuideType.PveMapSlide:
                // Only moves the map, with -1 where the row names no mission; the condition is
                // left for the event to meet.
                UIManager.Instance.GetUIScript<UI_PveMainMap>()?.SetMapStageType(StageMapType.PveStage, -1, TABLE.IsInvalid(step.MissionID) ? -1 : step.MissionID, StageType.Explore);
                break;
            case PlayerGuideType.GuideEffect:
                ShowEffects(step.SkipGuideEvent);
                isMet = true;
                break;
            case PlayerGuideType.GuideHeroBattle when Setup is not null:
                // The right side of |= runs even when the condition is met, so the choice is made
                // afresh on each call. When nobody can join, it falls back to End.
                isMet |= Choose(WhoCanJoin(step));
                break;
            case PlayerGuideType.ForMation_Auto when Setup?.Team is { } team:
                // A team that is already in the wanted mode needs no tap; the manual case below is
                // the reverse.
                isMet |= !team.Team.UsesPlan;
                break;
            case PlayerGuideType.ForMation_Manual when Setup?.Team is { } team:
                isMet |= team.Team.UsesPlan;
                break;
            case PlayerGuideType.ForMation_ComboSkill when Setup is not null:
                // SkipGuideEvent is a place counted from 1 among the heroes in the team: 3 gives
                // index 2, while an invalid number, 0 or 1 gives the first. With only two placed,
                // 3 finds 0, Choose refuses it and the step is passed over.
                if (!Choose(Placed.ElementAtOrDefault(Math.Max(TABLE.IsInvalid(step.SkipGuideEvent) ? 1 : step.SkipGuideEvent, 1) - 1)))
                    return JumpAhead(step);
                isMet = true;
                break;
            case PlayerGuideType.WearEquipment:
                isMet |= FreeSlot(step.SkipGuideEvent, isOldEnough: false) >= 0;
                break;
            case PlayerGuideType.AutoGuideWearEquipment:
                // The slot is chosen under its guide number: slot 2 becomes 1102. Without a
                // wearable piece Choose is not reached, and the earlier choice stays.
                isMet |= FreeSlot(step.SkipGuideEvent, isOldEnough: true) is >= 0 and var slot && Choose(FirstSlot + slot);
                break;
            case PlayerGuideType.AdvancedHero when Heroes.TryGetValue(step.SkipGuideEvent, out var hero):
                // The position of a piece in the class list is also its slot, so one missing or
                // different piece means that the hero cannot advance yet.
                if (ClassItems(hero).Index().Any(piece => hero.mheroEequipList.ElementAtOrDefault(piece.Index) != piece.Item))
                {
                    SkipCurGuide();
                    return false;
                }

                isMet = true;
                break;
            case PlayerGuideType.AppointHeroBattle when Setup?.Team is { } team:
                if (Number(step.EventParams) is not { } wanted)
                    break;
                // Nothing can be shown when the team has more than two heroes, the wanted one is
                // not available to it, or is in it already.
                if (Placed.Count > 2 || !team.Heroes.ContainsKey(wanted) || team.Team.Holds(wanted))
                    return JumpAhead(step);
                isMet = Choose(wanted);
                break;
            // The guard on isMet keeps a repeated check from lifting the same objects again.
            case PlayerGuideType.MakeComboQueue or PlayerGuideType.DragHeroBattle when !isMet:
                ClearSpecifiedObjec();
                specifiedClickObjList.AddRange(Setup?.ForLesson(mCurrentEvent, [.. (step.EventParams ?? "").Split(',').Select(Number).OfType<int>()]) ?? []);
                // A drag needs a start and an end, and DragEnd takes the last of the list.
                if (specifiedClickObjList.Count < 2)
                    return JumpAhead(step);
                foreach (var lifted in specifiedClickObjList)
                    ShowHighlightUI(lifted);
                isMet = true;
                break;
            case PlayerGuideType.TeamSkillBattle:
                // Takes the skill of row 1; without that row the condition and the choice stay as
                // they are.
                isMet |= GameTables.Current.PlayerUltimateSkill.GetElement(1) is { } first && Choose(first.skillid);
                break;
        }

        return true;
    }

    /// <summary>
    /// Called by OnTriggerNewPlayerGuide once the kind of event has matched. Some cases also act on
    /// the game, so it is more than a question and should not be asked ahead of time.
    /// </summary>
    bool IsAccepted(ZOR_Data_NewPlayerGuide step)
    {
        switch (mCurrentEvent)
        {
            case PlayerGuideType.ExitPveBattle:
                return (TABLE.IsInvalid(step.SkipGuideEvent) || HasPlayed(step.SkipGuideEvent)) && !IsSomebodyMissing(step);
            case PlayerGuideType.ExitAppointLevel:
                // -1 accepts any level; otherwise the stage of the present scene has to be the
                // named one, and without a scene there is none to match.
                return step.SkipGuideEvent == -1 || SceneManager.Instance.mSceneAI?.Plan.StageId == step.SkipGuideEvent;
            case PlayerGuideType.ExitPveBattleFail:
                // Both ends count: "5:8" accepts the stages 5 to 8. A text that is no pair accepts
                // none.
                return Pair(step.EventParams) is var (first, last) && SceneManager.Instance.mSceneAI?.Plan.StageId is { } stage && first <= stage && stage <= last;
            case PlayerGuideType.PlayerUpLevelToCityMain when TABLE.IsInvalid(step.EventParams):
                // Drops what was set to follow the scene change, but only for rows without
                // EventParams.
                SceneManager.Instance.sceneChangeAfter = null;
                return true;
            case PlayerGuideType.PlayerUpLevelCloseUI:
                UIManager.Instance.CloseFunctionAllUI();
                UIManager.Instance.GetUIScript<UI_CityMainProcessors>()?.ForceOpenButtonGroup();
                return true;
            default:
                return true;
        }
    }

    /// <summary>
    /// The team may have been loaded after the step chose who is to join. A tap on somebody who is in it already would take them out,
    /// so the step chooses again, or is over when nobody is left.
    /// </summary>
    void CheckChosenHero()
    {
        // Nothing to mend while nobody is chosen, the team is not on show, or the chosen hero is
        // still outside it.
        if (specialGuildHeroId == End || Setup?.Team is not { } team || !team.Team.Holds(specialGuildHeroId))
            return;
        // The choosing step is looked for in the row directly before the present one, so the two
        // must keep neighbouring ids in the table. Otherwise the step is ended by the same notice
        // that a real joining would send.
        if (GameTables.Current.NewPlayerGuide.GetElement(tableData!.Id - 1) is { EventId: (int)PlayerGuideType.GuideHeroBattle } choice && WhoCanJoin(choice) > 0)
            Begin(choice.Id);
        else
            NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, PlayerGuideType.BattleHeroComplete);
    }

    /// <summary>Somebody for whom the team on show has a free place, first of all the one whom the group is about; 0 for nobody.</summary>
    static int WhoCanJoin(ZOR_Data_NewPlayerGuide step) => Setup?.Team is { } team
        ? team.Heroes.Keys.Where(hero => team.FreePlaceFor(hero) >= 0).OrderBy(hero => hero != NewcomerOf(step)).FirstOrDefault()
        : 0;

    /// <summary>
    /// Ids start above 0, so 0 from an empty search clears the choice to End and reports failure.
    /// </summary>
    bool Choose(int what)
    {
        specialGuildHeroId = what > 0 ? what : End;
        return what > 0;
    }

    /// <summary>The step that would have followed is passed over too.</summary>
    bool JumpAhead(ZOR_Data_NewPlayerGuide step)
    {
        // Counts by id, not by following the link of the next row: with NextGuideId 305 the chain
        // begins at 306. The false is handed on by CheckPlayerGuideEvent to say that the chain has
        // moved.
        Begin(step.NextGuideId + 1);
        return false;
    }

    static void ShowEffects(int panel)
    {
        // The marks belong to the panel's own nodes, so the panel has to open first; if it does
        // not, nothing is lit.
        if (TABLE.IsInvalid(panel) || !UIManager.Instance.OpenUIWindow((UITYPE)panel))
            return;
        foreach (var mark in UIManager.Instance.GetUIData((UITYPE)panel)?.uiObejct?.AllBelow<UIPlayerGuideEffectEvent>() ?? [])
            mark.effect.Active = true;
    }

    public static void ShowHighlightUI(Node? thing)
    {
        // GetOrAdd keeps one lifting part on each node however often it is lit, and
        // HideHighlightUI relies on finding that one.
        if (thing.Exists())
            thing.GetOrAdd<UIFunctionIntroduceGuideItem>().HighlightUI(UIManager.DepthOf(UITYPE.UI_NewPlayerGuide));
    }

    public static void HideHighlightUI(Node? thing)
    {
        if (thing.Exists() && thing.Get<UIFunctionIntroduceGuideItem>() is { } lifted)
        {
            // Restored before the part is removed, since the part itself does the restoring.
            lifted.RestoreUI();
            thing.Remove(lifted);
        }
    }

    /// <summary>
    /// Puts every lifted node back before forgetting it; emptying the list alone would leave them
    /// above the overlay.
    /// </summary>
    void ClearSpecifiedObjec()
    {
        foreach (var lifted in specifiedClickObjList)
            HideHighlightUI(lifted);
        specifiedClickObjList.Clear();
    }

    /// <summary>
    /// True for a hero not owned yet whose fragments suffice: with Er_FragmentCount at 10, 10 in
    /// the bag are enough and 9 are not. An unknown id gives false.
    /// </summary>
    static bool CanJoin(int hero) => !Heroes.ContainsKey(hero)
        && GameTables.Current.HeroBase.GetElement(hero) is { } row && GameCommon.GetItemNum(row.HeroFragmentId) >= row.Er_FragmentCount;

    /// <summary>
    /// The pieces for the hero's present class, in slot order; the methods below compare them by
    /// index with mheroEequipList.
    /// </summary>
    static List<int> ClassItems(HeroInfoData hero) => GameCommon.GetHeroClassItems(hero.heroId, hero.heroClassLevel);

    /// <summary>
    /// A slot beyond the end of the worn list gives the default value instead of failing.
    /// </summary>
    static bool WearsAny(int hero) => Heroes.TryGetValue(hero, out var info) && ClassItems(info).Index().Any(piece => info.mheroEequipList.ElementAtOrDefault(piece.Index) == piece.Item);

    /// <summary>
    /// Also true for an owned hero whose class asks for no pieces at all, where FreeSlot alone
    /// would give -1.
    /// </summary>
    static bool CanWear(int hero) => Heroes.TryGetValue(hero, out var info) && (ClassItems(info).Count == 0 || FreeSlot(hero, isOldEnough: true) >= 0);

    /// <summary>The first slot whose piece lies in the bag; -1 without one.</summary>
    static int FreeSlot(int hero, bool isOldEnough) => Heroes.TryGetValue(hero, out var info)
        ? ClassItems(info).Index().Where(piece => info.mheroEequipList.ElementAtOrDefault(piece.Index) != piece.Item && GameCommon.GetItemNum(piece.Item) > 0
            && (!isOldEnough || info.heroLevel >= new ItemBase(piece.Item).useLevel)).Select(static piece => piece.Index).FirstOrDefault(-1)
        : -1;

    /// <summary>The first of the first week's tasks is open and not done yet.</summary>
    static bool HasFirstTask() => AClientApis.myAvatar is { } avatar && !GameCommon.SevenLoginTaskAllComplete()
        && GameTables.Current.LoginTasks.GetElement(FirstLoginTask) is { } task && avatar.CreatedDay >= task.Day
        && !avatar.CheckLoginTaskRewardReceived(task.ID) && avatar.GetProgress(task) < task.CompleteCount;

    /// <summary>
    /// "3:9" gives (3, 9). Null, a single number, three parts or a part that is no number give
    /// null, so callers can test and unpack in one pattern.
    /// </summary>
    static (int First, int Last)? Pair(string? text) =>
        text?.Split(':') is [var first, var last] && Number(first) is { } from && Number(last) is { } to ? (from, to) : null;

    /// <summary>
    /// Null or unreadable text becomes null instead of an exception, which lets callers treat an
    /// empty table cell as not given.
    /// </summary>
    static int? Number(string? text) => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : null;
}
