/*
 * Shows the live pieces of a Particles component as mesh objects under a separate object, home.
 * Late runs each frame: it creates home once there are pieces, aligns it with this object, and
 * copies each piece's state to the view with the same index. Views are kept for reuse and switched
 * off when there are fewer pieces. As home is not below this object, Disabled and Destroyed must
 * hide and remove it themselves.
 */
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;

namespace Engine.Motion;

/// <summary>
/// Shows particles as meshes. The meshes are placed beside their object, not below it, so that copies of the object do not contain them.
/// </summary>
internal sealed class SolidPieces : Component
{
    private static Mesh? plate;

    static SolidPieces() => StaticState.Cleared += static () => plate = null;

    private readonly List<MeshView> views = [];
    /// <summary>
    /// One material per colour index, made on first use and shared by the pieces of that colour.
    /// </summary>
    private readonly Material?[] materials = new Material?[Particles.ColorCount];
    private SceneObject? home;
    private (Material?, Gradient?) materialsFor;

    public Particles? Source;

    protected override void Disabled() => Show(0);

    protected override void Destroyed()
    {
        if (home.Exists()) home.DestroyNow();
    }

    protected override void Late()
    {
        if (Source is null || !Source.Exists()) return;
        var pieces = Source.Pieces;
        if (!home.Exists())
        {
            if (pieces.IsEmpty) return;
            home = new SceneObject(Name + " pieces");
            // The old views were children of the lost home, so new ones must be made under the new
            // one.
            views.Clear();
        }
        if (materialsFor != (Source.Material, Source.Colors))
        {
            materialsFor = (Source.Material, Source.Colors);
            Array.Clear(materials);
        }
        (home.Place.Position, home.Place.Rotation, home.Place.LocalScale) = (Place.Position, Place.Rotation, Place.WorldScale);
        // Must come before the loop, which expects a view for every piece.
        Show(pieces.Length);
        for (var i = 0; i < pieces.Length; i++)
        {
            ref readonly var piece = ref pieces[i];
            var (view, place) = (views[i], views[i].Place);
            (view.Mesh, view.Object.Layer) = (Source.Mesh ?? (plate ??= Shapes.Box(new(1, 0.2f, 0.5f))), Object.Layer);
            view.Material = materials[piece.Color] ??= MaterialFor(piece.Color);
            // Solid pieces shrink instead of fading out.
            place.LocalPosition = piece.At;
            place.LocalRotation = Turn.About(piece.Axis, piece.Angle);
            // With Size 0.4, Life 2 and Left 0.25 the scale is 0.2.
            place.LocalScale = new(piece.Size * MathF.Min(1, piece.Left / piece.Life * 4));
        }
    }

    /// <summary>
    /// Needs home to exist if views must be added; Show(0) adds none and so works without it.
    /// </summary>
    private void Show(int count)
    {
        while (views.Count < count) views.Add(new SceneObject("Piece", home).Add<MeshView>());
        for (var i = 0; i < views.Count; i++)
            if (views[i].Exists()) views[i].Object.Active = i < count;
    }

    private Material MaterialFor(int color)
    {
        // Works on a copy, so that setting the colour leaves the material in Source as it was.
        var material = Source!.Material?.Copy() ?? new Material(PlainShaders.Lit, "Particles");
        material.Set(Material.MainColor, Source.ColorAt(color));
        return material;
    }
}
