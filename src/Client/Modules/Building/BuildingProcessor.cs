using Client.App;

namespace Client.Modules.Building;

public sealed class BuildingProcessor(Module module) : BaseProcessor(module);
