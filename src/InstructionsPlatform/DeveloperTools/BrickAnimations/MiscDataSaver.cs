using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using ModelToolkit.Assets;

namespace InstructionsPlatform.DeveloperTools.BrickAnimations;

/// <summary>Adds edited brick animations to the misc data of a sub-model and uploads them to the service.</summary>
/// <param name="host">Receives the messages that open pop-ups.</param>
public sealed class MiscDataSaver(SubModelInfo subModel, string setId, TimelineData timeline, ZorvAssetProvider assets, IMediator host)
{
    /// <summary>Saves the data after a confirmation.</summary>
    public void SaveMiscData()
    {
        if (subModel.MiscData is null || setId == "") return;
        host.Notify(new PopupEventArgument(new()
        {
            PopupName = "CustomPopupDualButton",
            CustomPopupData = new()
            {
                Title = "Save animations",
                Description = "Are you sure?",
                PrimaryText = "Confirm",
                SecondaryText = "Go back",
            },
            OnPrimaryButtonClicked = SaveMiscDataConfirmed,
        }));
    }

    public void SaveMiscDataConfirmed()
    {
        var data = Merge();
        UploadMiscData(data,
            isSaved => host.Notify(new DebugPopupEventArgument(isSaved ? "Animations saved successfully" : "Failed to save animations")));
    }

    /// <summary>Returns the misc data with the edited animations. Steps that are not in the timeline keep their data.</summary>
    private MiscDataSubmodel Merge()
    {
        var data = subModel.MiscData!;
        var edited = timeline.Steps.Where(static step => step.MiscData is not null).DistinctBy(static step => step.Name)
            .ToDictionary(static step => step.Name ?? "");
        foreach (var step in data.BuildingInstructions.SelectMany(static instruction => instruction.Paths)
            .SelectMany(static path => path.Steps))
            if (edited.TryGetValue(step.Id ?? "", out var shown))
                step.BrickAnimationData = [.. shown.SceneBrickAnimationData.Select(static one =>
                    new BrickAnimationData
                    {
                        AnimationDirection = one.AnimationDirection,
                        BrickId = one.Brick.Brick.PersistentId,
                        Distance = one.Distance,
                    })];
        return data;
    }

    /// <summary>Uploads the data. Only the protected environment accepts them, so that published instructions are not changed.</summary>
    private void UploadMiscData(MiscDataSubmodel data, Action<bool> result)
    {
        if (!assets.IsOnProtectedEnvironment)
        {
            ZEKOLogger.LogError(ZORVPlatformLogCategories.Generic, "Cannot upload misc data on non-protected environment!");
            result(false);
            return;
        }
        RequestOperator.Instance.ScheduleSingle(assets.MiscPostDataAsset(setId, subModel.VxId, subModel.Revision, data), (status, _) =>
        {
            if (status != EntityStatus.Complete)
                ZEKOLogger.LogError(ZORVPlatformLogCategories.Generic, $"Failed to upload misc data! {status}");
            result(status == EntityStatus.Complete);
        }, 1);
    }
}
