namespace ModelToolkit.Exporters;

/// <summary>A material in an exported model's list.</summary>
public sealed class MaterialInfo
{
    public string id { get; set; } = "";
    public string opacity { get; set; } = "";
    public string bumpMap { get; set; } = "";
    public string paintMap { get; set; } = "";
    public string mainTexture { get; set; } = "";
    public bool transparent { get; set; }
}

public sealed class MaterialsMapping
{
    public List<MaterialInfo> materials { get; } = [];

    public void Add(MaterialInfo material) => materials.Add(material);
}
