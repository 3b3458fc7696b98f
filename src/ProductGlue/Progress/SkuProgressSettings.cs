using Foundation.Logging;
using InstructionsPlatform.Sets;
using Newtonsoft.Json;

namespace ProductGlue.Progress;

/// <summary>The stored progress of one user in one set. Names are compared exactly.</summary>
public sealed class SkuProgressSettings
{
    public string skuId = "";
    public List<SubmodelProgressSettings>? submodelsProgressList;
    public List<int>? openedBagsList;

    /// <summary>−1 if there is none.</summary>
    public int lastBagOpened = -1;
    public bool npsCompleted;
    public string lastSubmodelEntered = "";
    public string lastPathEntered = "";
    public List<string>? specialElementsPlayedVideos;
    public bool introVideoPlayed;

    /// <summary>The variants that the user has chosen to build, by step id or path name.</summary>
    [JsonProperty(NullValueHandling = NullValueHandling.Ignore)] public Dictionary<string, string>? chosenWays;

    [JsonConstructor] public SkuProgressSettings() { }

    public SkuProgressSettings(SkuInfo sku)
    {
        (skuId, submodelsProgressList) = (sku.Id, []);
        ValidateSkuData(sku);
    }

    private IReadOnlyList<SubmodelProgressSettings> SubModels => submodelsProgressList ?? [];
    private IEnumerable<PathProgressSettings> Paths => SubModels.SelectMany(static one => one.Paths);

    public SubmodelProgressSettings? GetSubModel(string name) => SubModels.FirstOrDefault(one => one.submodelName == name);

    /// <exception cref="KeyNotFoundException">The set has no such model or path.</exception>
    public PathProgressSettings GetPath(string subModel, string path) =>
        Find(subModel).GetPath(path) ?? throw new KeyNotFoundException($"Path {path} not found");

    /// <inheritdoc cref="GetPath"/>
    public void SetCurrentStep(string subModel, string path, int step, int totalSteps, bool isVideoMediaStep, double videoProgress)
    {
        var record = GetPath(subModel, path);
        record.totalSteps = totalSteps;
        record.SetCurrentStep(step, isVideoMediaStep, videoProgress);
    }

    /// <summary>Resets the position in each path of the sub-model. What has been unlocked stays unlocked.</summary>
    public void ResetSubModelProgress(string subModel)
    {
        var model = Find(subModel);
        foreach (var path in model.PathsAndWhole) path.ResetPathProgress();
        model.playedCompletedAnimation = false;
    }

    /// <summary>The progress in the path, from 0 to 1.</summary>
    /// <inheritdoc cref="GetPath"/>
    public float GetPathProgress(string subModel, string path) => GetPath(subModel, path).GetPathProgress();

    public void OpenBag(int bag)
    {
        openedBagsList ??= [];
        if (!openedBagsList.Contains(bag)) openedBagsList.Add(bag);
        lastBagOpened = bag;
    }

    public void ClearBags()
    {
        openedBagsList?.Clear();
        lastBagOpened = -1;
    }

    /// <summary>Whether the bag has been opened. For finished models all opened bags are kept, for others only the last one.</summary>
    public bool IsBagOpened(string subModel, int bag) => openedBagsList?.Contains(bag) == true
        && (bag == lastBagOpened || GetSubModel(subModel) is { } model && (model.IsSubmodelCompleted() || model.completedBefore));

    /// <summary>The share of finished paths of the model that has the highest one, from 0 to 1.</summary>
    public float GetMaxSubModelCompletionPercentage() => SubModels.Where(static one => one.Paths.Count > 0)
        .Select(static one => (float)one.Paths.Count(static path => path.IsCompleted()) / one.Paths.Count).DefaultIfEmpty().Max();

    // Counts all paths of the set; the result is NaN if it has none.

    public float GetPathCompletionPercentage() => (float)Paths.Count(static path => path.IsCompleted()) / Paths.Count();

    public float GetStepCompletionPercentage() =>
        (float)Paths.Sum(static path => path.savedStepIndex + (path.IsCompleted() ? 1 : 0)) / Paths.Sum(static path => path.totalSteps);

    /// <summary>Adds the models and paths that are missing in the record, and removes those that the set no longer has.</summary>
    public void ValidateSkuData(SkuInfo sku)
    {
        submodelsProgressList ??= [];
        submodelsProgressList.RemoveAll(one => one is null || sku.SubModels.All(model => model.Name != one.submodelName));
        foreach (var model in sku.SubModels)
        {
            var record = GetSubModel(model.Name);
            if (record is null) submodelsProgressList.Add(record = new() { submodelName = model.Name });
            record.ValidateSubmodelData(model);
        }
    }

    /// <summary>
    /// Adds paths that were built for another user, unless they are further on here. Returns false if there are none.
    /// </summary>
    public bool Receive(SkuProgressSettings built, Predicate<PathProgressSettings> counts)
    {
        var hasAny = false;
        submodelsProgressList ??= [];
        foreach (var model in built.SubModels)
            foreach (var path in model.PathsAndWhole.Where(path => counts(path)))
            {
                var own = GetSubModel(model.submodelName);
                if (own is null) submodelsProgressList.Add(own = new() { submodelName = model.submodelName });
                if (own.GetPath(path.pathName) is { started: true } reached && reached.savedStepIndex >= path.savedStepIndex) continue;
                path.isBuiltByNobody = false;
                own.SetPath(path);
                if (built.chosenWays?.GetValueOrDefault(path.pathName) is { } way) (chosenWays ??= [])[path.pathName] = way;
                hasAny = true;
            }
        if (!hasAny) return false;
        foreach (var (where, way) in built.chosenWays ?? []) (chosenWays ??= []).TryAdd(where, way);
        foreach (var bag in built.openedBagsList ?? []) OpenBag(bag);
        lastBagOpened = built.lastBagOpened;
        return true;
    }

    private SubmodelProgressSettings Find(string subModel) =>
        GetSubModel(subModel) ?? throw new KeyNotFoundException($"SubModel {subModel} not found");
}

public sealed class SubmodelProgressSettings
{
    public const string MODULAR_PATH_NAME = "modularPath";

    public string submodelName = "";
    public bool playedCompletedAnimation;
    public List<PathProgressSettings>? pathsProgressList;

    /// <summary>Whether all paths were finished at some time; a reset keeps this.</summary>
    public bool completedBefore;

    /// <summary>The progress of the path that builds the whole model.</summary>
    public PathProgressSettings? modularPathProgress;

    [JsonIgnore] public IReadOnlyList<PathProgressSettings> Paths => pathsProgressList ?? [];

    /// <summary>The paths, and the one that builds the whole model, which does not count as one of them.</summary>
    internal IEnumerable<PathProgressSettings> PathsAndWhole => modularPathProgress is { } whole ? Paths.Append(whole) : Paths;

    public PathProgressSettings? GetPath(string path) =>
        Paths.FirstOrDefault(one => one.pathName == path) ?? (path == MODULAR_PATH_NAME ? modularPathProgress : null);

    /// <summary>Takes the place of the record with the same name.</summary>
    internal void SetPath(PathProgressSettings path)
    {
        if (path.pathName == MODULAR_PATH_NAME)
        {
            modularPathProgress = path;
            return;
        }
        pathsProgressList ??= [];
        var place = pathsProgressList.FindIndex(one => one.pathName == path.pathName);
        if (place < 0) pathsProgressList.Add(path);
        else pathsProgressList[place] = path;
    }

    public bool IsSubmodelCompleted()
    {
        if (!Paths.All(static path => path.IsCompleted())) return false;
        return completedBefore = true;
    }

    public void ValidateSubmodelData(SubModelInfo model)
    {
        pathsProgressList ??= [];
        pathsProgressList.RemoveAll(one => one is null || model.Paths.All(path => path.Name != one.pathName));
        foreach (var path in model.Paths)
            if (pathsProgressList.All(one => one.pathName != path.Name)) pathsProgressList.Add(new() { pathName = path.Name });
        var isLocked = model.EnrichmentData?.Configuration is { LockProgression: true };
        for (var i = 0; i < pathsProgressList.Count; i++) pathsProgressList[i].unlocked |= i == 0 || !isLocked;
        modularPathProgress ??= new() { pathName = MODULAR_PATH_NAME };
    }
}

public sealed class PathProgressSettings
{
    public string pathName = "";
    public int savedStepIndex;
    public int totalSteps = 1;
    public bool started;
    public double videoMediaProgress;
    public bool unlocked;
    public bool playedUnlockAnimation;

    /// <summary>−1 if there is none.</summary>
    public int bookmarkStep = -1;
    public bool startedCompletedAnimation;
    public bool finishedCompletedAnimation;

    /// <summary>Whether steps were built here since the last user signed out.</summary>
    [JsonProperty(DefaultValueHandling = DefaultValueHandling.Ignore)] public bool isBuiltByNobody;

    /// <summary>Whether the last step has been reached; always false for a path of one step.</summary>
    public bool IsCompleted() => totalSteps > 1 && savedStepIndex + 1 == totalSteps;

    /// <summary>Unlike <see cref="IsCompleted"/>, this also holds for the only step of a path.</summary>
    public bool IsLastStepReached() => started && savedStepIndex + 1 >= totalSteps;

    /// <summary>From 0 at the first step to 1 at the last.</summary>
    public float GetPathProgress()
    {
        var progress = totalSteps < 2 ? 0 : (float)savedStepIndex / (totalSteps - 1);
        ZEKOLogger.LogDebug("DavazadExperience.BiProgress",
            $"{pathName} has {savedStepIndex + 1} / {totalSteps}. Calculated result is: {progress}");
        return progress;
    }

    public int GetPathBookmark() => IsCompleted() ? -1 : bookmarkStep;

    public void SetCurrentStep(int step, bool isVideoMediaStep, double videoProgress)
    {
        (started, savedStepIndex) = (true, step);
        if (isVideoMediaStep) videoMediaProgress = videoProgress;
    }

    public void ForceComplete() => (started, savedStepIndex) = (true, totalSteps - 1);

    public void ResetPathProgress()
    {
        savedStepIndex = 0;
        started = false;
        videoMediaProgress = 0;
        bookmarkStep = -1;
        startedCompletedAnimation = false;
        finishedCompletedAnimation = false;
    }
}
