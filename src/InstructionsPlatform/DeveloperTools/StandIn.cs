using System.Reflection;

namespace InstructionsPlatform.DeveloperTools;

/// <summary>A placeholder for a part of the view that a report or a test does not need. Calls without an answer do nothing.</summary>
public class StandIn : DispatchProxy
{
    private Func<string, object?[], object?>? answer;

    /// <param name="answer">Receives the name of the called member and its arguments, and returns the result.</param>
    public static T For<T>(Func<string, object?[], object?>? answer = null) where T : class
    {
        var made = Create<T, StandIn>();
        ((StandIn)(object)made).answer = answer;
        return made;
    }

    protected override object? Invoke(MethodInfo? targetMethod, object?[]? args)
    {
        var result = answer?.Invoke(targetMethod!.Name, args ?? []);
        return result
            ?? (targetMethod!.ReturnType is { IsValueType: true } type && type != typeof(void) ? Activator.CreateInstance(type) : null);
    }
}
