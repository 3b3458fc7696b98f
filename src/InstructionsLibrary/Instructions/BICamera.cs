/*
 * Stores camera settings and turns a standard type into a pose. The view generator copies type and
 * custom camera from a source setting where this one is inherited, and calls ToTransform only when
 * there is no custom camera.
 */
using System.Numerics;
using InstructionsLibrary.Geometry;

namespace InstructionsLibrary.Instructions;

/// <summary>The camera setting of a view or sub-build: a camera of the file, or a standard pose around a focus point.</summary>
public sealed class BICamera
{
    public enum Type { Inherited, Standard, StandardReverse, TokkelStandard, TokkelStandardReverse, OrthographicFront }

    public CameraInfo? CustomCamera { get; set; }
    public Type CameraType { get; set; }
    public Vector3 FocusPoint { get; set; }
    public float CameraDistance { get; set; }
    public float? ScaleFactor { get; set; }

    /// <summary>
    /// The directions have length 1, so the camera stands exactly CameraDistance from the focus
    /// point. OrthographicFront with distance 10 and focus (1, 2, 3) gives position (1, 2, 13),
    /// unrotated.
    /// </summary>
    public Transformation ToTransform()
    {
        (Vector3 Direction, Quaternion Rotation) pose = CameraType switch
        {
            Type.Standard => (new(-0.46878204f, 0.57630396f, 0.66941553f), new(-0.2883015f, -0.2866609f, -0.090909414f, 0.90908927f)),
            Type.StandardReverse => (new(0.46871194f, 0.57630396f, 0.66946465f), new(-0.28830627f, 0.28661332f, 0.09089432f, 0.9091042f)),
            Type.TokkelStandard => (new(-0.61349887f, 0.28553784f, 0.7362658f), new(-0.13566206f, -0.33684257f, -0.049112998f, 0.9304412f)),
            Type.TokkelStandardReverse => (new(0.48203456f, 0.28553784f, 0.82831806f),
                new(-0.13929792f, 0.25775388f, 0.037581548f, 0.95537776f)),
            Type.OrthographicFront => (Vector3.UnitZ, Quaternion.Identity),
            _ => default,
        };
        // A type without a pose, such as Inherited, gives the default transformation, and distance
        // and focus point are then ignored.
        return pose == default ? default : new(pose.Direction * CameraDistance + FocusPoint, pose.Rotation);
    }
}
