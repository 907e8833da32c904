/*
 * Turns SDL events into calls on the stage's Pointer and Keyboard. The constructor registers the
 * static Watch with SDL and passes a handle to this instance, through which Watch finds its way
 * back and calls Take. Take only fills the queues of the two, which the stage works through later,
 * frame by frame. In the other direction, the keyboard reports the caret through ShowTypingAt,
 * which switches text input on and off, and reaches the system's copied text through
 * SystemClipboard. Dispose ends the registration.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Input;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Input;

namespace Engine.Host;

/// <summary>
/// Hands the window's events to the stage. They come straight from the window system, because asking for the mouse once a
/// frame misses short clicks, and MonoGame's text events leave out characters beyond 16 bits and unfinished input.
/// Keys come the same way, so that they keep their order among the text.
/// </summary>
sealed unsafe class WindowInput : IDisposable
{
    readonly Stage stage;
    /// <summary>
    /// Keeps this object reachable while SDL holds nothing but a number for it.
    /// </summary>
    GCHandle self;

    public WindowInput(Stage stage)
    {
        this.stage = stage;
        self = GCHandle.Alloc(this);
        Sdl.AddEventWatch(&Watch, GCHandle.ToIntPtr(self));
        stage.Keyboard.Clipboard = new SystemClipboard();
        stage.Keyboard.TypingAt = ShowTypingAt;
        // Keys make no text until ShowTypingAt is given a point.
        Sdl.TakesText = false;
    }

    public void Dispose()
    {
        // A second call ends here, since Free leaves the handle unallocated.
        if (!self.IsAllocated)
            return;
        // SDL finds the entry by function and data together, so both must equal those of the
        // constructor. It has to go before the handle is freed, or Watch could look up a dead one.
        Sdl.RemoveEventWatch(&Watch, GCHandle.ToIntPtr(self));
        self.Free();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Watch(nint data, Sdl.Event* happening)
    {
        ((WindowInput)GCHandle.FromIntPtr(data).Target!).Take(ref *happening);
        // SDL ignores what a watch returns.
        return 0;
    }

    /// <summary>
    /// By reference, because TakeLongText clears the pointer in SDL's own event; with a copy, the
    /// freed text would still be referred to there.
    /// </summary>
    void Take(ref Sdl.Event happening)
    {
        var (pointer, keyboard) = (stage.Pointer, stage.Keyboard);
        switch (happening.Type)
        {
            case Sdl.EventType.MouseMotion:
                pointer.MoveInWindow(new(happening.X, happening.Y));
                break;
            case Sdl.EventType.MouseDown when happening.Button == 1:
                // A press carries no position of its own, so the move has to be queued ahead of
                // it.
                pointer.MoveInWindow(new(happening.X, happening.Y));
                pointer.Press();
                break;
            case Sdl.EventType.MouseUp when happening.Button == 1:
                pointer.MoveInWindow(new(happening.X, happening.Y));
                pointer.Release();
                break;
            case Sdl.EventType.MouseWheel:
                pointer.Wheel(new(happening.WheelX, happening.WheelY));
                break;
            case Sdl.EventType.KeyDown when ToKey(happening.KeyCode, happening.KeyPlace) is not Keys.None and var key:
                keyboard.Press(key);
                break;
            case Sdl.EventType.KeyUp when ToKey(happening.KeyCode, happening.KeyPlace) is not Keys.None and var key:
                keyboard.Release(key);
                break;
            case Sdl.EventType.TextInput:
                keyboard.Type(happening.Text);
                break;
            case Sdl.EventType.TextEditing:
                keyboard.Compose(happening.Text);
                break;
            case Sdl.EventType.LongTextEditing:
                keyboard.Compose(happening.TakeLongText());
                break;
            // With the button down the position stays, so that a drag can go on outside the
            // window.
            case Sdl.EventType.Window when happening.WindowEvent == Sdl.PointerLeft && !pointer.IsDown:
                pointer.Leave();
                break;
            case Sdl.EventType.Window when happening.WindowEvent == Sdl.FocusLost:
                pointer.Cancel();
                keyboard.ReleaseAll();
                break;
        }
    }

    /// <summary>Keys with a Latin character are known by it, all others by their place on a standard keyboard.</summary>
    static Keys ToKey(int code, int place)
    {
        const int FirstLetter = 4, LastLetter = 29;
        // SDL sets this bit in the codes of keys without a character and adds their place: 0x4f
        // with the bit is the right arrow.
        const int Place = 1 << 30;
        // The character decides first: 'c' gives A + 2, which is C, wherever the key lies. A
        // Cyrillic letter is above 0x7f, so at place 4 it becomes A; outside the letter places
        // such a key gives None and is dropped.
        return code switch
        {
            >= 'a' and <= 'z' => Keys.A + (code - 'a'),
            >= '0' and <= '9' => Keys.D0 + (code - '0'),
            ' ' => Keys.Space,
            '\r' or Place + 0x58 => Keys.Enter,
            '\t' => Keys.Tab,
            '\b' => Keys.Back,
            '\x1b' => Keys.Escape,
            '\x7f' => Keys.Delete,
            > '\x7f' and < Place when place is >= FirstLetter and <= LastLetter => Keys.A + (place - FirstLetter),
            '`' => Keys.OemTilde,
            '-' => Keys.OemMinus,
            '=' => Keys.OemPlus,
            >= Place + 0x3a and <= Place + 0x45 => Keys.F1 + (code - Place - 0x3a),
            Place + 0x4a => Keys.Home,
            Place + 0x4b => Keys.PageUp,
            Place + 0x4d => Keys.End,
            Place + 0x4e => Keys.PageDown,
            Place + 0x4f => Keys.Right,
            Place + 0x50 => Keys.Left,
            Place + 0x51 => Keys.Down,
            Place + 0x52 => Keys.Up,
            Place + 0xe0 => Keys.LeftControl,
            Place + 0xe1 => Keys.LeftShift,
            Place + 0xe2 => Keys.LeftAlt,
            Place + 0xe3 => Keys.LeftWindows,
            Place + 0xe4 => Keys.RightControl,
            Place + 0xe5 => Keys.RightShift,
            Place + 0xe6 => Keys.RightAlt,
            Place + 0xe7 => Keys.RightWindows,
            Place + 0x10e => Keys.BrowserBack,
            _ => Keys.None,
        };
    }

    /// <summary>An input method opens its choices below or above the line that stands on this point. While nobody types it would only keep keys from the game.</summary>
    void ShowTypingAt(Vector2? point)
    {
        Sdl.TakesText = point is not null;
        if (point is not { } foot)
            return;
        var screen = stage.Screen;
        // Window pixels count downward, so the line's top is its foot less the height: with a
        // density of 1.5 and the foot at 600, it reaches from 570 to 600.
        var (pixel, height) = (screen.ToWindow(foot), (int)(20 * screen.Density));
        Sdl.SetTextInputPlace((int)pixel.X, (int)pixel.Y - height, height);
    }

    sealed class SystemClipboard : Clipboard
    {
        /// <summary>
        /// Nothing is kept here; each access asks the system anew.
        /// </summary>
        public override string Text { get => Sdl.ClipboardText; set => Sdl.ClipboardText = value; }
    }
}
