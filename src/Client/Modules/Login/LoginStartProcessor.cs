using Client.App;

namespace Client.Modules.Login;

public sealed class LoginStartProcessor(Module module) : BaseProcessor(module);
