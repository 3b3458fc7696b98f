namespace Engine.ThreeD;

public enum Blend
{
    None, Alpha, Add, Multiply,
    /// <summary>Replaces the opacity alone; colours stay.</summary>
    OnlyOpacity,
}

public enum Cull { Back, Front, None }
public enum DepthTest { Less, LessOrEqual, Equal, Greater, Always }

/// <summary>
/// One way of drawing a mesh, known to pipelines by its tag. The sources are GLSL without a version line; they begin
/// after <see cref="ShaderLibrary"/>, and each keyword that is on is defined in them.
/// </summary>
public sealed record ShaderPass(string Tag, string Vertex, string Fragment)
{
    public Blend Blend { get; init; }
    public Cull Cull { get; init; }
    public DepthTest DepthTest { get; init; } = DepthTest.LessOrEqual;
    public bool WritesDepth { get; init; } = true;
    public bool WritesColor { get; init; } = true;

    internal Dictionary<string, GpuProgram?> Programs { get; } = [];
}

/// <summary>A named set of passes. Materials use it; a pipeline picks the pass by its tag.</summary>
public sealed class Shader
{
    [OutlivesRun("shaders are constants")]
    private static readonly Dictionary<string, Shader> all = new(StringComparer.Ordinal);

    private readonly ShaderPass[] passes;

    public Shader(string name, params ShaderPass[] passes)
    {
        (Name, this.passes) = (name, passes);
        all[name] = this;
    }

    public string Name { get; }
    public IReadOnlyList<ShaderPass> Passes => passes;

    /// <summary>Where materials stand in the order of drawing unless they say otherwise; 3000 and above is see-through.</summary>
    public int Queue { get; init; } = 2000;

    /// <summary>The shader that was made last under this name.</summary>
    public static Shader? Find(string name)
    {
        // The engine's own ones exist as soon as somebody asks.
        _ = PlainShaders.Lit;
        return all.GetValueOrDefault(name);
    }

    public ShaderPass? Pass(string tag)
    {
        foreach (var pass in passes)
            if (pass.Tag == tag) return pass;
        return null;
    }

    public override string ToString() => Name;
}
