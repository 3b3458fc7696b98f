using App.Toys;
using DeviceSdk.Messages;
using Newtonsoft.Json;

namespace App.Data.UserData;

/// <summary>
/// All figures that have ever been connected, the tags that they have scanned, and the restorations that have not been completed.
/// </summary>
public sealed class FigureRoom : Room
{
    public FigureRoom(UserStateFile file, IFigureModelManager figureModelManager) : base(file) =>
        figureModelManager.TagIdSubscription.Subscribe((_, tag) => AddTagScanned((int)tag));

    public List<float> GetScannedTags() => Get<State>().TagsScanned;

    public bool HasUserEverScannedTag(float tag) => GetScannedTags().Contains(tag);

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

    /// <summary>
    /// Whether the figure's restoration has been started and not completed. Its versions alone would not show that anything is missing.
    /// </summary>
    public bool IsRestorationUnfinished(string deviceId) => Get<State>().UnfinishedRestorations.Contains(deviceId);

    /// <summary>Saves.</summary>
    public void BeginRestoration(string deviceId)
    {
        if (IsRestorationUnfinished(deviceId)) return;
        Change<State>(kept => kept.UnfinishedRestorations.Add(deviceId));
        Save();
    }

    /// <summary>Called when a restoration is complete or the user does without it. Saves.</summary>
    public void EndRestoration(string deviceId)
    {
        if (!IsRestorationUnfinished(deviceId)) return;
        Change<State>(kept => kept.UnfinishedRestorations.Remove(deviceId));
        Save();
    }

    /// <summary>Whether the figure's game expects a newer game engine than this firmware has, so that no update helps.</summary>
    public bool IsUpdatedInVain(string deviceId, ZEKORevision firmware) =>
        Get<State>().UpdatedInVain.GetValueOrDefault(deviceId) == firmware.RevisionString;

    /// <summary>Saves.</summary>
    public void NoteUpdateInVain(string deviceId, ZEKORevision firmware)
    {
        if (IsUpdatedInVain(deviceId, firmware)) return;
        Change<State>(kept => kept.UpdatedInVain[deviceId] = firmware.RevisionString);
        Save();
    }

    /// <summary>Called when the figure's game engine is new enough. Saves.</summary>
    public void ForgetUpdateInVain(string deviceId)
    {
        if (!Get<State>().UpdatedInVain.ContainsKey(deviceId)) return;
        Change<State>(kept => kept.UpdatedInVain.Remove(deviceId));
        Save();
    }

    private void AddTagScanned(float tag)
    {
        if (HasUserEverScannedTag(tag)) return;
        Change<State>(kept => kept.TagsScanned.Add(tag));
        Save();
    }

    private sealed class State : IKept
    {
        [JsonProperty("serializedFigureModelVersionsList", Order = 12)] public List<FigureModelVersions> FigureModelVersionsList = [];
        [JsonProperty("_serializedTagsScanned", Order = 16)] public List<float> TagsScanned = [];
        [JsonProperty("_unfinishedRestorations", Order = 35)] public List<string> UnfinishedRestorations = [];

        /// <summary>The firmware that did not help, by figure.</summary>
        [JsonProperty("_updatedInVain", Order = 42)] public Dictionary<string, string> UpdatedInVain = [];

        public bool ShouldSerializeUnfinishedRestorations() => UnfinishedRestorations.Count > 0;
        public bool ShouldSerializeUpdatedInVain() => UpdatedInVain.Count > 0;

        /// <summary>A reset of the progress does not repair a figure.</summary>
        public bool TakeOver(IKept before)
        {
            (UnfinishedRestorations, UpdatedInVain) = (((State)before).UnfinishedRestorations, ((State)before).UpdatedInVain);
            return UnfinishedRestorations.Count + UpdatedInVain.Count > 0;
        }
    }
}
