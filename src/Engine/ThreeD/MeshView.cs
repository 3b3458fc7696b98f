using Engine.Maths;
using Engine.Objects;

namespace Engine.ThreeD;

/// <summary>Shows a mesh at its object's place, with one material per part.</summary>
public class MeshView : Component
{
    private static readonly List<MeshView> all = [];

    static MeshView() => StaticState.Cleared += all.Clear;

    [Designed] private Mesh? mesh;
    [Designed] private Material?[] materials = [null];
    private bool[] isOwn = [false];
    private Bounds worldBounds;
    private (Mesh?, int, int) boundsFor;

    /// <summary>All enabled views.</summary>
    public static IReadOnlyList<MeshView> All => all;

    public virtual Mesh? Mesh
    {
        get => mesh;
        set
        {
            mesh = value;
            Redraw.Ask();
        }
    }

    /// <summary>The mesh that is actually drawn and measured.</summary>
    public virtual Mesh? ShownMesh => mesh;

    /// <summary>The materials, one for each part; parts without a material are not drawn.</summary>
    public Material?[] Materials
    {
        get => materials;
        set
        {
            (materials, isOwn) = ([.. value], new bool[value.Length]); // a list that comes from another view stays with that one
            Redraw.Ask();
        }
    }

    /// <summary>The first material, which may be shared with other views.</summary>
    public Material? Material
    {
        get => materials.Length > 0 ? materials[0] : null;
        set
        {
            if (materials.Length == 0) Materials = [value];
            else SetMaterial(0, value);
        }
    }

    [field: Designed]
    public bool CastsShadows
    {
        get;
        set
        {
            field = value;
            Redraw.Ask();
        }
    } = true;

    /// <summary>Set by a pipeline that draws the view as part of a larger mesh; see <see cref="DrawFilter.SkipsJoined"/>.</summary>
    public bool IsJoined { get; set; }

    /// <summary>The box around the mesh in world coordinates.</summary>
    public Bounds WorldBounds
    {
        get
        {
            if (ShownMesh is not { } shown) return Bounds.At(Place.Position);
            var now = (shown, shown.Version, Place.Version);
            if (now != boundsFor) (worldBounds, boundsFor) = (shown.Bounds.Through(Place.ToWorld), now);
            return worldBounds;
        }
    }

    public void SetMaterial(int part, Material? material)
    {
        (materials[part], isOwn[part]) = (material, false);
        Redraw.Ask();
    }

    /// <summary>Returns a material for this view alone: a copy, made on first access.</summary>
    public Material? OwnMaterial(int part = 0)
    {
        if (part >= materials.Length || materials[part] is not { } material) return null;
        if (isOwn.Length != materials.Length) isOwn = new bool[materials.Length];
        if (isOwn[part]) return material;
        isOwn[part] = true;
        return materials[part] = material.Copy(material.Name + " (Instance)");
    }

    protected override void Enabled() => all.Add(this);
    protected override void Disabled() => all.Remove(this);

    /// <summary>Called before a camera collects the visible views.</summary>
    internal virtual void TurnTo(Camera camera) { }
}
