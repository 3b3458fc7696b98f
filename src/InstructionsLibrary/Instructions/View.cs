using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Instructions;

/// <summary>How one picture of the model is set up.</summary>
public sealed class View(Step step, object parent)
{
    /// <summary>The step whose state is shown.</summary>
    public Step Step { get; set; } = step;

    /// <summary>The step itself for its main view, else the extra, real-size, end-on-high or start-image view that holds this.</summary>
    public object Parent { get; set; } = parent;

    public string? PersistentId { get; set; }
    public List<Explode> Explosions { get; set; } = [];

    // The file's own settings.
    public BICamera BICamera { get; set; } = null!;
    public BIOrientation? LocalOrientation { get; set; }
    public BIOrientationReference LocalOrientationReference { get; set; } = new(inherit: true);
    public Box InBricksCameraFitting { get; set; }
    public Box VisibleElementsCameraFitting { get; set; }
    public Box SubBuildElementsCameraFitting { get; set; }
    public Box? InternalCameraRangeFitting { get; set; }
    public Box CameraRangeFitting => InternalCameraRangeFitting ?? default;

    // In force after inheritance.
    public CameraInfo Camera { get; set; } = null!;
    public Transformation ModelTransformation { get; set; }
    public BIOrientation Orientation { get; set; } = null!;
    public BIOrientationReference OrientationReference { get; set; } = null!;
    public Box PreferredFitting { get; set; }

    // Unset in files older than 5.14, which cannot say them.
    public List<AddedViewBrick>? AddedBricks { get; set; }
    public List<RemovedViewBrick>? RemovedBricks { get; set; }
    public List<GhostedViewBrick>? GhostedBricks { get; set; }

    public List<StraightFunctionArrow> StraightFunctionArrows { get; set; } = [];
    public List<ArcFunctionArrow> ArcFunctionArrows { get; set; } = [];
    public List<BarrelFunctionArrow> BarrelFunctionArrows { get; set; } = [];
}

public sealed class AddedViewBrick
{
    public Brick Brick { get; set; } = null!;
}

public sealed class RemovedViewBrick
{
    public Brick Brick { get; set; } = null!;
}

public sealed class GhostedViewBrick
{
    public Brick Brick { get; set; } = null!;
    public float Opacity { get; set; }
}

/// <summary>Which of a view's boxes the step's camera fits.</summary>
public enum PreferredFitting { inBrick, visible, subBuild }
