using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Settings;
using ModelToolkit.Shaders;

namespace RenderingCore.Settled;

/// <summary>
/// Joins the model's bricks into one mesh when they have stopped moving, off the main thread. A brick that changes later is drawn
/// separately at once, and so are its neighbours, which may have become more visible.
/// </summary>
internal sealed class SettledBricks : IDisposable
{
    private const int QuietPictures = 6, FewestViews = 30;
    private const float Around = 0.1f;

    /// <summary>
    /// The factor by which the size of a pixel must exceed the error of coarse shapes, so that the difference is not visible.
    /// </summary>
    private const float Visible = 2;
    private const string Joined = "_JOINED";

    private static readonly int layers = Layers.Mask(RenderConstants.OPAQUE_LAYER, RenderConstants.OPAQUE_SELECTION_LAYER);

    /// <summary>The state of a view at the time of joining.</summary>
    private readonly record struct Settled(MeshView View, Mesh Mesh, int MeshVersion, int PlaceVersion, Material Material,
        int MaterialVersion, Bounds Box)
    {
        public bool HasMoved =>
            !View.IsActiveAndOn || (layers & 1 << View.Object.Layer) == 0 || View.ShownMesh != Mesh || Mesh.Version != MeshVersion
                || Mesh.IsGone || View.Place.Version != PlaceVersion || View.Material is not { Queue: < 3000 };

        public bool HasNewLook => View.Material != Material || Material.Version != MaterialVersion;
    }

    private readonly Dictionary<Material, Vector4?> looks = [];
    private Material? material;

    /// <summary>The same material with the fine surface of knobs and tubes, for the pictures of a still view.</summary>
    private Material? fineMaterial;
    private JoinedBricks? bricks;
    private AnyTexture? knobs;
    private Settled[] views = [], nextViews = [];
    private bool[] isApart = [], hasMoved = [];
    private Task<JoinedBricks>? joining;
    private long state;
    private long? joinedState;
    private int quietPictures;

    /// <summary>Whether there are joined bricks on these layers.</summary>
    public bool AreThere(int mask) => bricks is not null && (mask & layers) == layers;

    /// <summary>Checks for changes; called once for each picture.</summary>
    /// <param name="newState">A number that changes whenever the model does.</param>
    public void Update(long newState)
    {
        if (joining is { IsCompleted: true })
        {
            if (joining.IsCompletedSuccessfully) Take(joining.Result);
            else EngineLog.Error(joining.Exception!, this);
            joining = null;
        }
        for (var i = 0; i < views.Length; i++)
        {
            if (hasMoved[i]) continue;
            if (views[i].HasMoved)
            {
                hasMoved[i] = true;
                Part(views[i].Box);
                joinedState = null; // the brick may come back, and the model must then be joined again
            }
            else if (!isApart[i] && views[i].HasNewLook) Part(i);
        }
        (quietPictures, state) = (newState == state ? quietPictures + 1 : 0, newState);
        if (quietPictures < QuietPictures || joining is not null || joinedState == state) return;
        joinedState = state;
        Join();
    }

    /// <summary>Draws all joined bricks and returns the box around them.</summary>
    /// <param name="pixelSize">The size of a pixel at the centre of the model, in centimetres; 0 for the finest picture.</param>
    public Bounds? Draw(string tag, in Matrix4x4 view, in Matrix4x4 projection, float pixelSize)
    {
        var triangles = tag == BrickShaders.Shadow ? bricks!.Casters
            : pixelSize > Visible * CoarseShapes.Change ? bricks!.Coarse
            : bricks!.Fine;
        var corners = triangles.Pick(view, projection, isApart);
        Painter.Draw(bricks.Mesh, corners, pixelSize > 0 ? material! : fineMaterial!, tag);
        return triangles.Around;
    }

    public void Dispose() => Forget();

    private void Join()
    {
        looks.Clear();
        var (found, sources, single) = (new List<Settled>(), new List<JoinedBricks.Source>(), 0);
        foreach (var view in MeshView.All)
        {
            if ((layers & 1 << view.Object.Layer) == 0 || view.GetType() != typeof(MeshView)) continue;
            if (view.ShownMesh is not { IsGone: false, Parts.Length: 1 } mesh || view.Material is not { Queue: < 2900 } look) continue;
            if (!looks.TryGetValue(look, out var color)) looks[look] = color = PlainColorOf(look);
            var isJoined = color is not null && mesh.Normals.Length == mesh.Positions.Length && view.Place.ToWorld.GetDeterminant() > 0;
            if (isJoined && !view.IsJoined) single++;
            found.Add(new(view, mesh, mesh.Version, view.Place.Version, look, look.Version, view.WorldBounds));
            var isFine = isJoined && HasCommonSurface(look) && mesh.Uv(0).Length == mesh.Positions.Length;
            if (isFine) knobs = look.Texture(Constants.SHADER_BUMP_MAP);
            sources.Add(new(mesh, view.Place.ToWorld, color ?? default, view.CastsShadows, isJoined, isFine));
        }
        if (single < FewestViews) return; // for the few bricks of a single step, joining is not worth the time
        (nextViews, var all) = ([.. found], sources.ToArray());
        joining = Task.Run(() => new JoinedBricks(all));
    }

    private void Take(JoinedBricks made)
    {
        Forget();
        material ??= new(Shader.Find("Custom/ZRP_Lit")!, "Joined bricks") { Keywords = { [Joined] = true } };
        fineMaterial ??= material.Copy("Joined bricks, still");
        fineMaterial.Keywords[Constants.KW_NORMALMAP] = knobs is not null;
        fineMaterial.Set(Constants.SHADER_BUMP_MAP, knobs);
        (bricks, views, nextViews) = (made, nextViews, []);
        (isApart, hasMoved) = (new bool[views.Length], new bool[views.Length]);
        for (var i = 0; i < views.Length; i++) views[i].View.IsJoined = made.Has(i);
    }

    /// <summary>Makes all bricks that touch the box be drawn separately.</summary>
    private void Part(Bounds box)
    {
        box = box.GrownBy(new(Around));
        for (var i = 0; i < views.Length; i++)
            if (views[i].Box.Touches(box)) Part(i);
    }

    private void Part(int view)
    {
        isApart[view] = true;
        views[view].View.IsJoined = false;
    }

    private void Forget()
    {
        bricks?.Mesh.Dispose();
        foreach (var one in views) one.View.IsJoined = false;
        (bricks, views) = (null, []);
    }

    /// <summary>Whether the material is one of knobs and tubes, which all have the same fine surface.</summary>
    private static bool HasCommonSurface(Material look) =>
        look.Keywords[Constants.KW_NORMALMAP] && look.Float(Constants.SHADER_SPEC_SELECTOR) != 0;

    /// <summary>Returns the colour with the gloss in place of its opacity; null if the material has other effects.</summary>
    private static Vector4? PlainColorOf(Material look)
    {
        if (look.Shader.Name != "Custom/ZRP_Lit" || look.Float(Constants.SHADER_MARK) != 0) return null;
        var pass = look.Shader.Pass(BrickShaders.Lit)!;
        foreach (var word in look.Keywords.On)
            if (pass.Fragment.Contains(word, StringComparison.Ordinal) && !(word == Constants.KW_NORMALMAP && HasCommonSurface(look)))
                return null;
        return look.Vector(Material.MainColor) with { W = look.Float("_Smoothness") };
    }
}
