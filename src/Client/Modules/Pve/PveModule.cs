namespace Client.Modules.Pve;

public sealed class PveModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new PveProcessors(this)];
}
