using Client.App;

namespace Client.Modules.Pvp;

public sealed class PvpProcessors(Module module) : Processor(module);
