namespace Engine.ThreeD;

/// <summary>The engine's own shaders: lit and unlit surfaces, and full-screen copies.</summary>
public static class PlainShaders
{
    /// <summary>The tag of passes that the engine's own pipeline draws.</summary>
    public const string Tag = "Plain";

    private const string SurfaceVertex = """
        out vec3 vPosition;
        out vec3 vNormal;
        out vec2 vUv;
        void main()
        {
            vPosition = ToWorld(aPosition);
            vNormal = NormalToWorld(aNormal);
            vUv = aUv0;
            gl_Position = ToClip(vPosition);
        }
        """;

    private const string SurfaceInputs = """
        in vec3 vPosition;
        in vec3 vNormal;
        in vec2 vUv;
        uniform vec4 _BaseColor;
        uniform sampler2D _MainTex;
        out vec4 oColor;
        """;

    private const string LitFragment = SurfaceInputs + """

        uniform vec4 _Ambient;
        uniform vec4 _LightPlace[4];  // a direction towards the light, or with w 1 its position
        uniform vec4 _LightColor[4];  // w is the range
        uniform float _Gloss;
        void main()
        {
            vec3 normal = normalize(vNormal);
            vec3 toEye = normalize(_EyePosition.xyz - vPosition);
            vec3 light = _Ambient.rgb;
            float shine = 0.0;
            for (int i = 0; i < 4; i++)
            {
                vec3 way = _LightPlace[i].xyz - vPosition * _LightPlace[i].w;
                float far = _LightPlace[i].w * length(way) / max(_LightColor[i].w, 0.0001);
                float strength = clamp(1.0 - far * far, 0.0, 1.0);
                way = normalize(way + vec3(1e-6));
                // Wrapped a little around the edge: soft, as in the rest of the house's pictures.
                light += _LightColor[i].rgb * strength * max((dot(normal, way) + 0.15) / 1.15, 0.0);
                shine += strength * _LightColor[i].g * pow(max(dot(normal, normalize(way + toEye)), 0.0), 48.0);
            }
            vec4 own = _BaseColor * texture(_MainTex, vUv);
            oColor = vec4(own.rgb * light + shine * _Gloss, own.a);
        }
        """;

    private const string ScreenVertex = """
        out vec2 vUv;
        void main()
        {
            vUv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
            gl_Position = vec4(vUv * 2.0 - 1.0, 1, 1);   // behind everything
        }
        """;

    public static Shader Lit { get; } = new("Engine/Lit", new ShaderPass(Tag, SurfaceVertex, LitFragment));

    public static Shader LitSeeThrough { get; } =
        new("Engine/LitSeeThrough", new ShaderPass(Tag, SurfaceVertex, LitFragment)
        {
            Blend = Blend.Alpha,
            WritesDepth = false,
        })
        { Queue = 3000 };

    public static Shader Unlit { get; } =
        new("Engine/Unlit", new ShaderPass(Tag, SurfaceVertex,
            SurfaceInputs + "\nvoid main() { oColor = _BaseColor * texture(_MainTex, vUv); }"));

    public static Shader UnlitSeeThrough { get; } =
        new("Engine/UnlitSeeThrough", new ShaderPass(Tag, SurfaceVertex,
            SurfaceInputs + "\nvoid main() { oColor = _BaseColor * texture(_MainTex, vUv); }")
        {
            Blend = Blend.Alpha,
            WritesDepth = false,
            Cull = Cull.None,
        })
        { Queue = 3000 };

    public static Shader Copy { get; } = OnScreen("Engine/Copy", """
        in vec2 vUv;
        uniform sampler2D _MainTex;
        out vec4 oColor;
        void main() { oColor = texture(_MainTex, vUv); }
        """);

    /// <summary>
    /// Makes a shader for full-screen draws; its fragment shader gets <c>vUv</c> from 0 to 1. With a depth test for greater depths it draws
    /// only where there is an object.
    /// </summary>
    public static Shader OnScreen(string name, string fragment, Blend blend = Blend.None, DepthTest depthTest = DepthTest.Always) =>
        new(name, new ShaderPass(Tag, ScreenVertex, fragment)
        {
            Blend = blend,
            Cull = Cull.None,
            DepthTest = depthTest,
            WritesDepth = false,
        });
}
