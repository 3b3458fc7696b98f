/*
 * Builds the collision volumes of a part from its XML description. CreateCollisionVolumes hangs
 * one "CollisionPart" object under the target and gives each volume a child object there, which it
 * places itself. AddBox and AddTube then turn that child and add its shapes, while balls are
 * finished on the spot. All numbers come through Read.
 */
using System.Globalization;
using System.Numerics;
using System.Xml;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using Foundation.Logging;
using Foundation.Text;

namespace ModelToolkit.Model;

// The volumes that rays hit.
public sealed partial class ScenePartGeometry
{
    /// <summary>Adds the boxes, balls and tubes that the part's description names. Its x axis points the other way.</summary>
    /// <param name="tolerance">Not used.</param>
    public static void CreateCollisionVolumes(Place target, string? metaXml, float tolerance)
    {
        // Without a description the target gets no "CollisionPart" at all.
        if (string.IsNullOrEmpty(metaXml))
        {
            ZEKOLogger.LogInfo(LogName, $"Meta XML not found for part ID '{target.Object.Name}'");
            return;
        }
        var parent = new SceneObject("CollisionPart", target.Object);
        var document = metaXml.GetXmlDocument();
        // The index counts elements of other names too: Box, Other, Sphere give BoxCollider0 and
        // SphereCollider2.
        foreach (var (i, volume) in Volumes("ZEKOPrimitive/Collision/*").Index())
        {
            if (volume.Name == "Box") AddBox(Make($"BoxCollider{i}", volume), volume);
            else if (volume.Name == "Sphere")
            {
                var ball = Make($"SphereCollider{i}", volume);
                // The scale is the diameter: radius 0.4 gives 0.8 on each axis.
                ball.Place.LocalScale = new(2 * Read(volume, "radius"));
                ball.Add<BallShape>();
            }
        }
        foreach (var (i, volume) in Volumes("ZEKOPrimitive/CollisionAdd/Tube")
            .Index()) AddTube(Make($"BoolTubeCollider_{i}", volume), volume);

        IEnumerable<XmlElement> Volumes(string path) => document.SelectNodes(path)!.OfType<XmlElement>();

        SceneObject Make(string name, XmlElement volume)
        {
            var made = new SceneObject(name, parent);
            made.Place.LocalPosition = new(-Read(volume, "tx"), Read(volume, "ty"), Read(volume, "tz"));
            return made;
        }
    }

    private static void AddBox(SceneObject box, XmlElement volume)
    {
        var angles = Turn.ToAngles(Turn.About(new(Read(volume, "ax"), Read(volume, "ay"), Read(volume, "az")), Read(volume, "angle")));
        // Mirrors the turn to fit the flipped x axis. A Y angle of 30 becomes -210, which is the
        // same as 150.
        box.Place.LocalAngles = new(-angles.X, -180 - angles.Y, angles.Z);
        box.Place.LocalScale = 2 * new Vector3(Read(volume, "sX"), Read(volume, "sY"), Read(volume, "sZ"));
        box.Add<BoxShape>();
    }

    /// <summary>Four walls around the opening.</summary>
    private static void AddTube(SceneObject tube, XmlElement volume)
    {
        tube.Place.LocalRotation = Turn.About(new(-Read(volume, "ax"), Read(volume, "ay"), Read(volume, "az")), Read(volume, "angle"));
        var (inner, length) = (Read(volume, "innerRadius"), 2 * Read(volume, "length"));
        // Half the thickness of a wall. Inner radius 0.24 and outer 0.32 give 0.04, so each wall
        // is 0.08 thick with its centre 0.28 from the axis.
        var half = (Read(volume, "outerRadius") - inner) / 2;
        foreach (var side in (ReadOnlySpan<Vector3>)[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitY, -Vector3.UnitY])
        {
            // The thin side lies along the axis on which the wall is moved out; the width spans
            // the opening.
            var size = side.X != 0 ? new Vector3(2 * half, 2 * inner, length) : new(2 * inner, 2 * half, length);
            tube.Add<BoxShape>(shape => (shape.Center, shape.Size) = (side * (inner + half), size));
        }
    }

    /// <summary>
    /// A missing attribute reads as "", on which Parse throws a FormatException. The invariant
    /// culture keeps "0.5" the same under every system language.
    /// </summary>
    private static float Read(XmlElement volume, string name) => float.Parse(volume.GetAttribute(name), CultureInfo.InvariantCulture);
}
