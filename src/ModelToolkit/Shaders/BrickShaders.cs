using Engine;
using Engine.ThreeD;
using ModelToolkit.Settings;

namespace ModelToolkit.Shaders;

/// <summary>
/// How bricks are drawn, each pass under the tag by which a pipeline asks for it. The engine's own pipeline gets a pass that
/// finds its lights by itself.
/// </summary>
[OutlivesRun("shaders are the same in every run")]
public static class BrickShaders
{
    public const string Lit = "ZEKO_LitPass", Sticker = "ZEKO_StickerLitPass", StickerFill = "ZEKO_StickerLitFillPass",
        SeeThrough = "ZEKO_LitTransparentSimplePass";
    public const string FirstLayer = "ZEKO_TransparentFirstPass", NextLayer = "ZEKO_TransparentPeelingPass",
        SeeThroughMark = "ZEKO_TransparentDepthPass";
    public const string Silhouette = "ZEKO_SilhouettePass", Shadow = "ShadowCaster";

    /// <summary>The shader of the plane on which a model stands. Its material lies under the model by itself.</summary>
    public const string ShadowPlane = "Custom/ZRP_ShadowPlane";

    private const string ClearEnding = "SeeThrough", OwnLights = "#define OWN_LIGHTS 1\n", Behind = "#define PEEL 1\n",
        Printed = "#define PRINTED 1\n", Apart = "#define APART 1\n", Cloth = "#define TEXTILE 1\n";

    private static bool isInstalled;

    /// <summary>Makes the shaders known by their names.</summary>
    public static void Install()
    {
        if (isInstalled) return;
        isInstalled = true;
        string solid = Glsl.Surface + Glsl.Solid, clear = Glsl.Surface + Glsl.Clear, print = Glsl.Surface + Glsl.Print,
            mark = Glsl.Inputs + Glsl.Mark;
        // Solid bricks are closed: what faces away from the light lies in the shadow of what faces it.
        ShaderPass solidShadow = new(Shadow, Glsl.Caster, "void main() {}") { WritesColor = false };
        ShaderPass clearShadow = new(Shadow, Glsl.Caster, "void main() {}") { WritesColor = false, Cull = Cull.None };
        ShaderPass silhouette = new(Silhouette, Glsl.Vertex, Glsl.Flat);
        _ = new Shader("Custom/ZRP_Lit",
            new(PlainShaders.Tag, Glsl.Vertex, OwnLights + solid), new(Lit, Glsl.Vertex, solid), silhouette, solidShadow);
        _ = new Shader("Custom/ZRP_Textile",
            new(PlainShaders.Tag, Glsl.Vertex, OwnLights + Cloth + solid), new(Lit, Glsl.Vertex, Cloth + solid), silhouette, solidShadow);
        _ = new Shader("Custom/ZRP_Lit" + ClearEnding,
            new(PlainShaders.Tag, Glsl.Vertex, OwnLights + clear) { Blend = Blend.Alpha, WritesDepth = false },
            new(SeeThrough, Glsl.Vertex, clear) { Blend = Blend.Alpha, WritesDepth = false },
            new(SeeThroughMark, Glsl.Vertex, mark) { WritesDepth = false },
            new(FirstLayer, Apart + Glsl.Vertex, Glsl.Surface + Glsl.Peel) { Cull = Cull.None },
            new(NextLayer, Apart + Glsl.Vertex, Behind + Glsl.Surface + Glsl.Peel) { Cull = Cull.None },
            silhouette, clearShadow)
        { Queue = 3000 };
        _ = new Shader("Custom/ZRP_Decoration",
            new(PlainShaders.Tag, Glsl.LiftedVertex, OwnLights + print), new(Sticker, Glsl.LiftedVertex, print),
            new(StickerFill, Glsl.LiftedVertex, mark) { WritesDepth = false }, silhouette);

        _ = new Shader(ShadowPlane, new ShaderPass(Lit, Glsl.GroundVertex, Glsl.Ground)
        {
            Blend = Blend.Alpha,
            WritesDepth = false,
        })
        { Queue = 2900 };

        // Foil is thin: its picture is seen from both sides, unless each side has its own.
        foreach (var (name, cull) in (ReadOnlySpan<(string, Cull)>)[(Constants.SN_ZRP_FOIL_ONE_SIDED, Cull.None),
            (Constants.SN_ZRP_FOIL_DOUBLE_SIDED, Cull.Back)])
            _ = new Shader(name,
                new(PlainShaders.Tag, Glsl.Vertex, OwnLights + print) { Cull = cull, Blend = Blend.Alpha },
                new(SeeThrough, Glsl.Vertex, print) { Cull = cull, Blend = Blend.Alpha },
                new(SeeThroughMark, Glsl.Vertex, mark) { Cull = cull, WritesDepth = false },
                new(FirstLayer, Glsl.Vertex, Printed + Glsl.Surface + Glsl.Peel) { Cull = cull },
                new(NextLayer, Glsl.Vertex, Behind + Printed + Glsl.Surface + Glsl.Peel) { Cull = cull }, silhouette)
            { Queue = 3000 };
    }

    /// <summary>The shader for colours that let light through; the same one if it has no such counterpart.</summary>
    internal static Shader ClearOf(Shader shader) => Shader.Find(shader.Name + ClearEnding) ?? shader;
}
