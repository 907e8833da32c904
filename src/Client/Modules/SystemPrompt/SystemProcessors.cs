using Client.App;

namespace Client.Modules.SystemPrompt;

public sealed class SystemProcessors(Module module) : Processor(module);
