/*
 * Supplies the processor that applies bag changes and announces received items.
 */
namespace Client.Modules.BackPack;

public sealed class BackPackModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new BackPackProcessor(this)];
}
