using InstructionsPlatform.Agents;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Moments;

/// <summary>Shows the variants in which a step can be built.</summary>
public interface IBasicCustomizationControl : IControl, IShowHideControl
{
    void Prepare(BiStep incomingBiStep);
    void Setup(BiStep contextToBiStep, ViewInfo currentViewInfo);
    void SetCustomization(FranchiseData franchiseData);
}

public sealed record BasicCustomizationOptions(IImageService? ImageService, (int Width, int Height) PreviewImageResolution,
    FranchiseData FranchiseData);

/// <summary>The builder has chosen another variant of the step.</summary>
public sealed class ViewChangeEventArgument : EventArgument
{
    public ViewInfo? SelectedViewInfo { get; init; }
}

public sealed class BasicCustomizationOptionsVisibilityChanged : EventArgument
{
    public bool IsOptionsVisible { get; init; }
}
