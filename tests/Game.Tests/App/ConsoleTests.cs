using Client.App.Developer;
using Xunit;

namespace Game.Tests.App;

public class ConsoleTests
{
    [Fact]
    public void Commands_ignore_case_and_survive_errors()
    {
        var output = new StringWriter();
        var console = new ConsoleCmdBase(new StringReader("fail now\n\nHELP me\nNothing"), output);
        console.RegistConsoleCmd("Fail", _ => throw new InvalidOperationException("broken"));
        console.run();
        Assert.Contains("broken", output.ToString());
        Assert.Contains("?\t列出所有控制台项\nHelp\t列出所有控制台项\nclr\t\nFail", output.ToString());
        Assert.Contains("Not registed cmd:nothing", output.ToString());
    }
}
