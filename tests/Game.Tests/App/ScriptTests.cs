/*
 * Runs Lua scripts inside the whole client and checks what they can reach, how they work with
 * windows, events and the server, and what becomes of those that fail or never end. Run puts the
 * script on the test's web services and starts a game on the test's folder. Tests then either look
 * at once at what the script has printed, or dispatch events and step frames so that onProtocol
 * can answer. Printed text is read from game.Lines and failures from game.Errors, so both sides
 * meet in the log and nowhere else.
 */
using Engine.Ui;
using Game.Tests.Startup;
using Xunit;

namespace Game.Tests.App;

public sealed class ScriptTests : IDisposable
{
    /// <summary>
    /// Passed to TestGame as its device, which therefore does not delete it; Dispose has to.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("scripts").FullName;
    readonly TestWeb web = new();
    /// <summary>
    /// Null until a test has started a game, hence the check in Dispose and the null-forgiving
    /// reads after Run.
    /// </summary>
    TestGame? game;

    /// <summary>Without news the notice board would close before a script could show anything on it.</summary>
    public ScriptTests() => web["/notice"] = Convert.ToBase64String("All is well"u8);

    /// <summary>
    /// The game goes first because it still uses the web services and the folder; the folder can go
    /// once nobody writes to it.
    /// </summary>
    public void Dispose()
    {
        game?.Dispose();
        web.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Starts the game with a script of its own.</summary>
    TestGame Run(string script)
    {
        // The script has to be on offer before the game starts, as tests look for its output as
        // soon as Run returns.
        web.Offer("lua/main.txt", script);
        // With web services brought along, Start waits for the module list but not for server info
        // or for the connect window to close.
        return game = new TestGame(folder, web).Start();
    }

    /// <summary>
    /// Names without a dot are Lua globals that must be nil; paths with dots lead to members of
    /// client objects that must refuse access.
    /// </summary>
    [Theory]
    [InlineData("io")]
    [InlineData("os")]
    [InlineData("dofile")]
    [InlineData("load")]
    [InlineData("debug")]
    [InlineData("GameMain.Instance.token")]
    [InlineData("GameMain.Instance.userName")]
    [InlineData("GameMain.Instance.ip")]
    [InlineData("GameMain.Instance.GetType")]
    [InlineData("UIManager.Instance.Assets")]
    [InlineData("UIManager.Instance.UIController.Stage")]
    public void Nothing_leads_out_of_the_game(string way)
    {
        // For "io" the script prints "closed" if the global is nil. For "GameMain.Instance.token"
        // the access itself raises an error that names the last part, "token"; the space after the
        // name in the expected text keeps a longer field name from matching.
        Run($"print({way} == nil and 'closed' or 'open')");
        if (way.Contains('.', StringComparison.Ordinal))
            Assert.Contains(game!.Errors, error => error.Contains($"cannot access field {way.Split('.')[^1]} ", StringComparison.Ordinal));
        else
            Assert.Contains("closed", game!.Lines);
    }

    [Fact]
    public void Scripts_see_the_game()
    {
        // Set changes the value in place, so 3:4 becomes 5:6 and the Y of its vector is 6. An enum
        // value prints as its number, here 38, and print puts tabs between its arguments.
        Run("""
            require "main"
            print(LuaUtils.GetTableData("GameConfig").GetElement(17).Value)
            print(LuaUtils.GetTableData("Nothing") == nil)
            local place = Int2.__new(3, 4)
            place:Set(5, 6)
            print(UITYPE.UI_Notice, UEvents.LoginEvent, place, place:ToVector3().Y)
            print(GameMain.Instance.mAuditMode, UIManager.Instance.IsOpen(UITYPE.UI_Notice), DataManager.Instance.formationData.battleReturnInfo, #DataManager.Instance.expeditionData.lYuanZhengs)
            """);
        // Comes from the comparison with nil: a table that does not exist is nil to the script and
        // raises no error.
        Assert.Contains("true", game!.Lines);
        Assert.Contains("38\tLoginEvent\t5:6\t6", game.Lines);
        Assert.Contains("false\tfalse\tnil\t0", game.Lines);
    }

    [Fact]
    public void A_script_asks_the_player()
    {
        // Both functions handed over are called long after onProtocol has returned, so they have
        // to stay callable from the buttons of the windows.
        Run("""
            function onProtocol(name)
                GameCommon.OpenSecondUI("Sail?", "", { DataSecondButton.__new("CommonConfirm", function() print("sails") end) })
                GameCommon.PushSelectItem(9, 9, 1, 1, Vector3.__new(0, 0, 0), function(step) print("adds " .. step) end)
            end
            """);
        UEventListener.Instance.RegistEventListener("A", static _ => { });
        UEventListener.Instance.DispatchEvent("A");
        game!.Step(2);
        Click(UITYPE.UI_SecondConfirm, "yellowbuttonObj");
        Click(UITYPE.UI_CommonSelectItem, "addOneButton");
        Assert.Contains("sails", game.Lines);
        Assert.Contains("adds 1", game.Lines);

        // Calls the button's handler directly, without the pointer. A missing window or button
        // ends the test with an exception, as nothing here checks for null.
        static void Click(UITYPE panel, string button) => TestGame.Windows.GetUIData(panel)!.uiObejct!.Search(button, isVisible: true)!.Get<Button>()!.Clicked!();
    }

    [Fact]
    public void A_script_hands_the_server_counts_and_settings()
    {
        // The check of the name keeps the three calls from being repeated when the events they
        // raise come back to onProtocol. The 999 characters are what the third call is refused
        // for.
        Run("""
            function onProtocol(name)
                if name == "A" then
                    AClientApis.OnEquipMultiPlus(10101, 0, {})
                    AClientApis.OnSyncComboCount({ [2] = 1 })
                    AClientApis.OnGuildUpdate({ gml = 5, gw = string.rep("x", 999) })
                end
            end
            """);
        // Keeps name and value in the order of arrival. A null value adds nothing after the space,
        // so event A without a value becomes "A ".
        var heard = new List<string>();
        foreach (var name in new[] { "A", UEvents.ServerDisconnectedEvent, UEvents.GuildUpdateEvent })
            UEventListener.Instance.RegistEventListener(name, news => heard.Add($"{name} {news.eventValue}"));
        UEventListener.Instance.DispatchEvent("A");
        game!.Step(3);

        // Nothing is fed, so the first asks for nothing; the second finds no server.
        Assert.Equal(["A ", "ServerDisconnectedEvent ", "GuildUpdateEvent TooLongWelcome"], heard);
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
        // Counts in a C# listener beside the script, so it shows whether the script's error keeps
        // an event from others.
        var heard = 0;
        UEventListener.Instance.RegistEventListener("A", _ => heard++);
        // Both events are sent before a frame is stepped, so the error on the first must not cost
        // the second its turn.
        UEventListener.Instance.DispatchEvent("A", "1");
        UEventListener.Instance.DispatchEvent("A", "2");
        game!.Step(2);
        Assert.Equal(2, heard);
        Assert.Equal(["A 1", "A 2"], game.Lines.Where(line => line.StartsWith("A ", StringComparison.Ordinal)));
    }

    /// <summary>None of these may hold up the game, nor take other scripts along.</summary>
    [Theory]
    [InlineData("while true do end", "does not end")]
    [InlineData("table.sort({1, 2, 3}, function() while true do end end)", "does not end")]
    [InlineData("local function deeper(...) return 1 + deeper(1, ...) end deeper()", "was stopped")]
    [InlineData("local function deeper() table.sort({1, 2}, deeper) end deeper()", "without end")]
    [InlineData("print(setmetatable({}, {__tostring = function(self) print(self) end}))", "without end")]
    [InlineData("coroutine.wrap(function() while true do end end)()", "does not end")]
    [InlineData("while true do pcall(function() string.rep('x', 100000) end) end", "was stopped")]
    [InlineData("local text = 'x' while true do text = text .. text end", "too much memory")]
    [InlineData("string.rep('x', 1000000000)", "too much memory")]
    [InlineData("UIManager.Instance.Build(\"nothing\", nil)", "nothing")]
    public void A_script_that_fails_or_does_not_end_is_ended(string script, string reason)
    {
        // With two dollar signs, double braces insert the case and single ones stay Lua. The line
        // is printed before the trap, so it proves the call even though the call never returns
        // normally. In the case with pcall, the script catches its own errors and must be ended
        // all the same; the text that doubles itself has 2^30 characters after 30 rounds.
        Run($$"""
            local function trap() {{script}} end
            function onProtocol(name)
                print("heard " .. name)
                trap()
            end
            """);
        UEventListener.Instance.RegistEventListener("A", static _ => { });
        for (var i = 0; i < 3; i++)
            UEventListener.Instance.DispatchEvent("A");
        game!.Step(2);
        // Three events give three lines: a script that was ended is called again for the next
        // event.
        Assert.Equal(3, game.Lines.Count(line => line == "heard A"));
        // One error with the expected reason is enough; the others may differ.
        Assert.Contains(game.Errors, error => error.StartsWith("Script", StringComparison.Ordinal) && error.Contains(reason, StringComparison.Ordinal));
    }

    [Fact]
    public void Without_its_scripts_the_game_goes_on()
    {
        // The addition is still to be done after the inner call returns, so this is no tail call
        // and the stack grows until it is full.
        Run("""
            function onProtocol(name)
                local function deeper() return 1 + deeper() end
                return deeper()
            end
            """);
        var heard = 0;
        UEventListener.Instance.RegistEventListener("A", _ => heard++);
        UEventListener.Instance.DispatchEvent("A");
        UEventListener.Instance.DispatchEvent("A");
        game!.Step(2);
        // The listener hears both events although the scripts are given up after the first
        // overflow, which is why one error is the usual count.
        Assert.Equal(2, heard);
        // On a busy machine its time is up before its stack is full, and the second call fails as well.
        Assert.InRange(game.Errors.Count(error => error.StartsWith("Script", StringComparison.Ordinal)), 1, 2);
    }

    [Fact]
    public void A_script_can_wait()
    {
        // The yield gives the seconds to wait. The endless loop behind it shows that a script is
        // still watched after it has been resumed.
        Run("""
            function OpenWindows(name, panel)
                ViewManager.OpenView(panel, name, {}):Run(function()
                    panel:ScaleTo(2, 0.1):Repeated(2, Repeat.BackAndForth)
                    print("one")
                    coroutine.yield(0.5)
                    print("two")
                    while true do end
                end)
            end
            """);
        Assert.Contains("one", game!.Lines);
        Assert.DoesNotContain("two", game.Lines);
        // 20 frames of 1/30 s are about 0.67 s, more than the 0.5 s of the yield.
        game.Step(20);
        Assert.Contains("two", game.Lines);
        // The one error is that of the endless loop; waiting and the repeated animation must add
        // none.
        Assert.Single(game.Errors);
    }

    [Fact]
    public void A_script_drives_its_panel()
    {
        // No script is offered here and no device is given, so the game makes and deletes a folder
        // of its own.
        game = new TestGame(web: web).Start();
        // The window is there because the constructor has supplied news for it.
        var panel = TestGame.Windows.GetUIScript<UI_NoticeProcessors>()!.Node;
        game.Step(3);
        Assert.NotEqual("", panel.AllBelow<Label>().Single(label => label.Node.Name == "time").Text);
        // Opening a view on a panel that already has one gives back the same behaviour instead of
        // adding a second.
        Assert.Same(panel.Get<LuaBehaviour>(), ViewManager.OpenView(panel, "Clock", panel.Get<LuaBehaviour>()!.GetLuaTable()!));
        // Closing comes before destroying, and the view must still get to print its farewell
        // without a script error.
        TestGame.Windows.CloseUI(UITYPE.UI_Notice);
        panel.DestroyNow();
        Assert.DoesNotContain(game.Errors, error => error.StartsWith("Script", StringComparison.Ordinal));
        Assert.Contains("closed Clock", game.Lines);
    }
}
