using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Time;
using SDL;
using static SDL.SDL3;

namespace Engine.Media;

/// <summary>
/// Mixes all voices and sends them to the machine's loudspeaker, on a thread of its own. The device is opened with the first sound; without
/// a device, or with a hand-driven clock, the program is silent.
/// </summary>
internal static unsafe class Speaker
{
    private const int Rate = 48_000;

    private static readonly Lock gate = new();
    private static readonly List<Voice> voices = [];
    [OutlivesRun("room to work in")] private static float[] buffer = new float[4096];
    private static SDL_AudioStream* stream;
    private static bool isTried;

    static Speaker() => StaticState.Cleared += Close;

    public static void Add(Voice voice)
    {
        Open();
        lock (gate) voices.Add(voice);
    }

    public static void Remove(Voice voice)
    {
        lock (gate) voices.Remove(voice);
    }

    /// <summary>Fills the buffer with the next part of all playing sounds.</summary>
    internal static void Mix(Span<float> into, int rate = Rate)
    {
        into.Clear();
        lock (gate)
        {
            foreach (var voice in voices) voice.Mix(into, rate);
            voices.RemoveAll(static voice => voice.IsOver);
        }
        foreach (ref var value in into) value = Math.Clamp(value, -1, 1);
    }

    private static void Close()
    {
        if (stream is not null)
        {
            SDL_DestroyAudioStream(stream);
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        }
        stream = null;
        isTried = false;
        lock (gate) voices.Clear();
    }

    private static void Open()
    {
        if (isTried) return;
        isTried = true;
        if (Clock.IsHandDriven) return;
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Rate };
        KeepQuiet();
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, 0);
        if (stream is null)
        {
            EngineLog.Info($"No sound: {SDL_GetError()}");
            return;
        }
        SDL_ResumeAudioStreamDevice(stream);
    }

    /// <summary>
    /// Silences Linux's sound library, which would otherwise fill the terminal with messages on a machine without a sound card.
    /// </summary>
    private static void KeepQuiet()
    {
        if (OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libasound.so.2", out var library)
            && NativeLibrary.TryGetExport(library, "snd_lib_error_set_handler", out var set))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<byte*, int, byte*, int, byte*, void>, int>)set)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore(byte* file, int line, byte* function, int error, byte* format) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(nint _, SDL_AudioStream* to, int wanted, int total)
    {
        var count = wanted / sizeof(float);
        if (count <= 0) return;
        if (buffer.Length < count) buffer = new float[count];
        Mix(buffer.AsSpan(0, count & ~1));
        fixed (float* start = buffer) SDL_PutAudioStreamData(to, (nint)start, (count & ~1) * sizeof(float));
    }
}
