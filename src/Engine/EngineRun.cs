using System.Globalization;
using System.Runtime.InteropServices;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Motion;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;

namespace Engine;

/// <summary>
/// One run of the engine on the calling thread, from start to end. The program has one; each test that needs the engine starts its own,
/// with the hand-driven clock.
/// </summary>
public sealed class EngineRun : IDisposable
{
    [OutlivesRun("each run sets it, and ends it")] private static EngineRun? current;

    private readonly List<PosixSignalRegistration> signals = [];
    private bool isHungUp;

    private EngineRun(DateTime? handStart)
    {
        if (current is not null) throw new InvalidOperationException("The engine runs already.");
        current = this;
        // Files, protocols and numbers are read the same in every country; the user's language only affects displayed texts.
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
        CultureInfo.CurrentUICulture = CultureInfo.DefaultThreadCurrentUICulture = CultureInfo.InvariantCulture;
        // Also clears state that was left behind between runs.
        StaticState.Clear();
        Clock.Start(handStart);
        Loop.Start();
        Scenes.Start();
        // The order of these calls is the order in which the systems run within a phase.
        Lifecycle.Install();
        HookLists.Install();
        Routine.Install();
        Motions.Install();
        Canvases.Install();
        Window.Install();
        RawInput.Install();
        ToolsView.Install();
    }

    /// <summary>Starts a run by the machine's clock; <see cref="Play"/> keeps it going.</summary>
    public static EngineRun Start() => new(null);

    /// <summary>Starts a run in which time passes only through <see cref="HandClock"/>.</summary>
    public static EngineRun StartByHand(DateTime? utc = null) => new(utc ?? new DateTime(2026, 5, 4, 9, 0, 0, DateTimeKind.Utc));

    /// <summary>Runs frames until <see cref="Loop.Quit"/>, or until the system asks the program to end.</summary>
    public void Play()
    {
        foreach (var signal in (PosixSignal[])[PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP])
            signals.Add(PosixSignalRegistration.Create(signal, End));
        Loop.Run();
    }

    public void Dispose()
    {
        if (current != this) return;
        foreach (var scene in Scenes.All.Reverse()) scene.Clear();
        while (Services.Current is { } services) services.Dispose();
        Guard.Run(SavedValues.Flush);
        Guard.Run(Credentials.Flush);
        StaticState.Clear();
        SynchronizationContext.SetSynchronizationContext(null);
        current = null;
        signals.ForEach(static signal => signal.Dispose());
    }

    /// <summary>
    /// The first signal lets the program save its data; the second one ends it at once. A closed terminal does not count: it sends several,
    /// and more follow when the user logs out.
    /// </summary>
    private void End(PosixSignalContext signal)
    {
        var wasHungUp = isHungUp;
        isHungUp = signal.Signal == PosixSignal.SIGHUP;
        if (isHungUp) // writing to a closed terminal throws
        {
            Console.SetOut(TextWriter.Null);
            Console.SetError(TextWriter.Null);
        }
        signal.Cancel = !Loop.IsQuitting || isHungUp || wasHungUp;
        Loop.Quit();
    }
}
