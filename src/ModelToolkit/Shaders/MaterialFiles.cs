using System.Text;
using Engine.Content;
using Engine.ThreeD;
using Newtonsoft.Json;

namespace ModelToolkit.Shaders;

/// <summary>Reads the base materials that come with the program: a shader, its values and its switches.</summary>
internal static class MaterialFiles
{
    private sealed record Contents(string Shader, Dictionary<string, float>? Values, string[]? Keywords);

    public static void Install()
    {
        BrickShaders.Install();
        AssetReaders.Add<Material>(Read, ".json");
    }

    private static Material? Read(byte[] file, string name)
    {
        var contents = JsonConvert.DeserializeObject<Contents>(Encoding.UTF8.GetString(file))!;
        if (Shader.Find(contents.Shader) is not { } shader) return null;
        var material = new Material(shader, name);
        foreach (var (value, number) in contents.Values ?? []) material.Set(value, number);
        foreach (var keyword in contents.Keywords ?? []) material.Keywords[keyword] = true;
        return material;
    }
}
