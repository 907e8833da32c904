/*
 * Shows the guild ranking of one league at a time, with the leading guild of the player's own
 * league on the front page. Refresh asks for the leagues one by one, and each answer is stored in
 * guildInfodata under its league before the page is drawn again from there. Update turns to
 * another league by the clock. ShowNextType and ShowLastType only change curShowType, and the rows
 * follow at the next RefreshShowData.
 */
using Client.Api;
using Engine.Scene;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Social;

/// <summary>The weekly paper: one league after the other, and the best guild of the player's own.</summary>
public sealed partial class UI_GuildJournalismPanel : UIBase
{
    const float updateSpaceTime = 10;

    static readonly EGuildBracket[] Leagues = [EGuildBracket.EGolden, EGuildBracket.ESilver, EGuildBracket.EIron];

    readonly Dictionary<EGuildBracket, List<GCGuildInfo>> guildInfodata = [];
    EGuildBracket curShowType = EGuildBracket.EGolden;
    float curUpdateTime;
    string shownPortrait = "";

    /// <summary>
    /// Without an avatar, without guild data or with a league number that the enum lacks, this
    /// falls back to the golden league.
    /// </summary>
    static EGuildBracket Own => AClientApis.myAvatar?.myGuildInfo is { guildBracket: var league } && Enum.IsDefined((EGuildBracket)league) ? (EGuildBracket)league : EGuildBracket.EGolden;

    public override void OnShow()
    {
        base.OnShow();
        (curShowType, curUpdateTime) = (Own, updateSpaceTime);
        Listen<GetRankEvent>(answer =>
        {
            // A null or empty list is dropped, so what was known of a league stays. The league is
            // read off the first guild, which needs a list with at least one.
            if (answer.rankType != ERankType.Guild || answer.lGuilds is not [var first, ..])
                return;
            guildInfodata[(EGuildBracket)first.guildBracket] = answer.lGuilds;
            RefreshShowData();
        });
    }

    /// <summary>What is known can be read until the answers come.</summary>
    public override void Refresh()
    {
        foreach (var league in Leagues)
            AClientApis.OnGetGuildRank(league, 1, guildRankItem.Length);
        RefreshShowData();
    }

    protected override void Update(Time time)
    {
        if ((curUpdateTime -= time.Delta) > 0)
            return;
        curUpdateTime = updateSpaceTime;
        ShowNextType();
        RefreshShowData();
    }

    /// <summary>Leagues without guilds are passed over.</summary>
    public void ShowNextType() => Step(1);
    /// <summary>
    /// One step back is made as two steps forward, so that the index in Step never turns negative:
    /// from golden, (0 + 2) % 3 gives iron.
    /// </summary>
    public void ShowLastType() => Step(Leagues.Length - 1);

    void Step(int way)
    {
        var at = Array.IndexOf(Leagues, curShowType);
        // The last round comes back to where it began, so the league stays if no other has guilds.
        // From silver with way 2, (1 + 2) % 3 is golden, (1 + 4) % 3 is iron and (1 + 6) % 3 is
        // silver again.
        for (var i = 1; i <= Leagues.Length; i++)
            if (guildInfodata.GetValueOrDefault(Leagues[(at + way * i) % Leagues.Length]) is { Count: > 0 })
            {
                curShowType = Leagues[(at + way * i) % Leagues.Length];
                return;
            }
    }

    void RefreshShowData()
    {
        var guilds = guildInfodata.GetValueOrDefault(curShowType) ?? [];
        guildranltip.Text = LanguageManager.GetValue($"GuildRank{curShowType}");
        for (var i = 0; i < guildRankItem.Length; i++)
        {
            guildRankItem[i].Active = i < guilds.Count;
            if (i >= guilds.Count)
                continue;
            (RankText[i].Text, GuildName[i].Text) = (GameCommon.Count(guilds[i].guildRank), guilds[i].guildName);
            (GuildBattleValue[i].Text, GuildBattleIncreaseValue[i].Text) = (GameCommon.Count(guilds[i].guildChallengeCold), "");
        }

        // The front page goes by Own and not by curShowType, so it stays the same while the
        // leagues turn.
        var best = guildInfodata.GetValueOrDefault(Own)?.FirstOrDefault();
        frontPage.Active = best?.ceoInfo is not null;
        if (best is not { ceoInfo: { } leader })
            return;
        GuildBadgeItem.Show(guildIcon, best.guildSignID);
        (guildName.Text, leaderName.Text, battlevalue.Text) = (best.guildName, leader.avatarName, GameCommon.Count(best.guildFightPower));
        // The page is drawn again with every turn and answer, but the figure is only looked up
        // when the portrait differs from the last one.
        if (leader.headImage != shownPortrait)
            ShowFigure(shownPortrait = leader.headImage);
        heroitem.SetData(leader.headImage, 1, leader.avatarLevel, leader.avatarName, 1, leader.headImageBorder);
    }

    /// <summary>Whoever the portrait shows, in the same clothes.</summary>
    void ShowFigure(string portrait)
    {
        // A skin with this portrait is preferred, as it names both hero and clothes. Otherwise the
        // hero is found by the portrait and shown with skin 0, and if neither matches the figure
        // is left as it was.
        var skin = GameTables.Current.HeroSkin.FirstOrDefault(skin => skin.HeadResource == portrait);
        if ((skin?.HeroId ?? GameTables.Current.HeroBase.FirstOrDefault(hero => hero.HeadResource == portrait)?.Id) is { } hero)
            leaderFigure.Node.GetOrAdd<FigurePlace>().Show(hero, skin?.Id ?? 0);
    }
}
