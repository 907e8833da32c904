using Client.App;

namespace Client.Modules.BackPack;

public sealed class BackPackProcessor(Module module) : BaseProcessor(module);
