using System.Reflection;

namespace Engine.Objects;

/// <summary>
/// Marks a class whose static method "Make" builds an object with everything that belongs to it, or a designer's data. The template can be
/// found by its name, its label, or the type that it makes.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class TemplateAttribute(string? name = null) : Attribute
{
    public string? Name => name;
    public string? Label { get; set; }
}

/// <summary>Makes any number of equal objects, or provides a designer's data.</summary>
public sealed class Template
{
    private readonly Func<object> make;
    private object? data;

    internal Template(string name, string? label, Type type, Func<object> make)
    {
        Name = name;
        Label = label;
        Type = type;
        this.make = make;
    }

    public string Name { get; }
    public string? Label { get; }

    /// <summary>The type of the component on the object, or of the data.</summary>
    public Type Type { get; }

    /// <summary>The designer's data, of which there is a single instance; null if the template makes objects.</summary>
    public object? Data => IsObject ? null : data ??= make();

    private bool IsObject => Type == typeof(SceneObject) || Type.IsAssignableTo(typeof(Component));

    /// <summary>Makes a new object, named after the template with "(Clone)" appended.</summary>
    public SceneObject Copy(SceneObject? parent = null) => Lifecycle.Build(() =>
    {
        if (!IsObject) throw new InvalidOperationException($"The template {Name} makes no object.");
        var made = make() is var thing && thing is Component component ? component.Object : (SceneObject)thing;
        made.Name = Name + Copying.Suffix;
        if (parent is not null) made.MoveUnder(parent);
        return made;
    });

    public T Copy<T>(SceneObject? parent = null) where T : class =>
        Copy(parent).FindBelow<T>(Inactive.Include) ?? throw new InvalidOperationException($"The template {Name} has no {typeof(T).Name}.");
}

/// <summary>Finds templates by name, resource path, label or type.</summary>
public static class Templates
{
    private static readonly List<(string Name, Template Template)> all = [];
    private static bool isComplete;

    static Templates() => StaticState.Cleared += Forget;

    public static Template Add<T>(string name, Func<T> make, string? label = null) where T : class => Add(name, label, typeof(T), make);

    public static Template? Find(string name) =>
        Complete().Find(one => one.Name.Equals(name, StringComparison.OrdinalIgnoreCase)).Template;

    /// <summary>Returns the template of exactly this class, or else the first one whose component fits.</summary>
    public static Template? Find(Type type) =>
        Complete().Find(one => one.Template.Type == type).Template ?? all.Find(one => one.Template.Type.IsAssignableTo(type)).Template;

    public static IReadOnlyList<Template> WithLabel(string label) =>
        [.. Complete().Select(one => one.Template).Where(template => template.Label == label)];

    /// <summary>Returns the names of all templates in a folder, without the folder's name.</summary>
    public static IEnumerable<string> NamesBelow(string folder) =>
        Complete().Where(one => one.Name.StartsWith(folder, StringComparison.OrdinalIgnoreCase)).Select(one => one.Name[folder.Length..])
            .Order(StringComparer.Ordinal);

    public static T Copy<T>(SceneObject? parent = null) where T : class =>
        (Find(typeof(T)) ?? throw new InvalidOperationException($"There is no template of {typeof(T).Name}.")).Copy<T>(parent);

    private static void Forget()
    {
        all.Clear();
        isComplete = false;
    }

    private static Template Add(string name, string? label, Type type, Func<object> make)
    {
        all.RemoveAll(one => one.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        var template = new Template(name[(name.LastIndexOf('/') + 1)..], label, type, make);
        all.Add((name, template));
        return template;
    }

    private static List<(string Name, Template Template)> Complete()
    {
        lock (all) // data are also read off the main thread
        {
            if (isComplete) return all;
            foreach (var type in HouseTypes.All)
            {
                if (type.GetCustomAttribute<TemplateAttribute>(inherit: false) is not { } mark) continue;
                var make = type.GetMethod("Make", BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic, Type.EmptyTypes)
                    ?? throw new InvalidOperationException($"{type.Name} is marked as a template, but has no method Make.");
                var name = mark.Name ?? type.Name;
                // A template that was added by code takes precedence.
                if (all.All(one => !one.Name.Equals(name, StringComparison.OrdinalIgnoreCase)))
                    Add(name, mark.Label, make.ReturnType, make.CreateDelegate<Func<object>>());
            }
            isComplete = true;
            return all;
        }
    }
}
