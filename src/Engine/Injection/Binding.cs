using Autofac;
using Autofac.Builder;
using Engine.Objects;

namespace Engine.Injection;

public abstract class Binding
{
    internal abstract void Register(ContainerBuilder builder, Services services);
}

/// <summary>
/// Describes one class and how its instances are made. By default it is registered as its own type, and a single instance is made at first
/// use; one with hooks is made when the container opens.
/// </summary>
public sealed class Binding<T> : Binding where T : class
{
    private static readonly Type[] hooks = [typeof(IInitialize), typeof(IEachFrame), typeof(ILateFrame)];
    private static readonly Type[] notServices = [.. hooks, typeof(IDisposable), typeof(IMortal)];

    private Type[] names = [typeof(T)];
    private object[] arguments = [];
    private Func<Services, T>? make;
    private bool isNewEachTime, isForeign, isAbsent;
    private bool isMadeAtOnce = hooks.Any(hook => typeof(T).IsAssignableTo(hook));

    /// <summary>Registers the class as all interfaces that it implements.</summary>
    public Binding<T> ToInterfaces()
    {
        names = [.. typeof(T).GetInterfaces().Except(notServices)];
        return this;
    }

    public Binding<T> ToSelfAndInterfaces()
    {
        names = [typeof(T), .. ToInterfaces().names];
        return this;
    }

    public Binding<T> NewEachTime()
    {
        isNewEachTime = true;
        return this;
    }

    /// <summary>Makes the instance when the container opens, not at first use.</summary>
    public Binding<T> AtOnce()
    {
        isMadeAtOnce = true;
        return this;
    }

    /// <summary>Passes arguments to the constructor: each goes to the first parameter that it fits and that has none yet.</summary>
    public Binding<T> With(params object[] constructorArguments)
    {
        arguments = constructorArguments;
        return this;
    }

    /// <summary>
    /// Uses an existing instance, which the container will not dispose of. If it is null, classes that ask for it get null.
    /// </summary>
    public Binding<T> From(T? instance)
    {
        (isForeign, isAbsent) = (true, instance is null);
        return From(_ => instance!);
    }

    public Binding<T> From(Func<Services, T> factory)
    {
        make = factory;
        return this;
    }

    /// <summary>Uses the component that already exists in the scenes.</summary>
    public Binding<T> FromFound() =>
        From(static _ => Scenes.FindAny<T>(Inactive.Include)
            ?? throw new InvalidOperationException($"No {typeof(T).Name} stands in the scenes."));

    /// <summary>Makes a component on a new object of its own.</summary>
    public Binding<T> FromNewObject(string? name = null) => From(_ => (T)(object)new SceneObject(name ?? typeof(T).Name).Add(typeof(T)));

    /// <summary>Makes a copy of the component's template.</summary>
    public Binding<T> FromTemplate(string? name = null) => From(_ =>
    {
        var template = name is null ? Templates.Find(typeof(T)) : Templates.Find(name);
        return (template ?? throw new InvalidOperationException($"There is no template {name ?? typeof(T).Name}.")).Copy<T>();
    });

    internal override void Register(ContainerBuilder builder, Services services)
    {
        if (isAbsent) services.Absent.Add(names);
        else if (make is null) Settle(builder.RegisterType<T>().WithParameters([new GivenArguments(arguments), services.Absent]), services);
        else Settle(builder.Register(_ => make(services)), services);
    }

    private void Settle<TActivator, TStyle>(IRegistrationBuilder<T, TActivator, TStyle> registration, Services services)
    {
        // Also registered under the binding itself, because another binding may have the same names.
        registration.As(names).Keyed<T>(this).ExternallyOwned();
        if (!isForeign) registration.OnActivating(made => services.Take(made.Instance, isNewEachTime ? null : this));
        if (isNewEachTime) return;
        registration.SingleInstance();
        if (isMadeAtOnce) services.MakeAtOnce(scope => scope.ResolveKeyed<T>(this));
    }
}

internal sealed class Decoration<TService, TDecorator> : Binding where TService : class where TDecorator : class, TService
{
    internal override void Register(ContainerBuilder builder, Services services)
    {
        builder.RegisterType<TDecorator>().Keyed<TDecorator>(this).WithParameter(services.Absent).ExternallyOwned()
            .OnActivating(made => services.Take(made.Instance, this));
        builder.RegisterDecorator<TService>((context, _, inner) => context.ResolveKeyed<TDecorator>(this, TypedParameter.From(inner)));
    }
}
