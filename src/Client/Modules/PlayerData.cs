using Shared.Tables;

namespace Client.Modules;

public enum RealTimePatternType { RealUsers = 1, QuickMatching = 2 }

/// <summary>What is known of the player beside the avatar's parameters.</summary>
public sealed class PlayerData
{
    /// <summary>The guest of these two weeks, whom everybody may try; -1 until the server has told.</summary>
    public int monthHeroid { get; set; } = -1;

    /// <summary>Against whom the player wants to fight at once.</summary>
    public RealTimePatternType patternType { get; set; } = RealTimePatternType.RealUsers;

    /// <summary>Levels of the player's own skills.</summary>
    public Dictionary<int, int> ultimateSkilllist { get; } = [];

    /// <summary>Seconds until the player may chat again during a match, and how long that takes each time.</summary>
    public float realTimeChatTime { get; set; }
    public float realTimeChatMaxTime { get; set; } = 10;

    public void UpdateUltimateSkill(int skill, int level) => ultimateSkilllist[skill] = level;

    /// <summary>Some of them need no unlocking.</summary>
    public bool IsUnlockSkill(int id) =>
        GameTables.Current.PlayerUltimateSkill.GetElement(id) is { } row && (row.UnlockAmount < 1 || ultimateSkilllist.ContainsKey(row.skillid));

    public int GetUltimateSkillLevel(int skill) => ultimateSkilllist.GetValueOrDefault(skill, 1);
}
