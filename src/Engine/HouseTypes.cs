using System.Reflection;

namespace Engine;

/// <summary>All types of the program's own assemblies, for classes that register themselves by existing.</summary>
public static class HouseTypes
{
    private static readonly Lazy<Type[]> all = new(Find);

    public static IReadOnlyList<Type> All => all.Value;

    private static Type[] Find()
    {
        var engine = typeof(HouseTypes).Assembly;
        var found = new List<Assembly> { engine };
        Look(Assembly.GetEntryAssembly()!);
        return [.. found.SelectMany(assembly => assembly.GetTypes()).OrderBy(type => type.FullName, StringComparer.Ordinal)];

        void Look(Assembly assembly)
        {
            var references = assembly.GetReferencedAssemblies();
            if (found.Contains(assembly) || references.All(name => name.Name != engine.GetName().Name)) return;
            found.Add(assembly);
            foreach (var name in references)
            {
                // The runtime's own libraries are in another folder and need not be searched.
                if (File.Exists(Path.Combine(AppContext.BaseDirectory, name.Name + ".dll"))) Look(Assembly.Load(name));
            }
        }
    }
}
