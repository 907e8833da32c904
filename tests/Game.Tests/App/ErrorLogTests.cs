using Shared.Util;
using Xunit;

namespace Game.Tests.App;

public sealed class ErrorLogTests
{
    [Fact]
    public void The_last_runs_are_kept_without_secrets()
    {
        var folder = Directory.CreateTempSubdirectory("errors").FullName;
        try
        {
            GameMain.Instance.token = "open-sesame";
            for (var run = 1; run <= 7; run++)
            {
                var log = new ErrorLog(folder);
                log.Write($"run {run} failed with open-sesame");
                log.Write("and went on");
                log.Write("and went on");
            }

            Assert.Equal(5, Directory.GetFiles(folder).Length);
            Assert.Contains("run 3", File.ReadAllText(Path.Combine(folder, "errors.4.txt")), StringComparison.Ordinal);
            var last = File.ReadAllLines(Path.Combine(folder, "errors.txt"));
            Assert.Equal(2, last.Length);
            Assert.EndsWith("run 7 failed with ~", last[0], StringComparison.Ordinal);
        }
        finally
        {
            GameMain.Instance.token = "";
            Directory.Delete(folder, recursive: true);
        }
    }

    [Fact]
    public void A_log_on_a_full_disk_stops_nobody()
    {
        var console = Console.Out;
        try
        {
            Console.SetOut(new StreamWriter(new FileStream("/dev/full", FileMode.Open, FileAccess.Write, FileShare.ReadWrite, bufferSize: 0)) { AutoFlush = true });
            new AOutput().log("Nobody reads this");
        }
        finally
        {
            Console.SetOut(console);
        }
    }
}
