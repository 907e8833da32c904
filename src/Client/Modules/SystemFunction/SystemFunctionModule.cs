/*
 * Hands over the one processor that registers waits and shows server messages.
 */
namespace Client.Modules.SystemFunction;

public sealed class SystemFunctionModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new SystemFunctionProcessprs(this)];
}
