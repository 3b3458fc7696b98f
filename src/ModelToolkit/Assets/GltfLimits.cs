using System.Text.Json;

namespace ModelToolkit.Assets;

/// <summary>
/// Checks a glTF document before it is processed. A few bytes can ask for endless levels, or for the same vertices a
/// thousand times; readers call themselves for each level and unpack everything that is asked for.
/// </summary>
internal sealed class GltfLimits
{
    public const int MostBytes = 64 << 20;
    private const int MostCharacters = 2 << 20, MostNodes = 10_000, MostLevels = 250;

    /// <summary>Vertices, corners of triangles and bones together, counted each time that they are used.</summary>
    private const long MostNumbers = 2_000_000;

    private readonly JsonElement document;
    private readonly JsonElement[] nodes, accessors;
    private long numbers;

    private GltfLimits(JsonElement document)
    {
        this.document = document;
        (nodes, accessors) = (List(document, "nodes"), List(document, "accessors"));
    }

    /// <summary>Returns the document unchanged, or throws.</summary>
    public static string Check(string json)
    {
        if (json.Length > MostCharacters) throw new InvalidDataException("The geometry's description is too long.");
        using var document = JsonDocument.Parse(json);
        var limits = new GltfLimits(document.RootElement);
        limits.CheckTree();
        limits.CheckNumbers();
        return json;
    }

    private void CheckTree()
    {
        if (nodes.Length > MostNodes) throw new InvalidDataException($"The geometry has {nodes.Length} nodes.");
        var parents = new int[nodes.Length];
        Array.Fill(parents, -1);
        for (var i = 0; i < nodes.Length; i++)
            foreach (var child in List(nodes[i], "children"))
            {
                ref var parent = ref parents[child.GetInt32()];
                if (parent >= 0) throw new InvalidDataException("A node of the geometry has two parents.");
                parent = i;
            }
        for (var i = 0; i < nodes.Length; i++)
        {
            var level = 0;
            for (var above = parents[i]; above >= 0; above = parents[above])
                if (++level > MostLevels) throw new InvalidDataException("The geometry's nodes are nested too deeply.");
        }
    }

    private void CheckNumbers()
    {
        foreach (var accessor in accessors) Count(accessor.GetProperty("count").GetInt64());
        long[] meshes = [.. List(document, "meshes").Select(mesh => List(mesh, "primitives").Sum(NumbersOf))];
        long[] skins = [.. List(document, "skins").Select(skin => (long)List(skin, "joints").Length)];
        foreach (var node in nodes)
        {
            if (node.TryGetProperty("mesh", out var mesh)) Count(meshes[mesh.GetInt32()]);
            if (node.TryGetProperty("skin", out var skin)) Count(skins[skin.GetInt32()]);
        }
    }

    private long NumbersOf(JsonElement primitive)
    {
        var vertices = primitive.GetProperty("attributes").TryGetProperty("POSITION", out var positions) ? CountOf(positions) : 0;
        return vertices + (primitive.TryGetProperty("indices", out var indices) ? CountOf(indices) : vertices);

        long CountOf(JsonElement accessor) => accessors[accessor.GetInt32()].GetProperty("count").GetInt64();
    }

    private void Count(long more)
    {
        if (more < 0 || more > MostNumbers - numbers) throw new InvalidDataException("The geometry has too many vertices.");
        numbers += more;
    }

    private static JsonElement[] List(JsonElement owner, string name) =>
        owner.TryGetProperty(name, out var list) ? [.. list.EnumerateArray()] : [];
}
