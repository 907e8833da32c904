namespace Client.Modules.ForMation;

public sealed class ForMationProcessors(Module module) : BaseProcessor(module)
{
    /// <summary>Screens that show a team look at it again once the server has stored it.</summary>
    protected override void OnInit() => Listen<SetHeroQueueEvent>(static _ => ModuleEventManager.DispatchEvent(new SetForMationEvent()));
}
