using Client.Api;
using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

/// <summary>A stage in the list of its chapter, with the stages on the way to it.</summary>
public sealed partial class UI_StageItem : LayoutScript
{
    public StageRun Stages { get; private set; } = new([], -1);
    public StageMapType curStageMapType { get; private set; }

    /// <summary>What would be fought now: the first stage on the way that was not won yet, or the closing one.</summary>
    public int cuttentStageId { get; private set; } = -1;

    public int Stars { get; private set; }

    /// <summary>Fights of today.</summary>
    public int challengeCount { get; private set; }
    public int enterEnergy { get; private set; }

    public bool IsWon { get; private set; }
    public bool isGetAllStar => Stars >= Chapters.AllStars;

    public Action<UI_StageItem>? Chosen { get; set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () => Chosen?.Invoke(this);

    public void SetData(StageRun run, StageMapType map)
    {
        (Stages, curStageMapType) = (run, map);
        selectionObject.Node.Active = false;
        Refresh();
    }

    public void SetActive(bool isChosen)
    {
        if (isChosen && !selectionObject.Node.Active)
            selectionObject.Node.Spring(1.04f, 0.12f);
        selectionObject.Node.Active = isChosen;
    }

    public void Refresh()
    {
        var isGuild = curStageMapType == StageMapType.GuildStage;
        var guildStage = DataManager.Instance.pveStageData.guildLevelInfo?.levelID ?? 0;
        var done = Stages.Way.TakeWhile(WasWon).Count();
        var record = isGuild ? null : AClientApis.myAvatar?.GetLevelInfo(Stages.Closing);
        IsWon = WasWon(Stages.Closing);
        (Stars, challengeCount) = (isGuild && IsWon ? Chapters.AllStars : record?.levelStar ?? 0, record?.completeCount ?? 0);
        cuttentStageId = isGuild ? guildStage : done < Stages.Way.Count ? Stages.Way[done] : Stages.Closing;

        var isOnWay = Stages.Way.Count > 0 && !IsWon;
        (starObject.Node.Active, stageProgress.Active) = (!isOnWay, isOnWay);
        if (isOnWay)
        {
            (Stars, challengeCount) = (0, 0);
            var fights = Stages.Way.Count + 1;
            slider.Value = done / (float)fights;
            stageProText.Text = GameCommon.Format("Map_Won", done, fights);
        }

        GameCommon.ShowStars(starObjList, Stars);
        GameCommon.SetSprite(lantern, IsWon ? "ui/lantern-done" : "ui/lantern-next");

        var row = GameTables.Current.PVEStage.GetElement(cuttentStageId);
        enterEnergy = isGuild || row is null ? 0 : row.EnterEnergy + row.WinEnergy;
        strengText.Text = GameCommon.Count(enterEnergy);
        strengText.Node.Parent!.Active = enterEnergy > 0;
        stageName.Text = LanguageManager.GetValue((isGuild ? GameTables.Current.GuildPVEStage.GetElement(Stages.Closing)?.Name : GameTables.Current.PVEStage.GetElement(Stages.Closing)?.Name) ?? "");

        bool WasWon(int stage) => isGuild ? stage < guildStage : AClientApis.myAvatar?.GetLevelInfo(stage) is not null;
    }
}
