namespace ModelToolkit.Shaders;

/// <summary>The bricks' shaders as text.</summary>
internal static class Glsl
{
    public const string Vertex = """
        uniform vec4 _BaseColor;
        out vec3 vPosition;   // in the world
        out vec3 vPlace;      // on the part
        out vec3 vNormal;
        out vec2 vUv;
        flat out vec4 vColor;
        void main()
        {
        #ifdef _JOINED   // many bricks in one mesh, each with its colour, all in their places
            vPosition = aPosition;
            vNormal = aNormal;
            vColor = aTangent;
        #else
            vPosition = ToWorld(aPosition);
            vNormal = NormalToWorld(aNormal);
            vColor = _BaseColor;
        #endif
        #ifdef APART   // surfaces that touch lie in one place, and each would be in front for some pixels
            vPosition -= 0.002 * normalize(vNormal);
        #endif
            vPlace = aPosition;
            vUv = aUv0;
            gl_Position = ToClip(vPosition);
        }
        """;

    /// <summary>The same for prints and stickers, which are lifted off their parts.</summary>
    public const string LiftedVertex = "#define main Place\n" + Vertex + """

        #undef main
        uniform float _ExtrusionFactor;
        void main()
        {
            Place();
        #ifdef EXTRUDE_ALONG_NORMALS
            vPosition += _ExtrusionFactor * normalize(vNormal);
        #endif
        #ifdef EXTRUDE_ALONG_VIEW
            vPosition += _ExtrusionFactor * vec3(_View[0][2], _View[1][2], _View[2][2]);   // towards the camera
        #endif
            gl_Position = ToClip(vPosition);
        }
        """;

    public const string Caster = """
        void main()
        {
        #ifdef _JOINED
            gl_Position = ToClip(aPosition);
        #else
            gl_Position = ToClip(ToWorld(aPosition));
        #endif
        }
        """;

    public const string Inputs = """
        in vec3 vPosition;
        in vec3 vPlace;
        in vec3 vNormal;
        in vec2 vUv;
        flat in vec4 vColor;

        """;

    private const string Sunlight = """
        uniform mat4 _ShadowMatrices[4];    // from the world to each cascade's part of the map, 0 to 1
        uniform sampler2DShadow _ShadowMap;
        uniform vec4 _ShadowParams;         // strength, size of a texel
        uniform vec4 _CascadeData[4];       // 1 / squared radius, normal bias

        #if defined(_ZEKO_ENABLE_SHADOWS) && !defined(OWN_LIGHTS)
        float Lit(vec3 point, vec3 n, int cascade)
        {
            vec3 at = (_ShadowMatrices[cascade] * vec4(point + n * _CascadeData[cascade].y, 1)).xyz;
            at.z = min(at.z, 1.0); // ground that lies farther than the map reaches is not dark for that
          #if defined(_DIRECTIONAL_PCF7)
            const int REACH = 3;
          #elif defined(_DIRECTIONAL_PCF5)
            const int REACH = 2;
          #elif defined(_DIRECTIONAL_PCF3)
            const int REACH = 1;
          #endif
          #if defined(_DIRECTIONAL_PCF3) || defined(_DIRECTIONAL_PCF5) || defined(_DIRECTIONAL_PCF7)
            float lit = 0.0;
            for (int x = -REACH; x <= REACH; x++)
                for (int y = -REACH; y <= REACH; y++) lit += texture(_ShadowMap, at + vec3(x, y, 0) * _ShadowParams.y);
            return lit / float((2 * REACH + 1) * (2 * REACH + 1));
          #else
            return textureLod(_ShadowMap, at, 0.0);
          #endif
        }

          #ifdef _SHADOW_CASCADES
        uniform vec4 _CascadeCullingSpheres[4];   // what each cascade shows: centre and squared radius
        uniform float _CascadeCount;
        // Reciprocals: of the distance up to which there are shadows, and of the parts over which they and cascades fade.
        uniform vec4 _ShadowDistanceFade;

        float LitByCascades(vec3 point, vec3 n)
        {
            int last = int(_CascadeCount) - 1, i = 0;
            float apart = 0.0;
            for (; i < last; i++)
            {
                vec3 way = point - _CascadeCullingSpheres[i].xyz;
                apart = dot(way, way);
                if (apart < _CascadeCullingSpheres[i].w) break;
            }
            float lit = Lit(point, n, i);
            if (i < last) lit = mix(Lit(point, n, i + 1), lit, clamp((1.0 - apart * _CascadeData[i].x) * _ShadowDistanceFade.z, 0.0, 1.0));
            float away = -(_View * vec4(point, 1)).z;
            return mix(1.0, lit, clamp((1.0 - away * _ShadowDistanceFade.x) * _ShadowDistanceFade.y, 0.0, 1.0));
        }
          #endif
        #endif

        // The sun's share of light, 0 to 1.
        float Sun(vec3 point, vec3 n)
        {
        #if !defined(_ZEKO_ENABLE_SHADOWS) || defined(OWN_LIGHTS)
            return 1.0;
        #elif defined(_SHADOW_CASCADES)
            return 1.0 - _ShadowParams.x * (1.0 - LitByCascades(point, n));
        #else
            return 1.0 - _ShadowParams.x * (1.0 - Lit(point, n, 0));
        #endif
        }

        """;

    /// <summary>
    /// Colours are used as they are stored, like those of flat pictures: no conversion to linear light and none back. All
    /// directions turn with the camera, so that the three faces of a brick read alike from everywhere.
    /// </summary>
    public const string Surface = Inputs + Sunlight + """
        #ifdef OWN_LIGHTS
        #define RIGHT vec3(_View[0][0], _View[1][0], _View[2][0])
        #define UP vec3(_View[0][1], _View[1][1], _View[2][1])
        #define BACK vec3(_View[0][2], _View[1][2], _View[2][2])
        #define FLAT normalize(vec3(BACK.x, 0.0, BACK.z) + BACK * 1e-4)
        vec4 _ToEye = vec4(BACK, 0);
        vec4 _KeyWay = vec4(-0.557 * RIGHT + 0.5 * UP + 0.663 * BACK, 0);
        vec4 _FillWay = vec4(normalize(0.35 * RIGHT + vec3(0, 0.35, 0) + 0.87 * FLAT), 0);
        vec4 _KeyHalf = vec4(normalize(_KeyWay.xyz + BACK), 0);
        vec4 _StripHalf = vec4(normalize(-0.42 * RIGHT + 0.91 * FLAT), 0);
        const vec4 _Lamp = vec4(0);
        const float _Fine = 0.4, _Flat = 0.0;
        #else
        uniform vec4 _ToEye, _KeyWay, _FillWay;   // to the eye, to the sun, to the soft light on the other side
        uniform vec4 _KeyHalf, _StripHalf;        // halfway between eye and sun; the normal on which the soft stripe lies
        uniform vec4 _Lamp;    // 1 on the model's side with the lamp, 0 in its middle, -1 on the other side
        uniform float _Fine;   // 1 for a picture that is gathered from many, 0.4 for a moving one, where fine lines would crawl
        uniform float _Flat;   // 1 for a drawing without light and shadow, 0 for a picture of the model
        #endif

        #ifdef _JOINED
        #define _Smoothness vColor.a
        #else
        uniform float _Smoothness;
        #endif
        uniform float _Metallic;
        uniform float _Night;                  // 0 by day
        uniform float _GlobalEmissionFactor;   // how strongly glowing bricks shine

        const vec3 AMBIENT = vec3(0.585, 0.585, 0.60);
        const vec3 KEY = vec3(0.53, 0.525, 0.51);
        const vec3 FILL = vec3(0.25, 0.25, 0.255);
        const float LAMP = 0.08;                      // near the lamp it is brighter by this, and darker on the other side
        const float BOUNCE = 0.16;                    // what faces down gets less ambient light by this
        const float MOST = 1.05;                      // more would bleach red and orange
        const float WHITE = 0.09;                     // white sides are darker by this, or they melt into their tops
        const float SEAM = 0.35;                      // lower edges are darker, which draws a fine line between stacked bricks
        const float SHEEN = 0.20;                     // how much the sky whitens what faces up
        const float EDGE = 0.26;                      // and all upper edges, which mirror light from everywhere
        const float LINE = 0.45;                      // lines of a drawing are darker by this, or bricks of one colour would melt together
        const float DARK_LINE = 0.22;                 // on black bricks they are lighter
        const float SPARK = 0.5, STRIP = 0.12;        // glints on edges towards the sun, and the soft stripe on what is round

        float Power32(float x) { x = max(x, 0.0); x *= x; x *= x; x *= x; x *= x; return x * x; }
        float Hash(vec3 cell) { return fract(sin(dot(cell, vec3(127.1, 311.7, 74.7))) * 43758.5453); }

        // The normal to light with, and how sharply the surface bends there: knobs by 4 for each cm, edges by 35.
        vec3 Bend(out float edge)
        {
            edge = smoothstep(7.0, 20.0, length(fwidth(vNormal)) / length(fwidth(vPosition)));
            vec3 n = vNormal;
            // While the picture moves, the half of each seam that turns away from the eye or down would be a crawling row of dark dots.
            if (_Fine < 1.0)
            {
                n += _ToEye.xyz * (edge * max(0.8 - dot(n, _ToEye.xyz), 0.0));
                if (n.y < 0.0) n.y *= 1.0 - edge;
            }
            edge *= _Fine;
            return normalize(n);
        }

        #ifdef _METAL
        // Mirrors a bright sky, a dark line on the horizon and a light floor; the rougher, the less of it.
        vec3 Metal(vec3 own, vec3 n, float sun, float edge)
        {
            vec3 seen = reflect(-_ToEye.xyz, n);
            float line = seen.y / mix(0.5, 0.13, _Smoothness);
            float room = mix(0.86, 1.18, smoothstep(-0.3, 0.5, seen.y)) - 0.40 * _Smoothness * exp(-line * line);
          #ifdef _BRUSHED
            room += 0.10 * (Hash(floor(vec3(vPlace.y * 55.0))) - 0.5) + 0.05 * (Hash(floor(vec3(vPlace.y * 130.0))) - 0.5);
          #endif
            float glint = pow(max(dot(seen, _KeyWay.xyz), 0.0), mix(4.0, 40.0, _Smoothness)) * mix(0.2, 0.6, _Smoothness) * sun;
            float key = max(dot(n, _KeyWay.xyz), 0.0) * sun;
            return own * (room * (0.78 + 0.34 * key)) + mix(own, vec3(1), 0.5) * (glint + 0.3 * edge * smoothstep(-0.3, 0.5, n.y));
        }
        #endif

        // gloss: 1 for bricks, less for paper. edge: 1 where the surface bends sharply.
        vec3 Plastic(vec3 own, vec3 n, float sun, float gloss, float edge)
        {
        #ifdef _APPLY_GRAYSCALE
            own = vec3(dot(own, vec3(0.21, 0.72, 0.07)));
        #endif
        #ifdef _OPAL
            // Black stands for what a see-through brick only mirrors.
            vec3 shimmer = 0.72 + 0.28 * cos(6.283 * (1.1 * dot(n, _ToEye.xyz) + 0.15 * vPlace.y + vec3(0, 0.33, 0.67)));
            own = mix(own, shimmer, 0.55 * step(0.001, own.g));
        #endif
            float key = max(dot(n, _KeyWay.xyz), 0.0) * sun;
            vec3 light = AMBIENT * (1.0 + BOUNCE * min(n.y, 0.0)) + KEY * key + FILL * max(dot(n, _FillWay.xyz), 0.0);
            float lamp = clamp(dot(vec4(vPosition, 1), _Lamp), -1.0, 1.0); // bricks that fade in may stand far from the model
            light = min(light, vec3(MOST)) * (1.0 + LAMP * lamp) * (1.0 - SEAM * edge * clamp(-1.4 * n.y, 0.0, 1.0));
            light *= 1.0 - WHITE * smoothstep(0.85, 1.0, min(own.r, min(own.g, own.b))) * (1.0 - n.y);
            float sheen = SHEEN * smoothstep(0.4, 1.0, n.y) + EDGE * edge * smoothstep(-0.3, 0.5, n.y);
            float glint = Power32(dot(n, _KeyHalf.xyz));
            float spark = SPARK * glint * glint * sun * edge + STRIP * Power32(dot(n, _StripHalf.xyz)) * (1.0 - abs(n.y));
            vec3 lit = mix(own * light, vec3(1.0), sheen * gloss * (0.3 + 0.7 * sun)) + spark * gloss;
        #ifdef _METAL
            lit = mix(lit, Metal(own, n, sun, edge), _Metallic);
        #endif
        #ifdef _GLITTER
            // Small flakes, each of which shines from somewhere else.
            vec3 cell = floor(vPlace * 15.0), at = fract(vPlace * 15.0) - 0.5;
            float flake = Hash(cell);
            float turned = dot(_ToEye.xyz, vec3(Hash(cell + 3.0), Hash(cell + 5.0), Hash(cell + 7.0))) * 9.0 + flake * 60.0;
            lit += step(0.55, flake) * smoothstep(0.45, 0.1, length(at)) * (0.12 + 0.75 * smoothstep(0.55, 1.0, sin(turned)));
        #endif
            if (_Flat > 0.0)
            {
                float line = max(edge, smoothstep(0.65, 0.9, 1.0 - abs(dot(n, _ToEye.xyz))));
                float dark = 1.0 - smoothstep(0.1, 0.3, max(own.r, max(own.g, own.b)));
                lit = mix(lit, own * (1.0 - LINE * line) + DARK_LINE * dark * line, _Flat);
            }
            lit *= 1.0 - 0.92 * _Night;
        #ifdef _APPLY_EMISSIVE
            lit = mix(lit, own * 1.15 + 0.12, 0.7 * min(_GlobalEmissionFactor, 1.0));
        #endif
            return lit;
        }

        """;

    /// <summary>The colour, and the brick's mark for the outline. Ghosts keep their edges apart from their faces, in the opacity.</summary>
    public const string Solid = """
        #ifdef _NORMALMAP
        uniform sampler2D _BumpMap;   // slopes to the right and up, and the height of the normal
        vec3 Fine(vec3 n)
        {
            vec3 slope = texture(_BumpMap, vUv).xyz * 2.0079 - 1.0079;
            vec3 x = dFdx(vPosition), y = dFdy(vPosition);
            vec2 u = dFdx(vUv), v = dFdy(vUv);
            float area = dot(cross(x, y), n);
            vec3 right = (cross(y, n) * u.x + cross(n, x) * v.x) * area, up = (cross(y, n) * u.y + cross(n, x) * v.y) * area;
            float size = inversesqrt(max(max(dot(right, right), dot(up, up)), 1e-30));   // 0 where there is no picture
            vec2 all = vec2(textureSize(_BumpMap, 0));
            // Details are 15 texels wide; smaller than a pixel they would be noise.
            size *= clamp(2.0 - max(length(u * all), length(v * all)) / 7.5, 0.0, 1.0);
            return normalize((right * slope.x + up * slope.y) * size + n * slope.z);
        }
        #endif
        uniform float _Ghosts;
        uniform float _Mark;
        uniform sampler2D _PaintMap;
        layout(location = 0) out vec4 oColor;
        layout(location = 1) out vec4 oMark;
        void main()
        {
            float edge;
            vec3 n = Bend(edge);
        #ifdef _NORMALMAP
            n = Fine(n);
        #endif
            vec3 own = vColor.rgb;
        #if defined(USE_PAINT) || defined(USE_DECO_OFFSET) || defined(USE_PAINT_CUTOUT)
            vec4 paint = texture(_PaintMap, vUv);
          #ifdef USE_PAINT_CUTOUT
            if (paint.a < 0.5) discard;
          #endif
            own = mix(own, paint.rgb / max(paint.a, 0.001), paint.a);
        #endif
            oColor = vec4(Plastic(own, n, Sun(vPosition, n), _Smoothness, edge), 1.0 - 0.5 * _Ghosts * (1.0 - edge / _Fine));
        #ifdef TEXTILE   // loose threads catch the light at the rim
            float rim = 1.0 - max(dot(n, _ToEye.xyz), 0.0);
            oColor.rgb += (own * 0.5 + 0.1) * rim * rim * (1.0 - _Night);
        #endif
            oMark = vec4(_Mark);
        }
        """;

    /// <summary>More of a see-through colour is seen where the surface turns away.</summary>
    public const string Clear = """
        uniform float _Mark;
        layout(location = 0) out vec4 oColor;
        layout(location = 1) out vec4 oMark;
        void main()
        {
            float edge;
            vec3 n = Bend(edge);
            float rim = 1.0 - abs(dot(n, _ToEye.xyz));
            float sun = Sun(vPosition, n);
            oColor = vec4(Plastic(vColor.rgb, n, sun, _Smoothness, edge) + 0.25 * rim * rim * rim,
                clamp(vColor.a * (0.75 + 0.5 * rim * rim) + 0.3 * edge, 0.0, 1.0));
            oMark = vec4(_Mark);
        }
        """;

    /// <summary>
    /// The nearest see-through face behind the last one. The layer keeps the colour of the plastic and how much of it the
    /// light crosses; what the surface reflects goes apart. On foil, a picture stands in place of the colour.
    /// </summary>
    public const string Peel = """
        uniform sampler2D _OpaqueDepth, _PrevDepthTex, _BaseMap;
        layout(location = 0) out vec4 oColor;
        layout(location = 1) out vec4 oShine;
        void main()
        {
            float edge;
            vec3 n = Bend(edge);
            float even = step(length(fwidth(vNormal)), 1e-4);   // differences between pixels, so before any of them is discarded
        #ifdef PRINTED
            vec4 own = texture(_BaseMap, vUv, -0.8);
        #else
            vec4 own = vColor;
        #endif
            ivec2 at = ivec2(gl_FragCoord.xy);
            if (gl_FragCoord.z >= texelFetch(_OpaqueDepth, at, 0).r) discard;
        #ifdef PEEL
            if (gl_FragCoord.z <= texelFetch(_PrevDepthTex, at, 0).r + 1e-6) discard;
        #endif
        #ifdef PRINTED
            if (own.a < 0.5) discard;
            own = vec4(own.rgb / own.a, 1);
        #endif
            float facing = dot(n, _ToEye.xyz);
            float rim = 1.0 - abs(facing);
            float sun = Sun(vPosition, n);
            // Not by the sign of facing: at the rim of what is round, normals already turn away on faces that still show their outer side.
            oColor = vec4(Plastic(own.rgb, gl_FrontFacing ? n : -n, sun, 0.0, 0.0), clamp(own.a * (0.55 + 0.6 * rim * rim), 0.0, 1.0));
            // Upright panes get a slanting gleam, or they look like holes.
            float slant = fract((vPosition.y + dot(vPosition, cross(vec3(0, 1, 0), n))) / 2.2);
            float gleam = even * (1.0 - abs(n.y))
                * (smoothstep(0.30, 0.32, slant) - smoothstep(0.52, 0.54, slant)
                    + smoothstep(0.60, 0.62, slant) - smoothstep(0.67, 0.69, slant));
            oShine = !gl_FrontFacing ? vec4(0) : vec4(Plastic(vec3(0), n, sun, 1.0, edge)
                + (0.10 * (1.0 - abs(n.y)) + 0.25 * rim * rim * rim + 0.13 * gleam) * (1.0 - _Night), 1);
        #ifdef PRINTED
            oShine = vec4(0, 0, 0, 0.5);
        #endif
        }
        """;

    /// <summary>Paper has less gloss than plastic; its picture has clear edges.</summary>
    public const string Print = """
        uniform sampler2D _BaseMap;
        uniform float _Mark, _Ghosts;
        layout(location = 0) out vec4 oColor;
        layout(location = 1) out vec4 oMark;
        void main()
        {
            vec4 own = texture(_BaseMap, vUv, -0.8);
            if (own.a < 0.5) discard;
            vec3 n = normalize(vNormal);
            if (!gl_FrontFacing) n = -n;
            oColor = vec4(Plastic(own.rgb / own.a, n, Sun(vPosition, n), _Smoothness, 0.0), 1.0 - 0.5 * _Ghosts);
            oMark = vec4(_Mark);
        }
        """;

    public const string Mark = "uniform float _Mark;\nlayout(location = 0) out vec4 oMark;\nvoid main() { oMark = vec4(_Mark); }";

    /// <summary>A plane under the model, as wide as its shadow can reach.</summary>
    public const string GroundVertex = """
        uniform vec4 _Foot;         // centre x, z and half size x, z of what stands on the plane
        uniform float _FootHeight, _Tall;
        uniform vec4 _KeyWay;
        out vec3 vPosition;
        out float vUp;
        void main()
        {
            vec2 top = -_KeyWay.xz / max(_KeyWay.y, 0.2) * _Tall;   // from the foot to where the sun throws what is highest
            vec2 reach = _Foot.zw + 4.0 + max(sign(aPosition.xz) * top, vec2(0));
            vPosition = vec3(_Foot.xy + sign(aPosition.xz) * reach, _FootHeight - 0.002).xzy;
            vUp = aNormal.y;
            gl_Position = ToClip(vPosition);
        }
        """;

    /// <summary>A soft dark rim around the model's foot, and the sun's shadow. It leaves the marks as they are.</summary>
    public const string Ground = "in vec3 vPosition;\nin float vUp;\n" + Sunlight + """
        uniform vec4 _KeyWay, _Foot;
        uniform float _Night, _Flat;
        layout(location = 0) out vec4 oColor;
        layout(location = 1) out vec4 oMark;
        void main()
        {
            if (vUp < 0.5) discard;
            vec2 way = vPosition.xz - _Foot.xy;
            float far = length(max(abs(way) - _Foot.zw, vec2(0.0)));
            float contact = 0.24 * exp(-far * 5.0) + 0.10 * exp(-far * 1.2);
            contact *= 0.65 + 0.35 * dot(normalize(way + 1e-5), -normalize(_KeyWay.xz));   // less towards the sun
            float thrown = 0.20 * (1.0 - Sun(vPosition, vec3(0, 1, 0))) * exp(-far * 0.25);
            oColor = vec4(vec3(0.05, 0.20, 0.34) * (1.0 - _Night), (contact + thrown * (1.0 - contact)) * (1.0 - _Flat));
            oMark = vec4(0);
        }
        """;

    /// <summary>One shape, whatever the colours of its bricks.</summary>
    public const string Flat = "out vec4 oColor;\nvoid main() { oColor = vec4(1); }";
}
