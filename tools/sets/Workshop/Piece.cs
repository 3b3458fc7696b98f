/*
 * Holds one brick at its place in the model, measures it and writes it as XML. Its id must be
 * unique, since the names by which other elements refer to it derive from it. Corners is the basis
 * of Outline, ExtentOf and the boxes of Bounds. Write looks up materials, so Kind.Read has to come
 * first.
 */
using System.Numerics;
using System.Xml.Linq;

namespace Sets;

internal sealed class Piece(int id, Kind kind, int[] colours, Place place, int bag)
{
    public string? Image { get; init; }

    /// <summary>The printed pictures by surface.</summary>
    public Dictionary<string, string> Prints { get; init; } = [];

    /// <summary>The places of the brick's bones: several for a flexible part, one for all others.</summary>
    public IReadOnlyList<Place> Bones { get; init; } = [place];

    /// <summary>
    /// Must be set together with Image, because Write reads its PartName.
    /// </summary>
    public Piece? Below { get; init; }
    public string Name => $"brick-{id}";
    public string PartName => $"part-{id}";
    public string BoneName => $"bone-{id}";
    public int Bag => bag;
    public Kind Kind => kind;
    public IReadOnlyList<int> Colours => colours;
    public Place Place => place;

    /// <summary>
    /// Each bone is taken out of the old place and put into the new one, so a rope keeps its shape.
    /// The Prints dictionary is shared, so a later print shows on both.
    /// </summary>
    public Piece Copy(int newId, Place newPlace) => new(newId, kind, colours, newPlace, bag)
    {
        Image = Image, Below = Below, Prints = Prints, Bones = [.. Bones.Select(bone => newPlace.Of(place.Inverse).Of(bone))],
    };

    /// <summary>
    /// The middle of a side, with the upper edge of a label up, relative to the brick's origin. For a turned brick, the side that
    /// is nearest.
    /// </summary>
    public Place MiddleOf(int side)
    {
        var ownSide = Place.Outwards(side);
        ownSide = Vector3.Transform(ownSide, Quaternion.Inverse(place.Turn));
        // Snaps to one axis, so a label lies flat on a twisted brick too; a tie goes to Z.
        ownSide = MathF.Abs(ownSide.X) > MathF.Abs(ownSide.Z) ? new(MathF.Sign(ownSide.X), 0, 0) : new(0, 0, MathF.Sign(ownSide.Z));
        // For width 2, 3 plates and ownSide (1, 0, 0), this is one stud along x and 1.5 plates up,
        // turned 90 degrees.
        return new(ownSide * new Vector3(kind.Width, 0, kind.Depth) * Place.Stud / 2 + new Vector3(0, kind.Plates * Place.Plate / 2, 0),
            Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.Atan2(ownSide.X, ownSide.Z)));
    }

    public IEnumerable<Vector3> Corners
    {
        get
        {
            // Bit 0 of i chooses x, bit 1 the height and bit 2 z, around the middle of the
            // underside. Outline relies on this order: 6 and 7 are the upper corners at greater z.
            for (var i = 0; i < 8; i++)
                yield return place.Position
                    + Vector3.Transform(new Vector3(((i & 1) - 0.5f) * kind.Width * Place.Stud, (i >> 1 & 1) * kind.Plates * Place.Plate,
                        ((i >> 2) - 0.5f) * kind.Depth * Place.Stud), place.Turn);
        }
    }

    /// <summary>The corners without those at the upper front edge of a slope, where nothing is.</summary>
    public IEnumerable<Vector3> Outline => kind.Shape == "slope" ? Corners.Take(6) : Corners;

    /// <summary>The extent of another brick in the coordinates of this one.</summary>
    public (Vector3 Low, Vector3 High) ExtentOf(Piece other)
    {
        // The extent follows this brick's axes, so a brick turned by 45 degrees gets a larger one
        // than its size.
        var corners = other.Corners.Select(place.Inverse.Apply).ToList();
        return (corners.Aggregate(Vector3.Min), corners.Aggregate(Vector3.Max));
    }

    public XElement Reference(string element) => new(element, new XAttribute("brickRef", Name));

    public XElement Write(string sheet)
    {
        var design = new XAttribute("designID", $"{kind.Design};1");
        var part = new XElement("Part", new XAttribute("uuid", PartName), design);
        if (Image is null)
            part.Add(new XAttribute("materials", string.Join(',', colours.Select(colour => $"{colour}:{Kind.Material(colour)}"))));
        else
            part.Add(new XAttribute("partType", "Sticker"), new XAttribute("stickerSheetId", $"{sheet};1"),
                new XAttribute("decoration", $"{Image}:Front"),
                new XElement("Sticker", new XAttribute("anchor", "0,0"), new XAttribute("stuckToPartRef", Below!.PartName)));
        // XElement refuses a second attribute of the same name, so a sticker must have neither
        // Prints nor several bones.
        if (Prints.Count > 0)
            part.Add(new XAttribute("decoration", string.Join(',', Prints.Select(print => $"{print.Value}:{print.Key}"))));
        if (Bones.Count > 1) part.Add(new XAttribute("partType", "Flex"));
        part.Add(Bones.Select((bone, i) => new XElement("Bone", new XAttribute("uuid", i == 0 ? BoneName : $"{BoneName}-{i}"),
            new XAttribute("position", bone.PositionInFile),
            bone.IsStraight ? null : new XAttribute("rotation", bone.TurnInFile))));
        // Design 3001 in colour 1 gives 300101; a sticker appends the last character of Image,
        // which must not be empty.
        var item = Image is null ? $"{kind.Design}{colours[0]:00}" : $"{kind.Design}{Image[^1]}";
        return new("Brick", new XAttribute("uuid", Name), design, new XAttribute("itemNos", item),
            Prints.Count > 0 ? new XAttribute("decorationBriefId", $"{sheet};1") : null, part);
    }
}

