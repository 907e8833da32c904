using Client.Modules;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>What was received, as lists and as a moment of joy.</summary>
public static partial class GameCommon
{
    static List<ItemInfo> celebrated = [];

    /// <summary>Shows the player what they have just received. What comes while the window is still open joins the rest.</summary>
    internal static void ShowAwards(IEnumerable<ItemInfo> items)
    {
        var windows = UIManager.Instance;
        var given = RewardsOf(items.Select(static item => Given(new(item.contentID, item.num))));
        celebrated = Sum(windows.IsOpen(UITYPE.UI_GetAward) ? [.. celebrated, .. given] : given);
        if (celebrated.Count > 0)
            windows.Open<UI_GetAwardProcessors>(static panel => panel.ShowPanel(celebrated));
    }

    /// <summary>A hero who was here already gives keepsakes instead.</summary>
    internal static Int2 Given(Int2 gift) => IsHaveHero(gift.field1) && !DataManager.Instance.heroTeamData.Strangers.Contains(gift.field1)
        && GameTables.Current.HeroBase.GetElement(gift.field1) is { } hero ? new(hero.HeroFragmentId, hero.HeroFragmentCount * gift.field2) : gift;

    /// <summary>The player has read what they have received. Heroes among it who are new step out.</summary>
    internal static void MeetHeroes() => MeetHeroes(celebrated.Select(static item => item.contentID));

    internal static void MeetHeroes(IEnumerable<int> received)
    {
        if (received.Where(DataManager.Instance.heroTeamData.Strangers.Remove).ToArray() is { Length: > 0 } heroes)
            ShowNewHero(heroes);
    }

    /// <summary>Rewards as tables hold them: experience and gold in columns of their own, then the items.</summary>
    internal static List<ItemInfo> RewardsOf(int exp, int gold, IEnumerable<Int2> items) =>
        Sum(RewardsOf([new(InitValueDefs.ID_EXP, exp), new(InitValueDefs.ID_GOLD, gold), .. items]));

    internal static List<ItemInfo> RewardsOf(IEnumerable<Int2> items) =>
        [.. items.Where(static item => item.field2 > 0 && !TABLE.IsInvalid(item.field2)).Select(static item => new ItemInfo { contentID = item.field1, num = item.field2 })];

    internal static List<ItemInfo> Sum(IEnumerable<ItemInfo> items) =>
        [.. items.GroupBy(static item => item.contentID).Select(static same => new ItemInfo { contentID = same.Key, num = same.Sum(static item => item.num) })];
}
