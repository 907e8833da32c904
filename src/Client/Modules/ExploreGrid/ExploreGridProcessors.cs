namespace Client.Modules.ExploreGrid;

public sealed class ExploreGridProcessors(Module module) : BaseProcessor(module);
