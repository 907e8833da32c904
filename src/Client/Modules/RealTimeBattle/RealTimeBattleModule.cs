/*
 * Hands over the one processor that follows live matches.
 */
namespace Client.Modules.RealTimeBattle;

public sealed class RealTimeBattleModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new RealTimeBattleProcessors(this)];
}
