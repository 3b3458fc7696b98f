using Engine.ThreeD;

namespace ModelToolkit.Rendering;

/// <summary>One material for each shader name.</summary>
public sealed class RenderingAssetCache
{
    private readonly Dictionary<string, Material> materials = [];
    private readonly Dictionary<string, Shader> shaders = [];

    /// <exception cref="ArgumentException">There is no shader of that name.</exception>
    public Material GetMaterial(string name)
    {
        if (materials.TryGetValue(name, out var known)) return known;
        return materials[name] = new(GetShader(name) ?? throw new ArgumentException($"There is no shader \"{name}\"."), name);
    }

    public Shader? GetShader(string name) => shaders.GetValueOrDefault(name) ?? Shader.Find(name);

    public void Reset()
    {
        materials.Clear();
        shaders.Clear();
    }
}
