namespace Client.Modules.Expedition;

public sealed class ExpeditionProcessor(Module module) : Processor(module);
