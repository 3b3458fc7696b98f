using Engine.Controls;
using Engine.Objects;

namespace DesignSystem.Resources;

/// <summary>Widgets build what they are made of themselves. A copied widget finds its parts by name.</summary>
internal static class Parts
{
    public static T Part<T>(this SceneObject owner, string name, Action<T>? fill = null) where T : Component, new() =>
        owner.Child(name)?.Get<T>() ?? owner.Put(name, fill);
}
