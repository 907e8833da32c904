namespace Client.Modules.PVEFarm;

public sealed class PVEFarmProcessors(Module module) : Processor(module);
