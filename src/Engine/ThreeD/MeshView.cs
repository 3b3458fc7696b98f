using Engine.Maths;
using Engine.Objects;

namespace Engine.ThreeD;

/// <summary>Shows a mesh at its object's place, each part with its own material.</summary>
public class MeshView : Component
{
    private static readonly List<MeshView> all = [];

    static MeshView() => EngineRun.Cleared += all.Clear;

    [Designed] private Mesh? mesh;
    [Designed] private Material?[] materials = [null];
    private bool[] isOwn = [false];
    private Bounds worldBounds;
    private (Mesh?, int, int) boundsFor;

    /// <summary>All views that are on.</summary>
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

    /// <summary>The mesh as it is drawn and measured.</summary>
    public virtual Mesh? ShownMesh => mesh;

    /// <summary>One for each part; parts beyond the last are not drawn.</summary>
    public Material?[] Materials
    {
        get => materials;
        set
        {
            (materials, isOwn) = (value, new bool[value.Length]);
            Redraw.Ask();
        }
    }

    /// <summary>The first material, shared with others.</summary>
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

    /// <summary>Set by a pipeline that can draw it as part of something larger, for drawings that skip such.</summary>
    public bool IsJoined { get; set; }

    /// <summary>The box around it in the world.</summary>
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

    /// <summary>A material for this view alone: a copy, made when first asked for.</summary>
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

    /// <summary>Called before a camera collects what it sees.</summary>
    internal virtual void TurnTo(Camera camera) { }
}
