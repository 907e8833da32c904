using Client.Api;
using Client.Ui.Formation;
using Shared.Model;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>From one stage of the campaign into the next.</summary>
static class StageWays
{
    /// <summary>Leads into the stage that comes next for the player; null where the way ends or is closed.</summary>
    public static Action? Next(ZOR_Data_PVEStage stage)
    {
        if (Row(stage.NextStageId) is not { } next || GameTables.Current.PVEMap.GetElement(next.ChapterI) is not { enable: not 0 } chapter || !AClientApis.myAvatar!.IsReached(chapter))
            return null;
        return () =>
        {
            // What was cleared on the way lies behind the player. Links that lead in a circle end the way.
            var seen = new HashSet<int>();
            var candidate = next;
            while (candidate is { StageGroup: not Chapters.Closing } && AClientApis.myAvatar!.GetLevelInfo(candidate.ID) is { levelStar: > 0 })
                candidate = seen.Add(candidate.ID) ? Row(candidate.NextStageId) : null;
            if (candidate is null)
                GameCommon.Refuse("PVE_FinalStage");
            else
                Enter(candidate);
        };
    }

    /// <summary>Asks the server to let the player in, or says why that cannot be.</summary>
    public static void Enter(ZOR_Data_PVEStage stage)
    {
        var avatar = AClientApis.myAvatar!;
        if (avatar.Energy < stage.EnterEnergy + stage.WinEnergy)
            GameCommon.ShowBuyResourceWindow(ResourceType.Stamina);
        else if (GameTables.Current.PVEMap.GetElement(stage.ChapterI) is not { } chapter)
            GameCommon.Refuse("PVE_FinalStage");
        else if (!avatar.IsOpen(chapter, Chapters.RoundOf(stage.StageType)))
            GameCommon.Refuse("PveStage_StageLocked");
        else if (!TABLE.IsInvalid(chapter.OpenLevel) && avatar.Level < chapter.OpenLevel)
            GameCommon.Refuse("Pve_NextChapterLevel", chapter.OpenLevel);
        else
            Start(stage);
    }

    static void Start(ZOR_Data_PVEStage stage)
    {
        if (TABLE.IsInvalid(stage.FilterConditions))
            AClientApis.OnEnterLevel(stage.ID, 0);
        else
            GameCommon.OpenFormation(new(ForMationType.Pve, stage.ID));
    }

    static ZOR_Data_PVEStage? Row(int id) => GameTables.Current.PVEStage.GetElement(id);
}
