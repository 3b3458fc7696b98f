using InstructionsPlatform.Settings;

namespace ProductGlue.Progress;

/// <summary>Reads and deletes progress outside of the instructions, by set number only.</summary>
public sealed class SkuProgressHelper(string userId)
{
    private readonly PrefsPersistence persistence = new();

    /// <summary>The numbers of all sets with progress, of all users.</summary>
    public IReadOnlyList<string> GetSkusWithProgress() =>
        [.. persistence.GetKeys().Select(static key => key.Split('_'))
            .Where(parts => parts is [var place, SkuProgressController.Prefix, _, _] && place == persistence.GetEnvironment())
            .Select(static parts => parts[^1])];

    public bool HasProgress(string skuId) => GetSkusWithProgress().Contains(skuId);

    public SkuProgressSettings? GetProgress(string skuId)
    {
        if (!HasProgress(skuId)) return null;
        var controller = For(skuId);
        controller.Load();
        return controller.DataModel;
    }

    public void SetProgress(SkuProgressSettings progress, string skuId) => For(skuId).Replace(progress);

    public void ClearProgress(string skuId)
    {
        if (HasProgress(skuId)) For(skuId).Delete();
    }

    public void ClearProgressForAll()
    {
        foreach (var skuId in GetSkusWithProgress()) ClearProgress(skuId);
    }

    /// <summary>The set's contents are not loaded here, so its record is left as it is.</summary>
    private SkuProgressController For(string skuId) => new(new() { Id = skuId }, userId, persistence);
}
