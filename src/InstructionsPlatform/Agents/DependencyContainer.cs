using Foundation.Logging;

namespace InstructionsPlatform.Agents;

/// <summary>The services of one experience, registered by the type under which agents request them.</summary>
public sealed class DependencyContainer : IDisposable
{
    private readonly OrderedDictionary<Type, object> dependencies = [];

    public void Bind<T>(T instance) where T : class
    {
        if (dependencies.ContainsKey(typeof(T)))
            ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Generic,
                $"Type of {typeof(T).Name} already exists in the container and will be overwritten");
        dependencies[typeof(T)] = instance;
    }

    public T Get<T>()
        where T : class => Find<T>() ?? throw new InvalidOperationException($"Type of {typeof(T).Name} not found in the container");
    public T? Find<T>() where T : class => dependencies.GetValueOrDefault(typeof(T)) as T;

    /// <summary>Disposes the services that were bound as disposable; the others have different owners.</summary>
    public void Dispose()
    {
        foreach (var (type, instance) in dependencies)
            if (type.IsAssignableTo(typeof(IDisposable))) ((IDisposable)instance).Dispose();
        dependencies.Clear();
    }
}
