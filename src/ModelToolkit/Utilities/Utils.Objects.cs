using System.Reflection;
using Engine.Content;
using Engine.Objects;
using Engine.ThreeD;

namespace ModelToolkit.Utilities;

public static partial class Utils
{
    private const string PrintedSurface = "Decoration";

    /// <summary>Gives the object a component like the source, with all that can be seen of it from outside.</summary>
    public static T CopyComponent<T>(T source, SceneObject destination) where T : Component, new()
    {
        var copy = destination.GetOrAdd<T>();
        const BindingFlags visible = BindingFlags.Instance | BindingFlags.Public;
        foreach (var field in typeof(T).GetFields(visible)) field.SetValue(copy, field.GetValue(source));
        foreach (var property in typeof(T).GetProperties(visible))
            if (property.GetMethod is { IsPublic: true } && property.SetMethod is { IsPublic: true }
                && property.GetIndexParameters().Length == 0
                && !property.Name.Equals("name", StringComparison.OrdinalIgnoreCase))
                property.SetValue(copy, property.GetValue(source));
        return copy;
    }

    public static T? FindRecursivelyUpward<T>(Place place) where T : class => place.Object.FindAbove<T>();

    /// <summary>The packaged resource itself, or a new copy of an object.</summary>
    public static T? LoadObjectFromResources<T>(string path, bool cloneObject) where T : class
    {
        var resource = Packaged.Load<T>(path);
        return cloneObject && resource is SceneObject template ? template.Copy() as T : resource;
    }

    /// <summary>Itself or the first of that name below it that is switched on.</summary>
    public static SceneObject? GetChildSceneObject(SceneObject root, string withName)
    {
        if (!root.ActiveInScene) return null;
        if (root.Name == withName) return root;
        foreach (var child in root.Children)
            if (GetChildSceneObject(child, withName) is { } found) return found;
        return null;
    }

    /// <summary>Adds all of that name, the root included, switched off or not.</summary>
    public static List<SceneObject> GetAllChildren(Place root, string name, List<SceneObject> objectList)
    {
        if (root.Object.Name == name) objectList.Add(root.Object);
        foreach (var child in root.Object.Children) GetAllChildren(child.Place, name, objectList);
        return objectList;
    }

    /// <summary>Leaves only what shows meshes, on the object or on a copy of it.</summary>
    public static SceneObject ClearNonEssentialComponents(SceneObject go, bool clone)
    {
        var cleared = clone ? go.Copy() : go;
        foreach (var component in cleared.AllBelow<Component>(Inactive.Include))
            if (component is not MeshView) component.Destroy();
        return cleared;
    }

    /// <summary>Switches what the object shows on or off, but for its prints.</summary>
    public static void RendererState(SceneObject go, bool state)
    {
        foreach (var view in go.AllBelow<MeshView>())
            if (!view.Name.StartsWith(PrintedSurface, StringComparison.Ordinal)) view.On = state;
    }

    public static void DeleteMaterialReferences(SceneObject go)
    {
        foreach (var view in go.AllBelow<MeshView>()) view.Materials = [];
    }

    /// <summary>Removes the ending that copies get.</summary>
    public static void SanitizeName(SceneObject? obj)
    {
        const string ending = "(Clone)";
        if (obj?.Name.EndsWith(ending, StringComparison.Ordinal) == true) obj.Name = obj.Name[..^ending.Length];
    }

    /// <summary>Of the object and everything below it.</summary>
    public static void SetLayer(SceneObject go, int layer)
    {
        go.Layer = layer;
        foreach (var child in go.Children) SetLayer(child, layer);
    }
}
