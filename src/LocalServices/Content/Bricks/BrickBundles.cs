/*
 * Packs each brick into a zip with a binary glTF model, a collision box and a short description.
 * Find looks the id up in the table, packs the brick on first demand and keeps the bytes by design
 * number; Checksum hashes those bytes. Geometry takes surfaces and places from BrickShapes and
 * turns them into nodes and buffers. Equal bytes depend on the fixed entry time, the culture-free
 * numbers and the unchanging order of writing.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.IO.Compression;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;

namespace LocalServices.Content.Bricks;

/// <summary>
/// The bundle of each brick in the house's table: its geometry, what collides with it and what it is called. Equal bricks
/// always give equal bytes, so that their checksum tells the version.
/// </summary>
internal sealed class BrickBundles(BrickTable table)
{
    /// <summary>
    /// A new zip entry takes the current time by default, which would give the same brick another
    /// checksum after each start. Changing this date changes all checksums.
    /// </summary>
    private static readonly DateTimeOffset always = new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);
    /// <summary>
    /// Two simultaneous first requests may both pack a brick, but only one result is kept and both
    /// get it.
    /// </summary>
    private readonly ConcurrentDictionary<int, byte[]> bundles = new();

    public IEnumerable<string> Ids => table.Bricks.Select(brick => Text(brick.Design));

    /// <summary>None for a brick that is not in the table.</summary>
    public byte[]? Find(string id) =>
        table.Bricks.FirstOrDefault(brick => Text(brick.Design) == id) is { } brick ? bundles.GetOrAdd(brick.Design, _ => Pack(brick)) : null;

    /// <summary>32 hexadecimal digits.</summary>
    public string Checksum(string id) => Convert.ToHexStringLower(MD5.HashData(Find(id)!));

    private byte[] Pack(BrickDesign brick)
    {
        var file = new MemoryStream();
        // The archive writes its directory when it is disposed, so this block must end before the
        // bytes are taken; leaveOpen keeps the stream usable until then.
        using (var zip = new ZipArchive(file, ZipArchiveMode.Create, leaveOpen: true))
        {
            Add(zip, $"objects/{brick.Design}.glb", Geometry(brick));
            Add(zip, $"text/{brick.Design}.xml", Encoding.UTF8.GetBytes(Collision(brick)));
            Add(zip, "text/partinfo.json", JsonSerializer.SerializeToUtf8Bytes(new { ItemId = Text(brick.Design), Name = brick.Kind, Item = Text(brick.Design) }));
        }
        return file.ToArray();
    }

    private static void Add(ZipArchive zip, string name, byte[] bytes)
    {
        var entry = zip.CreateEntry(name);
        // Must come before Open, because an archive being created refuses a new time for an entry
        // that has been opened.
        entry.LastWriteTime = always;
        using var stream = entry.Open();
        stream.Write(bytes);
    }

    private byte[] Geometry(BrickDesign brick)
    {
        var model = ModelRoot.CreateModel();
        var root = model.UseScene(0).CreateNode(Text(brick.Design));
        var surfaces = BrickShapes.Surfaces(brick, table.Units);
        root.CreateNode("Shell").Mesh = Mesh(model, surfaces[0]);
        if (surfaces.Count > 1)
        {
            var others = root.CreateNode("ColourChangeSurfaces");
            // Numbering begins at 1, since surface 0 is the shell: a door has its leaf as
            // Exp_ColorChange_1 and its handle as Exp_ColorChange_2.
            for (var i = 1; i < surfaces.Count; i++) others.CreateNode($"Exp_ColorChange_{i}").Mesh = Mesh(model, surfaces[i]);
        }
        AddPlaces(root, "Knobs", "knob", BrickShapes.Knobs(brick, table.Units));
        AddPlaces(root, "Tubes", "tube", BrickShapes.Tubes(brick, table.Units));
        var file = new MemoryStream();
        model.WriteGLB(file);
        return file.ToArray();
    }

    /// <summary>Shared parts are put in later, at nodes that begin with their name.</summary>
    private static void AddPlaces(Node root, string group, string part, IEnumerable<Vector3> places)
    {
        // Created with the first place, so a brick without knobs or tubes gets no empty group.
        Node? home = null;
        foreach (var (i, place) in places.Index())
            (home ??= root.CreateNode(group)).CreateNode($"{part}_{i + 1}").LocalTransform = Matrix4x4.CreateTranslation(place);
    }

    private static Mesh Mesh(ModelRoot model, Shape shape)
    {
        var mesh = model.CreateMesh();
        var primitive = mesh.CreatePrimitive();
        primitive.SetVertexAccessor("POSITION", Vectors(shape.Positions));
        primitive.SetVertexAccessor("NORMAL", Vectors(shape.Normals));
        var indices = model.CreateAccessor();
        // The indices are never negative, so their four bytes read the same as unsigned integers.
        var bytes = MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(shape.Indices)).ToArray();
        indices.SetIndexData(model.UseBufferView(bytes, target: BufferMode.ELEMENT_ARRAY_BUFFER), 0, shape.Indices.Count, IndexEncodingType.UNSIGNED_INT);
        primitive.SetIndexAccessor(indices);
        return mesh;

        Accessor Vectors(List<Vector3> values)
        {
            var accessor = model.CreateAccessor();
            // A Vector3 is three floats without padding, 12 bytes, as the accessor expects; the 24
            // corners of a box take 288 bytes.
            var data = MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(values)).ToArray();
            accessor.SetVertexData(model.UseBufferView(data, target: BufferMode.ARRAY_BUFFER), 0, values.Count, new AttributeFormat(DimensionType.VEC3));
            return accessor;
        }
    }

    private string Collision(BrickDesign brick)
    {
        // These are half sizes. The box is raised by y so that it stands on 0 like the geometry:
        // with 3 plates of 0.4, y is 0.6 and the box reaches from 0 to 1.2.
        var (x, y, z) = (brick.Studs[0] * table.Units.Stud / 2, brick.Plates * table.Units.Plate / 2, brick.Studs[1] * table.Units.Stud / 2);
        // In many cultures the numbers would otherwise get a decimal comma.
        return string.Create(CultureInfo.InvariantCulture,
            $"""<ZEKOPrimitive><Collision><Box sX="{x}" sY="{y}" sZ="{z}" angle="0" ax="0" ay="1" az="0" tx="0" ty="{y}" tz="0"/></Collision></ZEKOPrimitive>""");
    }

    private static string Text(int design) => design.ToString(CultureInfo.InvariantCulture);
}
