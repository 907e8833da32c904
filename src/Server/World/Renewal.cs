using Server.Commands;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server.World;

/// <summary>What time brings back: energy and points bit by bit, counts at midnight, on Mondays and on the first of a month.</summary>
static class Renewal
{
    const int EnergySeconds = (int)InitValueDefs.cRestoreEnergySeconds;

    static readonly string[] Daily = [.. AAvatarCommon.Daily, .. Enumerable.Range(1, 4).Select(farm => $"{ParamNameDefs.DailyFarmRewardCountPre}{farm}")];

    // When something was done last.
    static readonly string[] Moments =
    [
        ParamNameDefs.ArenaDailyChallengeColdEndTime, ParamNameDefs.LastChangeNameTime, ParamNameDefs.OnlineGiftStartTime, ParamNameDefs.LastQuitGuildTime,
        ParamNameDefs.LastWorldEventTime, ParamNameDefs.CreateTime, ParamNameDefs.CreateDay,
        .. Shelves.Drawn.Select(AAvatarCommon.GetRandomShopStartTimeParamName), .. InitValueDefs.NeedReceiptPayments.Select(card => $"{ParamNameDefs.PayCouponReceivePre}{card}"),
    ];

    // What items lend for a while; the end stands under the name with a "t" behind it.
    static readonly string[] Boosts = [ParamNameDefs.TempVIP, ParamNameDefs.MultiExp, ParamNameDefs.MultiGold, ParamNameDefs.MultiDrop];

    /// <summary>Does what is due since the last call, however long ago that was.</summary>
    public static void CatchUp(Player player)
    {
        var avatar = player.Avatar;
        ComeBack(player);
        Restore(avatar, ParamNameDefs.Energy, avatar.MaxEnergy, ParamNameDefs.RestoreEnergyTime, EnergySeconds);
        Restore(avatar, ParamNameDefs.SkillPoint, avatar.MaxSkillPoint, ParamNameDefs.SkillPointLastTime, InitValueDefs.cGainSkillPointSeconds);
        Restore(avatar, ParamNameDefs.ChatPoint, avatar.MaxChatPoint, ParamNameDefs.ChatPointLastTime, InitValueDefs.cGainChatPointSeconds);
        Restore(avatar, ParamNameDefs.ExplorePoint, avatar.MaxExplorePoint, ParamNameDefs.RestoreExplorePointTime, InitValueDefs.cRestoreExplorePointSeconds);

        foreach (var name in Boosts.Where(name => avatar.GetIntParamValue(name) != 0 && avatar.GetInt64ParamValue($"{name}t") < avatar.Rules.Now))
            avatar.SetParamValue(name, 0, false);

        player.RenewEvents();
        PresentCommands.Renew(avatar.Rules, player);
        Shelves.Fill(player);
        if (avatar.Rules.Clock.IsNewDaySince(avatar.ZeroRefreshTime))
            TurnPage(player);
        Celebrate(player);
    }

    static void TurnPage(Player player)
    {
        var avatar = player.Avatar;
        var clock = avatar.Rules.Clock;
        var last = avatar.ZeroRefreshTime;
        avatar.SetParamValue(ParamNameDefs.ZeroRefreshTime, avatar.Rules.Now, false);
        StartDay(player);

        // Friends give once a day, so each day makes room for the gifts of as many as one may have.
        var days = Math.Max(clock.DaysFromBegin() - (int)(last / InitValueDefs.OneDaySeconds), 1);
        avatar.SetParamValue(ParamNameDefs.FriendGiftsTaken, Math.Max(avatar.GetIntParamValue(ParamNameDefs.FriendGiftsTaken) - days * avatar.vipData.friendCount, 0), false);

        if (!avatar.IsFestivalOn || !clock.IsSameMonth(last))
            TaskCommands.CloseFestival(player);
        if (!clock.IsSameWeek(last))
            StartWeek(player);
        if (!clock.IsSameMonth(last))
            StartMonth(player);
        player.OpenTasks();
        Purchases.BringCards(player);
        player.RemindOfDay();
        PresentCommands.CloseFirstWeek(avatar.Rules, player);
    }

    /// <summary>A festival brings its guest, and news of it once.</summary>
    static void Celebrate(Player player)
    {
        const int news = (int)ETriggers.MonthlyThirdMonday;
        var avatar = player.Avatar;
        var now = avatar.Rules.Clock.Now;
        var guest = avatar.IsFestivalOn ? Festivals.Guest(player.Tables, now) : 0;
        if (guest == 0)
            player.Reminders.Remove(news);
        else if (player.Once(ParamNameDefs.Activities, Festivals.Activity))
            player.Remind(news);
        if (avatar.ServerCouponHeroID != guest)
            (avatar.ServerCouponHeroID, avatar.ServerCouponEndTime) = (guest, (int)GameClock.SecondsFromBegin(Festivals.Ends(now)));
    }

    /// <summary>What was done while the clock was ahead was done now; nobody has to wait until the clock is there again.</summary>
    static void ComeBack(Player player)
    {
        var (avatar, now) = (player.Avatar, player.Avatar.Rules.Now);
        foreach (var name in Moments)
            if (avatar.GetInt64ParamValue(name) > now)
                avatar.SetParamValue(name, name == ParamNameDefs.CreateDay ? now - now % InitValueDefs.OneDaySeconds : now, false);
        player.LobbyOpens = Math.Min(player.LobbyOpens, now + avatar.vipData.realtimeChatColdSeconds);
        Mend(player.WorldEvents, static record => record.StartTime, (record, time) => record.StartTime = time);
        Mend(player.Explored, static record => record.startTime, (record, time) => record.startTime = time);
        Mend(player.SoulMines, static record => record.startTime, (record, time) => record.startTime = time);

        void Mend<T>(Records<T> records, Func<T, long> time, Action<T, long> change) where T : PacketBase, new()
        {
            foreach (var record in records.All.Where(record => time(record) > now).ToList())
            {
                change(record, now);
                records.Put(record);
            }
        }
    }

    static void StartDay(Player player)
    {
        Clear(player.Avatar, Daily);
        ClearTasks(player, 0);
        DrawConditions(player.Avatar);
        foreach (var stage in player.Stages.All.Where(stage => stage.completeCount != 0 || stage.boughtCount != 0).ToList())
        {
            (stage.completeCount, stage.boughtCount) = (0, 0);
            player.Stages.Put(stage);
        }
    }

    /// <summary>
    /// What line-ups are tried with today, one condition of each of four groups: the same for everybody until they draw again, which
    /// brings a group that was missing.
    /// </summary>
    public static void DrawConditions(AAvatarCommon avatar)
    {
        const int groups = 4;
        var rows = avatar.Rules.Tables.ConditionFilters.ToArray();
        new Random(avatar.Rules.Clock.DaysFromBegin() + avatar.DailyRefreshConditionIDsCount * 1000).Shuffle(rows);
        var known = avatar.DailyRefreshConditionIDsCount > 0 ? avatar.ConditionsOfToday.Select(static row => row.GroupID).ToHashSet() : [];
        avatar.SetParamValue(ParamNameDefs.ConditionIDs, PackedText.Join(rows.DistinctBy(row => row.GroupID).OrderBy(row => known.Contains(row.GroupID)).Take(groups).Select(row => row.ID)), false);
    }

    static void StartWeek(Player player)
    {
        Clear(player.Avatar, AAvatarCommon.Weekly);
        ClearTasks(player, 1);
    }

    static void StartMonth(Player player)
    {
        var avatar = player.Avatar;
        var today = avatar.Rules.Clock.Now.Date;
        PresentCommands.CloseMonth(player);
        Clear(avatar, AAvatarCommon.Monthly);
        avatar.OnResetDoubleTaskParams();
        ForgetFestival(player);
        avatar.MonthlyDoubleTaskResetDay = avatar.Rules.Clock.DaysFromBegin() + DateTime.DaysInMonth(today.Year, today.Month) - today.Day + 1;
    }

    /// <summary>Its tale begins anew each time.</summary>
    static void ForgetFestival(Player player)
    {
        foreach (var chapter in player.Tables.PVEMap.Where(static chapter => chapter.Type == (int)StageMapType.ActivityStage))
        {
            foreach (var stage in player.Tables.PVEStage.Where(stage => stage.ChapterI == chapter.ID))
            {
                player.Stages.Remove(stage.ID);
                if (player.Battles[(int)BattleMode.Stage]?.id == stage.ID)
                    player.Battles.Remove((int)BattleMode.Stage);
            }

            foreach (var chest in player.Tables.PVEStarRewards.Where(chest => chest.ChapterId == chapter.ID))
                player.StarRewards.Remove(chest.ID);
        }
    }

    static void Clear(AAvatarCommon avatar, IEnumerable<string> names)
    {
        foreach (var parameter in names.Select(avatar.mParamSet.GetParam).OfType<CParamBase>().Where(parameter => parameter.HasValue))
            avatar.SetParamValue(parameter.m_name, parameter.m_type == EParamType.ParamType_String ? "" : 0, false);
    }

    /// <summary>Their records go; open tasks get new ones.</summary>
    static void ClearTasks(Player player, int type)
    {
        foreach (var task in player.DailyTasks.All.Where(task => (player.Tables.DailyTask.GetElement(task.dailyTaskID)?.TaskType ?? type) == type).ToList())
            player.DailyTasks.Remove(task.dailyTaskID);
    }

    /// <summary>One point each so many seconds up to a limit, from the moment at which it was first missing.</summary>
    static void Restore(AAvatarCommon avatar, string name, int limit, string since, int seconds)
    {
        var (points, start, now) = (avatar.GetIntParamValue(name), avatar.GetInt64ParamValue(since), avatar.Rules.Now);
        if (points >= limit)
            start = 0;
        else if (start <= 0 || start > now)
            start = now;
        else if ((now - start) / seconds is > 0 and var restored)
        {
            start += restored * seconds;
            avatar.SetParamValue(name, (int)Math.Min(points + restored, limit), false);
        }

        avatar.SetParamValue(since, start, false);
    }
}
