/*
 * Runs the screen on which teams are put together and sends them to their fight. SetUp loads the
 * Formation for the request and fills the panel; after that a change of team goes to the Formation
 * first, and RefreshTeam redraws from it. The stones in places and the heroes of a team share one
 * index, front row first, which is why they are zipped. Server answers arrive as events and are
 * checked against the mode of the current request. OnStartBattle saves the teams and hands them to
 * the mode.
 */
using Client.Api;
using Client.Battle.Modes;
using Client.Battle.View;
using Client.Ui.Pve.Map;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>
/// Where players choose who fights. The rules are those of <see cref="Formation"/>, and what differs from one kind of fight to
/// the other stands in <see cref="FormationModes"/>.
/// </summary>
[Panel(UITYPE.UI_ForMation, "Game/UI/Hero/UI_ForMation")]
public sealed partial class UI_ForMationProcessors : UIBase
{
    const string AnyPlace = "Game/Scene/Battle";
    const float CurtainSeconds = 0.2f;
    const float StartPause = 4;
    const float FlightSeconds = 0.2f;
    /// <summary>
    /// HighFall is for the heroes of a team that has just been turned to, ShortFall for one who has
    /// flown in from a card.
    /// </summary>
    const float HighFall = 150, ShortFall = 40;
    const float FallPause = 0.05f;
    /// <summary>
    /// With this many seconds left, or fewer, the clock changes colour.
    /// </summary>
    const int Hurry = 10;

    FormationRequest? request;
    Formation formation = null!;
    FormationAdvice advice = null!;
    TabPages pages = null!;
    UI_ForMationPlace[] places = [];
    /// <summary>
    /// Blocks a second start for StartPause seconds after one has gone through.
    /// </summary>
    bool isStarting;
    /// <summary>
    /// Kept so that ShowField can stop a place that is still loading.
    /// </summary>
    Routine? arriving;

    /// <summary>The team that is being set up; null before the panel knows what for.</summary>
    public Formation? Team => formation;

    /// <summary>The team is for a stage of the adventure.</summary>
    public bool IsForAdventure => request?.Mode == ForMationType.Pve;

    /// <summary>Whoever does not say what for means the adventure.</summary>
    internal static int NextStage => AdventureWorld.GoalOf(StageMapType.PveStage)?.ID ?? -1;

    /// <summary>
    /// Reads formation, so it must not be used before SetUp has loaded one.
    /// </summary>
    FormationMode Mode => formation.Mode;

    /// <summary>Says what the team is for.</summary>
    public void InitBattleForMation(FormationRequest request)
    {
        this.request = request;
        // Before initialization only the request is kept, and OnShow sets the panel up later. A
        // panel that is already initialized changes at once.
        if (IsInitialization)
            SetUp();
    }

    public override void OnInit()
    {
        // The order matters: an index divided by FormationTeam.Row gives the row, and the same
        // index finds the hero in the team.
        places = [.. haveFrontHeroList, .. haveBackHeroList];
        pages = new TabPages().Add(teamToggle, teamCheckmark.Node, teamPanel.Node).Add(focusToggle, focusCheckmark.Node, focusPanel.Node, () => focusPanel.Show(formation));
        closeButton.Clicked = Leave;
        functionDesButton.Clicked = Explain;
        battleButton.Clicked = OnStartBattle;
        ultimateSkillOpenButton.Clicked = () => ultimateSkillSelectionPanel.Show(formation);
        ultimateSkillSelectionPanel.Changed = RefreshTeam;
        (teamPanel.Chosen, teamPanel.Explained) = (AddHeroBattle, ShowSelectHeroPanel);
        conditionFilerButton.Clicked = OpenConditions;
        enemyInfoPanel.Changed = RefreshStrength;
        realTimeFunctionInfoButton.Clicked = () => GameCommon.OpenIntroduction([new("", "ForMation_RealTimeBattleChooseHero")]);
        // Tabs count from 1 but formation.Teams from 0, so tab 2 stands for Teams[1].
        for (var i = 0; i < teamItems.Length; i++)
            (teamItems[i].index, teamItems[i].Clicked) = (i + 1, OnSelectTeamIndex);
        foreach (var place in places)
        {
            place.Clicked = AddHeroBattle;
            place.Dragging = isHeld => MarkOtherRow(place, isHeld);
            // The argument is the stone the hero came from, while place is the one it was let go
            // on.
            place.Dropped = from => ExchangePosition(from, place);
            place.emptyButton.Clicked = () => ExplainPlace(place);
        }
    }

    public override void OnShow()
    {
        base.OnShow();

        // The pause after a start ends with the panel, which may come back from the back stack.
        isStarting = false;
        Listen<ForMationConditionRefreshEvent>(_ => RefreshCondition());
        Listen<ResourcesUpdateEvent>(update =>
        {
            // Other resource updates are passed over, because RefreshCondition fills the whole
            // list of cards again.
            if (FormationRules.AreNew(update))
                RefreshCondition();
        });
        Listen<CmdGetDungeonEnemy>(answer => OnCmdGetDungeonEnemy(answer.monsters));
        Listen<GetRankEvent>(OnRival);
        Listen<NetReconnectEvent>(_ => AskForEnemies());
        Listen<CmdChallengePvpBegin>(OnCmdChallengePvpBegin);
        Listen<GetGuildLevelInfoEvent>(answer => OnVoyage(answer.levelInfo));
        // Comes after the listeners, because it may ask the server for enemies and the answer
        // arrives as an event.
        SetUp();

        // FirstVisit gives the key under which the visit is remembered for this avatar, or null
        // for no introduction. While a guide is open nothing is stored, so the introduction waits
        // for a later visit.
        if (Mode.FirstVisit() is { } visit && !NewPlayerGuideManager.Instance.isGuideOpen && !PlayerPrefsManager.HasAvatarKey(visit))
        {
            PlayerPrefsManager.SetAvatarInt(visit, 1);
            UI_FunctionIntroduceGuide.Explain(Node);
        }
    }

    /// <summary>Writes everything anew, as after a change of language.</summary>
    public override void Refresh()
    {
        // The map tells whoever was sent away.
        if (request!.Mode == ForMationType.Guild && AClientApis.myAvatar is { IsInGuild: false })
        {
            Leave();
            return;
        }

        ShowAdvice();
        enemyInfoPanel.Refresh();
        RefreshTeam();
    }

    void SetUp()
    {
        // The fallback is stored, so everything after this line can count on a request.
        request ??= new(ForMationType.Pve, NextStage);
        (formation, advice) = (FormationStore.Load(request), FormationAdvice.Of(request));
        if (request.Mode is ForMationType.Pve or ForMationType.Pvp or ForMationType.RealTimeBattle)
            PlayMusic("newpvemusic");

        // Null means that the mode asks for no points and hides the button, while 0 still shows
        // it.
        var points = Mode.Points(request);
        teamItemBackImage.Node.Active = formation.Teams.Count > 1;
        foreach (var tab in teamItems)
        {
            tab.SetIsCanSelectState(tab.index <= formation.Teams.Count);
            // With two teams, tab 3 is hidden if the mode shares heroes, and otherwise stays in
            // view without being selectable.
            tab.Node.Active = tab.isCanSelectin || !Mode.SharesHeroes;
            tab.sideText.Node.Active = Mode.SharesHeroes;
        }

        focusToggle.Node.Active = Mode.HasPlan;
        functionDesButton.Node.Active = power.Node.Active = !Mode.Gathers && !Mode.IsLive;
        ultimateSkillOpenButton.Node.Active = !Mode.Gathers;
        realTimeBattlePanel.Active = Mode.IsLive;
        conditionFilerButton.Node.Active = points is not null;
        conditionLevelText.Text = GameCommon.Count(points ?? 0);
        ShowAdvice();
        // When the time is up the fight starts as if the button had been pressed, with the same
        // checks.
        if (Mode.IsLive)
            Countdown.Start(time, SecondsLeft, ended: OnStartBattle);
        pages.Show(0);
        ShowField();
        AskForEnemies();
        // The rules are applied before the first team is shown, so the stones are filled from what
        // Apply leaves in the team.
        RefreshCondition();
        OnSelectTeamIndex(1);
    }

    /// <summary>Who waits on a voyage is known to the server, and so is whom a rival of the arena sends today.</summary>
    void AskForEnemies()
    {
        // Asks only while the request itself names no enemies. OnRival writes its answer into the
        // request, so a later reconnect does not ask again; dungeon monsters go to the enemy panel
        // alone, so a reconnect asks for them once more.
        if (request is { Mode: ForMationType.ReplicaStage, Monsters.Count: 0 })
            AClientApis.OnGetDungeonEnemy(request.Entry, request.Stage);
        else if (request is { Mode: ForMationType.PvpManual, Opponents.Count: 0 })
            AClientApis.OnGetRank(ERankType.Arena, request.TargetRank, 1, request.Stage);
    }

    /// <summary>Where the fight will be, and against whom.</summary>
    void ShowField()
    {
        // An older place that finished loading late would otherwise replace the newer one.
        arriving?.Stop();
        arriving = Run(ShowPlace());
        enemyInfoPanel.SetData(FormationFoes.Of(request!));
    }

    /// <summary>The place of the first wave, with its hour and weather. It is read while frames are drawn, and appears when all of it is there.</summary>
    IEnumerator<Wait> ShowPlace()
    {
        var (places, assets) = (Mode.Places(request!), UIManager.Instance.Assets);
        var path = places.Count > 0 ? BattleComponent.PlaceOf(places, wave: 0) : AnyPlace;
        // The opaque curtain covers the change of place and fades only after the new one is shown.
        // Without scenery the routine ends before that.
        curtain.Color = new(curtain.Color, 1f);
        yield return Wait.For(assets.Load(path).Task);
        if (assets.GetScenery(path) is not { } scene)
            yield break;
        place.Show(scene, assets);
        curtain.Node.Animate(CurtainSeconds, part => curtain.Color = new(curtain.Color, 1 - part));
    }

    long SecondsLeft()
    {
        // No end time counts as 0 seconds. The cast drops the fraction, so 10.9 becomes 10 and
        // already takes the hurry colour.
        var left = request?.Until is { } end ? (long)(end - Shared.Util.ApiDateTime.Now).TotalSeconds : 0;
        time.Color = left <= Hurry ? new Color(0xf0, 0x52, 0x5c) : Color.White;
        return left;
    }

    void ShowAdvice()
    {
        recommendedObejct.Node.Active = !advice.IsEmpty;
        recommendedUseText.Text = LanguageManager.GetValue(advice.Factions.Count > 0 ? "RecommendedUse_CountryType" : "RecommendedUse_HeroType");
        // Several schools can lead to the same icon, which is then shown once.
        var icons = advice.Factions.Select(GameCommon.GetCountryIcon)
            .Concat(advice.Schools.Select(static school => $"{GameCommon.headAtlasPath}/{GameCommon.GetHeroTypePath(school)}").Distinct()).ToList();
        // Icon paths and damage types share one list of strings. The callback tells them apart by
        // parsing: text that is a whole number is a damage type, anything else a path.
        recommended.Fill([.. icons, .. advice.DamageTypes.Select(static type => type.ToString(System.Globalization.CultureInfo.InvariantCulture))], static (image, icon) =>
        {
            if (int.TryParse(icon, System.Globalization.CultureInfo.InvariantCulture, out var damage))
                GameCommon.SetHeroDamageTypeSprite(image, damage);
            else
                GameCommon.SetSprite(image, icon);
        });
    }

    /// <summary>Shows another team; its heroes come down one after the other.</summary>
    public void OnSelectTeamIndex(int team)
    {
        if (team < 1 || team > formation.Teams.Count)
            return;
        formation.Current = team - 1;
        // Raised before it is passed on, so the first hero waits 0.05 seconds and the third 0.15.
        // Empty places add nothing.
        var delay = 0f;
        foreach (var (place, hero) in places.Zip(formation.Team.Heroes))
            if (hero > 0)
                place.Show(formation.Heroes[hero], advice, HighFall, delay += FallPause);
            else
                place.Clear();
        RefreshTeam();
    }

    /// <summary>Puts a hero into the team or takes one out.</summary>
    public void AddHeroBattle(int hero)
    {
        // During the dragging lesson a click must not add or remove heroes.
        if (NewPlayerGuideManager.Instance is { isGuideOpen: true, mCurrentEvent: PlayerGuideType.DragHeroBattleComplete })
            return;
        var card = teamPanel.CardOf(hero);
        // Removing is tried first. A result of 0 or more is the place the hero has left; a
        // negative one means the hero was not in the team, so placing is tried next.
        if (formation.Remove(hero) is >= 0 and var left)
        {
            places[left].Clear();
            if (card is not null && teamPanel.Node.Active)
                Fly(hero, places[left].Node, card.Node, null);
        }
        else if (formation.Place(hero) is >= 0 and var taken)
        {
            // The formation already holds the hero here, and only the view waits for the flight.
            // Loading now uses that time to get the model ready.
            UIManager.Instance.Assets.Load(GameCommon.GetModelResource(hero));
            Fly(hero, card!.Node, places[taken].Node, () =>
            {
                // Meanwhile the player may have thought better of it.
                if (formation.Team.Heroes[taken] == hero)
                    places[taken].Show(formation.Heroes[hero], advice, ShortFall);
            });
            NewPlayerGuideManager.Instance.Tell(PlayerGuideType.BattleHeroComplete);
            NewPlayerGuideManager.Instance.Tell(PlayerGuideType.ClickHeroBattle);
        }
        else
        {
            // Neither removed nor placed: the card shakes if there is one, and WhyNot supplies the
            // reason.
            card?.Refuse();
            GameCommon.Refuse(formation.WhyNot(hero));
        }

        teamPanel.Select(hero);
        RefreshTeam();
    }

    void Fly(int hero, Node from, Node to, Action? landed)
    {
        var card = GameCommon.AddCommonHeroHeadItem(flights, 0.78f);
        card.SetData(formation.Heroes[hero]);
        // World positions are used because card and stone hang under other parents than the flying
        // copy, which lives only until it lands.
        card.Node.WorldPosition = from.WorldPosition;
        card.Node.ScaleTo(0.5f, FlightSeconds);
        card.Node.MoveWorldTo(to.WorldPosition, FlightSeconds).Then(() =>
        {
            card.Node.Destroy();
            landed?.Invoke();
        });
    }

    /// <summary>What the player has to reach for a lesson: skills to link, by their place in the plan, or heroes to drag and where they may stand.</summary>
    public IEnumerable<Node> ForLesson(PlayerGuideType lesson, IReadOnlyList<int> wanted)
    {
        if (lesson == PlayerGuideType.MakeComboQueue)
            return focusPanel.Node.Active ? wanted.Select(focusPanel.RowAt).OfType<Node>() : [];
        if (!teamPanel.Node.Active)
            return [];
        // Each hero leads to the first empty stone of its own row; row 1 skips the front stones.
        // Two heroes of one row find the same stone, which Distinct below reduces to one.
        var free = wanted.Select(hero => places.Skip(Formation.RowOf(hero) * FormationTeam.Row).Take(FormationTeam.Row).FirstOrDefault(static place => place.heroId <= 0)?.Node);
        // OfType drops the nulls left by heroes without a card and by rows without a free stone.
        return wanted.Select(hero => teamPanel.CardOf(hero)?.Node).Concat(free).OfType<Node>().Distinct();
    }

    /// <summary>Heroes of the same row change places.</summary>
    void ExchangePosition(UI_ForMationPlace from, UI_ForMationPlace to)
    {
        int source = Array.IndexOf(places, from), target = Array.IndexOf(places, to);
        // A refused move leaves figures and team untouched.
        if (!formation.Move(source, target))
            return;
        Stage.PlaySound("click");
        from.SwapFigures(to);
        // Move has already changed the team, so each stone reads its new hero from there, or null
        // if it is now empty. ShowHero is used instead of Show so that nobody falls and greets
        // again.
        foreach (var place in (ReadOnlySpan<int>)[source, target])
            places[place].ShowHero(formation.Heroes.GetValueOrDefault(formation.Team.Heroes[place]), advice);
        RefreshTeam();
        NewPlayerGuideManager.Instance.Tell(PlayerGuideType.DragHeroBattleComplete);
    }

    void MarkOtherRow(UI_ForMationPlace held, bool on)
    {
        // Whole-number division gives 0 for the front row and 1 for the back. While a hero is
        // held, the stones of the other row carry the stop mark; letting go takes it off
        // everywhere.
        var row = Array.IndexOf(places, held) / FormationTeam.Row;
        for (var i = 0; i < places.Length; i++)
            places[i].SetStopImageState(on && i / FormationTeam.Row != row);
    }

    /// <summary>
    /// The station type counts from 1: front is 1, back is 2.
    /// </summary>
    void ExplainPlace(UI_ForMationPlace place) => GameCommon.PushTips(GameCommon.GetHeroStationTypeDes(Array.IndexOf(places, place) / FormationTeam.Row + 1),
        LanguageManager.GetValue(Array.IndexOf(places, place) < FormationTeam.Row ? "Formation_FrontHint" : "Formation_BackHint"), place.emptyButton.Node.WorldPosition, place.emptyButton.Node.Rect!.Size);

    void ShowSelectHeroPanel(int hero)
    {
        if (teamPanel.CardOf(hero) is { } card && formation.Heroes.TryGetValue(hero, out var info))
            showContent.Show(info, card.Node);
    }

    /// <summary>
    /// Redraws what follows from the team except the figures, which callers put on or take off the
    /// stones themselves.
    /// </summary>
    void RefreshTeam()
    {
        teamPanel.Refresh(formation);
        // A hidden plan can wait, since turning to its tab calls Show anyway.
        if (focusPanel.Node.Active)
            focusPanel.Show(formation);

        // Who has just been chosen is still on the way to the stone.
        foreach (var (place, hero) in places.Zip(formation.Team.Heroes))
            place.SetRootImageState(formation.IsFull && hero == 0);
        // The comparison with Teams.Count has to come first; it keeps tab 3 from reading Teams[2]
        // when there are two teams.
        foreach (var tab in teamItems)
            tab.SetState(tab.index == formation.Current + 1, tab.index <= formation.Teams.Count && formation.Teams[tab.index - 1].Count > 0);
        FormationCaptain.ShowIcon(selectUltimateSkillIcon, formation.Team.CaptainSkill);
        RefreshStrength();
        RefreshObstacle();
        if (Mode.IsLive)
            RefreshBalanceFraction();
    }

    void RefreshStrength()
    {
        // Where heroes are shared, the two sides are the player's own first two teams, so such a
        // mode needs at least two. Otherwise it is the current team against the enemy.
        if (Mode.SharesHeroes)
            power.Show(formation.StrengthOf(formation.Teams[0]), formation.StrengthOf(formation.Teams[1]));
        else
            power.Show(formation.Strength, enemyInfoPanel.Strength);
        realTimeBattlebattleValue.Text = GameCommon.Count(formation.Strength);
    }

    void RefreshBalanceFraction()
    {
        var total = 0;
        foreach (var (place, hero) in places.Zip(formation.Team.Heroes))
        {
            var balance = formation.BalanceOf(hero);
            place.heroItem.SetScore(balance);
            total += balance;
        }

        totalAScoreText.Text = GameCommon.Count(total);
        // A total of exactly 0 counts as up.
        upImage.Node.Active = total >= 0;
        downImage.Node.Active = total < 0;
    }

    /// <summary>What keeps the fight from beginning, as a finished text; null when nothing does.</summary>
    string? Obstacle => formation.Obstacle is { } key ? LanguageManager.GetValue(key)
        : Mode.Points(request!) is { } needed && formation.Rules.Points < needed ? GameCommon.Format("Formation_PointsShort", formation.Rules.Points, needed)
        : null;

    void RefreshObstacle()
    {
        // The formation's own obstacle goes before missing points, so one reason is shown at a
        // time. With 15 points chosen and 20 needed, the text names both numbers.
        var obstacle = Obstacle;
        battleText.Node.Active = obstacle is null;
        obstacleText.Node.Active = obstacle is not null;
        battleText.Text = LanguageManager.GetValue(Mode.Gathers ? "Mist_Send" : Mode.OnlySaves ? "Formation_Save" : "Stage_SetOut");
        obstacleText.Text = obstacle ?? "";
        // Grey is only a look here; OnStartBattle tests the obstacle again and tells the player.
        battleButton.Node.IsGrey = obstacle is not null;
    }

    void OpenConditions() => UIManager.Instance.Open<UI_ForMationCondition>(panel => panel.SetData(request!.Mode, Mode.Points(request) ?? 0));

    /// <summary>Follows the rules that the player has just chosen.</summary>
    void RefreshCondition()
    {
        // When gathering, the map cell sets how many heroes may go. Other modes, and a cell
        // without a table row, use the general limit.
        var most = Mode.Gathers && GameTables.Current.ExploreData.GetElement(request!.Stage) is { } cell ? cell.minerMaxCount : Formation.MostHeroes;
        // Chosen rules are stored under the name of the mode, so each mode keeps its own.
        formation.Apply(Mode.Points(request!) is null ? FormationRules.None : FormationRules.Stored(request!.Mode.ToString()), most);
        teamPanel.SetData(formation, advice);
        // Clears only the stones whose hero is no longer in the team; the other figures stay and
        // do not fall again.
        foreach (var (place, hero) in places.Zip(formation.Team.Heroes))
            if (hero == 0 && place.heroId != 0)
                place.Clear();
        RefreshTeam();
    }

    void OnStartBattle()
    {
        if (isStarting)
            return;
        if (Obstacle is { } obstacle)
        {
            UIManager.Instance.PushFunctionTip(obstacle, TipsType.Error);
            // If the team on show has heroes but another has none, the panel turns to the empty
            // one. FindIndex gives 1 for the second team, and OnSelectTeamIndex expects 2.
            if (formation.Team.Count > 0 && formation.Teams.ToList().FindIndex(static team => team.Count == 0) is >= 0 and var empty)
                OnSelectTeamIndex(empty + 1);
            return;
        }

        // Too little stamina ends the attempt before anything is reported, saved or started.
        if (!GameCommon.IsMaterialEnough(ResourceType.Stamina, Mode.Energy(request!), autoBuy: true))
            return;
        isStarting = true;
        // Lets the player try again if the panel is still open after the pause.
        After(StartPause, () => isStarting = false);
        // Must run before the save, because it compares the plan with the stored one.
        Report();
        FormationStore.Save(formation);
        Mode.Start(formation);
        // A request with Confirmed pops the panel whatever the mode says. Any end other than these
        // two leaves it open.
        switch (request!.Confirmed is not null ? PanelEnd.Pops : Mode.End)
        {
            case PanelEnd.Pops: Pop(); break;
            case PanelEnd.Closes: CloseUI(); break;
        }
    }

    void Report()
    {
        // The label depends on whether the avatar's arena queue already holds a hero, so it too is
        // read before the save.
        if (request!.Mode == ForMationType.Pvp)
            FaceBookAnalyticsaManager.LogPVP_ManagementEvent(AClientApis.myAvatar?.OnGetHeroQueue(InitValueDefs.ArenaHeroQueueType).Exists(static hero => hero > 0) == true ? "Update" : "创建");
        if (Mode.Counted != "" && !formation.Team.Plan.IsSame(formation.Team.StoredPlan))
            FaceBookAnalyticsaManager.OnLogGuild_QueueManagment(Mode.Counted, formation.Team.Plan.Entries);
    }

    void OnCmdGetDungeonEnemy(List<int> monsters)
    {
        // The answer may come after the panel has been given another kind of fight.
        if (request!.Mode == ForMationType.ReplicaStage)
        {
            enemyInfoPanel.SetData(FormationFoes.InRows(monsters));
            RefreshStrength();
        }
    }

    /// <summary>Somebody else may stand there by now; whom the rival sends is then seen in the fight.</summary>
    void OnRival(GetRankEvent answer)
    {
        if (request!.Mode != ForMationType.PvpManual || answer.rankType != ERankType.Arena || answer.lRanks.Find(player => player.avatarID == request.Opponent) is not { } rival)
            return;
        // The panel and the formation each keep a reference to the request, so both must receive
        // the changed copy.
        formation.Request = request = request with { Opponents = rival.lHeroes };
        enemyInfoPanel.SetData(FormationFoes.Of(request));
        RefreshStrength();
    }

    /// <summary>Others of the guild may win the stop meanwhile. The team is then for the next one.</summary>
    void OnVoyage(GCGuildLevelInfo? voyage)
    {
        // An answer naming the stage already on show changes nothing.
        if (request!.Mode != ForMationType.Guild || voyage is null || voyage.levelID == request.Stage)
            return;
        GameCommon.Refuse("Guild_StageWon");
        formation.Request = request = request with { Stage = voyage.levelID };
        // The new stage may have another place and other enemies, so both are shown anew; the team
        // stays as it is.
        ShowField();
    }

    /// <summary>The server lets a duel begin that is fought by hand.</summary>
    void OnCmdChallengePvpBegin(CmdChallengePvpBegin answer)
    {
        if (request!.Mode != ForMationType.PvpManual)
            return;
        // The pattern fails for missing heroes, a missing list and an empty list alike, and each
        // ends in the same refusal.
        if (answer.heroes is not { lHeroes: { Count: > 0 } opponents })
        {
            GameCommon.Refuse("PvpDekaronNotEnough");
            return;
        }

        // The opponents come from this answer, not from the request, which may hold an older
        // line-up.
        SceneManager.Instance.StartBattle(new ManualArena(formation.Team.Chosen, opponents, answer.rewards));
    }

    void Leave()
    {
        if (Mode.IsLive)
        {
            // Confirming only tells the server that the player quits; the panel is not closed
            // here.
            GameCommon.Confirm(LanguageManager.GetValue("RealTimeBattle_Quit"), AClientApis.OnRealtimeQuit);
            return;
        }

        Pop();
        CachePoolManager.Instance.Clear();
    }

    void Explain()
    {
        if (request!.Mode == ForMationType.RealTimeBattle)
            UI_FunctionIntroduceGuide.Explain(Node);
        else
            GameCommon.OpenIntroduction(Mode.Help ?? "BattleHelp", Mode.Help is null ? 4 : 1);
    }
}
