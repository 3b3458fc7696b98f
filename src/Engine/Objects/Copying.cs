using System.Collections;
using System.Reflection;

namespace Engine.Objects;

/// <summary>
/// Copies live objects. Designed fields are copied, and references within the copied tree point into the copy; assets and callbacks are
/// shared, and all other fields start with their initial values.
/// </summary>
public static class Copying
{
    internal const string Suffix = "(Clone)";

    [OutlivesRun("types do not change")]
    private static readonly Dictionary<Type, FieldInfo[]> designed = [];

    public static SceneObject Copy(this SceneObject original, SceneObject? parent = null) => Copy(original, parent, asleep: false);

    public static T Copy<T>(this T original, SceneObject? parent = null) where T : Component
    {
        var index = original.Object.Components.TakeWhile(component => component != original).Count();
        return (T)original.Object.Copy(parent).Components[index];
    }

    /// <summary>Makes a copy that is only shown: its components can be found and are drawn, but none of their hooks ever runs.</summary>
    public static SceneObject CopyAsleep(this SceneObject original, SceneObject? parent = null) => Copy(original, parent, asleep: true);

    private static SceneObject Copy(SceneObject original, SceneObject? parent, bool asleep) => Lifecycle.Build(() =>
    {
        var copies = new Dictionary<object, object>(ReferenceEqualityComparer.Instance);
        var copy = CopyTree(original, parent, copies, null);
        copy.Name += Suffix;
        foreach (var (from, to) in copies)
        {
            if (from is not Component) continue;
            foreach (var field in DesignedFields(from.GetType())) field.SetValue(to, Translate(field.GetValue(from), copies));
            if (asleep) ((Component)to).Stage = LifeStage.Ended;
        }
        return copy;
    });

    private static SceneObject CopyTree(SceneObject from, SceneObject? parent, Dictionary<object, object> copies, SceneObject? whole)
    {
        var to = new SceneObject(from.Name, parent, isUi: from.Place is UiRect);
        to.Layer = from.Layer;
        to.Active = from.Active;
        to.Place.TakeFrom(from.Place);
        copies[from] = to;
        copies[from.Place] = to.Place;
        foreach (var component in from.Components)
        {
            var twin = (Component)Activator.CreateInstance(component.GetType(), nonPublic: true)!;
            twin.On = component.On;
            to.Attach(twin);
            Lifecycle.Awaken(twin);
            copies[component] = twin;
        }
        // If the copy is placed below its original, it must not be copied itself.
        whole ??= to;
        foreach (var child in from.Children)
            if (child != whole) CopyTree(child, to, copies, whole);
        return to;
    }

    private static object? Translate(object? value, Dictionary<object, object> copies)
    {
        if (value is null or string or Delegate || value.GetType() is { IsPrimitive: true } or { IsEnum: true }) return value;
        if (copies.TryGetValue(value, out var copy)) return copy;
        var type = value.GetType();
        switch (value)
        {
            case IMortal or Place: return value;
            case Array { Rank: 1 } array:
                var items = (Array)array.Clone();
                for (var i = 0; i < items.Length; i++) items.SetValue(Translate(items.GetValue(i), copies), i);
                return items;
            case IList list when type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>):
                var fresh = (IList)Activator.CreateInstance(type)!;
                foreach (var item in list) fresh.Add(Translate(item, copies));
                return fresh;
        }
        // Small data with designed fields of their own belong to their component and are copied, as are values; everything else is an
        // asset.
        var fields = type.IsValueType
            ? type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
                .Where(field => !field.FieldType.IsValueType).ToArray()
            : DesignedFields(type);
        if (fields.Length == 0) return value;
        var own = shallow.Invoke(value, null)!;
        foreach (var field in fields) field.SetValue(own, Translate(field.GetValue(value), copies));
        return own;
    }

    private static readonly MethodInfo shallow = typeof(object).GetMethod("MemberwiseClone",
        BindingFlags.Instance | BindingFlags.NonPublic)!;

    private static FieldInfo[] DesignedFields(Type type)
    {
        if (designed.TryGetValue(type, out var known)) return known;
        var found = new List<FieldInfo>();
        for (var at = type; at is not null && at != typeof(object); at = at.BaseType)
            found.AddRange(at.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Where(field => field.IsDefined(typeof(DesignedAttribute))));
        return designed[type] = [.. found];
    }
}
