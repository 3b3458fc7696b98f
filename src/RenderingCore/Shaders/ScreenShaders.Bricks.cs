using Engine.ThreeD;

namespace RenderingCore.Shaders;

internal static partial class ScreenShaders
{
    /// <summary>
    /// Calculates the ambient occlusion at half size. Stored depth is linear over every flat face, so there the mean of two opposite points
    /// equals the centre: no normals are needed, and flat faces stay clean.
    /// </summary>
    public static readonly Shader Occlusion = PlainShaders.OnScreen("Hidden/ZRP/SSAO/ComputeAO", Noise + """
        in vec2 vUv;
        uniform sampler2D _DepthTex;
        uniform vec4 _Reach;   // radius as part of the picture's height, cm in one unit of depth, number of the picture, cm in the height
        out vec4 oColor;
        const int PAIRS = 6;
        void main()
        {
            // Whole pixels, as far to one side as to the other: else what slopes would be a crease by itself.
            ivec2 size = textureSize(_DepthTex, 0), at = ivec2(vUv * vec2(size)), last = size - 1;
            float here = texelFetch(_DepthTex, at, 0).r, dark = 0.0;
            if (here == 1.0) { oColor = vec4(1); return; }
            float noise = Noise(_Reach.z), angle = noise * 0.52359878;          // the pattern turns by one sixth of a half turn
            vec2 way = vec2(cos(angle), sin(angle));
            for (int i = 0; i < PAIRS; i++)
            {
                float r = _Reach.x * (float((i * 5) % PAIRS) + 0.35 + noise) / float(PAIRS);
                ivec2 o = ivec2(round(way * r * float(size.y)));
                way = mat2(0.8660254, 0.5, -0.5, 0.8660254) * way;
                if (o == ivec2(0)) continue;
                vec2 there = vec2(texelFetch(_DepthTex, clamp(at + o, ivec2(0), last), 0).r,
                    texelFetch(_DepthTex, clamp(at - o, ivec2(0), last), 0).r);
                vec2 rise = (vec2(here) - there) * _Reach.y;                   // towards the eye, cm
                float crease = (rise.x + rise.y) / (length(vec2(o)) / float(size.y) * _Reach.w);   // 0 on flat faces
                crease *= 1.0 - smoothstep(1.8, 3.0, max(rise.x, rise.y));     // something far in front is no neighbour
                crease = clamp(crease * 0.55, 0.0, 1.0);
                dark += crease * crease;                                       // low things, like knobs, count little
            }
            oColor = vec4(1.0 - dark / float(PAIRS));
        }
        """);

    /// <summary>Four interpolated reads cover the 4 × 4 pixels of the noise pattern.</summary>
    public static readonly Shader OcclusionBlur = PlainShaders.OnScreen("Hidden/ZRP/SSAO/Blur", """
        in vec2 vUv;
        uniform sampler2D _MainTex;
        out vec4 oColor;
        void main()
        {
            vec2 t = _ScreenSize.zw;
            oColor = 0.25 * (texture(_MainTex, vUv + vec2(-1, -1) * t) + texture(_MainTex, vUv + vec2(1, -1) * t)
                + texture(_MainTex, vUv + vec2(-1, 1) * t) + texture(_MainTex, vUv + vec2(1, 1) * t));
        }
        """);

    /// <summary>Bright plastic reflects light into its own corners, so light colours are darkened less.</summary>
    public static readonly Shader OcclusionApply = PlainShaders.OnScreen("Hidden/ZRP/SSAO/Upsample", """
        in vec2 vUv;
        uniform sampler2D _MainTex, _SSAOTex;
        uniform float _SSAOFactor;
        out vec4 oColor;
        void main()
        {
            vec4 c = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0);
            float dark = _SSAOFactor * (1.0 - texture(_SSAOTex, vUv).r);
            oColor = vec4(c.rgb * (1.0 - dark * (1.0 - 0.45 * c.rgb)), c.a);
        }
        """, depthTest: DepthTest.Greater);

    /// <summary>Each layer partly filters and partly covers the colours behind it.</summary>
    public static readonly Shader PeelingBlend = PlainShaders.OnScreen("Hidden/ZRP/OIT/DepthPeelingBlend", """
        in vec2 vUv;
        uniform sampler2D _MainTex, _Layer0Tex, _Layer1Tex, _Layer1Depth, _Layer2Tex, _Layer2Depth, _R0Tex;
        uniform float _Ghosts;
        uniform vec4 _Ground;   // what lies behind a picture of parts; it takes their colour where light falls through
        out vec4 oColor;
        vec4 Through(vec4 behind, vec4 layer)
        {
            return mix(vec4(behind.rgb * mix(vec3(1), layer.rgb, layer.a), behind.a), vec4(layer.rgb, 1), layer.a * 0.5);
        }
        vec4 Layer(sampler2D colors, sampler2D depths, ivec2 at)
        {
            return texelFetch(colors, at, 0) * step(texelFetch(depths, at, 0).r, 0.999999);
        }
        void main()
        {
            ivec2 at = ivec2(gl_FragCoord.xy);
            vec4 behind = texelFetch(_MainTex, at, 0), first = texelFetch(_Layer0Tex, at, 0);
            if (behind.a == 0.0) behind = _Ground;
            oColor = Through(Through(Through(behind, Layer(_Layer2Tex, _Layer2Depth, at)), Layer(_Layer1Tex, _Layer1Depth, at)), first);
            vec4 reflected = texelFetch(_R0Tex, at, 0);
            if (abs(reflected.a - 0.5) < 0.1) oColor = vec4(first.rgb, 1);   // ink lets no light through
            vec3 shine = reflected.rgb * 1.3;
            oColor = vec4(oColor.rgb + shine, max(oColor.a, max(shine.r, max(shine.g, shine.b))));
            if (_Ghosts > 0.0) oColor = vec4(mix(first.rgb, vec3(1), 0.3), max(behind.a, 0.5));   // only their first faces
        }
        """, depthTest: DepthTest.Greater);

    private const string Ghost = """
        uniform sampler2D _GhostTex, _GhostDepth;
        uniform float _GhostAlpha;
        uniform vec4 _GhostTint;
        vec3 WithGhosts(vec3 c, ivec2 at)
        {
            vec4 ghost = texelFetch(_GhostTex, at, 0);
            if (ghost.a == 0.0 || texelFetch(_GhostDepth, at, 0).r >= texelFetch(_MainDepth, at, 0).r) return c;
            float frost = min((1.0 - _GhostAlpha) / 0.75, 1.0);   // a brick that comes or goes ends as it is
            c = mix(c, mix(ghost.rgb, vec3(1), 0.3 * frost) * _GhostTint.rgb, _GhostAlpha);   // frosted, not stained
            return mix(c, vec3(1), clamp(ghost.a * 2.0 - 1.0, 0.0, 1.0) * min(_GhostAlpha * 2.0, 1.0) * frost);
        }

        """;

    public static readonly Shader GhostBlend = PlainShaders.OnScreen("Hidden/ZRP/GhostBlend", """
        in vec2 vUv;
        uniform sampler2D _MainTex, _MainDepth;
        out vec4 oColor;

        """ + Ghost + """
        void main()
        {
            ivec2 at = ivec2(gl_FragCoord.xy);
            vec4 c = texelFetch(_MainTex, at, 0);
            oColor = vec4(WithGhosts(c.rgb, at), c.a);
        }
        """);

    public static readonly Shader SilhouetteBlend = PlainShaders.OnScreen("Hidden/ZRP/SilhouetteBlend", """
        in vec2 vUv;
        uniform sampler2D _MainTex, _MainDepth, _SilhouetteAlbedo, _SilhouetteDepth;
        uniform float _SilhouetteAlpha;
        uniform vec4 _SilhouetteColor;
        out vec4 oColor;
        #ifdef USE_GHOSTING

        """ + Ghost + """
        #endif
        void main()
        {
            ivec2 at = ivec2(gl_FragCoord.xy);
            vec4 c = texelFetch(_MainTex, at, 0);
        #ifdef USE_GHOSTING
            c.rgb = WithGhosts(c.rgb, at);
        #endif
            float hidden = step(texelFetch(_MainDepth, at, 0).r, texelFetch(_SilhouetteDepth, at, 0).r);
            float share = texelFetch(_SilhouetteAlbedo, at, 0).r * _SilhouetteAlpha * (1.0 - 0.7 * hidden);
            oColor = vec4(mix(c.rgb, _SilhouetteColor.rgb, share), c.a);
        }
        """);
}
