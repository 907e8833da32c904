using Engine.Assets;
using Engine.Motion;
using Engine.Scene;
using Xunit;

namespace Game.Tests.EngineTests;

public class LifeCycleTests
{
    readonly List<string> log = [];
    readonly Stage stage = new();

    sealed class Witness(string name, List<string> log) : Component
    {
        protected override void Created() => log.Add($"{name} created");
        protected override void Activated() => log.Add($"{name} activated");
        protected override void Started() => log.Add($"{name} started");
        protected override void Update(Time time) => log.Add($"{name} update");
        protected override void LateUpdate(Time time) => log.Add($"{name} late");
        protected override void Deactivated() => log.Add($"{name} deactivated");
        protected override void Destroyed() => log.Add($"{name} destroyed");

        public Routine Work()
        {
            return Run(Steps());
            IEnumerator<Wait> Steps()
            {
                try
                {
                    log.Add("busy");
                    yield return Wait.Seconds(1);
                    log.Add("done");
                }
                finally
                {
                    log.Add("free");
                }
            }
        }
    }

    void Expect(string expected)
    {
        Assert.Equal(expected, string.Join(", ", log));
        log.Clear();
    }

    Witness Add(string name, Node parent) => new Node(name, parent).Add(new Witness(name, log));

    [Fact]
    public void Steps_come_in_order()
    {
        stage.Step(0.1f);
        Add("a", stage.Root);
        Expect("a created, a activated");

        // Those who open something have the rest of the frame to fill it in.
        stage.Step(0.1f);
        Expect("a started, a update, a late");
        stage.Step(0.1f);
        Expect("a update, a late");

        // Within a frame, whoever adds something has the rest of it to fill it in; then it starts, before anybody sees it.
        stage.Post(() => Add("b", stage.Root));
        stage.Step(0.1f);
        Expect("b created, b activated, a update, a late, b started");
        stage.Root.Children[1].DestroyNow();
        log.Clear();

        stage.Root.Children[0].Active = false;
        stage.Step(0.1f);
        stage.Root.Children[0].Active = true;
        stage.Step(0.1f);
        Expect("a deactivated, a activated, a update, a late");
    }

    [Theory]
    [InlineData(true, "b deactivated, b destroyed, called")]
    [InlineData(false, "b deactivated, called, b destroyed")]
    public void The_destroyed_is_absent_at_once(bool now, string expected)
    {
        var parent = new Node("a", stage.Root);
        var witness = Add("b", parent);
        log.Clear();

        if (now)
            witness.Node.DestroyNow();
        else
            witness.Node.Destroy();
        log.Add("called");
        Assert.False(witness.Exists());
        Assert.Empty(parent.Children);
        stage.Step(0.1f);
        Expect(expected);
    }

    [Fact]
    public void Work_ends_with_its_owner_and_cleans_up()
    {
        var witness = Add("a", stage.Root);
        log.Clear();
        witness.Work();
        Expect("busy");

        witness.Node.Active = false;
        Expect("free, a deactivated");
        stage.Step(0.3f);
        witness.Node.Active = true;
        var work = witness.Work();
        for (var i = 0; i < 3; i++)
            stage.Step(0.3f);
        Assert.True(work.IsRunning);
        for (var i = 0; i < 2; i++)
            stage.Step(0.3f);
        Assert.False(work.IsRunning);
        Assert.Equal(["busy", "done", "free"], log.Where(l => !l.StartsWith('a')));
    }

    [Fact]
    public void Failing_work_is_told_once_and_stops_nobody_else()
    {
        var errors = new List<string>();
        stage.Failed = (error, _) => errors.Add(error.Message);
        stage.Routines.Start(Waiting());
        for (var i = 0; i < 3; i++)
            stage.Step(0.1f);
        Assert.Equal(["no answer"], errors);
        Expect("free");

        var witness = Add("a", stage.Root);
        witness.Run(Unclean());
        witness.Work();
        log.Clear();
        witness.Node.DestroyNow();
        Assert.Equal(["no answer", "not clean"], errors);
        Expect("free, a deactivated, a destroyed");

        IEnumerator<Wait> Waiting()
        {
            try
            {
                yield return Wait.Until(() => throw new InvalidOperationException("no answer"));
            }
            finally
            {
                log.Add("free");
            }
        }

        static IEnumerator<Wait> Unclean()
        {
            try
            {
                yield return Wait.Seconds(1);
            }
            finally
            {
                throw new InvalidOperationException("not clean");
            }
        }
    }

    sealed class Ticker : Component
    {
        public float Passed { get; private set; }

        protected override void Update(Time time) => Passed += time.Delta;
    }

    [Fact]
    public void A_node_sets_the_pace_for_all_below_it()
    {
        var field = new Node("field", stage.Root) { Pace = 2 };
        var below = new Node("below", field) { Pace = 0.25f };
        var ticker = below.Add(new Ticker());
        var (inPace, inRealTime, isWoken) = (0f, 0f, false);
        stage.Step(0);
        below.Animate(1, t => inPace = t).Eased(Ease.Linear);
        below.Animate(1, t => inRealTime = t).Eased(Ease.Linear).InRealTime();
        ticker.After(0.15f, () => isWoken = true);
        for (var i = 0; i < 2; i++)
            stage.Step(0.1f);
        Assert.Equal((0.1f, 0.1f, 0.2f, false), (ticker.Passed, inPace, inRealTime, isWoken));

        // Elsewhere time passes as usual; a pause above holds everything.
        below.Parent = stage.Root;
        below.Pace = 1;
        stage.Step(0.1f);
        Assert.Equal((0.2f, true), (ticker.Passed, isWoken));
        (field.Pace, below.Parent) = (0, field);
        stage.Step(0.1f);
        Assert.Equal(0.2f, ticker.Passed);
    }

    [Fact]
    public void A_scene_replaces_the_one_before()
    {
        var scenes = new Scenes(stage, new AssetStore(stage));
        scenes.Add("city", [], scene => Add("city", scene));
        scenes.Add("battle", [], scene => Add("battle", scene));
        foreach (var (name, expected) in new[] { ("city", "city created, city activated, city started"), ("battle", "city update, city deactivated, city destroyed, battle created, battle activated, battle started") })
        {
            var change = scenes.Change(name);
            Assert.True(SpinWait.SpinUntil(() => change.Loading.IsDone, TimeSpan.FromSeconds(5)));
            stage.Step(0);
            Assert.Equal((true, 1, name), (change.IsDone, change.Progress, scenes.Current?.Name));
            Expect(expected);
        }
    }
}
