using System.Globalization;
using System.IO.Compression;
using System.Text;
using System.Text.Json;

namespace Sets.Bundles;

/// <summary>The files in which geometry and pictures are delivered. Equal contents always give equal bytes, so that their checksum tells the version.</summary>
internal static class BundleFiles
{
    public const string Revision = "1";
    private static readonly DateTimeOffset always = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);

    public static void WriteBricks(string content)
    {
        foreach (var kind in Kind.All)
        {
            var geometry = new Geometry(Text(kind.Design));
            var shapes = new BrickShapes(kind);
            var surfaces = shapes.Surfaces();
            geometry.Add(geometry.Root, "Shell", surfaces[0]);
            if (surfaces.Count > 1)
            {
                var others = geometry.Root.CreateNode("ColourChangeSurfaces");
                for (var i = 1; i < surfaces.Count; i++) geometry.Add(others, $"Exp_ColorChange_{i}", surfaces[i]);
            }
            geometry.AddPlaces("Knobs", "knob", shapes.Knobs());
            geometry.AddPlaces("Tubes", kind.Plates == 1 ? "platetube" : "tube", shapes.Tubes());
            Write(content, "BrickGeometryAsset", Text(kind.Design),
                ($"objects/{kind.Design}.glb", geometry.Write()),
                ($"text/{kind.Design}.xml", Encoding.UTF8.GetBytes(Collision(kind))),
                ("text/partinfo.json", JsonSerializer.SerializeToUtf8Bytes(new { ItemId = Text(kind.Design), Name = kind.Name, Item = Text(kind.Design) })));
        }
        foreach (var (name, shape) in new[] { ("knob", BrickShapes.Knob()), ("tube", BrickShapes.Tube(3)), ("platetube", BrickShapes.Tube(1)) })
            foreach (var ending in (string[])["", "_T"]) // see-through bricks ask for their own
            {
                var geometry = new Geometry(name);
                geometry.Add(geometry.Root, "Shell", shape);
                Save(Path.Combine(content, "CommonParts", name + ending + ".glb"), geometry.Write());
            }
    }

    public static void Write(string content, string kind, string id, params ReadOnlySpan<(string Name, byte[] Bytes)> entries)
    {
        var file = new MemoryStream();
        using (var zip = new ZipArchive(file, ZipArchiveMode.Create, leaveOpen: true))
            foreach (var (name, bytes) in entries)
            {
                var entry = zip.CreateEntry(name, CompressionLevel.SmallestSize);
                entry.LastWriteTime = always;
                using var stream = entry.Open();
                stream.Write(bytes);
            }
        Save(Path.Combine(content, "AssetBundles", kind, "android", $"{id}_{Revision}.assetbundle"), file.ToArray());
    }

    private static void Save(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        if (!File.Exists(file) || !File.ReadAllBytes(file).AsSpan().SequenceEqual(bytes)) File.WriteAllBytes(file, bytes);
    }

    private static string Collision(Kind kind)
    {
        var half = kind.Size / 2;
        return string.Create(CultureInfo.InvariantCulture,
            $"""<ZEKOPrimitive><Collision><Box sX="{half.X}" sY="{half.Y}" sZ="{half.Z}" angle="0" ax="0" ay="1" az="0" tx="0" ty="{half.Y}" tz="0"/></Collision></ZEKOPrimitive>""");
    }

    private static string Text(int design) => design.ToString(CultureInfo.InvariantCulture);
}
