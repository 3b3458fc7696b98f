using ProductGlue;

namespace App.Data;

/// <summary>The progress in the building instructions, which the instructions themselves keep.</summary>
public static class BuildingProgress
{
    /// <summary>The user for whom all progress is saved, regardless of the signed-in account.</summary>
    public static readonly string UserId = $"{Guid.Empty}";

    public static void ResetAll() => QelZorvManager.DeleteAllProgress();
    public static void Reset(string sku) => QelZorvManager.DeleteSkuProgress(sku, UserId);

    /// <summary>Resets one of the models that a set consists of.</summary>
    public static void ResetModel(string sku, string subModel) =>
        QelZorvManager.DeleteSubModelProgress(new() { Id = sku }, subModel, UserId);
}
