using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;

namespace ModelToolkit.Model;

/// <summary>The flat shape that a sticker is cut to, and the part of the picture that it bears.</summary>
public sealed class StickerDieCut : Component
{
    /// <summary>Along x and z.</summary>
    public Vector2 size { get; private set; }

    /// <summary>Lower left corner and size, as parts of the picture.</summary>
    public Vector4 uvRect { get; private set; }
    public MeshView? meshRenderer { get; private set; }

    /// <summary>Degrees by which it lies turned on its sheet.</summary>
    public float rotation { get; set; }

    /// <summary>Degrees by which pictures of it turn it further, so that it lies like its picture.</summary>
    public float adjustmentRotation { get; set; }

    public void Init()
    {
        meshRenderer = Get<MeshView>();
        if (meshRenderer?.Mesh is not { } mesh) return;
        size = new(mesh.Bounds.Size.X, mesh.Bounds.Size.Z);
        var uvs = mesh.Uv(0);
        if (Bounds.Around([.. uvs.Select(uv => new Vector3(uv, 0))]) is { } shown)
            uvRect = new(shown.Min.X, shown.Min.Y, shown.Size.X, shown.Size.Y);
    }
}

/// <summary>Keeps an object's vertices at hand for measuring.</summary>
public sealed class MeshVertices : Component
{
    public Vector3[]? vertices { get; set; }

    /// <summary>Takes them from the mesh; from the present pose if it bends.</summary>
    public void Init() => vertices = Get<MeshView>()?.ShownMesh?.Positions ?? vertices;
}
