/*
 * Gives the arena its one processor, built with this module as owner.
 */
namespace Client.Modules.Pvp;

public sealed class PvpModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new PvpProcessors(this)];
}
