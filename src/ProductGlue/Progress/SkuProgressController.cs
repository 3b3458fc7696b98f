using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;

namespace ProductGlue.Progress;

/// <summary>One user's progress in one set.</summary>
public sealed class SkuProgressController(SkuInfo sku, string userId, IPersistence persistence)
    : SettingsController<SkuProgressSettings>(persistence, () => new(sku))
{
    internal const string Prefix = "SkuProgressController";

    /// <summary>Raised with the set's number when its stored progress has been removed.</summary>
    public event Action<string>? Deleted;

    protected override string PersistenceKey => $"{Prefix}_{userId}_{sku.Id}";

    /// <summary>Loads the stored progress, adapts it to the present contents of the set, and saves it.</summary>
    public override void Load()
    {
        base.Load();
        if (sku.SubModels.Count == 0) return;
        DataModel.ValidateSkuData(sku);
        Save();
    }

    public override void Delete()
    {
        base.Delete();
        Deleted?.Invoke(DataModel.skuId);
    }

    /// <exception cref="KeyNotFoundException">The set has no such model or path.</exception>
    public void SaveCurrentStep(string subModel, string path, int step, int totalSteps, bool isVideoMediaStep = false,
        double videoProgress = 0)
    {
        var record = DataModel.GetPath(subModel, path);
        record.isBuiltByNobody |= userId == SkuProgressUsers.Nobody && (!record.started || step > record.savedStepIndex);
        DataModel.SetCurrentStep(subModel, path, step, totalSteps, isVideoMediaStep, videoProgress);
        Save();
    }

    /// <inheritdoc cref="SaveCurrentStep"/>
    public void SaveBookmark(string subModel, string path, int step)
    {
        DataModel.GetPath(subModel, path).bookmarkStep = step;
        Save();
    }

    /// <summary>Moves the progress to this place and stores it as the last one. A place that the set does not have is ignored.</summary>
    public void SetResumeParameters(string subModel, string path, int step, int totalSteps)
    {
        (DataModel.lastSubmodelEntered, DataModel.lastPathEntered) = ("", "");
        if (DataModel.GetSubModel(subModel)?.GetPath(path) is null) return;
        (DataModel.lastSubmodelEntered, DataModel.lastPathEntered) = (subModel, path);
        SaveCurrentStep(subModel, path, step, totalSteps);
    }

    /// <summary>Gives access to all paths of all models, whether or not the earlier ones have been built.</summary>
    public void UnlockPaths()
    {
        foreach (var path in DataModel.submodelsProgressList!.SelectMany(static model => model.Paths)) path.unlocked = true;
        Save();
    }

    /// <param name="where">The id of a step, or the name of a path.</param>
    public void SaveChosenWay(string where, string way)
    {
        (DataModel.chosenWays ??= [])[where] = way;
        Save();
    }

    public bool HasSpecialElementsVideoPlayed(string address) => DataModel.specialElementsPlayedVideos?.Contains(address) == true;

    public void SetSpecialElementsPlayedVideos(IEnumerable<string> addresses)
    {
        DataModel.specialElementsPlayedVideos = [.. (DataModel.specialElementsPlayedVideos ?? []).Union(addresses)];
        Save();
    }
}
