/*
 * Supplies the processor that handles the expedition's answers from the server.
 */
namespace Client.Modules.Expedition;

public sealed class ExpeditionModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new ExpeditionProcessor(this)];
}
