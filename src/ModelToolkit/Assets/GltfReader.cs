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
/// Makes objects of glTF files: to be copied into scenes, never shown themselves. The files count x to the other side, as
/// all model data do. Meshes with a skin bend with the objects that are their bones.
/// </summary>
public static class GltfReader
{
    private const string Drawer = "Geometry";

    /// <summary>The last set holds what was baked into the surface, such as its curvature, and no places in a picture.</summary>
    private const int BakedSet = Mesh.UvSets - 1;

    private static SceneObject? drawer;

    static GltfReader() => EngineRun.Cleared += static () => drawer = null;

    /// <summary>Lets bundles and packaged resources hold such objects.</summary>
    public static void Install() => AssetReaders.Add<SceneObject>(Read, ".glb");

    public static SceneObject? Read(byte[] file, string name)
    {
        if (file.Length > GltfLimits.MostBytes) throw new InvalidDataException("The geometry's file is too large.");
        var model = ModelRoot.ParseGLB(file, new() { JsonPreprocessor = GltfLimits.Check });
        if (model.DefaultScene?.VisualChildren.FirstOrDefault() is not { } root) return null;
        if (!drawer.Exists())
        {
            drawer = new SceneObject(Drawer) { Active = false };
            Scenes.Keep(drawer);
        }
        var objects = new Dictionary<Node, SceneObject>();
        var made = Make(root, drawer, objects);
        made.Name = name;
        try { AddMeshes(objects); }
        catch
        {
            Unload(made);
            throw;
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

    private static SceneObject Make(Node node, SceneObject parent, Dictionary<Node, SceneObject> objects)
    {
        var made = objects[node] = new SceneObject(node.Name ?? "", parent);
        var place = node.LocalTransform.GetDecomposed();
        made.Place.LocalPosition = Mirror(place.Translation);
        made.Place.LocalRotation = new(place.Rotation.X, -place.Rotation.Y, -place.Rotation.Z, place.Rotation.W);
        made.Place.LocalScale = place.Scale;
        foreach (var child in node.VisualChildren) Make(child, made, objects);
        return made;
    }

    private static void AddMeshes(Dictionary<Node, SceneObject> objects)
    {
        var meshes = new Dictionary<(SharpGLTF.Schema2.Mesh, Skin?), Mesh>();
        foreach (var (node, home) in objects)
        {
            if (node.Mesh is not { } source) continue;
            var skin = node.Skin;
            if (!meshes.TryGetValue((source, skin), out var mesh))
            {
                meshes[(source, skin)] = mesh = Convert(source, home.Name);
                if (skin is not null) mesh.BindPoses = [.. skin.InverseBindMatrices.Select(Mirror)];
            }
            if (skin is null) home.Add<MeshView>(Show);
            else home.Add<SkinnedView>(view =>
            {
                Show(view);
                view.Bones = [.. skin.Joints.Select(bone => objects.GetValueOrDefault(bone) ?? throw new InvalidDataException("A bone lies outside the geometry."))];
            });

            void Show(MeshView view)
            {
                view.Mesh = mesh;
                view.Materials = new Material?[mesh.Parts.Length];
            }
        }
    }

    private static Mesh Convert(SharpGLTF.Schema2.Mesh source, string name)
    {
        var (positions, normals, tangents, parts) = (new List<Vector3>(), new List<Vector3>(), new List<Vector4>(), new List<int[]>());
        var (uvs, weights) = (new List<Vector2>[Mesh.UvSets], new List<BoneWeights>());
        for (var set = 0; set < uvs.Length; set++) uvs[set] = [];
        foreach (var primitive in source.Primitives)
        {
            var first = positions.Count;
            positions.AddRange(primitive.GetVertexAccessor("POSITION").AsVector3Array().Select(Mirror));
            if (primitive.GetVertexAccessor("NORMAL") is { } directions) normals.AddRange(directions.AsVector3Array().Select(Mirror));
            // In a mirror the third axis points the other way.
            if (primitive.GetVertexAccessor("TANGENT") is { } sideways) tangents.AddRange(sideways.AsVector4Array().Select(t => new Vector4(-t.X, t.Y, t.Z, -t.W)));
            for (var set = 0; set < uvs.Length; set++)
            {
                if (primitive.GetVertexAccessor($"TEXCOORD_{set}") is not { } places) continue;
                // Their pictures begin at the top.
                uvs[set].AddRange(set == BakedSet ? places.AsVector2Array() : places.AsVector2Array().Select(uv => new Vector2(uv.X, 1 - uv.Y)));
            }
            if (primitive.GetVertexAccessor("JOINTS_0") is { } bones && primitive.GetVertexAccessor("WEIGHTS_0") is { } shares)
                weights.AddRange(bones.AsVector4Array().Zip(shares.AsVector4Array(), Weigh));
            // Their corners run the other way round.
            parts.Add([.. primitive.GetTriangleIndices().SelectMany(corners => new[] { corners.A + first, corners.C + first, corners.B + first })]);
        }

        // What only some of the parts have is of no use.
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
