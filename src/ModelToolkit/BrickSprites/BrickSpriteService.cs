/*
 * Lays out a list of sprites in one sheet and draws them there, bricks through a camera and the
 * caller's action, stickers directly with their own shader. The calls build on each other: Reset
 * and AddItem fill the list, ComputeViewports packs it, ComputeSpriteRects copies the viewports,
 * and RenderSprites reads both. The results are kept in the sprites themselves, so a changed list
 * or size needs a new run of the steps after it. Derived classes can hook in before and after the
 * whole drawing and each sprite.
 */
using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Materials;
using ModelToolkit.Rendering;
using ModelToolkit.Settings;

namespace ModelToolkit.BrickSprites;

/// <summary>Draws small pictures of many bricks into one sheet.</summary>
public class BrickSpriteService
{
    private const float Padding = 2;
    /// <summary>
    /// Five halvings narrow the scale down to 1/32. The clear pass is an index into the passes of
    /// the clearing shader in SpriteShaders and must follow their order there.
    /// </summary>
    private const int Bisections = 5, ClearPass = 1;
    private const string Primitive = "Hidden/Primitive", DieCut = "Unlit/StickerDieCut";

    /// <summary>
    /// Shared by all services and dropped when static state is cleared; RenderSprites makes it
    /// again when it is missing.
    /// </summary>
    private static Material? viewportClearMat;
    private Material? primitveMtl, stickerDieCutMtl;

    static BrickSpriteService() => StaticState.Cleared += static () => viewportClearMat = null;

    protected List<BrickSpriteData> _items { get; } = [];

    public IReadOnlyList<BrickSpriteData> Items => _items;

    public void Reset()
    {
        stickerDieCutMtl ??= new(SpriteShaders.Find(DieCut));
        _items.Clear();
    }

    public virtual void AddItem(BrickSpriteData data) => _items.Add(data);

    /// <summary>
    /// Gives each sprite its place in a sheet of that many pixels. When there is no room for all, they shrink together;
    /// the answer tells how much.
    /// </summary>
    /// <param name="scale">Pixels of the sheet for a unit of the world.</param>
    /// <param name="brickScale">The same for what the sprites are shown on.</param>
    public virtual float ComputeViewports(float width, float height, float scale, float brickScale)
    {
        foreach (var (i, sprite) in _items.Index())
        {
            // The place in the list as it was filled, not in the order by height that is used for
            // packing.
            sprite.idx = i;
            // A sprite of 2 by 1 units at a scale of 100 asks for 200 by 100 pixels. The
            // spriteSize keeps this wish, while maxSize may shrink below.
            sprite.spriteSize = sprite.maxSize = sprite.size * scale;
            sprite.uiSize = sprite.size * brickScale;
        }
        // Tallest first. One sort is enough, because a common factor leaves the order as it is.
        BrickSpriteData[] ordered = [.. _items.OrderByDescending(sprite => sprite.maxSize.Y)];
        if (SpriteOrganizer.OrganizeSprites(ordered, width, height, Padding, Padding)) return 1;

        // Low is the largest factor that has fitted so far, starting from an untested 0, and high
        // the smallest that has not. If all up to 0.7 fit, the trials are 0.5, 0.75, 0.625, 0.6875
        // and 0.71875, and the answer is 0.6875.
        var (low, high) = (0f, 1f);
        for (var i = 0; i < Bisections; i++)
        {
            var middle = (low + high) / 2;
            if (Fits(middle)) low = middle;
            else high = middle;
        }
        // The last trial may have failed and left viewports in pixels, so the best factor is
        // applied once more; sizes and viewports then belong to the factor that is returned.
        Fits(low);
        return low;

        bool Fits(float factor)
        {
            foreach (var sprite in ordered) sprite.maxSize = sprite.spriteSize * factor;
            return SpriteOrganizer.OrganizeSprites(ordered, width, height, Padding, Padding);
        }
    }

    public void ComputeSpriteRects(Camera camera)
    {
        // Needs the finished viewports. For a camera that is not orthographic, the copy is
        // replaced below by the corner and size of the bricks' bounds in the world's x and y.
        foreach (var sprite in _items) sprite.spriteRect = sprite.viewport;
        if (camera.IsOrthographic) return;
        foreach (var sprite in _items)
        {
            var bounds = sprite.GetBricksBounds();
            sprite.spriteRect = new(bounds.Min.AsVector2(), bounds.Size.X, bounds.Size.Y);
        }
    }

    /// <summary>How a sticker's picture is turned over in x and in y, and whether its axes change places; 1 for yes.</summary>
    public static (int X, int Y, int Axes) GetSpriteFlipData(float stickerRotation) => stickerRotation switch
    {
        _ when Near.Equal(stickerRotation, 90) => (0, 1, 1),
        _ when Near.Equal(stickerRotation, 180) => (1, 1, 0),
        _ when Near.Equal(stickerRotation, 270) => (1, 0, 1),
        _ => (0, 0, 0),
    };

    /// <summary>Draws all sprites. The camera is set up for each before the action is called to draw it.</summary>
    /// <param name="backgroundColor">Behind the sprites.</param>
    /// <param name="markUpSprites">Draws a frame around each, and a dot on its middle.</param>
    /// <param name="stickerCornerRadius">In pixels.</param>
    /// <param name="renderingAction">Gets the sprite's own texture, and whether light falls through any of its bricks.</param>
    /// <param name="clearFullRT">Clears the whole sheet first.</param>
    public void RenderSprites(
        Camera renderingCamera, Color backgroundColor, RenderTarget renderTexture, bool markUpSprites, float stickerCornerRadius,
        Action<RenderTarget?, bool> renderingAction, bool clearFullRT)
    {
        // Must come before the first Clear, which takes the material for granted.
        viewportClearMat ??= new(SpriteShaders.Find(Constants.SN_COLOR_CLEAR));
        MainPreprocessing();
        renderingCamera.Background = backgroundColor;
        if (clearFullRT) Clear(renderTexture, new(0, 0, 1, 1), backgroundColor);
        for (var i = 0; i < _items.Count; i++)
        {
            BrickPreprocessing(i);
            // The closing hook runs even when drawing throws. The exception still ends the loop,
            // so later sprites, the marks and the last hook are left out.
            try { Render(_items[i], renderingCamera, renderTexture, stickerCornerRadius, renderingAction); }
            finally { BrickPostprocessing(i); }
        }
        // Last, because drawing a sprite first clears its area and would wipe out a frame that is
        // already there.
        if (markUpSprites) MarkUp(renderTexture);
        MainPostprocessing(final: true);
    }

    protected virtual void MainPreprocessing() { }
    protected virtual void BrickPreprocessing(int index) { }
    protected virtual void BrickPostprocessing(int index) { }
    protected virtual void MainPostprocessing(bool final) { }

    /// <summary>
    /// At these turns width and height change places; BrickSpriteData swaps its size by the same
    /// test.
    /// </summary>
    internal static bool IsQuarter(float degrees) => Near.Equal(degrees, 90) || Near.Equal(degrees, 270);

    private void Render(BrickSpriteData sprite, Camera camera, RenderTarget sheet, float cornerRadius, Action<RenderTarget?, bool> draw)
    {
        (SceneObject Object,
            int Layer)[] layers = [.. sprite.bricks.SelectMany(brick => brick.Renderers).Select(view => (view.Object, view.Object.Layer))];
        // The layers were noted above, before this call overwrites them. The finally block puts
        // them back, also after the early return for stickers.
        foreach (var brick in sprite.bricks) brick.SetLayers(RenderConstants.EOP_OPAQUE_LAYER, RenderConstants.EOP_TRANSPARENT_LAYER);
        try
        {
            camera.Viewport = sprite.viewport;
            // Only the cleared area is cut to the sheet, not the camera's viewport: from 0.9 with
            // a width of 0.2, the part from 0.9 to 1 is cleared.
            var low = Vector2.Clamp(new(sprite.viewport.X, sprite.viewport.Y), Vector2.Zero, Vector2.One);
            var high = Vector2.Clamp(new(sprite.viewport.X + sprite.viewport.Z, sprite.viewport.Y + sprite.viewport.W), Vector2.Zero,
                Vector2.One);
            Clear(sheet, new(low, high.X - low.X, high.Y - low.Y), camera.Background);
            if (sprite.IsSticker)
            {
                RenderSticker(sprite, sheet, cornerRadius);
                return;
            }
            (camera.Place.Position, camera.Place.Rotation, camera.HalfHeight) = (sprite.cameraPosition, sprite.rotation, sprite.cameraSize);
            // The action relies on the camera's position, rotation and height set just before. It
            // is not called for stickers.
            draw(sprite.renderTexture, sprite.bricks.Exists(brick => brick.TransparentRenderers.Count > 0));
        }
        finally
        {
            foreach (var (shown, layer) in layers) shown.Layer = layer;
        }
    }

    private void RenderSticker(BrickSpriteData sprite, RenderTarget sheet, float cornerRadius)
    {
        // Without a mesh or material the sprite's area stays in the background colour, and the
        // other sprites are still drawn.
        if (sprite.bricks[0].DieCut?.meshRenderer is not { Mesh: { } mesh, Material: { } picture })
        {
            EngineLog.Warning($"Sticker DieCut not found [{sprite.bricks[0].Name}]");
            return;
        }
        var material = stickerDieCutMtl ??= new(SpriteShaders.Find(DieCut));
        var global = Material.Global;
        global.Set("_UVRect", sprite.StickerUVRect);
        // Size in pixels, so that the corner radius can be in pixels too: a width of 0.25 in a
        // sheet of 1024 gives 256.
        global.Set("_Data", new Vector4(sprite.spriteRect.Z * sheet.Width, sprite.spriteRect.W * sheet.Height, cornerRadius,
            IsQuarter(sprite.AdjustmentRotation) ? 1 : 0));
        global.Set(Constants.SHADER_MAIN_TEX, picture.GetMainTexture());
        Painter.OutOfTurn(() =>
        {
            Painter.Into(sheet);
            // The shader stretches the sticker over its whole target, so this area alone decides
            // where it lands. The matrix below has no say, as the shader takes positions from the
            // texture coordinates.
            Painter.Area(new Vector2(sprite.viewport.X, sprite.viewport.Y) * sheet.Size,
                new Vector2(sprite.viewport.Z, sprite.viewport.W) * sheet.Size);
            Painter.Draw(mesh, material, Matrix4x4.Identity);
        });
    }

    private static void Clear(RenderTarget sheet, Vector4 viewport, Color color)
    {
        Material.Global.Set("_Viewport", viewport);
        Material.Global.Set("_Color", color);
        Cover(sheet, viewportClearMat!, ClearPass);
    }

    private void MarkUp(RenderTarget sheet)
    {
        var material = primitveMtl ??= new(SpriteShaders.Find(Primitive));
        material.Set("_RectColor", new Color(1, 0, 0));
        material.Set("_PivotColor", new Color(0, 1, 0));
        foreach (var sprite in _items)
        {
            var low = new Vector2(sprite.spriteRect.X, sprite.spriteRect.Y) * sheet.Size;
            var size = new Vector2(sprite.spriteRect.Z, sprite.spriteRect.W) * sheet.Size;
            // Two corners here, not corner and size as in the viewports. The dot's middle is in
            // pixels as well: from 100, with a size of 50 and a pivot of 0.5, it lies at 125.
            material.Set("_Rect", new Vector4(low, low.X + size.X, low.Y + size.Y));
            material.Set("_Data", new Vector4(low + size * sprite.pivot, 5, 5));
            Cover(sheet, material, 0);
        }
    }

    private static void Cover(RenderTarget sheet, Material material, int pass) => Painter.OutOfTurn(() =>
    {
        Painter.Into(sheet);
        Painter.Cover(material, null, pass);
    });
}
