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
/// all model data do.
/// </summary>
public static class GltfReader
{
    private const string Drawer = "Geometry";
    private static SceneObject? drawer;

    /// <summary>Lets bundles and packaged resources hold such objects.</summary>
    public static void Install() => AssetReaders.Add<SceneObject>(Read, ".glb");

    public static SceneObject? Read(byte[] file, string name)
    {
        var model = ModelRoot.ParseGLB(file);
        if (model.DefaultScene?.VisualChildren.FirstOrDefault() is not { } root) return null;
        if (!drawer.Exists())
        {
            drawer = new SceneObject(Drawer) { Active = false };
            Scenes.Keep(drawer);
        }
        var made = Make(root, drawer, []);
        made.Name = name;
        return made;
    }

    /// <summary>Ends the object and the meshes that its views show.</summary>
    public static void Unload(SceneObject? geometry)
    {
        if (!geometry.Exists()) return;
        foreach (var view in geometry.AllBelow<MeshView>(Inactive.Include)) view.Mesh?.Dispose();
        geometry.DestroyNow();
    }

    private static SceneObject Make(Node node, SceneObject parent, Dictionary<SharpGLTF.Schema2.Mesh, Mesh> meshes)
    {
        var made = new SceneObject(node.Name ?? "", parent);
        var place = node.LocalTransform.GetDecomposed();
        made.Place.LocalPosition = Mirror(place.Translation);
        made.Place.LocalRotation = new(place.Rotation.X, -place.Rotation.Y, -place.Rotation.Z, place.Rotation.W);
        made.Place.LocalScale = place.Scale;
        if (node.Mesh is { } source)
        {
            if (!meshes.TryGetValue(source, out var mesh)) meshes[source] = mesh = Convert(source, made.Name);
            made.Add<MeshView>(view =>
            {
                view.Mesh = mesh;
                view.Materials = new Material?[mesh.Parts.Length];
            });
        }
        foreach (var child in node.VisualChildren) Make(child, made, meshes);
        return made;
    }

    private static Mesh Convert(SharpGLTF.Schema2.Mesh source, string name)
    {
        var (positions, normals, uvs, parts) = (new List<Vector3>(), new List<Vector3>(), new List<Vector2>(), new List<int[]>());
        foreach (var primitive in source.Primitives)
        {
            var first = positions.Count;
            positions.AddRange(primitive.GetVertexAccessor("POSITION").AsVector3Array().Select(Mirror));
            if (primitive.GetVertexAccessor("NORMAL") is { } directions) normals.AddRange(directions.AsVector3Array().Select(Mirror));
            // Their pictures begin at the top.
            if (primitive.GetVertexAccessor("TEXCOORD_0") is { } places) uvs.AddRange(places.AsVector2Array().Select(uv => new Vector2(uv.X, 1 - uv.Y)));
            // Their corners run the other way round.
            parts.Add([.. primitive.GetTriangleIndices().SelectMany(corners => new[] { corners.A + first, corners.C + first, corners.B + first })]);
        }
        var mesh = new Mesh(name) { Positions = [.. positions], Parts = [.. parts] };
        if (normals.Count == positions.Count) mesh.Normals = [.. normals];
        else mesh.RecalculateNormals();
        if (uvs.Count == positions.Count) mesh.SetUv(0, [.. uvs]);
        return mesh;
    }

    private static Vector3 Mirror(Vector3 at) => new(-at.X, at.Y, at.Z);
}
