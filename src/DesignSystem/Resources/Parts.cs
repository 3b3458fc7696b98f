using Engine.Controls;
using Engine.Objects;

namespace DesignSystem.Resources;

/// <summary>Helps widgets to build their own parts. A copied widget finds its parts by name.</summary>
internal static class Parts
{
    public static T Part<T>(this SceneObject owner, string name, Action<T>? fill = null) where T : Component, new() =>
        owner.Child(name)?.Get<T>() ?? owner.Put(name, fill);
}
