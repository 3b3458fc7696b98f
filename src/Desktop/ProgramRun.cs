using System.Runtime;
using App.Configuration;
using App.Start;
using Bridges.Bluetooth;
using Desktop.Bench;
using DeviceSdk.FirmwareUpgrade;
using DeviceSdk.OverTheAir;
using Engine;
using Engine.Devices;
using Engine.Machine;
using Engine.Storage;
using Engine.Time;
using FigureSimulator;
using Foundation.Logging;
using Foundation.Logging.Appenders;
using InstructionsPlatform.Experience.Testing;

namespace Desktop;

/// <summary>The whole program, from its window to the app: run by the machine's clock, or by hand for journeys.</summary>
public sealed class ProgramRun : IDisposable
{
    private readonly EngineRun engine;
    private FileLogAppender? log;
    private SharedAir? air;

    private ProgramRun(EngineRun engine) => this.engine = engine;

    /// <summary>The simulated toys on the bench.</summary>
    public ToyBox Toys { get; private set; } = null!;

    public BackEnd Services { get; private set; } = null!;

    /// <summary>Null if the program already runs on the same files; the link is then handed to that run.</summary>
    public static ProgramRun? Start(StartOptions options, bool byHand = false)
    {
        var run = new ProgramRun(byHand ? EngineRun.StartByHand() : EngineRun.Start());
        try
        {
            if (options.Data is { } folder) Folders.User = folder;
            if (Host.Claim(options.Link))
            {
                run.Open(options);
                return run;
            }
        }
        catch
        {
            run.Dispose();
            throw;
        }
        run.Dispose();
        return null;
    }

    public void Play() => engine.Play();

    public void Dispose()
    {
        Services?.Dispose();
        air?.Dispose();
        Toys?.Dispose();
        if (log is not null) LogManager.RemoveAllAppenders();
        log?.Dispose();
        engine.Dispose();
    }

    private void Open(StartOptions options)
    {
        UserFiles.Await();
        if (!Clock.IsHandDriven)
        {
            // The runtime notes which code it has to compile, and at the next start does that beside the main thread.
            ProfileOptimization.SetProfileRoot(Folders.Cache);
            ProfileOptimization.StartProfile("compiled");
        }
        Services = new(options.Services);
        Window.Open("Companion", options.IsOffscreen);
        if (options.Monitor is { } inches) Window.MeasureMonitor(inches);
        Device.Choose(options.Device, options.Density ?? (Window.IsOnDenseMonitor ? 2 : 1));
        air = new(Toys = new(), options.RadioBus);
        TRILNative.IsWatched = options.WatchesRadio;
        BenchPanel.Open(Toys, air.Radio);
        (DeveloperMode.IsOn, DeveloperMode.IsContentProtected) = (options.IsForDevelopers, options.IsContentProtected);
        if (options.Store is { } store) DeveloperMode.Store = store;
        if (options.IsForDevelopers)
        {
            TestingInterface.Open();
            InAppLogAppender.Open();
        }
        if (options.Log is { } wanted)
        {
            LogManager.AddAppender(new ConsoleLogAppender());
            LogManager.AddAppender(log = new FileLogAppender("companion"));
            LogManager.UseRuntimeLogView(shownByDefault: false);
            if (wanted <= LogLevel.DEBUG) OADFirmwareUpgradeProcess.StatsMode = OADTransferStats.StatsMode.FullCapture;
        }
        // The console chooses among these lines itself.
        if ((options.Log ?? (options.IsForDevelopers ? LogLevel.DEBUG : null)) is { } level)
        {
            LogManager.ListenOnEngineExceptions();
            // The app silences its log when its first scene wakes.
            Loop.Next(Phase.EndOfFrame, () => LogManager.RootLevel = level);
        }
        AppScenes.Open();
    }
}
