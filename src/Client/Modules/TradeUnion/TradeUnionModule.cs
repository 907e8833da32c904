/*
 * Hands over the one processor that listens for guild news.
 */
namespace Client.Modules.TradeUnion;

public sealed class TradeUnionModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new TradeUnionProcessor(this)];
}
