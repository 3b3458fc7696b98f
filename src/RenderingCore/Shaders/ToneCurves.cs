using Engine;
using Engine.ThreeD;
using RenderingCore.Settings;

namespace RenderingCore.Shaders;

/// <summary>The published tone curves. Each one transforms a colour <c>x</c>.</summary>
[OutlivesRun("shaders are the same in every run")]
internal static class ToneCurves
{
    private static readonly Dictionary<TonemappingMode, Shader> all = new()
    {
        [TonemappingMode.ACES] = Make("ACES", "x = x * (2.51 * x + 0.03) / (x * (2.43 * x + 0.59) + 0.14);"),
        [TonemappingMode.Filmic] = Make("Filmic",
            "x = max(x - 0.004, 0.0); x = x * (6.2 * x + 0.5) / (x * (6.2 * x + 1.7) + 0.06); x = pow(x, vec3(2.2));"),
        [TonemappingMode.Lottes] = Make("Lottes", """
            const float A = 1.6, D = 0.977, WHITE = 8.0, IN = 0.18, OUT = 0.267;
            float b = (-pow(IN, A) + pow(WHITE, A) * OUT) / ((pow(WHITE, A * D) - pow(IN, A * D)) * OUT);
            float c = (pow(WHITE, A * D) * pow(IN, A) - pow(WHITE, A) * pow(IN, A * D) * OUT)
                / ((pow(WHITE, A * D) - pow(IN, A * D)) * OUT);
            x = pow(x, vec3(A)) / (pow(x, vec3(A * D)) * b + c);
            """),
        [TonemappingMode.Reinhard] = Make("Reinhard", "x = x / (1.0 + x);"),
        [TonemappingMode.Reinhard2] = Make("Reinhard2", "const float WHITE = 4.0; x = x * (1.0 + x / (WHITE * WHITE)) / (1.0 + x);"),
        [TonemappingMode.Uchimura] = Make("Uchimura", """
            const float MOST = 1.0, A = 1.0, M = 0.22, L = 0.4, C = 1.33;
            float l0 = (MOST - M) * L / A, s0 = M + l0, s1 = M + A * l0, c2 = A * MOST / (MOST - s1);
            vec3 toe = M * pow(x / M, vec3(C)), line = M + A * (x - M), shoulder = MOST - (MOST - s1) * exp(-c2 * (x - s0) / MOST);
            vec3 w0 = 1.0 - smoothstep(0.0, M, x), w2 = step(s0, x);
            x = toe * w0 + line * (1.0 - w0 - w2) + shoulder * w2;
            """),
        [TonemappingMode.Uncharted2] = Make("Uncharted2", """
            const float A = 0.15, B = 0.50, C = 0.10, D = 0.20, E = 0.02, F = 0.30, WHITE = 11.2;
            x *= 2.0;
            x = (x * (A * x + C * B) + D * E) / (x * (A * x + B) + D * F) - E / F;
            x /= (WHITE * (A * WHITE + C * B) + D * E) / (WHITE * (A * WHITE + B) + D * F) - E / F;
            """),
        [TonemappingMode.Unreal] = Make("Unreal", "x = pow(x / (x + 0.155) * 1.019, vec3(2.2));"),
    };

    /// <summary>Returns the shader for a mode; null for a mode that leaves the colours unchanged.</summary>
    public static Shader? Of(TonemappingMode mode) => all.GetValueOrDefault(mode);

    // The curves expect linear colours.
    private static Shader Make(string name, string curve) => PlainShaders.OnScreen("Hidden/ZRP/Tonemapping/" + name, $$"""
        in vec2 vUv;
        uniform sampler2D _MainTex;
        out vec4 oColor;
        void main()
        {
            vec4 picture = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0);
            vec3 x = pow(picture.rgb, vec3(2.2));
            {{curve}}
            oColor = vec4(pow(clamp(x, 0.0, 1.0), vec3(1.0 / 2.2)), picture.a);
        }
        """);
}
