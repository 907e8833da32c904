/*
 * Shows the tower floor that the avatar has to win next, and sends the player to the team
 * selection for it. Refresh draws what the avatar and the tables already tell and requests the
 * rest; the listeners set up in OnShow fill in guards, debuffs, rank and best player as the
 * answers arrive. From the request until OnTowerInfo, isWaiting blocks both Climb and Change. The
 * field monsters holds the guards last shown, and Climb passes on these and the chosen debuff.
 */
using Client.Api;
using Client.Ui.Formation;
using Engine.Motion;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pve;

/// <summary>The High Tower, cut open: the floor to win, the one below it and the one above, and what may be slipped to its guards.</summary>
[Panel(UITYPE.UI_TowerPanel, "Game/UI/Tower/UI_TowerPanel")]
public sealed partial class UI_TowerProcessors : UIBase
{
    const string Rooms = "Game/UIAtlas/Final_TowerBackImage/";
    const float Storey = 276, ClimbSeconds = 0.6f, GuardSeconds = 1.2f, GuardWay = 600;

    /// <summary>The floor that the player saw last, so that the next one is climbed before their eyes.</summary>
    static (string Player, int Floor) seen;

    /// <summary>Stays chosen for whoever comes back from the team or from a lost fight.</summary>
    static int curSelectDeBuff;

    IReadOnlyList<int> monsters = [];
    bool isWaiting;

    static AAvatarClient Avatar => AClientApis.myAvatar!;
    static int maxLayer => GameTables.Current.Tower.Count;
    /// <summary>
    /// In a table of 50 floors, a TowerFloor of 49 gives 50 here. A TowerFloor of 50 gives 51,
    /// which has no row and makes isComplete true.
    /// </summary>
    static int curLayer => Avatar.TowerFloor + 1;
    static bool isComplete => curLayer > maxLayer;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        battleButton.Clicked = Climb;
        checkBtton.Clicked = static () => UIManager.Instance.Open<Pvp.UI_RankPanel>(static boards => boards.OnShowTower());
        // The counts are read at the press, not when the button is wired, so they include changes
        // made since.
        changeEnemyButton.Clicked = () => Change(CGRefreshTowerRequest.EType.Monsters, "Tower_BuyChangeEnemyCount", Avatar.TowerRefreshMonsterCount, Avatar.vipData.TowerEnemyChangeCount);
        changeSkillButton.Clicked = () => Change(CGRefreshTowerRequest.EType.Debuffs, "Tower_BuyDebuffCount", Avatar.TowerRefreshDebuffCount, Avatar.vipData.TowerSkillChangeCount);
        skillItem1.Chosen = skillItem2.Chosen = Choose;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<CmdGetTowerInfo>(OnTowerInfo);
        Listen<CmdRefreshTower>(OnRefreshed);
        Listen<ResourcesUpdateEvent>(_ => RefreshCount());
        Listen<CmdGetMyRank>(answer => myRankText.Text = answer.myRank > 0 ? GameCommon.Count(answer.myRank) : "-");
        Listen<GetRankEvent>(OnBest);

        // The answers may have been lost with the link.
        Listen<NetReconnectEvent>(_ => Refresh());

        // Best player and debuffs stay hidden until OnBest and RefreshDeBuff have something to put
        // there.
        heroitem.Node.Parent!.Active = false;
        skillItem1.Node.Active = skillItem2.Node.Active = false;
        ClimbUp();
    }

    /// <summary>Asks who waits there as well: with a new month everybody begins at the bottom.</summary>
    public override void Refresh()
    {
        myRankText.Text = "-";
        if (Avatar.TowerFloor > 0)
            AClientApis.OnGetMyRank(ERankType.Tower);
        AClientApis.OnGetRank(ERankType.Tower, 1, 1, -1);

        completePanel.Active = lastFloorNote.Active = isComplete;
        trickRow.Node.Active = !isComplete;
        // Guards already known stay in view until the answer comes. With none known, or at the
        // top, the empty list turns their places off.
        if (isComplete || monsters.Count == 0)
            ShowMonsters([], walksIn: false);
        // Set before the request goes out, so that it can't overwrite what OnTowerInfo clears.
        isWaiting = !isComplete;
        if (isWaiting)
            AClientApis.OnGetTowerInfo();

        // Once all is won the last floor stays on show: with 50 floors, curLayer is 51 but the
        // panel says 50 and the bar is full.
        var floor = Math.Min(curLayer, maxLayer);
        // The lower bound of 1 keeps an empty table from dividing by zero.
        perSlider.Value = floor / (float)Math.Max(maxLayer, 1);
        perText.Text = GameCommon.Count(floor);
        layerText.Text = GameCommon.Format("TowerTips01", floor);
        (layerAboveText.Text, layerBelowText.Text) = (GameCommon.Format("TowerTips01", floor + 1), GameCommon.Format("TowerTips01", floor - 1));
        (layerAboveText.Node.Parent!.Active, layerBelowText.Node.Parent!.Active) = (floor < maxLayer, floor > 1);
        if (GameTables.Current.Tower.GetElement(floor) is { } row)
        {
            // Shows the first two rewards of the floor at most, and hides an item that has none.
            foreach (var (place, item) in new[] { rewardItem1, rewardItem2 }.Index())
            {
                item.Node.Active = place < row.rewards.Length;
                if (item.Node.Active)
                    item.SetData(new Modules.ItemBase(row.rewards[place].field1) { size = row.rewards[place].field2 });
            }

            GameCommon.SetSprite(windowImage, Rooms + row.WindowImage);
        }

        totleTimeText.Text = GameCommon.GetTimeString(Avatar.TowerCostTime);
        // Average time for each floor won; before the first win there is nothing to divide by.
        timetext.Text = Avatar.TowerFloor < 1 ? "-" : GameCommon.GetTimeString(Avatar.TowerCostTime / Avatar.TowerFloor);
        ShowHours();
    }

    /// <summary>Open for the first half of each month.</summary>
    void ShowHours()
    {
        var isOpen = Openings.IsTowerOpen(ApiDateTime.Now);
        // The moment at which the present state ends, be it open or closed.
        var end = isOpen ? Openings.TowerCloses(ApiDateTime.Now) : Openings.TowerOpens(ApiDateTime.Now);
        var key = isOpen ? "MapEvent_RemainingTime" : "Tower_OpensIn";
        // Rounding up keeps a started second on show: with 0.4 seconds left it says 1, and 0 comes
        // only when the end is reached.
        Countdown.Start(supperTimeText, () => (long)Math.Ceiling((end - ApiDateTime.Now).TotalSeconds), time => GameCommon.Format(key, time), ShowHours);
        battleButton.Node.IsGrey = !isOpen || isComplete;
        RefreshCount();
    }

    void RefreshCount()
    {
        Show(changeEnemyCountText, changeEnemyButton.Node, Avatar.TowerRefreshMonsterCount, Avatar.vipData.TowerEnemyChangeCount);
        Show(changeSkillCountText, changeSkillButton.Node, Avatar.TowerRefreshDebuffCount, Avatar.vipData.TowerSkillChangeCount);

        static void Show(Label label, Engine.Scene.Node button, int used, int limit)
        {
            label.Text = GameCommon.Format("TowerTips02", used, limit);
            // Follows the same conditions by which Change turns a press down, so the two have to
            // be altered together.
            button.IsGrey = used >= limit || isComplete || !Openings.IsTowerOpen(ApiDateTime.Now);
        }
    }

    void OnTowerInfo(CmdGetTowerInfo answer)
    {
        isWaiting = false;
        RefreshDeBuff(answer.debuffs, curSelectDeBuff);
        ShowMonsters(answer.monsters, walksIn: false);
    }

    void OnRefreshed(CmdRefreshTower answer)
    {
        // Guards walk in only after a change that the player asked for, not when the panel first
        // learns of them. Any other type is taken as debuffs, and the first of the new ones is
        // chosen.
        if (answer.eType == CGRefreshTowerRequest.EType.Monsters)
            ShowMonsters(answer.lResult, walksIn: true);
        else
            RefreshDeBuff(answer.lResult);
    }

    void OnBest(GetRankEvent answer)
    {
        // Other boards arrive through the same event, and a board may be empty; both leave the row
        // as it is.
        if (answer is not { rankType: ERankType.Tower, lRanks: [var best, ..] })
            return;
        heroitem.Node.Parent!.Active = true;
        heroitem.SetData(best.headImage, 1, best.level, best.avatarName, 1, best.headImageBorder);
        bestNameText.Text = best.avatarName;
    }

    void RefreshDeBuff(IReadOnlyList<int> skills, int wanted = 0)
    {
        foreach (var (place, item) in new[] { skillItem1, skillItem2 }.Index())
        {
            item.Node.Active = place < skills.Count;
            if (item.Node.Active)
                item.SetSkillData(skills[place]);
        }

        // Keeps the wanted skill if it is still on offer. From 12 and 15, a wanted 15 stays, a
        // wanted 9 gives way to 12, and an empty list gives 0.
        Choose(skills.Contains(wanted) ? wanted : skills.FirstOrDefault());
    }

    void Choose(int skill)
    {
        curSelectDeBuff = skill;
        skillItem1.SetSelectState(skillItem1.skillid == skill);
        skillItem2.SetSelectState(skillItem2.skillid == skill);
    }

    void ShowMonsters(IReadOnlyList<int> guards, bool walksIn)
    {
        monsters = guards;
        for (var i = 0; i < heroLocs.Length; i++)
        {
            var place = heroLocs[i].Node;
            // Past the last guard the id is 0. A place whose id has no row is turned off.
            var monster = GameTables.Current.PVEMonster.GetElement(guards.ElementAtOrDefault(i));
            place.Parent!.Active = monster is not null;
            if (monster is null)
                continue;
            // A move still running on this node would go on changing the position set next.
            Stage.Tweens.Kill(place);
            place.Position = new(walksIn ? -GuardWay : 0, 0, 0);
            // The last place sets off first: of five places, the fifth waits 0.06 seconds and the
            // first 0.3.
            var order = heroLocs.Length - i;
            place.GetOrAdd<FigurePlace>().Show(monster.HeroId, arrived: walksIn ? figure => WalkIn(figure, 0.06f * order) : null);
        }
    }

    /// <summary>The stairs end at the left, and figures are drawn looking there.</summary>
    static void WalkIn(Figure figure, float delay)
    {
        // The scale is remembered because walking mirrors the figure along x; on arrival it is put
        // back and the figure stands idle.
        var (place, standing) = (figure.Node, figure.Node.Scale);
        place.Scale = standing * new Vector3(-1, 1, 1);
        figure.Play("walk2", loops: true);
        place.MoveTo(Vector3.Zero, GuardSeconds).Delayed(delay).Then(() =>
        {
            place.Scale = standing;
            figure.Play("idle", loops: true);
        });
    }

    /// <summary>A floor was won since: the tower sinks by a storey.</summary>
    void ClimbUp()
    {
        // Takes the same player and a higher floor: 7 seen and 8 now lets the tower sink. A first
        // visit, another avatar or a fall back to the bottom is only recorded.
        var hasWon = seen.Player == Avatar.AvatarID && seen.Floor < curLayer;
        seen = (Avatar.AvatarID, curLayer);
        if (!hasWon)
            return;
        // An earlier climb has to be finished before the position is read, or a point halfway
        // would be taken for home.
        Stage.Tweens.Complete(floors);
        var home = floors.Position;
        floors.Position = home + new Vector3(0, Storey, 0);
        floors.MoveTo(home, ClimbSeconds).Eased(Ease.InOutCubic);
    }

    void Change(CGRefreshTowerRequest.EType what, string question, int used, int limit)
    {
        if (isWaiting || isComplete)
            return;
        // A closed tower is refused before the limit is looked at. The limit comes from the VIP
        // data, so reaching it offers a higher level; otherwise the request goes out only from the
        // callback of the payment question.
        if (!Openings.IsTowerOpen(ApiDateTime.Now))
            GameCommon.Refuse("Tower_Closed");
        else if (used >= limit)
            GameCommon.ShowBuyResourceWindow(ResourceType.VipLevel);
        else
            GameCommon.AskToPay(GameCommon.Format(question, 1), ResourceType.RefreshTicket, 1, () => AClientApis.OnRefreshTower(what));
    }

    void Climb()
    {
        // While the answer is due, monsters may be empty or out of date, and it is handed to the
        // fight below.
        if (isWaiting || isComplete)
            return;
        // Asked again at the press, since the tower may have closed while the panel was open.
        if (Openings.IsTowerOpen(ApiDateTime.Now))
            GameCommon.SetOut(this, new(ForMationType.ReplicaStage, curSelectDeBuff) { Entry = curLayer, Monsters = monsters });
        else
            GameCommon.Refuse("Tower_Closed");
    }
}
