using System.Globalization;
using Client.Modules;
using Client.Ui.Pve;
using Engine.Input;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Guides;

/// <summary>
/// Shows the present step of the guide: who speaks, where to tap, and what may be tapped at all. A step that points at
/// something shows only while a tap there would arrive, so it never stands between the player and another window.
/// </summary>
[Panel(UITYPE.UI_NewPlayerGuide, "Game/UI/SystemPrompt/UI_NewPlayerGuide", Layer = UI_PRIORITY.SYSTEMPROMPT, IsKept = true, Back = 0)]
public sealed partial class UI_NewPlayerGuide : UIBase
{
    public enum MaskType { NoneMask, ScreenMask, BuildingMask, NormalMask, AllMask, NoneMaskBuildingGuide }

    const float FingerSeconds = 1.3f;

    /// <summary>Seconds that anything may block the screen before a way out is offered.</summary>
    const float showmaxtime = 10;

    /// <summary>Whoever did not want one lesson need not wait for the way out of the next.</summary>
    bool hasSkipped;

    /// <summary>What lies below this height would be hidden by the speaker, who then stands higher by the second.</summary>
    const float LowTarget = 235, Lift = 372;

    ZOR_Data_NewPlayerGuide? mData;
    UI_StoryContent? currentActive;
    Tween? pointTweener;
    Group touches = null!;
    Vector2 home;
    Node? dragEnd;
    int targetId = -1;
    bool pointsSomewhere, masks;
    float blockedFor;

    /// <summary>The building that the player may look for on their own.</summary>
    public int buildingId { get; private set; }

    static NewPlayerGuideManager Manager => NewPlayerGuideManager.Instance;

    /// <summary>Neither says anything nor points at anything that can be tapped.</summary>
    internal bool IsSilent => !mPointTween.Active && currentActive?.Node.Active != true && !allMask.Node.Active;

    /// <summary>Waits for what it points at to be reached.</summary>
    internal bool IsHidden => pointsSomewhere && !mPointTween.Active;

    protected override void Created()
    {
        base.Created();
        touches = Node.GetOrAdd<Group>();
        home = contentL.Node.Rect!.AnchoredPosition;
        skipButton.Clicked = SkipNewPlayerGuid;
        skipButtonL.Clicked = skipButtonR.Clicked = StorySkipNewPlayerGuid;
        Reset();
        HideDialogue();
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<ClickScreenEvent>(_ => CompleteLine());
    }

    public bool IsPlayerGuideing() => mask.Node.Active || mPointTween.Active || contentL.Node.Active || contentR.Node.Active;

    /// <summary>The player can touch nothing else.</summary>
    internal bool IsBlocking => mask.Node.Active || allMask.Node.Active;

    /// <summary>The back key is meant for the guide. Where that asks for something on a screen, the key leaves the screen as always, and the guide follows.</summary>
    internal bool HasPlayer => allMask.Node.Active || PointsBack
        || (IsBlocking || currentActive?.Node.Active == true) && (Manager.mCurrentEvent == PlayerGuideType.ClickScreen || UIManager.Instance.IsOnlyOpenMain());

    /// <summary>What is to be tapped is the way back itself.</summary>
    bool PointsBack => mPointTween.Active && mWidGet.Target?.AllBelow<BackKey>().Any() == true;

    /// <summary>A press there is no tap on the screen: it answers a question, or the next step would take the button away before it is let go.</summary>
    internal bool IsOnButton(Node? touched) =>
        skipButton.Node.Contains(touched) || skipButtonL.Node.Contains(touched) || skipButtonR.Node.Contains(touched)
        || UIManager.Instance.GetUIScript<UI_SecondConfirm>()?.Node.Contains(touched) == true;

    /// <summary>Leads on, like a tap. Where the player has to do something, it only offers the way out.</summary>
    public override bool GoBack()
    {
        if (PointsBack)
        {
            // All of a click, so that the guide hears of it as well.
            Stage.Pointer.Send(mWidGet.Target, PointerEvents.Up);
            Stage.Pointer.Send(mWidGet.Target, PointerEvents.Click);
        }
        else if (currentActive is { iseffecting: true } speaker)
            speaker.CompleteEffect();
        else if (Manager.mCurrentEvent == PlayerGuideType.ClickScreen)
            Manager.Tell(PlayerGuideType.ClickScreen);
        else
            blockedFor = showmaxtime;
        return true;
    }

    /// <summary>Blocks every touch, or no longer does.</summary>
    public void SetAllMask(bool b) => allMask.Node.Active = b;

    /// <summary>Blocks the screen while the city turns to the next step.</summary>
    public void MaskAllScreen()
    {
        pointsSomewhere = mask.Node.Active = false;
        HideFinger();
        SetAllMask(true);
    }

    /// <param name="isReminder">The player has heard it before: only the finger, and nothing is blocked.</param>
    public void OpenGuide(ZOR_Data_NewPlayerGuide data, bool isReminder = false)
    {
        Reset();
        HideDialogue();
        mData = data;
        if (!isReminder && !string.IsNullOrEmpty(data.GuideDesc))
            Speak(data);

        var type = (MaskType)data.MaskType;
        if (type == MaskType.NoneMaskBuildingGuide)
            buildingId = Number(data.MaskParam) ?? buildingId;
        else if (type == MaskType.AllMask)
            MaskAllScreen();
        else if (type != MaskType.NoneMask)
        {
            targetId = Number(type == MaskType.BuildingMask ? data.MaskParam : data.MaskSize) is not { } named ? -1 : type == MaskType.BuildingMask ? named : Manager.ChosenOr(named);
            dragEnd = Manager.DragEnd;
            pointsSomewhere = targetId != -1 || !TABLE.IsInvalid(data.TouchPos);
            masks = !isReminder && !string.IsNullOrEmpty(data.MaskParam);
            Aim();
        }

        // Nothing to tap: the line itself is the step.
        if (currentActive is not null && !pointsSomewhere && type != MaskType.AllMask)
            (currentActive == contentL ? skipButtonL : skipButtonR).Node.Active = nextSkipButton.Node.Active = true;
    }

    /// <summary>What a step would point at can be tapped now.</summary>
    internal bool CanPointAt(ZOR_Data_NewPlayerGuide step) => IsWhereItBelongs(step) && (MaskType)step.MaskType switch
    {
        MaskType.BuildingMask => Reaches(FindBuilding(Number(step.MaskParam) ?? -1)?.buildImage.Node),
        MaskType.ScreenMask or MaskType.NormalMask => Reaches(Manager.FindGuideObject(Number(step.MaskSize) ?? -1)),
        _ => false,
    };

    /// <summary>The same hero stands in other windows as well, where a tap does something else.</summary>
    static bool IsWhereItBelongs(ZOR_Data_NewPlayerGuide step) =>
        TABLE.IsInvalid(step.UIId) || UIManager.Instance.IsOpen((UITYPE)step.UIId.field1) == (step.UIId.field2 == 1);

    /// <summary>Takes the step off the screen; the speaker stays.</summary>
    public void Reset()
    {
        mData = null;
        targetId = -1;
        pointsSomewhere = masks = mask.Node.Active = nextSkipButton.Node.Active = skipButton.Node.Active = false;
        blockedFor = 0;
        SetAllMask(false);
        HideFinger();
    }

    protected override void Update(Time time)
    {
        // Before all else, so that no fault below can lock anybody in.
        OfferWayOut(time.Unscaled);

        // Then what can be tapped by now: the guide looks for another way only when nothing can.
        Aim();
        Manager.Update(time);
    }

    void OfferWayOut(float seconds)
    {
        blockedFor = IsBlocking || pointsSomewhere && currentActive?.Node.Active == true ? blockedFor + seconds : 0;
        skipButton.Node.Active = blockedFor >= (hasSkipped ? 1 : showmaxtime) && !skipButtonL.Node.Active && !skipButtonR.Node.Active;
    }

    void Speak(ZOR_Data_NewPlayerGuide data)
    {
        currentActive = data.GuidePeopleFoward != 0 ? contentL : contentR;
        currentActive.Node.Active = true;
        currentActive.SetStoryContent(SpeakerOf(data), data.HeroDrwaModel, data.HeroDrwaModelScale, data.HeroDrawRenderType, data.Face, "Game/UIAtlas/HeroBust",
            LanguageManager.GetValue(data.NameKey), LanguageManager.GetValue(data.GuideDesc), active: IsTapEnough(data), delay: 0, drawscale: 1);
    }

    /// <summary>
    /// Whoever is asked into the team asks for it. For those who have not joined yet somebody speaks who has been there from the start.
    /// A row may also name somebody who is no hero.
    /// </summary>
    static int SpeakerOf(ZOR_Data_NewPlayerGuide data) =>
        (data.EventId == (int)PlayerGuideType.GuideHeroBattle ? Manager.ChosenOr(data.HeroId) : data.HeroId) is var hero
        && (DataManager.Instance.heroTeamData.havaHeroList.ContainsKey(hero) || hero == 0 && !string.IsNullOrEmpty(data.NameKey)) ? hero : InitValueDefs.FirstHero;

    /// <summary>A tap anywhere leads on, and not only one on what the step points at.</summary>
    static bool IsTapEnough(ZOR_Data_NewPlayerGuide data) =>
        GameTables.Current.NewPlayerGuide.GetElement(data.NextGuideId)?.EventId == (int)PlayerGuideType.ClickScreen;

    /// <summary>Follows what the step points at, which may move, be covered or leave.</summary>
    void Aim()
    {
        if (!pointsSomewhere)
            return;
        var building = (MaskType)mData!.MaskType == MaskType.BuildingMask ? FindBuilding(targetId) : null;
        var target = building is not null ? building.buildImage.Node : targetId == -1 ? null : Manager.FindGuideObject(targetId);
        var isInPlace = targetId == -1 || IsWhereItBelongs(mData) && Reaches(target);
        (mWidGet.Target, mWidGet.Label) = Manager.HasMoreToSay ? default : (target, building?.namePlate.Node);

        // What is only being talked about shines, but does not ask for a tap.
        finger.Node.Active = !Manager.HasMoreToSay;
        mask.Node.Active = masks && isInPlace && Manager.mCurrentEvent != PlayerGuideType.FreeEvent;
        currentActive?.Node.Active = isInPlace;
        if (!isInPlace)
            HideFinger();
        else if (!mPointTween.Active || target is not null && dragEnd is null)
            PointAt(target);
    }

    void PointAt(Node? target)
    {
        if (target is not null && UIManager.Instance.GetUICamera()?.ScreenToNode(MiddleOf(target), Node) is { } point)
        {
            if (!TABLE.IsInvalid(mData!.MaskOffset))
                point += new Vector2(mData.MaskOffset.field1, mData.MaskOffset.field2);
            mPointTween.Position = new(point, 0);
            StandClearOf(point);
            if (dragEnd.Exists())
                pointTweener = mPointTween.MoveWorldTo(dragEnd.WorldPosition, FingerSeconds).Repeated(-1);
        }
        else if (target is null)
        {
            mPointTween.Position = mData!.TouchPos.ToVector3();
            if (!TABLE.IsInvalid(mData.TouchAnimaPos))
                pointTweener = mPointTween.MoveTo(mData.TouchAnimaPos.ToVector3(), FingerSeconds).Repeated(-1);
        }

        mPointTween.Active = true;
    }

    /// <summary>The speaker's paper must not lie over what is to be tapped.</summary>
    void StandClearOf(Vector2 point) =>
        currentActive?.Node.Rect!.AnchoredPosition = home + new Vector2(0, point.Y + Screen.Height / 2 < LowTarget ? Lift : 0);

    static UI_BuildingItem? FindBuilding(int id) => DataManager.Instance.buildData.GetBuildingScript(id);

    /// <summary>A tap on its middle would do something: nothing but the guide itself lies above.</summary>
    bool Reaches(Node? target)
    {
        if (!target.Exists() || !target.ActiveInTree || target.Rect is null || target.Get<Button>() is { Interactable: false })
            return false;
        touches.TakesHits = false;
        var touched = Stage.Pointer.Hits.At(MiddleOf(target));
        touches.TakesHits = true;
        return target.Contains(touched);
    }

    Vector2 MiddleOf(Node target) =>
        Stage.Screen.CameraOf(target).WorldToScreen(Vector3.Transform(new((target.Rect!.Min + target.Rect.Max) / 2, 0), target.World));

    static int? Number(string? text) => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number : null;

    void HideFinger()
    {
        pointTweener?.Kill();
        mPointTween.Active = false;
    }

    void HideDialogue()
    {
        currentActive = null;
        contentL.Node.Rect!.AnchoredPosition = contentR.Node.Rect!.AnchoredPosition = home;
        contentL.Node.Active = contentR.Node.Active = skipButtonL.Node.Active = skipButtonR.Node.Active = false;
    }

    void CompleteLine()
    {
        // The press that led here may still be held; it is not meant for this line.
        if (!Stage.Pointer.WentDown || currentActive is not { iseffecting: true } speaker)
            return;
        speaker.CompleteEffect();

        // Whoever goes where the finger points has heard enough.
        if (mWidGet.Target?.Contains(Stage.Pointer.Over) != true && mWidGet.Label?.Contains(Stage.Pointer.Over) != true)
            Manager.TakeTap();
    }

    void SkipNewPlayerGuid()
    {
        hasSkipped = true;
        FaceBookAnalyticsaManager.OnEvent_Skip("Opt-Out", mData?.GuideDesc ?? "");
        HideDialogue();
        Reset();
        Manager.SkipGuide(false);
    }

    void StorySkipNewPlayerGuid()
    {
        if (mData is null || pointsSomewhere)
            return;
        hasSkipped = true;
        FaceBookAnalyticsaManager.OnEvent_Skip("Skip", mData.GuideDesc);
        Reset();
        HideDialogue();
        Manager.SkipStoryGuide();
    }
}
