using Engine;
using Engine.Objects;
using Foundation.Logging;

namespace ModelToolkit.Model;

public static class CompoundEntityExtensions
{
    /// <summary>Ends a model: what it was built from is released before its objects go.</summary>
    public static void ZEKODestroy(this SceneObject? target, bool unloadAssets, bool destroyAll)
    {
        if (!target.Exists()) return;
        var instances = target.AllBelow<CompoundEntityInstance>();
        if (instances.Count == 0)
            ZEKOLogger.LogInfo("ModelSDK.Entities", $"Did not find any CompoundEntityInstance in gameobject hierarchy -> {target.Name}");
        foreach (var instance in instances.Take(destroyAll ? instances.Count : 1)) instance.Destroy(unloadAssets);
        target.Destroy();
    }
}
