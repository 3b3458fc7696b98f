using Engine.ThreeD;

namespace RenderingCore.Shaders;

internal static partial class ScreenShaders
{
    /// <summary>
    /// Combines many small pictures into a large one; each of them shows points between those of the others. The previous picture is read
    /// at the position where the camera saw the point then, and discarded if its colour no longer occurs nearby.
    /// </summary>
    public static readonly Shader TemporalUpsampling = PlainShaders.OnScreen("Hidden/ZRP/Upscaling/Temporal Upsampling", Noise + """
        in vec2 vUv;
        uniform sampler2D _MainTex, _DepthTex, _Before;
        uniform vec4 _Jitter;       // by how many pixels the small picture was shifted, whether there is one before, number of the picture
        uniform mat4 _ToBefore;     // from clip space to that of the picture before
        out vec4 oColor;
        const float SLOWLY = 0.3;  // what a point counts that lies right here: more would flicker, less would drag behind

        // Smooth between pixels without a blur that would grow from picture to picture.
        vec4 Before(vec2 uv)
        {
            vec2 at = uv * _ScreenSize.xy, low = floor(at - 0.5) + 0.5, f = at - low;
            vec2 w0 = f * (-0.5 + f * (1.0 - 0.5 * f)), w1 = 1.0 + f * f * (-2.5 + 1.5 * f);
            vec2 w2 = f * (0.5 + f * (2.0 - 1.5 * f)), w3 = f * f * (-0.5 + 0.5 * f);
            vec2 middle = w1 + w2, a = (low - 1.0) * _ScreenSize.zw;
            vec2 b = (low + w2 / middle) * _ScreenSize.zw, c = (low + 2.0) * _ScreenSize.zw;
            vec4 sum = texture(_Before, b) * middle.x * middle.y
                + texture(_Before, vec2(a.x, b.y)) * w0.x * middle.y + texture(_Before, vec2(c.x, b.y)) * w3.x * middle.y
                + texture(_Before, vec2(b.x, a.y)) * middle.x * w0.y + texture(_Before, vec2(b.x, c.y)) * middle.x * w3.y;
            return sum / (middle.x * middle.y + (w0.x + w3.x) * middle.y + middle.x * (w0.y + w3.y));   // the corners count next to nothing
        }

        void main()
        {
            vec2 size = vec2(textureSize(_MainTex, 0)), at = vUv * size + _Jitter.xy, scale = _ScreenSize.xy / size;
            vec4 sum = vec4(0), least = vec4(1), most = vec4(0);
            float weights = 0.0, depth = 1.0;
            for (int y = -1; y <= 1; y++) for (int x = -1; x <= 1; x++)
            {
                ivec2 pixel = clamp(ivec2(at) + ivec2(x, y), ivec2(0), ivec2(size) - 1);
                vec4 c = texelFetch(_MainTex, pixel, 0);
                vec2 way = (vec2(pixel) + 0.5 - at) * scale;
                float weight = exp(-2.3 * dot(way, way));
                sum += weight * c;
                weights += weight;
                least = min(least, c);
                most = max(most, c);
                depth = min(depth, texelFetch(_DepthTex, pixel, 0).r);   // an edge moves with what is in front
            }
            vec4 there = _ToBefore * vec4(vec3(vUv, depth) * 2.0 - 1.0, 1);
            vec2 before = there.xy / there.w * 0.5 + 0.5;
            if (_Jitter.z == 0.0 || before != clamp(before, vec2(0), vec2(1)))
            {
                oColor = texture(_MainTex, at / size);
                return;
            }
            vec4 known = clamp(Before(before), least, most);
            oColor = mix(known, sum / weights, SLOWLY * min(weights, 1.0)) + (Noise(_Jitter.w) - 0.5) / 255.0;
        }
        """);
}
