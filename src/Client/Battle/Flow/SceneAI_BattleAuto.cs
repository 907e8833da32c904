using System.Globalization;
using Client.Battle.Hud;
using Client.Battle.Results;
using Client.Battle.View;
using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;

namespace Client.Battle.Flow;

/// <summary>
/// Leads a battle through its phases, from setting it up to the window that closes it. All of that is one routine, which
/// ends with this component: nothing can act for a battle that was left.
/// </summary>
public sealed class SceneAI_BattleAuto : Component
{
    // Seconds. Those of the fight stand still with it.
    const float BeforeWave = 1, FirstCall = 1.1f, AfterWave = 1.2f, BeforeTale = 3, BeforeVictory = 2.5f, BetweenBouts = 1;

    /// <summary>Seen and heard in most battles, besides the field itself. Read while that is set up, so that no moment of the fight has to wait for it.</summary>
    static readonly string[] Needed =
    [
        "stage/battle-floor", "stage/cinema-bar", "ui/dusk", "stage/letter-wings", "stage/letter-anchor", "Game/Effect/UI/confetti", "Game/Effect/UI/rain", "Game/Model/chest",
        "Game/Sound/SE/special", "Game/Sound/SE/awaken", "Game/Sound/SE/ultimate", "Game/Sound/BattleSE/critical", "Game/Sound/BattleSE/heavy",
        "Game/Sound/SE/victory", "Game/Sound/SE/defeated", "Game/Sound/SE/PVEstar", "Game/Sound/SE/openbox", "Game/Sound/BGS/newpvemusic",
    ];

    /// <summary>How dark the field lies behind chest and results.</summary>
    const float BehindResults = 0.6f;

    readonly List<GCPVPBattleResult> results = [];
    bool isSkipped;

    /// <summary>When the fight was over.</summary>
    double ended;

    /// <summary>Everybody stands ready, and the loading screen may go.</summary>
    public bool preLoadOver { get; private set; }

    /// <summary>Why the battle could not be set up.</summary>
    public Exception? Fault { get; private set; }

    public BattlePhase BattlePhash
    {
        get;
        private set
        {
            field = value;
            Stage.Guard(() => PhaseChanged?.Invoke(value), $"{value}");
        }
    }

    /// <summary>For the display, which has its own to do in each phase.</summary>
    public event Action<BattlePhase>? PhaseChanged;

    public BattlePlan Plan { get; private set; } = null!;

    /// <summary>The present bout and its number, from 0.</summary>
    public Fight Fight { get; private set; } = null!;
    public int Bout { get; private set; }

    /// <summary>Of every bout that is over.</summary>
    public IReadOnlyList<GCPVPBattleResult> Results => results;

    public BattleComponent Field { get; private set; } = null!;

    public BattleClock Clock { get; } = new();

    /// <summary>Known from the phase Finish on.</summary>
    public Outcome? Outcome { get; private set; }

    /// <summary>How it ends for whoever leaves now: lost, with the waves that are over.</summary>
    Outcome Left => new(BATTLE_SIDE.B, 0, 0, 0, Fight.Wave, new());

    public bool IsVictory => Outcome is { } outcome && Plan.IsVictory(outcome);

    /// <summary>Without it the player can only wait. Fights go on, as they are decided here or known already.</summary>
    public bool NeedsServer => Plan.IsLive || BattlePhash >= BattlePhase.Ending;

    /// <summary>The player has heard how it ended, and is in the window that follows.</summary>
    public bool HasTold { get; private set; }

    /// <summary>What the battle has brought.</summary>
    public IReadOnlyList<ItemInfo> Rewards { get; private set; } = [];

    /// <summary>The player does not want to hear stories in this battle.</summary>
    public bool isSkipStory { get; set; }

    public void Begin(BattlePlan plan, BattleComponent field)
    {
        (Plan, Field) = (plan, field);
        (field.Clock, field.OwnSide) = (Clock, plan.Hud.OwnSide);
        Run(CoroutineManagerMonoBehaviour.Catch(Lead(), Fail));
    }

    /// <summary>Goes to the end of the fight, and of all bouts that would follow.</summary>
    public void SkipBattle() => isSkipped = true;

    /// <summary>The player does not want to fight on.</summary>
    public void Leave() => Plan.Abandon?.Invoke();

    /// <summary>The battle is being left: gives all characters back to the pool and takes away what still flies.</summary>
    public void CacheAllCharacter()
    {
        if (Field.Exists())
            Field.Clear();
    }

    /// <summary>Holds the battle, as when the server is lost that decides it, or lets it go on.</summary>
    public void SetPause(bool isPause)
    {
        if (isPause)
            Clock.Hold(this);
        else
            Clock.Release(this);
    }

    /// <summary>The player is signed in again after a lost connection.</summary>
    public void Reconnected()
    {
        if (!Plan.IsLive && Clock.IsHeldBy(this) && BattlePhash == BattlePhase.Battle)
            UIManager.Instance.GetUIScript<UI_BattleMain>()?.StartCountDownTime();
        SetPause(false);
    }

    IEnumerator<Wait> Lead()
    {
        var seenWinner = BATTLE_SIDE.NONE;
        for (;; Bout++)
        {
            var setUp = Task.Run(Plan.Bouts[Bout]);
            while (!setUp.IsCompleted)
                yield return Wait.EndOfFrame; // a fault has to reach this routine, not end it
            Fight = setUp.GetAwaiter().GetResult();
            var isShown = !isSkipped;
            foreach (var wait in isShown ? ShowBout() : [])
                yield return wait;

            if (isSkipped)
                Fight.Skip();
            if (isSkipped && isShown)
                Field.Settle(Fight.Teams);
            if (isShown)
                seenWinner = Fight.Winner;
            results.Add(Fight.Teams);
            if (Bout == Plan.Bouts.Count - 1)
                break;
            if (isSkipped)
                continue;
            BattlePhash = BattlePhase.SwitchTeam;
            yield return Wait.Seconds(BetweenBouts);
            Field.Clear();
        }

        // Whoever has won the last bout that was seen, but not the match, has no place below the word that ends it.
        if (seenWinner != Fight.Winner)
            Field.Clear();
        Conclude();
        foreach (var wait in End())
            yield return wait;
    }

    IEnumerable<Wait> ShowBout()
    {
        BattlePhash = BattlePhase.Initialize;

        // One fight may lead into the next many times, without a change of scene that would give anything back.
        if (!preLoadOver)
            CachePoolManager.Instance.ClearPart(Fight.Teams.heroAInit.Concat(Fight.Teams.heroBInit).Concat(Fight.Coming).CountBy(static hero => hero.contentID).ToDictionary());
        var others = UIManager.Instance.Assets.Load([.. Needed, $"Game/Sound/BGS/{Plan.Hud.Music}"]);
        var loading = Field.Load(Fight, [.. Plan.Places.Skip(Bout)]);
        while (loading.MoveNext())
            yield return loading.Current;
        yield return Wait.For(others.Task);
        UIManager.Instance.OpenUIWindow(UITYPE.UI_BattleMain);
        yield return Wait.NextFrame; // the scene switch has its own to do in the next one
        preLoadOver = true;
        while (SceneManager.Instance.isChangeScene)
            yield return Wait.EndOfFrame;

        SceneManager.Instance.sceneChangeAfter = GoBack;
        OpenBattle.Remember(Plan, Left);
        BattlePhash = BattlePhase.EnterBattleField;

        // Who meets whom is to be seen at any speed.
        Clock.Tempo = 1 / Clock.Speed;
        foreach (var wait in WalkIn())
            yield return wait;
        Clock.Tempo = 1;
        foreach (var wait in FightWaves())
            yield return wait;
    }

    IEnumerable<Wait> WalkIn()
    {
        yield return Wait.For(Field.Run(Field.WalkIn()));
        foreach (var wait in Pause(BeforeWave))
            yield return wait;
    }

    /// <summary>Lasts equally long at any speed, but no time passes while the battle is held.</summary>
    IEnumerable<Wait> Pause(float seconds)
    {
        for (; seconds > 0; seconds -= Clock.IsHeld ? 0 : Stage.Time.Delta)
            yield return Wait.NextFrame;
    }

    IEnumerable<Wait> FightWaves()
    {
        for (var isFirst = true;; isFirst = false)
        {
            BattlePhash = BattlePhase.ProLogue;
            foreach (var wait in Tell(UITYPE.UI_Story, Plan.Stories?.Before, Fight.Wave))
                yield return wait;
            BattlePhash = BattlePhase.Start;
            if (isFirst || Plan.Hud.Bosses.Contains(Fight.Wave))
                foreach (var wait in Pause(FirstCall))
                    yield return wait;

            BattlePhash = BattlePhase.Battle;

            // What cannot be shown has happened all the same, and costs nobody the fight.
            Action<BEXScript_ActionBase> onField = Field.Show, show = record => CoroutineManagerMonoBehaviour.Guard(record, onField);
            while (!isSkipped && !Fight.Advance(Stage.Time.Delta * Clock.Pace, show))
                yield return Wait.NextFrame;

            var hasWon = Fight.Winner == BATTLE_SIDE.A;
            if (isSkipped || !Fight.GoOn())
                yield break;
            if (Plan.PaysWaves)
                OpenBattle.Remember(Plan, Left);
            BattlePhash = hasWon ? BattlePhase.ExitScene : BattlePhase.SwitchTeam;
            if (hasWon)
            {
                Field.Regroup();
                foreach (var wait in Tell(UITYPE.UI_Story, Plan.Stories?.AfterWin, Fight.Wave - 1))
                    yield return wait;
            }

            for (var left = AfterWave; left > 0; left -= Stage.Time.Delta * Clock.Pace)
                yield return Wait.NextFrame;
            yield return Wait.For(Field.Run(Field.LoadWave(Fight)));
            foreach (var wait in WalkIn())
                yield return wait;
        }
    }

    void Conclude()
    {
        var outcome = new Outcome(Fight.Winner, 0, Fight.Fallen, Fight.TimeElapsed, Fight.Wave, Fight.Teams)
        {
            Casts = Fight.Casts,
            IsManual = !Fight.IsAutomatic,
            Speed = string.Create(CultureInfo.InvariantCulture, $"x{Clock.Speed}"),
        };
        Outcome = outcome.Winner == Plan.Hud.OwnSide ? outcome with { Stars = Math.Clamp(Plan.Grade(outcome), 1, 3) } : outcome;
        OpenBattle.Remember(Plan, Outcome, IsVictory);
        Clock.Speed = 1;
        BattlePhash = BattlePhase.Finish;
        Field.Celebrate(Fight.Winner);
    }

    IEnumerable<Wait> End()
    {
        var outcome = Outcome!;
        ended = Stage.Time.Total;
        BattlePhash = BattlePhase.Ending;
        foreach (var wait in TellEnding(outcome))
            yield return wait;

        BattlePhash = BattlePhase.Result;
        Plan.Mention?.Invoke(outcome);
        if (Plan.EndsSilently)
        {
            SceneManager.Instance.EnterCityMain();
            yield break;
        }

        if (Plan.Report is not null)
            yield return Wait.For(OpenBattle.Report());
        if (!IsVictory)
            OpenBattle.Forget();
        while (Stage.Time.Total - ended < BeforeVictory)
            yield return Wait.NextFrame;
        foreach (var wait in TellResult())
            yield return wait;
    }

    /// <summary>The match of which this was one fight has ended without another one.</summary>
    public void TellAgain()
    {
        // Whoever has won the last bout, but not the match, has no place below the word that ends it.
        if (IsVictory != (Fight.Winner == Plan.Hud.OwnSide))
            Field.Clear();
        BattlePhash = BattlePhase.Result;
        Run(CoroutineManagerMonoBehaviour.Catch(TellResult().GetEnumerator(), Fail));
    }

    IEnumerable<Wait> TellResult()
    {
        HasTold = false;
        Rewards = Plan.Earnings?.Invoke(Outcome!) ?? Plan.Rewards;
        var (windows, goesOn) = (UIManager.Instance, Plan.GoesOn());
        if (windows.Open<UI_BattleVictory>() is { } word)
        {
            if (IsVictory)
                word.SetVictory(Outcome!.Stars);
            else
                word.SetDefeated();
        }

        foreach (var wait in UntilClosed(UITYPE.UI_BattleVictory))
            yield return wait;

        // However long the next window takes to appear, no daylight flashes up in between.
        Field.Dim(BehindResults, 0.3f);
        if (IsVictory && GameCommon.Sum(Rewards.Where(static item => item.num > 0)) is { Count: > 0 } items && windows.Open<UI_BoxRewardPreview>(panel => panel.SetData(items)) is not null)
            foreach (var wait in UntilClosed(UITYPE.UI_BoxRewardPreview))
                yield return wait;

        if (goesOn)
        {
            BattlePhash = BattlePhase.SwitchTeam;
            yield return Wait.Seconds(BetweenBouts);
            if (!Plan.GoesOn())
            {
                // Somebody has given up the match meanwhile, and it may have another winner.
                TellAgain();
                yield break;
            }
        }

        HasTold = true;
        OpenBattle.Forget();
        if (!windows.OpenUIWindow(Plan.Closing(IsVictory)))
            SceneManager.Instance.EnterCityMain();
    }

    IEnumerable<Wait> TellEnding(Outcome outcome)
    {
        if (Plan.Stories is not { } stories)
            return [];
        IEnumerable<Wait>[] parts = outcome.IsWon
            ? [Tell(UITYPE.UI_AnimationStory, stories.AnimatedAfterWin, 0), Tell(UITYPE.UI_Story, stories.AfterWin, outcome.Wave), Tell(UITYPE.UI_AnimationStory, stories.AnimatedAfterWin, 1)]
            : [Tell(UITYPE.UI_Story, stories.AfterLoss, outcome.Wave)];
        return parts.SelectMany(static part => part);
    }

    /// <summary>Shows a story if there is one, and waits until it was told.</summary>
    IEnumerable<Wait> Tell(UITYPE window, IReadOnlyList<int>? stories, int index)
    {
        if (isSkipStory || stories is null || index < 0 || index >= stories.Count || stories[index] < 1 || !DataManager.Instance.pveStageData.HeardStories.Add((window, stories[index])))
            yield break;

        // One with pictures covers the whole field, and the winners are to be seen first.
        while (window == UITYPE.UI_AnimationStory && Stage.Time.Total - ended < BeforeTale)
            yield return Wait.NextFrame;
        if (!UIManager.Instance.OpenUIWindow(window))
            yield break;
        var opened = UIManager.Instance.GetUIData(window)?.uibase;

        // What ends the first lessons is to be read.
        if (opened is UI_Story talk)
            talk.isPveStory = BattlePhash != BattlePhase.Ending || Plan.Hud.Lessons != Lessons.FirstSteps;
        if (opened is IStoryPanel panel)
            Stage.Guard(() => panel.SetStoryData(stories[index]), $"story {stories[index]}");
        else
            UIManager.Instance.CloseUI(window);
        foreach (var wait in UntilClosed(window))
            yield return wait;
    }

    static IEnumerable<Wait> UntilClosed(UITYPE window)
    {
        while (UIManager.Instance.IsOpen(window))
            yield return Wait.EndOfFrame;
    }

    /// <summary>Whoever fights on stays; everybody else finds the screen again from which they came.</summary>
    void GoBack(SceneType scene)
    {
        if (scene != SceneType.CityMain)
            return;
        OpenBattle.Forget();
        Plan.Return?.Invoke();
        UIManager.Instance.RestoreWayBack(SceneManager.Instance.WayBack);
    }

    void Fail(Exception error)
    {
        Fault = error;
        OpenBattle.Forget();
        if (preLoadOver)
            SceneManager.Instance.GiveUpBattle(error);
    }
}
