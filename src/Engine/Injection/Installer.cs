namespace Engine.Injection;

/// <summary>
/// Binds services: their types and how they are made. All installers of the program's assemblies are found automatically; one nested in
/// another class is used by that class alone.
/// </summary>
public abstract class Installer
{
    internal readonly List<Binding> Bindings = [];

    /// <summary>Whether its services exist from the program's start, and not only once the account service is ready.</summary>
    public virtual bool IsNeededAtStart => false;

    /// <summary>Lower ones bind first; equal ones are ordered by name.</summary>
    public virtual int Order => 0;

    public abstract void InstallBindings();

    protected Binding<T> Bind<T>() where T : class
    {
        var binding = new Binding<T>();
        Bindings.Add(binding);
        return binding;
    }

    /// <summary>Binds every class of this kind in the program's assemblies, to itself and its interfaces.</summary>
    protected void BindAll<TKind>() where TKind : class
    {
        var bind = new Func<Binding>(BindWidely<TKind>).Method.GetGenericMethodDefinition();
        foreach (var type in HouseTypes.All.Where(static type => !type.IsAbstract && type.IsAssignableTo(typeof(TKind))))
            bind.MakeGenericMethod(type).Invoke(this, null);
    }

    /// <summary>Wraps the service in a decorator, which gets the original service through its constructor.</summary>
    protected void Decorate<TService, TDecorator>() where TService : class where TDecorator : class, TService =>
        Bindings.Add(new Decoration<TService, TDecorator>());

    private Binding BindWidely<T>() where T : class => Bind<T>().ToSelfAndInterfaces();
}
