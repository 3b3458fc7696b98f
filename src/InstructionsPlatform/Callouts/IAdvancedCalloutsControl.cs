using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Callouts;

/// <summary>A close look at one place of the step, and marks where to look.</summary>
public interface IAdvancedCalloutsControl : IControl, IShowHideControl
{
    /// <summary>Takes the window's picture of the scene as it stands.</summary>
    void Setup(ZRPCamera camera, AdvCalloutsStep? data);
    void SetCustomization(FranchiseData franchiseData);
    void Open();
    void Close();

    /// <summary>Which bricks the step itself shows, and which the window.</summary>
    (AdvancedCalloutsVisibilityOverride Main, AdvancedCalloutsVisibilityOverride Widget) ExtractVisibilityOverrides(BiStep sourceStep, AdvCalloutsStep callouts);
    void CreateFocusAreas(AdvCalloutsStep data, FocusAreaProcessMode mode);
    void ClearFocusAreas();
}

public enum FocusAreaProcessMode
{
    /// <summary>In the step.</summary>
    Main,

    /// <summary>In the window's picture.</summary>
    Widget,
}

public readonly record struct AdvancedCalloutsVisibilityOverride(IReadOnlyList<SceneBrick> ActiveBricks, IReadOnlyList<SceneBrick> InactiveBricks, IReadOnlyList<SceneBrick> GhostableBricks);

public sealed record AdvancedCalloutsOptions(IImageService? ImageService, FranchiseData FranchiseData);
