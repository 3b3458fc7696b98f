using System.IO.Compression;
using System.Numerics;
using Engine.Storage;
using LocalServices.Content.Bricks;
using SharpGLTF.Schema2;

namespace LocalServices.Tests;

public sealed class BrickBundleTests
{
    private static readonly BrickTable table = BrickTable.Read(Path.Combine(Folders.Packaged, "bricks.json"));

    [Fact]
    public void Every_brick_fills_its_size_with_closed_surfaces()
    {
        var bundles = new BrickBundles(table);
        Assert.NotEmpty(table.Bricks);
        foreach (var brick in table.Bricks)
        {
            using var zip = new ZipArchive(new MemoryStream(bundles.Find($"{brick.Design}")!));
            using var packed = zip.GetEntry($"objects/{brick.Design}.glb")!.Open();
            var file = new MemoryStream();
            packed.CopyTo(file);
            var root = Assert.Single(ModelRoot.ParseGLB(file.ToArray()).DefaultScene.VisualChildren);
            Assert.Equal($"{brick.Design}", root.Name);

            var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
            var surfaces = 0;
            foreach (var node in Node.Flatten(root).Where(node => node.Mesh is not null))
            {
                surfaces++;
                var volume = 0f;
                var primitive = node.Mesh.Primitives[0];
                var (positions, normals) = (primitive.GetVertexAccessor("POSITION").AsVector3Array(), primitive.GetVertexAccessor("NORMAL").AsVector3Array());
                foreach (var (a, b, c) in primitive.GetTriangleIndices())
                {
                    var front = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
                    Assert.True(Vector3.Dot(front, normals[a]) > 0, $"{brick.Kind} {node.Name}");
                    volume += Vector3.Dot(positions[a], Vector3.Cross(positions[b], positions[c])) / 6;
                }
                Assert.True(volume > 0.001f, $"{brick.Kind} {node.Name}: {volume}"); // its fronts look outwards
                foreach (var at in positions) (low, high) = (Vector3.Min(low, at), Vector3.Max(high, at));
            }
            Assert.Equal(brick.Surfaces?.Length ?? 1, surfaces);
            var size = new Vector3(brick.Studs[0] * table.Units.Stud, brick.Plates * table.Units.Plate, brick.Studs[1] * table.Units.Stud);
            Assert.True(Vector3.Distance(size, high - low) < 0.04f, $"{brick.Kind}: {high - low}");
            Assert.Equal(0, low.Y);
            var knobs = Node.Flatten(root).Count(node => node.Name.StartsWith("knob_"));
            Assert.Equal(brick.Knobs switch { "all" => brick.Studs[0] * brick.Studs[1], "middle" => 1, _ => 0 }, knobs);
        }
        Assert.Equal(bundles.Checksum("110402"), new BrickBundles(table).Checksum("110402"));
        Assert.NotEqual(bundles.Checksum("110402"), bundles.Checksum("110401"));
    }
}
