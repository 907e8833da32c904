using Server.Commands;
using Shared.Net.Packets;

namespace Server.World;

/// <summary>Remembers how the boards stood when a day ended, and pays by mail for the last day of each week.</summary>
sealed class Seasons(GameWorld world)
{
    // After the boards of the ladder. Prizes of older worlds go by the first.
    const int Duels = 20, FirstDrawn = 100;

    /// <summary>Stands for all boards of a day. A server that ends before it is written writes them anew.</summary>
    const int LastWritten = -1;
    const int PlacesOfPart = 5000;
    const int LastArenaBoard = (int)Ladder.Highest;
    const int DaysOfWeek = 7;

    /// <summary>Whoever comes back after so many weeks is paid for all of them.</summary>
    const int WeeksPaid = 4;

    /// <summary>On the list of rewards each bracket begins so many places behind the next higher one.</summary>
    const int PlacesOfBracket = 10_000;

    /// <summary>Where everybody stood, by board and by the day before which that was.</summary>
    readonly Dictionary<(int Board, int Before), (int Day, string[] Members)?> past = [];

    /// <summary>What is still to be written of the last day. The boards of a large world take a while, so each command writes a part.</summary>
    readonly Queue<(int Board, int Day, string[] Members, int Part)> ended = [];
    bool isNewWeek;
    int today = -1;

    int Monday => MondayOf(today);

    /// <summary>Begins a new day on the boards. Before anything else is done on that day.</summary>
    public void Turn()
    {
        var day = world.Rules.Clock.DaysFromBegin();
        if (day != today)
            End(day);
        Write(PlacesOfPart);
    }

    void End(int day)
    {
        Write(int.MaxValue);
        foreach (var old in past.Keys.Where(key => !MondaysUntil(day).Contains(key.Before)).ToList())
            past.Remove(old);
        var last = world.Store.FindLastDay(LastWritten);
        if (last != day - 1 && last != day && world.Store.HasPlaces())
        {
            // Days that are still to come were ended by a clock that was ahead.
            isNewWeek = last < day && MondayOf(last.Value + 1) != MondayOf(day);

            // After a few days without anybody, the week has ended as well as yesterday.
            foreach (var end in isNewWeek ? new[] { MondayOf(day) - 1, day - 1 }.Distinct() : [day - 1])
                foreach (var board in world.Ladder.Boards)
                {
                    string[] members = [.. board.Members];
                    if (members.Length > 0)
                        past[(board.Board, end + 1)] = (end, members);
                    for (var part = 0; part * PlacesOfPart < members.Length; part++)
                        ended.Enqueue((board.Board, end, members, part));
                }

            ended.Enqueue((LastWritten, day - 1, [], 0));
        }

        today = day;

        // Nobody's request has to read how a large board stood.
        foreach (var board in world.Store.HasPlaces() ? world.Ladder.Boards : [])
            foreach (var before in MondaysUntil(today).Append(today))
                _ = Past(board.Board, before);
    }

    void Write(int most)
    {
        for (var written = 0; written < most && ended.TryPeek(out var next);)
        {
            var members = next.Members.AsSpan(next.Part * PlacesOfPart);
            members = members[..Math.Min(members.Length, PlacesOfPart)];
            written += members.Length;
            var text = string.Join('\n', members!);
            world.Store.Save(() =>
            {
                world.Store.SaveBoard(next.Board, next.Day, next.Part, text, since: Monday, weeks: WeeksPaid);
                if (next.Board == LastWritten && isNewWeek)
                    world.Ladder.ClearDuels();
            });
            ended.Dequeue();
        }
    }

    /// <summary>Pays for the places that a player had when the last weeks ended.</summary>
    public void Pay(Player player)
    {
        var places = world.Store.TakePrizes(player.Id);
        if (places.Count == 0)
            places = FindPlaces(player);
        foreach (var (board, place) in places)
            if (board == Duels)
                EndDuels(player, place);
            else if (world.Rules.Items.OnGetArenaRankRewards(PlaceOf(board, place)) is { } row)
                MailCommands.Send(player, row.bracketName, "Mail_ArenaWeek", row.rewards);
    }

    List<(int Board, int Place)> FindPlaces(Player player)
    {
        var (avatar, places) = (player.Avatar, new List<(int, int)>());

        // A clock that was ahead has paid for weeks that are still to come.
        var paid = avatar.LastPaidSeason < Monday ? avatar.LastPaidSeason : Monday - DaysOfWeek - 1;
        var duels = 0;
        foreach (var monday in MondaysUntil(today))
        {
            var week = paid;
            for (var board = 0; board <= LastArenaBoard; board++)
                if (Past(board, monday) is var (day, members) && day > paid)
                {
                    week = day;
                    if (Array.IndexOf(members, player.Id) is >= 0 and var place)
                        places.Add((board, place + 1));
                }

            if (duels == 0 && week > paid)
                duels = monday;
            paid = week;
        }

        if (duels == 0)
            return [];
        avatar.LastPaidSeason = paid;

        // Duels are paid for the week in which the player was last there. Below their highest bracket the place makes no difference.
        if (avatar.realtimeBracket > 0 || avatar.realtimeScore > 0)
        {
            var duellists = Past(Ladder.DuelBoard, duels)?.Members ?? [];
            places.Add((Duels, (Array.IndexOf(duellists, player.Id) is >= 0 and var place ? place : duellists.Length) + 1));
        }

        return places;
    }

    /// <summary>Tells who was not on a board yesterday. Nobody is new on the first day.</summary>
    public void Mark(int board, IReadOnlyList<RankInfo> entries)
    {
        if (Past(board, today) is not var (_, members))
        {
            foreach (var entry in entries)
                entry.yesterdayRank = entry.rank;
            return;
        }

        var (wanted, places) = (entries.Select(static entry => entry.avatarID).ToHashSet(), new Dictionary<string, int>());
        for (var place = 0; place < members.Length && places.Count < wanted.Count; place++)
            if (wanted.Contains(members[place]))
                places[members[place]] = place + 1;
        foreach (var entry in entries)
            entry.yesterdayRank = places.GetValueOrDefault(entry.avatarID);
    }

    /// <summary>The same for a board that was drawn up for today.</summary>
    public void Mark(ERankType drawn, IReadOnlyList<RankInfo> entries)
    {
        Mark(FirstDrawn + (int)drawn, entries);
        world.Store.SaveBoard(FirstDrawn + (int)drawn, today, part: 0, string.Join('\n', entries.Select(static entry => entry.avatarID)), since: today, weeks: 0);
    }

    (int Day, string[] Members)? Past(int board, int before)
    {
        if (!past.TryGetValue((board, before), out var known))
            past.Add((board, before), known = world.Store.FindBoard(board, before));
        return known;
    }

    static int MondayOf(int day) => day - day % DaysOfWeek;

    /// <summary>The ends of all weeks that may still have to be paid.</summary>
    static IEnumerable<int> MondaysUntil(int day) => Enumerable.Range(1 - WeeksPaid, WeeksPaid).Select(week => MondayOf(day) + week * DaysOfWeek);

    static int PlaceOf(int bracket, int rank) => (LastArenaBoard - bracket) * PlacesOfBracket + Math.Min(rank, PlacesOfBracket);

    /// <summary>Everybody begins the new week a bracket lower and without stars.</summary>
    void EndDuels(Player player, int place)
    {
        var avatar = player.Avatar;
        if (world.Rules.Items.OnGetRealtimeBattleRankReward(place, avatar.realtimeBracket) is { } row)
            MailCommands.Send(player, row.bracketName, "Mail_DuelWeek", row.rewards);
        (avatar.realtimeBracket, avatar.realtimeScore) = (Math.Max(avatar.realtimeBracket - 1, 0), 0);
        world.Ladder.Place(player);
    }
}
