/*
 * Supplies the processor that stores chat messages and runs the chat cooldown.
 */
namespace Client.Modules.Chat;

public sealed class ChatModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new ChatSystemProcessor(this)];
}
