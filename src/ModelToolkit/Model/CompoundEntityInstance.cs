using Engine;
using Engine.Objects;
using Foundation.Logging;
using ModelToolkit.Assets;
using ModelToolkit.Materials;
using ModelToolkit.Providers;

namespace ModelToolkit.Model;

/// <summary>Ties an object in the scene to the draft that it was built from.</summary>
public sealed class CompoundEntityInstance : Component
{
    private bool _markedForDestroy;

    public CompoundEntity? Draft { get; set; }

    /// <summary>Unloads the draft; the flag says whether its recipes go too.</summary>
    public Action<CompoundEntity, bool>? UnloadCompoundEntity { get; set; }
    public bool UnloadRecipes { get; set; } = true;
    public IReadOnlyList<SceneBrick> Bricks { get; set; } = [];

    public void Destroy(bool unloadAssets)
    {
        ReleaseMaterials(destroyPartsGOs: true);
        if (unloadAssets && Draft is not null) UnloadCompoundEntity?.Invoke(Draft, UnloadRecipes);
        _markedForDestroy = true;
        Object.Destroy();
    }

    /// <summary>Gives back the shared materials of all parts.</summary>
    public void ReleaseMaterials(bool destroyPartsGOs)
    {
        // Temporary materials, such as marks, hide the counted ones.
        foreach (var brick in Bricks) brick.RestoreMaterials();
        foreach (var part in Bricks.SelectMany(brick => brick.Parts))
        {
            foreach (var material in part.Renderers.Select(renderer => renderer.Material))
                if (material is not null) MaterialReferenceCounter.Decrement(material.CleanName());
            if (destroyPartsGOs && part.Exists()) part.Object.Destroy();
        }
        AssetCache.PruneMaterialsCache();
    }

    protected override void Destroyed()
    {
        if (!_markedForDestroy)
            ZEKOLogger.LogWarning("ModelSDK.Model", $"{Name} was built by the toolkit and has to be destroyed with ZEKODestroy.");
    }
}
