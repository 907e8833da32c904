/*
 * Shows who holds the ranked places of one explore cell and, behind a toggle, the past fights for
 * them. SetData names the cell and has to come before Refresh, which sends two requests; the lists
 * are filled later, when the answers reach ShowHolders and ShowLogs. A row of another holder can
 * start a challenge with the team the player has posted in the cell, and the player's own row
 * opens the choice of that team. News of changed places or teams leads back to Refresh, so rows
 * are redrawn from the server's answer.
 */
using Client.Api;
using Client.Modules;
using Client.Ui.Formation;
using Client.Ui.Pvp;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>Who holds a cell of the explore grid: the better the place, the richer the yield.</summary>
[Panel(UITYPE.UI_ExoloreGridChallengeMode, "Game/UI/ExplreGrid/UI_ExoloreGridChallengeMode", Bar = PanelBar.Standard)]
public sealed partial class UI_ExoloreGridChallengeMode : UIBase
{
    /// <summary>
    /// Rows drawn for a cell that nobody holds, with the ranks 1 to 10.
    /// </summary>
    const int FreePlaces = 10;

    int gridId = -1;

    /// <summary>Where the player stands in the list that was shown last.</summary>
    int shownPlace = -1;

    /// <summary>
    /// No row has the index -1, so the first list of the new cell scrolls to the player even if the
    /// place is the same as in the cell before.
    /// </summary>
    public void SetData(int cell) => (gridId, shownPlace) = (cell, -1);

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        infoButton.Clicked = static () => GameCommon.OpenIntroduction([new("", "ExoloreGridChallengeModeInfo")]);
        // Switching tabs asks the server again, so the tab that opens is filled with fresh
        // answers.
        battleLogToggle.Changed = _ => Refresh();
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<CmdGetExploreRanks>(answer => ShowHolders(answer.lResults));
        Listen<CmdExplorePvpLogs>(answer => ShowLogs(answer.lLogs));
        Listen<ExploreSetHeroesEvent>(_ => Refresh());

        // Somebody may have taken the player's place.
        Listen<ExploreUpdateInformEvent>(_ => Refresh());
    }

    /// <summary>
    /// Draws what the client knows by itself and sends the requests; rows stay as they were until
    /// the answers arrive.
    /// </summary>
    public override void Refresh()
    {
        (dekaronPanel.Active, playBackPanel.Active) = (!battleLogToggle.IsOn, battleLogToggle.IsOn);
        if (GameTables.Current.ExploreData.GetElement(gridId) is { mainlyResourceType.Length: > 0 } cell)
            GameCommon.SetSprite(resourceImage, "Game/UIAtlas/CommonImage", cell.mainlyResourceType);
        var avatar = AClientApis.myAvatar!;
        // A count below zero is shown as 0, so -1 with 5 a day reads "0/5".
        remainingNumber.Text = FormattableString.Invariant($"{Math.Max(avatar.DailyExploreChallengeLastCount, 0)}/{avatar.vipData.dailyExplorePvpCount}");
        AClientApis.OnGetExploreRanks(gridId);
        AClientApis.OnExplorePvpLogs();
    }

    /// <summary>Best first. Whoever holds no place stands below the others.</summary>
    void ShowHolders(IReadOnlyList<ExploreRankInfo> holders)
    {
        var own = AClientApis.myAvatar!.AvatarName;
        // The cast to a nullable holder gives these rows the same type as free places and the
        // player's added row, which have none.
        var rows = holders.OrderBy(static holder => holder.exploreRank).Select(static holder => (holder.exploreRank, (ExploreRankInfo?)holder)).ToList();
        // Free places are drawn only when the answer is empty; gaps between the ranks of real
        // holders are not filled.
        if (rows.Count == 0)
            rows = [.. Enumerable.Range(1, FreePlaces).Select(static rank => (rank, (ExploreRankInfo?)null))];
        // This is an index into the rows and not a rank: with holders at ranks 1, 3 and 4 and the
        // player at 3, place is 1 while rank becomes 3.
        var place = rows.FindIndex(row => row.Item2?.avatarName == own);
        if (place < 0)
        {
            // The count before the addition is the index of the added row: 10 after ten free
            // places. Its rank 0 says that the player holds nothing.
            place = rows.Count;
            rows.Add((0, null));
        }

        // Other rows compare their own rank with this one to decide whether they can be
        // challenged.
        var rank = rows[place].exploreRank;
        playerItem.Fill([.. rows.Index()], (item, row) =>
        {
            if (row.Index == place)
                item.SetMyData(this, gridId, rank);
            else
                item.SetData(gridId, row.Item.exploreRank, row.Item.Item2, rank);
        });
        // Scrolls only when the player has moved, so that a refresh doesn't pull the list from
        // under their finger. While the log is open shownPlace stays old, and the scroll is made
        // up for once the list is back.
        if (place == shownPlace || !dekaronPanel.Active)
            return;
        shownPlace = place;
        dekaronScrollRect.Show(playerItem.Shown.ElementAt(place).Node);
    }

    void ShowLogs(IReadOnlyList<GCExplorePvpLogInfo> logs)
    {
        // The answer is drawn back to front, so its last entry comes first.
        noBattleLogText.Node.Active = logs.Count == 0;
        playerLogItem.Fill([.. logs.Reverse()], static (item, log) => item.SetData(log));
    }
}

/// <summary>Somebody who holds a place in a cell, a free place, or the player.</summary>
public sealed partial class UI_ExploreGridPlayerItem : LayoutScript
{
    /// <summary>What the player waits for until a fight was decided.</summary>
    public const string Prompt = "ExploreGridBattle";

    /// <summary>
    /// The type of posting that fights for places. A team posted with another type counts as no
    /// team here, both for the player's row and for a challenge.
    /// </summary>
    const int Contested = 1;

    /// <param name="holder">Null for a free place.</param>
    /// <param name="ownRank">0 while the player holds none.</param>
    public void SetData(int cell, int rank, ExploreRankInfo? holder, int ownRank)
    {
        // Show sets the defaults for each part of the row, so it has to run before the lines that
        // change them.
        Show(rank, isOwn: false, isTaken: holder is not null);
        battleSetUp.Node.Active = mineIngObject.Node.Active = false;
        // Only a taken place better than the player's own can be fought for. With own rank 5, rank
        // 3 gets the button and rank 7 doesn't; with own rank 0 each taken place does.
        battleButton.Node.Active = holder is not null && (ownRank < 1 || rank < ownRank);
        battleButton.Clicked = () => Challenge(cell, rank);
        // Show has already hidden the portrait and the team of a free place.
        if (holder is null)
            return;
        heroItem.SetData(holder.headerImage, 1, holder.level, holder.avatarName, 1, holder.headerImageBorder);
        battleValueText.Text = GameCommon.Count(TeamCards.Show(oneHeroItem, holder.lHeroes));
    }

    /// <summary>
    /// Fills the row from the player's own avatar instead of a holder record, so it also works for
    /// the added row with rank 0.
    /// </summary>
    public void SetMyData(UIBase panel, int cell, int rank)
    {
        var avatar = AClientApis.myAvatar!;
        // Ids without an entry in havaHeroList turn into null and are dropped by OfType, so the
        // count below is of heroes that exist.
        var heroes = avatar.OnGetExploreInfo(cell) is { type: Contested, lHeroes: { } team }
            ? team.Select(DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault).OfType<HeroInfoData>().ToList() : [];
        // Counts as taken even at rank 0, because the player's portrait is shown either way.
        Show(rank, isOwn: true, isTaken: true);
        battleButton.Node.Active = false;
        // Exactly one of the two is visible: the button to choose a team, or the sign that one is
        // posted.
        battleSetUp.Node.Active = heroes.Count == 0;
        mineIngObject.Node.Active = heroes.Count > 0;
        battleSetUp.Clicked = () => GameCommon.SetOut(panel, new(ForMationType.ExplorerPVP, cell) { Excluded = IsleDetails.Busy(), Challenge = true });
        heroItem.SetData(avatar.HeadImage, 1, avatar.Level, avatar.AvatarName, 1, avatar.HeadImageBorder);
        battleValueText.Text = GameCommon.Count(TeamCards.Show(oneHeroItem, heroes));
        // Show has just switched this on for a taken row; without a team it goes off again and the
        // hint takes its place.
        battleValueText.Node.Parent!.Active = heroes.Count > 0;
        noTeamText.Node.Active = heroes.Count == 0;

        // A crew without a place gathers as much as one that contests nothing.
        if (rank < 1 && heroes.Count > 0)
            productivityText.Text = "100%";
    }

    /// <summary>
    /// Resets the whole row, because a row may have shown somebody else before.
    /// </summary>
    void Show(int rank, bool isOwn, bool isTaken)
    {
        GameCommon.SetSprite(backImage, $"Game/UIAtlas/CommonImage/bg_player_{(isOwn ? "orange" : "blue")}_3gong");
        rankingText.Text = rank > 0 ? GameCommon.Count(rank) : "-";
        // Both a rank below 1 and a rank without an entry in the table read "-".
        productivityText.Text = rank > 0 && GameTables.Current.ExploreRankMulti.GetElement(rank) is { Multi: var percent } ? $"{GameCommon.Count(percent)}%" : "-";
        vacancyHeadImage.Node.Active = ocupyTipsText.Node.Active = !isTaken;
        heroItem.Node.Active = headGrop.Active = battleValueText.Node.Parent!.Active = isTaken;
        newIconImage.Node.Active = noTeamText.Node.Active = false;
    }

    /// <summary>The team that holds the cell for the player fights for the better place.</summary>
    static void Challenge(int cell, int rank)
    {
        var avatar = AClientApis.myAvatar!;
        // The pattern also picks out the queue the team was posted from, which the request below
        // needs for the heroes and their skills.
        if (avatar.OnGetExploreInfo(cell) is not { type: Contested, lHeroes.Count: > 0, HeroQueueType: var queue })
        {
            GameCommon.Refuse("AssignLineupTip");
            return;
        }

        // Checked after the team, so whoever lacks both is first told to post one.
        if (avatar.DailyExploreChallengeLastCount < 1)
        {
            GameCommon.ShowBuyResourceWindow(ResourceType.VipLevel);
            return;
        }

        // A challenge is the posting of the same team in the same cell again, now with the rank
        // that is wanted.
        AClientApis.OnExploreSetHeroes(cell, avatar.OnGetHeroQueue(queue), Contested, avatar.GetSuperSkillID(queue), rank, avatar.IsHeroesSkillsQueueEnabled(queue), avatar.GetHeroesSkillsQueue(queue));
        NetPromptManager.Instance.AddConnectingPrompt(Prompt, 8);
    }
}

/// <summary>A fight for a place in a cell that the player had.</summary>
public sealed partial class UI_ExploreGridLogPlayerItem : LayoutScript
{
    public void SetData(GCExplorePvpLogInfo log)
    {
        if (log is not { attacker: { } attacker, target: { } target })
            return;
        // Decides which side is the player's; the other one is shown in the row.
        var wasAttacked = target.avatarID == AClientApis.myAvatar!.AvatarID;
        var (own, other) = wasAttacked ? (target, attacker) : (attacker, target);

        // Whoever is still there when time is up has kept the place.
        var isWon = target.heroes.TrueForAll(static hero => hero.lastHp < 1) != wasAttacked;
        // A win is either an attack that felled the whole target, or a defence in which at least
        // one target hero kept health. Stars depend on how many of the player's own heroes fell; a
        // defeat gets 0.
        var count = isWon ? UI_PvpBattleLogItem.Stars(own.heroes.Count(static hero => hero.lastHp < 1)) : 0;
        GameCommon.ShowStars(stars, count);
        // The picture follows the stars and not isWon, so a win needs at least one star to be
        // shown as such.
        victoryImage.Node.Active = count > 0;
        defeatImage.Node.Active = count == 0;
        rankingText.Text = GameCommon.Count(log.rank);
        heroItem.SetData(other.headImage, 1, other.level, other.nickName, 1, other.headImageBorder);
        resultText.Text = GameCommon.Count(TeamCards.Show(oneHeroItem, other.heroes));
        productivityText.Text = GameTables.Current.ExploreRankMulti.GetElement(log.rank) is { Multi: var percent } ? $"{GameCommon.Count(percent)}%" : "";
        // The full fight is requested only on a tap; the row itself needs just the summary.
        battleButton.Clicked = () => AClientApis.OnGetExplorePvpDetail(log.logID);
    }
}
