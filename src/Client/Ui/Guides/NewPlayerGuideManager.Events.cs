/*
 * Turns notices about windows, levels and player actions into the conditions that the present
 * guide step waits for. Listen subscribes the handlers; each of them compares its notice with the
 * row in tableData or with mCurrentEvent, sets a flag through Met and then mostly calls
 * CheckCanOpenGuide. UIState follows the screens, PlayerLevel the upgrades, and Other the event
 * itself. While an awaited window is still opening or closing, the overlay's full mask is on, and
 * it comes off once the window has arrived or gone.
 */
using Shared.Tables;

namespace Client.Ui.Guides;

/// <summary>What the guide hears, and what its steps make of it.</summary>
public sealed partial class NewPlayerGuideManager
{
    (NOTIYFY_TYPE, NotifyManager.NotifyEvent)[] Handlers => field ??=
    [
        (NOTIYFY_TYPE.OnOpenUIWindow, OnUIOpen),
        (NOTIYFY_TYPE.OnCloseUIWindow, OnUIClose),
        (NOTIYFY_TYPE.OnBeginOpenUIWindow, OnBeginOpenUI),
        (NOTIYFY_TYPE.OnBeginCloseUI, OnBeginCloseUI),
        (NOTIYFY_TYPE.OnPlayerUpgrade, OnPlayerUpgrade),
        (NOTIYFY_TYPE.OnTrigerNerPlayerEvent, OnTriggerNewPlayerGuide),
    ];

    static bool IsInCity => UIManager.Instance.IsOnlyOpenMain() && UIManager.Instance.IsOpen(UITYPE.UI_CityMain);

    /// <summary>What the finger points at: the object that the step has chosen, or else the one that its row names.</summary>
    internal int ChosenOr(int named) => mCurrentEvent is PlayerGuideType.GuideHeroBattle or PlayerGuideType.AppointHeroBattle or PlayerGuideType.TeamSkillBattle
        or PlayerGuideType.ForMation_ComboSkill or PlayerGuideType.AutoGuideWearEquipment ? specialGuildHeroId : named;

    /// <summary>The player has done something that a step may be waiting for.</summary>
    public void Tell(PlayerGuideType what)
    {
        // Until Listen has run, what the player does is dropped here and not kept for later.
        if (isGuideOpen)
            NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, what);
    }

    void Listen()
    {
        // A second call would add each handler again and have every notice handled twice.
        if (isGuideOpen)
            return;
        isGuideOpen = true;
        foreach (var (type, handler) in Handlers)
            NotifyManager.Instance.AddNotify(type, handler);
    }

    /// <summary>
    /// In UIId, field1 is the window and field2 the wanted state: 1 for open, any other number for
    /// closed. With field2 at 0 and the window closed, false equals false and the condition is met.
    /// A row without a valid UIId asks for no window.
    /// </summary>
    void CheckUIState()
    {
        var step = tableData!;
        if (TABLE.IsInvalid(step.UIId))
            Met(NewPlayerGuideCondition.UIState) = true;
        else if ((UITYPE)step.UIId.field1 == UITYPE.UI_CityMain)
        {
            GuideUI?.SetAllMask(false);
            // Assigned both ways, unlike the branch below, which can only set the flag: another
            // window over the city takes the condition back.
            Met(NewPlayerGuideCondition.UIState) = IsInCity;
        }
        else if (UIManager.Instance.IsOpen((UITYPE)step.UIId.field1) == (step.UIId.field2 == 1))
        {
            GuideUI?.SetAllMask(false);
            Met(NewPlayerGuideCondition.UIState) = true;
        }
    }

    void OnUIOpen(object?[]? arguments)
    {
        CheckOnlyCity();
        // Once met, the condition is not measured again by later windows; CheckOnlyCity stands
        // before this because it serves another condition.
        if (Met(NewPlayerGuideCondition.UIState))
            return;
        CheckUIState();
        CheckCanOpenGuide();
    }

    void OnUIClose(object?[]? arguments)
    {
        CheckOnlyCity();
        if (tableData is not { } step || TABLE.IsInvalid(step.UIId))
            return;
        // Closing any window can leave the city alone on the screen, so the one that closed does
        // not matter here. For other steps it has to be the window that the row names.
        if ((UITYPE)step.UIId.field1 == UITYPE.UI_CityMain)
            Met(NewPlayerGuideCondition.UIState) = IsInCity;
        else if (!Met(NewPlayerGuideCondition.UIState) && step.UIId.field2 == 0 && Names(arguments, step))
        {
            GuideUI?.SetAllMask(false);
            Met(NewPlayerGuideCondition.UIState) = true;
        }

        CheckCanOpenGuide();
    }

    void CheckOnlyCity()
    {
        // Serves the one kind of event that is fulfilled by the state of the screen, so it is
        // tried on every opening and closing.
        if (Met(NewPlayerGuideCondition.Other) || mCurrentEvent != PlayerGuideType.IsOpenOnlyCityMain || !UIManager.Instance.IsOnlyOpenMain())
            return;
        Met(NewPlayerGuideCondition.Other) = true;
        CheckCanOpenGuide();
    }

    void OnBeginOpenUI(object?[]? arguments) => BlockUntilStep(arguments, state: 1);

    void OnBeginCloseUI(object?[]? arguments) => BlockUntilStep(arguments, state: 0);

    /// <summary>Nothing else is touched between the moment that a step waits for and the step.</summary>
    void BlockUntilStep(object?[]? arguments, int state)
    {
        // Steps whose UIState is met are left out: OnUIOpen returns early for them and would not
        // take the mask off again.
        if (!Met(NewPlayerGuideCondition.UIState) && tableData is { } step && !TABLE.IsInvalid(step.UIId)
            && (UITYPE)step.UIId.field1 != UITYPE.UI_CityMain && step.UIId.field2 == state && Names(arguments, step))
            GuideUI?.SetAllMask(true);
    }

    /// <summary>
    /// Without arguments, or when the first is not a UITYPE, no window counts as named.
    /// </summary>
    static bool Names(object?[]? arguments, ZOR_Data_NewPlayerGuide step) => arguments is [UITYPE type, ..] && (int)type == step.UIId.field1;

    void OnPlayerUpgrade(object?[]? arguments)
    {
        if (Met(NewPlayerGuideCondition.PlayerLevel) || tableData is not { } step || !HasLevel(step))
            return;
        Met(NewPlayerGuideCondition.PlayerLevel) = true;
        CheckCanOpenGuide();
    }

    void OnTriggerNewPlayerGuide(object?[]? arguments)
    {
        if (mCurrentEvent == PlayerGuideType.None || tableData is not { } step)
            return;
        // The same notice carries either a kind of event or the id of a touched object, so both
        // are compared as plain numbers; a notice without a value counts as 0.
        var happened = arguments is [{ } value, ..] ? Convert.ToInt32(value, null) : 0;
        if (happened != (int)mCurrentEvent)
        {
            // The chosen object was touched. Its panel reports next that it is done, and that opens the step.
            if (happened == specialGuildHeroId && IsAboutOneObject(mCurrentEvent))
                (Met(NewPlayerGuideCondition.Other), specialGuildHeroId) = (true, End);
            return;
        }

        // Asked before anything is cleared, so a refused event leaves the lifted objects and the
        // choice in place for the next try.
        if (!IsAccepted(step))
            return;
        ClearSpecifiedObjec();
        (Met(NewPlayerGuideCondition.Other), specialGuildHeroId) = (true, End);
        CheckCanOpenGuide();
    }

    /// <summary>
    /// Only for these kinds may a number be read as the chosen object; for others an equal number
    /// means nothing.
    /// </summary>
    static bool IsAboutOneObject(PlayerGuideType type) => type is PlayerGuideType.GuideHeroBattle or PlayerGuideType.BattleHeroComplete
        or PlayerGuideType.ForMation_ComboSkillComplete or PlayerGuideType.AutoGuideWearEquipmentComplete
        or PlayerGuideType.ClickHeroBattle or PlayerGuideType.TeamSkillBattleComplete;
}
