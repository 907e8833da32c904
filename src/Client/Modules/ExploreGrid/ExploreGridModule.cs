namespace Client.Modules.ExploreGrid;

public sealed class ExploreGridModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new ExploreGridProcessors(this)];
}
