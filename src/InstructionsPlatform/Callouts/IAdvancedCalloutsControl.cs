using InstructionsPlatform.Agents;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Callouts;

/// <summary>Shows a window with a close view of one point of the step, and marks on the model.</summary>
public interface IAdvancedCalloutsControl : IControl, IShowHideControl
{
    /// <summary>Takes the window's picture of the scene in its present state.</summary>
    void Setup(ZRPCamera camera, AdvCalloutsStep? data);
    void SetCustomization(FranchiseData franchiseData);
    void Open();
    void Close();

    /// <summary>Returns which bricks the step itself shows, and which ones the window shows.</summary>
    (AdvancedCalloutsVisibilityOverride Main, AdvancedCalloutsVisibilityOverride Widget) ExtractVisibilityOverrides(BiStep sourceStep,
        AdvCalloutsStep callouts);
    void CreateFocusAreas(AdvCalloutsStep data, FocusAreaProcessMode mode);
    void ClearFocusAreas();
}

public enum FocusAreaProcessMode
{
    /// <summary>The step itself.</summary>
    Main,

    /// <summary>The picture in the window.</summary>
    Widget,
}

public readonly record struct AdvancedCalloutsVisibilityOverride(IReadOnlyList<SceneBrick> ActiveBricks,
    IReadOnlyList<SceneBrick> InactiveBricks, IReadOnlyList<SceneBrick> GhostableBricks);

public sealed record AdvancedCalloutsOptions(IImageService? ImageService, FranchiseData FranchiseData);
