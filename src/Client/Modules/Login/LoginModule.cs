namespace Client.Modules.Login;

public sealed class LoginModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new LoginStartProcessor(this)];
}
