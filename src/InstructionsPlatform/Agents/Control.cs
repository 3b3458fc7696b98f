using Engine.Layout;
using UiTools.SafeZones;

namespace InstructionsPlatform.Agents;

/// <summary>
/// An agent's logic and its place in the tree. Messages go up: each control handles what it knows and passes the rest
/// on. Commands go down, through the interfaces of the children that it has asked for.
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

    /// <summary>Passes the message on; the base of every override ends with this.</summary>
    public virtual void Notify(EventArgument argument) => Parent?.Notify(argument);

    public virtual IUIPresentationSortOrder GetUIPresentationSortOrder() => Presentation;
    public virtual UISortingManager? GetSortingManager() => Presentation.GetSortingManager();
    public virtual void SetSafeZoneSettings(SafeZoneSettings settings) => Presentation.SetSafeZoneSettings(settings);
    public virtual bool IsShowing() => Presentation.IsShowing();
    public virtual bool IsHidden() => Presentation.IsHidden();

    /// <summary>Ends the agent and all below it. Whoever ends a child before its own end calls <see cref="RemoveChild"/> first.</summary>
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

    /// <summary>The agent's own request first, then the ones that every control answers, then its presentation and its children.</summary>
    public DebugRequestResponse? HandleDebugRequest(DebugRequest request) =>
        OnHandleDebugRequest(request)
        ?? (request is DebugRequestControl asked && asked.Matches(this, Parent) ? Answer(asked) : null)
        ?? Presentation.HandleDebugRequest(request)
        ?? controlFactory.HandleDebugRequest(request);

    /// <summary>Asks for an agent below this one. It is whole, placed and registered when the call returns.</summary>
    /// <param name="presentationRoot">Where its user interface goes; below this agent's own, if none is given.</param>
    protected TControl CreateChild<TControl>(SortOrderArgument? sortOrder = null, UiRect? presentationRoot = null)
        where TControl : class, IControl => controlFactory.Create<TControl>(sortOrder, presentationRoot ?? Presentation.Rect);

    protected TControl CreateChild<TControl, TOptions>(TOptions options, SortOrderArgument? sortOrder = null, UiRect? presentationRoot = null)
        where TControl : class, IControl => controlFactory.Create<TControl, TOptions>(options, sortOrder, presentationRoot ?? Presentation.Rect);

    /// <summary>The same, or none if there is no such agent.</summary>
    protected TControl? CreateOptionalChild<TControl>(SortOrderArgument? sortOrder = null, UiRect? presentationRoot = null)
        where TControl : class, IControl => controlFactory.CreateOptional<TControl>(sortOrder, presentationRoot ?? Presentation.Rect);

    /// <inheritdoc cref="CreateOptionalChild{TControl}"/>
    protected TControl? CreateOptionalChild<TControl, TOptions>(TOptions options, SortOrderArgument? sortOrder = null, UiRect? presentationRoot = null)
        where TControl : class, IControl => controlFactory.CreateOptional<TControl, TOptions>(options, sortOrder, presentationRoot ?? Presentation.Rect);

    /// <summary>Takes the child out without ending it; false if it is no child.</summary>
    protected bool RemoveChild(IControl control) => controlFactory.RemoveChild(control);

    /// <summary>Runs first when the agent ends: everything below it still lives.</summary>
    protected virtual void OnDispose() { }

    /// <summary>Answers the requests that only this agent knows.</summary>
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
            case DebugRequestControlStatus: return IsShowing() ? new DebugRequestResponse<bool>(true) : IsHidden() ? new DebugRequestResponse<bool>(false) : null;
            case DebugRequestControlActiveInstance: return IsShowing() ? new DebugRequestResponse<IControl>(this) : null;
            case DebugRequestPresentationActiveInstance: return IsShowing() ? new DebugRequestResponse<Presentation>(Presentation) : null;
            case DebugRequestControlSendEventArgument message:
                Notify(message.EventArgument);
                return new();
            default: return null;
        }
    }
}
