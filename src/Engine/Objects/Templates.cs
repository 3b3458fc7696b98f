using System.Reflection;

namespace Engine.Objects;

/// <summary>
/// Marks a class whose static method "Make" builds an object with all that belongs to it. Copies of it can be asked for
/// by that name, or by the component that stands on the object.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TemplateAttribute(string? name = null) : Attribute
{
    public string? Name => name;
}

/// <summary>Something that can be made as often as one likes.</summary>
public sealed class Template(string name, Func<SceneObject> make)
{
    public string Name { get; } = name;

    /// <summary>A new object, named after the template with "(Clone)" behind it.</summary>
    public SceneObject Copy(SceneObject? parent = null) => Lifecycle.Build(() =>
    {
        var made = make();
        made.Name = Name + Copying.Suffix;
        if (parent is not null) made.MoveUnder(parent);
        return made;
    });

    public T Copy<T>(SceneObject? parent = null) where T : class =>
        Copy(parent).FindBelow<T>(Inactive.Include) ?? throw new InvalidOperationException($"The template {Name} has no {typeof(T).Name}.");
}

/// <summary>What can be made, by name, resource path or type.</summary>
public static class Templates
{
    private static readonly Dictionary<string, Template> byName = new(StringComparer.OrdinalIgnoreCase);
    private static readonly List<(Type Type, Template Template)> byType = [];
    private static bool isComplete;

    public static Template Add(string name, Func<SceneObject> make)
    {
        var template = new Template(name[(name.LastIndexOf('/') + 1)..], make);
        byName[name] = template;
        return template;
    }

    public static Template Add<T>(string name, Func<T> make) where T : Component
    {
        var template = Add(name, () => make().Object);
        byType.Add((typeof(T), template));
        return template;
    }

    public static Template? Find(string name)
    {
        Complete();
        return byName.GetValueOrDefault(name);
    }

    /// <summary>The template of exactly this class, else the first whose component fits.</summary>
    public static Template? Find(Type type)
    {
        Complete();
        var found = byType.Find(one => one.Type == type).Template;
        return found ?? byType.Find(one => one.Type.IsAssignableTo(type)).Template;
    }

    public static T Copy<T>(SceneObject? parent = null) where T : class =>
        (Find(typeof(T)) ?? throw new InvalidOperationException($"There is no template of {typeof(T).Name}.")).Copy<T>(parent);

    internal static void Install()
    {
        byName.Clear();
        byType.Clear();
        isComplete = false;
    }

    private static void Complete()
    {
        if (isComplete) return;
        isComplete = true;
        foreach (var type in HouseTypes.All)
        {
            if (type.GetCustomAttribute<TemplateAttribute>(inherit: false) is not { } mark) continue;
            var make = type.GetMethod("Make", BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic, Type.EmptyTypes)
                ?? throw new InvalidOperationException($"{type.Name} is marked as a template, but has no method Make.");
            var name = mark.Name ?? type.Name;
            if (byName.ContainsKey(name)) continue; // one that was added by hand holds
            if (make.ReturnType.IsAssignableTo(typeof(Component)))
            {
                var makeComponent = make.CreateDelegate<Func<Component>>();
                byType.Add((make.ReturnType, Add(name, () => makeComponent().Object)));
            }
            else Add(name, make.CreateDelegate<Func<SceneObject>>());
        }
    }
}
