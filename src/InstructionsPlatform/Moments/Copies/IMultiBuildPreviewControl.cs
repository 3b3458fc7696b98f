/*
 * Defines how a caller drives the bar of copies: the step handlers decide themselves whether the
 * bar appears, while the other methods set its data, progress, grid and padding directly.
 */
using InstructionsPlatform.Agents;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Moments.Copies;

/// <summary>Shows the progress of a sub-build that is built several times.</summary>
public interface IMultiBuildPreviewControl : IControl, IShowHideControl
{
    void HandleTransitionStart(BiStep toStep, bool isInstant);
    void HandleTransitionEnd(BiStep toStep, bool isInstant);
    void SetData(SubBuildInfo multiBuild);
    /// <summary>
    /// The index counts from zero, and the callback may be null. A duration of zero applies the
    /// change at once.
    /// </summary>
    void SetMultiBuildIndex(int multiBuildIndex, float duration, Action? onComplete);
    void Complete(float duration, Action? onComplete);
    void ShowGrid(float duration, Action? onComplete);
    void HideGrid(float duration, Action? onComplete);
    void UseEnlargedPadding(bool useEnlargedPadding);
    void GoToOverviewStep();
    void HandleMultiBuildPreviewWidget(BiStep toStep, bool isInstant);
    void CloseMultiBuildPreview(BiStep toStep);
}

public sealed record CreateMultiBuildPreviewOptions(IImageService? ImageService, FranchiseData FranchiseData);

/// <summary>
/// Sent to the parent when the tick in the bar is tapped; it carries no data.
/// </summary>
public sealed class GoToMultiBuildOverviewEventArgument : EventArgument;
