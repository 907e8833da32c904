/*
 * Hands over the one processor that answers for purchases.
 */
namespace Client.Modules.Recharge;

public sealed class RechargeModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new RechargeProcessors(this)];
}
