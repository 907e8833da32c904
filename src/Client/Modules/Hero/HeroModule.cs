namespace Client.Modules.Hero;

public sealed class HeroModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new HeroTeamProcessor(this)];
}
