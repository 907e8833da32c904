using Engine.Scene;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Input;

namespace Engine.Input;

/// <summary>A component that takes keys and typed text while its node has the focus.</summary>
public interface IKeyHandler
{
    /// <summary>False leaves the key to others.</summary>
    bool Press(Keys key);

    void Type(string text);

    /// <summary>Text that an input method is still putting together; empty when that ended.</summary>
    void Compose(string text) { }
}

/// <summary>Keys and typed text, fed by the host and handed out once a frame: first to the node with the focus.</summary>
public sealed class Keyboard(Stage stage)
{
    enum Step { Press, Release, ReleaseAll, Type, Compose }

    readonly Queue<(Step What, Keys Key, string Text)> incoming = [];
    readonly HashSet<Keys> held = [];
    Node? focus;
    long handedOut;

    /// <summary>A key that the focused node had no use for; repeats while it is held.</summary>
    public event Action<Keys>? Pressed;

    /// <summary>Escape or a device's back key, with the same exception.</summary>
    public event Action? Back;

    public Clipboard Clipboard { get; set; } = new();

    /// <summary>
    /// Told where on the screen the foot of the caret stands, so that an input method can show its choices there; null when
    /// nobody types any more.
    /// </summary>
    public Action<Vector2?>? TypingAt { get; set; }

    public bool Shift => IsHeld(Keys.LeftShift) || IsHeld(Keys.RightShift);

    /// <summary>
    /// The key that goes with shortcuts, which on some systems is the command key. The right Alt key makes letters
    /// on many keyboards, and some systems report control along with it, or take control and the left one in its place.
    /// </summary>
    public bool Control => !IsHeld(Keys.RightAlt) && !IsHeld(Keys.LeftAlt)
        && (IsHeld(Keys.LeftControl) || IsHeld(Keys.RightControl) || IsHeld(Keys.LeftWindows) || IsHeld(Keys.RightWindows));

    public Node? Focus
    {
        get => focus is { ActiveInTree: true } ? focus : null;
        set
        {
            if (focus == value)
                return;
            var before = focus;
            focus = value;
            if (before is not null)
                stage.Pointer.Tell(before, PointerEvents.Deselect);
            // A handler may have moved the focus on by now.
            if (value is not null && focus == value)
                stage.Pointer.Tell(value, PointerEvents.Select);
        }
    }

    /// <summary>A node that is hidden loses the focus without an event.</summary>
    internal void Forget(Node node)
    {
        if (focus == node)
            focus = null;
    }

    public bool IsHeld(Keys key) => held.Contains(key);

    /// <summary>How much has been typed so far, for what happens between two keys.</summary>
    internal long Count => handedOut + incoming.Count;

    public void Press(Keys key) => incoming.Enqueue((Step.Press, key, ""));
    public void Release(Keys key) => incoming.Enqueue((Step.Release, key, ""));
    public void Type(string text) => incoming.Enqueue((Step.Type, default, text));
    public void Compose(string text) => incoming.Enqueue((Step.Compose, default, text));

    /// <summary>The window lost the keyboard and will not tell which keys go up.</summary>
    public void ReleaseAll() => incoming.Enqueue((Step.ReleaseAll, default, ""));

    /// <param name="until">The <see cref="Count"/> up to which it is their turn.</param>
    internal void HandOut(long until)
    {
        while (handedOut < until && incoming.TryDequeue(out var next))
        {
            handedOut++;
            var handler = Focus?.Get<IKeyHandler>();
            switch (next.What)
            {
                case Step.Press: Press(next.Key, handler); break;
                case Step.Release: held.Remove(next.Key); break;
                case Step.ReleaseAll: held.Clear(); break;

                // Keys of other alphabets make letters also as part of a shortcut.
                case Step.Type when !Control: handler?.Type(next.Text); break;
                case Step.Compose: handler?.Compose(next.Text); break;
            }
        }
    }

    void Press(Keys key, IKeyHandler? handler)
    {
        var isRepeated = !held.Add(key);
        if (handler?.Press(key) == true)
            return;
        if (key == Keys.Tab)
            FocusNext(Shift ? -1 : 1);
        Pressed?.Invoke(key);

        // Whoever keeps it pressed wants to leave one panel, not the game.
        if (!isRepeated && key is (Keys.Escape or Keys.BrowserBack))
            Back?.Invoke();
    }

    /// <summary>Goes round the fields that share the nearest group with the focused one, but never to a panel behind its own.</summary>
    void FocusNext(int step)
    {
        for (var group = Focus?.Parent; group is not null; group = group.Get<Canvas>() is null ? group.Parent : null)
        {
            var fields = group.AllBelow<IKeyHandler>(inactiveToo: false).OfType<Component>().Where(c => c.Live).Select(c => c.Node).ToList();
            if (fields.Count < 2)
                continue;
            Focus = fields[(fields.IndexOf(Focus!) + step + fields.Count) % fields.Count];
            return;
        }
    }
}
