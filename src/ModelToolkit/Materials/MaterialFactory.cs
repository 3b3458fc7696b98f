using System.Globalization;
using System.Numerics;
using Engine;
using Engine.Content;
using Engine.Maths;
using Engine.Pictures;
using Engine.ThreeD;
using Foundation.Logging;
using ModelToolkit.Assets;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ModelToolkit.Shaders;
using ModelToolkit.Utilities;
using Kind = InstructionsLibrary.Bricks.SurfaceDescription.Shader;

namespace ModelToolkit.Materials;

/// <summary>
/// Makes the materials of bricks. Those that look the same are one material, kept by its name and counted for every view
/// that shows it.
/// </summary>
public sealed partial class MaterialFactory
{
    /// <summary>Each has base materials of its own.</summary>
    public enum TargetPipeline { BuiltIn, Custom, QRPSimple, QRP, ZRP }

    public enum BlendMode { Opaque, Cutout, Fade, Transparent }

    public const string ZEKO_MATS = "ZEKOMaterials/", PHYS_MATS = "PhysicalMaterials/", SPEC_MATS = "SpecialMaterials/";
    public const string KW_APPLY_EMISSIVE = "_APPLY_EMISSIVE", KW_APPLY_GRAYSCALE = "_APPLY_GRAYSCALE";

    private const float Opaque = 0.99f;
    private const int SeeThroughQueue = 3000;

    private static MaterialFactory? _instance;

    static MaterialFactory() => StaticState.Cleared += static () =>
    {
        (_instance, ContentChecker, targetPipeline) = (null, null, TargetPipeline.ZRP);
        skuId = -1;
        brickId = -1;
        partId = -1;
        partRevision = null;
    };

    private MaterialFactory() => DecorationExtrusionUtils.SetupExtrusion();

    public static MaterialFactory Instance => _instance ??= new();

    public static IContentChecker? ContentChecker { get; set; }
    public static TargetPipeline targetPipeline { get; set; } = TargetPipeline.ZRP;

    // The brick and part whose materials are being made. Some have special ones.
    public static int skuId { get; set; } = -1;
    public static int brickId { get; set; } = -1;
    public static int partId { get; set; } = -1;
    public static string? partRevision { get; set; }

    /// <summary>The combined knobs and tubes of each shape. They have to be disposed of with the last model.</summary>
    public Dictionary<string, Mesh> commonCombinedMeshes { get; } = [];

    public static bool IsQRP() => targetPipeline is TargetPipeline.QRPSimple or TargetPipeline.QRP;
    public static bool IsZRP() => targetPipeline == TargetPipeline.ZRP;
    public static bool UseRPConvention() => IsQRP() || IsZRP();

    public MaterialLibraryAsset MaterialLibrary => MaterialLibraryAsset.Instance ?? MaterialLibraryAsset.LoadFromResources();

    public Color GetMaterialColor(int id) => MaterialLibrary.GetColor(id);

    /// <summary>The material of all surfaces of that colour and kind; with a normal map, of one part's alone.</summary>
    /// <param name="tag">Tells the part, for those with a normal map.</param>
    public Material ConstructPlasticMaterial(string materialId, Kind shader, string tag, Texture? normalMap)
    {
        var name = normalMap is null ? $"{materialId}_{shader}" : $"{materialId}_{shader}_{tag}";
        return Shared(name, () =>
        {
            var id = int.TryParse(materialId, CultureInfo.InvariantCulture, out var number) ? number : -1;
            var (color, mode) = (MaterialLibrary.GetColor(id), MaterialLibrary.GetShaderMode(id));
            var physical = Base(PHYS_MATS, mode switch
            {
                _ when targetPipeline == TargetPipeline.ZRP => $"ZRPLit/ZRP_{mode}_Lit",
                _ when targetPipeline == TargetPipeline.QRPSimple => $"QRPSimpleLit/QRP_{mode}_SimpleLit",
                _ when targetPipeline == TargetPipeline.QRP => $"QRPLit/QRP_{mode}_Lit",
                _ when targetPipeline == TargetPipeline.BuiltIn => $"Standard/{mode}Std",
                _ => null,
            }, mode.ToString());
            if (physical is null) ZEKOLogger.LogWarning("ModelSDK.Providers", $"Can't find physical material '{mode}'");
            var made = physical?.Copy(name) ?? new(PlainShaders.Lit, name);
            SetupOpacityParameters(color, made);
            made.SetMainColor(color);
            if (normalMap is not null)
            {
                made.Keywords[Constants.KW_NORMALMAP] = true;
                (normalMap.WrapX, normalMap.WrapY) = (Wrap.Repeat, Wrap.Repeat);
                made.Set(Constants.SHADER_BUMP_MAP, normalMap);
            }
            return made;
        });
    }

    /// <summary>A surface's material with paint on it. The caller takes the old one off its view.</summary>
    /// <param name="materialId">The name of the surface's present material.</param>
    public Material ConstructPaintMaterial(string materialId, string? decorationRevision, Texture? texture)
    {
        var painted = Shared($"{materialId}{Constants.MP_PAINT}{decorationRevision}_{texture?.Name}",
            () => AssetCache.GetResource<Material>(materialId)?.Copy() ?? new(PlainShaders.Lit));
        if (texture is not null) painted.Set(Constants.SHADER_PAINT_MAP, Clamped(texture));
        painted.Keywords["USE_PAINT"] = texture is not null;
        return painted;
    }

    /// <summary>The material of a print or a sticker; without a picture, of a surface that bears none.</summary>
    public Material ConstructDecorationMaterial(Texture? texture, string? revision, bool isSticker)
    {
        var printed = Shared($"{Constants.MP_DECORATION}{texture?.Name ?? Constants.MP_SHARED}_{revision}", () =>
        {
            var made = Base(SPEC_MATS, targetPipeline switch
            {
                TargetPipeline.QRPSimple => "QRPSimpleLit/QRP_DecorationStd_SimpleLit",
                TargetPipeline.ZRP => "ZRPLit/ZRP_DecorationStd_Lit",
                TargetPipeline.QRP => "QRPLit/QRP_DecorationStd_Lit",
                TargetPipeline.BuiltIn => "DecorationStd",
                _ => null,
            }, "Decoration")?.Copy() ?? new(PlainShaders.Lit);
            if (texture is not null)
            {
                made.Keywords[Constants.KW_SPECULARHIGHLIGHTS_OFF] = true;
                made.Set(Constants.SHADER_SPECULAR_HIGHLIGHTS, 0);
            }
            if (isSticker) made.Keywords[Constants.KW_COLOR_ON_BOTH_SIDES] = false;
            made.Keywords[Constants.KW_FOIL_EFFECT] = false;
            return made;
        });
        // Set each time: the picture may have been unloaded and loaded again since.
        if (texture is not null) printed.SetMainTexture(Clamped(texture));
        return printed;
    }

    public Material ConstructSelectionStencilMaterial(Material original, string identifier)
    {
        var made = original.Copy(identifier);
        made.Set(Constants.SHADER_STENCIL_MASK, Constants.SELECTION_STENCIL_ID);
        made.Set(Constants.SHADER_STENCIL_OP, 2);
        return made;
    }

    public Material ConstructSelectionMarkMaterial(Material original, string identifier, float mark)
    {
        var made = ConstructSelectionStencilMaterial(original, identifier);
        made.Set(Constants.SHADER_MARK_X, mark);
        made.Set(Constants.SHADER_MARK, mark);
        return made;
    }

    public Material ConstructEmissiveMaterial(Material original, string identifier) => With(KW_APPLY_EMISSIVE, original.Copy(identifier));
    public Material ConstructGrayscaleMaterial(Material original, string identifier) => With(KW_APPLY_GRAYSCALE, original.Copy(identifier));

    /// <summary>Lets light through if the colour does.</summary>
    public static void SetupOpacityParameters(Color originalColor, Material newMaterial)
    {
        if (originalColor.A >= Opaque) return;
        newMaterial.Set(Constants.SHADER_MODE, (float)BlendMode.Fade);
        newMaterial.Set(Constants.SHADER_SRC_BLEND, 5);
        newMaterial.Set(Constants.SHADER_DST_BLEND, 10);
        newMaterial.Set(Constants.SHADER_COLOR_MASK, 14);
        newMaterial.Set(Constants.SHADER_STENCIL_OP, 0);
        newMaterial.Set(Constants.SHADER_Z_WRITE, 0);
        newMaterial.Set(Constants.SHADER_CULL_MODE, 0);
        newMaterial.Keywords[Constants.KW_ALPHATEST_ON] = false;
        newMaterial.Keywords[Constants.KW_ALPHABLEND_ON] = true;
        newMaterial.Keywords[Constants.KW_NORMALMAP] = true;
        newMaterial.Keywords[Constants.KW_ALPHAPREMULTIPLY_ON] = false;
        newMaterial.Shader = BrickShaders.ClearOf(newMaterial.Shader);
        newMaterial.Queue = SeeThroughQueue;
    }

    /// <summary>Surfaces within the shell come right after it, however often this is asked.</summary>
    internal static void DrawAfterShells(Material material) =>
        material.Queue = (material.GetMainColor().A < Opaque ? SeeThroughQueue : material.Shader.Queue) + 1;

    /// <summary>
    /// Does beside the main thread what the first brick would otherwise wait for. Most of that time goes into work that is
    /// needed only once in a run, such as compiling.
    /// </summary>
    public static void ReadAhead()
    {
        var library = Packaged.Load<MaterialLibraryAsset>(ZEKO_MATS + nameof(MaterialLibraryAsset));
        new MaterialLibraryAsset { specialBricksJson = library?.specialBricksJson }.LoadBrickSet();
        Packaged.Load<Material>(PHYS_MATS + $"ZRPLit/ZRP_{Kind.ShinyPlastic}_Lit");
        Packaged.Load<Material>(SPEC_MATS + "ZRPLit/ZRP_DecorationStd_Lit")?.Copy();
        foreach (var common in Packaged.LoadAll<GltfShape>(AssetCache.COMMON_PARTS_PATH).SelectMany(shape => shape.Children))
            if (common.Mesh is { } mesh)
                Utils.ProcessMesh(Mesh.Join(mesh.Name, [(mesh, Matrix4x4.Identity)]), Constants.MAX_RADIUS);
    }

    private static Material Shared(string name, Func<Material> make)
    {
        var material = AssetCache.GetResource<Material>(name);
        if (material is null)
        {
            material = make();
            material.Name = name;
            AssetCache.AddResource(material, name);
        }
        MaterialReferenceCounter.Increment(name);
        return material;
    }

    private static Material? Base(string folder, string? ofPipeline, string ofAll) =>
        (ofPipeline is null ? null : AssetCache.GetAddResource<Material>(folder + ofPipeline))
            ?? AssetCache.GetAddResource<Material>(folder + ofAll);

    private static Texture Clamped(Texture texture)
    {
        (texture.WrapX, texture.WrapY, texture.IsSmooth) = (Wrap.Clamp, Wrap.Clamp, true);
        return texture;
    }

    private static Material With(string keyword, Material material)
    {
        material.Keywords[keyword] = true;
        return material;
    }
}
