using Client.App;

namespace Client.Modules.Hero;

public sealed class HeroTeamProcessor(Module module) : BaseProcessor(module);
