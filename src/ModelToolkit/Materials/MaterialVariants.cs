using System.Runtime.CompilerServices;
using Engine;
using Engine.ThreeD;

namespace ModelToolkit.Materials;

/// <summary>
/// Keeps the changed copies of a material as long as the material itself. Views that share a material share its copies too, so that a
/// model is drawn in few batches even when all of its bricks are marked.
/// </summary>
internal static class MaterialVariants
{
    private readonly record struct Variant(Material Material, int Version, int Keywords);

    private static readonly ConditionalWeakTable<Material, Dictionary<string, Variant>> all = [];

    static MaterialVariants() => StaticState.Cleared += all.Clear;

    /// <summary>Returns the copy with this name. It is made anew after the source has changed.</summary>
    public static Material Of(Material source, string name, Func<Material, string, Material> make)
    {
        var known = all.GetOrCreateValue(source);
        if (known.TryGetValue(name, out var kept) && (kept.Version, kept.Keywords) == (source.Version, source.Keywords.Version))
            return kept.Material;
        var made = make(source, name);
        known[name] = new(made, source.Version, source.Keywords.Version);
        return made;
    }
}
