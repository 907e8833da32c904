using Client.App;

namespace Client.Modules.ForMation;

public sealed class ForMationProcessors(Module module) : BaseProcessor(module);
