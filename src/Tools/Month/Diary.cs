/*
 * Keeps the books of one run and prints them as a report. Hear turns each amount sent to the
 * captain into a gain or a loss, while EndDay compares the player with what earlier days had
 * reached and stores one line per day. Both change the state that Write reads, so Write belongs
 * after the last day. A day whose news is empty counts towards a standstill, so anything added to
 * the news in EndDay also changes what Write reports and returns.
 */
using System.Globalization;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Tools.Month;

/// <summary>What a month has brought: day by day what was reached, and where money and items went.</summary>
sealed class Diary(GameTables tables)
{
    /// <summary>Whoever finds nothing new for so many days stands still.</summary>
    const int Standstill = 2;

    /// <summary>
    /// Longer lists in the report are cut here, so they should be sorted with the most telling
    /// entries first.
    /// </summary>
    const int MostListed = 12;

    /// <summary>
    /// A key may occur more than once; the first row wins, where a plain ToDictionary would throw.
    /// </summary>
    readonly Dictionary<string, string> texts = tables.Language.GroupBy(static row => row.Key).ToDictionary(static rows => rows.Key, static rows => rows.First().English);
    readonly Dictionary<string, int> resources = tables.ItemParams.Where(static row => row.ParamDBName.Length > 0).ToDictionary(static row => row.ParamDBName, static row => row.ID);
    /// <summary>
    /// For each item, held equals gained minus spent. Everything starts at zero, so what the player
    /// owns at the beginning counts as gained.
    /// </summary>
    readonly Dictionary<int, long> held = [], gained = [], spent = [];
    /// <summary>
    /// `stages` holds the IDs of stages, farms and memories together, each added on the day it is
    /// first seen.
    /// </summary>
    readonly HashSet<int> stages = [], heroes = [];
    readonly List<(int Level, int Strength, string News, string Resisting)> days = [];
    (int Floor, EBracket Bracket, int Rank) best = (0, EBracket.Novel, int.MaxValue);
    /// <summary>
    /// A `storyDay` of 0 means that the story is not won. `trio` starts at the largest number so
    /// that any first place is an improvement.
    /// </summary>
    int storyDay, legs, trio = int.MaxValue;
    List<HeroInfo> team = [];

    /// <summary>Takes note of amounts as a client hears of them.</summary>
    public void Hear(PacketBase packet)
    {
        // Both kinds of packet carry the new total, not the change, which Note works out.
        if (packet is GCBagUpdateNotify bag)
            foreach (var item in bag.bags)
                Note(int.Parse(item.itemID, CultureInfo.InvariantCulture), item.itemCount);
        else if (packet is GCParamUpdateList values)
            foreach (var value in values.lParamList)
                if (resources.TryGetValue(ParamNameDefs.GetDef(value.paramHash), out var resource) && long.TryParse(value.paramValue, CultureInfo.InvariantCulture, out var amount))
                    Note(resource, amount);
    }

    /// <summary>
    /// Totals of 100, 70 and 90 in turn give 120 gained and 30 spent, with 90 held. An unchanged
    /// total leaves an entry of 0 in `spent`, so readers must test the value and not whether the
    /// key exists.
    /// </summary>
    void Note(int item, long amount)
    {
        var change = amount - held.GetValueOrDefault(item);
        held[item] = amount;
        if (change > 0)
            gained[item] = gained.GetValueOrDefault(item) + change;
        else
            spent[item] = spent.GetValueOrDefault(item) - change;
    }

    /// <param name="resisting">Where the captain could not win all stars.</param>
    public void EndDay(Player player, IEnumerable<int> resisting)
    {
        var avatar = player.Avatar;
        List<string> news = [];
        // stages.Add inside the filter both tests and records, so a stage is news only once and
        // the query must run only once. GroupBy keeps the order of the table, which makes Last the
        // furthest new stage in it.
        foreach (var round in tables.PVEStage.Where(stage => stage.StageType > 0 && player.Stages[stage.ID] is not null && stages.Add(stage.ID)).GroupBy(static stage => stage.StageType))
            news.Add($"{round.Count()} {Name(round.Key)} to {Chapters.NumberOf(round.Last())}");
        if (tables.PVEStageFarm.Count(farm => player.Stages[farm.ID] is not null && stages.Add(farm.ID)) is > 0 and var farms)
            news.Add($"{farms} farms");
        if (tables.SoulMine.Count(memory => player.Stages[memory.ID] is not null && stages.Add(memory.ID)) is > 0 and var memories)
            news.Add($"{memories} memories");
        // `legs` is the highest sum reported so far; a lower sum is no news and does not reset it.
        if (avatar.dDungeonDatas.Values.Sum(static voyage => voyage.stage) is var sailed && sailed > legs)
        {
            news.Add($"{sailed - legs} legs of a voyage");
            legs = sailed;
        }

        // The assignment inside the text records the new best while printing it.
        if (avatar.TowerFloor > best.Floor)
            news.Add($"floor {best.Floor = avatar.TowerFloor}");
        // The bracket counts first, then the rank, negated because a smaller one is better: within
        // a bracket, going from 50 to 40 compares -40 with -50 and is news.
        if (avatar.BracketRank > 0 && (avatar.Bracket, -avatar.BracketRank).CompareTo((best.Bracket, -best.Rank)) > 0)
        {
            (best.Bracket, best.Rank) = (avatar.Bracket, avatar.BracketRank);
            news.Add($"arena {(int)best.Bracket + 1}/{best.Rank}");
        }

        if (avatar.Arena3V3Rank > 0 && avatar.Arena3V3Rank < trio)
            news.Add($"place {trio = avatar.Arena3V3Rank} by threes");

        // The set starts empty, so the first day lists every hero the player has by then.
        if (player.Heroes.Keys.Where(heroes.Add).ToList() is { Count: > 0 } joined)
            news.Add(string.Join(" ", joined.Select(ItemName)));
        team = player.DescribeTeam();
        // Joining runs the query over `resisting` now. It must not be kept for later, because the
        // captain clears those places on the next day.
        days.Add((avatar.Level, team.Sum(static hero => hero.fightPower), string.Join(", ", news), string.Join(" ", resisting)));
        // Today is already in `days`, so Count is its number, starting from 1. The day is set once
        // and then stays.
        if (storyDay == 0 && tables.PVEStage.All(stage => stage.StageType != (int)StageType.Explore || stages.Contains(stage.ID)))
            storyDay = days.Count;
    }

    /// <returns>Whether the captain stood still.</returns>
    public bool Write(TextWriter output)
    {
        output.WriteLine("Day  Level  Strength  New");
        foreach (var (i, (level, strength, news, _)) in days.Index())
            output.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{i + 1,3} {level,6} {strength,9}  {news}"));

        var halts = new List<string>();
        // If days 2 to 4 bring nothing, one halt of length 3 is listed with the places that
        // resisted on day 2. The jump and the loop's own step together also pass day 5, which had
        // news or does not exist. A single empty day is not listed.
        for (var first = 0; first < days.Count; first++)
            if (days.Skip(first).TakeWhile(static day => day.News.Length == 0).Count() is >= Standstill and var length)
            {
                halts.Add($"day {first + 1} to {first + length}, at {days[first].Resisting}");
                first += length;
            }

        output.WriteLine($"Story:      {(storyDay > 0 ? $"won on day {storyDay}" : "not won")}");
        output.WriteLine($"Team:       {Join(team.Select(hero => $"{ItemName(hero.contentID)} (level {hero.level}, class {hero.quality}, {hero.star} stars, skills {hero.lSkills.Average(static skill => skill.skillLevel):0})"))}");
        output.WriteLine($"Standstill: {(halts.Count > 0 ? string.Join("; ", halts) : "none")}");
        // Items that do get spent, but of which more than half of all gained is still there: of
        // 1,000 gained, 600 held is listed and 500 is not. The largest share comes first.
        var left = gained.Where(item => held[item.Key] > 0 && spent.GetValueOrDefault(item.Key) > 0 && held[item.Key] * 2 > item.Value).OrderByDescending(item => held[item.Key] / (double)item.Value).ToList();
        output.WriteLine($"Flood:      {Join(left.Select(item => $"{ItemName(item.Key)} ({held[item.Key]:N0} of {item.Value:N0})"))}");
        // Scores are left out, since they would always look unused.
        output.WriteLine($"Never used: {Join(gained.Where(item => !IsScore(item.Key) && spent.GetValueOrDefault(item.Key) == 0).OrderByDescending(static item => item.Value).Select(item => $"{ItemName(item.Key)} ({item.Value:N0})"))}");
        return halts.Count > 0;
    }

    /// <summary>Whether it only tells how far somebody has come, and is never paid with.</summary>
    bool IsScore(int item) => item is InitValueDefs.ID_LoginTaskScore or InitValueDefs.ID_VIP_EXP || tables.DoubleTaskRewards.Any(step => step.NeedScoreType == item) && !tables.RandomShop.Any(goods => goods.costType == item);

    static string Join(IEnumerable<string> parts) => string.Join(", ", parts.Take(MostListed)) is { Length: > 0 } text ? text : "nothing";

    static string Name(int type) => Chapters.RoundOf(type) switch
    {
        StageType.Recruit => "of the second round",
        StageType.Nightmare => "of the third round",
        _ => type == (int)StageType.Explore ? "stages" : "of a tale",
    };

    /// <summary>
    /// The tables are asked in this order and the first with the ID gives the name; an ID in none
    /// of them is printed as a number.
    /// </summary>
    string ItemName(int id) => tables.HeroBase.GetElement(id) is { } hero ? Text(hero.NameKey)
        : tables.ItemParams.GetElement(id) is { } resource ? resource.ParamName
        : tables.ItemMaterial.GetElement(id) is { } material ? Text(material._Name)
        : tables.ItemEquipment.GetElement(id) is { } equipment ? Text(equipment._Name)
        : tables.ItemFragment.GetElement(id) is { } keepsake ? Text(keepsake._Name) : $"{id}";

    /// <summary>
    /// A key without a text is shown as it is.
    /// </summary>
    string Text(string key) => texts.GetValueOrDefault(key, key);
}
