/*
 * Prepares guild duels on two tabs: the order in which members fight, and the guilds to challenge.
 * Refresh asks for the list of the open page, and the answers fill the rows. Members carry their
 * place as BattleIndex, counted from 1, with 0 for those who wait; ShowMembers derives
 * battleSortList and the order of rows from it. Adding or removing a fighter waits for the server,
 * while a swap of neighbours is drawn at once and then sent. A challenge stores the rival first,
 * for the settlement panel to show later.
 */
using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Engine.Motion;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Social;

/// <summary>Guild against guild: who fights in which order, and against whom.</summary>
public sealed partial class UI_GuildChallengePanel : UIBase
{
    const int MostMembers = 100;

    /// <summary>Those who fight, in their order.</summary>
    readonly List<string> battleSortList = [];
    /// <summary>
    /// The last answer of the server. SetGuildBattleSort changes the places in it directly, until
    /// the next answer replaces it.
    /// </summary>
    List<GCGuildMateInfo> members = [];

    /// <summary>Opens with the choice of rivals, for those who have it.</summary>
    internal bool StartsWithRivals { get; set; }

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    static bool MayChallenge => Avatar.CurGuildPriority != (int)GuildPosition.Ordinary;

    /// <summary>
    /// How many may fight depends on the guild's bracket; without a guild bracket 0 is used.
    /// </summary>
    static int Places => ((EGuildBracket)(Avatar.myGuildInfo?.guildBracket ?? 0)).Fighters();

    public override void OnInit()
    {
        // StartsWithRivals must be set before this runs. The handlers are tied only below, so
        // choosing the tab here sends no request yet; Refresh does that.
        startBattleToggle.IsOn = StartsWithRivals && MayChallenge;
        foreach (var (tab, page, shown) in new (Toggle, Engine.Scene.Node, Action)[] { (warStrategyToogle, guildWarStrategyObject, AskForMembers), (startBattleToggle, startBattleObejct, AClientApis.OnGuildBattleList) })
        {
            page.Active = tab.IsOn;
            tab.Changed = isOn =>
            {
                page.Active = isOn;
                if (isOn)
                    shown();
            };
        }

        settingButton.Clicked = static () => GameCommon.OpenFormation(new(ForMationType.GuildBattle));
    }

    public override void OnShow()
    {
        base.OnShow();
        // A new formation changes both the player's own team and the heroes in their row of the
        // member list.
        Listen<SetForMationEvent>(_ =>
        {
            RefreshMation();
            AskForMembers();
        });
        Listen<GuildMateListEvent>(answer => ShowMembers(answer.lMateInfo));
        Listen<IncludeBattleEvent>(answer =>
        {
            if (answer.eResult != GCIncludeBattleResult.EResult.Success)
                GameCommon.Refuse(answer.eResult == GCIncludeBattleResult.EResult.BattleMateFull ? "Guild_ChallengeError" : "Guild_CrewChanged");
            // Asked for after a refusal as well, since the refusal may mean that the list is out
            // of date.
            AskForMembers();
        });
        Listen<GuildBattleOrderEvent>(static _ => AskForMembers());
        // The player's own guild can be among these. Its button gets the method that leads back to
        // the order of battle.
        Listen<GuildBattleListEvent>(answer => guildStartBattleItem.Fill(answer.lGuilds, (row, guild) => row.SetData(guild, ChangewarStrategyToogle)));
        // Renews the guild's data after a challenge; ShowColdTime reads the time of the last one
        // from there.
        Listen<GuildChallengeEvent>(static _ => AClientApis.OnGuildInfo(Avatar.CurGuildID));
    }

    public override void Refresh()
    {
        // The choice of rivals is only for those with a post. Others are put on the first tab,
        // also if they lose their post while the panel is in use.
        startBattleToggle.Node.Active = MayChallenge;
        if (!MayChallenge)
            warStrategyToogle.IsOn = true;
        RefreshMation();
        ShowColdTime();
        if (startBattleObejct.Active)
            AClientApis.OnGuildBattleList();
        else
            AskForMembers();
    }

    void ShowColdTime()
    {
        // A function and not a value, because the countdown has to read the time left again as it
        // runs. When it ends it calls ShowColdTime, which then finds nothing left and hides the
        // text with its parent.
        long Left() => Openings.GuildRest(Avatar.myGuildInfo?.GuildLastChallengeTime ?? 0, ApiDateTime.SecondsFromBegin());
        ChallengeCdText.Node.Parent!.Active = Left() > 0;
        if (Left() > 0)
            Countdown.Start(ChallengeCdText, Left, static time => GameCommon.Format("GuildChallenge_CdKey", time), ShowColdTime);
    }

    static void AskForMembers() => AClientApis.OnGuildMateList(1, MostMembers);

    void ChangewarStrategyToogle() => warStrategyToogle.IsOn = true;

    /// <summary>The player's own team for these duels; that of the campaign until one is set up.</summary>
    void RefreshMation()
    {
        if (!IsInitialization)
            return;
        var team = TeamOf(InitValueDefs.GuildMateHeroQueueType) is { Count: > 0 } own ? own : TeamOf(InitValueDefs.PveHeroQueueType);
        // Places beyond the team are hidden. A team with more heroes than places is drawn only as
        // far as the places go.
        for (var i = 0; i < heroList.Length; i++)
        {
            heroList[i].Node.Active = i < team.Count;
            if (i < team.Count)
                heroList[i].heroItem.SetData(team[i]);
        }
    }

    /// <summary>
    /// Heroes the player doesn't have come out as null and are dropped by OfType, so the team can
    /// be shorter than its queue: 5 ids with 1 unknown give 4 heroes. The order stays.
    /// </summary>
    static List<HeroInfoData> TeamOf(int queue) => [.. Avatar.OnGetHeroQueue(queue).Select(DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault).OfType<HeroInfoData>()];

    void ShowMembers(List<GCGuildMateInfo> all)
    {
        members = all;
        // Cleared and filled again in place, so the one list always follows the members just
        // drawn. Its count also tells the rows which fighter is the last.
        battleSortList.Clear();
        battleSortList.AddRange(members.Where(static member => member.BattleIndex > 0).OrderBy(static member => member.BattleIndex).Select(static member => member.avatarID));
        // Fighters come first, by their place, then those who wait, with the highest priority
        // number on top. With places running from 1 without gaps, the fighter at place n stands in
        // row n - 1, which SetGuildBattleSort relies on.
        guildLineupItem.Fill([.. members.OrderBy(static member => member.BattleIndex == 0).ThenBy(static member => member.BattleIndex).ThenByDescending(static member => member.priority)],
            (row, member) => row.SetData(member, battleSortList.Count, Include, SetGuildBattleSort));
    }

    void Include(GCGuildMateInfo member)
    {
        // The limit holds only for somebody coming in. With 3 places and 3 fighters, a fourth is
        // refused here, while a click on one of the three is still sent and frees a place.
        if (member.BattleIndex == 0 && battleSortList.Count >= Places)
            GameCommon.Refuse("Guild_ChallengeError");
        else
            AClientApis.OnIncludeBattle(member.avatarID, member.BattleIndex > 0);
    }

    /// <summary>Two neighbours change places at once; the server hears of it.</summary>
    /// <param name="way">-1 to fight earlier, 1 to fight later.</param>
    void SetGuildBattleSort(GCGuildMateInfo member, int way)
    {
        // From place 3 with a way of -1 the member goes to 2, and whoever had 2 gets 3.
        var (from, to) = (member.BattleIndex, member.BattleIndex + way);
        // Nobody at the new place ends the move. The pattern also turns down index 0: moving up
        // from 1 would otherwise trade places with a member who is waiting.
        if (members.Find(other => other.BattleIndex == to) is not { BattleIndex: > 0 } other)
            return;
        (member.BattleIndex, other.BattleIndex) = (to, from);
        // Has to come before the order is sent, because it rebuilds battleSortList from the places
        // just swapped.
        ShowMembers(members);
        AClientApis.OnGuildBattleOrder(battleSortList);
        var rows = guildLineupItem.Shown.ToList();
        // The rows already stand in the new order, so both begin shifted to where they came from.
        // If the row of place 3 lies at 200 and that of place 2 at 100, the distance is 100: the
        // member moving up starts at 100 and the neighbour at -100, and both glide to 0.
        var distance = rows[from - 1].Node.Position.Y - rows[to - 1].Node.Position.Y;
        rows[to - 1].Come(distance);
        rows[from - 1].Come(-distance);
    }
}

/// <summary>A member in the order of battle, or waiting for a place in it.</summary>
public sealed partial class UI_GuildChallengeItem : LayoutScript
{
    const float GlideSeconds = 0.2f;

    /// <summary>
    /// fighters is the number of members in the order of battle, needed to find the last place.
    /// </summary>
    public void SetData(GCGuildMateInfo member, int fighters, Action<GCGuildMateInfo> include, Action<GCGuildMateInfo, int> move)
    {
        heroitem.SetData(member.headImage, 1, member.avatarLevel, member.avatarName, 1, member.headImageBorder);
        (memberName.Text, guildPostion.Text) = (member.avatarName, GameCommon.GetGuildPosition(member.priority));
        heroPlace.Fill(member.lHeroInfos, static (place, hero) => place.heroItem.SetData(hero));

        var fights = member.BattleIndex > 0;
        // Without a post the row only informs: the selection can't be clicked and both arrows are
        // hidden. Otherwise the first of 4 fighters gets just reorderDown, the last just
        // reorderUp, and those who wait get neither.
        var hasSay = AClientApis.myAvatar!.CurGuildPriority != (int)GuildPosition.Ordinary;
        GameCommon.SetSprite(gameBackImage, fights ? "ui/card-ready" : "ui/card");
        order.Text = fights ? GameCommon.Count(member.BattleIndex) : "";
        (selectOn.Node.Active, selectoff.Node.Active) = (fights, !fights);
        selectOn.Interactable = selectoff.Interactable = hasSay;
        (reorderUp.Node.Active, reorderDown.Node.Active) = (hasSay && fights && member.BattleIndex > 1, hasSay && fights && member.BattleIndex < fighters);
        // Set with each filling, as the handlers hold on to the member they were made for.
        selectOn.Clicked = selectoff.Clicked = () => include(member);
        reorderUp.Clicked = () => move(member, -1);
        reorderDown.Clicked = () => move(member, 1);
    }

    /// <summary>Glides from another place of the list to its own.</summary>
    public void Come(float distance)
    {
        // A glide still running would go on moving the body against the new one. Only the body is
        // shifted; the row's own node keeps its place, so distances measured during a glide are
        // still right.
        Stage.Tweens.Kill(body);
        body.Position = new(0, distance, 0);
        body.MoveTo(Vector3.Zero, GlideSeconds);
    }
}

/// <summary>A guild that may be challenged.</summary>
public sealed partial class UI_GuildStartFightingItem : LayoutScript
{
    public void SetData(GCGuildInfo guild, Action setUp)
    {
        var isMyGuild = guild.guildID == AClientApis.myAvatar!.CurGuildID;
        (rankText.Text, battleValueText.Text) = (GameCommon.Count(guild.guildRank), GameCommon.Count(guild.guildFightPower));
        (guildName.Text, guildLevel.Text) = (guild.guildName, GameCommon.Format("Guild_Level", guild.guildLevel));
        GuildBadgeItem.Show(guildIcon, guild.guildSignID);
        heroPlace.Fill(guild.lQueue1Heroes, static (place, hero) => place.heroItem.SetData(hero));
        startBattleText.Text = LanguageManager.GetValue(isMyGuild ? "CommonSetUp" : "Guild_Fight");
        // The player's own guild can't be challenged from here; its button switches to the tab
        // with the order of battle.
        battleButton.Clicked = isMyGuild ? setUp : () => Challenge(guild);
    }

    /// <summary>
    /// Only the CEO gets through, although other posts see the list. A guild without heroes in its
    /// first queue is refused without a request.
    /// </summary>
    static void Challenge(GCGuildInfo guild)
    {
        if (AClientApis.myAvatar!.CurGuildPriority != (int)GuildPosition.CEO)
            GameCommon.Refuse("GuildStartBattleLevelTip");
        else if (guild.lQueue1Heroes.Count == 0)
            GameCommon.Refuse("GuildStartBattleErrorTargetNotSetQueue");
        else
        {
            // Stored before the request, because the settlement panel reads the rival's name,
            // badge and level from here after the duel.
            DataManager.Instance.pveStageData.LastguildBattleInfo = guild;
            AClientApis.OnGuildChallenge(guild.guildID, 1);
        }
    }
}
