using System.Collections.Immutable;
using Engine.Ui.Layouts;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pvp;

/// <summary>What the places of a leaderboard are worth at the end of a season.</summary>
[Panel(UITYPE.UI_RealTimeReward, "Game/UI/RealTimeBattle/UI_RealTimeReward", Back = 2)]
public sealed partial class UI_RealTimeReward : UIBase
{
    public override void OnInit() => closeButton.Clicked = CloseUI;

    public void ShowRealTimeReward() => Show("ObjLanguageKey_-1082862", GameTables.Current.RealtimeBattleRankReward.Select(static row => (row.bracketName, row.rewards)));

    public void ShowArenaReward() => Show("ObjLanguageKey_-14849828", GameTables.Current.ArenaRankReward.Select(static row => (row.bracketName, row.rewards)));

    void Show(string title, IEnumerable<(string Section, ImmutableArray<Int2> Rewards)> sections)
    {
        rewardTitle.Text = LanguageManager.GetValue(title);
        rewardItemPrefab.Fill([.. sections.Index()], static (row, section) => row.SetData(section.Item.Section, section.Item.Rewards, section.Index));
    }
}

/// <summary>The rewards for some places of a leaderboard.</summary>
public sealed partial class UI_RealTimeRewardItem : LayoutScript
{
    /// <param name="index">Every other row has a darker ground.</param>
    public void SetData(string section, IReadOnlyList<Int2> rewards, int index)
    {
        breakNameText.Text = LanguageManager.GetValue(section);
        backImage.Node.Active = index % 2 == 0;
        item.Fill(rewards, static (cell, reward) => cell.SetData(reward.field1, reward.field2));
    }
}
