/*
 * Supplies a single processor, which so far adds no listeners itself.
 */
namespace Client.Modules.Qualifications;

public sealed class QualificationsModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new QualificationsProcessors(this)];
}
