/*
 * Holds the shaders that BrickSpriteService looks up by name through Find. Clearing and marking
 * cover the target with one triangle and decide in the fragment stage which pixels to keep. The
 * sticker shader draws the sticker's own mesh, flattened to its place in the picture.
 */
using Engine;
using Engine.ThreeD;
using ModelToolkit.Settings;

namespace ModelToolkit.BrickSprites;

/// <summary>Clears a part of the sheet, marks a sprite, and shows a sticker as it lies on its sheet.</summary>
[OutlivesRun("shaders are the same in every run")]
internal static class SpriteShaders
{
    /// <summary>
    /// The vertex numbers 0, 1 and 2 give (-1, -1), (3, -1) and (-1, 3): one triangle that contains
    /// the whole square from -1 to 1, without any vertex data.
    /// </summary>
    private const string Screen = """
        void main() { gl_Position = vec4(vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0, 0, 1); }
        """;

    /// <summary>
    /// The order of the clearing passes matters: the first fills everything, the second only
    /// _Viewport. In the sticker shader, a quarter turn moves the point (0.2, 0) to (0, 0.8). Its
    /// corners are cut by distance: at 100 by 50 pixels and radius 10, the outermost corner gives
    /// (10, 10), about 14 long, and is discarded; at radius 0 nothing is.
    /// </summary>
    private static readonly Shader[] all =
    [
        new(Constants.SN_COLOR_CLEAR, OnScreen("uniform vec4 _Color;\nout vec4 oColor;\nvoid main() { oColor = _Color; }"), OnScreen("""
            uniform vec4 _Color, _Viewport;   // lower left corner and size, as parts of the target
            out vec4 oColor;
            void main()
            {
                vec2 at = (gl_FragCoord.xy * _ScreenSize.zw - _Viewport.xy) / _Viewport.zw;
                if (any(lessThan(at, vec2(0))) || any(greaterThan(at, vec2(1)))) discard;
                oColor = _Color;
            }
            """)),
        new("Hidden/Primitive", OnScreen("""
            uniform vec4 _Rect, _Data, _RectColor, _PivotColor;   // corners in pixels; middle and size of the dot
            out vec4 oColor;
            void main()
            {
                vec2 at = gl_FragCoord.xy;
                float inside = min(min(at.x - _Rect.x, _Rect.z - at.x), min(at.y - _Rect.y, _Rect.w - at.y));
                if (length((at - _Data.xy) / _Data.zw) < 1.0) oColor = _PivotColor;
                else if (inside >= 0.0 && inside < 1.0) oColor = _RectColor;
                else discard;
            }
            """)),
        new("Unlit/StickerDieCut", new ShaderPass(PlainShaders.Tag, """
            uniform vec4 _UVRect, _Data;   // the part of the picture; pixels, radius of the corners, 1 for a quarter turn
            out vec2 vUv;
            out vec2 vAt;
            void main()
            {
                vUv = aUv0;
                vAt = (aUv0 - _UVRect.xy) / _UVRect.zw;
                if (_Data.w > 0.5) vAt = vec2(vAt.y, 1.0 - vAt.x);
                gl_Position = vec4(vAt * 2.0 - 1.0, 0, 1);
            }
            """, """
            uniform sampler2D _MainTex;
            uniform vec4 _Data;
            in vec2 vUv;
            in vec2 vAt;
            out vec4 oColor;
            void main()
            {
                vec2 corner = abs(vAt - 0.5) * _Data.xy - _Data.xy * 0.5 + _Data.z;
                if (length(max(corner, 0.0)) > _Data.z) discard;
                oColor = texture(_MainTex, vUv);
            }
            """) { Cull = Cull.None, Blend = Blend.Alpha, DepthTest = DepthTest.Always, WritesDepth = false }),
    ];

    /// <summary>
    /// The name has to match an entry of the table exactly, since Array.Find gives null for any
    /// other.
    /// </summary>
    public static Shader Find(string name) => Array.Find(all, shader => shader.Name == name)!;

    private static ShaderPass OnScreen(string fragment) =>
        new(PlainShaders.Tag, Screen, fragment) { Cull = Cull.None, DepthTest = DepthTest.Always, WritesDepth = false };
}
