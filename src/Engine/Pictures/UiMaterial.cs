using System.Numerics;
using Engine.Layout;
using SkiaSharp;

namespace Engine.Pictures;

/// <summary>Draws an element in another way than its own; it may call <see cref="Element.DrawPlain"/> for that too.</summary>
public delegate void UiShader(SKCanvas canvas, Element element, UiMaterial material, Vector2 size, float opacity);

/// <summary>
/// How elements are drawn: named values, and the name of a shader that stands for one drawing routine. Elements share
/// it until one asks for its own.
/// </summary>
public sealed class UiMaterial(string shader, string name = "") : NamedValues
{
    [OutlivesRun("routines are constants")]
    private static readonly Dictionary<string, UiShader> routines = [];

    public string Name { get; set; } = name;
    public string Shader { get; } = shader;

    internal UiShader? Routine => routines.GetValueOrDefault(Shader);

    /// <summary>Says what a shader's name stands for; without it, elements look as they would alone.</summary>
    public static void Register(string shader, UiShader routine) => routines[shader] = routine;

    public UiMaterial Copy()
    {
        var copy = new UiMaterial(Shader, Name + "(Clone)");
        copy.CopyFrom(this);
        return copy;
    }

    public override string ToString() => Name.Length > 0 ? Name : Shader;
}
