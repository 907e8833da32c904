/*
 * Hands over the one processor for wait prompts and announcements.
 */
namespace Client.Modules.SystemPrompt;

public sealed class SystemPromptModule : Module
{
    protected override IReadOnlyList<Processor> ListProcessor() => [new SystemProcessors(this)];
}
