using Engine.ThreeD;

namespace RenderingCore.Shaders;

internal static partial class ScreenShaders
{
    public static readonly Shader BloomExtract = PlainShaders.OnScreen("Hidden/ZRP/Bloom/BloomExtract", """
        in vec2 vUv;
        uniform sampler2D _MainTex;
        uniform vec4 _BloomThreshold;
        out vec4 oColor;
        void main()
        {
            vec3 c = texture(_MainTex, vUv).rgb;
            vec3 light = pow(c, vec3(2.2));
            float bright = max(light.r, max(light.g, light.b)), soft = clamp(bright + _BloomThreshold.y, 0.0, _BloomThreshold.z);
            oColor = vec4(c * max(soft * soft * _BloomThreshold.w, bright - _BloomThreshold.x) / max(bright, 0.00001), 1);
        }
        """);

    /// <summary>Adds the glow, but does not bleach areas that are bright already.</summary>
    public static readonly Shader BloomUpsample = PlainShaders.OnScreen("Hidden/ZRP/Bloom/UpsampleBloom", """
        in vec2 vUv;
        uniform sampler2D _MainTex, _BloomTex;
        uniform float _Intensity;
        out vec4 oColor;
        void main()
        {
            vec4 c = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0);
            oColor = vec4(1.0 - (1.0 - c.rgb) * exp(-texture(_BloomTex, vUv).rgb * _Intensity * 0.25), c.a);
        }
        """);

    private const string Lanczos = """
        float Lanczos2(float x)
        {
            x = min(abs(x), 2.0) * 3.14159265;
            return x < 0.001 ? 1.0 : 2.0 * sin(x) * sin(x * 0.5) / (x * x);
        }

        """;

    public static readonly Shader ImageScaling = PlainShaders.OnScreen("Hidden/ZRP/Upscaling/ImageScaling", Lanczos + """
        in vec2 vUv;
        uniform sampler2D _MainTex;
        uniform float _Mode;   // nearest, bilinear, sharper
        out vec4 oColor;
        void main()
        {
            vec2 size = vec2(textureSize(_MainTex, 0)), at = vUv * size - 0.5, low = floor(at);
            if (_Mode < 0.5) { oColor = texelFetch(_MainTex, ivec2(vUv * size), 0); return; }
            if (_Mode < 1.5) { oColor = texture(_MainTex, vUv); return; }
            oColor = vec4(0);
            float sum = 0.0;
            for (int y = -1; y <= 2; y++) for (int x = -1; x <= 2; x++)
            {
                vec2 point = low + vec2(x, y);
                float weight = Lanczos2(point.x - at.x) * Lanczos2(point.y - at.y);
                oColor += weight * texelFetch(_MainTex, clamp(ivec2(point), ivec2(0), ivec2(size) - 1), 0);
                sum += weight;
            }
            oColor /= sum;
        }
        """);

    /// <summary>Interpolates along edges rather than across them, and never beyond the range of the neighbouring colours.</summary>
    public static readonly Shader EdgeAdaptiveUpsampling = PlainShaders.OnScreen("Hidden/ZRP/Upscaling/Edge Adaptive Spatial Upsampling",
        Lanczos + """
            in vec2 vUv;
            uniform sampler2D _MainTex;
            out vec4 oColor;
            float Luma(vec2 at) { return dot(texture(_MainTex, at).rgb, vec3(0.299, 0.587, 0.114)); }
            void main()
            {
                vec2 size = vec2(textureSize(_MainTex, 0)), at = vUv * size - 0.5, low = floor(at), texel = 1.0 / size;
                vec2 across = vec2(Luma(vUv + vec2(texel.x, 0)) - Luma(vUv - vec2(texel.x, 0)),
                    Luma(vUv + vec2(0, texel.y)) - Luma(vUv - vec2(0, texel.y)));
                float edge = clamp(length(across) * 4.0, 0.0, 1.0);
                across = edge < 0.01 ? vec2(1, 0) : normalize(across);
                vec2 along = vec2(-across.y, across.x);
                vec4 least = vec4(1), most = vec4(0), mean = vec4(0);
                float sum = 0.0;
                for (int y = -1; y <= 2; y++) for (int x = -1; x <= 2; x++)
                {
                    vec2 way = low + vec2(x, y) - at;
                    vec4 c = texelFetch(_MainTex, clamp(ivec2(low) + ivec2(x, y), ivec2(0), ivec2(size) - 1), 0);
                    float weight = Lanczos2(length(vec2(dot(way, across) * (1.0 + 0.3 * edge), dot(way, along) * (1.0 - 0.4 * edge))));
                    mean += weight * c;
                    sum += weight;
                    if (x == 0 || x == 1) if (y == 0 || y == 1) { least = min(least, c); most = max(most, c); }
                }
                oColor = clamp(mean / sum, least, most);
            }
            """);

    /// <summary>Sharpens each pixel only within the range of its neighbours.</summary>
    public static readonly Shader Sharpening = PlainShaders.OnScreen("Hidden/ZRP/Upscaling/RCAS", """
        in vec2 vUv;
        uniform sampler2D _MainTex;
        uniform float _Sharpness;
        out vec4 oColor;
        vec3 At(int x, int y)
        {
            return texelFetch(_MainTex, clamp(ivec2(gl_FragCoord.xy) + ivec2(x, y), ivec2(0), ivec2(_ScreenSize.xy) - 1), 0).rgb;
        }
        void main()
        {
            vec4 own = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0);
            vec3 up = At(0, 1), low = At(0, -1), left = At(-1, 0), right = At(1, 0);
            vec3 least = min(min(up, low), min(left, right)), most = max(max(up, low), max(left, right));
            vec3 room = max(-least / (4.0 * most + 0.0001), (1.0 - most) / (4.0 * least - 4.0001));
            float lobe = clamp(max(room.r, max(room.g, room.b)), -0.1875, 0.0) * _Sharpness;
            oColor = vec4((own.rgb + lobe * (up + low + left + right)) / (1.0 + 4.0 * lobe), own.a);
        }
        """);
}
