namespace InstructionsPlatform.Agents;

/// <summary>
/// A query or command of a test. It is offered down the tree until it is answered: to each control first, then to its
/// presentation, then to its children.
/// </summary>
public abstract class DebugRequest
{
    /// <summary>The answer if no agent has answered.</summary>
    public virtual DebugRequestResponse GetDefaultResponse() => DebugRequestResponse<bool>.Empty;
}

public abstract class DebugRequestGeneric<T> : DebugRequest
{
    public Action<T>? OnRequest { get; init; }
    public override DebugRequestResponse GetDefaultResponse() => DebugRequestResponse<T>.Empty;
}

/// <summary>Confirms that the request was handled.</summary>
public class DebugRequestResponse;

public sealed class DebugRequestResponse<T>(T? result) : DebugRequestResponse
{
    public static readonly DebugRequestResponse<T> Empty = new(default);

    public T? Result => result;
}

public interface IDebugRequestHandler
{
    /// <summary>Returns null if the request is not handled here.</summary>
    DebugRequestResponse? HandleDebugRequest(DebugRequest request);
}

/// <summary>A request to the controls of one class, including derived ones. Interfaces match nothing.</summary>
public abstract class DebugRequestControl : DebugRequest
{
    /// <summary>The class of the control; may be an open generic class.</summary>
    public required Type Type { get; init; }

    /// <summary>The class of the parent, or null for any parent.</summary>
    public Type? ParentType { get; init; }

    internal bool Matches(IControl control, IMediator? parent) =>
        IsOrDerives(control.GetType(), Type) && (ParentType is null || parent is not null && IsOrDerives(parent.GetType(), ParentType));

    private static bool IsOrDerives(Type type, Type asked)
    {
        for (var at = type; at is not null && at != typeof(object); at = at.BaseType)
            if (at == asked || at.IsGenericType && at.GetGenericTypeDefinition() == asked) return true;
        return false;
    }
}

/// <summary>Shows or hides the control.</summary>
public sealed class DebugRequestControlSetState : DebugRequestControl
{
    public bool Enable { get; init; }
    public bool Immediate { get; init; }
}

/// <summary>Asks whether the control is showing. There is no answer while it is neither shown nor hidden.</summary>
public sealed class DebugRequestControlStatus : DebugRequestControl;

/// <summary>Asks for the first matching control that is showing.</summary>
public sealed class DebugRequestControlActiveInstance : DebugRequestControl;

/// <summary>Asks for the presentation of the first matching control that is showing.</summary>
public sealed class DebugRequestPresentationActiveInstance : DebugRequestControl;

/// <summary>Sends the control a message as if it came from a child.</summary>
public sealed class DebugRequestControlSendEventArgument : DebugRequestControl
{
    public required EventArgument EventArgument { get; init; }
}
