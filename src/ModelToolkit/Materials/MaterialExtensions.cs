/*
 * Helps to read, write and copy what materials hold, whichever render pipeline is in use. The main
 * texture goes by a different name in some pipelines, so the getter and setter ask MainTexture for
 * the name instead of fixing one. ApplyFoilBrickFix builds on these and adds numbers for ZRP.
 */
using Engine.Maths;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Settings;

namespace ModelToolkit.Materials;

public static class MaterialExtensions
{
    private const int SeeThroughQueue = 3000;

    public static Color GetMainColor(this Material material) => material.Color(Material.MainColor);
    public static void SetMainColor(this Material material, Color color) => material.Set(Material.MainColor, color);

    /// <summary>
    /// Falls back to the engine's own name if nothing lies under the pipeline's name. The setter
    /// writes to the pipeline's name alone.
    /// </summary>
    public static AnyTexture? GetMainTexture(this Material material) =>
        material.Texture(MainTexture) ?? material.Texture(Material.MainTexture);
    public static void SetMainTexture(this Material material, AnyTexture? texture) => material.Set(MainTexture, texture);

    /// <summary>Without what the copies for single views have behind their names.</summary>
    public static string CleanName(this Material material) => material.Name.Replace(" (Instance)", "", StringComparison.Ordinal);

    public static void CopyKeyword(this Material dest, Material source, string keyword) =>
        dest.Keywords[keyword] = source.Keywords[keyword];

    public static void CopyKeywords(this Material dest, Material src)
    {
        // The list is copied first because switching keywords off changes the set that is being
        // walked through.
        foreach (var keyword in dest.Keywords.On.ToArray()) dest.Keywords[keyword] = false;
        foreach (var keyword in src.Keywords.On) dest.Keywords[keyword] = true;
    }

    public static void CopyTextureProperty(this Material dest, Material src, string textureId, Wrap wrapMode)
    {
        // Without a texture in the source, dest keeps what it has. The wrap mode is set on the
        // texture itself, so it changes for its other users too.
        if (src.Texture(textureId) is not { } texture) return;
        (texture.WrapX, texture.WrapY) = (wrapMode, wrapMode);
        dest.Set(textureId, texture);
    }

    /// <summary>
    /// Lets the picture of a foil lie in the material of what it is printed on. Without that it gets a shader that shows
    /// the picture alone.
    /// </summary>
    public static void ApplyFoilBrickFix(this Material material, Material? refMtl, Shader? shader)
    {
        if (refMtl is not null)
        {
            // Has to be read before CopyFrom, which overwrites the material with that of the
            // reference.
            var picture = material.GetMainTexture();
            material.CopyFrom(refMtl);
            material.Set(Constants.SHADER_PAINT_MAP, picture);
            material.Keywords[Constants.KW_USE_DECO_OFFSET] = true;
        }
        else
        {
            if (shader is not null) material.Shader = shader;
            material.Queue = SeeThroughQueue;
        }
        if (!MaterialFactory.IsZRP()) return;
        material.Set("_Metallic", 0.7f);
        material.Set("_Smoothness", 0.9f);
        material.Set("_SpecularStrength", 3.5f);
        material.Set("_FresnelStrength", 1f);
    }

    /// <summary>
    /// The base map's name for QRPSimple, QRP and ZRP, the engine's name for the others.
    /// </summary>
    private static string MainTexture => MaterialFactory.UseRPConvention() ? Constants.SHADER_BASE_MAP : Material.MainTexture;
}
