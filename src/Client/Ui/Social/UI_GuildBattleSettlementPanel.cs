/*
 * Shows the outcome of a guild duel, with one row for each fight and both guilds above. SetData
 * must come before the panel is drawn; it stores the results and whether the duel was just fought
 * or is seen again, and logs only the first kind. Refresh works out the player's side and fills
 * the rows, which can open a fight's figures or play it again. A replay gets ComeBack, which opens
 * the panel anew with the same results.
 */
using System.Globalization;
using Client.Api;
using Client.Battle.Flow;
using Client.Battle.Modes;
using Client.Battle.Results;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Battle;
using Shared.Net.Packets;

namespace Client.Ui.Social;

/// <summary>Guild against guild, fight by fight: who was left standing.</summary>
[Panel(UITYPE.UI_GuildBattleSettlement, "Game/UI/TradeUnion/UI_GuildBattleSettlement")]
public sealed partial class UI_GuildBattleSettlementPanel : UIBase
{
    const int Fought = 1, SeenAgain = 2;

    List<GCPVPBattleResult> battleResults = [];
    int kind;

    /// <param name="type">1 after a duel, 2 for one that is seen again.</param>
    public void SetData(List<GCPVPBattleResult> results, int type)
    {
        (battleResults, kind) = (results, type);
        // Only a duel just fought is logged, and only for a player with a guild. The fields are
        // already set, so the panel works either way.
        if (type != Fought || AClientApis.myAvatar?.myGuildInfo is not { } own)
            return;
        var last = results.LastOrDefault();
        // Counts those alive in the team that won the last fight. The fallback to an empty list
        // belongs to side A's branch alone: side B is chosen only if there is a last fight.
        // Without results the count is 0.
        var survivors = (last?.winSide == (int)BATTLE_SIDE.B ? last.finalTeamB : last?.finalTeamA ?? []).Count(static hero => hero.lastHp > 0);
        FaceBookAnalyticsaManager.LogGuild_BattleEvent(own.guildID, own.guildBracket, own.guildRank, last?.winSide != (int)BATTLE_SIDE.B, survivors);
    }

    public override void OnInit() => closebutton.Clicked = CloseUI;

    public override void Refresh()
    {
        // OwnSide compares the stored outcome with the fights. If side A won 3 of 5, then 6 > 5
        // and A has won the duel; if the history still says lost, the player was on side B. A duel
        // just fought is seen from side A.
        guildBattleItemPrefab.Fill(battleResults, (row, result) => row.SetData(result, OwnSide, ComeBack));
        var data = DataManager.Instance.pveStageData;
        if (AClientApis.myAvatar?.myGuildInfo is not { } own)
            return;
        GuildBadgeItem.Show(myGuildIcon, own.guildSignID);
        (myGuildName.Text, myGuildLevel.Text) = (own.guildName, GameCommon.Count(own.guildLevel));
        // The rival comes from the history for a replay, and from the guild stored at the
        // challenge for a duel just fought. If that is missing, the rival's fields stay as they
        // are.
        if (kind == SeenAgain && data.lastGuildChallengeHistory is { } old)
            ShowOther(old.guildName, old.guildSignID, old.guildLevel);
        if (kind == Fought && data.LastguildBattleInfo is { } rival)
            ShowOther(rival.guildName, rival.guildSignID, rival.guildLevel);
    }

    /// <summary>Whoever has watched one fight finds the others again.</summary>
    void ComeBack()
    {
        var (results, type) = (battleResults, kind);
        // Sets the fields directly, since SetData would log a duel just fought a second time.
        UIManager.Instance.Open<UI_GuildBattleSettlementPanel>(panel => (panel.battleResults, panel.kind) = (results, type));
    }

    /// <summary>Whoever challenges fights on side A. Only who was challenged sees a duel lost that this side has won.</summary>
    BATTLE_SIDE OwnSide => kind == SeenAgain && DataManager.Instance.pveStageData.lastGuildChallengeHistory is { } old
        && old.win != battleResults.Count(static result => result.winSide == (int)BATTLE_SIDE.A) * 2 > battleResults.Count ? BATTLE_SIDE.B : BATTLE_SIDE.A;

    void ShowOther(string name, int badge, int level)
    {
        GuildBadgeItem.Show(enemyGuildIcon, badge);
        (enemyGuildName.Text, enemyGuildLevel.Text) = (name, GameCommon.Count(level));
    }
}

/// <summary>One fight of a duel.</summary>
public sealed partial class UI_GuildBattleItem : LayoutScript
{
    /// <summary>
    /// The paramHash of the entry in lParams that Show divides the remaining health by.
    /// </summary>
    const int Health = 7;

    public void SetData(GCPVPBattleResult result, BATTLE_SIDE side, Action comeBack)
    {
        // Puts the player's team first, whichever side it fought on. The cards follow the teams
        // after the fight and look up their heroes in the teams before it.
        var (own, other) = result.ByOwner(side);
        myHeroPlace.Fill(own.After, (place, hero) => Show(place.heroItem, hero, own.Before));
        enemyHeroPlace.Fill(other.After, (place, hero) => Show(place.heroItem, hero, other.Before));
        playbackButton.Clicked = () => SceneManager.Instance.StartBattle(new GuildDuelReplay(result, side, comeBack));
        dataButton.Clicked = () => UIManager.Instance.Open<UI_BattleSettlemnt>(panel => panel.ShowData(result, side));
    }

    static void Show(HeroItem card, HeroInfo end, List<HeroInfo> team)
    {
        card.Reset();
        card.SetData(team.Find(hero => hero.charid == end.charid));
        // Less than 1 counts as dead, so a rest of 0.4 shows an empty bar.
        if (end.lastHp < 1)
        {
            card.SetHeroAcitve(dead: true);
            // A living hero gets a share instead: 300 left of 1200 gives 0.25. If the entry for
            // full health is missing, unreadable or not above 0, the bar isn't set here, which
            // also avoids dividing by zero.
            card.SetHeroHpData(0);
        }
        else if (float.TryParse(end.lParams.Find(static value => value.paramHash == Health)?.paramValue, CultureInfo.InvariantCulture, out var all) && all > 0)
            card.SetHeroHpData(end.lastHp / all);
    }
}
