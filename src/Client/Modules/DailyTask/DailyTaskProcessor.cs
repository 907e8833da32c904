using Client.App;

namespace Client.Modules.DailyTask;

public sealed class DailyTaskProcessor(Module module) : BaseProcessor(module);
