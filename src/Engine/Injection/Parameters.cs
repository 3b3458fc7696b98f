/*
 * Supplies constructor arguments to Autofac, either from the objects given to a binding, matched
 * by type, or as null for service types recorded as absent. Returning false leaves the parameter
 * to other sources.
 */
using System.Diagnostics.CodeAnalysis;
using System.Reflection;
using Autofac;
using Autofac.Core;

namespace Engine.Injection;

/// <summary>The constructor arguments of a binding, each for the first free parameter that it fits.</summary>
internal sealed class GivenArguments(object[] arguments) : Parameter
{
    public override bool CanSupplyValue(ParameterInfo parameter, IComponentContext context, [NotNullWhen(true)] out Func<object?>? value)
    {
        value = null;
        var free = arguments.ToList();
        // Each call asks about one parameter, so the matching is replayed from the first. With
        // arguments 5 and 7 for (int a, int b), a uses up 5 and b gets 7.
        foreach (var each in ((MethodBase)parameter.Member).GetParameters())
        {
            var fitting = free.FindIndex(each.ParameterType.IsInstanceOfType);
            if (fitting < 0) continue;
            var argument = free[fitting];
            if (each.Position == parameter.Position)
            {
                value = () => argument;
                return true;
            }
            free.RemoveAt(fitting);
        }
        return false;
    }
}

/// <summary>Services that are bound, but do not exist in this run.</summary>
internal sealed class AbsentServices(IEnumerable<Type> known) : Parameter
{
    /// <summary>
    /// A copy, so types added later do not reach the set it came from.
    /// </summary>
    private readonly HashSet<Type> types = [.. known];

    public IEnumerable<Type> Types => types;
    public void Add(Type[] more) => types.UnionWith(more);
    public bool Contains(Type type) => types.Contains(type);

    public override bool CanSupplyValue(ParameterInfo parameter, IComponentContext context, [NotNullWhen(true)] out Func<object?>? value)
    {
        // A delegate that returns null counts as a supplied value; a null delegate means there is
        // none.
        value = Contains(parameter.ParameterType) ? static () => null : null;
        return value is not null;
    }
}
