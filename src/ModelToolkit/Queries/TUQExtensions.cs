using System.Numerics;
using Engine.Maths;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Geometry;

namespace ModelToolkit.Queries;

/// <summary>Places and small values of the instructions, as the scene needs them.</summary>
public static class TUQExtensions
{
    /// <summary>Without a change of axes.</summary>
    public static Vector3 ToPlovoVector3(this Vector3 vector) => vector;

    /// <summary>Without a change of axes.</summary>
    public static Quaternion ToPlovoQuaternion(this Quaternion quaternion) => quaternion;

    /// <summary>From the model's space into the scene's.</summary>
    public static Matrix4x4 ToTRSMatrix4x4(this Transformation transformation) =>
        Matrix4x4.CreateFromQuaternion(transformation.Rotation.PlovoValue) with { Translation = transformation.Position.PlovoValue };
}

public static class IdentifierExtension
{
    public static int CompareTo(this Identifier a, Identifier b) =>
        a.Id != b.Id ? a.Id.CompareTo(b.Id) : string.CompareOrdinal(a.Revision, b.Revision);
}

public static class SurfaceDescriptionExtension
{
    public static int CompareTo(this SurfaceDescription a, SurfaceDescription b) => a.ColorId.CompareTo(b.ColorId);
}

public static class PartExtensions
{
    private const float Turned = 0.01f, Moved = 1e-6f;

    public static bool IsSticker(this Part part) => part.PartType == Part.Type.Sticker;
    public static bool IsFlex(this Part part) => part.PartType == Part.Type.Flex;
    public static bool IsVariant(this Part part) => part.Variant is not null;

    /// <summary>Whether the part stands anywhere but unturned at the origin.</summary>
    public static bool HasTransformation(this Part part)
    {
        var place = part.Bones[0].Transformation;
        return Turn.ToAngles(place.Rotation.PlovoValue).LengthSquared() > Turned || place.Position.Value.LengthSquared() > Moved;
    }
}
