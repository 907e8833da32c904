/*
 * Shows the guild's own page: its badge, funds and notice, the state of the current guild stage,
 * and the latest duels. Refresh draws what the client already knows and then asks for the level
 * and the history; the listeners set in OnShow redraw when the answers arrive. The level is shared
 * through DataManager's pveStageData, where SetSail looks before it opens the map. Rows of duels
 * draw themselves and can ask for a replay.
 */
using System.Globalization;
using Client.Api;
using Client.Modules;
using Client.Ui.Pve;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Social;

/// <summary>The fire of the guild: how it stands, where it sails, and whom it has fought lately.</summary>
public sealed partial class UI_GuildActivityPanel : UIBase
{
    const int EntriesADay = InitValueDefs.DailyGuildEnterLevelMaxCount;

    public override void OnInit()
    {
        entetBattleMap.Clicked = SetSail;
        shopbutton.Clicked = static () => GameCommon.OpenShop(ERandomShopType.GuildShop);
        chatButton.Clicked = static () => UIManager.Instance.Open<UI_ChatSystemProcessors>(static chat => chat.SetTradeChat());
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<GetGuildLevelInfoEvent>(_ => UpdateGuildInfo());
        Listen<GuildUpdateEvent>(answer =>
        {
            if (answer.eResult == GCGuildUpdateResult.EResult.Success)
                UpdateGuildInfo();
        });
        Listen<GuildChallengeHistoryEvent>(answer => ShowRecords(answer.lHistory));
    }

    /// <summary>
    /// Draws before asking, so the page isn't blank while the answers are on their way.
    /// </summary>
    public override void Refresh()
    {
        UpdateGuildInfo();
        AClientApis.OnGetGuildLevelInfo();
        AClientApis.OnGuildChallengeHistory();
    }

    /// <summary>
    /// Does nothing until the level of the guild is known, as the map is opened for just that
    /// stage.
    /// </summary>
    static void SetSail()
    {
        if (DataManager.Instance.pveStageData.guildLevelInfo is null)
            return;
        UIManager.Instance.Push(UITYPE.UI_TradeUnion);
        UIManager.Instance.Open<UI_PveMainMap>(static map => map.SetMapStageType(StageMapType.GuildStage));
    }

    void UpdateGuildInfo()
    {
        // Without an avatar or a guild the page keeps what it showed before.
        if (AClientApis.myAvatar is not { myGuildInfo: { } guild } avatar)
            return;
        GuildBadgeItem.Show(guildIcon, guild.guildSignID);
        (guildName.Text, guildMoneyVlaue.Text, guildLevelVlaue.Text) = (guild.guildName, GameCommon.Count(guild.guildGold), GameCommon.Count(guild.guildRank));
        (notice.Node.Active, noticeText.Text) = (guild.announce.Length > 0, guild.announce);
        guildBattleCount.Text = $"{GameCommon.Count(avatar.DailyGuildEnterLevelCount)}/{GameCommon.Count(EntriesADay)}";
        tripCoins.Text = GameCommon.Format("Guild_TripCoins", InitValueDefs.GuildEnterLevelCoins);
        var level = DataManager.Instance.pveStageData.guildLevelInfo;
        stageText.Text = level is null ? "" : LanguageManager.GetValue(GameTables.Current.GuildPVEStage.GetElement(level.levelID)?.Name ?? "");
        battleMVP.Text = level?.MVPName is { Length: > 0 } best ? best : "-";
        // The share of health left, cast before dividing so that no fraction is lost. With 250 of
        // 1000 left it is 0.25, and the next line shows 75.00%. A total of 0 counts as untouched
        // and gives 0.00%.
        var left = level is { totalHp: > 0 } ? (float)level.totalLastHp / level.totalHp : 1;
        // Max keeps the number from falling below zero if more health is left than the total. A
        // level not yet known shows a dash.
        guildBattlePer.Text = level is null ? "-" : string.Create(CultureInfo.InvariantCulture, $"{MathF.Max((1 - left) * 100, 0):0.00}%");
    }

    void ShowRecords(List<GCGuildChallengeHistory> duels)
    {
        noRecordsText.Node.Active = duels.Count == 0;
        // The latest duel comes first. Sorting builds a new list and leaves that of the answer
        // alone.
        recordItemPrefab.Fill([.. duels.OrderByDescending(static duel => duel.battleTime)], static (row, duel) => row.SetData(duel));
    }
}

/// <summary>A duel that is over, and can be seen again.</summary>
public sealed partial class UI_GuildBattleRecordItem : LayoutScript
{
    static readonly Color Won = new(76, 140, 42), Lost = new(200, 62, 62);

    /// <summary>
    /// Null until SetData has run; the replay button relies on it.
    /// </summary>
    public GCGuildChallengeHistory? challengeHistory { get; private set; }

    /// <summary>
    /// Set once, and reads the duel only at the click, so a row filled again replays what it shows
    /// now. The duel is stored before the request, because UI_GuildBattleSettlementPanel takes the
    /// rival's name and badge, and the player's side, from there.
    /// </summary>
    protected override void Created() => replayButton.Clicked = () =>
    {
        DataManager.Instance.pveStageData.lastGuildChallengeHistory = challengeHistory;
        AClientApis.OnGuildChallengeReplay(challengeHistory!.battleResultID);
    };

    public void SetData(GCGuildChallengeHistory duel)
    {
        challengeHistory = duel;
        battleTime.Text = GameCommon.GetTimeFormatSeconds(duel.battleTime);
        guildName.Text = duel.guildName;
        GuildBadgeItem.Show(guildIcon, duel.guildSignID);
        (results.Text, results.Color) = (LanguageManager.GetValue(duel.win ? "CommonVictory" : "CommonLose"), duel.win ? Won : Lost);
        // The percentages come from the fights within the duel. With 2 won and 1 lost, share is 67
        // and the other side gets the remaining 33, so that both add up to 100 despite the
        // rounding. Without any fights both show 0%, and nothing is divided by zero.
        var fights = duel.myWinCount + duel.targetWinCount;
        var share = fights > 0 ? (int)MathF.Round(duel.myWinCount * 100f / fights) : 0;
        (victory.Text, fail.Text) = ($"{share}%", $"{(fights > 0 ? 100 - share : 0)}%");
        // The three sections stand for gain, loss and no change: 150 becomes +150, -20 stays -20,
        // and 0 has no sign.
        chanageValue.Text = duel.fundChange.ToString("+0;-0;0", CultureInfo.InvariantCulture);
    }
}
