/*
 * Supplies the processor that refreshes the city's buildings after a level-up.
 */
namespace Client.Modules.Building;

public sealed class BuildingModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new BuildingProcessor(this)];
}
