using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Formation;
using Client.Ui.Hero;
using Client.Ui.Pve;
using Shared.Battle;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Modes;

/// <summary>The stages of the campaign.</summary>
public sealed record StageBattle(int Stage, IReadOnlyList<ItemInfo> Rewards) : BattleRequest
{
    const string Conditions = "Pve";
    const int FirstStage = 100100, FirstWithSettings = 100101;

    public override BattlePlan? Plan()
    {
        if (GameTables.Current.PVEStage.GetElement(Stage) is not { } stage)
            return null;
        var avatar = AClientApis.myAvatar!;
        var best = avatar.GetLevelInfo(stage.ID)?.levelStar ?? 0;
        var isNew = best < 1;
        var knowsFights = avatar.GetLevelInfo(FirstStage) is not null;
        var isClosing = stage.StageGroup == Chapters.Closing;
        var asksConditions = !TABLE.IsInvalid(stage.FilterConditions);
        var rules = asksConditions ? FormationRules.Stored(Conditions) : FormationRules.None;
        var queue = asksConditions ? InitValueDefs.ConditionalPVEQueueType : InitValueDefs.PveHeroQueueType;
        var request = OwnTeam.Saved(queue);
        request.teamAStartSkills = rules.Skills;
        var waves = Enemies.Of(stage);
        var returning = OwnTeam.Saved(queue).teamAHeroList;
        return new()
        {
            StageId = stage.ID,
            Title = $"{Chapters.NumberOf(stage)} {LanguageManager.GetValue(stage.Name)}",
            Bouts = [() => Enemies.Fight(request, waves, setup => isNew ? setup with { Guests = Guests(stage, returning) } : setup)],
            Places = stage.BattleSceneId,
            Gold = ACommonUtils.Raise(stage.SucMoney, avatar.MultiGold),
            Rewards = Rewards,
            Grade = StarConditions.Of(stage.CompletionConditions, stage.ConditionsParameter),
            Stories = isNew ? new(stage.StartStoryID, stage.SuccessStoryID, stage.SuccessAnimationStoryID, TABLE.IsInvalid(stage.FailStoryID) ? [] : [.. Enumerable.Repeat(stage.FailStoryID, waves.Count)]) : null,
            Hud = new()
            {
                Music = isClosing ? "BattleBGM2" : "BattleBGM",
                Phrases = isClosing ? 13 : 15,
                Bosses = Enemies.WithBosses(waves),
                SpeedKey = knowsFights ? $"pveSpeed{avatar.AvatarID}" : null,
                AutoKey = $"pveSpeedautostate{avatar.AvatarID}",
                Speed = 1,
                CanChooseSpeed = knowsFights,
                CanChooseAuto = knowsFights,
                CanPause = stage.ID >= FirstWithSettings,
                ShowsDrops = true,
                StarTimes = StarConditions.Times(stage.CompletionConditions, stage.ConditionsParameter),
                Lessons = Lessons.AsTheyCome,
                OwnLesson = TABLE.IsInvalid(stage.TutorialId) ? 0 : stage.TutorialId,
            },

            // Whoever has had more stars keeps them.
            Answer = UEvents.LevelEndEvent,
            Report = outcome => new CGLevelEndRequest { levelID = stage.ID, star = outcome.IsWon ? Math.Max(outcome.Stars, best) : outcome.Grade, bonusCount = rules.Points },
            Mention = outcome => Mention(stage.ID, outcome),
            Again = () => StageWays.Enter(stage),
            Team = asksConditions ? null : new(ForMationType.Pve, stage.ID),
            Win = new()
            {
                Gold = stage.SucMoney,
                Exp = stage.SucExp,
                HeroExp = stage.SucHeroExp,
                ShowsBonus = true,
                LeadsToChests = true,
                ShowsStars = isClosing,
                Remark = isClosing ? null : () => GameCommon.GetStageProgress(stage),
                Next = () => StageWays.Next(stage),
                Again = isClosing ? () => StageWays.Enter(stage) : null,
            },
            Return = () => Return(stage, isNew),
        };
    }

    /// <summary>Where the story wants it, others fight a wave. Afterwards the player's heroes are back, and rested.</summary>
    static Dictionary<int, List<HeroInfo>> Guests(ZOR_Data_PVEStage stage, List<HeroInfo> returning)
    {
        var (units, guests) = (new BattleUnits(GameTables.Current), new Dictionary<int, List<HeroInfo>>());
        foreach (var (wave, heroes) in new[] { (1, stage.TwoStoryHero), (2, stage.ThreeStoryHero) })
            if (heroes.Length > 0)
                guests[wave] = [.. heroes.Select(hero => units.Monster(hero.field2, hero.field1))];
            else if (guests.ContainsKey(wave - 1))
                guests[wave] = returning;
        return guests;
    }

    static void Mention(int stage, Outcome outcome)
    {
        AClientApis.OnSyncComboCount(outcome.Casts.Combos);
        FaceBookAnalyticsaManager.LogStage_AttemptEvent(stage, outcome.Report, outcome.Speed);
    }

    /// <summary>To the map, or to whatever the player wanted the stage's items for.</summary>
    static void Return(ZOR_Data_PVEStage stage, bool isNew)
    {
        switch (DataManager.Instance.formationData.battleReturnInfo)
        {
            case { returnPath: ReturntTargetType.BackPack } wish:
                UIManager.Instance.Open<UI_BackPackProcessor>(bag => bag.preSelectionid = wish.getItemId);
                break;
            case { } wish when DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(wish.heroid, out var hero):
                ReturnToHero(hero, wish);
                break;
            default:
                var chapter = GameTables.Current.PVEMap.GetElement(stage.ChapterI);
                var round = (StageType)GameCommon.TransformationStageType(stage.StageType);

                // The map itself leads on where a first lantern lights up; later rounds light none.
                var isWon = isNew && round != StageType.Explore && AClientApis.myAvatar?.GetLevelInfo(stage.ID) is { levelStar: > 0 };
                var place = isWon && GameTables.Current.PVEStage.GetElement(stage.NextStageId) is { } next && next.ChapterI == stage.ChapterI ? next : stage;
                UIManager.Instance.Open<UI_PveMainMap>(map => map.SetMapStageType((StageMapType)(chapter?.Type ?? (int)StageMapType.PveStage), stage.ChapterI, place.ID, round));
                break;
        }

        NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, PlayerGuideType.ExitPveBattle);
    }

    /// <summary>Back to the piece of gear, or to the workbench where something for it was missing.</summary>
    static void ReturnToHero(HeroInfoData hero, BattleGetItemInfo wish)
    {
        var windows = UIManager.Instance;
        windows.Push(UITYPE.UI_HeroTeam);
        windows.Open<UI_HeroInfo>(page => page.preSelectionId = hero.heroId);
        var piece = new ItemBase(wish.getItemId);
        if (wish.syntheticPath.Count == 0)
            windows.Open<UI_CommonEquipInfoPanel>(panel => panel.SetData(piece, wish.slot, isequiped: false, hero.heroId));
        else
            windows.Open<UI_CommonEquipPanel>(panel => panel.SetData(piece, wish.slot, isequiped: false, hero.heroId, wish.syntheticPath));
    }
}
