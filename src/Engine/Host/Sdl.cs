using System.Reflection;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Host;

/// <summary>The few window calls that MonoGame keeps to itself, from the library that it brings along.</summary>
static unsafe partial class Sdl
{
    public enum EventType : uint
    {
        Window = 0x200,
        KeyDown = 0x300,
        KeyUp = 0x301,
        TextEditing = 0x302,
        TextInput = 0x303,
        LongTextEditing = 0x305,
        MouseMotion = 0x400,
        MouseDown = 0x401,
        MouseUp = 0x402,
        MouseWheel = 0x403,
    }

    public const byte PointerLeft = 11;
    public const byte FocusLost = 13;

    /// <summary>The fields we read; which of them mean anything depends on the type.</summary>
    [StructLayout(LayoutKind.Explicit, Size = 56)]
    public struct Event
    {
        [FieldOffset(0)] public EventType Type;
        [FieldOffset(12)] public byte WindowEvent;
        [FieldOffset(12)] TextBytes text;
        [FieldOffset(16)] public byte Button;
        [FieldOffset(16)] public int KeyPlace;
        [FieldOffset(16)] nint longText;
        [FieldOffset(20)] public int X;
        [FieldOffset(20)] public int KeyCode;
        [FieldOffset(24)] public int Y;

        // With the parts of a turn that touchpads tell.
        [FieldOffset(28)] public float WheelX;
        [FieldOffset(32)] public float WheelY;

        public readonly string Text
        {
            get
            {
                ReadOnlySpan<byte> bytes = text;
                return Encoding.UTF8.GetString(bytes[..(bytes.IndexOf((byte)0) is >= 0 and var end ? end : bytes.Length)]);
            }
        }

        /// <summary>What did not fit into the event; can be taken once.</summary>
        public string TakeLongText()
        {
            var taken = longText;
            longText = 0;
            return Take(taken);
        }

        [InlineArray(32)]
        struct TextBytes
        {
            byte first;
        }
    }

    const string Library = "SDL2";
    const uint Minimised = 0x40;

    static Sdl() => NativeLibrary.SetDllImportResolver(typeof(Sdl).Assembly, Find);

    /// <summary>Keeps the display from being locked or switched off.</summary>
    public static bool StaysAwake
    {
        set
        {
            if (value)
                SDL_DisableScreenSaver();
            else
                SDL_EnableScreenSaver();
        }
    }

    public static bool IsMinimised(nint window) => (SDL_GetWindowFlags(window) & Minimised) != 0;

    public static string ClipboardText
    {
        get => Take(SDL_GetClipboardText());
        set => SDL_SetClipboardText(value);
    }

    public static void AddEventWatch(delegate* unmanaged[Cdecl]<nint, Event*, int> watch, nint data) => SDL_AddEventWatch(watch, data);

    public static void RemoveEventWatch(delegate* unmanaged[Cdecl]<nint, Event*, int> watch, nint data) => SDL_DelEventWatch(watch, data);

    /// <summary>Whether keys make text, for which an input method may take them first.</summary>
    public static bool TakesText
    {
        set
        {
            if (value == (SDL_IsTextInputActive() != 0))
                return;
            if (value)
                SDL_StartTextInput();
            else
                SDL_StopTextInput();
        }
    }

    /// <summary>Where input methods open their list of choices.</summary>
    public static void SetTextInputPlace(int x, int y, int height)
    {
        var place = (x, y, 1, height);
        SDL_SetTextInputRect(&place);
    }

    static string Take(nint text)
    {
        try
        {
            return Marshal.PtrToStringUTF8(text) ?? "";
        }
        finally
        {
            SDL_free(text);
        }
    }

    static nint Find(string name, Assembly assembly, DllImportSearchPath? path)
    {
        if (name != Library)
            return 0;
        string file = OperatingSystem.IsWindows() ? "SDL2.dll" : OperatingSystem.IsMacOS() ? "libSDL2-2.0.0.dylib" : "libSDL2-2.0.so.0";
        return NativeLibrary.Load(file, assembly, path);
    }

    /// <summary>Call before the first window.</summary>
    public static void Prepare()
    {
        // Sizes are device pixels also where the system enlarges programs that do not ask for them.
        SDL_SetHint("SDL_WINDOWS_DPI_AWARENESS", "permonitorv2");

        // Input methods show their own choices, as nobody else would, and may put together a whole sentence.
        SDL_SetHint("SDL_IME_SHOW_UI", "1");
        SDL_SetHint("SDL_IME_SUPPORT_EXTENDED_TEXT", "1");

        // Where no window can be seen, none is made: the game would run on without anybody knowing.
        if (OperatingSystem.IsLinux())
            SDL_SetHint("SDL_VIDEODRIVER", "x11,wayland");
    }

    [LibraryImport(Library)]
    private static partial uint SDL_GetWindowFlags(nint window);

    [LibraryImport(Library)]
    private static partial void SDL_DisableScreenSaver();

    [LibraryImport(Library)]
    private static partial void SDL_EnableScreenSaver();

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SDL_SetHint(string name, string value);

    [LibraryImport(Library)]
    private static partial void SDL_AddEventWatch(delegate* unmanaged[Cdecl]<nint, Event*, int> watch, nint data);

    [LibraryImport(Library)]
    private static partial void SDL_DelEventWatch(delegate* unmanaged[Cdecl]<nint, Event*, int> watch, nint data);

    [LibraryImport(Library)]
    private static partial nint SDL_GetClipboardText();

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SDL_SetClipboardText(string text);

    [LibraryImport(Library)]
    private static partial void SDL_free(nint memory);

    [LibraryImport(Library)]
    private static partial int SDL_IsTextInputActive();

    [LibraryImport(Library)]
    private static partial void SDL_StartTextInput();

    [LibraryImport(Library)]
    private static partial void SDL_StopTextInput();

    [LibraryImport(Library)]
    private static partial void SDL_SetTextInputRect((int X, int Y, int Width, int Height)* place);
}
