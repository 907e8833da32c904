/*
 * Finds shop goods, rank rewards, robots, rating changes and the images open to a VIP level. A
 * shop slot takes two steps: OnGetRandomGoods lists the candidates and OnGetOneRandomGoods can
 * pick one of them by weight. RankSection serves the arena and world boss rewards, while real-time
 * battle rewards mark their open ends in another way. Robots are indexed on first use and then
 * kept.
 */
using Shared.Util;

namespace Shared.Tables;

public partial class AItemDataManager
{
    /// <summary>
    /// Row id of the reward for rank -1. RankSection looks it up in whichever table it is given, so
    /// the arena and world boss tables each need this row, or unranked players get null.
    /// </summary>
    const int UnrankedRewards = 5001;

    readonly Lazy<Dictionary<(int Bracket, int Rank), ZOR_Data_BracketData>> bracketDatas =
        Index(tables.BracketData, robot => (robot.Bracket, robot.Rank));
    /// <summary>
    /// The table counts brackets in the opposite direction to the enum: 1 in the table becomes enum
    /// value 4, and 4 becomes 1.
    /// </summary>
    readonly Lazy<Dictionary<ERealtimeBattleBracket, IReadOnlyList<ZOR_Data_RealtimeBattleAI>>> realtimeBattleAIs =
        Group(tables.RealtimeBattleAI, ai => (ERealtimeBattleBracket)(5 - ai.Bracket));
    readonly Lazy<Dictionary<string, ZOR_Data_FriendBots>> bots = Index(tables.FriendBots, bot => bot.BotName);

    public IReadOnlyDictionary<ERealtimeBattleBracket, IReadOnlyList<ZOR_Data_RealtimeBattleAI>> dRealtimeBattleAIs => realtimeBattleAIs.Value;

    /// <summary>What may fill a slot of a shop. Goods made for that very slot come before goods for any slot.</summary>
    public IReadOnlyList<ZOR_Data_RandomShop> OnGetRandomGoods(
        int shopType, int sellPos, int avatarLevel, IReadOnlyCollection<int> lNeedIgnore)
    {
        var goods = tables.RandomShop
            .Where(row => row.shopType == shopType && row.sellLevel <= avatarLevel && !lNeedIgnore.Contains(row.id))
            .ToLookup(row => row.sellPos);
        // Position 0 holds the goods for any slot. The filter has run before this choice, so slot
        // 3 falls back to position 0 also when its own goods are all ignored or above the player's
        // level. A lookup gives an empty sequence for a missing position.
        return [.. sellPos != 0 && goods.Contains(sellPos) ? goods[sellPos] : goods[0]];
    }

    /// <summary>Picks by weight; goods of weight 0 are taken at once.</summary>
    public ZOR_Data_RandomShop? OnGetOneRandomGoods(IReadOnlyList<ZOR_Data_RandomShop> result)
    {
        if (result.Count == 0)
            return null;
        // This must come before the draw: a weight of 0 takes no share of the sum, so such a row
        // could not be reached below.
        if (result.FirstOrDefault(row => row.appearWeight == 0) is { } certain)
            return certain;

        // Each row takes its weight off the draw, and the one that brings it below 0 wins. With
        // weights 2, 3 and 5 the draw is 0 to 9; a 4 goes to 2, then to -1, so the second row is
        // picked.
        var rest = Random.Next(result.Sum(row => row.appearWeight));
        return result.First(row => (rest -= row.appearWeight) < 0);
    }

    /// <summary>
    /// A row with id 11 and rankSection 20 serves ranks 11 to 20; one with id 101 and rankSection 0
    /// serves every rank from 101 on.
    /// </summary>
    public ZOR_Data_ArenaRankReward? OnGetArenaRankRewards(int realRank) => RankSection(tables.ArenaRankReward, row => row.rankSection, realRank);

    public ZOR_Data_WorldBossRankReward? OnGetWorldBossRankRewards(int realRank) =>
        RankSection(tables.WorldBossRankReward, row => row.rankSection, realRank);

    /// <summary>
    /// Both ends belong to the section, and -1 leaves an end open.
    /// </summary>
    public ZOR_Data_RealtimeBattleRankReward? OnGetRealtimeBattleRankReward(int rank, int bracket) =>
        tables.RealtimeBattleRankReward.FirstOrDefault(row => row.bracket == bracket
            && (row.rankSectionLeft == -1 || row.rankSectionLeft <= rank)
            && (row.rankSectionRight == -1 || rank <= row.rankSectionRight));

    /// <summary>
    /// Rows of lower VIP levels count too, and the highest one reached wins: with rows for 0, 3 and
    /// 5, VIP 4 gets the row for 3.
    /// </summary>
    public ZOR_Data_MonthSubscriptionRewards? OnGetMonthSubscriptionRewards(int day, int vipLevel) =>
        tables.MonthSubscriptionRewards.Where(row => row.day == day && row.vipLevel <= vipLevel).MaxBy(row => row.vipLevel);

    public ZOR_Data_YuanZhengRewards? OnGetYuanzhengReward(int difficulty, int slot) =>
        tables.YuanZhengRewards.FirstOrDefault(row => row.Difficulty == difficulty && row.Slot == slot);

    public ZOR_Data_YuanZhengDice? OnGetRandomYuanZhengDice(int difficulty)
    {
        // The row id travels in arg, so that the drawn object leads back to its row.
        List<RandomObject> faces = [.. tables.YuanZhengDice
            .Where(face => face.Difficulty == difficulty)
            .Select(face => new RandomObject { Weight = face.Weight, arg = face.ID })];
        return faces.Count == 0 ? null : tables.YuanZhengDice.GetElement(ApiRandom.RandomOne(faces, Random).arg);
    }

    /// <summary>How a real-time battle changes the rating.</summary>
    public int OnGetELOScore(int rank1, int rank2, bool bWin)
    {
        const int UnratedStep = 13;
        const int Factor = 15;

        // Takes the last step not above the rating difference, which needs rows in ascending
        // ELODif: with steps 0, 50 and 100, a difference of 70 uses step 50. A rank of 0 on either
        // side means unrated and uses the fixed row.
        var expected = rank1 != 0 && rank2 != 0
            ? tables.RealtimeELOScore.TakeWhile(step => step.ELODif <= Math.Abs(rank1 - rank2)).LastOrDefault()?.score ?? 0
            : tables.RealtimeELOScore.GetElement(UnratedStep)?.score
                ?? throw new KeyNotFoundException($"RealtimeELOScore lacks row {UnratedStep}, the step of unrated players");
        // Ceiling rounds towards the player's gain: with 0.5 expected, a win gives 7.5, so 8, and
        // a defeat -7.5, so -7.
        return (int)MathF.Ceiling(((bWin ? 1 : 0) - expected) * Factor);
    }

    public ZOR_Data_BracketData? OnGetBracketData(EBracket eBracket, int rank) =>
        bracketDatas.Value.GetValueOrDefault(((int)eBracket, rank));

    public ZOR_Data_BracketDefendReward? GetBracketDefendData(EBracket eBracket) =>
        tables.BracketDefendReward.FirstOrDefault(row => row.Bracket == (int)eBracket);

    public ZOR_Data_RealtimeBattleAI? OnGetRandomRealtimeBattleAI(ERealtimeBattleBracket ebrakcet) =>
        Pick(dRealtimeBattleAIs.GetValueOrDefault(ebrakcet, []));

    public IReadOnlyDictionary<string, ZOR_Data_FriendBots> OnGetAllFriendBots() => bots.Value;

    public ZOR_Data_FriendBots? OnGetRandomFriendBot() => Pick([.. tables.FriendBots]);

    /// <summary>Whether the image is free to use, not reserved for a higher VIP level.</summary>
    public bool OnCheckHeadImage(int vipLevel, string sHeadImage) =>
        !tables.VIPData.Any(vip => vip.id > vipLevel && vip.IconPack.Contains(sHeadImage, StringComparer.OrdinalIgnoreCase));

    /// <summary>
    /// A frame in no pack is free to all. One in the packs of VIP 3 and 5 is refused up to level 4,
    /// because any higher row that lists it reserves it.
    /// </summary>
    public bool OnCheckHeadFrame(int vipLevel, string sHeadFrame) =>
        !tables.VIPData.Any(vip => vip.id > vipLevel && vip.FramePack.Contains(sHeadFrame, StringComparer.OrdinalIgnoreCase));

    /// <summary>The id is the first rank of a section; a section below 1 has no last one. Rank -1 is unranked.</summary>
    static TRow? RankSection<TRow>(Table<TRow> rows, Func<TRow, int> last, int rank) where TRow : ZOR_Data_Base, ITableRow<TRow> => rank == -1
        ? rows.GetElement(UnrankedRewards)
        : rows.FirstOrDefault(row => row.ID <= rank && (last(row) >= rank || last(row) < 1));
}
