namespace Client.Modules.ForMation;

public sealed class ForMationModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new ForMationProcessors(this)];
}
