using System.Collections.Concurrent;

namespace Engine.ThreeD;

public enum Blend
{
    None, Alpha, Add, Multiply,
    /// <summary>Replaces only the opacity; colours stay.</summary>
    OnlyOpacity,
}

public enum Cull { Back, Front, None }
public enum DepthTest { Less, LessOrEqual, Equal, Greater, Always }

/// <summary>
/// One way of drawing a mesh; pipelines select it by its tag. The sources are GLSL without a version line. <see cref="ShaderLibrary"/> is
/// inserted before them, and each enabled keyword is defined as a macro.
/// </summary>
/// <remarks>Not a record: as a key it would have its whole source text hashed for every draw.</remarks>
public sealed class ShaderPass(string tag, string vertex, string fragment)
{
    public string Tag => tag;
    public string Vertex => vertex;
    public string Fragment => fragment;
    public Blend Blend { get; init; }
    public Cull Cull { get; init; }
    public DepthTest DepthTest { get; init; } = DepthTest.LessOrEqual;
    public bool WritesDepth { get; init; } = true;
    public bool WritesColor { get; init; } = true;

    internal Dictionary<string, GpuProgram?> Programs { get; } = [];
}

/// <summary>A named set of passes. Materials refer to it; a pipeline chooses the pass by its tag.</summary>
public sealed class Shader
{
    [OutlivesRun("shaders are constants")]
    private static readonly ConcurrentDictionary<string, Shader> all = new(StringComparer.Ordinal);

    private readonly ShaderPass[] passes;

    public Shader(string name, params ShaderPass[] passes)
    {
        (Name, this.passes) = (name, passes);
        all[name] = this;
    }

    public string Name { get; }
    public IReadOnlyList<ShaderPass> Passes => passes;

    /// <summary>The default position of materials in the drawing order; 3000 and above is transparent.</summary>
    public int Queue { get; init; } = 2000;

    /// <summary>Returns the shader that was last created under this name; null if there is none.</summary>
    public static Shader? Find(string name)
    {
        // Makes sure that the engine's own shaders have been created.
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
