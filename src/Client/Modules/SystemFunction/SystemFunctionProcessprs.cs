using Client.App;

namespace Client.Modules.SystemFunction;

public sealed class SystemFunctionProcessprs(Module module) : BaseProcessor(module);
