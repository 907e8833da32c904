namespace Client.Modules.Chat;

public sealed class ChatSystemProcessor(Module module) : BaseProcessor(module);
