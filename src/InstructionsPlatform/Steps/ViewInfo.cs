using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;
using InstructionsLibrary.Instructions;
using ModelToolkit.Model;

namespace InstructionsPlatform.Steps;

public enum ViewType { Main, StartImage, RealSize, Extra, EndOnHigh }

/// <summary>A view of the model: the camera, the explosions, and the visibility of the bricks.</summary>
public abstract class ViewInfo
{
    public string? PersistentId { get; set; }
    public string? Name { get; set; }
    public ViewType Type { get; init; }

    /// <summary>The camera defined in the file, and the boxes that the step's camera can show.</summary>
    public CameraInfo? Camera { get; set; }
    public CameraFittings? CameraFittings { get; set; }
    public Transformation ModelTransformation { get; set; }
    public FunctionArrows? FunctionArrows { get; set; }
    public IReadOnlyList<Explode> Explosions { get; set; } = [];

    /// <summary>The step's cameras: the first leaves room for the panels, the second is used while they are hidden.</summary>
    public StepCameraData? CameraData { get; set; }
    public StepCameraData? EnlargedCameraData { get; set; }

    /// <summary>The visible bricks, the hidden ones, and those that are drawn as ghosts.</summary>
    public List<SceneBrick> ActiveBricks { get; set; } = [];
    public List<SceneBrick> InactiveBricks { get; set; } = [];
    public List<SceneBrick> GhostableBricks { get; set; } = [];
}

/// <summary>A view that is defined in the file.</summary>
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

    /// <summary>Applies the visibility in the sub-build, and then the changes that the file defines for this view.</summary>
    /// <exception cref="KeyNotFoundException">
    /// The file refers to a brick that does not exist in the scene. The lists are not changed then.
    /// </exception>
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

/// <summary>A view that is generated at run time.</summary>
public sealed class CustomViewInfo : ViewInfo
{
    public CustomViewInfo(IEnumerable<SceneBrick>? activeBricks = null, IEnumerable<SceneBrick>? inactiveBricks = null,
        IEnumerable<SceneBrick>? ghostableBricks = null, IEnumerable<Explode>? explosions = null)
    {
        (ActiveBricks, InactiveBricks, GhostableBricks) = ([.. activeBricks ?? []], [.. inactiveBricks ?? []], [.. ghostableBricks ?? []]);
        Explosions = [.. explosions ?? []];
    }
}

/// <summary>The boxes that a view's camera can show.</summary>
/// <param name="InBricks">The box around the new bricks of the step.</param>
/// <param name="CameraRange">The box for a range of steps; zero if the file defines none.</param>
/// <param name="Preferred">The box that the file recommends.</param>
public sealed record CameraFittings(Box InBricks, Box VisibleElements, Box SubBuildElements, Box CameraRange, Box Preferred);

/// <summary>The arrows that show how parts of the model move.</summary>
public sealed record FunctionArrows(
    IReadOnlyList<StraightFunctionArrow> Straight, IReadOnlyList<ArcFunctionArrow> Arc, IReadOnlyList<BarrelFunctionArrow> Barrel)
{
    public List<FunctionArrow> GetAllArrows() => [.. Straight, .. Arc, .. Barrel];
}
