using Engine.Layout;

namespace InstructionsPlatform.Agents;

/// <summary>Sends a control's requests for children up the tree, and keeps the children in the order of their making.</summary>
/// <param name="owner">Becomes the parent of the children.</param>
/// <param name="parent">Takes the requests: the owner itself never sees them, unless it is the root.</param>
public sealed class ControlFactory(IMediator owner, IMediator? parent) : IDisposable
{
    private readonly List<IControl> immediateChildren = [];
    private IMediator? parent = parent;

    public TControl Create<TControl>(SortOrderArgument? sortOrder, UiRect? presentationRoot) where TControl : class, IControl =>
        Send(new CreateControlEventArgument<TControl> { Parent = owner, SortOrderArgument = sortOrder, PresentationRoot = presentationRoot }) ?? throw Missing<TControl>();

    public TControl Create<TControl, TOptions>(TOptions options, SortOrderArgument? sortOrder, UiRect? presentationRoot) where TControl : class, IControl =>
        Send(new CreateControlEventArgument<TControl, TOptions> { Parent = owner, Options = options, SortOrderArgument = sortOrder, PresentationRoot = presentationRoot }) ?? throw Missing<TControl>();

    /// <summary>None if there is no such agent.</summary>
    public TControl? CreateOptional<TControl>(SortOrderArgument? sortOrder, UiRect? presentationRoot) where TControl : class, IControl =>
        Send(new CreateControlEventArgument<TControl> { Parent = owner, SortOrderArgument = sortOrder, PresentationRoot = presentationRoot, IsOptional = true });

    /// <inheritdoc cref="CreateOptional{TControl}"/>
    public TControl? CreateOptional<TControl, TOptions>(TOptions options, SortOrderArgument? sortOrder, UiRect? presentationRoot) where TControl : class, IControl =>
        Send(new CreateControlEventArgument<TControl, TOptions> { Parent = owner, Options = options, SortOrderArgument = sortOrder, PresentationRoot = presentationRoot, IsOptional = true });

    public bool RemoveChild(IControl child) => immediateChildren.Remove(child);

    /// <summary>A list of its own: the children may change while it is walked.</summary>
    public IReadOnlyList<IControl> GetChildren() => [.. immediateChildren];

    /// <summary>The first answer of a child.</summary>
    public DebugRequestResponse? HandleDebugRequest(DebugRequest request)
    {
        foreach (var child in GetChildren())
            if (child.HandleDebugRequest(request) is { } answer) return answer;
        return null;
    }

    public void DisposeChildren()
    {
        foreach (var child in GetChildren()) child.Dispose();
        immediateChildren.Clear();
    }

    public void Dispose()
    {
        DisposeChildren();
        parent = null;
    }

    private TControl? Send<TControl>(CreateControlEventArgument<TControl> request) where TControl : class, IControl
    {
        TControl? made = null;
        request.OnComplete = control =>
        {
            immediateChildren.Add(control);
            made = control;
        };
        parent?.Notify(request);
        return made;
    }

    private InvalidOperationException Missing<TControl>() => new($"No root above {owner.GetType().Name} makes a {typeof(TControl).Name}.");
}
