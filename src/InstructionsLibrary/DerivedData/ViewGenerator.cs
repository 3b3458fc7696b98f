/*
 * Works out what each view shows from its own settings and those of a source view, and stores the
 * results in the view. Generate first settles the camera, the orientation and the reference bone,
 * then builds the model matrix from the latter two, and last completes the arrows. Since it reads
 * results from the source view, views must come in order: the steps of a sub-build one after
 * another, and a step's main view before its other views.
 */
using System.Numerics;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsLibrary.Reading;

namespace InstructionsLibrary.DerivedData;

/// <summary>Gives a view the camera, orientation and colours in force. A step's main view takes them from the step before it,
/// the first step's from its sub-build, and any other view from its step's main view.</summary>
internal sealed class ViewGenerator(QbxfVersion version)
{
    /// <summary>
    /// Horizontal and in degrees, as CameraInfo expects.
    /// </summary>
    private const float StandardFieldOfView = 25.36f;

    public void Generate(View view)
    {
        var step = view.Step;
        var isMain = view.Parent == step;
        // Null for the main view of a first step, which makes the fallbacks below turn to the
        // sub-build.
        var source = !isMain ? step.View : step.LocalIndex > 0 ? step.Parent.Steps[step.LocalIndex - 1].View : null;

        view.Camera = ChooseCamera(view.BICamera, source?.BICamera ?? step.Parent.BICamera);
        view.Orientation = view.LocalOrientation ?? source?.Orientation ?? step.Parent.Orientation;
        // A missing bone alone is not enough to take over a reference: with Inherit false the view
        // keeps its empty one, and later views inherit that.
        view.OrientationReference = view.LocalOrientationReference is { ReferenceBone: null, Inherit: true }
            ? source?.OrientationReference ?? step.Parent.OrientationReference
            : view.LocalOrientationReference;
        // Needs the orientation and reference settled just above.
        view.ModelTransformation = new(Orient(view));

        foreach (var explosion in view.Explosions) CompleteArrows(explosion, step.ArrowDesign);
        foreach (var arrow in view.StraightFunctionArrows) arrow.InternalColorId ??= step.FunctionArrowColorId;
        foreach (var arrow in view.ArcFunctionArrows) arrow.InternalColorId ??= step.FunctionArrowColorId;
        foreach (var arrow in view.BarrelFunctionArrows) arrow.InternalColorId ??= step.FunctionArrowColorId;
    }

    private static CameraInfo ChooseCamera(BICamera setting, BICamera source)
    {
        // The inherited choice is written into the setting itself, so that the next view can
        // inherit it in turn. Distance, focus point and scale remain the view's own.
        if (setting is { CustomCamera: null, CameraType: BICamera.Type.Inherited })
            (setting.CameraType, setting.CustomCamera) = (source.CameraType, source.CustomCamera);
        return setting.CustomCamera ?? new CameraInfo
        {
            Name = "standard camera",
            HorizontalFieldOfView = StandardFieldOfView,
            Distance = setting.CameraDistance,
            Orthographic = setting.CameraType == BICamera.Type.OrthographicFront,
            Transformation = setting.ToTransform(),
            ScaleFactor = setting.ScaleFactor,
        };
    }

    /// <summary>
    /// Fills only what an arrow leaves open, with the same step design at every depth of nesting.
    /// </summary>
    private static void CompleteArrows(Explode explosion, Arrow.VisualDesign design)
    {
        QbxfLoader.CheckDepth();
        foreach (var part in explosion.ExplodedParts)
            foreach (var arrow in part.Arrows)
                arrow.LocalDesign.ApplyDefaults(design);
        foreach (var nested in explosion.Explosions) CompleteArrows(nested, design);
    }

    /// <summary>The model turned about its pivot and moved, and, with a reference bone, relative to where that bone is now.</summary>
    private Matrix4x4 Orient(View view)
    {
        var (pivot, angles) = (view.Orientation.Pivot, view.Orientation.Rotation);
        var orientation = Matrix4x4.CreateRotationZ(angles.Z) * Matrix4x4.CreateRotationX(angles.X) * Matrix4x4.CreateRotationY(angles.Y);
        // Makes the pivot end at itself plus the translation. With pivot (1, 0, 0), a quarter turn
        // about z and no translation, the turned pivot is (0, 1, 0), the offset is (1, -1, 0), and
        // the pivot returns to (1, 0, 0).
        orientation.Translation = view.Orientation.Translation - Vector3.Transform(pivot, orientation) + pivot;
        if (view.OrientationReference.ReferenceBone is not { } bone) return orientation;

        var pose = bone.Transformation.ToMatrix();
        if (FindHolder(view.Explosions, bone) is { } explosion)
        {
            var (rig, exploded) = PlaceInWorld(explosion);
            // Vectors multiply from the left, so this reads left to right: out of the rig pose,
            // then into the exploded one.
            pose = pose * Invert(rig) * exploded;
        }
        var back = Invert(pose);
        // Before 5.5 the whole inverse applies, translation included: with an identity
        // orientation, the bone ends at the origin.
        if (!version.IsAtLeast(5, 5)) return orientation * back;

        // The bone keeps its place; versions 5.5 and 5.6 took its place before the explosion.
        var backInPlace = back;
        if (!version.IsAtLeast(5, 7))
        {
            backInPlace.Translation += bone.Transformation.Position.Value;
            return orientation * backInPlace;
        }
        // Here the orientation acts in the bone's own axes. The bone's origin goes to zero, is
        // turned there and comes back, so it ends where it was, plus the orientation's
        // translation.
        backInPlace.Translation += pose.Translation;
        return back * orientation * pose * backInPlace;
    }

    /// <summary>
    /// Searches depth first, an explosion's own parts before its nested explosions, and returns the
    /// first match. Null means that no explosion moves the bone.
    /// </summary>
    private static Explode? FindHolder(List<Explode> explosions, Bone bone)
    {
        QbxfLoader.CheckDepth();
        foreach (var explosion in explosions)
        {
            if (explosion.ExplodedParts.Exists(exploded => exploded.Part == bone.Parent) && bone.Parent!.Shows(bone)) return explosion;
            if (FindHolder(explosion.Explosions, bone) is { } nested) return nested;
        }
        return null;
    }

    private static (Matrix4x4 Rig, Matrix4x4 Exploded) PlaceInWorld(Explode explosion)
    {
        var (rig, exploded) = (explosion.RigTransformation.ToMatrix(), explosion.ExplodedTransformation.ToMatrix());
        // Each enclosing pose goes on the right, from the inside out. An inner shift of (1, 0, 0)
        // within an outer one of (0, 2, 0) gives (1, 2, 0).
        for (var parent = explosion.Parent; parent is not null; parent = parent.Parent)
        {
            rig *= parent.RigTransformation.ToMatrix();
            exploded *= parent.ExplodedTransformation.ToMatrix();
        }
        return (rig, exploded);
    }

    private static Matrix4x4 Invert(Matrix4x4 matrix)
    {
        Matrix4x4.Invert(matrix, out var inverse);
        return inverse;
    }
}
