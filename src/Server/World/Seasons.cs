using Server.Commands;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server.World;

/// <summary>Remembers how the boards stood when a day ended, and pays by mail for the last day of each week.</summary>
sealed class Seasons(GameWorld world)
{
    // After the boards of the ladder.
    const int Duels = 20, FirstDrawn = 100;
    const int LastArenaBoard = (int)Ladder.Highest;

    /// <summary>On the list of rewards each bracket begins so many places behind the next higher one.</summary>
    const int PlacesOfBracket = 10_000;

    int today = -1;

    /// <summary>Begins a new day on the boards. Before anything else is done on that day.</summary>
    public void Turn()
    {
        var day = world.Rules.Clock.DaysFromBegin();
        if (day == today)
            return;
        world.Store.Save(() =>
        {
            var last = world.Store.FindLastDay(Ladder.DuelBoard);
            if (last == day - 1 || last == day)
                return;
            world.Store.EndDay(day - 1, Ladder.DuelBoard);

            // Days that are still to come were ended by a clock that was ahead.
            if (last is null || last > day || GameClock.IsSameWeek((last.Value + 1L) * GameClock.DaySeconds, (long)day * GameClock.DaySeconds))
                return;
            world.Store.AwardPlaces(LastArenaBoard);
            world.Store.AwardHighest(Duels, ParamNameDefs.realtimeBracket, ParamNameDefs.realtimeScore);
            world.Store.AwardBoard(Ladder.DuelBoard, Duels);
            world.Ladder.ClearDuels();
        });
        today = day;
    }

    /// <summary>Pays for the places that a player had when the last week ended.</summary>
    public void Pay(Player player)
    {
        foreach (var (board, place) in world.Store.TakePrizes(player.Id))
            if (board == Duels)
                EndDuels(player, place);
            else if (player.Tables.ArenaRankReward.LastOrDefault(row => row.ID <= PlaceOf(board, place)) is { } row)
                MailCommands.Send(player, row.bracketName, "Mail_ArenaWeek", row.rewards);
    }

    /// <summary>Tells who was not on a board yesterday. Nobody is new on the first day.</summary>
    public void Mark(int board, IReadOnlyList<RankInfo> entries)
    {
        var day = world.Rules.Clock.DaysFromBegin();
        var hasPast = world.Store.HasPastPlaces(board, day);
        foreach (var entry in entries)
            entry.yesterdayRank = hasPast ? world.Store.FindPastPlace(board, day, entry.avatarID) : entry.rank;
    }

    /// <summary>The same for a board that was drawn up for today.</summary>
    public void Mark(ERankType drawn, IReadOnlyList<RankInfo> entries)
    {
        Mark(FirstDrawn + (int)drawn, entries);
        world.Store.SavePastPlaces(FirstDrawn + (int)drawn, world.Rules.Clock.DaysFromBegin(), entries.Select(entry => entry.avatarID));
    }

    static int PlaceOf(int bracket, int rank) => (LastArenaBoard - bracket) * PlacesOfBracket + Math.Min(rank, PlacesOfBracket);

    /// <summary>Everybody begins the new week a bracket lower and without stars.</summary>
    void EndDuels(Player player, int place)
    {
        var avatar = player.Avatar;
        if (player.Tables.RealtimeBattleRankReward.LastOrDefault(row => row.bracket == avatar.realtimeBracket && row.rankSectionLeft <= place) is { } row)
            MailCommands.Send(player, row.bracketName, "Mail_DuelWeek", row.rewards);
        (avatar.realtimeBracket, avatar.realtimeScore) = (Math.Max(avatar.realtimeBracket - 1, 0), 0);
        world.Ladder.Place(player);
    }
}
