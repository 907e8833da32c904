using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Sound;

/// <summary>
/// Follows the player from one sound device to the next: where headphones were pulled out the game would stay silent until
/// its end, and new ones would stay silent beside the loudspeakers.
/// </summary>
static unsafe partial class SoundDevice
{
    const string Library = "openal";
    const int StopSourcesOnDisconnect = 0x19AB, Connected = 0x313, Playback = 0x19D4, DefaultChanged = 0x19D6;
    static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    static Timer? watch;
    static volatile bool hasMoved;

    /// <summary>Call once there is something to hear.</summary>
    public static void Follow() => watch ??= Begin();

    static Timer Begin()
    {
        // What plays waits for the next device.
        alDisable(StopSourcesOnDisconnect);

        var callBack = (delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<int, int, nint, int, byte*, nint, void>, nint, void>)alcGetProcAddress(0, "alcEventCallbackSOFT");
        var choose = (delegate* unmanaged[Cdecl]<int, int*, byte, byte>)alcGetProcAddress(0, "alcEventControlSOFT");
        if (callBack != null && choose != null)
        {
            var kind = DefaultChanged;
            callBack(&Take, 0);
            choose(1, &kind, 1);
        }

        // Opening a device takes its time.
        return new(static _ => Look(), null, Pause, Pause);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Take(int kind, int use, nint device, int length, byte* message, nint data) => hasMoved |= use == Playback;

    static void Look()
    {
        var device = alcGetContextsDevice(alcGetCurrentContext());
        var isConnected = 1;
        alcGetIntegerv(device, Connected, 1, &isConnected);
        if (isConnected != 0 && !hasMoved)
            return;
        hasMoved = false;
        var reopen = (delegate* unmanaged[Cdecl]<nint, byte*, int*, byte>)alcGetProcAddress(device, "alcReopenDeviceSOFT");
        if (reopen != null)
            reopen(device, null, null);
    }

    [LibraryImport(Library)]
    private static partial void alDisable(int capability);

    [LibraryImport(Library)]
    private static partial nint alcGetCurrentContext();

    [LibraryImport(Library)]
    private static partial nint alcGetContextsDevice(nint context);

    [LibraryImport(Library)]
    private static partial void alcGetIntegerv(nint device, int name, int count, int* values);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint alcGetProcAddress(nint device, string name);
}
