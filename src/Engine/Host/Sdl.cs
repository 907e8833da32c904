using System.Reflection;
using System.Runtime.InteropServices;

namespace Engine.Host;

/// <summary>The few window calls that MonoGame keeps to itself, from the library that it brings along.</summary>
static partial class Sdl
{
    const string Library = "SDL2";
    const uint Minimised = 0x40;

    static Sdl() => NativeLibrary.SetDllImportResolver(typeof(Sdl).Assembly, Find);

    public static bool IsMinimised(nint window) => (SDL_GetWindowFlags(window) & Minimised) != 0;

    static nint Find(string name, Assembly assembly, DllImportSearchPath? path)
    {
        if (name != Library)
            return 0;
        string file = OperatingSystem.IsWindows() ? "SDL2.dll" : OperatingSystem.IsMacOS() ? "libSDL2-2.0.0.dylib" : "libSDL2-2.0.so.0";
        return NativeLibrary.Load(file, assembly, path);
    }

    [LibraryImport(Library)]
    private static partial uint SDL_GetWindowFlags(nint window);
}
