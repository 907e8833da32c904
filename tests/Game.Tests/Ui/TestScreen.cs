/*
 * Builds a layout from its text on a stage of its own and lets a test work it by hand. The
 * constructor sets up canvas and layout and runs a first frame, so positions can be read at once.
 * Pointer and keyboard input is taken up when a frame is stepped; the helpers here do that
 * themselves, while input sent straight to the Stage needs a Step afterwards.
 */
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;

namespace Game.Tests.Ui;

/// <summary>A screen without a window that shows one layout and is operated by pointer and keyboard.</summary>
public sealed class TestScreen
{
    public TestScreen(string layout)
    {
        // An error inside a frame is thrown on, with its place as the message, so that it fails
        // the test.
        Stage.Failed = (error, where) => throw new InvalidOperationException(where, error);
        var canvas = new Node("Canvas", Stage.Root);
        canvas.AddRect().SizeDelta = new(Screen.Width, Screen.Height);
        canvas.Add<Canvas>();
        var types = new LayoutTypes();
        // The tests' own assembly is added so that layouts can name scripts that are declared
        // beside the tests.
        types.AddAssembly(GetType().Assembly);
        types.AddAssembly(typeof(Client.Ui.InterfaceKit).Assembly);
        Root = new LayoutBuilder(types, new Texts()).Build(new LayoutParts().Parse("test.xml", layout), canvas);
        Step();
    }

    public Stage Stage { get; } = new();
    public Node Root { get; }

    /// <summary>By name or path, anywhere below.</summary>
    public Node this[string name] => Root.Search(name) ?? throw new ArgumentException($"There is no {name}");

    public T Get<T>(string name) where T : class => this[name].Get<T>() ?? throw new ArgumentException($"{name} is no {typeof(T).Name}");

    public void Step(int frames = 1)
    {
        for (; frames > 0; frames--)
            Stage.Step(1 / 60f);
    }

    public Vector2 MiddleOf(string name) => this[name].Middle(Stage.Screen);

    public void Press(string name) => Press(MiddleOf(name));

    public void Press(Vector2 at)
    {
        Stage.Pointer.Move(at);
        Stage.Pointer.Press();
        Step();
    }

    public void MoveBy(float x, float y, int frames = 1)
    {
        for (var i = 0; i < frames; i++)
        {
            // The way is split evenly: (2, 100) in 5 frames moves by (0.4, 20) in each.
            Stage.Pointer.Move(Stage.Pointer.Position + new Vector2(x, y) / frames);
            Step();
        }
    }

    public void Release()
    {
        Stage.Pointer.Release();
        Step();
    }

    public void Click(string name)
    {
        Press(name);
        Release();
    }
}
