/*
 * Sends lines through an AOutput whose engine log, handler and after-output callback only record,
 * so the test can see which way each line went.
 */
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class AOutputTests
{
    readonly List<string> engine = [];
    readonly List<string> handler = [];
    readonly AOutput output;
    int afterwards;

    public AOutputTests()
    {
        output = new() { EngineLog = (text, level) => engine.Add($"{level} {text}") };
        output.RegistAfterOutputDel(() => afterwards++);
    }

    [Fact]
    public void A_handler_takes_the_lines_unless_bypassed()
    {
        output.log("first", ELogLevel.Error);
        output.RegistOutputDel((text, _) => handler.Add(text));
        output.log("second");
        output.log("third", ELogLevel.Warning, bIgnoreDel: true);
        output.bDelWithTime = true;
        output.log("");

        // Once a handler is registered the engine gets only the line that bypasses it.
        Assert.Equal(["Error first", "Warning third"], engine);
        Assert.Equal("second", handler[0]);
        Assert.Matches(@"^\[Info\] \[.+\] $", handler[1]);
        // The callback runs for all four lines, whoever took them.
        Assert.Equal(4, afterwards);
    }
}
