using System.Numerics;

namespace InstructionsPlatform.StepCameras;

/// <summary>The camera of one view of a step.</summary>
public sealed class StepCameraData
{
    public Vector3 Position { get; set; }

    /// <summary>The point that it looks at.</summary>
    public Vector3 Target { get; set; }
    public Quaternion Rotation { get; set; } = Quaternion.Identity;

    /// <summary>Vertical, in degrees.</summary>
    public float Fov { get; set; }
}
