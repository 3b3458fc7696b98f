using Engine.ThreeD;

namespace ModelToolkit.Materials;

/// <summary>A material that takes the place of a surface's own, for each pipeline.</summary>
public sealed class SpecialMaterial
{
    public string materialId { get; set; } = "";
    public List<SpecialMaterialPipelineEntry> materials { get; set; } = [];
}

public sealed class SpecialMaterialPipelineEntry
{
    public MaterialFactory.TargetPipeline targetPipeline { get; set; }
    public Material? material { get; set; }
}

/// <summary>The table of bricks that have special materials.</summary>
public sealed class BrickSet
{
    public List<BrickData> bricks { get; set; } = [];
}

public sealed class BrickData
{
    public int brickId { get; set; }
    public List<PartData> parts { get; set; } = [];
}

public sealed class PartData
{
    public int partId { get; set; }
    public List<SurfaceData> surfaces { get; set; } = [];

    /// <summary>The first for this path or for any.</summary>
    public SurfaceData? GetSurfaceData(string path) =>
        surfaces.Find(surface => surface.surfacePath == "*" || surface.surfacePath.Equals(path, StringComparison.OrdinalIgnoreCase));
}

public sealed class SurfaceData
{
    public string surfacePath { get; set; } = "";
    public string materialType { get; set; } = "";
    public List<MaterialParameters> materialParameters { get; set; } = [];
    public List<string> flags { get; set; } = [];
    public List<int> skus { get; set; } = [];

    public bool UseOnSku(int skuId) => !HasFlag("per-sku") || skus.Contains(skuId);
    public bool Skip() => HasFlag("skip");
    public bool IsBatching() => !HasFlag("no-batch");
    public bool HasFlag(string flag) => flags.Contains(flag);
}

/// <summary>Read from the table, but not applied.</summary>
public sealed class MaterialParameters
{
    public string name { get; set; } = "";
    public string value { get; set; } = "";
}
