using System.Text.RegularExpressions;
using Client.Api;
using Engine.Input;
using Engine.Scene;
using Engine.Ui;
using Game.Tests.Api;
using Game.Tests.App;
using Game.Tests.Server;
using Game.Tests.Startup;
using global::Server.World;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Net;
using Shared.Tables;
using Xunit;
using Group = Engine.Drawing.Group;

namespace Game.Tests.Road;

/// <summary>
/// Walks through the game from the city and presses whatever a player can reach, once in each look that it has. Runs only when
/// asked for, as it takes some minutes. What was pressed, and what came of it, is left in out/buttons.
/// </summary>
public sealed partial class EveryButton
{
    const float Frame = 1 / 30f;

    /// <summary>Milliseconds, on a busy machine too.</summary>
    const int LongestWait = 60_000, SlowAnswer = 500;

    /// <summary>How often the back key may be pressed until something closes: ten lamps with new heroes take their time.</summary>
    const int MostSteps = 40;

    const int Rounds = 10, Presses = 300;

    readonly List<string> pressed = [];
    readonly List<string> faults = [];
    readonly HashSet<string> known = [];

    /// <summary>What was pressed last before each button came into sight.</summary>
    readonly Dictionary<string, string?> openers = [];
    readonly Dictionary<string, int> tries = [];
    string? last;
    TestGame game = null!;
    LocalServer server = null!;
    Captain captain;
    Link link;

    public enum Captain { Rich, Poor, New }

    /// <summary>How the server is while a button is pressed.</summary>
    public enum Link { Good, Silent, Cut }

    static UIManager Windows => UIManager.Instance;
    static SceneManager Scenes => SceneManager.Instance;
    Pointer Pointer => game.Stage.Pointer;
    string Account => captain == Captain.New ? "newcomer" : SampleWorld.Account;

    [Theory(Explicit = true)]
    [InlineData(Captain.Rich, Link.Good)]
    [InlineData(Captain.Poor, Link.Good)]
    [InlineData(Captain.New, Link.Good)]
    [InlineData(Captain.Rich, Link.Silent)]
    [InlineData(Captain.Rich, Link.Cut)]
    public void Does_what_it_promises(Captain captain, Link link)
    {
        this.link = link;
        Play(captain, $"{captain}-{link}", () =>
        {
            while (Next() is { } button)
                Press(button);
        });
    }

    /// <summary>Somebody presses at random and much too fast, also while screens come and go, answers are late and links break.</summary>
    [Theory(Explicit = true)]
    [InlineData(Captain.Rich, 1)]
    [InlineData(Captain.Poor, 2)]
    [InlineData(Captain.New, 3)]
    public void Endures_the_impatient(Captain captain, int seed) => Play(captain, $"{captain}-{seed}", () =>
    {
        var random = new Random(seed);
        for (var round = 0; round < Rounds; round++)
        {
            for (var i = 0; i < Presses; i++)
                Hurry(random);
            for (Settle(); !IsHome; GoBack())
                Await();
            lock (game.Errors)
                foreach (var error in game.Errors.Where(static error => !error.StartsWith("The link is lost", StringComparison.Ordinal)))
                    Fault(error);
        }
    });

    void Hurry(Random random)
    {
        if (random.Next(200) == 0)
            server.CutLinks();
        using var late = random.Next(10) == 0 ? server.Freeze() : null;
        if (random.Next(10) == 0)
        {
            Windows.GoBack();
        }
        else if (Pressable() is { Count: > 0 } all)
        {
            var button = all[random.Next(all.Count)];
            pressed.Add(last = Look(button));
            for (var times = random.Next(3); times >= 0; times--)
                Tap(button);
        }

        Pass(random.Next(5));

        // A new scene has to be read, which goes no faster here.
        if (Scenes.isChangeScene)
            Thread.Sleep(200);
    }

    void Play(Captain captain, string name, Action play)
    {
        this.captain = captain;
        using var local = server = new LocalServer(People);
        using var web = new TestWeb($"127.0.0.1:{local.Port}");
        using var client = game = new TestGame(web: web).Start();
        if (captain == Captain.New)
            local.Do(() => AddNewcomer(local.World));
        try
        {
            SignIn();
            play();
        }
        finally
        {
            SdkPlugins.currentLoginType = LoginType.None;
            var folder = Directory.CreateDirectory(Path.Combine(TestContent.Project, "out", "buttons")).FullName;
            File.WriteAllLines(Path.Combine(folder, $"{name}.txt"), [.. faults, "", $"{pressed.Count} pressed", .. pressed, "", "Seen, but not reached again", .. openers.Keys.Except(known)]);
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    void People(GameWorld world)
    {
        SampleWorld.People(world);
        if (captain == Captain.Poor)
            world.Change(world.Store.FindAvatars(Account)[0].Id, static player =>
            {
                foreach (var resource in player.Tables.ItemParams)
                    if (resource.ID != InitValueDefs.ID_EXP && resource.ParamDBName is { Length: > 0 } name && player.Avatar.IsParamRegisterred(name))
                        player.Avatar.SetParamValue(name, 0, false);
            });
    }

    void AddNewcomer(GameWorld world)
    {
        var session = new TestSession(world);
        session.SignIn(Account, SdkPlugins.deviceId);
        session.MakeAvatar();
        world.Change(session, static player => player.Avatar.SetParamValue(ParamNameDefs.NewCommerStatus, 100_000, false));
        world.Disconnected(session);
    }

    void SignIn()
    {
        Until(() => game.Stage.Root.Search("touristlogin", isVisible: true)?.Get<Button>() is { Interactable: true });
        Pass(10);

        // The login screen would sign in a guest of its own.
        Windows.CloseAllUI();
        SdkPlugins.currentLoginType = LoginType.Tourist;
        AConnections.Instance.Gateway.EnterGate("127.0.0.1", server.Port);
        GameMain.Instance.NormalLogin(Account, "");
        Until(static () => Windows.IsOpen(UITYPE.UI_CityMain) && !Scenes.isChangeScene);
        Pass(30);
    }

    /// <summary>Something here that was never pressed, or else the way to something seen elsewhere.</summary>
    Node? Next()
    {
        for (var steps = 0; ;)
        {
            Await();
            if (Fresh() is { } button)
                return button;
            if (openers.Keys.FirstOrDefault(look => !known.Contains(look) && !tries.ContainsKey(look) && Enum.TryParse<UITYPE>(look.Split(' ')[0], out var panel) && Windows.IsOpen(panel)) is { } near)
            {
                Seek(near);
            }
            else if (!IsHome)
            {
                // Something may come back whenever it is closed.
                if (++steps > MostSteps)
                    throw new TimeoutException($"No way home from {Open()} after {last}");
                GoBack();
                continue;
            }
            else if (openers.Keys.FirstOrDefault(look => !known.Contains(look) && tries.GetValueOrDefault(look) < 2) is { } far)
            {
                Seek(far);
            }
            else
            {
                return null;
            }

            steps = 0;
        }
    }

    Node? Fresh()
    {
        Node? found = null;
        foreach (var button in Pressable())
        {
            var look = Look(button);
            openers.TryAdd(look, last);
            if (!known.Contains(look))
                found ??= button;
        }

        return found;
    }

    /// <summary>Presses again what had led there, from the last step that can be done here.</summary>
    void Seek(string wanted)
    {
        tries[wanted] = tries.GetValueOrDefault(wanted) + 1;
        var way = new List<string>();
        for (var step = openers[wanted]; step is not null && !way.Contains(step); step = openers.GetValueOrDefault(step))
            way.Insert(0, step);
        foreach (var step in way.Skip(Math.Max(way.FindLastIndex(step => Find(step) is not null), 0)))
            if (Find(step) is { } button)
            {
                last = step;
                Tap(button);
                Settle();
                if (Find(wanted) is not null)
                    return;
            }
    }

    Node? Find(string look)
    {
        var all = Pressable();
        return all.Find(button => Look(button) == look) ?? all.Find(button => Look(button).Split('[')[0] == look.Split('[')[0]);
    }

    /// <summary>Nothing stands before the city, rewards and questions neither.</summary>
    static bool IsHome => !Scenes.isChangeScene && Open() == $"{SceneType.CityMain} {UITYPE.UI_CityMain}";

    void GoBack()
    {
        if (Scenes.sceneType == SceneType.Battle)
            Until(static () =>
            {
                if (Scenes is { isChangeScene: false, sceneType: SceneType.Battle })
                    Scenes.EnterCityMain();
                return Windows.IsOpen(UITYPE.UI_CityMain) && !Scenes.isChangeScene;
            });
        else if (Scenes.sceneType != SceneType.CityMain)
            SignIn();
        else
        {
            var before = Open();
            for (var i = 0; i < MostSteps && Open() == before; i++)
            {
                Windows.GoBack();
                Settle();
            }

            if (Open() == before)
            {
                Fault($"{before} cannot be left after {last}");
                Windows.CloseFunctionAllUI();
            }
        }

        Settle();
        if (IsHome)
            last = null;
    }

    void Press(Node button)
    {
        var look = last = Look(button);
        known.Add(look);

        // The same words again would look like silence.
        Windows.CloseUI(UITYPE.UI_FunctionTip);
        Windows.CloseUI(UITYPE.UI_CommonTips);
        Pointer.Move(button.Middle(game.Stage.Screen));
        Pass(4);
        var (open, earlier) = (Open(), Picture());
        Pass(8);
        var before = Picture();
        var restless = before.Where(part => !earlier.TryGetValue(part.Key, out var was) || was != part.Value).Select(static part => part.Key).ToHashSet();
        if (!button.Exists() || !button.ActiveInTree)
            return;

        // What comes by itself, such as the wheel of a voyage, may lie before it by now. Its turn comes again, but not for ever.
        if (Hit(button) != button)
        {
            tries[look] = tries.GetValueOrDefault(look) + 1;
            if (tries[look] < MostSteps)
                known.Remove(look);
            return;
        }

        lock (game.Errors)
            game.Errors.Clear();

        var (calls, platform) = (0, RuntimePlugin.Host!);
        RuntimePlugin.Host = (function, args) =>
        {
            calls++;
            return platform(function, args);
        };
        if (link == Link.Cut)
            server.CutLinks();
        bool isBlocked;
        using (link == Link.Good ? null : server.Freeze())
        {
            Tap(button);
            isBlocked = Windows.IsOpen(UITYPE.UI_Connect);
            Pass(link == Link.Good ? 0 : 30);
        }

        Until(static () => AConnections.Instance.Gateway.connected || Scenes.sceneType == SceneType.GameMain);
        Settle();
        RuntimePlugin.Host = platform;

        var changes = Changes();
        if (changes == 0 && Open() == open)
        {
            // The server works out a fight while it answers others.
            Thread.Sleep(SlowAnswer);
            Settle();
            changes = Changes();
        }

        pressed.Add($"{look} -> {(Open() == open ? $"{changes} changes" : Open())}");
        if (changes + calls == 0 && !isBlocked && Open() == open && !Quiet().IsMatch(look))
            Fault($"{look}: nothing happens in {open}");
        lock (game.Errors)
            foreach (var error in game.Errors.Where(error => link != Link.Cut || !error.StartsWith("The link is lost", StringComparison.Ordinal)))
                Fault($"{look}: {error}");
        foreach (var panel in Panels())
            foreach (var fault in PanelReview.Faults(panel.uiObejct!).Where(static fault => fault.EndsWith("has no text", StringComparison.Ordinal)))
                Fault(fault);

        // A folded menu stays so, and what lies in it could not be reached any more.
        foreach (var menu in game.Stage.Root.AllBelow<FoldingButtons>(inactiveToo: false).Where(static menu => menu.IsFolded))
            menu.Unfold();

        int Changes()
        {
            var after = Picture();
            return after.Count(part => !restless.Contains(part.Key) && (!before.TryGetValue(part.Key, out var was) || was != part.Value)) + before.Keys.Count(part => !restless.Contains(part) && !after.ContainsKey(part));
        }
    }

    void Fault(string fault)
    {
        if (!faults.Contains(fault))
            faults.Add(fault);
    }

    void Tap(Node button)
    {
        Pointer.Move(button.Middle(game.Stage.Screen));
        Pointer.Press();
        Pass(1);
        Pointer.Release();
        Pass(2);
    }

    /// <summary>The player has to wait; not for ever. A new link takes time on the wall, so here the game's goes no faster.</summary>
    void Await()
    {
        for (var start = Environment.TickCount64; Windows.IsOpen(UITYPE.UI_Connect); Settle())
        {
            Thread.Sleep(500);
            if (Environment.TickCount64 - start < LongestWait)
                continue;
            Fault($"{last}: waits for ever");
            NetPromptManager.Instance.Initialize();
        }
    }

    void Settle()
    {
        Pass(3);
        for (var i = 0; i < 2; i++)
        {
            Answered();
            Pass(8);
        }

        Until(static () => !Scenes.isChangeScene);
    }

    /// <summary>Until the server has answered all that was asked.</summary>
    void Answered()
    {
        var isAnswered = false;
        using var listening = UEventListener.Instance.Listen<CmdHeartBeatCbEvent>(_ => isAnswered = true);
        if (AConnections.Instance.Gateway.connected)
            AClientApis.OnHeartBeat();
        for (var start = Environment.TickCount64; !isAnswered && AConnections.Instance.Gateway.connected && Environment.TickCount64 - start < LongestWait; Thread.Sleep(1))
            game.Stage.Step(0);
    }

    void Until(Func<bool> condition)
    {
        for (var start = Environment.TickCount64; !condition(); Answered())
            if (Environment.TickCount64 - start > LongestWait)
                throw new TimeoutException(string.Join('\n', game.Errors.Concat(game.Lines.TakeLast(20)).Prepend($"after {last}")));
            else
                Pass(5);
    }

    void Pass(int frames)
    {
        for (; frames > 0; frames--)
            game.Stage.Step(Frame);
    }

    static IEnumerable<UIData> Panels() => Enum.GetValues<UITYPE>().Where(Windows.IsOpen).Select(static type => Windows.GetUIData(type)!);

    static string Open() => $"{Scenes.sceneType} {string.Join(' ', Panels().Select(static panel => panel.uitype).Except(
        [UITYPE.UI_TouchEffect, UITYPE.UI_FunctionTip, UITYPE.UI_CommonResource, UITYPE.UI_BlackBackGround, UITYPE.UI_GlobalAnnouncement, UITYPE.UI_NewPlayerGuide, UITYPE.UI_Connect]))}";

    /// <summary>What a tap into its middle would reach. Grey buttons and the chosen one of several tabs need not answer.</summary>
    List<Node> Pressable() => [.. game.Stage.Root.AllBelow<IPointerHandler>(inactiveToo: false).Where(HearsClicks).Select(static handler => ((Component)handler).Node).Distinct()
        .Where(node => node.Rect is not null && node.Get<Widget>() is not ({ Interactable: false } or Toggle { IsOn: true, Group.AllowNone: false }) && Hit(node) == node)];

    Node? Hit(Node button)
    {
        var node = Pointer.Hits.At(button.Middle(game.Stage.Screen));
        while (node is not null && !node.Components.Any(static part => part is { Live: true } and IPointerHandler handler && HearsClicks(handler)))
            node = node.Parent;
        return node;
    }

    static bool HearsClicks(IPointerHandler handler) => handler.Handles.HasFlag(PointerEvents.Click);

    /// <summary>Which button it is and in what state: cells of a list that look alike are one.</summary>
    static string Look(Node button)
    {
        var panel = Panels().FirstOrDefault(panel => panel.uiObejct!.Contains(button))?.uitype.ToString() ?? "City";
        var parts = button.AllBelow<Graphic>(inactiveToo: false).Select(static part => part.Node.Name).Distinct().Order(StringComparer.Ordinal);
        return Unnamed().Replace($"{panel} {button.Path}{(button.Get<Toggle>() is { IsOn: true } ? " on" : "")} [{string.Join(' ', parts)}]", "");
    }

    /// <summary>Everything that can be seen of the panels.</summary>
    static Dictionary<Node, int> Picture() => Windows.UIController!.AllBelow<Graphic>(inactiveToo: false)
        .Where(static part => Windows.GetUIData(UITYPE.UI_TouchEffect)?.uiObejct?.Contains(part.Node) != true).DistinctBy(static part => part.Node)
        .ToDictionary(static part => part.Node, static part => HashCode.Combine(
            (part as Label)?.Text, (part as Image)?.Sprite, (part as Figure)?.Current?.Clip, part.Color, part.Node.GetAbove<Group>()?.Look, Vector3.Round(part.Node.Position), part.Node.Rotation));

    /// <summary>What really has nothing to say.</summary>
    [GeneratedRegex("""
        [Cc]heck[Mm]ark|[Ss]elect(ion)?(Image|Border|Object|ion)|[Cc]hosen|[Mm]ark(Image)?\b|Select\b|Arrow\ Effect|dayButtonImages|togglesBack # is chosen already
        |mStageMapList\ \[Image\ sign\ stageNameText                       # calls to the stage that is open beside it
        |(explore|recruit|nightmare|activity|secondaryLine\w+)Image       # the same, on the map
        |Caret                                                            # a text is being written
        |voiceText|heroanimabutton                                        # is heard, or a gesture of a figure that only a window loads
        |UI_BattleMain\ .*(ground|heroHead|skillButton)                   # orders that the fight cannot take yet
        |UI_Story(Telling)?\ .*nextButton                                 # a title or a new line stays for a moment
        |UI_BattleVictory                                                 # the stars have not landed yet
        |skillComboButton|(up|down)Button                                 # is there to be dragged; changes places with its like
        |clearButton|searchButton                                         # nothing to clear, and the same guilds again
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex Quiet();

    [GeneratedRegex(@"\d+|Root/Canvas/|Node/")]
    private static partial Regex Unnamed();
}
