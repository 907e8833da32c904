/*
 * Compares what table cells name with the asset index and hands each gap to the caller's fault
 * action, together with the row. Check goes through the rows in several ways: columns listed in
 * Paths get their first part put in front, other texts count if they look like a path, and columns
 * listed in Files must lead to one kind of file. CheckClips works across tables instead, from
 * those who cast a skill to the figure that has to play its clip.
 */
using Shared.Tables;

namespace Tools.Checks;

/// <summary>Finds cells that name pictures, figures, effects or sounds which do not exist.</summary>
static class TableAssets
{
    /// <summary>
    /// The slash at the end matters: Check takes a start that ends in one as a fixed folder, and
    /// any other as the name of a column.
    /// </summary>
    const string Voices = "Game/Sound/BattleSE/";

    /// <summary>Where the first part of a path stands: in a column of its own, or always the same.</summary>
    static readonly (string Table, string Start, string Column)[] Paths =
    [
        ("HeroBase", "SkinResourcePath", "SkinResource"), ("HeroBase", "HeadResourcePath", "HeadResource"),
        ("HeroBase", "BustResourcePath", "BustResource"), ("HeroBase", "FaceResourcePath", "FaceResource"), ("HeroBase", Voices, "SoundDeath"),
        ("HeroSkin", "SkinResourcePath", "SkinResource"),
        ("ItemEquipment", "_IconPath", "_Icon"), ("ItemMaterial", "_IconPath", "_Icon"), ("ItemFragment", "_iconPath", "_Icon"),
        ("SkillBase", "_Iconway", "SkillIcon"), ("SkillBase", Voices, "SkillSound"),
        ("SkillEffect", Voices, "FromSoundResource"), ("SkillEffect", Voices, "PassSoundResource"), ("SkillEffect", Voices, "ToSoundResource"),
        ("SkillBuff", "Game/UIAtlas/BuffIcon/", "Icon"), ("BuffDescribe", "Game/UIAtlas/BuffIcon/", "Icon"),
        ("PVEMap", "ImagePath", "Image"), ("Payment", "Game/UIAtlas/Final_Recharge/", "icon"),
        ("ExploreData", "Game/UIAtlas/CommonImage/", "mainlyResourceType"), ("Tower", "Game/UIAtlas/Final_TowerBackImage/", "WindowImage"),
        ("YuanZhengRewards", "Game/UIAtlas/Final_ExpeditionBackImage/", "IconName"),
    ];

    /// <summary>Columns that need one kind of file, and would show nothing with a picture of the same name.</summary>
    static readonly (string Table, string Column, string Ending)[] Files =
    [
        ("SkillEffect", "FromEffectResource", ".effect.json"), ("SkillEffect", "PassEffectResource", ".effect.json"),
        ("SkillEffect", "ToEffectResource", ".effect.json"), ("SkillBuff", "EffectResource", ".effect.json"),
        ("SceneList", "LevelName", ".scene.json"), ("HeroBase", "ModelResource", ".skeleton.json"),
    ];

    public static void Check(IEnumerable<ZOR_Table_Base> tables, AssetIndex assets, Action<ZOR_Data_Base, string> fault)
    {
        foreach (var table in tables)
        {
            var paths = Paths.Where(path => path.Table == table.Schema.Name).ToList();
            var files = Files.Where(file => file.Table == table.Schema.Name).ToList();
            foreach (var row in (IEnumerable<ZOR_Data_Base>)table)
            {
                // With "Game/UI/Heads" in HeadResourcePath and "a" in HeadResource,
                // "Game/UI/Heads/a" is needed. An empty name means that there is nothing to show
                // and is no fault.
                foreach (var (_, start, column) in paths)
                    foreach (var name in Texts(row, column).Where(name => name != ""))
                        Need(row, column, start.EndsWith('/') ? start + name : $"{row.GetText(start)}/{name}");
                // Finds whole paths in columns that nobody listed. IsPath wants a slash, no space
                // and a first folder that the package has, so ordinary texts are passed over.
                foreach (var column in table.Schema.Columns.Where(column => column.Type == CellType.String))
                    foreach (var path in Texts(row, column.Name).Where(assets.IsPath))
                        Need(row, column.Name, path);
                // Whoever greets also shouts in fights.
                if (row is ZOR_Data_HeroBase { BirthSound: { Length: > 0 } greeting })
                    Need(row, "BirthSound", $"{Voices}attack_{Path.GetFileName(greeting)}");
                // The index is asked for the path with its ending, as the path alone would also be
                // found for another kind of file. An empty cell needs nothing.
                foreach (var (_, column, ending) in files)
                    if (row.GetText(column) is { Length: > 0 } path && !assets.Has(path, ending))
                        fault(row, $"{column}: there is no {path}{ending}");
            }
        }

        // A file of any kind at the path is enough here.
        void Need(ZOR_Data_Base row, string column, string path)
        {
            if (!assets.Has(path))
                fault(row, $"{column}: there is no {path}");
        }
    }

    /// <summary>Finds skills with a clip that one of those who cast them does not have, and so would stand still.</summary>
    public static void CheckClips(GameTables tables, AssetIndex assets, Action<ZOR_Data_Base, string> fault)
    {
        // Pairs of hero and skill. Monsters and summoned fighters have no figure of their own
        // here: they bring the ID of a hero, whose ModelResource is used below.
        var casters = tables.HeroBase.SelectMany(hero => hero.AttackList.Concat(hero.SkillList), (hero, skill) => (Hero: hero.ID, Skill: skill))
            .Concat(tables.PVEMonster.SelectMany(monster => monster.SkillLevel, (monster, skill) => (Hero: monster.HeroId, Skill: skill.field1)))
            .Concat(tables.SkillSummon.SelectMany(summon => summon.SkillList, (summon, skill) => (Hero: summon.Heroid, Skill: skill.field1)));
        // Distinct comes after the hero has been replaced by its figure, so heroes who share a
        // figure and a skill give one fault. Unknown heroes, empty figures and skills without a
        // clip are passed over.
        foreach (var (figure, skill) in casters.Select(use => (tables.HeroBase.GetElement(use.Hero)?.ModelResource, use.Skill)).Distinct())
            if (figure is { Length: > 0 } && tables.SkillBase.GetElement(skill) is { ActionAnimation: { Length: > 0 } clip } row && !assets.HasClip(figure, clip))
                fault(row, $"ActionAnimation: {figure} has no clip {clip}");
    }

    /// <summary>
    /// A cell may hold one text or a list of them; numbers and null give nothing to check.
    /// </summary>
    static IEnumerable<string> Texts(ZOR_Data_Base row, string column) => row.GetValue(row.Table.IndexOf(column)) switch
    {
        string text => [text],
        IEnumerable<string> texts => texts,
        _ => [],
    };
}
