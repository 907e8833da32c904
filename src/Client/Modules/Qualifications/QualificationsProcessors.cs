/*
 * Adds nothing to Processor but the module it hands on.
 */
namespace Client.Modules.Qualifications;

public sealed class QualificationsProcessors(Module module) : Processor(module);
