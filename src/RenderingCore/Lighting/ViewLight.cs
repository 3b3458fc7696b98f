using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using RenderingCore.FrameData;

namespace RenderingCore.Lighting;

/// <summary>
/// The lighting of bricks. All lights turn with the camera, so that the three visible faces of a brick look alike from everywhere.
/// </summary>
internal static class ViewLight
{
    /// <summary>The width of the margin that the ground's shader uses around the foot of the model.</summary>
    private const float GroundMargin = 4;

    /// <summary>The direction of the main light, relative to the camera.</summary>
    private static readonly Quaternion usual = Turn.FromAngles(30, 40, 0);

    public static Quaternion DirectionFor(CameraFrame frame) =>
        frame.ZrpCamera.MainLight is { IsGone: false } light ? light.Place.Rotation : frame.Camera.Place.Rotation * usual;

    public static void Set(CameraFrame frame)
    {
        var (place, global, model) = (frame.Camera.Place, Material.Global, frame.Model);
        var (toEye, toSun) = (-place.Forward, -Vector3.Transform(Vector3.UnitZ, DirectionFor(frame)));
        // From straight above, "near" means the lower edge of the picture.
        var near = Near.Unit((toEye - place.Up * 1e-3f) with { Y = 0 });
        Set("_ToEye", toEye);
        Set("_KeyWay", toSun);
        Set("_KeyHalf", Near.Unit(toSun + toEye));
        Set("_FillWay", Near.Unit(place.Right * 0.35f + Vector3.UnitY * 0.35f + near * 0.87f));
        Set("_StripHalf", Near.Unit(place.Right * -0.42f + near * 0.91f));
        // If there are only ghosts, the lamp affects all places equally, and nothing stands on the ground.
        var isEmpty = model.HalfSize == Vector3.Zero;
        var lamp = isEmpty ? Vector3.Zero : Near.Unit(toSun + place.Up * 0.3f) / MathF.Max(model.HalfSize.Length(), 0.1f);
        global.Set("_Lamp", new Vector4(lamp, -Vector3.Dot(lamp, model.Center)));
        global.Set("_Foot", isEmpty
            ? new Vector4(0, 0, -GroundMargin, -GroundMargin)
            : new Vector4(model.Center.X, model.Center.Z, model.HalfSize.X, model.HalfSize.Z));
        global.Set("_FootHeight", model.Center.Y - model.HalfSize.Y);
        global.Set("_Tall", model.HalfSize.Y * 2);
        global.Set("_Flat", frame.ZrpCamera.Flatness);
        global.Set("_Fine", frame.Sample is null ? 0.4f : 1);
        // No shadows until a pass has drawn them for this camera; the shadow map still belongs to the previous one.
        global.Set("_ShadowParams", Vector4.Zero);

        void Set(string name, Vector3 way) => global.Set(name, new Vector4(way, 0));
    }
}
