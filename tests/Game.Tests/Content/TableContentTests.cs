using Shared.Tables;
using Tools.Tables;
using Xunit;

namespace Game.Tests.Content;

public sealed class TableContentTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("tables").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    void Write(string file, params string[] lines)
    {
        var path = Path.Combine(folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllLines(path, lines.Select(line => string.Join('\t', line.Split('|', StringSplitOptions.TrimEntries)).Replace('¦', '|')));
    }

    IEnumerable<string> Faults() => TableContent.Check(folder)
        .Select(fault => $"{Path.GetFileNameWithoutExtension(fault.File)} {fault.Line}: {fault.Message}");

    [Fact]
    public void Compiled_tables_load_with_the_rows_that_people_wrote()
    {
        Write("tables/ExpData.tsv",
            "id | AvatarMaxExp | MaxHeroLevel | MaxEnergy | NewFunctionTitle",
            "int | int | int | int | string",
            "# The first levels are quick.",
            "1 | 20 | 5 | 60 | Open_Shop",
            "",
            "2..4 | {100*n} | {id+4} | 60 | Open_{id}¦Second_{n}");
        Write("texts/exp.tsv", "key | en | zh", "Open_Shop | The shop\\nopens | 商店开张");

        Assert.Empty(TableContent.Compile(folder, folder));
        Assert.Empty(TableContent.Compile(folder, Path.Combine(folder, "again")));

        var manager = new TableManager(name => File.OpenRead(Path.Combine(folder, "assets", name)));
        manager.Initialize(systemLanguage: 10);
        Assert.Equal(TableLoadState.Ready, manager.State);
        var levels = (ZOR_Table_ExpData)manager.mDataTables["ZOR_Table_ExpData"];
        Assert.Equal([(1, 20, 5, "Open_Shop"), (2, 100, 6, "Open_2"), (3, 200, 7, "Second_2"), (4, 300, 8, "Open_4")],
            levels.Select(level => (level.id, level.AvatarMaxExp, level.MaxHeroLevel, level.NewFunctionTitle)));
        Assert.True(TABLE.IsInvalid(levels.GetElement(1)!.GuildId));
        Assert.Equal(("Open_Shop", "The shop\nopens", "商店开张"),
            ((ZOR_Table_Language)manager.mDataTables["ZOR_Table_Language"]).Select(text => (text.Key, text.English, text.Chinese)).Single());

        Assert.All(Directory.GetFiles(Path.Combine(folder, "assets", "tables")), file =>
            Assert.Equal(File.ReadAllBytes(file), File.ReadAllBytes(file.Replace("assets", "again/assets"))));
    }

    [Fact]
    public void Cells_that_cannot_be_read_are_named_and_nothing_is_written()
    {
        Write("tables/Composite.tsv",
            "ID | Price | Speed | needItems",
            "int | float | int | arrayint2",
            "1 | cheap | | 100001:2",
            "2 | 5 | | 100001",
            "2 | 5 | | | 7",
            "5..3 | {id+} | | ");

        Assert.Equal(
            [
                "Composite 1: There is no column Speed",
                "Composite 2: Column Price is int, not float",
                "Composite 3: Price: \"cheap\" is no int",
                "Composite 4: needItems: \"100001\" is no int2",
                "Composite 5: 5 cells under 4 names",
                "Composite 5: Composite 2 is already on line 4",
                "Composite 6: 5..3 is no range of ids",
            ], Faults().Order(StringComparer.Ordinal));
        Assert.Equal(7, TableContent.Compile(folder, folder).Count);
        Assert.False(Directory.Exists(Path.Combine(folder, "assets")));
    }

    [Fact]
    public void Checks_find_what_does_not_fit_together()
    {
        Write("texts/a.tsv", "key | en | zh", "Stage | Pier {0} | {0}号码头", "Lost | {0} left | 剩余");
        Write("texts/b.tsv", "key | en | zh", "Stage | Pier | 码头", "Walk | Wharves are long | 长堤");
        Write("texts/glossary.txt", "en | zh | never", "pier | 码头 | wharf¦wharves");
        Write("tables/HeroBase.tsv", "Id | NameKey | SkillList | MaxHp | PhyAtk",
            "int | string | arrayint | string | string",
            "10001 | Stage | 7 | hero_lv*(10 | hero_lv*MaxHp+luck");
        Write("tables/HeroAttrType.tsv", "Id | AttrName", "int | string", "10 | PhyAtk", "7 | MaxHp");
        Write("tables/ExpData.tsv", "id | MaxHeroLevel", "int | int", "1 | 1", "2 | 9", "4 | 1");
        Write("tables/PVEMap.tsv", "ID", "int", "100", "200");
        Write("tables/PVEStage.tsv", "ID | ChapterI | StageType | NextStageId | ParentStageID | DBattleTimes | StageGroup | StagePosition",
            "int | int | int | int | int | int | int | int",
            "100100 | 100 | 1 | 100101 | | 1 | 2 | 1",
            "100101 | 100 | 1 | 100100 | | 0 | 2 | 1",
            "100103 | 100 | 1 | | 5 | 1 | 2 | 2");
        Write("tables/PVEStageFarm.tsv", "ID", "int", "100101");
        Write("tables/RealTimeOpenHours.tsv", "ID | Game_Channel | Server_Time_Open | OpenDuration | validTimes",
            "int | string | string | string | arrayint",
            "1 | AppleCHN | 18:00 | 2:00 | 1,2",
            "2 | AppleCHN | 18:00 | 1:00 | 2,8",
            "3 | Phone | six | 1:00 | ");
        Write("tables/ItemParams.tsv", "ID | ParamDBName", "int | string", "1001 | Gold", "10001 | Silver");
        Write("tables/PVEMonster.tsv", "ID | HeroLevel | EnableRandom | CombatSpeed", "int | int | int | string", "1 | 1 | 1 | 100");
        Write("tables/Tower.tsv", "ID | Level | CompletionConditions | ConditionsParameter", "int | int | int | string",
            "1 | 1 | 1 | 1:120,2:105,3:90",
            "2 | 1 | 1 | 1:90,2:105,3:120",
            "3 | 2 | 1 | 3:90");

        Assert.Equal(
            [
                "ExpData 4: Heroes of level 9 need ExpData up to 10",
                "ExpData 5: ExpData 3 is missing before this row",
                "HeroBase 3: AttackList needs a normal attack without cool-down, or triggered skills wait for ever",
                "HeroBase 3: MaxHp: Formula hero_lv*(10 has brackets without a partner",
                "HeroBase 3: PhyAtk: Formula hero_lv*MaxHp+luck uses the unknown luck",
                "HeroBase 3: PhyAtk: maxhp is worked out later",
                "HeroBase 3: SkillList: There is no SkillBase 7",
                "HeroBase 3: Without a CombatSpeed above 0 its skills never cool down",
                "ItemParams 4: ItemParams has ids from 1 to 9999",
                "PVEMap 4: Chapters have ids from 100 to 199, or their rounds would meet",
                "PVEStage 3: The way on from PVEStage 100100 leads back to it",
                "PVEStage 4: DBattleTimes: without a battle a day nobody could go there",
                "PVEStage 4: StagePosition: stage 100100 stands at place 1 of the map already",
                "PVEStage 5: ParentStageID: There is no PVEStage 5",
                "PVEStage 5: Stages of chapter 100 and type Explore count up from 100100",
                "PVEStageFarm 3: PVEStage has a stage with this id too",
                "RealTimeOpenHours 4: Days go from 1 to 7, not 8",
                "RealTimeOpenHours 4: Two windows of AppleCHN open on day 2 at 18:00",
                "RealTimeOpenHours 5: There is no channel Phone",
                "RealTimeOpenHours 5: Times are written as hours:minutes",
                "Tower 4: ConditionsParameter: stars rise and times fall, not 1:90,2:105,3:120",
                "Tower 5: ConditionsParameter: a floor without at least two conditions has no time limit",
                "Tower 5: No monster of level 2 may be drawn, so nobody waits there",
                "a 3: The languages of Lost have different places for values",
                "b 2: The key Stage is used twice",
                "b 3: For \"Wharves\" the glossary has: pier, 码头",
            ], Faults().Order(StringComparer.Ordinal));
    }

    [Fact]
    public void Checks_find_heroes_who_are_half_made()
    {
        Write("tables/HeroBase.tsv", "Id | Enable | HeroFragmentId | AttackList | CombatSpeed", "int | int | int | arrayint | string",
            "10001 | 1 | 300001 | 1 | 100",
            "10002 | 1 | 300001 | 1 | 100",
            "10003 | 1 | | 1 | 100",
            "10004 | | | 1 | 100");
        Write("tables/HeroUpgrade.tsv", "id | HeroID | HeroQuality", "int | int | int", "1000101..1000108 | 10001 | {n}", "1000201..1000207 | 10002 | {n}", "1000301..1000308 | 10003 | {n}");
        Write("tables/ItemFragment.tsv", "ID", "int", "300001");
        Write("tables/SkillBase.tsv", "Id | Type | ActionAnimation", "int | int | string", "1 | 0 | attack1");

        Assert.Equal(
            [
                "HeroBase 4: HeroFragmentId: this is the keepsake of hero 10001",
                "HeroBase 4: HeroUpgrade needs 1000201 to 1000208, the classes of this hero",
                "HeroBase 5: HeroFragmentId: a hero in play needs a keepsake",
            ], Faults().Order(StringComparer.Ordinal));
    }

    [Fact]
    public void Checks_find_what_the_game_would_pass_over_in_silence()
    {
        Write("texts/a.tsv", "key | en | zh", "Task | Wave | 挥手", "Task_Desc | Wave {0} times | 挥手{0}次");
        Write("tables/ExpData.tsv", "id", "int", "1..2");
        Write("tables/DailyTask.tsv", "ID | TaskName | desc | UIType", "int | string | string | int", "101 | Task | Task_Desc | 10", "99 | Task | Task_Decs | 9999");
        Write("tables/Story.tsv", "ID", "int", "1000");
        Write("tables/BattleGuide.tsv", "ID", "int", "201");
        Write("tables/SoulMine.tsv", "ID | StartStoryID | SuccessStoryID", "int | arrayint | arrayint", "1 | 0,1 | 1000");
        Write("tables/PVEStage.tsv", "ID | TutorialId", "int | int", "2 | 2", "3 | 201");
        Write("tables/SkillEffect.tsv", "Id | TargetType | SortRule", "int | int | int", "1 | 1 | 0", "2 | 1 | 99");

        Assert.Equal(
            [
                "DailyTask 4: Nobody could do this task, as EDailyTaskType has nothing that counts for 99",
                "DailyTask 4: UIType: There is no UITYPE 9999",
                "DailyTask 4: desc: There is no text Task_Decs",
                "PVEStage 4: TutorialId: There is no BattleGuide 201",
                "SkillEffect 4: SortRule: There is no SKILL_TARGET_SORT_TYPE 99",
                "SoulMine 3: SuccessStoryID: There is no Story 1000",
            ], Faults().Order(StringComparer.Ordinal));
    }

    [Fact]
    public void Checks_find_what_no_captain_comes_to()
    {
        Write("tables/ExpData.tsv", "id | MpMaxCount | MaxComBo", "int | int | int", "1 | 4 | 2", "2 | 5 | 3", "3 | 6 | 3");
        Write("tables/HeroBase.tsv", "Id | Enable | HeroFragmentId | AttackList | SkillList | CombatSpeed", "int | int | int | arrayint | arrayint | string", "10001 | 1 | 300001 | 1 | 1,2 | 100");
        Write("tables/HeroUpgrade.tsv", "id | HeroID | HeroQuality", "int | int | int", "1000101..1000108 | 10001 | {n}");
        Write("tables/ItemFragment.tsv", "ID", "int", "300001");
        Write("tables/SkillBase.tsv", "Id | Type | DescripeFormula | ConsumePoint | PassiveAttrs", "int | int | arraystring | float | arraystring", "1 | 0 | hero_skill_lv | | 1:hero_skill_lv", "2 | 4 | hero_skill_lv | 2 | 1:hero_skill_lv");
        Write("tables/DailyTask.tsv", "ID | validLevel", "int | int", "1 | 2", "2 | 3");

        Assert.Equal(
            [
                "DailyTask 4: No captain reaches level 3",
                "ExpData 4: MpMaxCount: a combo of 3 skills takes 5.7 points",
            ], Faults().Order(StringComparer.Ordinal));
    }

    [Fact]
    public void Checks_find_what_players_would_not_see_or_hear()
    {
        Write("tables/HeroBase.tsv", "Id | AttackList | SkillList | CombatSpeed", "int | arrayint | arrayint | string", "10001 | 1 | 2,3,4,5 | 100");
        Write("tables/SkillBase.tsv", "Id | Type | DescripeFormula | ActionAnimation | AnimationTime | EffectList | EffectDelay | PassiveAttrs",
            "int | int | arraystring | string | float | arrayint | arrayfloat | arraystring",
            "1 | 0 | | attack1 | 1.2 | 11 | 0.2 | ",
            "2 | 1 | 100+hero_skill_lv | attack | 1.2 | 11 | 0.2 | ",
            "3 | 4 | 150 | attack5 | 1.2 | 12 | 0.2 | ",
            "4 | 3 | 5+hero_skill_lv*0.1 | | 1.2 | | | 21:6,1001:5+hero_skill_lv*0.1",
            "5 | 3 | 500+hero_skill_lv*10 | | 1.2 | | | 21:6,1001:500+hero_skill_lv*10");
        Write("tables/SkillEffect.tsv", "Id | EffectType | TargetType | ScopeType | Damage1 | ToEffectResource | FixedToBuffID",
            "int | int | int | int | string | string | arrayint",
            "11 | 1 | 1 | 4 | PhyAtk*(1+hero_skill_lv*0.01) | Game/Effect/slash | ",
            "12 | 1 | 1 | 4 | | | 21");
        Write("tables/SkillBuff.tsv", "Id | DescriptionKey | GroupID | Icon | LimitActions | StateLimit | lifeTime | Shield | EffectResource",
            "int | string | int | arraystring | arrayint | arrayint | string | string | string",
            "21 | Why | 1 | stars | 3 | | 2 | | ",
            "22 | | 2 | | | 2 | 2 | | ",
            "23 | | 3 | | | 3 | 2 | | Game/Effect/here",
            "24 | | 4 | | | | 2 | MaxHp*0.1 | ");
        Write("texts/a.tsv", "key | en | zh", "Why | Stars | 星星");

        Assert.Equal(
            [
                "SkillBase 4: ActionAnimation is one of attack1, attack2, attack3, attack4, attack5, not \"attack\"",
                "SkillBase 5: An ultimate without a sound",
                "SkillBase 5: DescripeFormula: nothing that the skill does counts 150",
                "SkillBase 5: DescripeFormula: players pay for its levels, and no number tells them what grows",
                "SkillBase 6: PassiveAttrs: heroes get whole numbers only, and these are the same at level 2 as at level 1",
                "SkillBuff 3: BuffDescribe does not explain the sign stars",
                "SkillBuff 3: Nobody sees that its holder cannot move; name an EffectResource",
                "SkillBuff 4: Nobody sees that its holder fights for the other side; name an EffectResource",
                "SkillBuff 6: Nobody sees that its holder has a shield; name an EffectResource",
                "SkillEffect 4: Whoever it reaches shows nothing; name a ToEffectResource",
            ], Faults().Order(StringComparer.Ordinal));
    }
}
