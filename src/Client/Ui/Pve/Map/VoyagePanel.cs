using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

/// <summary>A voyage that sails for some time: whom one meets, and its legs in up to three lengths.</summary>
public sealed partial class VoyagePanel : LayoutScript
{
    readonly List<UI_ReplicaStageItem> legs = [];
    IReadOnlyList<ZOR_Data_EndlessDoungon> lengths = [];
    ZOR_Data_EndlessDoungon? dungeon;
    UI_ReplicaStageItem? chosen;

    /// <summary>The panel that steps back while a team is set up.</summary>
    public UIBase Panel { get; set; } = null!;

    /// <summary>The one that was opened last.</summary>
    public int? Voyage => dungeon?.EventID;

    int Energy => dungeon is null ? 0 : dungeon.EnterEnergy + dungeon.WinEnergy;

    protected override void Created()
    {
        replicaActivitucloseButton.Clicked = () => Node.Active = false;
        replicaexploreButton.Clicked = () => Ask(StageType.Explore);
        replicarecruitButton.Clicked = () => Ask(StageType.Recruit);
        replicanightmareButton.Clicked = () => Ask(StageType.Nightmare);
        replicaenterBattleButton.Clicked = EnterBattle;
        replicasweep.Clicked = Sweep;
    }

    /// <param name="length">The one to begin with.</param>
    public void Show(IReadOnlyList<ZOR_Data_EndlessDoungon> lengths, int length = 0)
    {
        // The legs of another voyage must not be seen until the answer.
        if (lengths.FirstOrDefault()?.EventID != Voyage)
        {
            chosen = null;
            replicacopyStageitme.Fill<int>([], static (_, _) => { });
        }

        this.lengths = lengths;
        (replicaexploreButton.Node.Active, replicarecruitButton.Node.Active, replicanightmareButton.Node.Active) = (lengths.Count > 0, lengths.Count > 1, lengths.Count > 2);
        dungeon = null;
        Node.Active = true;
        Ask(StageType.Explore + length);
    }

    /// <summary>Also after the player is back from a leg.</summary>
    public void Refresh()
    {
        if (Node.Active && dungeon is not null)
            AClientApis.OnEndlessDungeon(dungeon.ID);
    }

    /// <summary>How far the player is; an answer for another length comes too late.</summary>
    public void OnProgress(CmdEndlessDungeon answer)
    {
        if (dungeon?.ID != answer.dungeonID)
            return;
        var count = Math.Min(answer.currentStageLvl + 1, dungeon.MaxStageCap - dungeon.StartingLvl);

        // Whoever steps back from the team finds the leg that they had chosen.
        var isNew = legs.Count != count;
        var place = isNew ? count - 1 : legs.IndexOf(chosen!);
        legs.Clear();
        replicacopyStageitme.Fill([.. Enumerable.Range(0, count)], (item, index) =>
        {
            item.SetData(index, answer.stars.ElementAtOrDefault(index), Energy);
            item.Chosen = Choose;
            legs.Add(item);
        });
        Choose(legs[place]);
        if (isNew)
            replicascrollView.Position = Vector2.Zero;
    }

    public void OnSwept(CmdRushDungeon answer)
    {
        if (answer.lRewards.Count == 0)
        {
            // A second click may find oil or charts used up by the first.
            GameCommon.Refuse(dungeon is not null && AClientApis.myAvatar!.Rules.Items.IsEndlessDoungeonInTime(dungeon) ? "GameCommon_InsufficientCurrency" : "Map_TooLate");
            return;
        }

        GameCommon.ShowSweep([], answer.lRewards);
        ShowLimits();
    }

    void Ask(StageType length)
    {
        if (lengths.ElementAtOrDefault(length - StageType.Explore) is not { } row || row == dungeon)
            return;
        legs.Clear();
        (dungeon, DataManager.Instance.pveStageData.lastReplicaStageType) = (row, length);
        (replicaexploreImage.Node.Active, replicarecruitImage.Node.Active, replicanightmareImage.Node.Active) = (length == StageType.Explore, length == StageType.Recruit, length == StageType.Nightmare);
        replicachapterName.Text = LanguageManager.GetValue(row.EventName);
        replicaHeroObejct.Node.GetOrAdd<FigurePlace>().Show(row.HeroID);
        var skill = GameTables.Current.SkillBase.GetElement(row.FactionBuff);
        replicaSkillIcon.Node.Parent!.Active = skill is not null;
        if (skill is not null)
        {
            GameCommon.SetSprite(replicaSkillIcon, skill._Iconway, skill.SkillIcon);
            replicaSkillDesText.Text = SkillText.Describe(skill, isOnDark: true);
        }

        ShowLimits();
        AClientApis.OnEndlessDungeon(row.ID);
    }

    void Choose(UI_ReplicaStageItem leg)
    {
        chosen?.SetActive(false);
        chosen = leg;
        leg.SetActive(true);
        ShowLimits();
    }

    /// <summary>How often a day finds are doubled, and whether the chosen leg may be swept.</summary>
    public void ShowLimits()
    {
        var avatar = AClientApis.myAvatar!;
        var limit = avatar.vipData.DungeonDailyCount;
        var left = Math.Max(limit - avatar.DungeonDailyCount, 0);
        replicaDailyLimitText.Text = GameCommon.Format("ReplicaStageDailyCountTips", left, limit);
        replicaDailyLimitValueText.Text = LanguageManager.GetValue(left > 0 ? "ReplicaStageDoubleReward" : "ReplicaStageNormalReward");
        replicasweep.Node.Active = chosen?.star >= Chapters.AllStars;
        replicasweepCost.Text = GameCommon.Count(GameCommon.GetItemNum(ResourceType.SweepTicket));
    }

    void EnterBattle()
    {
        if (chosen is not null && GameCommon.IsMaterialEnough(ResourceType.Stamina, Energy, autoBuy: true))
            GameCommon.SetOut(Panel, new(ForMationType.ReplicaStage, chosen.stageIndex) { Entry = dungeon!.ID });
    }

    void Sweep()
    {
        if (chosen is null || !GameCommon.IsMaterialEnough(ResourceType.Stamina, Energy, autoBuy: true))
            return;
        if (GameCommon.GetItemNum(ResourceType.SweepTicket) < 1)
        {
            GameCommon.Refuse("CommonNotEnoughTicket");
            return;
        }

        DataManager.Instance.pveStageData.SweepHasBonus = false;
        AClientApis.OnRushDungeon(dungeon!.ID, chosen.stageIndex);
    }
}
