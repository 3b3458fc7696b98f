using Engine.Objects;
using UiTools.SafeZones;

namespace InstructionsPlatform.Agents;

/// <summary>
/// An agent's logic and its place in the tree. Messages go up: each control handles those that it knows and passes the others
/// on. Commands go down, through the interfaces of the children that the control has created.
/// </summary>
public abstract class Control<TPresentation, TAbstraction> : IControl
    where TPresentation : Presentation
    where TAbstraction : Abstraction
{
    private readonly ControlFactory controlFactory;
    private bool isDisposed;

    protected Control(TPresentation presentation, TAbstraction abstraction, IMediator? parent)
    {
        (Presentation, Abstraction, Parent) = (presentation, abstraction, parent);
        controlFactory = new(this, parent);
    }

    public TPresentation Presentation { get; }
    public TAbstraction Abstraction { get; }
    protected IMediator? Parent { get; private set; }

    /// <summary>Passes the message on to the parent. Overrides call it for the messages that they do not handle.</summary>
    public virtual void Notify(EventArgument argument) => Parent?.Notify(argument);

    public virtual IUIPresentationSortOrder GetUIPresentationSortOrder() => Presentation;
    public virtual UISortingManager? GetSortingManager() => Presentation.GetSortingManager();
    public virtual void SetSafeZoneSettings(SafeZoneSettings settings) => Presentation.SetSafeZoneSettings(settings);
    public virtual bool IsShowing() => Presentation.IsShowing();
    public virtual bool IsHidden() => Presentation.IsHidden();

    /// <summary>
    /// Ends the agent and all agents below it. To end a single child early, call <see cref="RemoveChild"/> before disposing it.
    /// </summary>
    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        OnDispose();
        controlFactory.Dispose();
        Parent = null;
        Presentation.Destroy();
        Abstraction.Dispose();
    }

    /// <summary>
    /// Offers the request to the agent itself, then to the handlers that all controls share, then to the presentation and the
    /// children.
    /// </summary>
    public DebugRequestResponse? HandleDebugRequest(DebugRequest request) =>
        OnHandleDebugRequest(request)
        ?? (request is DebugRequestControl asked && asked.Matches(this, Parent) ? Answer(asked) : null)
        ?? Presentation.HandleDebugRequest(request)
        ?? controlFactory.HandleDebugRequest(request);

    /// <summary>Creates an agent below this one. It is complete, placed and registered when the call returns.</summary>
    /// <param name="presentationRoot">The parent of the agent's user interface; if none is given, this agent's own one.</param>
    protected TControl CreateChild<TControl>(SortOrderArgument? sortOrder = null, UiRect? presentationRoot = null)
        where TControl : class, IControl => controlFactory.Create<TControl>(sortOrder, presentationRoot ?? Presentation.Rect);

    protected TControl CreateChild<TControl, TOptions>(TOptions options, SortOrderArgument? sortOrder = null,
        UiRect? presentationRoot = null)
        where TControl : class, IControl =>
        controlFactory.Create<TControl, TOptions>(options, sortOrder, presentationRoot ?? Presentation.Rect);

    /// <summary>Like <c>CreateChild</c>, but returns null if there is no such agent.</summary>
    protected TControl? CreateOptionalChild<TControl>(SortOrderArgument? sortOrder = null, UiRect? presentationRoot = null)
        where TControl : class, IControl => controlFactory.CreateOptional<TControl>(sortOrder, presentationRoot ?? Presentation.Rect);

    /// <inheritdoc cref="CreateOptionalChild{TControl}"/>
    protected TControl? CreateOptionalChild<TControl, TOptions>(TOptions options, SortOrderArgument? sortOrder = null,
        UiRect? presentationRoot = null)
        where TControl : class, IControl =>
        controlFactory.CreateOptional<TControl, TOptions>(options, sortOrder, presentationRoot ?? Presentation.Rect);

    /// <summary>Removes the child without disposing it. Returns false if it is not a child of this agent.</summary>
    protected bool RemoveChild(IControl control) => controlFactory.RemoveChild(control);

    /// <summary>Runs first when the agent is disposed, while its children and its presentation still exist.</summary>
    protected virtual void OnDispose() { }

    /// <summary>Answers requests that are specific to this agent.</summary>
    protected virtual DebugRequestResponse? OnHandleDebugRequest(DebugRequest request) => null;

    protected virtual DebugRequestResponse? HandleDebugRequestControlSetState(DebugRequestControlSetState request)
    {
        if (this is not IShowHideControl control) return null;
        switch (request.Enable, request.Immediate)
        {
            case (true, true): control.ShowImmediate(); break;
            case (true, false): control.Show(); break;
            case (false, true): control.HideImmediate(); break;
            case (false, false): control.Hide(); break;
        }
        return new();
    }

    private DebugRequestResponse? Answer(DebugRequestControl request)
    {
        switch (request)
        {
            case DebugRequestControlSetState state: return HandleDebugRequestControlSetState(state);
            case DebugRequestControlStatus:
                return IsShowing() ? new DebugRequestResponse<bool>(true) : IsHidden() ? new DebugRequestResponse<bool>(false) : null;
            case DebugRequestControlActiveInstance: return IsShowing() ? new DebugRequestResponse<IControl>(this) : null;
            case DebugRequestPresentationActiveInstance: return IsShowing() ? new DebugRequestResponse<Presentation>(Presentation) : null;
            case DebugRequestControlSendEventArgument message:
                Notify(message.EventArgument);
                return new();
            default: return null;
        }
    }
}
