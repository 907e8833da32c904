using System.Security.Cryptography;
using System.Text;
using Client.App;
using Client.Ui.Core;
using Engine.Drawing;
using Engine.Scene;
using Xunit;

namespace Game.Tests.App;

public sealed class ScriptTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("scripts").FullName;
    TestGame? game;

    public void Dispose()
    {
        game?.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Starts the game with a script of its own.</summary>
    TestGame Run(string script)
    {
        Directory.CreateDirectory(Path.Combine(folder, "lua"));
        File.WriteAllText(Path.Combine(folder, "lua/main.txt"), script);
        File.WriteAllText(Path.Combine(folder, "files.txt"), $"lua/main.txt={Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(script)))}=1");
        return game = new TestGame(folder).Start();
    }

    [Theory]
    [InlineData("io")]
    [InlineData("os")]
    [InlineData("dofile")]
    [InlineData("load")]
    [InlineData("debug")]
    [InlineData("GameMain.Instance.token")]
    [InlineData("GameMain.Instance.GetType")]
    [InlineData("UIManager.Instance.Assets")]
    [InlineData("UIManager.Instance.UIController.Stage")]
    public void Nothing_leads_out_of_the_game(string way)
    {
        Run($"local ok = {way}\nprint(ok == nil and 'closed' or 'open')");
        Assert.DoesNotContain("open", game!.Lines);
    }

    [Fact]
    public void Scripts_see_the_game()
    {
        Run("""
            print(LuaUtils.GetTableData("GameConfig").GetElement(17).Value)
            print(LuaUtils.GetTableData("Nothing") == nil)
            print(UITYPE.UI_Notice, UEvents.LoginEvent, Int2.__new(3, 4).field2)
            """);
        Assert.Contains("true", game!.Lines);
        Assert.Contains("38\tLoginEvent\t4", game.Lines);
    }

    [Fact]
    public void A_failing_script_ends_neither_pass_nor_game()
    {
        Run("""
            function onProtocol(name, args)
                print(name .. " " .. args[1].eventValue)
                error("broken")
            end
            """);
        var heard = 0;
        UEventListener.Instance.RegistEventListener("A", _ => heard++);
        UEventListener.Instance.DispatchEvent("A", "1");
        UEventListener.Instance.DispatchEvent("A", "2");
        game!.Step(2);
        Assert.Equal(2, heard);
        Assert.Equal(["A 1", "A 2"], game.Lines.Where(line => line.StartsWith("A ", StringComparison.Ordinal)));
    }

    [Fact]
    public void A_script_drives_its_panel()
    {
        game = new TestGame().Start();
        var panel = new Node("Panel", game.Stage.Root);
        var time = new Node("time", panel).Add<Label>();
        LuaManager.Instance.OnOpenWindows("Clock", panel);
        game.Step(3);
        Assert.DoesNotContain(game.Errors, error => error.StartsWith("Script", StringComparison.Ordinal));
        Assert.NotEqual("", time.Text);
        Assert.Same(panel.Get<LuaBehaviour>(), ViewManager.OpenView(panel, "Clock", panel.Get<LuaBehaviour>()!.GetLuaTable()!));
        LuaManager.Instance.OnCloseWindows("Clock");
        panel.DestroyNow();
        Assert.DoesNotContain(game.Errors, error => error.StartsWith("Script", StringComparison.Ordinal));
        Assert.Contains("closed Clock", game.Lines);
    }
}
