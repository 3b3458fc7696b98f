using Engine;
using Engine.Objects;
using Engine.ThreeD;

namespace ModelToolkit.Assets;

/// <summary>Counts what the loaded geometry holds.</summary>
public static class AssetSizeMonitor
{
    private static ulong _totalAssetVertexCount;

    static AssetSizeMonitor() => StaticState.Cleared += Reset;

    public static ulong TotalVertexCount => _totalAssetVertexCount;
    public static int TotalMaterialCount => MaterialReferenceCounter.GetUniqueMaterialCount();

    public static void RegisterGeometry(SceneObject geometry)
    {
        foreach (var view in geometry.AllBelow<MeshView>(Inactive.Include))
            _totalAssetVertexCount += (ulong)(view.Mesh?.Positions.Length ?? 0);
    }

    public static void Reset() => _totalAssetVertexCount = 0;
}
