using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using ModelToolkit.Model;

namespace InstructionsPlatform.Steps;

/// <summary>The camera of one view of a step.</summary>
public sealed class StepCameraData
{
    public Vector3 Position { get; set; }

    /// <summary>The point that the camera looks at.</summary>
    public Vector3 Target { get; set; }

    /// <summary>The point about which the camera turns when the user rotates the model.</summary>
    public Vector3 RotationPoint { get; set; }
    public Quaternion Rotation { get; set; } = Quaternion.Identity;

    /// <summary>The vertical field of view in degrees.</summary>
    public float Fov { get; set; }
    public float FocusPointDistance { get; set; }
    public float MaxZoomOutDistance { get; set; }
    public bool Orthographic { get; set; }

    /// <summary>Half the height of an orthographic view.</summary>
    public float OrthographicSize { get; set; }

    /// <summary>The projection for a comparison with real bricks; zero for all other views.</summary>
    public Matrix4x4 ProjectionMatrix { get; set; }

    // For views in real size only: whether there is room for a frame, and whether the scale is the real one.
    public bool Framed { get; set; }
    public bool OneToOne { get; set; }

    public required Fitting VisibleFitting { get; init; }
    public required Fitting InbricksFitting { get; init; }
    public required Fitting SubbuildFitting { get; init; }
    public required Fitting RangeFitting { get; init; }

    /// <summary>The box that the camera shows.</summary>
    public Fitting ActualFitting { get; set; } = null!;

    /// <summary>The inverse of the view's model rotation.</summary>
    public Matrix4x4 Emt { get; set; } = Matrix4x4.Identity;

    /// <summary>All new bricks of the step.</summary>
    public IReadOnlyList<SceneBrick> InBricks { get; set; } = [];
    public bool IsExtraView { get; set; }

    /// <summary>The padding to keep free in pixels: left, bottom, right, top.</summary>
    public Vector4 Padding { get; set; }
    public Vector4 PaddingExtra { get; set; }

    /// <summary>The wanted z coordinate relative to the middle of the box; it is negative.</summary>
    public float ReferenceZ { get; set; }

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    /// <summary>Whether the difference between the two cameras is visible.</summary>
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

    private bool WillMove(Vector3 position, Quaternion rotation) =>
        Vector3.Distance(Position, position) > 0.0001f || !Near.Equal(Rotation, rotation);
}
