namespace Client.Modules.Pve;

public sealed class PveProcessors(Module module) : Processor(module);
