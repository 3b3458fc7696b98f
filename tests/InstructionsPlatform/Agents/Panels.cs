/*
 * Supplies a small tree of panels whose creation and end can be read from a list of strings. Make
 * asks the ControlFactory for a panel; the request arrives at PanelTest.Notify, which passes it to
 * the AgentFactory. PanelAgent then joins a presentation, an abstraction and the shared diary into
 * a Panel, whose constructor creates the nested panels by the same route.
 */
using Engine;
using Engine.Layout;
using Engine.Objects;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Tests.Agents;

/// <summary>A root agent that creates nested panels, and records what happens to them.</summary>
public abstract class PanelTest : IDisposable, IMediator
{
    /// <summary>
    /// Initializers run from top to bottom, so the engine is running before the canvas below is
    /// made.
    /// </summary>
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly AgentFactory factory;

    protected PanelTest()
    {
        // PanelAgent looks the diary up by its type, so it must be bound before the first panel is
        // made. This makes the panels write to the very list that the tests read.
        Services.Bind(Diary);
        factory = new(new(Order, Rates, new SilentTexts(), defaultParent: Canvas.Rect), Services);
        Children = new(this, this);
    }

    protected Canvas Canvas { get; } = Canvas.New("Experience");
    protected List<string> Diary { get; } = [];
    protected UISortingManager Order { get; } = new();
    protected HighRefreshRateManager Rates { get; } = new();
    protected DependencyContainer Services { get; } = new();
    protected ControlFactory Children { get; }

    public virtual void Notify(EventArgument argument)
    {
        // Requests for creation are served without an entry; what else reaches the root is
        // recorded.
        if (argument is CreateControlEventArgument request) factory.Create(request);
        else Diary.Add($"root heard {argument.GetType().Name}");
    }

    public virtual void Dispose()
    {
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    protected Panel Make(string name, params PanelOptions[] inside) => Make(new(name, inside));
    protected Panel Make(PanelOptions options, SortOrderArgument? sortOrder = null) =>
        (Panel)Children.Create<IPanel, PanelOptions>(options, sortOrder, Canvas.Rect);
}

public sealed record PanelOptions(string Name, params PanelOptions[] Inside);

public sealed class Called : EventArgument;

public interface IPanel : IControl;

public class Panel : Control<PanelPresentation, PanelAbstraction>, IPanel, IShowHideControl
{
    private readonly List<string> diary;

    /// <summary>
    /// The diary and the options are set before the children are made. A grandchild's request
    /// passes through this panel's Notify while this constructor is still running, and Notify reads
    /// both.
    /// </summary>
    public Panel(PanelPresentation presentation, PanelAbstraction abstraction, IMediator parent, PanelOptions options, List<string> diary)
        : base(presentation, abstraction, parent)
    {
        (this.diary, Options, presentation.Diary) = (diary, options, diary);
        presentation.Object.Name = options.Name;
        foreach (var inside in options.Inside) Inside.Add((Panel)CreateChild<IPanel, PanelOptions>(inside));
        // This comes after the children, so the innermost panels are recorded first.
        diary.Add($"{options.Name} is made");
    }

    public PanelOptions Options { get; }
    public List<Panel> Inside { get; } = [];

    public override void Notify(EventArgument argument)
    {
        // The name of a generic type ends in a backquote and the number of its type parameters,
        // which is cut off here.
        diary.Add($"{Options.Name} heard {argument.GetType().Name.Split('`')[0]}");
        // The base passes the event up; without it, requests from panels further down would not
        // reach the root.
        base.Notify(argument);
    }

    public void Show(Action? onComplete) => diary.Add($"show {Options.Name}");
    /// <summary>
    /// Only the immediate forms change the object. Show and Hide just leave an entry, so a test can
    /// tell which form was used.
    /// </summary>
    public void ShowImmediate(Action? onComplete) => Presentation.Object.Active = true;
    public void Hide(Action? onComplete) => diary.Add($"hide {Options.Name}");
    public void HideImmediate(Action? onComplete) => Presentation.Object.Active = false;

    protected override void OnDispose() => diary.Add($"{Options.Name} ends");
}

public sealed class PanelAbstraction(PanelOptions options, List<string> diary) : Abstraction
{
    public override void Dispose() => diary.Add($"{options.Name} has no data");
}

public sealed class PanelPresentation : Presentation
{
    /// <summary>
    /// Holds a list of its own until the Panel constructor puts the shared one in its place.
    /// </summary>
    public List<string> Diary { get; set; } = [];

    public override void Destroy()
    {
        // The name is read before the base destroys the presentation.
        Diary.Add($"{Name} is gone");
        base.Destroy();
    }

    protected override void UpdateLayout() => Diary.Add($"{Name} lays itself out");
}

internal sealed class PanelAgent() : Agent<IPanel, PanelOptions>((made, options) => new Panel(
    made.Presentation<PanelPresentation>(), new(options, made.Service<List<string>>()), made.Parent, options,
    made.Service<List<string>>()));

[Template(Label = PresentationFactory.DefaultPresentationDirectory)]
internal static class PanelTemplate
{
    /// <summary>
    /// The canvas on each panel lets it be sorted and closed to input by itself. The name is a
    /// placeholder that the Panel constructor replaces.
    /// </summary>
    public static PanelPresentation Make() => SceneObject.NewUi("Panel").Add<Canvas>().Object.Add<PanelPresentation>();
}
