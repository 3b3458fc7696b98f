using Engine.Objects;

namespace InstructionsPlatform.Agents;

/// <summary>Sends a control's requests for children up the tree, and keeps the children in the order in which they were created.</summary>
/// <param name="owner">The parent of the children.</param>
/// <param name="parent">Receives the requests. The owner itself does not see them, unless it is the root.</param>
public sealed class ControlFactory(IMediator owner, IMediator? parent) : IDisposable
{
    private readonly List<IControl> immediateChildren = [];
    private IMediator? parent = parent;

    public TControl Create<TControl>(SortOrderArgument? sortOrder, UiRect? presentationRoot) where TControl : class, IControl =>
        Send(new CreateControlEventArgument<TControl>
        {
            Parent = owner,
            SortOrderArgument = sortOrder,
            PresentationRoot = presentationRoot,
        }) ?? throw Missing<TControl>();

    public TControl Create<TControl, TOptions>(TOptions options, SortOrderArgument? sortOrder, UiRect? presentationRoot)
        where TControl : class, IControl =>
        Send(new CreateControlEventArgument<TControl, TOptions>
        {
            Parent = owner,
            Options = options,
            SortOrderArgument = sortOrder,
            PresentationRoot = presentationRoot,
        }) ?? throw Missing<TControl>();

    /// <summary>Returns null if there is no such agent.</summary>
    public TControl? CreateOptional<TControl>(SortOrderArgument? sortOrder, UiRect? presentationRoot) where TControl : class, IControl =>
        Send(new CreateControlEventArgument<TControl>
        {
            Parent = owner,
            SortOrderArgument = sortOrder,
            PresentationRoot = presentationRoot,
            IsOptional = true,
        });

    /// <inheritdoc cref="CreateOptional{TControl}"/>
    public TControl? CreateOptional<TControl, TOptions>(TOptions options, SortOrderArgument? sortOrder, UiRect? presentationRoot)
        where TControl : class, IControl =>
        Send(new CreateControlEventArgument<TControl, TOptions>
        {
            Parent = owner,
            Options = options,
            SortOrderArgument = sortOrder,
            PresentationRoot = presentationRoot,
            IsOptional = true,
        });

    public bool RemoveChild(IControl child) => immediateChildren.Remove(child);

    /// <summary>Returns a copy, because the children may change while the caller iterates.</summary>
    public IReadOnlyList<IControl> GetChildren() => [.. immediateChildren];

    /// <summary>Returns the first answer of a child.</summary>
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
