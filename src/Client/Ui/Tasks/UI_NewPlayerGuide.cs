using System.Globalization;
using Client.Modules;
using Client.Ui.Pve;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>Shows the present step of the guide: who speaks, where to tap, and what may be tapped at all.</summary>
public sealed partial class UI_NewPlayerGuide : UIBase
{
    const float FingerSeconds = 1.3f;

    public enum MaskType { NoneMask, ScreenMask, BuildingMask, NormalMask, AllMask, NoneMaskBuildingGuide }

    const int LiveDuels = 8, Arena = 10;

    /// <summary>Seconds before the way out of a step is offered.</summary>
    const float showmaxtime = 10;

    ZOR_Data_NewPlayerGuide? mData;
    UI_StoryContent? currentActive;
    Tween? pointTweener;
    float? recordTime;

    /// <summary>The building that the player may look for on their own.</summary>
    public int buildingId { get; private set; }

    static NewPlayerGuideManager Manager => NewPlayerGuideManager.Instance;

    protected override IReadOnlyDictionary<string, EventCallback> ListenModuleEvents() =>
        new Dictionary<string, EventCallback> { [CommonEvent.ClickScreenEvent] = _ => CompleteLine() };

    protected override void Created()
    {
        base.Created();
        skipButton.Clicked = SkipNewPlayerGuid;
        skipButtonL.Clicked = skipButtonR.Clicked = StorySkipNewPlayerGuid;
        Reset();
        HideDialogue();
    }

    public bool IsPlayerGuideing() => mask.Node.Active || mPointTween.Active || contentL.Node.Active || contentR.Node.Active;

    /// <summary>A press there is no tap on the screen: the next step would take the button away before it is let go.</summary>
    internal bool IsOnSkip(Node? touched) =>
        skipButton.Node.Contains(touched) || skipButtonL.Node.Contains(touched) || skipButtonR.Node.Contains(touched);

    /// <summary>Blocks every touch, or no longer does.</summary>
    public void SetAllMask(bool b) => allMask.Node.Active = b;

    /// <summary>Blocks the screen while the city turns to the next step.</summary>
    public void MaskAllScreen()
    {
        mask.Node.Active = skipButton.Node.Active = false;
        HideFinger();
        SetAllMask(true);
    }

    public void OpenGuide(ZOR_Data_NewPlayerGuide data)
    {
        Reset();
        HideDialogue();
        (mData, recordTime) = (data, showmaxtime);
        if (!string.IsNullOrEmpty(data.GuideDesc))
            Speak(data);
        PointAt(data);

        switch ((MaskType)data.MaskType)
        {
            case MaskType.NoneMaskBuildingGuide:
                buildingId = int.TryParse(data.MaskParam, CultureInfo.InvariantCulture, out var building) ? building : buildingId;
                return;
            case MaskType.AllMask:
                HideFinger();
                SetAllMask(true);
                return;
            case MaskType.BuildingMask:
                mask.Node.Active = true;
                PointAtBuilding(data);
                return;
            case MaskType.NoneMask:
                HideFinger();
                break;
            default:
                mask.Node.Active = !string.IsNullOrEmpty(data.MaskParam);
                break;
        }

        // Nothing to tap: the line itself is the step.
        if (currentActive is not null && !mPointTween.Active)
            (currentActive == contentL ? skipButtonL : skipButtonR).Node.Active = nextSkipButton.Node.Active = true;
    }

    /// <summary>Takes the step off the screen; the speaker stays.</summary>
    public void Reset()
    {
        mData = null;
        mask.Node.Active = nextSkipButton.Node.Active = skipButton.Node.Active = false;
        SetAllMask(false);
        HideFinger();
    }

    protected override void Update(Time time)
    {
        Manager.Update(time);
        if (recordTime is null || (recordTime -= time.Delta) > 0)
            return;
        recordTime = null;
        if (mask.Node.Active && !skipButtonL.Node.Active && !skipButtonR.Node.Active)
            skipButton.Node.Active = true;
    }

    void Speak(ZOR_Data_NewPlayerGuide data)
    {
        currentActive = data.GuidePeopleFoward != 0 ? contentL : contentR;
        currentActive.Node.Active = true;
        currentActive.SetStoryContent(data.HeroId, data.HeroDrwaModel, data.HeroDrwaModelScale, data.HeroDrawRenderType, data.Face, "Game/UIAtlas/HeroBust",
            LanguageManager.GetValue(data.NameKey), LanguageManager.GetValue(data.GuideDesc), active: true, delay: 0, drawscale: 1);
    }

    void PointAt(ZOR_Data_NewPlayerGuide data)
    {
        if (!TABLE.IsInvalid(data.MaskSize))
        {
            if (!int.TryParse(data.MaskSize, CultureInfo.InvariantCulture, out var id) || Manager.GetGuideObject(Manager.ChosenOr(id)) is not { } target)
                return;
            mPointTween.WorldPosition = target.WorldPosition;
        }
        else if (TABLE.IsInvalid(data.TouchPos))
            return;
        else
            mPointTween.Position = data.TouchPos.ToVector3();

        mPointTween.Active = true;
        if (!TABLE.IsInvalid(data.TouchAnimaPos))
            pointTweener = mPointTween.MoveTo(data.TouchAnimaPos.ToVector3(), FingerSeconds).Repeated(-1);
    }

    void PointAtBuilding(ZOR_Data_NewPlayerGuide data)
    {
        if (!int.TryParse(data.MaskParam, CultureInfo.InvariantCulture, out var id) || DataManager.Instance.buildData.GetBuildingScript(id) is not { } building)
            return;
        var city = CityCamera.Instance;
        var camera = id is LiveDuels or Arena ? city.main2dCamera ?? city.mainCamera : city.mainCamera;
        if (camera?.WorldToScreen(building.buildImage.Node.WorldPosition) is not { } place || UIManager.Instance.GetUICamera()?.ScreenToNode(place, Node) is not { } point)
            return;
        if (!TABLE.IsInvalid(data.MaskOffset))
            point += new Vector2(data.MaskOffset.field1, data.MaskOffset.field2);
        mPointTween.Position = new(point, 0);
        mPointTween.Active = true;
    }

    void HideFinger()
    {
        pointTweener?.Kill();
        mPointTween.Active = false;
    }

    void HideDialogue()
    {
        currentActive = null;
        contentL.Node.Active = contentR.Node.Active = skipButtonL.Node.Active = skipButtonR.Node.Active = false;
    }

    void CompleteLine()
    {
        // The press that led here may still be held; it is not meant for this line.
        if (!Stage.Pointer.WentDown || currentActive is not { iseffecting: true } speaker)
            return;
        speaker.CompleteEffect();
        Manager.TakeTap();
    }

    void SkipNewPlayerGuid()
    {
        if (mData is null)
            return;
        FaceBookAnalyticsaManager.OnEvent_Skip("Opt-Out", mData.GuideDesc);
        HideDialogue();
        Reset();
        Manager.SkipGuide(false);
    }

    void StorySkipNewPlayerGuid()
    {
        if (mData is null || mPointTween.Active)
            return;
        FaceBookAnalyticsaManager.OnEvent_Skip("Skip", mData.GuideDesc);
        Reset();
        HideDialogue();
        Manager.SkipStoryGuide();
    }
}
