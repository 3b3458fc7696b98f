using Engine.Pictures;

namespace Engine.ThreeD;

/// <summary>
/// The look of a surface: a shader and its named values. Views share a material until one asks for its own copy. Callers distinguish
/// materials by their names.
/// </summary>
public sealed class Material : NamedValues, IMortal
{
    /// <summary>The names of the main colour and texture in the engine's own shaders.</summary>
    public const string MainColor = "_BaseColor", MainTexture = "_MainTex";

    /// <summary>
    /// The name of a value that overrides the shader's depth test: 4 hides the surface behind nearer ones, 8 always shows it in front.
    /// </summary>
    public const string DepthTestValue = "_ZTest";

    private Shader shader;
    private int? queue;

    static Material() => StaticState.Cleared += static () =>
    {
        Global.Clear();
        GlobalKeywords.CopyFrom(new());
    };

    public Material(Shader shader, string name = "")
    {
        (this.shader, Name) = (shader, name);
        Set(MainColor, Maths.Color.White);
    }

    /// <summary>Values and keywords for all shaders, used if their material does not define them.</summary>
    public static NamedValues Global { get; } = new();
    public static Keywords GlobalKeywords { get; } = new();

    public string Name { get; set; }
    public Keywords Keywords { get; } = new();
    public bool IsGone { get; private set; }

    public Shader Shader
    {
        get => shader;
        set
        {
            shader = value;
            programs.Clear();
            Changed();
        }
    }

    /// <summary>
    /// The position in the drawing order: lower numbers are drawn first, 3000 and above is transparent. By default the shader's.
    /// </summary>
    public int Queue
    {
        get => queue ?? shader.Queue;
        set
        {
            queue = value;
            Changed();
        }
    }

    /// <summary>The depth test that the material sets; null for the pass's own.</summary>
    internal DepthTest? DepthTest => !Numbers.TryGetValue(DepthTestValue, out var value) ? null : value.X switch
    {
        2 => ThreeD.DepthTest.Less,
        3 => ThreeD.DepthTest.Equal,
        4 => ThreeD.DepthTest.LessOrEqual,
        5 => ThreeD.DepthTest.Greater,
        8 => ThreeD.DepthTest.Always,
        _ => null,
    };

    public Material Copy(string? name = null)
    {
        var copy = new Material(shader, name ?? Name);
        copy.CopyFrom(this);
        return copy;
    }

    /// <summary>Takes over the other material's shader, values, keywords and queue; the name stays.</summary>
    public override void CopyFrom(NamedValues other)
    {
        base.CopyFrom(other);
        if (other is not Material material) return;
        (shader, queue) = (material.shader, material.queue);
        Keywords.CopyFrom(material.Keywords);
        programs.Clear();
    }

    public void Destroy() => IsGone = true;

    public override string ToString() => Name.Length > 0 ? Name : shader.Name;

    private readonly Dictionary<ShaderPass, (GpuProgram? Program, int Own, int Global)> programs = [];

    /// <summary>Returns the compiled pass for the present keywords; null if it does not compile.</summary>
    internal GpuProgram? ProgramFor(ShaderPass pass)
    {
        if (programs.TryGetValue(pass, out var kept) && kept.Own == Keywords.Version && kept.Global == GlobalKeywords.Version
            && kept.Program is { IsUsable: true }) return kept.Program;
        var program = GpuProgram.Of(pass, Keywords, GlobalKeywords);
        programs[pass] = (program, Keywords.Version, GlobalKeywords.Version);
        return program;
    }
}
