/*
 * Joins a list of a chapter's stages with a preview of the enemies in the stage selected there.
 * EnterPveStage stores its request, which is presented at once if IsInitialization is set and
 * otherwise by the next OnShow. The stage list answers a selection by calling Show, which reads
 * the waves from the tables and starts at the first; the arrows step on from there. What is drawn
 * follows from the fields waves and wave, so both must be set before ShowWave or ShowArrows runs.
 */
using Client.Ui.Pve.Map;
using Engine.Motion;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Pve;

/// <summary>A whole chapter, with the place and the enemies of each fight.</summary>
[Panel(UITYPE.UI_PveStage, "Game/UI/PveMap/UI_PveStage", IsKept = true, Bar = PanelBar.Standard)]
public sealed partial class UI_PveStage : UIBase
{
    const float ArriveSeconds = 0.18f, BetweenEnemies = 0.06f, LeaveSeconds = 0.16f;
    const float Rise = 30, Aside = 700;

    IReadOnlyList<IReadOnlyList<int>> waves = [];
    (int Chapter, int Stage, StageMapType Map, StageType Round)? wanted;
    int wave;

    /// <param name="stage">The stage to choose if it was won already; -1 for the one to play.</param>
    public void EnterPveStage(int chapter, int stage, StageMapType map, StageType round)
    {
        wanted = (chapter, stage, map, round);
        if (IsInitialization)
            Present();
    }

    public override void OnInit()
    {
        stages.Panel = this;
        stages.Selected = Show;
        stages.closeStageButton.Clicked = Pop;
        leftButton.Clicked = () => ChangeWave(-1);
        rightButton.Clicked = () => ChangeWave(1);
    }

    public override void OnShow()
    {
        base.OnShow();
        PlayMusic("newpvemusic");
        Listen<LevelInfoUpdateEvent>(_ => stages.OnProgress());
        Listen<UpdateItemEvent>(_ => stages.OnProgress());
        Listen<PVEStarRewardInfoUpdateEvent>(_ => stages.OnStarRewards());
        Listen<RushLevelEvent>(answer => stages.OnSwept(answer.result));
        if (wanted is not null)
            Present();
        else
            Refresh();
    }

    public override void Refresh()
    {
        stages.RefreshUI(stages.currentSeleciton?.Stages.Closing ?? -1);
        ShowTexts();
    }

    void Present()
    {
        // Callers check that wanted is set. It is cleared here so that the next OnShow refreshes
        // instead of entering the same stage again.
        var (chapter, stage, map, round) = wanted!.Value;
        wanted = null;
        stages.EnterPveStage(chapter, map, round, stage);
    }

    void Show(UI_StageItem item)
    {
        waves = GameTables.Current.PVEStage.GetElement(item.cuttentStageId) is { } row ? WavesOf(row) : [];
        wave = 0;
        ShowWave();
    }

    void ShowTexts()
    {
        var row = GameTables.Current.PVEStage.GetElement(stages.currentSeleciton?.cuttentStageId ?? -1);
        stageTitle.Text = LanguageManager.GetValue(row?.Name ?? "");
        stageStory.Text = LanguageManager.GetValue(row?.StoryDesc ?? "");
        ShowArrows();
    }

    /// <summary>Monsters of each wave that has any, the bosses first.</summary>
    static List<IReadOnlyList<int>> WavesOf(ZOR_Data_PVEStage stage) =>
    [
        .. new[] { (stage.SceneOneBoosIds, stage.SceneOneEnemyIds), (stage.SceneTwoBoosIds, stage.SceneTwoEnemyIds), (stage.SceneThreeBoosIds, stage.SceneThreeEnemyIds) }
            .Select(static wave => (IReadOnlyList<int>)[.. wave.Item1.Concat(wave.Item2).Select(static enemy => enemy.field2).Where(static id => GameTables.Current.PVEMonster.Contains(id))])
            .Where(static wave => wave.Count > 0),
    ];

    void ChangeWave(int step)
    {
        // Needs at least one wave, as Clamp throws when its upper bound is -1; ShowArrows turns
        // both arrows off in that case.
        var next = Math.Clamp(wave + step, 0, waves.Count - 1);
        if (next == wave)
            return;
        // Changed before the slide, so a second press counts on from the new wave and ShowWave
        // finds it at the end.
        wave = next;
        var home = Vector3.Zero;
        enemyInfoPanel.Stage!.Tweens.Kill(enemyInfoPanel);
        // The panel leaves against the step: to x = -700 for the next wave, to 700 for the
        // previous one. It is then put back at a fixed home, so an interrupted slide can't shift
        // it for good.
        enemyInfoPanel.MoveTo(home + new Vector3(-step * Aside, 0, 0), LeaveSeconds).Eased(Ease.InQuad).Then(() =>
        {
            enemyInfoPanel.Position = home;
            ShowWave();
        });
        ShowArrows();
    }

    void ShowWave()
    {
        ShowTexts();
        // Without waves this is an empty list, which turns all enemy places off.
        var monsters = waves.ElementAtOrDefault(wave) ?? [];
        for (var i = 0; i < enemies.Length; i++)
        {
            var (place, node) = (enemies[i].Node, enemies[i].Node.Parent!);
            node.Active = i < monsters.Count;
            if (!node.Active)
                continue;
            // The row can't be missing, because WavesOf keeps only ids that the monster table
            // contains.
            place.GetOrAdd<FigurePlace>().Show(GameTables.Current.PVEMonster.GetElement(monsters[i])!.HeroId);
            var group = node.GetOrAdd<Group>();
            group.Alpha = 0;
            node.Stage!.Tweens.Kill(node);
            // Set by hand because the animation starts late: the fourth enemy waits 3 * 0.06 =
            // 0.18 seconds, unseen and 30 below its place.
            place.Position = new(0, -Rise, 0);
            node.Animate(ArriveSeconds, t => (place.Position, group.Alpha) = (new(0, Rise * (t - 1), 0), t)).Delayed(BetweenEnemies * i);
        }
    }

    /// <summary>
    /// Of three waves, index 1 shows both arrows and counts as 2 of 3. With one wave or none,
    /// arrows and counter are hidden.
    /// </summary>
    void ShowArrows()
    {
        (leftButton.Node.Active, rightButton.Node.Active) = (wave > 0, wave < waves.Count - 1);
        waveText.Node.Parent!.Active = waves.Count > 1;
        waveText.Text = GameCommon.Format("Stage_Wave", wave + 1, waves.Count);
    }
}
