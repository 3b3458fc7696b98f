using App.Figures;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>All figures that have ever been connected, and the tags that they have scanned.</summary>
public sealed class FigureRoom : Room
{
    public FigureRoom(UserStateFile file, IFigureModelManager figureModelManager) : base(file) =>
        figureModelManager.TagIdSubscription.Subscribe((_, tag) => AddTagScanned((int)tag));

    public List<float> GetScannedTags() => Get<State>().TagsScanned;

    public bool HasUserEverScannedTag(float tag) => GetScannedTags().Contains(tag);

    /// <summary>The state of each figure when it was last connected; the most recent figure is the last.</summary>
    public IReadOnlyList<FigureModelVersions> Seen => Get<State>().FigureModelVersionsList;

    /// <summary>Saves.</summary>
    public void AddFigureModelInfo(FigureModelVersions versions)
    {
        Change<State>(kept =>
        {
            if (kept.FigureModelVersionsList.Find(each => each.DeviceId == versions.DeviceId) is { } old)
                kept.FigureModelVersionsList.Remove(old);
            kept.FigureModelVersionsList.Add(versions);
        });
        Save();
    }

    private void AddTagScanned(float tag)
    {
        if (HasUserEverScannedTag(tag)) return;
        Change<State>(kept =>
        {
            if (!kept.TagsScanned.Contains(tag)) kept.TagsScanned.Add(tag);
        });
        Save();
    }

    private sealed class State : IKept
    {
        [JsonProperty("serializedFigureModelVersionsList", Order = 12)] public List<FigureModelVersions> FigureModelVersionsList = [];
        [JsonProperty("_serializedTagsScanned", Order = 16)] public List<float> TagsScanned = [];
    }
}
