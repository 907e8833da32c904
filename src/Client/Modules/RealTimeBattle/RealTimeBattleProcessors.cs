namespace Client.Modules.RealTimeBattle;

public sealed class RealTimeBattleProcessors(Module module) : Processor(module);
