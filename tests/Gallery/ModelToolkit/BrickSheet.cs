/*
 * Renders groups of bricks as sprites onto one shared render target and copies single pictures out
 * of it. Draw fills the list of items anew, lays out their viewports and renders them through a
 * camera that lives for that call. Cut reads a sprite's viewport, so it needs a Draw before it.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.BrickSprites;
using ModelToolkit.Model;
using ModelToolkit.Rendering;

namespace Gallery.ModelToolkit;

/// <summary>Small pictures of bricks on one sheet.</summary>
internal sealed class BrickSheet(int width, int height) : BrickSpriteService
{
    private static readonly Quaternion fromCorner = Turn.FromAngles(30, 215, 0), fromAbove = Turn.Look(-Vector3.UnitY, -Vector3.UnitZ);

    public RenderTarget Picture { get; } = new(width, height);

    /// <summary>Draws each group from above, all at the same scale.</summary>
    /// <param name="scale">Pixels for a centimetre; fewer when there is no room.</param>
    public void Draw(IEnumerable<IEnumerable<SceneBrick>> groups, float scale, bool hasFrames = false)
    {
        Reset();
        foreach (var group in groups)
        {
            var bricks = group.ToArray();
            // A group of exactly one brick with a DieCut is seen straight on, by turning the view
            // from above with the rotation of its place. Other groups get the view from a corner.
            var sprite = new BrickSpriteData { rotation = bricks is [{ DieCut: { } flat }] ? flat.Place.Rotation * fromAbove : fromCorner };
            sprite.SetBricks(bricks, processBricks: true);
            AddItem(sprite);
        }
        ComputeViewports(width, height, scale, scale);
        var camera = new SceneObject("Camera of the sheet").Add<Camera>(camera =>
        {
            (camera.IsOrthographic, camera.Clear, camera.Target) = (true, ClearMode.DepthOnly, Picture);
            camera.Mask = Layers.Mask(RenderConstants.EOP_OPAQUE_LAYER.GetMask(), RenderConstants.EOP_TRANSPARENT_LAYER.GetMask());
        });
        ComputeSpriteRects(camera);
        RenderSprites(camera, Color.Clear, Picture, hasFrames, stickerCornerRadius: 6, (_, _) => camera.DrawNow(), clearFullRT: true);
        camera.Object.DestroyNow();
    }

    /// <summary>Cuts one picture out of the sheet.</summary>
    public Texture Cut(BrickSpriteData sprite)
    {
        // Viewports are fractions of the sheet: 0.25, 0.5, 0.125, 0.125 on 2048 pixels gives left
        // 512, low 1024 and a size of 256 by 256.
        var (left, low) = ((int)(sprite.viewport.X * width), (int)(sprite.viewport.Y * height));
        var (wide, high) = ((int)MathF.Round(sprite.viewport.Z * width), (int)MathF.Round(sprite.viewport.W * height));
        var whole = Picture.ToTexture().Pixels();
        var cut = new Pixel[wide * high];
        // Copies row by row, because rows lie width pixels apart in the sheet but wide pixels
        // apart in the cut.
        for (var y = 0; y < high; y++) whole.Slice((low + y) * width + left, wide).CopyTo(cut.AsSpan(y * wide));
        var texture = new Texture(wide, high);
        texture.SetPixels(cut);
        return texture;
    }
}
