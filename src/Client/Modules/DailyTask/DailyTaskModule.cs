/*
 * Supplies the processor that refreshes task dots and logs completed tasks.
 */
namespace Client.Modules.DailyTask;

public sealed class DailyTaskModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new DailyTaskProcessor(this)];
}
