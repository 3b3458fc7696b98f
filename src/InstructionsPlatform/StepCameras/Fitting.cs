using System.Numerics;

namespace InstructionsPlatform.StepCameras;

/// <summary>A box that a camera must show, given by two opposite corners.</summary>
public sealed class Fitting(Vector3 min, Vector3 max)
{
    public Vector3 Min => min;
    public Vector3 Max => max;
}
