/*
 * Keeps a list of the drafts in use, so that unloading one can spare the bundles that others still
 * need. Register adds a draft and binds it to its object through Rebind, which hands the new
 * instance UnloadCompoundEntity as a callback. Destroying that instance with unloading switched on
 * leads back here and takes the draft off the list.
 */
using Engine.Objects;
using Foundation.Logging;
using ModelToolkit.Assets;

namespace ModelToolkit.Model;

/// <summary>The drafts whose objects are in the scene. A bundle is unloaded when the last draft that uses it goes.</summary>
public sealed class CompoundEntityTracker
{
    private const string LogName = "ModelSDK.CompoundEntityTracker";

    private readonly List<CompoundEntity> _draftList = [];

    public static CompoundEntityTracker Instance { get; } = new();

    /// <summary>Tracks the draft, and ties the object built from it, if there is one, to it.</summary>
    public CompoundEntityInstance? Register(CompoundEntity draft, SceneObject? target, bool unloadRecipes, bool registerSingleInstance)
    {
        _draftList.Add(draft);
        if (target is null) return null;
        var instance = Rebind(draft, target, unloadRecipes);
        // The instance gives back materials only for the bricks it lists, here just the first.
        if (registerSingleInstance) instance.Bricks = [.. instance.Bricks.Take(1)];
        return instance;
    }

    /// <summary>Ties another object to a draft that is tracked already.</summary>
    public CompoundEntityInstance Rebind(CompoundEntity draft, SceneObject target, bool unloadAssets)
    {
        var instance = target.Add<CompoundEntityInstance>();
        instance.Bricks = target.AllBelow<SceneBrick>();
        instance.Draft = draft;
        instance.UnloadCompoundEntity = UnloadCompoundEntity;
        instance.UnloadRecipes = unloadAssets;
        return instance;
    }

    /// <summary>
    /// Unloads nothing, but the draft's bundles no longer count as used.
    /// </summary>
    public bool Remove(CompoundEntity draft) => _draftList.Remove(draft);

    public void UnloadCompoundEntity(CompoundEntity draft, bool unloadRecipes)
    {
        // The draft leaves the list first, else its own bundles would count as still used. If it
        // uses bundles 1 and 2 and another draft uses 2, only 1 is unloaded.
        _draftList.Remove(draft);
        var stillUsed = new HashSet<BundleAsset>();
        foreach (var other in _draftList) other.CollectConstituentEntities(stillUsed);
        var own = new HashSet<BundleAsset>();
        draft.CollectConstituentEntities(own);
        foreach (var asset in own.Except(stillUsed)) asset.UnloadResources();

        // Bundles are left out here because the comparison above has already decided about them.
        if (unloadRecipes)
            foreach (var recipe in draft.GetBaseEntities() ?? [])
                if (recipe is not BundleAsset) recipe.UnloadResources();
        foreach (var nested in (draft.GetDataEntities() ?? []).OfType<CompoundEntity>()) nested.EntityStatus = EntityStatus.Init;
        draft.EntityStatus = EntityStatus.Init;
    }

    /// <summary>
    /// Each pass takes at least one entry off the list, so the loop ends.
    /// </summary>
    public void Clear()
    {
        while (_draftList.Count > 0) UnloadCompoundEntity(_draftList[0], unloadRecipes: true);
    }

    public void PrintTracker()
    {
        ZEKOLogger.LogDebug(LogName, ">> START Printing 'CompoundEntityTracker'");
        foreach (var draft in _draftList)
            ZEKOLogger.LogDebug(LogName, $"CompoundEntity Type -> {draft.GetType().Name}   State -> {draft.EntityStatus}");
        ZEKOLogger.LogDebug(LogName, "<< END Printing 'CompoundEntityTracker'");
    }
}
