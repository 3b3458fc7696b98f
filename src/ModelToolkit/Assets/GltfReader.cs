using System.Numerics;
using Engine;
using Engine.Content;
using Engine.Objects;
using Engine.ThreeD;
using SharpGLTF.Schema2;
using Material = Engine.ThreeD.Material;
using Mesh = Engine.ThreeD.Mesh;

namespace ModelToolkit.Assets;

/// <summary>
/// Makes objects from glTF files, which are copied into scenes and never shown themselves. The files' x axis points the
/// other way, as in all model data. Meshes with a skin bend with the objects that are their bones.
/// </summary>
public static class GltfReader
{
    private const string Drawer = "Geometry";

    /// <summary>The last set of texture coordinates holds values baked into the surface, such as its curvature.</summary>
    private const int BakedSet = Mesh.UvSets - 1;

    private static SceneObject? drawer;

    static GltfReader() => StaticState.Cleared += static () => drawer = null;

    /// <summary>Lets bundles and packaged resources hold such objects.</summary>
    public static void Install()
    {
        AssetReaders.Add(Read, ".glb");
        AssetReaders.Add(Parse, ".glb");
    }

    public static SceneObject? Read(byte[] file, string name) => Parse(file, name) is { } shape ? Make(shape) : null;

    /// <summary>Does all the reading, on any thread.</summary>
    public static GltfShape? Parse(byte[] file, string name)
    {
        if (file.Length > GltfLimits.MostBytes) throw new InvalidDataException("The geometry's file is too large.");
        var model = ModelRoot.ParseGLB(file, new() { JsonPreprocessor = GltfLimits.Check });
        if (model.DefaultScene?.VisualChildren.FirstOrDefault() is not { } root) return null;
        var shapes = new Dictionary<Node, GltfShape>();
        var shape = Read(root, shapes);
        shape.Name = name;
        ReadMeshes(shapes);
        return shape;
    }

    public static SceneObject Make(GltfShape shape)
    {
        if (!drawer.Exists())
        {
            drawer = new SceneObject(Drawer) { Active = false };
            Scenes.Keep(drawer);
        }
        var objects = new Dictionary<GltfShape, SceneObject>();
        var made = Make(shape, drawer, objects);
        foreach (var (from, home) in objects)
        {
            if (from.Mesh is not { } mesh) continue;
            if (from.Bones is not { } bones) home.Add<MeshView>(Show);
            else home.Add<SkinnedView>(view =>
            {
                Show(view);
                view.Bones = [.. bones.Select(bone => objects[bone])];
            });

            void Show(MeshView view) => (view.Mesh, view.Materials) = (mesh, new Material?[mesh.Parts.Length]);
        }
        return made;
    }

    /// <summary>Ends the object and the meshes that its views show.</summary>
    public static void Unload(SceneObject? geometry)
    {
        if (!geometry.Exists()) return;
        foreach (var view in geometry.AllBelow<MeshView>(Inactive.Include)) view.Mesh?.Dispose();
        geometry.DestroyNow();
    }

    private static SceneObject Make(GltfShape shape, SceneObject parent, Dictionary<GltfShape, SceneObject> objects)
    {
        var made = objects[shape] = new SceneObject(shape.Name, parent);
        (made.Place.LocalPosition, made.Place.LocalRotation, made.Place.LocalScale) = (shape.Position, shape.Rotation, shape.Scale);
        foreach (var child in shape.Children) Make(child, made, objects);
        return made;
    }

    private static GltfShape Read(Node node, Dictionary<Node, GltfShape> shapes)
    {
        var place = node.LocalTransform.GetDecomposed();
        var shape = shapes[node] = new(node.Name ?? "", Mirror(place.Translation),
            new(place.Rotation.X, -place.Rotation.Y, -place.Rotation.Z, place.Rotation.W), place.Scale);
        foreach (var child in node.VisualChildren) shape.Children.Add(Read(child, shapes));
        return shape;
    }

    private static void ReadMeshes(Dictionary<Node, GltfShape> shapes)
    {
        var meshes = new Dictionary<(SharpGLTF.Schema2.Mesh, Skin?), Mesh>();
        foreach (var (node, shape) in shapes)
        {
            if (node.Mesh is not { } source) continue;
            var skin = node.Skin;
            if (!meshes.TryGetValue((source, skin), out var mesh))
            {
                meshes[(source, skin)] = mesh = Convert(source, shape.Name);
                if (skin is not null) mesh.BindPoses = [.. skin.InverseBindMatrices.Select(Mirror)];
            }
            shape.Mesh = mesh;
            shape.Bones = skin?.Joints.Select(bone =>
                shapes.GetValueOrDefault(bone) ?? throw new InvalidDataException("A bone lies outside the geometry.")).ToArray();
        }
    }

    private static Mesh Convert(SharpGLTF.Schema2.Mesh source, string name)
    {
        var positions = new List<Vector3>();
        var normals = new List<Vector3>();
        var tangents = new List<Vector4>();
        var parts = new List<int[]>();
        var (uvs, weights) = (new List<Vector2>[Mesh.UvSets], new List<BoneWeights>());
        for (var set = 0; set < uvs.Length; set++) uvs[set] = [];
        foreach (var primitive in source.Primitives)
        {
            var first = positions.Count;
            positions.AddRange(primitive.GetVertexAccessor("POSITION").AsVector3Array().Select(Mirror));
            if (primitive.GetVertexAccessor("NORMAL") is { } directions) normals.AddRange(directions.AsVector3Array().Select(Mirror));
            // Mirroring turns the third axis of the tangent space round.
            if (primitive.GetVertexAccessor("TANGENT") is { } sideways)
                tangents.AddRange(sideways.AsVector4Array().Select(t => new Vector4(-t.X, t.Y, t.Z, -t.W)));
            for (var set = 0; set < uvs.Length; set++)
            {
                if (primitive.GetVertexAccessor($"TEXCOORD_{set}") is not { } places) continue;
                // The files' texture coordinates begin at the top.
                uvs[set].AddRange(set == BakedSet
                    ? places.AsVector2Array()
                    : places.AsVector2Array().Select(uv => new Vector2(uv.X, 1 - uv.Y)));
            }
            if (primitive.GetVertexAccessor("JOINTS_0") is { } bones && primitive.GetVertexAccessor("WEIGHTS_0") is { } shares)
                weights.AddRange(bones.AsVector4Array().Zip(shares.AsVector4Array(), Weigh));
            // Mirroring reverses the order of the corners.
            parts.Add([.. primitive.GetTriangleIndices()
                .SelectMany(corners => new[] { corners.A + first, corners.C + first, corners.B + first })]);
        }

        // Attributes that only some of the parts have cannot be used.
        var mesh = new Mesh(name) { Positions = [.. positions], Parts = [.. parts] };
        if (normals.Count == positions.Count) mesh.Normals = [.. normals];
        else mesh.RecalculateNormals();
        if (tangents.Count == positions.Count) mesh.Tangents = [.. tangents];
        for (var set = 0; set < uvs.Length; set++)
            if (uvs[set].Count == positions.Count) mesh.SetUv(set, [.. uvs[set]]);
        if (weights.Count == positions.Count) mesh.Weights = [.. weights];
        return mesh;
    }

    private static BoneWeights Weigh(Vector4 bones, Vector4 shares)
    {
        var sum = Vector4.Dot(shares, Vector4.One);
        return new((int)bones.X, (int)bones.Y, (int)bones.Z, (int)bones.W, sum > 0 ? shares / sum : Vector4.UnitX);
    }

    private static Vector3 Mirror(Vector3 at) => new(-at.X, at.Y, at.Z);

    private static Matrix4x4 Mirror(Matrix4x4 matrix)
    {
        var mirror = Matrix4x4.CreateScale(-1, 1, 1);
        return mirror * matrix * mirror;
    }
}

/// <summary>One object of a file with all below it, before it stands in a scene.</summary>
public sealed class GltfShape(string name, Vector3 position, Quaternion rotation, Vector3 scale)
{
    public string Name { get; internal set; } = name;
    public Vector3 Position => position;
    public Quaternion Rotation => rotation;
    public Vector3 Scale => scale;
    public List<GltfShape> Children { get; } = [];
    public Mesh? Mesh { get; internal set; }

    /// <summary>The objects with which the mesh bends.</summary>
    public GltfShape[]? Bones { get; internal set; }
}
