namespace Engine.Injection;

/// <summary>
/// Says what the program's parts are called by and how they come to be. Every installer of the house is found by itself;
/// one inside another class is for that class alone.
/// </summary>
public abstract class Installer
{
    internal readonly List<Binding> Bindings = [];

    /// <summary>Whether its services are there from the program's start, and not only once the account service is ready.</summary>
    public virtual bool IsNeededAtStart => false;

    /// <summary>Lower ones bind first; equal ones by name.</summary>
    public virtual int Order => 0;

    public abstract void InstallBindings();

    protected Binding<T> Bind<T>() where T : class
    {
        var binding = new Binding<T>();
        Bindings.Add(binding);
        return binding;
    }

    /// <summary>Binds every class of this kind in the house, to itself and its interfaces.</summary>
    protected void BindAll<TKind>() where TKind : class
    {
        var bind = new Func<Binding>(BindWidely<TKind>).Method.GetGenericMethodDefinition();
        foreach (var type in HouseTypes.All.Where(static type => !type.IsAbstract && type.IsAssignableTo(typeof(TKind)))) bind.MakeGenericMethod(type).Invoke(this, null);
    }

    /// <summary>Puts a new object before the service, which gets the one behind it through its constructor.</summary>
    protected void Decorate<TService, TDecorator>() where TService : class where TDecorator : class, TService =>
        Bindings.Add(new Decoration<TService, TDecorator>());

    private Binding BindWidely<T>() where T : class => Bind<T>().ToSelfAndInterfaces();
}
