using Client.Api;
using Client.Battle.Modes;
using Client.Modules;
using Client.Ui.Pvp;
using Engine.Assets;
using Engine.Input;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve;

public enum BuildingState { Unopened, Open }

/// <summary>A building of the city: shows its name and when it opens, leads to what it stands for, and hands drags on to the cameras.</summary>
public sealed partial class UI_BuildingItem : LayoutScript
{
    internal const int NeverOpens = -1;

    /// <summary>The dots of what waits inside. Guests of the month and of the festival go by numbers.</summary>
    static readonly Dictionary<BuildingType, string[]> News = new()
    {
        [BuildingType.MainCity] = ["10004", "10005", nameof(RedTipsType.FreeBoat)],
        [BuildingType.Airport] = [nameof(RedTipsType.ExploreGrid)],
        [BuildingType.Wharf] = [nameof(RedTipsType.Expedition)],
        [BuildingType.Call] = [nameof(RedTipsType.RealTime)],
        [BuildingType.Tower] = [nameof(RedTipsType.Tower)],
    };

    static readonly Color Bright = new(255, 255, 255, 38);

    ZOR_Data_Building? buildingData;

    public BuildingType mBuildingType { get; set; }
    public BuildingState buildingState { get; private set; }
    public int BuildingId { get; private set; } = -1;

    /// <summary>Stands in the middle of the building; the guide points at it.</summary>
    public Image buildImage => Image;

    /// <summary>Honours the strongest player; only the arena has one.</summary>
    public UI_PvpShowInfo? Leader { get; set; }

    /// <summary>The building as it is drawn in the scene.</summary>
    public Image? Picture { get; private set; }

    /// <summary>Nobody is let in now, or not before winning more in the arena, whatever the player's level.</summary>
    internal bool IsShut => mBuildingType switch
    {
        BuildingType.Tower => !GameCommon.RefreshTowerState(),
        BuildingType.Wharf => !GameCommon.RefreshYuanZhengState() || MissingBracket is not null,
        _ => buildingData?.MinPlayerLevel == NeverOpens,
    };

    /// <summary>The bracket of the arena from which on expeditions set out; null for whoever has reached it.</summary>
    static EBracket? MissingBracket =>
        Openings.ExpeditionTerms(GameTables.Current, ExpeditionDifficulty.Normal).Bracket is var needed && AClientApis.myAvatar?.Bracket < needed ? needed : null;

    protected override void Started()
    {
        BuildingId = (int)mBuildingType;
        buildingData = GameTables.Current.Building.GetElement(BuildingId);
        foreach (var part in (Node[])[Image.Node, BulidingNameImage, OpenTipImage])
            part.Add(new PointerListener
            {
                Entered = _ => Picture?.Fill = Bright,
                Exited = _ => Picture?.Fill = default,
                Clicked = _ => ClickBuildObject(Image.Node),
                DragBegun = UpdatapeedStart,
                Dragged = UpdateCamera,
                DragEnded = UpdataSpeedEnd,
            });
        dot.Node.Active = false;
        Image.Node.Add(new PressMotion { Target = Picture?.Node, PressedScale = 0.96f });
        UpdateBuildingData();
        FortuneUpdate();
        DataManager.Instance.buildData.AddBuildingItem(this);
        EverySecond(() =>
        {
            ShowHours();
            shutImage.Node.Active = !OpenTipImage.Active && IsShut;
        });
    }

    /// <summary>Tells how long it is until a building with hours opens again.</summary>
    void ShowHours()
    {
        if (buildingState != BuildingState.Open)
            return;
        var left = mBuildingType switch
        {
            BuildingType.Tower when !GameCommon.RefreshTowerState() => GameCommon.RefreshTowerOpenTime(),
            BuildingType.Wharf when MissingBracket is null && !GameCommon.RefreshYuanZhengState() => GameCommon.RefreshYuanZhengOpenTime(),
            _ => 0,
        };
        OpenTipImage.Active = left > 0;
        if (left > 0)
            BuildingText.Text = GameCommon.GetTimeDayString(left);
    }

    /// <summary>Fits touches and name to the building that stands here.</summary>
    internal void Place(Image picture, ScenePlace place)
    {
        Picture = picture;
        picture.TakesHits = false;
        if (place.Touch is [var width, var height])
        {
            // Down to the name: hulls and steps lie lower than the place where a building stands.
            var (size, below) = (new Vector2(width, height) * place.Scale, place.Label);
            Image.Node.Rect!.Size = new(size.X, size.Y + below);
            Image.Node.Position = new(0, (size.Y - below) / 2, 0);
            buildingEffects.Position = new(0, size.Y / 2, 0);
        }

        BulidingNameImage.Position = new(0, -place.Label - 5, 0);
        OpenTipImage.Position = new(0, -place.Label + 19, 0);
    }

    /// <summary>Opens the building once the player's level is high enough. It never closes again.</summary>
    public void UpdateBuildingData()
    {
        if (buildingState == BuildingState.Open)
            return;
        BulidingNameImage.Active = buildingData is not null;
        OpenTipImage.Active = false;
        if (buildingData is not { MinPlayerLevel: var needed } row)
            return;

        BuildingNameText.Text = LanguageManager.GetValue(row.Name);
        BuildingText.Text = GameCommon.Format("PveFarm_OpenLevel", needed);
        buildingState = DataManager.Instance.buildData.BuildActive(BuildingId) ? BuildingState.Open : BuildingState.Unopened;
        OpenTipImage.Active = needed != NeverOpens && buildingState == BuildingState.Unopened;
        SetEffectState(buildingState == BuildingState.Open);
        if (buildingState != BuildingState.Open || !News.TryGetValue(mBuildingType, out var news))
            return;
        dot.Node.Active = true;
        dot.Node.Add(new UIRedTipsItem { Keys = news });
    }

    /// <summary>Shows who leads the ranking of all players now.</summary>
    public void FortuneUpdate() => Leader?.SetData(DataManager.Instance.pveStageData.pktArenaInfo);

    /// <summary>Writes the texts anew, also those of an open building.</summary>
    public void RefreshTexts()
    {
        if (buildingData is { MinPlayerLevel: var needed } row)
            (BuildingNameText.Text, BuildingText.Text) = (LanguageManager.GetValue(row.Name), GameCommon.Format("PveFarm_OpenLevel", needed));
        ShowHours();
    }

    public void SetEffectState(bool isShown) => buildingEffects.Active = isShown;

    public void UpdatapeedStart(Pointer pointer)
    {
        CityCamera.Instance.UpdatapeedStart(pointer);
        City2DCamera.Instance.UpdatapeedStart(pointer);
    }

    public void UpdateCamera(Pointer pointer)
    {
        CityCamera.Instance.UpdateCamera(pointer);
        City2DCamera.Instance.UpdateCamera(pointer);
    }

    public void UpdataSpeedEnd(Pointer pointer)
    {
        CityCamera.Instance.UpdataSpeedEnd(pointer);
        City2DCamera.Instance.UpdataSpeedEnd(pointer);
    }

    public void ClickBuildObject(Node? clicked)
    {
        if (buildingData is null)
            return;
        Stage.PlaySound("click");
        Visit();
    }

    /// <summary>Opens what the building stands for, or tells what is missing for it.</summary>
    internal void Visit()
    {
        if (GameCommon.IsBuilt(mBuildingType, isShowTips: true))
            Enter();
    }

    void Enter()
    {
        var windows = UIManager.Instance;
        switch (mBuildingType)
        {
            case BuildingType.MainCity:
                windows.OpenUIWindow(UITYPE.UI_LuckyDraw);
                break;
            case BuildingType.Airport:
                windows.OpenUIWindow(UITYPE.UI_ExploreGrid);
                break;
            case BuildingType.Pagoda:
                windows.OpenUIWindow(UITYPE.UI_PveFarmMain);
                break;
            case BuildingType.Temple:
                Train();
                break;
            case BuildingType.Wharf:
                StartExpedition();
                break;
            case BuildingType.Laboratory:
                windows.OpenUIWindow(UITYPE.UI_Forging);
                break;
            case BuildingType.Floor:
                windows.OpenUIWindow(UITYPE.UI_RankPanel);
                break;
            case BuildingType.Call:
                windows.OpenUIWindow(UITYPE.UI_RealTimeBattle);
                break;
            case BuildingType.Elevator:
                OpenAdventure();
                break;
            case BuildingType.Fortune:
                windows.OpenUIWindow(UITYPE.UI_PvpMain);
                break;
            case BuildingType.Tower when GameCommon.FunctionuiIsOpen(UITYPE.UI_TowerPanel, isShowTips: true):
                windows.OpenUIWindow(UITYPE.UI_TowerPanel);
                break;
        }
    }

    /// <summary>The world map, wherever the player is on it.</summary>
    internal static void OpenAdventure() => UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.PveStage));

    /// <summary>The first training shows how fights go; later ones are fought with heroes that the player does not have yet.</summary>
    static void Train()
    {
        if (FirstTraining.IsOver)
            UIManager.Instance.OpenUIWindow(UITYPE.UI_PveTrain);
        else
            CoroutineManagerMonoBehaviour.DoCoroutine(BeginTraining());
    }

    /// <summary>Whoever comes straight from another fight has to arrive first.</summary>
    static IEnumerator<Wait> BeginTraining()
    {
        while (SceneManager.Instance.isChangeScene)
            yield return Wait.NextFrame;
        if (SceneManager.Instance.sceneType == SceneType.CityMain)
            SceneManager.Instance.StartBattle(new FirstTraining());
    }

    static void StartExpedition()
    {
        if (!GameCommon.FunctionuiIsOpen(UITYPE.UI_Expedition, isShowTips: true))
            return;
        if (MissingBracket is { } needed)
            GameCommon.Refuse("Expedition_NotOpenTips1", GameCommon.GetPvpBrackeName(needed));
        else
            UIManager.Instance.OpenUIWindow(UITYPE.UI_Expedition);
    }
}
