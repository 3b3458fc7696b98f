using System.Globalization;
using System.Runtime.InteropServices;
using Engine.Content;
using Engine.Injection;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;

namespace Engine;

/// <summary>
/// One run of the engine on the calling thread, from nothing to nothing. The program has one; each test that needs
/// the engine starts its own, with the hand-driven clock.
/// </summary>
public sealed class EngineRun : IDisposable
{
    [OutlivesRun("each run sets it, and ends it")] private static EngineRun? current;

    private EngineRun(DateTime? handStart)
    {
        if (current is not null) throw new InvalidOperationException("The engine runs already.");
        current = this;
        // Files, wires and numbers read the same in every country; the user's language only shapes what people read.
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
        CultureInfo.CurrentUICulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
        // Also what was left behind between runs.
        Clear();
        Clock.Start(handStart);
        Loop.Start();
        Scenes.Start();
        // The order in which they take their turns within a phase.
        Lifecycle.Install();
        HookLists.Install();
        Routine.Install();
        Motion.Motions.Install();
        Layout.Canvases.Install();
        Devices.Window.Install();
        Input.RawInput.Install();
        Controls.ToolsView.Install();
    }

    /// <summary>
    /// Raised before and after each run. Every type that keeps something in static fields listens from its static
    /// constructor on, and brings them back to how they began. Listeners stay.
    /// </summary>
    [OutlivesRun("its listeners are types")]
    public static event Action? Cleared;

    /// <summary>A run by the machine's clock; <see cref="Play"/> keeps it going.</summary>
    public static EngineRun Start() => new(null);

    /// <summary>A run in which time passes only through <see cref="HandClock"/>.</summary>
    public static EngineRun StartByHand(DateTime? utc = null) => new(utc ?? new DateTime(2026, 5, 4, 9, 0, 0, DateTimeKind.Utc));

    /// <summary>Plays frames until <see cref="Loop.Quit"/>, or until the system asks the program to end.</summary>
    public void Play()
    {
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
        Loop.Run();

        // The first time it may save what it knows; the second time it ends as it is.
        static void End(PosixSignalContext signal)
        {
            signal.Cancel = !Loop.IsQuitting;
            Loop.Quit();
        }
    }

    public void Dispose()
    {
        if (current != this) return;
        foreach (var scene in Scenes.All.Reverse()) scene.Clear();
        while (Services.Current is { } services) services.Dispose();
        Guard.Run(SavedValues.Flush);
        Clear();
        SynchronizationContext.SetSynchronizationContext(null);
        current = null;
    }

    private static void Clear()
    {
        // The last first: what builds on others ends before them.
        foreach (var listener in Cleared?.GetInvocationList().Reverse() ?? []) Guard.Run((Action)listener);
    }
}
