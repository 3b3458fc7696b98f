using System.Globalization;
using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Drafts;
using ModelToolkit.Materials;
using ModelToolkit.Model;

namespace ModelToolkit.BrickSprites;

/// <summary>Marks what a client keeps about its sprites.</summary>
public interface IBrickSpriteSpecificData;

/// <summary>One small picture: its bricks, how the camera stands to see just them, and its place in the sheet.</summary>
public class BrickSpriteData
{
    private const float CloseToSquare = 0.05f;
    private const int Unknown = -2, None = -1;

    /// <summary>Shared by all sprites: they are measured one after the other.</summary>
    [OutlivesRun("filled anew for each sprite")]
    private static readonly List<Vector3> worldVertexBuffer = [];

    private int _stickerId = Unknown;

    public List<SceneBrick> bricks { get; private set; } = [];

    /// <summary>The camera's, chosen by the client.</summary>
    public Quaternion rotation { get; set; } = Quaternion.Identity;

    /// <summary>0 for an orthographic camera.</summary>
    public float fov { get; set; }

    /// <summary>Half of what the camera sees from top to bottom.</summary>
    public float cameraSize { get; protected set; }
    public Vector3 cameraPosition { get; protected set; }

    /// <summary>Of the bricks across the camera, in the world's units.</summary>
    public Vector2 size { get; protected set; }

    /// <summary>Where the bricks' middle lies, as parts of the size.</summary>
    public Vector2 pivot { get; protected set; }

    /// <summary>In pixels of the sheet, as large as the sprite may be now.</summary>
    public Vector2 maxSize { get; set; }

    /// <summary>In pixels of the sheet, as large as it should be.</summary>
    public Vector2 spriteSize { get; set; }
    public Vector2 uiSize { get; set; }

    /// <summary>Lower left corner and size in the sheet: pixels while it is packed, then parts of it.</summary>
    public Vector4 viewport { get; set; }
    public Vector4 spriteRect { get; set; }
    public RenderTarget? renderTexture { get; set; }
    public int idx { get; set; }
    public bool flipStickerUv { get; set; }
    public IBrickSpriteSpecificData? specificData { get; set; }

    public bool IsAssembly => bricks.Count > 1;
    public bool IsSticker => bricks is [{ IsStickerBrick: true }];
    public float AdjustmentRotation => DieCut?.adjustmentRotation ?? 0;
    public float StickerRotation => DieCut?.rotation ?? 0;
    public Vector4 StickerUVRect => DieCut?.uvRect ?? default;
    public AnyTexture? StickerTexture => DieCut?.meshRenderer?.Material?.GetMainTexture();

    /// <summary>−1 for what is no sticker, or one without a number.</summary>
    public int StickerId
    {
        get
        {
            if (_stickerId == Unknown)
                _stickerId = IsSticker && bricks[0].Draft is StickerDraft draft
                    && int.TryParse(draft.StickerNumber, CultureInfo.InvariantCulture, out var id) ? id : None;
            return _stickerId;
        }
    }

    private StickerDieCut? DieCut => IsSticker ? bricks[0].DieCut : null;

    public void SetBricks(IEnumerable<SceneBrick> list, bool processBricks)
    {
        bricks = [.. list];
        if (processBricks) ComputeCameraPosition();
        OnSetBricks();
    }

    public void ProcessBricks() => ComputeCameraPosition();

    public Bounds GetBricksBounds() => bricks.Select(brick =>
    {
        brick.CalculateBounds(includeSkin: true);
        return brick.GetBrickBounds();
    }).Aggregate((all, one) => all.With(one));

    /// <summary>Collects the points of all that the sprite shows.</summary>
    public void UpdateVertices()
    {
        worldVertexBuffer.Clear();
        if (DieCut is { meshRenderer: { } sticker })
        {
            Add(sticker);
            return;
        }
        foreach (var view in bricks.SelectMany(brick => brick.Renderers))
            if (view.Object.ActiveInScene) Add(view);

        static void Add(MeshView view)
        {
            if (view.ShownMesh is not { } mesh) return;
            var toWorld = view.Place.ToWorld;
            foreach (var vertex in mesh.Positions) worldVertexBuffer.Add(Vector3.Transform(vertex, toWorld));
        }
    }

    /// <summary>Lets an orthographic camera see just the bricks.</summary>
    public virtual void ComputeCameraPosition()
    {
        var center = GetBricksBounds().Center;
        UpdateVertices();
        var (back, min, max) = (Quaternion.Inverse(rotation), new Vector3(float.PositiveInfinity), new Vector3(float.NegativeInfinity));
        foreach (var vertex in worldVertexBuffer)
        {
            var seen = Vector3.Transform(vertex - center, back);
            (min, max) = (Vector3.Min(min, seen), Vector3.Max(max, seen));
        }
        var (extent, middle) = (max - min, (max + min) / 2);
        cameraSize = extent.Y / 2;
        cameraPosition = center + Vector3.Transform(new(middle.X, middle.Y, -5 * extent.Z), rotation);
        size = extent.AsVector2();
        pivot = new Vector2(0.5f) - middle.AsVector2() / size;
        if (DieCut is { } dieCut) TurnLikePicture(dieCut);
    }

    protected virtual void OnSetBricks() { }

    private void TurnLikePicture(StickerDieCut dieCut)
    {
        if (BrickSpriteService.IsQuarter(dieCut.rotation))
        {
            size = new(size.Y, size.X);
            dieCut.adjustmentRotation = 90;
        }
        var (aspect, picture) = (size.X / size.Y, dieCut.uvRect.Z / dieCut.uvRect.W);
        if (MathF.Abs(1 - picture) < CloseToSquare) picture = 1;
        if (aspect > 1 && picture < 1 || aspect < 1 && picture > 1) dieCut.adjustmentRotation = 90;
    }
}
