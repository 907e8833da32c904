using Client.Modules;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>Islands offer two pairs of skills to begin a fight with: songs for friends (A) and mischief for the others (B).</summary>
static class StartSkills
{
    public static int[] SongsOf(int slot) => ExpeditionData.RowOf(slot) is { } row ? Usable(row.SkillBaseGroupA1, row.SkillBaseGroupA2) : [];

    public static int[] MischiefOf(int slot) => ExpeditionData.RowOf(slot) is { } row ? Usable(row.SkillBaseGroupB1, row.SkillBaseGroupB2) : [];

    /// <summary>Lets chance decide; 0 where there is nothing to choose.</summary>
    public static int Draw(int[] skills) => skills.Length == 2 ? skills[Random.Shared.Next(2)] : 0;

    /// <summary>Where the last choice is kept, for each weather.</summary>
    public static string KeyOf(string group) => (ExpeditionDifficulty)ExpeditionData.YuanZhengDifficulty + group;

    static int[] Usable(params int[] skills) => [.. skills.Where(static skill => skill > 0 && !TABLE.IsInvalid(skill))];
}

/// <summary>A pair of skills on the screen, of which one comes along.</summary>
sealed class SkillPair
{
    readonly UI_SkillGroupItem[] items;
    readonly string key;

    /// <param name="group">The choice is kept under this name.</param>
    public SkillPair(string group, params UI_SkillGroupItem[] items)
    {
        (this.items, key) = (items, StartSkills.KeyOf(group));
        foreach (var item in items)
            item.SetCallBack(Choose);
    }

    /// <summary>0 while there is nothing to choose.</summary>
    public int Chosen { get; private set; }

    public void Show(int[] skills)
    {
        foreach (var (place, item) in items.Index())
        {
            item.Node.Active = place < skills.Length;
            if (item.Node.Active)
                item.SetData(skills[place]);
        }

        int[] wishes = [Chosen, PlayerPrefsManager.GetAvatarInt(key, 0), .. skills];
        Choose(wishes.FirstOrDefault(skills.Contains));
    }

    /// <summary>A fight without anything to choose from leaves the last choice as it is.</summary>
    public void Keep()
    {
        if (Chosen > 0)
            PlayerPrefsManager.SetAvatarInt(key, Chosen);
    }

    void Choose(int skill)
    {
        Chosen = skill;
        foreach (var item in items)
            item.SetSelectState(item.Node.Active && item.skillId == skill);
    }
}
