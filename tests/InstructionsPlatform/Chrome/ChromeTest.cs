/*
 * Runs the engine by hand for one test and gives the derived tests a canvas, a factory for
 * controls and a diary. Controls created through Children send their arguments to Notify, which
 * passes creation requests to the agent factory and writes the others down by type name. The sound
 * service writes into the same diary, so Heard returns sounds and messages in the order in which
 * they happened.
 */
using Engine;
using Engine.Layout;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Services;
using InstructionsPlatform.Tests.Services;

namespace InstructionsPlatform.Tests.Chrome;

/// <summary>A root agent with all services that the controls along the screen's edges need. Records sounds and messages.</summary>
public abstract class ChromeTest : IDisposable, IMediator
{
    /// <summary>
    /// Initialisers run from top to bottom before the constructor's body, so the engine is already
    /// running when the canvas below is made.
    /// </summary>
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly AgentFactory factory;

    protected ChromeTest()
    {
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new HeardSounds(Diary));
        Canvas.Object.Add<CanvasScale>();
        factory = new(new(new(), Rates, new PlovoLocalizationService(), defaultParent: Canvas.Rect), services);
        Children = new(this, this);
    }

    protected Canvas Canvas { get; } = Canvas.New("Experience");
    protected HighRefreshRateManager Rates { get; } = new();
    protected ControlFactory Children { get; }
    protected List<string> Diary { get; } = [];
    protected EventArgument? LastMessage { get; private set; }

    public void Notify(EventArgument argument)
    {
        // Creation requests are answered and not recorded, so building a control adds nothing to
        // the diary by the request itself.
        if (argument is CreateControlEventArgument request) factory.Create(request);
        else
        {
            Diary.Add(argument.GetType().Name);
            LastMessage = argument;
        }
    }

    public void Dispose()
    {
        // Ends the engine run that this test started, so that the next test can start its own.
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static void Wait(double seconds = 1) => HandClock.Advance(seconds);

    /// <summary>The sounds and messages recorded since the last call.</summary>
    protected string Heard()
    {
        var heard = string.Join(" ", Diary);
        // Emptying the diary lets each check name only what happened since the one before. A test
        // can also call this just to forget earlier entries.
        Diary.Clear();
        return heard;
    }
}
