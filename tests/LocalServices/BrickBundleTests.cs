using System.IO.Compression;
using System.Numerics;
using System.Text.Json;
using Engine.Storage;
using SharpGLTF.Schema2;

namespace LocalServices.Tests;

/// <summary>Checks the bundles of bricks that the content service delivers.</summary>
public sealed class BrickBundleTests
{
    private static readonly JsonElement table =
        JsonDocument.Parse(File.ReadAllBytes(Path.Combine(Folders.Packaged, "bricks.json"))).RootElement;

    [Fact]
    public void Every_brick_fills_its_size_with_closed_surfaces()
    {
        var units = table.GetProperty("units");
        float stud = units.GetProperty("stud").GetSingle(), plate = units.GetProperty("plate").GetSingle();
        foreach (var brick in table.GetProperty("bricks").EnumerateArray())
        {
            var (design, kind) = ($"{brick.GetProperty("design")}", brick.GetProperty("kind").GetString());
            var root = Assert.Single(Open(design).DefaultScene.VisualChildren);
            Assert.Equal(design, root.Name);

            var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
            var surfaces = 0;
            foreach (var node in Node.Flatten(root).Where(node => node.Mesh is not null && node.VisualParent.Name != "DecorationSurfaces"))
            {
                surfaces++;
                var volume = 0f;
                var primitive = node.Mesh.Primitives[0];
                var positions = primitive.GetVertexAccessor("POSITION").AsVector3Array();
                var normals = primitive.GetVertexAccessor("NORMAL").AsVector3Array();
                foreach (var (a, b, c) in primitive.GetTriangleIndices())
                {
                    var front = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
                    Assert.True(Vector3.Dot(front, normals[a] + normals[b] + normals[c]) >= 0, $"{kind} {node.Name}");
                    volume += Vector3.Dot(positions[a], Vector3.Cross(positions[b], positions[c])) / 6;
                }
                Assert.True(volume > 0.001f, $"{kind} {node.Name}: {volume}"); // a positive volume: the front faces look outwards
                foreach (var at in positions) (low, high) = (Vector3.Min(low, at), Vector3.Max(high, at));
            }
            Assert.Equal(brick.TryGetProperty("surfaces", out var named) ? named.GetArrayLength() : 1, surfaces);
            var studs = brick.GetProperty("studs");
            var (wide, deep) = (studs[0].GetInt32(), studs[1].GetInt32());
            var size = new Vector3(wide * stud, brick.GetProperty("plates").GetInt32() * plate, deep * stud);
            if (brick.GetProperty("shape").GetString() is not ("flag" or "open door"))
                Assert.True(Vector3.Distance(size, high - low) < 0.05f, $"{kind}: {high - low}");
            Assert.Equal(0, low.Y, 0.01f);
            var knobs = Node.Flatten(root).Count(node => node.Name.StartsWith("knob_"));
            Assert.Equal(brick.GetProperty("knobs").GetString() switch { "all" => wide * deep, "middle" => 1, _ => 0 }
                + (brick.GetProperty("shape").GetString() == "side" ? 1 : 0), knobs);
        }
    }

    private static ModelRoot Open(string design)
    {
        using var zip = ZipFile.OpenRead(Path.Combine(Folders.Packaged, $"AssetBundles/BrickGeometryAsset/android/{design}_1.assetbundle"));
        using var packed = zip.GetEntry($"objects/{design}.glb")!.Open();
        var file = new MemoryStream();
        packed.CopyTo(file);
        return ModelRoot.ParseGLB(file.ToArray());
    }
}
