using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using Engine.Drawing;
using Engine.Input;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Engine.Host;

/// <summary>
/// Hands the window's events to the stage. They come straight from the window system, because asking for the mouse once a
/// frame misses short clicks, and MonoGame's text events leave out characters beyond 16 bits and unfinished input.
/// </summary>
sealed unsafe class WindowInput : IDisposable
{
    readonly Stage stage;
    GCHandle self;

    public WindowInput(Stage stage, GameWindow window)
    {
        this.stage = stage;
        self = GCHandle.Alloc(this);
        Sdl.AddEventWatch(&Watch, GCHandle.ToIntPtr(self));
        window.KeyDown += (_, e) => stage.Keyboard.Press(e.Key);
        window.KeyUp += (_, e) => stage.Keyboard.Release(e.Key);
        stage.Keyboard.Clipboard = new SystemClipboard();
        stage.Keyboard.TypingAt = ShowTypingAt;
    }

    public void Dispose()
    {
        if (!self.IsAllocated)
            return;
        Sdl.RemoveEventWatch(&Watch, GCHandle.ToIntPtr(self));
        self.Free();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int Watch(nint data, Sdl.Event* happening)
    {
        ((WindowInput)GCHandle.FromIntPtr(data).Target!).Take(*happening);
        return 0;
    }

    void Take(in Sdl.Event happening)
    {
        var (pointer, keyboard) = (stage.Pointer, stage.Keyboard);
        switch (happening.Type)
        {
            case Sdl.EventType.MouseMotion:
                pointer.MoveInWindow(new(happening.X, happening.Y));
                break;
            case Sdl.EventType.MouseDown when happening.Button == 1:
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
            case Sdl.EventType.TextInput:
                keyboard.Type(happening.Text);
                break;
            case Sdl.EventType.TextEditing:
                keyboard.Compose(happening.Text);
                break;
            case Sdl.EventType.Window when happening.WindowEvent == Sdl.FocusLost:
                pointer.Cancel();
                keyboard.ReleaseAll();
                break;
        }
    }

    void ShowTypingAt(Vector2 point)
    {
        var screen = stage.Screen;
        var pixel = screen.ToWindow(point);
        Sdl.SetTextInputPlace((int)pixel.X, (int)pixel.Y, (int)(20 * screen.Density));
    }

    sealed class SystemClipboard : Clipboard
    {
        public override string Text { get => Sdl.ClipboardText; set => Sdl.ClipboardText = value; }
    }
}
