using Engine;
using Engine.ThreeD;
using ModelToolkit.Shaders;

namespace InstructionsPlatform.Arrows;

/// <summary>The shaders of lines and arrows, whose colours do not depend on the light.</summary>
[OutlivesRun("shaders are the same in every run")]
internal static class ArrowShaders
{
    private const string Vertex = """
        out vec2 vUv;
        void main()
        {
            vUv = aUv0;
            gl_Position = ToClip(ToWorld(aPosition));
        }
        """;

    private const string Inputs = """
        in vec2 vUv;
        uniform vec4 _BaseColor;
        layout(location = 0) out vec4 oColor;
        layout(location = 1) out vec4 oMark; // no mark: arrows have no outline

        """;

    /// <summary>Draws dashes and dots in proportion to the line's width: the pattern is given in multiples of it.</summary>
    public static Shader Line { get; } = Make("ZRP/Unlit/Color", Inputs + """
        uniform float _AspectRatio;
        uniform float _Style;
        bool Within(float at, float from, float length) { return at >= from && at < from + length; }
        void main()
        {
            float along = vUv.x * _AspectRatio;
            bool isDrawn = true;
            if (_Style > 3.5)
            {
                float at = mod(along, 9.0);
                isDrawn = Within(at, 0.0, 3.0) || Within(at, 4.5, 1.0) || Within(at, 7.0, 1.0);
            }
            else if (_Style > 2.5) { float at = mod(along, 7.0); isDrawn = Within(at, 0.0, 3.0) || Within(at, 4.5, 1.0); }
            else if (_Style > 1.5) isDrawn = mod(along, 2.5) < 1.0;
            else if (_Style > 0.5) isDrawn = mod(along, 5.0) < 3.0;
            if (!isDrawn) discard;
            oColor = vec4(_BaseColor.rgb, 1.0);
            oMark = vec4(0.0);
        }
        """);

    /// <summary>Draws a flat band. An end with a tip is a triangle as wide as the whole mesh.</summary>
    public static Shader FunctionArrow { get; } = Make("ZRP/Unlit/FunctionArrow", Inputs + """
        uniform float _Length;
        uniform float _Width;
        uniform float _Mode;
        void main()
        {
            float side = abs(vUv.x - 0.5) * 2.0;
            float fromHead = vUv.y * _Length, fromTail = (1.0 - vUv.y) * _Length;
            bool isDrawn = side < 0.5;
            if (abs(_Mode - 1.0) > 0.5 && fromHead < _Width) isDrawn = side < fromHead / _Width;
            if (_Mode > 0.5 && fromTail < _Width) isDrawn = side < fromTail / _Width;
            if (!isDrawn) discard;
            oColor = vec4(_BaseColor.rgb, 1.0);
            oMark = vec4(0.0);
        }
        """);

    private static Shader Make(string name, string fragment) => new(name,
        new(PlainShaders.Tag, Vertex, fragment) { Cull = Cull.None }, new(BrickShaders.Lit, Vertex, fragment) { Cull = Cull.None });
}
