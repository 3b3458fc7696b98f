namespace InstructionsPlatform.Agents;

/// <summary>
/// A question or an order of a test, offered down the tree until somebody answers: each control first, then its
/// presentation, then its children.
/// </summary>
public abstract class DebugRequest
{
    /// <summary>What counts as the answer when nobody has one.</summary>
    public virtual DebugRequestResponse GetDefaultResponse() => DebugRequestResponse<bool>.Empty;
}

public abstract class DebugRequestGeneric<T> : DebugRequest
{
    public Action<T>? OnRequest { get; init; }
    public override DebugRequestResponse GetDefaultResponse() => DebugRequestResponse<T>.Empty;
}

/// <summary>Says that the request was taken.</summary>
public class DebugRequestResponse;

public sealed class DebugRequestResponse<T>(T? result) : DebugRequestResponse
{
    public static readonly DebugRequestResponse<T> Empty = new(default);

    public T? Result => result;
}

public interface IDebugRequestHandler
{
    /// <summary>None leaves the request to others.</summary>
    DebugRequestResponse? HandleDebugRequest(DebugRequest request);
}

/// <summary>A request to the controls of one class, and of those derived from it. Interfaces match nothing.</summary>
public abstract class DebugRequestControl : DebugRequest
{
    /// <summary>May be an open generic class.</summary>
    public required Type Type { get; init; }

    /// <summary>The class of the parent, if it matters.</summary>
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

/// <summary>Whether it is showing; no answer while it is neither shown nor hidden.</summary>
public sealed class DebugRequestControlStatus : DebugRequestControl;

/// <summary>The first one that is showing.</summary>
public sealed class DebugRequestControlActiveInstance : DebugRequestControl;

/// <summary>The presentation of the first one that is showing.</summary>
public sealed class DebugRequestPresentationActiveInstance : DebugRequestControl;

/// <summary>Gives the control a message as if a child had sent it.</summary>
public sealed class DebugRequestControlSendEventArgument : DebugRequestControl
{
    public required EventArgument EventArgument { get; init; }
}
