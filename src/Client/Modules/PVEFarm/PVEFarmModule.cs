namespace Client.Modules.PVEFarm;

public sealed class PVEFarmModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new PVEFarmProcessors(this)];
}
