using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;
using InstructionsLibrary.Views;
using InstructionsPlatform.StepCameras;
using ModelToolkit.Model;

namespace InstructionsPlatform.Timeline;

public enum ViewType { Main, StartImage, RealSize, Extra, EndOnHigh }

/// <summary>One picture of the model: the camera, what is taken apart, and which bricks are there.</summary>
public abstract class ViewInfo
{
    public string? PersistentId { get; set; }
    public string? Name { get; set; }
    public ViewType Type { get; init; }

    /// <summary>The file's camera and the boxes that the step's camera may fit.</summary>
    public CameraInfo? Camera { get; set; }
    public CameraFittings? CameraFittings { get; set; }
    public Transformation ModelTransformation { get; set; }
    public FunctionArrows? FunctionArrows { get; set; }
    public IReadOnlyList<Explode> Explosions { get; set; } = [];

    /// <summary>The step's camera with room for the panels around, and without, for when they are away.</summary>
    public StepCameraData? CameraData { get; set; }
    public StepCameraData? EnlargedCameraData { get; set; }

    /// <summary>Shown as they are, not at all, and as ghosts.</summary>
    public List<SceneBrick> ActiveBricks { get; set; } = [];
    public List<SceneBrick> InactiveBricks { get; set; } = [];
    public List<SceneBrick> GhostableBricks { get; set; } = [];
}

/// <summary>A view of the file.</summary>
public sealed class BiViewInfo : ViewInfo
{
    private readonly View view;

    public BiViewInfo(View view, ViewType viewType)
    {
        this.view = view;
        Type = viewType;
        PersistentId = Name = view.PersistentId;
        (Explosions, ModelTransformation, Camera) = (view.Explosions, view.ModelTransformation, view.Camera);
        CameraFittings = new(view.InBricksCameraFitting, view.VisibleElementsCameraFitting, view.SubBuildElementsCameraFitting,
            view.CameraRangeFitting, view.PreferredFitting);
        FunctionArrows = new(view.StraightFunctionArrows, view.ArcFunctionArrows, view.BarrelFunctionArrows);
    }

    /// <summary>Takes over the state of the sub-build, and then what the file changes for this view alone.</summary>
    /// <exception cref="KeyNotFoundException">The file names a brick that the scene has not; nothing is changed then.</exception>
    public void SetBricksState(IEnumerable<SceneBrick> subBuildActiveBricks, IEnumerable<SceneBrick> subBuildInactiveBricks,
        IReadOnlyDictionary<Brick, SceneBrick> bricksMap)
    {
        List<SceneBrick> active = [.. subBuildActiveBricks], inactive = [.. subBuildInactiveBricks], ghostable = [];
        foreach (var added in view.AddedBricks ?? []) Move(bricksMap[added.Brick], active, inactive, ghostable);
        foreach (var removed in view.RemovedBricks ?? []) Move(bricksMap[removed.Brick], inactive, active, ghostable);
        foreach (var ghosted in view.GhostedBricks ?? []) Move(bricksMap[ghosted.Brick], ghostable, active, inactive);
        (ActiveBricks, InactiveBricks, GhostableBricks) = (active, inactive, ghostable);
    }

    private static void Move(SceneBrick brick, List<SceneBrick> to, List<SceneBrick> from, List<SceneBrick> orFrom)
    {
        to.Add(brick);
        from.Remove(brick);
        orFrom.Remove(brick);
    }
}

/// <summary>A view made while the program runs.</summary>
public sealed class CustomViewInfo : ViewInfo
{
    public CustomViewInfo(IEnumerable<SceneBrick>? activeBricks = null, IEnumerable<SceneBrick>? inactiveBricks = null,
        IEnumerable<SceneBrick>? ghostableBricks = null, IEnumerable<Explode>? explosions = null)
    {
        (ActiveBricks, InactiveBricks, GhostableBricks) = ([.. activeBricks ?? []], [.. inactiveBricks ?? []], [.. ghostableBricks ?? []]);
        Explosions = [.. explosions ?? []];
    }
}

/// <summary>The boxes that a view's camera may fit.</summary>
/// <param name="InBricks">Of what the step brings.</param>
/// <param name="CameraRange">Zero where the file gives none.</param>
/// <param name="Preferred">The one of them that the file prefers.</param>
public sealed record CameraFittings(Box InBricks, Box VisibleElements, Box SubBuildElements, Box CameraRange, Box Preferred);

/// <summary>The arrows that show how something moves.</summary>
public sealed record FunctionArrows(
    IReadOnlyList<StraightFunctionArrow> Straight, IReadOnlyList<ArcFunctionArrow> Arc, IReadOnlyList<BarrelFunctionArrow> Barrel)
{
    public List<FunctionArrow> GetAllArrows() => [.. Straight, .. Arc, .. Barrel];
}
