using Client.App;

namespace Client.Modules.Recharge;

public sealed class RechargeProcessors(Module module) : Processor(module);
