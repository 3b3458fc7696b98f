/*
 * Packs geometry, pictures and descriptions into zip files named as asset bundles, and saves
 * shared knobs, tubes and their surface pictures as loose files. WriteBricks goes through all
 * kinds and takes their surfaces from BrickShapes; WritePrints and WriteStickers handle what one
 * set adds. They pass their bundles to Write, which fixes the entries' time, since the current
 * time would change the bytes on each run.
 */
using System.Globalization;
using System.IO.Compression;
using System.Numerics;
using System.Text;
using System.Text.Json;
using Sets.Pictures;

namespace Sets.Bundles;

/// <summary>
/// Writes the files in which geometry and pictures are delivered. Equal contents always give equal bytes, so that the checksum can
/// serve as the version.
/// </summary>
internal static class BundleFiles
{
    /// <summary>
    /// Ends the name of each bundle, so a change renames them all.
    /// </summary>
    public const string Revision = "1";
    private static readonly DateTimeOffset always = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);

    public static void WriteBricks(string content)
    {
        foreach (var kind in Kind.All)
        {
            var geometry = new Geometry(Text(kind.Design));
            var shapes = new BrickShapes(kind);
            var surfaces = shapes.Surfaces();
            var shell = geometry.Add(geometry.Root, "Shell", surfaces[0]);
            // Start and step must match the bones in BrickShapes.RopeShape, or the cord would bend
            // in the wrong places.
            if (kind.Shape == "rope")
                geometry.AddSkeleton(shell, Rope.Bones, new(Rope.Length / 2, 0, 0), new(-Rope.Length / (Rope.Bones - 1), 0, 0));
            if (surfaces.Count > 1)
            {
                var others = geometry.Root.CreateNode("ColourChangeSurfaces");
                // Starts at 1, as the first surface is already the shell; the names therefore
                // count from 1 too.
                for (var i = 1; i < surfaces.Count; i++) geometry.Add(others, $"Exp_ColorChange_{i}", surfaces[i]);
            }
            if (kind.Prints.Length > 0)
            {
                var prints = geometry.Root.CreateNode("DecorationSurfaces");
                foreach (var (name, shape) in shapes.Prints()) geometry.Add(prints, name, shape);
            }
            // The bundle holds just the names and places of knobs and tubes; their shapes are the
            // common parts written after the loop.
            geometry.AddPlaces("Knobs", "knob", shapes.Knobs());
            geometry.AddPlaces("Tubes", kind.Plates == 1 ? "platetube" : "tube", shapes.Tubes());
            Write(content, "BrickGeometryAsset", Text(kind.Design), [
                ($"objects/{kind.Design}.glb", geometry.Write()),
                ($"text/{kind.Design}.xml", Encoding.UTF8.GetBytes(Collision(kind))),
                ("text/partinfo.json", JsonSerializer.SerializeToUtf8Bytes(new
                {
                    ItemId = Text(kind.Design),
                    Name = kind.Name,
                    Item = Text(kind.Design),
                    IsFoil = kind.IsFoil ? "true" : "",
                })),
                .. kind.Shape == "rope" ? [("textures/shell.png", FineSurfaces.Rope())] : Array.Empty<(string, byte[])>(),
            ]);
        }
        foreach (var name in (string[])["Knobs_N_L", "TubesPins_N_L"])
            SetFolder.Save(Path.Combine(content, "NormalMaps", name + ".png"), FineSurfaces.KnobAndTube());
        foreach (var (name, shape) in new[] { ("knob", BrickShapes.Knob()), ("tube", BrickShapes.Tube(3)),
            ("platetube", BrickShapes.Tube(1)) })
            foreach (var ending in (string[])["", "_T"]) // transparent bricks use a variant of their own
            {
                var geometry = new Geometry(name);
                geometry.Add(geometry.Root, "Shell", shape);
                SetFolder.Save(Path.Combine(content, "CommonParts", name + ending + ".glb"), geometry.Write());
            }
    }

    /// <summary>Writes the pictures that are printed on a set's bricks.</summary>
    public static void WritePrints(string content, BuildingSet set)
    {
        // Sorting and removing duplicates make the bundle independent of the order of the pieces
        // and of how often a print occurs.
        var prints = set.AllPieces.SelectMany(piece => piece.Prints.Values).Distinct().Order().ToList();
        if (prints.Count > 0) Write(content, "DecorationAsset", set.Sheet, [.. prints.Select(Picture)]);
    }

    /// <summary>Writes the stickers of a set: their pictures, their flat outline, and each sticker in its place on the model.</summary>
    /// <param name="model">The model of the set to which the sticker sheet belongs.</param>
    public static void WriteStickers(string content, BuildingSet set, string model)
    {
        // Pieces with the same image share one texture, but each gets an object under its own
        // name, with its place as the root's transform.
        var stickers = set.AllPieces.Where(piece => piece.Image is not null).ToList();
        if (stickers.Count == 0) return;
        (string, byte[])[] entries = [.. stickers.Select(sticker => sticker.Image!).Distinct().Order().Select(Picture),
            ($"objects/{Kind.Sticker.Design}.glb",
                Label(Text(Kind.Sticker.Design), Matrix4x4.Identity, Shape.Picture(new(0, 0.009f, 0), new(0.7f, 0, 0), new(0, 0, -0.35f)))),
            .. stickers.Select(sticker => ($"objects/{sticker.Name}.glb",
                Label(sticker.Name, sticker.Place.MatrixInFile, Shape.Picture(new(0, 0, 0.009f), new(0.7f, 0, 0), new(0, 0.35f, 0)))))];
        // Instructions request the sheet by the model's revision and its own, a model alone only by its own.
        var sheet = $"{set.Number}_{model}_{set.Sheet}";
        // Write appends the revision itself, so the two names end in "_1" and "_1_1" while the
        // contents are the same.
        Write(content, "StickerSheetAsset", sheet, entries);
        Write(content, "StickerSheetAsset", $"{sheet}_{Revision}", entries);
    }

    private static byte[] Label(string name, Matrix4x4 place, Shape shape)
    {
        var geometry = new Geometry(name);
        geometry.Root.LocalTransform = place;
        geometry.Add(geometry.Root, "Shell", shape);
        return geometry.Write();
    }

    private static (string, byte[]) Picture(string name) => ($"textures/{name}.png", SvgFile.Picture(name, 280));

    public static void Write(string content, string kind, string id, params ReadOnlySpan<(string Name, byte[] Bytes)> entries)
    {
        var file = new MemoryStream();
        // The zip's directory is written when the archive is disposed, so this block must end
        // before ToArray; leaveOpen keeps the stream usable until then.
        using (var zip = new ZipArchive(file, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var (name, bytes) in entries)
            {
                var entry = zip.CreateEntry(name, CompressionLevel.SmallestSize);
                // Must be set before Open, as an archive being created refuses changes to an entry
                // once it is opened.
                entry.LastWriteTime = always;
                using var stream = entry.Open();
                stream.Write(bytes);
            }
        SetFolder.Save(Path.Combine(content, "AssetBundles", kind, "android", $"{id}_{Revision}.assetbundle"), file.ToArray());
    }

    /// <summary>
    /// One box stands for the whole brick, whatever its shape. It is given by half its size and its
    /// centre, and as the brick's origin is at its base, a height of 1.2 gives sY and ty of 0.6.
    /// </summary>
    private static string Collision(Kind kind)
    {
        var half = kind.Size / 2;
        return string.Create(CultureInfo.InvariantCulture,
            $"""<ZEKOPrimitive><Collision><Box sX="{half.X}" sY="{half.Y}" sZ="{half.Z}" """ +
                $"""angle="0" ax="0" ay="1" az="0" tx="0" ty="{half.Y}" tz="0"/></Collision></ZEKOPrimitive>""");
    }

    private static string Text(int design) => design.ToString(CultureInfo.InvariantCulture);
}
