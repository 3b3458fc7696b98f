using System.Numerics;
using System.Xml.Linq;

namespace Sets;

/// <param name="arrows">The bricks below which an arrow shows the movement; null for none, empty for the first brick.</param>
internal sealed class Explosion(string id, string title, List<Piece> parts, Vector3 way, Piece[]? arrows)
{
    public Place? Move { get; init; }
    public List<Piece> Parts => parts;
    public List<Explosion> Nested { get; } = [];

    /// <summary>The kind of brick that is shown instead.</summary>
    public Kind? Variant { get; init; }

    /// <summary>The corners of the moved bricks.</summary>
    public IEnumerable<Vector3> Corners(Vector3 outer = default) =>
        [.. parts.SelectMany(part => part.Corners).Select(corner => (Move?.Apply(corner) ?? corner) + way + outer),
            .. Nested.SelectMany(nested => nested.Corners(outer + way))];

    public XElement Write()
    {
        var written = new XElement("Explode", new XAttribute("uuid", id), new XAttribute("name", title));
        if (Move is { } move)
            written.Add(new XAttribute("explosionPosition", Place.Text(Place.ToFile(move.Apply(Place.Middle)))),
                new XAttribute("explosionRotation", move.TurnInFile));
        else written.Add(new XAttribute("explosionPosition", Place.Text(Place.WayToFile(way))));
        written.Add(parts.Select(part => new XElement("Part", new XAttribute("partRef", part.PartName))));
        if (Variant is not null)
            written.Add(new XElement("PartVariant", new XAttribute("partRef", parts[0].PartName),
                new XAttribute("variantID", $"{Variant.Design};1")));
        foreach (var part in arrows is [] ? parts.Take(1) : arrows ?? [])
        {
            // Both tangents of an arrow point in the direction of the brick's movement, in the brick's own coordinates.
            var tangent = Place.Text(Place.WayToFile(Vector3.Transform(-Vector3.Normalize(way), Quaternion.Inverse(part.Place.Turn))));
            written.Add(new XElement("Arrow", new XAttribute("boneRef", part.BoneName), new XAttribute("headTangent", tangent),
                new XAttribute("tailTangent", tangent)));
        }
        written.Add(Nested.Select(nested => nested.Write()));
        return written;
    }
}

/// <summary>One view of the model.</summary>
internal class View(string title, string id)
{
    public string Title => title;
    public string Id => id;
    public string Element { get; init; } = "Step";
    public List<Explosion> Explosions { get; } = [];
    public List<XElement> Arrows { get; } = [];
    public List<XElement> Bricks { get; } = [];
    public List<XAttribute> Attributes { get; } = [];

    /// <summary>The corners of everything that the camera frames; null to let the other fittings decide.</summary>
    public IReadOnlyList<Vector3>? Framed { get; set; }
    public XAttribute? Camera { get; set; }
    public Quaternion? Eye { get; set; }
    public Vector3? Rotation { get; set; }

    public XElement Write(Pose pose, Bounds all, List<Piece> visible, List<Piece> added)
    {
        List<Vector3> moved = [.. Explosions.SelectMany(explosion => explosion.Corners())];
        var written = new XElement(Element, new XAttribute("uuid", id), new XAttribute("name", title),
            new XAttribute("cameraFocusPoint", Place.Text(all.Middle)), new XAttribute("cameraDistance", 40),
            new XAttribute("inBricksFitting", new Bounds(added, pose, moved).InFile),
            new XAttribute("visibleFitting", new Bounds(visible, pose, moved).InFile),
            new XAttribute("subBuildFitting", all.With(moved).InFile),
            Framed is null ? null : new XAttribute("rangeFitting", new Bounds([], pose, Framed).InFile), Camera, Attributes);
        if (Rotation is { } turn) written.Add(new XAttribute("rotation", Place.Text(turn)));
        written.Add(Explosions.Select(explosion => explosion.Write()), Bricks);
        if (Arrows.Count > 0) written.Add(new XElement("FunctionArrows", Arrows));
        return written;
    }
}

/// <summary>A window that shows the step from another side. All places are relative to the middle of the ground, in centimetres.</summary>
/// <param name="Places">The places that get a ring.</param>
internal sealed record CloserLook(Vector3 Eye, Vector3 Target, Vector2 Window, Vector3[] Places);

internal sealed class Step(string title, string id) : View(title, id)
{
    public List<Piece> Pieces { get; } = [];
    public List<SubBuild> SubBuilds { get; } = [];
    public List<View> Views { get; } = [];
    public List<string> Behaviors { get; } = [];

    /// <summary>The bag from which the step's bricks come.</summary>
    public int Bag { get; set; }

    /// <summary>Whether the step's frame is chosen already, so that it does not share one.</summary>
    public bool HasOwnFrame { get; private set; }

    /// <summary>Finished pieces that still wait beside the model.</summary>
    public HashSet<Piece> Away { get; } = [];

    /// <summary>Dashed lines, relative to the middle of the ground, in centimetres.</summary>
    public List<Vector3[]> Lines { get; } = [];
    public CloserLook? CloserLook { get; set; }

    /// <summary>Whether the set's film is shown before the step.</summary>
    public bool HasFilm { get; set; }

    public void Frame(string fitting)
    {
        HasOwnFrame = true;
        Attributes.Add(new("preferredFitting", fitting));
    }

    public void Frame(IEnumerable<Piece> pieces)
    {
        HasOwnFrame = true;
        Framed = [.. pieces.SelectMany(piece => piece.Corners)];
    }

    public IEnumerable<Piece> AllPieces =>
        [.. SubBuilds.SelectMany(built => built.AllPieces), .. Pieces,
            .. SubBuilds.SelectMany(built => built.Copies).SelectMany(copy => copy.SubBuild.AllPieces)];
}
