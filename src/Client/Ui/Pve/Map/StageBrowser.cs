using Client.Api;
using Client.Battle.View;
using Client.Modules;
using Client.Ui.Formation;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pve.Map;

/// <summary>The stages of a chapter, what the chosen one brings, and everything that can be done with it.</summary>
public sealed partial class StageBrowser : LayoutScript
{
    /// <summary>Key of the limits in the conditions of a stage that concerns three stars.</summary>
    const int ThreeStars = 3;
    const int DefaultSeconds = 60, DefaultHeroes = 3;

    /// <summary>So few stages leave room for the tale of their chapter.</summary>
    const int ShortList = 2;

    readonly List<UI_StageItem> stageList = [];
    List<StageRun> runs = [];
    bool awaitsSweep;

    /// <summary>The fight that <see cref="Selected"/> was told last.</summary>
    int told = -1;

    /// <summary>The panel that it belongs to; it steps back while a team is set up.</summary>
    public UIBase Panel { get; set; } = null!;

    public StageMapType stageMaptype { get; private set; }
    public int chapterId { get; private set; } = -1;
    public StageType stageType { get; private set; } = StageType.Explore;
    public UI_StageItem? currentSeleciton { get; private set; }

    /// <summary>Told each time that a chapter is entered or another stage is chosen, not when the same is only filled anew.</summary>
    public Action<UI_StageItem>? Selected { get; set; }

    static AAvatarClient? Avatar => AClientApis.myAvatar;
    static PveStageData Data => DataManager.Instance.pveStageData;
    ZOR_Data_PVEStage? Row => GameTables.Current.PVEStage.GetElement(currentSeleciton?.cuttentStageId ?? -1);

    /// <summary>Fights that the server still grants today.</summary>
    int Left => Row is { } row ? row.DBattleTimes - currentSeleciton!.challengeCount : 0;

    protected override void Created()
    {
        exploreButton.Clicked = () => ChangeRound(StageType.Explore);
        recruitButton.Clicked = () => ChangeRound(StageType.Recruit);
        nightmareButton.Clicked = () => ChangeRound(StageType.Nightmare);
        enterBattleButton.Clicked = EnterBattle;
        refreshButton.Clicked = BuyChallenge;
        sweep.Clicked = Sweep;
        sweep10?.Clicked = SweepAll;
    }

    /// <summary>Shows a chapter.</summary>
    /// <param name="preset">The stage to choose if it was won already; -1 for the one to play.</param>
    public void EnterPveStage(int chapter, StageMapType map, StageType round, int preset = -1)
    {
        (chapterId, stageMaptype, stageType, told) = (chapter, map, round, -1);
        RefreshUI(preset);
    }

    /// <summary>Fills everything anew, for the stage that is chosen now or another.</summary>
    public void RefreshUI(int preset = -1)
    {
        if (chapterId < 0)
            return;
        (Data.lastStageType, Data.lastStageMapType) = (stageType, stageMaptype);
        // All members of a guild fight for the same stage, and for its chest.
        var isGuild = stageMaptype == StageMapType.GuildStage;
        finds?.Node.Active = !isGuild;
        challenges?.Node.Active = !isGuild;
        runs = GameTables.Current.RunsOf(stageMaptype, chapterId, stageType);
        stageList.Clear();
        copyStageitme.Fill(Reached(runs), (item, run) =>
        {
            item.SetData(run, stageMaptype);
            item.Chosen = isGuild ? null : Select;
            stageList.Add(item);
        });
        ShowRounds();

        var chapter = GameTables.Current.PVEMap.GetElement(chapterId);
        chapterName.Text = GameCommon.GetTaleText(chapter?.ChapterName ?? "");
        tale.Active = stageList.Count <= ShortList && chapter is not null;
        if (tale.Active)
        {
            GameCommon.SetSprite(talePicture, chapter!.ImagePath, chapter.Image);
            taleText.Text = LanguageManager.GetValue(chapter.StoryDesc);
        }

        // The chests take room from the list, in which the chosen stage has to be seen.
        RefreshStarRewards();
        currentSeleciton = null;
        if ((stageList.Find(item => item.IsWon && item.Stages.Closing == preset) ?? stageList.LastOrDefault()) is { } chosen)
            Select(chosen);
    }

    /// <summary>The player's records or tickets have changed.</summary>
    public void OnProgress()
    {
        if (currentSeleciton is null)
            return;
        currentSeleciton.Refresh();
        RefreshChallengeCount();
    }

    public void OnStarRewards()
    {
        foreach (var chest in starRewardItems)
            chest.RefreshData();
        ShowRounds();
    }

    /// <summary>Only the screen that asked for a sweep shows what it has brought.</summary>
    public void OnSwept(GCRushLevelResult answer)
    {
        if (!awaitsSweep)
            return;
        awaitsSweep = false;
        switch (answer.eResult)
        {
            case GCRushLevelResult.EResult.Success:
                GameCommon.ShowSweep(answer.lRushLevelData, answer.lExtraDrop);
                OnProgress();
                break;
            case GCRushLevelResult.EResult.NotEnoughEnergy: GameCommon.ShowBuyResourceWindow(ResourceType.Stamina); break;
            case GCRushLevelResult.EResult.NotEnoughMoney: GameCommon.ShowBuyResourceWindow(ResourceType.Diamonds); break;
            case GCRushLevelResult.EResult.LowVipLevel: GameCommon.ShowBuyResourceWindow(ResourceType.VipLevel); break;
            case GCRushLevelResult.EResult.NotEnoughTicket: Refuse("CommonNotEnoughTicket"); break;
            case GCRushLevelResult.EResult.NotThrough: Refuse("CommonNotThrough"); break;
            default: Refuse("PvpDekaronNotEnough"); break;
        }
    }

    /// <summary>Stages up to the first that was not won; what follows stays a surprise.</summary>
    List<StageRun> Reached(List<StageRun> all)
    {
        var frontier = all.FindIndex(run => stageMaptype == StageMapType.GuildStage ? run.Closing >= (Data.guildLevelInfo?.levelID ?? 0) : Avatar?.GetLevelInfo(run.Closing) is null);
        return frontier < 0 ? all : all[..(frontier + 1)];
    }

    void Select(UI_StageItem item)
    {
        if (item == currentSeleciton)
            return;
        currentSeleciton?.SetActive(false);
        currentSeleciton = item;
        item.SetActive(true);
        if (item == stageList[^1])
            scrollView.Position = Vector2.Zero;
        else
            scrollView.Show(item.Node);
        ShowDrops();
        RefreshChallengeCount();

        // The team is set up where it will fight.
        if (Row is { } row)
            UIManager.Instance.Assets.Load(BattleComponent.PlaceOf(row.BattleSceneId, wave: 0));
        if (item.cuttentStageId == told)
            return;
        told = item.cuttentStageId;
        Selected?.Invoke(item);
    }

    void ShowDrops()
    {
        var row = Row;
        var drops = new OrderedDictionary<int, int>();
        foreach (var (item, count) in row is null ? [] : row.DropItem.Select(static d => (d.field1, d.field2)).Concat(row.MopUpDropItem.Select(static d => (d.field1, d.field2))))
            if (item > 0)
                drops[item] = drops.GetValueOrDefault(item) + count;
        dropItem.Fill([.. drops.Select(static drop => new Int2(drop.Key, drop.Value))]);
        completionConditionsText.Text = row is null ? "" : Condition(row);
    }

    /// <summary>What three stars ask for.</summary>
    internal static string Condition(ZOR_Data_PVEStage row)
    {
        var pieces = (row.ConditionsParameter ?? "").Split(',', StringSplitOptions.RemoveEmptyEntries);
        return row.CompletionConditions switch
        {
            1 => GameCommon.Format("Pve_StageCompletionFixedTime", Limit(DefaultSeconds)),
            2 => GameCommon.Format("Pve_StageCompletionBattleHeroCount", Limit(DefaultHeroes)),
            3 => GameCommon.Format("Pve_StageCompletionAppointHeroType", string.Join(LanguageManager.GetValue("Common_Comma"), pieces.Select(static piece => GameCommon.GetHeroOrientationTitle(int.TryParse(piece, out var role) ? role : 0)))),
            4 => GameCommon.Format("Pve_StageCompletionFixedTimeDeathCount", Limit(DefaultSeconds)),
            _ => LanguageManager.GetValue("Pve_StageCompletionDefault"),
        };

        int Limit(int usual)
        {
            foreach (var piece in pieces)
                if (piece.Split(':') is [var stars, var limit] && int.TryParse(stars, out var count) && count == ThreeStars && int.TryParse(limit, out var value))
                    return value;
            return usual;
        }
    }

    void RefreshChallengeCount()
    {
        if (currentSeleciton is not { } item)
            return;
        var row = Row;
        var isCounted = row is not null && (stageType != StageType.Explore || item.cuttentStageId == item.Stages.Closing);
        today?.Node.Active = isCounted;
        challengeCountText.Text = row is null ? "" : $"{item.challengeCount}/{row.DBattleTimes}";
        refreshButton.Node.Active = isCounted && Left < 1;
        sweep.Node.Active = isCounted && Left > 0 && item.isGetAllStar;

        // Where a day grants more fights than any lamp has oil for, there is no "all".
        sweep10?.Node.Active = sweep.Node.Active && Left * item.enterEnergy <= Math.Max(Avatar!.Energy, Avatar.MaxEnergy);
        sweepCost.Text = GameCommon.Count(GameCommon.GetItemNum(ResourceType.SweepTicket));
        energyText?.Text = GameCommon.Count(item.enterEnergy);
    }

    void RefreshStarRewards()
    {
        var rewards = GameTables.Current.PVEStarRewards.Where(row => row.ChapterId == chapterId && Chapters.RoundOf(row.StageType) == stageType).ToList();
        starPanelObject.Active = stageMaptype != StageMapType.GuildStage && rewards.Count > 0;
        if (!starPanelObject.Active)
            return;
        var total = Avatar!.StarsOf(runs);
        starTotalText.Text = GameCommon.Count(total);
        starProgress.Value = total / (float)Math.Max(rewards.Max(static row => row.starNumber), 1);
        for (var i = 0; i < starRewardItems.Length; i++)
        {
            starRewardItems[i].Node.Active = i < rewards.Count;
            if (i < rewards.Count)
                starRewardItems[i].SetData(rewards[i].ID, total);
        }
    }

    void ShowRounds()
    {
        (exploreImage.Node.Active, recruitImage.Node.Active, nightmareImage.Node.Active) = (stageType == StageType.Explore, stageType == StageType.Recruit, stageType == StageType.Nightmare);
        recruitButton.Node.Active = nightmareButton.Node.Active = stageMaptype != StageMapType.GuildStage;
        GameCommon.ShowOpen(recruitButton, WhyClosed(StageType.Recruit) is null);
        GameCommon.ShowOpen(nightmareButton, WhyClosed(StageType.Nightmare) is null);

        // They stand on the tabs, in the same order.
        foreach (var (place, dot) in chestDots.Index())
            dot.Node.Active = Avatar!.HasFullBox(chapterId, StageType.Explore + place);
    }

    string? WhyClosed(StageType round)
    {
        if (GameTables.Current.PVEMap.GetElement(chapterId) is not { } chapter || GameTables.Current.RunsOf(stageMaptype, chapterId, round).Count == 0)
            return LanguageManager.GetValue("PveMap_ComingSoon");
        var avatar = Avatar!;
        if (avatar.IsOpen(chapter, round))
            return null;
        if (!avatar.IsComplete(chapterId, round - 1, Chapters.AllStars))
            return LanguageManager.GetValue(round == StageType.Recruit ? "PVE_ExploreNotOpened" : "PVE_NightmareNotOpened");

        // A round is played chapter by chapter, too.
        var first = GameTables.Current.PVEMap.GetElement(avatar.OnGetLastPveStage(Chapters.TypeOf(stageMaptype, round))!.ChapterI);
        return GameCommon.Format("PVE_ChapterFirst", LanguageManager.GetValue(first!.Name));
    }

    void ChangeRound(StageType round)
    {
        if (round == stageType)
            return;
        if (WhyClosed(round) is { } reason)
        {
            UIManager.Instance.PushFunctionTip(reason, TipsType.Error);
            return;
        }

        stageType = round;
        RefreshUI();
    }

    void EnterBattle()
    {
        if (currentSeleciton is not { } item)
            return;
        if (stageMaptype == StageMapType.GuildStage)
        {
            if (Avatar?.DailyGuildEnterLevelCount >= InitValueDefs.DailyGuildEnterLevelMaxCount)
                Refuse("PvpDekaronNotEnough");
            else
                SetOut(ForMationType.Guild, item.cuttentStageId);
        }
        else if (Row is null)
            AOutput.LogError("No stage is chosen");
        else if (Left < 1)
            BuyChallenge();
        else if (GameCommon.IsMaterialEnough(ResourceType.Stamina, item.enterEnergy, autoBuy: true))
            SetOut(ForMationType.Pve, item.cuttentStageId);
    }

    void SetOut(ForMationType mode, int stage)
    {
        DataManager.Instance.formationData.battleReturnInfo = (Panel as UI_PveMainMap)?.returnItemInfo;
        GameCommon.SetOut(Panel, new(mode, stage));
    }

    void BuyChallenge()
    {
        if (Avatar is not { } avatar || Row is not { } row || avatar.GetLevelInfo(row.ID) is not { } record || Left > 0)
            return;
        if (record.boughtCount >= avatar.MostBought(row))
            Refuse("CommonTips_MaxRefreshCount");
        else
            GameCommon.AskToPay(GameCommon.Format("Pve_BuyLevelCount", 1), ResourceType.RefreshTicket, 1, () => AClientApis.OnBuyLevelCount(row.ID));
    }

    /// <summary>Once, or as often as challenges, energy and tickets allow.</summary>
    void Sweep()
    {
        if (currentSeleciton is not { } item || !CanSweep(item, 1))
            return;
        var count = Math.Min(Left, GameCommon.GetItemNum(ResourceType.SweepTicket));
        if (item.enterEnergy > 0)
            count = Math.Min(count, Avatar!.Energy / item.enterEnergy);
        if (count < 2)
        {
            Rush(item, 1);
            return;
        }

        GameCommon.OpenSecondUI(GameCommon.Format("PVEStage_SweepTips01", count), "",
            [new("PVEStage_SweepTips02", () => Rush(item, 1)), new(GameCommon.Format("PVEStage_SweepTips03", count), () => Rush(item, count))], showClose: true);
    }

    void SweepAll()
    {
        if (currentSeleciton is { } item && Left is var count && CanSweep(item, count))
            GameCommon.Confirm(GameCommon.Format("PveSweepTen_Tips_01", count), () => Rush(item, count));
    }

    bool CanSweep(UI_StageItem item, int times)
    {
        if (Left < 1)
            return Refuse("PvpDekaronNotEnough");
        if (!GameCommon.IsMaterialEnough(ResourceType.Stamina, item.enterEnergy * times, autoBuy: true))
            return false;
        return GameCommon.GetItemNum(ResourceType.SweepTicket) >= times || Refuse("CommonNotEnoughTicket");
    }

    void Rush(UI_StageItem item, int times)
    {
        awaitsSweep = true;
        Data.SweepHasBonus = true;
        AClientApis.OnRushLevel(item.cuttentStageId, times, false);
    }

    /// <returns>False, for whoever asks whether to go on.</returns>
    static bool Refuse(string reason)
    {
        GameCommon.Refuse(reason);
        return false;
    }
}
