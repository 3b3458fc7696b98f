using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepCameras;

/// <summary>The camera of one view of a step.</summary>
public sealed class StepCameraData
{
    public Vector3 Position { get; set; }

    /// <summary>The point that it looks at.</summary>
    public Vector3 Target { get; set; }

    /// <summary>Around which it turns when the child does.</summary>
    public Vector3 RotationPoint { get; set; }
    public Quaternion Rotation { get; set; } = Quaternion.Identity;

    /// <summary>Vertical, in degrees.</summary>
    public float Fov { get; set; }
    public float FocusPointDistance { get; set; }
    public float MaxZoomOutDistance { get; set; }
    public bool Orthographic { get; set; }

    /// <summary>Half the height that an orthographic view shows.</summary>
    public float OrthographicSize { get; set; }

    /// <summary>Of a view that compares with real bricks; all zeros for others.</summary>
    public Matrix4x4 ProjectionMatrix { get; set; }

    // Real-size views alone: whether there is room for a frame, and whether the size is the real one.
    public bool Framed { get; set; }
    public bool OneToOne { get; set; }

    public required Fitting VisibleFitting { get; init; }
    public required Fitting InbricksFitting { get; init; }
    public required Fitting SubbuildFitting { get; init; }
    public required Fitting RangeFitting { get; init; }

    /// <summary>The one that it shows.</summary>
    public Fitting ActualFitting { get; set; } = null!;

    /// <summary>The way back of the view's own turn of the model.</summary>
    public Matrix4x4 Emt { get; set; } = Matrix4x4.Identity;

    /// <summary>All that the step brings.</summary>
    public IReadOnlyList<SceneBrick> InBricks { get; set; } = [];
    public bool IsExtraView { get; set; }

    /// <summary>Pixels kept free: left, bottom, right, top.</summary>
    public Vector4 Padding { get; set; }
    public Vector4 PaddingExtra { get; set; }

    /// <summary>How far behind the middle of the fitting it was to stand, below 0.</summary>
    public float ReferenceZ { get; set; }

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>Whether anybody could see the difference.</summary>
    public bool WillMove(StepCameraData other) => WillMove(other.Position, other.Rotation);
    public bool WillMove(Place place) => WillMove(place.Position, place.Rotation);

    public Fitting? GetFittingForType(FittingType? type) => type switch
    {
        FittingType.InBricks => InbricksFitting,
        FittingType.SubBuilds => SubbuildFitting,
        FittingType.Range => RangeFitting,
        FittingType.Visible => VisibleFitting,
        _ => null,
    };

    private bool WillMove(Vector3 position, Quaternion rotation) => Vector3.Distance(Position, position) > 0.0001f || !Near.Equal(Rotation, rotation);
}
