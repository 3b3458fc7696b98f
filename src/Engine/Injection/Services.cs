using System.Reflection;
using Autofac;
using Engine.Objects;
using Engine.Time;

namespace Engine.Injection;

/// <summary>
/// A container of the program's services. A small container exists from the start; the large one opens in a scene, can resolve the small
/// one's services too, and ends with that scene.
/// </summary>
public sealed class Services : IDisposable
{
    private const string Method = "InjectDependencies";

    [OutlivesRun("types do not change")]
    private static readonly Dictionary<Type, (MethodInfo Method, ParameterInfo[] Parameters)[]> methods = [];
    private static readonly Queue<(Services Services, object Target)> waiting = new();
    private static int requests;
    private static Services? prepared;

    private readonly Services? parent;
    private readonly List<Func<ILifetimeScope, object>> madeAtOnce = [];
    private readonly List<Binding> order = [];
    private readonly List<(Binding Binding, IDisposable Thing)> toDispose = [];
    private readonly List<IDisposable> frameHooks = [];
    private readonly ILifetimeScope scope;

    static Services() => StaticState.Cleared += Forget;

    private Services(Services? parent, IEnumerable<Installer> installers)
    {
        this.parent = parent;
        Absent = new(parent?.Absent.Types ?? []);
        scope = parent is null ? Container(Install) : parent.scope.BeginLifetimeScope(Install);

        void Install(ContainerBuilder builder)
        {
            builder.RegisterInstance(this).ExternallyOwned();
            foreach (var installer in installers)
            {
                installer.InstallBindings();
                foreach (var binding in installer.Bindings)
                {
                    order.Add(binding);
                    binding.Register(builder, this);
                }
            }
        }
    }

    /// <summary>The container that was opened last. It injects every object that is made or copied.</summary>
    public static Services? Current { get; private set; }

    internal AbsentServices Absent { get; }

    /// <summary>Opens the small container with all installers that are needed from the start.</summary>
    public static Services OpenSmall() => new Services(Current, FindInstallers(atStart: true)).Open();

    /// <summary>
    /// Runs the installers of the large container off the main thread, so that the frame that opens it takes half as long.
    /// </summary>
    public static async Task PrepareLarge()
    {
        var parent = Current;
        using (RealWork.Begin()) prepared = await Task.Run(() => new Services(parent, FindInstallers(atStart: false)));
    }

    /// <summary>
    /// Opens the large container with all other installers. If called while a scene is being made, it also injects that scene's objects.
    /// </summary>
    public static Services OpenLarge()
    {
        var services = prepared is { } ready && ready.parent == Current ? ready : new(Current, FindInstallers(atStart: false));
        prepared = null;
        return services.OpenInScene();
    }

    /// <summary>Opens a container with only these installers. It ends with the active scene.</summary>
    public static Services Open(params Installer[] installers) => new Services(Current, installers).OpenInScene();

    public T Get<T>() where T : class => scope.Resolve<T>();

    /// <summary>Returns the service; null if it is not bound.</summary>
    public T? Find<T>() where T : class => scope.ResolveOptional<T>();

    /// <summary>Passes the services to the object's InjectDependencies methods, those of its base classes first.</summary>
    public void Inject(object target)
    {
        foreach (var (method, parameters) in MethodsOf(target.GetType()))
            method.Invoke(target, BindingFlags.DoNotWrapExceptions, null,
                [.. parameters.Select(parameter => ValueFor(parameter, target))], null);
    }

    public void Dispose()
    {
        if (Current != this && !IsAbove(Current)) return;
        // Containers that were opened later depend on this one.
        while (Current != this) Current!.Dispose();
        Current = parent;
        foreach (var hook in frameHooks) hook.Dispose();
        foreach (var (_, thing) in toDispose.OrderByDescending(one => order.IndexOf(one.Binding))
            .ToArray()) Guard.Run(thing.Dispose, thing);
        scope.Dispose();
    }

    private static void Forget()
    {
        Current = prepared = null;
        waiting.Clear();
        requests = 0;
    }

    internal void MakeAtOnce(Func<ILifetimeScope, object> make) => madeAtOnce.Add(make);

    /// <summary>Called with every object that the container makes.</summary>
    internal void Take(object made, Binding? single)
    {
        // Components are injected together with their object.
        if (made is not Component) waiting.Enqueue((this, made));
        if (single is not null && made is IDisposable thing) toDispose.Add((single, thing));
    }

    private Services OpenInScene()
    {
        Open();
        Scenes.Active.Own(this);
        return this;
    }

    private Services Open()
    {
        scope.ResolveOperationBeginning += (_, begun) => BeginRequest(begun.ResolveOperation);
        Current = this;
        Lifecycle.Inject = static component => Current?.Inject(component);

        // If a service cannot be made, only the classes that need it fail.
        var all = new List<object>();
        Lifecycle.Build(() =>
        {
            foreach (var make in madeAtOnce) Guard.Run(() => all.Add(make(scope)));
            return all;
        });
        Lifecycle.WhenBuilt(() =>
        {
            foreach (var one in all.OfType<IInitialize>()) Guard.Run(one.Initialize, one);
            foreach (var one in all.OfType<IEachFrame>()) frameHooks.Add(Loop.Every(Phase.EachFrame, one.EachFrame));
            foreach (var one in all.OfType<ILateFrame>()) frameHooks.Add(Loop.Every(Phase.Late, one.LateFrame));
        });
        return this;
    }

    private static IContainer Container(Action<ContainerBuilder> install)
    {
        var builder = new ContainerBuilder();
        install(builder);
        return builder.Build();
    }

    private static IEnumerable<Installer> FindInstallers(bool atStart) => HouseTypes.All
        .Where(type => !type.IsAbstract && !type.IsNested && type.IsAssignableTo(typeof(Installer))
            && type.GetConstructor(Type.EmptyTypes) is not null)
        .Select(type => (Installer)Activator.CreateInstance(type)!)
        .Where(installer => installer.IsNeededAtStart == atStart)
        .OrderBy(installer => installer.Order);

    private bool IsAbove(Services? other)
    {
        for (var at = other; at is not null; at = at.parent)
            if (at == this) return true;
        return false;
    }

    /// <summary>
    /// Services that ask for each other must all be constructed before the first is injected. Objects made during a request come to life
    /// after that.
    /// </summary>
    private static void BeginRequest(Autofac.Core.Resolving.IResolveOperation request)
    {
        requests++;
        Lifecycle.BeginBuild();
        request.CurrentOperationEnding += (_, _) =>
        {
            requests--;
            while (requests == 0 && waiting.TryDequeue(out var next)) Guard.Run(next.Services.Inject, next.Target, next.Target);
            Lifecycle.EndBuild();
        };
    }

    private object? ValueFor(ParameterInfo parameter, object target)
    {
        if (Absent.Contains(parameter.ParameterType)) return null;
        if (scope.ResolveOptional(parameter.ParameterType) is { } service) return service;
        if (parameter.HasDefaultValue) return parameter.DefaultValue;
        if (new NullabilityInfoContext().Create(parameter).WriteState == NullabilityState.Nullable) return null;
        throw new InvalidOperationException($"{target} needs {parameter.ParameterType.Name}, which nobody has bound.");
    }

    private static (MethodInfo, ParameterInfo[])[] MethodsOf(Type type)
    {
        if (methods.TryGetValue(type, out var known)) return known;
        var found = new List<(MethodInfo, ParameterInfo[])>();
        for (var at = type; at is not null && at != typeof(object); at = at.BaseType)
            foreach (var method in at.GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic
                | BindingFlags.DeclaredOnly))
                if (method.Name == Method && method.GetBaseDefinition() == method) found.Insert(0, (method, method.GetParameters()));
        return methods[type] = [.. found];
    }
}
