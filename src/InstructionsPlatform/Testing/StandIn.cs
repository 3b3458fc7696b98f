using System.Reflection;

namespace InstructionsPlatform.Testing;

/// <summary>Takes the place of a part of the view that a report or a test does not need. Whatever is not answered does nothing.</summary>
public class StandIn : DispatchProxy
{
    private Func<string, object?[], object?>? answer;

    /// <param name="answer">Gets the name of what is called, and with what.</param>
    public static T For<T>(Func<string, object?[], object?>? answer = null) where T : class
    {
        var made = Create<T, StandIn>();
        ((StandIn)(object)made).answer = answer;
        return made;
    }

    protected override object? Invoke(MethodInfo? targetMethod, object?[]? args)
    {
        var result = answer?.Invoke(targetMethod!.Name, args ?? []);
        return result ?? (targetMethod!.ReturnType is { IsValueType: true } type && type != typeof(void) ? Activator.CreateInstance(type) : null);
    }
}
