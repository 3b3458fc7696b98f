/*
 * Swaps the materials of a new part's surfaces for special ones where the library lists them.
 * ChangeMaterials reads the part's id from its name, finds each surface by its path in the part
 * and asks GetSpecialMaterial for a copy of the library's material. It then carries over colour,
 * paint and normal map from the old material and moves the reference count to the new one. The
 * static brickId and skuId have to be set beforehand, as the lookups read them.
 */
using System.Globalization;
using Engine;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Assets;
using ModelToolkit.Providers;
using ModelToolkit.Settings;

namespace ModelToolkit.Materials;

// Some surfaces of some bricks are of cloth or other stuff.
public sealed partial class MaterialFactory
{
    private const string Replacement = "Replacement_";

    /// <summary>Gives a part's new geometry the special materials that it has.</summary>
    public static void ChangeMaterials(SceneObject newPart)
    {
        var name = newPart.Name;
        // The digits before the first hyphen are the id: "12-3" gives 12 and "12" gives 12 as
        // well. A name that does not start so gives -1. GetSpecialMaterial reads the result from
        // the static property.
        partId = int.TryParse(name.AsSpan(0, name.IndexOf('-') is >= 0 and var end ? end : name.Length), CultureInfo.InvariantCulture,
            out var id) ? id : -1;
        if (Instance.MaterialLibrary.GetBrickData(brickId) is null) return;
        foreach (var view in newPart.AllBelow<MeshView>(Inactive.Include))
        {
            if (view.Material is not { } old || Instance.GetSpecialMaterial(PathOf(view.Object, newPart)) is not { } special) continue;
            special.SetMainColor(old.GetMainColor());
            // A special material that takes paint gets the old paint map or, if the old one had no
            // such property, its main picture.
            if (special.Has(Constants.SHADER_PAINT_MAP))
                special.Set(Constants.SHADER_PAINT_MAP,
                    old.Has(Constants.SHADER_PAINT_MAP) ? old.Texture(Constants.SHADER_PAINT_MAP) : old.GetMainTexture());
            // A normal map of the special material's own wins over the old one.
            if (special.Has(Constants.SHADER_BUMP_MAP) && special.Texture(Constants.SHADER_BUMP_MAP) is null
                && old.Has(Constants.SHADER_BUMP_MAP))
            {
                special.Set(Constants.SHADER_BUMP_MAP, old.Texture(Constants.SHADER_BUMP_MAP));
                special.Keywords[Constants.KW_NORMALMAP] = old.Keywords[Constants.KW_NORMALMAP];
            }
            SetupOpacityParameters(old.GetMainColor(), special);
            // Keeps only what stands before the first underscore: "21_ShinyPlastic" puts "21_" in
            // front of the special name.
            special.Name = $"{old.Name.Split('_')[0]}_{special.Name}";
            view.Material = special;
            if (old.Shader.Name.Contains("deco", StringComparison.OrdinalIgnoreCase)
                && special.Shader.Name.Contains("textile", StringComparison.OrdinalIgnoreCase))
                special.Keywords[Constants.KW_USE_PAINT_CUTOUT] = true;
            // Counted under the name just given, so this must follow the renaming. The old
            // material is counted under its name without the suffix of a copy, hence CleanName.
            MaterialReferenceCounter.Increment(special.Name);
            MaterialReferenceCounter.Decrement(old.CleanName());
        }
    }

    /// <summary>For a surface of the part whose materials are being made.</summary>
    /// <param name="path">Of the surface's object inside the part.</param>
    public Material? GetSpecialMaterial(string path) => MaterialLibrary.GetBrickData(brickId)?.parts
        .Where(part => part.partId == partId)
        .Select(part => part.GetSurfaceData(path) is { } surface ? GetSpecialMaterial(surface) : null)
        .FirstOrDefault(material => material is not null);

    public Material? GetSpecialMaterial(SurfaceData surface)
    {
        if (!surface.UseOnSku(skuId) || surface.Skip()) return null;
        var key = string.Create(CultureInfo.InvariantCulture,
            $"{Replacement}{surface.materialType}_{brickId}_{partId}_{surface.surfacePath}");
        if (!surface.IsBatching() && AssetCache.GetResource<Material>(key) is { } known) return known;
        if (MaterialLibrary.specialMaterials.Find(special => special.materialId == surface.materialType) is not { } special) return null;

        // The entry for the present pipeline comes first, then the one for BuiltIn. With entries
        // for QRP and BuiltIn, ZRP gets that of BuiltIn and a warning.
        var entry = special.materials.Find(one => one.targetPipeline == targetPipeline);
        if (entry is null)
        {
            entry = special.materials.Find(one => one.targetPipeline == TargetPipeline.BuiltIn);
            if (entry is null)
            {
                EngineLog.Error($"No material set for {key} for pipeline {targetPipeline} and no fallback found");
                return null;
            }
            EngineLog.Warning($"No material set for {key}, using Built-In fallback");
        }
        // An entry without a material ends the search; BuiltIn is not tried in its place.
        if (entry.material is null)
        {
            EngineLog.Error($"Missing material reference for {key} for pipeline {targetPipeline}");
            return null;
        }
        // The copy keeps the caller's changes, such as the colour, out of the library's material.
        var made = entry.material.Copy(key);
        if (surface.IsBatching()) AssetCache.AddResource(made, key);
        return made;
    }

    /// <summary>The parameters of special materials are not used.</summary>
    public void SetSpecialParameters(Material result, string materialId, List<MaterialParameters> materialParameters) { }

    /// <summary>
    /// Names from below the part down to the surface, joined by slashes: "knob" in "shell" gives
    /// "shell/knob". The part's own name is left out.
    /// </summary>
    private static string PathOf(SceneObject surface, SceneObject part)
    {
        var path = surface.Name;
        for (var above = surface.Parent; above is not null && above != part; above = above.Parent) path = $"{above.Name}/{path}";
        return path;
    }
}
