using System.Collections;
using System.Globalization;
using System.Text.RegularExpressions;
using Client.Ui.Windows;
using Shared.Battle;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Tools.Tables;

/// <summary>What has to hold between the rows of all tables, so that no screen or battle comes upon a gap.</summary>
sealed partial class TableChecks(IReadOnlyList<ZOR_Table_Base> all, Action<ZOR_Data_Base, string> fault)
{
    /// <summary>Stages of the three tiers of a chapter lie this far apart.</summary>
    const int TierStep = 100000;

    static readonly string[] FormulaVariables =
        ["hero_lv", "hero_class_lv", "hero_star_lv", "hero_skill_lv", "profile_lv", "selected", "released", .. Enum.GetNames<HeroAttr>()];

    /// <summary>Numbers that code knows by name. With any other it does nothing, or something else.</summary>
    static readonly Dictionary<string, Type> Enumerations = new[]
    {
        typeof(UITYPE), typeof(CountryType), typeof(Sex), typeof(StationType), typeof(ROLETYPE), typeof(HeroDamageType), typeof(HeroOrientation),
        typeof(SKILL_TYPE), typeof(SKILL_TRIGGER_TYPE), typeof(SKILLEFFECT_TYPE), typeof(SKILL_TARGET_TYPE), typeof(FilterTargetType),
        typeof(SKILL_TARGET_SORT_TYPE), typeof(SKILLSCOPE_TYPE),
    }.ToDictionary(static type => type.Name);

    readonly GameTables tables = new(all);
    readonly Dictionary<string, ZOR_Table_Base> byName = all.ToDictionary(table => table.Schema.Name);
    readonly HashSet<string> texts = [];

    public void Run()
    {
        Texts();
        References();
        Items();
        Heroes();
        Training();
        Tasks();
        Sequences();
        Levels();
        Attributes();
        Stages();
        OpeningHours(tables.RealTimeOpenHours, row => (row.Game_Channel, row.Server_Time_Open, row.OpenDuration, row.validTimes));
        OpeningHours(tables.YuanZhengOpenHours, row => (row.Game_Channel, row.Server_Time_Open, row.OpenDuration, row.validTimes));
        Parameters();
    }

    void Texts()
    {
        foreach (var text in tables.Language)
        {
            if (!texts.Add(text.Key))
                fault(text, $"The key {text.Key} is used twice");
            if (text.Key == "" || text.English == "" || text.Chinese == "")
                fault(text, "Key, English or Chinese is missing");
            if (!Places(text.English).SetEquals(Places(text.Chinese)))
                fault(text, $"The languages of {text.Key} have different places for values");
        }

        static HashSet<string> Places(string text) => [.. Placeholder().Matches(text).Select(match => match.Value)];
    }

    void References()
    {
        var items = new AItemDataManager(tables);
        foreach (var table in all)
        {
            foreach (var (index, column) in table.Schema.Columns.Index().Where(column => column.Item.Reference is not null))
            {
                var (target, component) = column.Reference!.Split('.') is [var name, var number] ? (name, number[0] - '1') : (column.Reference, 0);
                foreach (var row in (IEnumerable<ZOR_Data_Base>)table)
                {
                    var cell = row.GetValue(index);
                    foreach (var value in cell is IEnumerable list and not string ? list.Cast<object>() : [cell])
                    {
                        if ((value is string text ? WrongText(target, text) : WrongId(target, Component(value, component))) is { } wrong)
                            fault(row, $"{column.Name}: {wrong}");
                    }
                }
            }
        }

        // Ids from 0 down name nothing, nor do blank cells.
        string? WrongId(string target, int id) => id <= 0 || TABLE.IsInvalid(id) || target switch
        {
            "Item" => items.OnGetItemData(id) is not null || id == InitValueDefs.ID_TrialHero_Fragment,
            "Story" or "AnimationStory" => byName[target].Contains(id * 1000),
            "BattleGuide" => tables.BattleGuide.Contains(id * 100 + 1),
            _ when Enumerations.TryGetValue(target, out var type) => Enum.IsDefined(type, id),
            _ => byName.TryGetValue(target, out var table) && table.Contains(id),
        } ? null : $"There is no {target} {id}";

        string? WrongText(string target, string text) => text == "" ? null : target switch
        {
            "Language" => texts.Contains(text) || HeroOfBattle().IsMatch(text) ? null : $"There is no text {text}",
            "Formula" => Formulas.Fault(text, FormulaVariables),
            "Bonus" => text.Split(':') is [var attribute, var formula] && Enum.TryParse<HeroAttr>(attribute, out var known) && Enum.IsDefined(known)
                ? Formulas.Fault(formula, FormulaVariables)
                : $"{text} is no attribute id with a formula",
            _ => throw new InvalidOperationException($"No check for texts that name {target}"),
        };

        static int Component(object value, int index) => value switch
        {
            int id => id,
            Int2 pair => pair[index],
            Int4 four => four[index],
            Int6 six => six[index],
            Float2 pair => (int)pair[index],
            _ => throw new InvalidOperationException($"No check for references in {value.GetType().Name}"),
        };
    }

    /// <summary>The range of an id tells the table of an item.</summary>
    void Items()
    {
        Range(tables.ItemParams, 1, 9999);
        Range(tables.HeroBase, 10000, 99999);
        Range(tables.ItemMaterial, 100000, 199999);
        Range(tables.ItemEquipment, 200000, 299999);
        Range(tables.ItemFragment, 300000, 399998);

        foreach (var item in tables.ItemEquipment.Where(item => item._Quality > 1 && !tables.EquipEnhance.Contains(item._Quality)))
            fault(item, $"There is no EquipEnhance {item._Quality} for this quality");

        var prices = new AItemDataManager(tables);
        foreach (var goods in tables.RandomShop.Where(goods => goods.costType == InitValueDefs.ID_GOLD && goods.costPrice <= prices.OnGetItemSellPrice(goods.itemID)))
            fault(goods, $"Whoever buys {goods.itemID} sells it for no less");

        void Range(IEnumerable<ZOR_Data_Base> rows, int first, int last)
        {
            foreach (var row in rows.Where(row => row.ID < first || row.ID > last))
                fault(row, $"{row.Table.Name} has ids from {first} to {last}");
        }
    }

    /// <summary>What heroes in play need beyond their own row. Sequences finds their missing lower classes.</summary>
    void Heroes()
    {
        var owners = new Dictionary<int, int>();
        foreach (var hero in tables.HeroBase.Where(static hero => hero.Enable == 1))
        {
            var (first, last) = (hero.ID * 100 + 1, hero.ID * 100 + InitValueDefs.RealtimeHeroQuality);
            if (!tables.HeroUpgrade.Contains(last))
                fault(hero, $"HeroUpgrade needs {first} to {last}, the classes of this hero");
            if (!tables.ItemFragment.Contains(hero.HeroFragmentId))
                fault(hero, "HeroFragmentId: a hero in play needs a keepsake");
            else if (!owners.TryAdd(hero.HeroFragmentId, hero.ID))
                fault(hero, $"HeroFragmentId: this is the keepsake of hero {owners[hero.HeroFragmentId]}");
        }
    }

    /// <summary>Each level of these skills costs something, and players want to read what it brings.</summary>
    void Training()
    {
        var trained = tables.HeroBase.SelectMany(static hero => hero.SkillList).Concat(tables.PlayerUltimateSkill.Select(static ultimate => ultimate.skillid));
        foreach (var skill in trained.Distinct().Select(tables.SkillBase.GetElement).OfType<ZOR_Data_SkillBase>())
        {
            if (!skill.DescripeFormula.SelectMany(Formulas.Operands).Contains("hero_skill_lv"))
                fault(skill, "DescripeFormula: players pay for its levels, and no number tells them what grows");
            else if (!skill.PassiveAttrs.IsEmpty && Bonuses(skill, 1).SequenceEqual(Bonuses(skill, 2)))
                fault(skill, "PassiveAttrs: heroes get whole numbers only, and these are the same at level 2 as at level 1");
        }

        static IEnumerable<float> Bonuses(ZOR_Data_SkillBase skill, int level) => skill.PassiveAttrs.Select(bonus =>
            MathF.Floor(FormulaStringFx.Get(bonus[(bonus.IndexOf(':') + 1)..]).GetData(new FormulaVariables { ["hero_skill_lv"] = level })));
    }

    void Tasks()
    {
        foreach (var task in tables.DailyTask.Where(static task => !Enum.IsDefined((EDailyTaskType)(task.ID % (int)EDailyTaskType.Weekly))))
            fault(task, $"Nobody could do this task, as {nameof(EDailyTaskType)} has nothing that counts for {task.ID}");
    }

    /// <summary>Tables that are walked by counting up: a missing id hides what follows it.</summary>
    void Sequences()
    {
        NoGaps(tables.ExpData, id => id == 1);
        NoGaps(tables.VIPData, id => id == 0);
        NoGaps(tables.RandomName, id => id == 1);
        NoGaps(tables.OnlineGift, id => id == 1);
        NoGaps(tables.Tower, id => id == 1);
        NoGaps(tables.MonthlyDailyCheck, id => id == 0);
        NoGaps(tables.ExchangeCost, id => id == 1);
        NoGaps(tables.SkillCostConfig, id => id == 1);
        NoGaps(tables.UltimateSkillCostConfig, id => id <= 1);
        NoGaps(tables.Story, id => id % 1000 == 0);
        NoGaps(tables.AnimationStory, id => id % 1000 == 0);
        NoGaps(tables.BattleGuide, id => id % 100 == 1);
        NoGaps(tables.HeroUpgrade, id => id % 100 <= 1);

        foreach (var row in tables.HeroUpgrade.Where(row => row.ID != row.HeroID * 100 + row.HeroQuality))
            fault(row, $"Class {row.HeroQuality} of hero {row.HeroID} has the id {row.HeroID * 100 + row.HeroQuality}");
    }

    void NoGaps(ZOR_Table_Base table, Func<int, bool> isFirst)
    {
        foreach (var row in ((IEnumerable<ZOR_Data_Base>)table).Where(row => !isFirst(row.ID) && !table.Contains(row.ID - 1)))
            fault(row, $"{row.Table.Name} {row.ID - 1} is missing before this row");
    }

    void Levels()
    {
        // Battles read one level more than the highest in use.
        var last = tables.ExpData.Count - 1;
        foreach (var level in tables.ExpData.Where(level => level.MaxHeroLevel > last))
            fault(level, $"Heroes of level {level.MaxHeroLevel} need ExpData up to {level.MaxHeroLevel + 1}");
        foreach (var monster in tables.PVEMonster.Where(monster => monster.HeroLevel > last))
            fault(monster, $"Level {monster.HeroLevel} needs ExpData up to {monster.HeroLevel + 1}");
        IEnumerable<(ZOR_Data_Base Row, int Level)> waiting =
        [
            .. tables.PVEMap.Select(static chapter => (chapter, chapter.OpenLevel)), .. tables.PVEWorldEvent.Select(static guest => (guest, guest.lvl)),
            .. tables.PVEStageFarm.Select(static farm => (farm, farm.difficulty)), .. tables.RandomShop.Select(static goods => (goods, goods.sellLevel)),
            .. tables.DailyTask.Select(static task => (task, task.validLevel)), .. tables.Building.Select(static building => (building, building.MinPlayerLevel)),
        ];
        foreach (var (row, level) in waiting.Where(row => row.Level > last && !TABLE.IsInvalid(row.Level)))
            fault(row, $"No captain reaches level {level}");
    }

    /// <summary>Attributes are worked out in the order of their rows, so that a formula sees only those before its own.</summary>
    void Attributes()
    {
        var later = tables.HeroAttrType.Select(attribute => ((HeroAttr)attribute.Id).ToString().ToLowerInvariant()).ToHashSet();
        foreach (var attribute in tables.HeroAttrType)
        {
            if (attribute.AttrName != "" && ZOR_Data_HeroBase.Schema.IndexOf(attribute.AttrName) < 0 && ZOR_Data_PVEMonster.Schema.IndexOf(attribute.AttrName) < 0
                && !Enum.TryParse<HeroAttr>(attribute.AttrName, out _))
                fault(attribute, $"{attribute.AttrName} is no attribute");

            foreach (var hero in tables.HeroBase)
            {
                if (Formulas.Operands(hero.GetText(attribute.AttrName) ?? "").FirstOrDefault(later.Contains) is { } unknown)
                    fault(hero, $"{attribute.AttrName}: {unknown} is worked out later");
            }

            later.Remove(((HeroAttr)attribute.Id).ToString().ToLowerInvariant());
        }
    }

    void Stages()
    {
        // The progress of all of them is kept under their ids in one place.
        var taken = new Dictionary<int, string>();
        foreach (var row in ((IEnumerable<ZOR_Data_Base>)[.. tables.PVEStage, .. tables.PVEStageFarm, .. tables.PVEStageFarmEndless, .. tables.SoulMine]))
        {
            if (!taken.TryAdd(row.ID, row.Table.Name))
                fault(row, $"{taken[row.ID]} has a stage with this id too");
        }

        foreach (var chapter in tables.PVEMap.Where(chapter => chapter.Type != (int)StageMapType.GuildStage && chapter.ID is < 100 or > 199))
            fault(chapter, "Chapters have ids from 100 to 199, or their rounds would meet");

        var mapped = tables.PVEStage.Where(static stage => stage.StageType > 0).ToList();
        foreach (var stage in mapped)
        {
            if (stage.DBattleTimes < 1)
                fault(stage, "DBattleTimes: without a battle a day nobody could go there");
            var first = Tier(stage.StageType) * TierStep + stage.ChapterI * 1000 + 100;
            if (stage.ID != first && (stage.ID < first || stage.ID >= first + 900 || !tables.PVEStage.Contains(stage.ID - 1)))
                fault(stage, $"Stages of chapter {stage.ChapterI} and type {(StageType)stage.StageType} count up from {first}");
        }

        foreach (var tier in mapped.GroupBy(stage => stage.StageType))
        {
            foreach (var end in tier.Where(stage => TABLE.IsInvalid(stage.NextStageId)).SkipLast(1))
                fault(end, "Only the very last stage of a type has no next one");
            foreach (var place in tier.Where(static stage => stage.StageGroup == Chapters.Closing).GroupBy(static stage => stage.StagePosition))
                foreach (var second in place.Skip(1))
                    fault(second, $"StagePosition: stage {place.First().ID} stands at place {place.Key} of the map already");
        }

        NoLoops(tables.PVEStage, stage => stage.NextStageId);
        NoLoops(tables.PVEStage, stage => stage.ParentStageID);
        NoLoops(tables.PVEStageFarm, stage => stage.ParentStageID);
        NoLoops(tables.SoulMine, stage => stage.ParentStageID);
        NoLoops(tables.NewPlayerGuide, step => step.NextGuideId);
        NoCages();

        static int Tier(int type) => type >= (int)StageType.ActivityExplore ? type - (int)StageType.ActivityExplore : (type - 1) % 3;
    }

    /// <summary>Whatever the guide blocks has to open again by what the player can do.</summary>
    void NoCages()
    {
        const int Tap = 1, FirstObject = 1000, Everything = 4, NothingBlocked = 5;
        foreach (var step in tables.NewPlayerGuide)
        {
            if (TABLE.IsInvalid(step.NextGuideId) || step.NextGuideId == -1 || tables.NewPlayerGuide.GetElement(step.NextGuideId) is not { } next)
                continue;
            var waitsForEvent = !TABLE.IsInvalid(next.EventId) && next.EventId > 0;
            if (step.MaskType == Everything && (TABLE.IsInvalid(step.WaitTime) || waitsForEvent))
                fault(step, "A step that blocks the whole screen needs a WaitTime, and the next one must not wait for anything");
            if (step.MaskType is > 0 and < Everything or > NothingBlocked && !string.IsNullOrEmpty(step.MaskParam)
                && next.EventId != Tap && next.EventId < FirstObject && next.EventId is not (12 or 13) && TABLE.IsInvalid(next.UIId))
                fault(step, "A step that blocks all but its target has to be followed by what a tap there brings: its event or the panel that opens");
        }

        foreach (var group in tables.NewPlayerGuide.Where(static step => step.isKeyStep == 1).GroupBy(static step => step.ID / 100))
            foreach (var step in group.Skip(1))
                fault(step, $"Group {group.Key} has a key step already, and a restart goes on behind the first");
    }

    void NoLoops<TRow>(Table<TRow> table, Func<TRow, int> next) where TRow : ZOR_Data_Base, ITableRow<TRow>
    {
        var done = new HashSet<int>();
        foreach (var start in table)
        {
            var path = new HashSet<int>();
            for (var row = start; row is not null && !done.Contains(row.ID); row = table.GetElement(next(row)))
            {
                if (path.Add(row.ID))
                    continue;
                fault(row, $"The way on from {row.Table.Name} {row.ID} leads back to it");
                break;
            }

            done.UnionWith(path);
        }
    }

    void OpeningHours<TRow>(Table<TRow> table, Func<TRow, (string Channel, string Open, string Duration, IEnumerable<int> Days)> window)
        where TRow : ZOR_Data_Base, ITableRow<TRow>
    {
        var starts = new HashSet<(string, int, TimeSpan)>();
        foreach (var row in table)
        {
            var (channel, open, duration, days) = window(row);
            if (!Enum.TryParse<Channel>(channel, out _))
                fault(row, $"There is no channel {channel}");
            if (!TimeSpan.TryParseExact(open, @"h\:m", CultureInfo.InvariantCulture, out var start) || duration.Split(':') is not [var hours, var minutes]
                || !uint.TryParse(hours, out _) || !uint.TryParse(minutes, out _))
                fault(row, "Times are written as hours:minutes");
            foreach (var day in days)
            {
                if (day is < 1 or > 7)
                    fault(row, $"Days go from 1 to 7, not {day}");
                if (!starts.Add((channel, day, start)))
                    fault(row, $"Two windows of {channel} open on day {day} at {open}");
            }
        }
    }

    /// <summary>Tables give names to parameters of the avatar, whose keys are shorter than names and may meet by chance.</summary>
    void Parameters()
    {
        var avatar = new AAvatarClient(new(new(tables), new(TimeProvider.System)));
        foreach (var item in tables.ItemParams)
            Check(item, item.ParamDBName);
        foreach (var payment in tables.Payment.Where(payment => payment.payType == (int)EPaymentType.GiftPackage))
            Check(payment, $"{ParamNameDefs.PayGiftPackagePre}{payment.id}");

        void Check(ZOR_Data_Base row, string name)
        {
            if (avatar.mParamSet.GetParam(name) is { } parameter && parameter.m_name != name)
                fault(row, $"Parameter {name} needs another name: it has the key of {parameter.m_name}");
        }
    }

    /// <summary>Without the way a value is written: dates differ between languages.</summary>
    [GeneratedRegex(@"\{\d+")]
    private static partial Regex Placeholder();

    /// <summary>Stands for the name of a hero in the running battle.</summary>
    [GeneratedRegex(@"^LocaHero\d+$")]
    private static partial Regex HeroOfBattle();
}
