using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Time;
using SDL;
using static SDL.SDL3;

namespace Engine.Media;

/// <summary>
/// Mixes all voices and sends them to the machine's loudspeaker, on a thread of its own. The device is opened at the start, because
/// that takes longer than a frame; without one, or with a hand-driven clock, the program is silent. A device that comes later is found by the
/// next sound.
/// </summary>
internal static unsafe class Speaker
{
    private const int Rate = 48_000;

    /// <summary>The frames that are mixed at once. With fewer, sounds crackle while the computer is busy.</summary>
    private const string BufferFrames = "3072";

    /// <summary>The seconds until everything is silent, or as loud as before.</summary>
    private const float HushTime = 0.5f;

    /// <summary>In seconds: looking for a device that is not there takes a moment.</summary>
    private const double BetweenTries = 5;

    private static readonly Lock gate = new();
    private static readonly List<Voice> voices = [];
    [OutlivesRun("room to work in")] private static float[] buffer = new float[4096];
    private static SDL_AudioStream* stream;
    private static double nextTry;
    private static float loudness = 1;
    private static volatile bool isHushed;

    static Speaker() => StaticState.Cleared += Close;

    /// <summary>Whether all sounds are silent; they fade out and in, and play on meanwhile.</summary>
    public static bool IsHushed { get => isHushed; set => isHushed = value; }

    public static void Add(Voice voice)
    {
        Open();
        lock (gate) voices.Add(voice);
    }

    /// <summary>Ends a sound early; it fades out.</summary>
    public static void Remove(Voice voice)
    {
        voice.End();
        LetEnd(voice);
    }

    /// <summary>The sound is over by the program's clock. What is heard lags behind that, and goes on to its end.</summary>
    public static void LetEnd(Voice voice)
    {
        if (stream is not null) return;
        lock (gate) voices.Remove(voice);
    }

    /// <summary>The device has gone, for example because the system's sound service has restarted.</summary>
    public static void DeviceRemoved()
    {
        CloseDevice();
        Open();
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
        var step = (isHushed ? -1 : 1) / (HushTime * rate);
        for (var i = 0; i < into.Length; i += 2)
        {
            loudness = Math.Clamp(loudness + step, 0, 1);
            into[i] = Math.Clamp(into[i] * loudness, -1, 1);
            into[i + 1] = Math.Clamp(into[i + 1] * loudness, -1, 1);
        }
    }

    private static void Close()
    {
        CloseDevice();
        (loudness, isHushed) = (1, false);
        lock (gate) voices.Clear();
    }

    private static void CloseDevice()
    {
        if (stream is not null)
        {
            SDL_DestroyAudioStream(stream);
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        }
        stream = null;
        nextTry = 0;
    }

    /// <summary>Opens the device unless it is open.</summary>
    public static void Open()
    {
        if (Clock.IsHandDriven || stream is not null || Clock.RealNow < nextTry) return;
        nextTry = Clock.RealNow + BetweenTries;
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Rate };
        KeepQuiet();
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, BufferFrames);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
        {
            EngineLog.Info($"No sound: {SDL_GetError()}");
            return;
        }
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, 0);
        if (stream is null)
        {
            EngineLog.Info($"No sound: {SDL_GetError()}");
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
            return;
        }
        SDL_ResumeAudioStreamDevice(stream);
    }

    /// <summary>
    /// Silences Linux's sound libraries, which would otherwise fill the terminal with messages on a machine without a sound card.
    /// </summary>
    private static void KeepQuiet()
    {
        if (!OperatingSystem.IsLinux()) return;
        SDL_setenv_unsafe("PIPEWIRE_DEBUG", "0", 0);
        if (NativeLibrary.TryLoad("libasound.so.2", out var library)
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
