using System.Numerics;
using Engine.Pictures;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>Replaces the way in which an element is drawn; it may call <see cref="Element.DrawPlain"/> for the original drawing.</summary>
public delegate void UiShader(SKCanvas canvas, Element element, UiMaterial material, Vector2 size, float opacity);

/// <summary>
/// How elements are drawn: named values, and the name of a shader that is registered for one drawing routine. Elements share a material
/// until one asks for its own copy.
/// </summary>
public sealed class UiMaterial(string shader, string name = "") : NamedValues
{
    [OutlivesRun("routines are constants")]
    private static readonly Dictionary<string, UiShader> routines = [];

    public string Name { get; set; } = name;
    public string Shader { get; } = shader;

    internal UiShader? Routine => routines.GetValueOrDefault(Shader);

    /// <summary>
    /// Registers the drawing routine for a shader name. Elements with an unregistered shader are drawn as if they had no material.
    /// </summary>
    public static void Register(string shader, UiShader routine) => routines[shader] = routine;

    public UiMaterial Copy()
    {
        var copy = new UiMaterial(Shader, Name + "(Clone)");
        copy.CopyFrom(this);
        return copy;
    }

    public override string ToString() => Name.Length > 0 ? Name : Shader;
}
