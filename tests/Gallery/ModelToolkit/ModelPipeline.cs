/*
 * Renders the bricks of each camera in three passes and joins them in a screen shader: solid ones
 * with their marks, then ghosts, then silhouettes. The public Draw splits the layers and takes the
 * targets. The private one fills colour and depth and hands the depth to the composition under its
 * name in the shader. The composition compares these depths, so it comes last.
 */
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Rendering;

namespace Gallery.ModelToolkit;

/// <summary>
/// Just enough to tell the states of bricks apart: marked ones get an outline, ghosts are pale, silhouettes flat and blue.
/// </summary>
internal sealed class ModelPipeline : Pipeline, IDisposable
{
    /// <summary>
    /// A ghost shows where it is nearer than the solid bricks, lightened and mixed in at 0.4. A
    /// silhouette is mixed in at 0.5 in front of them and at 0.15 behind them; a depth of 1.0 means
    /// that there is none. For the outline, each near pixel whose mark differs by more than 0.002
    /// adds 0.15, so seven of them reach the full colour. Marks that are 1/255, or about 0.0039,
    /// apart are therefore told apart.
    /// </summary>
    private const string Composition = """
        in vec2 vUv;
        uniform sampler2D _MainTex, _Marks, _Ghosts, _Flat, _MainDepth, _GhostDepth, _FlatDepth;
        out vec4 oColor;
        void main()
        {
            ivec2 at = ivec2(gl_FragCoord.xy);
            vec4 color = texelFetch(_MainTex, at, 0), ghost = texelFetch(_Ghosts, at, 0);
            float depth = texelFetch(_MainDepth, at, 0).r;
            if (texelFetch(_GhostDepth, at, 0).r < depth) color = mix(color, vec4(mix(ghost.rgb, vec3(1), 0.3), 1), 0.4);
            if (texelFetch(_FlatDepth, at, 0).r < 1.0) color = mix(color, vec4(0, 0.353, 0.565, 1), texelFetch(_FlatDepth, at, 0).r < depth ? 0.5 : 0.15);
            float mark = texelFetch(_Marks, at, 0).r, line = 0.0;
            for (int y = -3; y <= 3; y++)
                for (int x = -3; x <= 3; x++)
                    if (x * x + y * y < 11 && abs(texelFetch(_Marks, at + ivec2(x, y), 0).r - mark) > 0.002) line += 0.15;
            oColor = mix(color, vec4(0.467, 0.129, 0.6, 1), min(line, 1.0));
        }
        """;

    private static readonly int ghosts = Layers.Mask(RenderConstants.GHOST_LAYER.GetMask(), RenderConstants.GHOST_TRANSPARENT_LAYER.GetMask());
    private static readonly int silhouettes = Layers.Mask(RenderConstants.SILHOUETTE_LAYER.GetMask());

    private readonly DrawList list = new();
    private readonly Material composition = new(PlainShaders.OnScreen("Gallery/Models", Composition));

    public override void Draw(IReadOnlyList<Camera> cameras)
    {
        foreach (var camera in cameras)
        {
            // A camera without a target is passed over, since the sizes of all the pictures come
            // from it.
            if (camera.Target is not { } target) continue;
            RenderTarget Take(string name, TargetKind kind = TargetKind.Color) => FrameTargets.Take(target.Width, target.Height, kind, name);
            var (color, marks) = (Take("Solid"), Take("Marks"));
            // Ghosts and silhouettes are taken out here, or they would also be drawn as solid and
            // change the depth they are compared with.
            Draw(camera, camera.Mask & ~ghosts & ~silhouettes, color, marks, "_MainDepth");
            composition.Set("_Marks", marks);
            foreach (var (layers, name, depth) in (ReadOnlySpan<(int, string, string)>)[(ghosts, "_Ghosts", "_GhostDepth"), (silhouettes, "_Flat", "_FlatDepth")])
            {
                var apart = Take(name);
                Draw(camera, camera.Mask & layers, apart, null, depth);
                composition.Set(name, apart);
            }
            Painter.Into(target);
            Painter.Cover(composition, color);
        }
    }

    public void Dispose()
    {
        // Clears Current only while it is this pipeline, so that disposing an old one does not
        // remove its successor.
        if (Current == this) Current = null;
    }

    private void Draw(Camera camera, int mask, RenderTarget color, RenderTarget? marks, string depthName)
    {
        var depth = FrameTargets.Take(color.Width, color.Height, TargetKind.Depth, depthName);
        Painter.Into(color, depth, marks);
        Painter.Clear(Color.Clear);
        Painter.See(camera.View, camera.Projection);
        // Opaque bricks come first, so that the see-through ones blend over them. The one list is
        // filled anew for each filter.
        foreach (var filter in (ReadOnlySpan<DrawFilter>)[DrawFilter.Opaque(PlainShaders.Tag, mask), DrawFilter.SeeThrough(PlainShaders.Tag, mask)])
        {
            list.Fill(camera, filter);
            Painter.Draw(list);
        }
        composition.Set(depthName, depth);
    }
}
