using System.Globalization;
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsLibrary.Bricks;
using ModelToolkit.Drafts;
using ModelToolkit.Materials;
using ModelToolkit.Queries;
using ModelToolkit.Rendering;
using ModelToolkit.Settings;

namespace ModelToolkit.Model;

/// <summary>One brick of the instructions in the scene: its parts, and what is done to them while building.</summary>
public sealed partial class SceneBrick : Component
{
    private readonly Dictionary<MeshView, Material?> _materialBuffer = [];
    private Bounds _brickBounds;
    private StickerDieCut? _dieCut;

    public BrickDraft Draft { get; private set; } = null!;
    public Brick Brick { get; set; } = null!;

    /// <summary>The bag that the brick comes from.</summary>
    public Bag? Bag { get; set; }

    /// <summary>All views of its parts; the see-through ones among them stand in the second list too.</summary>
    public List<MeshView> Renderers { get; } = [];
    public List<MeshView> TransparentRenderers { get; } = [];
    public List<ScenePart> Parts { get; } = [];

    /// <summary>The length printed beside beams and axles that are easily mistaken.</summary>
    public string? SizeIndicator { get; private set; }

    /// <summary>Where it belongs in the model, under its parent, also while it still flies there.</summary>
    public TransformData Home { get; private set; }
    public bool IsStickerBrick { get; private set; }

    /// <summary>Whether the brick also holds parts of other bricks.</summary>
    public bool IsCombined { get; private set; }

    /// <summary>Whether the brick lay loose in a bag.</summary>
    public bool IsLooseBrick { get; set; }

    /// <summary>Whether an earlier path of the set has used the brick, so that it is not new in any step.</summary>
    public bool IsFromEarlierPath { get; set; }
    public SceneBrickVisibility Visibility { get; private set; }
    public bool IsTransparent { get; private set; }

    public string Id => Brick.Design.Id.ToString(CultureInfo.InvariantCulture);
    public bool IsFlexBrick => Brick.IsFlexBrick();
    public bool IsVisible => Visibility == SceneBrickVisibility.Visible;
    public bool IsGhosted => Visibility == SceneBrickVisibility.Ghosted;
    public bool IsSilhouette => Visibility == SceneBrickVisibility.Silhouette;
    public bool IsHidden => Visibility == SceneBrickVisibility.Hidden;
    public StickerDieCut? DieCut => _dieCut;

    /// <summary>The box in the world as it was measured last.</summary>
    public Bounds GetBrickBounds() => _brickBounds;

    /// <summary>Moves the brick to the layers of the state; only a change counts, unless forced.</summary>
    public void SetVisibility(SceneBrickVisibility visibility, bool force)
    {
        if (!force && visibility == Visibility) return;
        Visibility = visibility;
        switch (visibility)
        {
            case SceneBrickVisibility.Visible: SetLayers(RenderConstants.OPAQUE_LAYER, RenderConstants.TRANSPARENT_LAYER); break;
            case SceneBrickVisibility.Ghosted: SetLayers(RenderConstants.GHOST_LAYER, RenderConstants.GHOST_TRANSPARENT_LAYER); break;
            case SceneBrickVisibility.Silhouette: SetLayers(RenderConstants.SILHOUETTE_LAYER, RenderConstants.SILHOUETTE_LAYER); break;
            case SceneBrickVisibility.Hidden: SetLayers(RenderConstants.INVISIBLE_LAYER, RenderConstants.INVISIBLE_LAYER); break;
        }
    }

    public void SetLayers(RenderingLayer opaque, RenderingLayer transparent)
    {
        var (solid, clear) = (opaque.GetMask(), transparent.GetMask());
        foreach (var view in Renderers) view.Object.Layer = solid;
        foreach (var view in TransparentRenderers) view.Object.Layer = clear;
    }

    public void ToggleDefaultGeometries(bool on)
    {
        foreach (var part in Parts) part.ToggleDefaultOrStandardGeometry(on);
    }

    /// <summary>Lets the brick stand out in the stencil.</summary>
    public void ToggleSelectionStencil(bool on) => Swap(on, static (view, source) =>
        view.Material = MaterialVariants.Of(source, source.CleanName() + Constants.MP_STENCIL,
            MaterialFactory.Instance.ConstructSelectionStencilMaterial));

    /// <summary>Draws an outline around all that bears the same mark.</summary>
    public void ToggleSelectionMark(bool on, float mark)
    {
        Swap(on, (view, source) =>
        {
            var name = string.Create(CultureInfo.InvariantCulture,
                $"{source.CleanName()}{Constants.MP_MARK}{(int)MathF.Round(mark * 1000)}");
            SetAll(view, MaterialVariants.Of(source, name,
                (original, identifier) => MaterialFactory.Instance.ConstructSelectionMarkMaterial(original, identifier, mark)));
        });
    }

    public void ToggleEmission(bool on) => Swap(on, static (view, source) =>
        view.Material = MaterialVariants.Of(source, source.CleanName() + Constants.MP_GLOW,
            MaterialFactory.Instance.ConstructEmissiveMaterial));

    public void ToggleGrayscale(bool on) => Swap(on, static (view, source) =>
        view.Material = MaterialVariants.Of(source, source.CleanName() + Constants.MP_GRAYSCALE,
            MaterialFactory.Instance.ConstructGrayscaleMaterial));

    /// <summary>Gives back the materials from before the first toggle.</summary>
    public void RestoreMaterials()
    {
        if (_materialBuffer.Count == 0) return;
        foreach (var view in Renderers)
        {
            if (_materialBuffer.TryGetValue(view, out var before)) SetAll(view, before);
        }
        _materialBuffer.Clear();
    }

    /// <summary>False when nothing of it is shown.</summary>
    public bool CalculateBounds(bool includeSkin)
    {
        var bounds = BoundsUtils.CalculateBounds(Renderers, includeSkin);
        _brickBounds = bounds ?? default;
        return bounds is not null;
    }

    public void CalculateVerticesBounds() => _brickBounds = BoundsUtils.CalculateVerticesBounds(Renderers);

    public void TranslateTo(Vector3 newPosition)
    {
        _brickBounds = _brickBounds with { Center = _brickBounds.Center + newPosition - Place.Position };
        Place.Position = newPosition;
    }

    /// <summary>
    /// The box around the vertices that <see cref="MeshVertices"/> keep: in the target's space, else in the camera's
    /// viewport, else in the world.
    /// </summary>
    public static Bounds GetBounds(IEnumerable<SceneBrick> brickList, Place? targetSpace, Camera? targetCamera)
    {
        Bounds? all = null;
        foreach (var view in brickList.SelectMany(brick => brick.Renderers))
        {
            if (!view.Object.ActiveInScene || GetVertices(view) is not { } vertices) continue;
            foreach (var vertex in vertices)
            {
                var point = TransformVertex(vertex, view.Place, targetSpace, targetCamera);
                all = all?.With(point) ?? Bounds.At(point);
            }
        }
        return all ?? default;
    }

    public static Vector3 TransformVertex(Vector3 localPos, Place localSpace, Place? targetSpace, Camera? targetCamera)
    {
        var point = localSpace.PointToWorld(localPos);
        return targetSpace?.PointToLocal(point) ?? targetCamera?.WorldToViewport(point) ?? point;
    }

    public static Vector3[]? GetVertices(MeshView renderer) => renderer.Get<MeshVertices>()?.vertices;

    /// <summary>How many of each kind there are, with the last brick of the kind.</summary>
    public static OrderedDictionary<string, (SceneBrick Brick, int Count)> CountUniqueBricks(IEnumerable<SceneBrick> bricks) =>
        Count(bricks, one => one.Brick);

    public static OrderedDictionary<string, (BrickInfo Brick, int Count)> CountUniqueBricks(IEnumerable<BrickInfo> bricks) =>
        Count(bricks, one => one.Brick);

    private static OrderedDictionary<string, (T, int)> Count<T>(IEnumerable<T> items, Func<T, Brick> brickOf)
    {
        var counts = new OrderedDictionary<string, (T, int Count)>();
        foreach (var item in items)
        {
            var key = brickOf(item).UniqueEOPTag();
            counts[key] = (item, counts.TryGetValue(key, out var before) ? before.Count + 1 : 1);
        }
        return counts;
    }

    private void Swap(bool on, Action<MeshView, Material> swap)
    {
        if (!on)
        {
            RestoreMaterials();
            return;
        }
        foreach (var view in Renderers)
        {
            if (view.Material is not { } source) continue;
            _materialBuffer.TryAdd(view, source);
            swap(view, source);
        }
    }

    private static void SetAll(MeshView view, Material? material)
    {
        for (var slot = 0; slot < view.Materials.Length; slot++) view.SetMaterial(slot, material);
    }
}
