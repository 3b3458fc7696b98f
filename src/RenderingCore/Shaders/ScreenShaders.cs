using Engine;
using Engine.ThreeD;

namespace RenderingCore.Shaders;

/// <summary>Shaders for full-screen passes. Marks are numbers; the outline runs between different ones.</summary>
[OutlivesRun("shaders are the same in every run")]
internal static partial class ScreenShaders
{
    /// <summary>Noise that hides the steps between 256 shades; it changes with each picture.</summary>
    private const string Noise = """
        float Noise(float picture)
        {
            return fract(52.9829189 * fract(dot(gl_FragCoord.xy + picture * 5.588238, vec2(0.06711056, 0.00583715))));
        }

        """;

    /// <summary>
    /// Draws the background: a texture, or a soft light that is calculated for each picture so that it has no visible steps.
    /// </summary>
    public static readonly Shader TextureClear = PlainShaders.OnScreen("Hidden/ZRP/TextureClear", Noise + """
        in vec2 vUv;
        uniform sampler2D _MainTex;
        uniform vec4 _BkgColor, _OverlayColor, _TexTransform;
        uniform float _TextureToColorRatio;
        out vec4 oColor;
        void main()
        {
        #ifdef _WITH_TEXTURE
            vec4 picture = texture(_MainTex, vUv * _TexTransform.xy + _TexTransform.zw);
            oColor = mix(_BkgColor, picture * mix(vec4(1), _OverlayColor, 1.0 - picture.a), _TextureToColorRatio);
        #else
            float r = length((vUv - vec2(0.5794, 0.525)) / vec2(0.46875, 0.5625));
            vec3 c = mix(vec3(0.953, 0.980, 0.996), vec3(0.855, 0.925, 0.984), clamp(r / 0.45, 0.0, 1.0));
            c = mix(c, vec3(0.541, 0.729, 0.855), clamp((r - 0.45) / 0.55, 0.0, 1.0));
            oColor = vec4(mix(_BkgColor.rgb, c, _TextureToColorRatio) + (Noise(0.0) - 0.5) / 255.0, 1);
        #endif
        }
        """);

    /// <summary>
    /// Stores the outline's coverage of each pixel in the opacity. The colours stay unchanged, so that the outline can change its colour
    /// while the kept picture is shown.
    /// </summary>
    public static readonly Shader Outline = PlainShaders.OnScreen("Hidden/ZRP/Outline", """
        in vec2 vUv;
        uniform sampler2D _MarkTex;
        uniform float _HalfWidth;   // pixels
        out vec4 oColor;
        const vec2 RING[12] = vec2[](vec2(1, 0), vec2(0.866, 0.5), vec2(0.5, 0.866), vec2(0, 1), vec2(-0.5, 0.866), vec2(-0.866, 0.5),
            vec2(-1, 0), vec2(-0.866, -0.5), vec2(-0.5, -0.866), vec2(0, -1), vec2(0.5, -0.866), vec2(0.866, -0.5));
        void main()
        {
            vec2 size = vec2(textureSize(_MarkTex, 0)), scale = size * _ScreenSize.zw;   // the marks may be smaller than the picture
            float own = texelFetch(_MarkTex, ivec2(gl_FragCoord.xy * scale), 0).r, off = 0.0;
            for (int i = 0; i < 12; i++)
            {
                vec2 at = clamp((gl_FragCoord.xy + RING[i] * _HalfWidth) * scale, vec2(0), size - 1.0);
                off += abs(texelFetch(_MarkTex, ivec2(at), 0).r - own);
            }
            oColor = vec4(1.0 - step(0.002, off));
        }
        """, Blend.OnlyOpacity);

    /// <summary>Adds a picture to the mean of the previous ones.</summary>
    public static readonly Shader Gather = PlainShaders.OnScreen("Hidden/ZRP/Gather", Noise + """
        in vec2 vUv;
        uniform sampler2D _MainTex, _Before;
        uniform float _Number;   // of pictures before
        out vec4 oColor;
        void main()
        {
            vec4 now = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0), before = texelFetch(_Before, ivec2(gl_FragCoord.xy), 0);
            oColor = _Number == 0.0 ? now : mix(before, now, 1.0 / (_Number + 1.0)) + (Noise(_Number) - 0.5) / 255.0;
        }
        """);

    /// <summary>
    /// Copies the finished picture to its target, draws the outline in its present colour, and smooths the edges of a picture that was
    /// drawn only once.
    /// </summary>
    public static readonly Shader Final = PlainShaders.OnScreen("Hidden/ZRP/FinalPass", """
        in vec2 vUv;
        uniform sampler2D _MainTex;
        uniform vec4 _OutlineColor, _Ground;
        uniform vec2 _TexelSize;
        out vec4 oColor;
        vec4 At(vec2 offset)
        {
            vec4 c = texture(_MainTex, vUv + offset * _TexelSize);
        #ifdef _WITH_OUTLINE
            return vec4(mix(_OutlineColor.rgb, c.rgb, c.a), 1);
        #elif defined(_WITHOUT_OUTLINE)
            return vec4(c.rgb, 1);
        #else
            return c;
        #endif
        }
        float Cover(vec2 offset)
        {
            vec2 at = vUv + offset * _TexelSize;
            return at == clamp(at, 0.0, 1.0) ? texture(_MainTex, at).a : 0.0;
        }
        // A fine line around what would be lost on its ground, such as white on a pale card.
        float Contour(vec3 color)
        {
            float inside = min(min(Cover(vec2(2, 0)), Cover(vec2(-2, 0))), min(Cover(vec2(0, 2)), Cover(vec2(0, -2))));
            return 1.0 - 0.35 * (1.0 - inside) * smoothstep(0.35, 0.1, distance(color, _Ground.rgb));
        }
        void main()
        {
            oColor = At(vec2(0));
        #ifdef _CONTOUR
            float contour = oColor.a > 0.0 ? Contour(oColor.rgb / oColor.a) : 1.0;
            oColor.rgb *= contour;
        #endif
        #if defined(_SOFT)
            // The mean of all neighbours, whatever they look like: what moves by a part of a pixel changes it by just that part. A choice
            // between edges and the rest would be made anew for each picture, and dots would flicker along all edges.
            oColor = mix(oColor, 0.25 * (At(vec2(-0.5, 0.5)) + At(vec2(0.5, 0.5)) + At(vec2(-0.5, -0.5)) + At(vec2(0.5, -0.5))), 0.6);
        #elif defined(_SMOOTH_EDGES)
            const vec4 luma = vec4(0.299, 0.587, 0.114, 0);
            float m = dot(oColor, luma), nw = dot(At(vec2(-0.5, 0.5)), luma), ne = dot(At(vec2(0.5, 0.5)), luma);
            float sw = dot(At(vec2(-0.5, -0.5)), luma), se = dot(At(vec2(0.5, -0.5)), luma);
            float low = min(m, min(min(nw, ne), min(sw, se))), high = max(m, max(max(nw, ne), max(sw, se)));
            if (high - low <= max(0.03, high * 0.08)) return;
            vec2 way = vec2(sw + se - nw - ne, nw + sw - ne - se);
            way = clamp(way / (min(abs(way.x), abs(way.y)) + (nw + ne + sw + se) * 0.03125 + 0.001), -8.0, 8.0);
            vec4 near = (At(way * -0.16667) + At(way * 0.16667)) * 0.5;
            vec4 wide = near * 0.5 + (At(way * -0.5) + At(way * 0.5)) * 0.25;
            float w = dot(wide, luma);
            oColor = w < low || w > high ? near : wide;
        #ifdef _CONTOUR
            oColor.rgb *= contour;
        #endif
        #endif
        }
        """);

    /// <summary>Blurs along one axis; two passes make a complete blur.</summary>
    public static readonly Shader Blur = PlainShaders.OnScreen("Hidden/ZRP/Blur", """
        in vec2 vUv;
        uniform sampler2D _MainTex;
        uniform vec2 _BlurOffset;
        uniform float _Taps;
        out vec4 oColor;
        void main()
        {
            vec4 sum = vec4(0);
            float weights = 0;
            // So close together that no edge is seen twice.
            for (float tap = -_Taps; tap <= _Taps; tap++)
            {
                float at = tap / _Taps, weight = exp(-2.06 * at * at);
                sum += texture(_MainTex, vUv + _BlurOffset * at) * weight;
                weights += weight;
            }
            oColor = sum / weights;
        }
        """);
}
