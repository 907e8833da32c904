using Client.App.Features;
using Engine.Scene;
using Shared.Util;
using Xunit;

namespace Game.Tests.App;

public sealed class FrameTests : IDisposable
{
    static readonly List<string> log = [];
    readonly List<string> faults = [];

    public FrameTests()
    {
        log.Clear();
        CoroutineManagerMonoBehaviour.Init(new Stage { Failed = (error, where) => faults.Add(where) });
    }

    public void Dispose() => Singletons.Clear();

    sealed class Quiet(Module module) : Processor(module)
    {
        protected override void OnInit() => log.Add("quiet in");
        protected override void OnUpdate() => throw new InvalidOperationException();
    }

    sealed class Listener(Module module) : BaseProcessor(module)
    {
        protected override void OnInit() => Listen<Level>(static news => log.Add($"{news}"));
        protected override void OnUpdate() => log.Add("update");
        protected override void OnRemove() => log.Add("out");
    }

    sealed record Level(int Number) : IModuleEvent<Level>;

    sealed class Feature : Module
    {
        protected override IReadOnlyList<Processor> ListProcessor() => [new Quiet(this), new Listener(this)];
    }

    sealed class Twins : Frame
    {
        protected override IReadOnlyList<Module> ListModules() => [new Feature(), new Feature()];
    }

    sealed class Game : Frame
    {
        protected override IReadOnlyList<Module> ListModules() => [new Feature()];
    }

    [Fact]
    public void Features_live_from_registration_to_removal()
    {
        var frame = new Game();
        ModuleEventManager.DispatchEvent(new Level(7));
        frame.OnUpdate();
        Assert.Equal(["quiet in", "Level { Number = 7 }", "update"], log);
        Assert.Equal([nameof(Quiet)], faults);

        frame.RemoveAll();
        ModuleEventManager.DispatchEvent(new Level(8));
        frame.OnUpdate();
        Assert.Equal("out", log[^1]);
        Assert.False(frame.HasModule<Feature>());
    }

    [Fact]
    public void Features_are_there_once()
    {
        var error = Assert.Throws<InvalidOperationException>(() => new Twins());
        Assert.Contains(nameof(Feature), error.Message);
    }
}
