/*
 * Draws groups of bricks into one shared picture and reports the rectangle in which each group
 * lies. A snapshot first sets up Config, then changes the bricks for a short time (layers,
 * positions, explosions, flat stickers), takes the screenshot and undoes the changes in reverse
 * order. The packing happens in a camera callback, which fills the entries and the orthographic
 * size for the result. The result refers to the shared container, so it must be used before the
 * next snapshot or GiveBack.
 */
using System.Numerics;
using Engine.ThreeD;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;
using RenderingCore.Cameras;
using RenderingCore.Quality;

namespace InstructionsPlatform.Snapshots;

/// <summary>Draws any number of brick groups into one picture. The controller owns the picture and reuses it.</summary>
public sealed class BrickGroupBatchSnapshotController : SnapshotController
{
    /// <summary>Lower screens count as this high, so that their pictures hardly lose detail in coarser tiers.</summary>
    private const int FullHeight = 1080;

    private readonly IExplosionsManager? explosionsManager;
    private readonly SnapshotRowPacker packer = new();
    private readonly BrickDataBackup layers = new();
    /// <summary>
    /// Two backups, because disposing one restores everything in it: homes keeps the positions of
    /// bricks in flight, places the positions of all bricks just before the shot.
    /// </summary>
    private readonly BrickTransformBackup places = new(), homes = new();
    private readonly List<SceneBrick> all = [];
    private readonly RenderTarget container = new(1, 1) { Name = "PrepareRenderTexture" };
    /// <summary>
    /// Kept after the snapshot so that SaveResult can mark the same rectangles.
    /// </summary>
    private IReadOnlyList<SnapshotObjectEntry> entries = [];

    public BrickGroupBatchSnapshotController(ZRPCamera hostCamera, Camera? camera, IExplosionsManager? explosionsManager)
        : base(hostCamera, camera)
    {
        this.explosionsManager = explosionsManager;
        ApplyCustomConfig();
        Config.Model = new(default, new(1e6f)); // large enough for the same light on all parts
    }

    /// <inheritdoc cref="IImageService.GetBrickGroupBatchSnapshot"/>
    public BrickGroupBatchSnapshotResult TakeGroupBatchSnapshot(
        IReadOnlyList<BatchBrickEntry> bricks, BiStep? biStep, ViewInfo? viewInfo, float? maximumOrthoSize,
        Func<IReadOnlyList<Vector2>, float>? getPixelsOfUnit = null)
    {
        all.Clear();
        foreach (var entry in bricks) all.AddRange(entry.Bricks);
        Aim(container, null);
        Config.TargetTextureSize = GetContainerSize();
        Config.EnableTransparentRendering = TransparencyOf(all.Exists(static brick => brick.IsTransparent));

        entries = [];
        var orthoSize = 0f;
        // The callback assigns entries and orthoSize, so both are read only after TakeScreenshot.
        // Part becomes the area from the origin to the farthest right and upper edges: rectangles
        // (0, 0, 100, 50) and (100, 0, 60, 80) give (160, 80), and no entries give zero.
        Config.CustomCameraTransformProvider = camera =>
        {
            camera.Clear = ClearMode.Color;
            entries = packer.PackObjects(camera, bricks, container.Size, viewInfo, maximumOrthoSize, getPixelsOfUnit, out orthoSize);
            Config.Part = new(Vector2.Zero,
                entries.Aggregate(Vector2.Zero,
                    static (high, one) => Vector2.Max(high, new(one.UVRect.X + one.UVRect.Z, one.UVRect.Y + one.UVRect.W))));
        };
        // Only a group of exactly one brick with a die cut and its renderer is laid flat; stickers
        // in larger groups stay as they are on the model.
        var stickers = bricks.Where(static entry => entry.Bricks is [{ DieCut.meshRenderer: not null }])
            .Select(static entry => entry.Bricks[0]).ToArray();
        // The backups are filled inside their using blocks, so layers and positions are restored
        // even if a later step throws.
        using (layers)
        using (homes)
        {
            layers.BackupAndChangeLayers(all);
            homes.BackupAndLand(all);
            // Must follow the landing and precede the places backup, so that places records the
            // positions that hold once the explosions are set up. Without a view that applies,
            // null is passed.
            using var explosions = new PictureExplosions(explosionsManager, ShowsAsInView(bricks, biStep, viewInfo) ? viewInfo : null,
                ExplosionMask.All);
            using (places)
            using (new FlatStickers(stickers))
            {
                places.BackupTransforms(all);
                TakeScreenshot();
            }
        }
        return new(container, entries, orthoSize);
    }

    /// <summary>Saves the last picture as PNG, with a red field under each group, to check their layout.</summary>
    public void SaveResult(string filePath)
    {
        using var picture = container.ToTexture();
        picture.Edit(pixels =>
        {
            // Rectangles are in pixels and are widened to whole columns, then cut at the picture's
            // edge: X 10.5 with width 20.2 covers columns 10 to 30. Alpha rises by 128 up to 255,
            // so empty ground becomes half transparent and opaque bricks stay opaque.
            foreach (var (_, rect, _) in entries)
                for (var y = (int)rect.Y; y < Math.Min(rect.Y + rect.W, picture.Height); y++)
                    foreach (ref var pixel in pixels.AsSpan(y
                        * picture.Width)[(int)rect.X..Math.Min((int)MathF.Ceiling(rect.X + rect.Z), picture.Width)])
                        pixel = pixel with { R = 255, A = (byte)Math.Min(pixel.A + 128, 255) };
        });
        picture.SaveAsPNG(filePath);
    }

    /// <summary>Releases the picture's memory until the next snapshot.</summary>
    public override void GiveBack()
    {
        base.GiveBack();
        // The container is created by this class, so it is released here in addition to what the
        // base class gives back.
        container.GiveBack();
    }

    /// <summary>Whether the bricks are drawn as in the view: this applies to assemblies, parts that bend, and extra views.</summary>
    private static bool ShowsAsInView(IReadOnlyList<BatchBrickEntry> entries, BiStep? step, ViewInfo? view) => view is not null
        && (view.Name != step?.MainView.Name
            || entries.Any(static entry =>
                entry.Bricks.Count > 1 || entry.Bricks.Any(static brick => brick.Renderers.Exists(static one => one is SkinnedView))));

    private (int Width, int Height) GetContainerSize()
    {
        var (width, height) = ((int)HostCamera.LocalCamera.PixelSize.X, (int)HostCamera.LocalCamera.PixelSize.Y);
        var factor = QualityManager.GetResolutionFactorForTier(QualityManager.GraphicsTier);
        // The limit only ever shrinks the picture and keeps its proportions. On a 1280 x 720
        // screen a factor of 0.75 gives 810, which is not below 720, so the size stays; a factor
        // of 0.5 gives 540 and a picture of 960 x 540.
        var limit = (int)Math.Round((double)(factor * Math.Max(height, FullHeight)));
        return limit < height ? ((int)((float)limit / height * width), limit) : (width, height);
    }

    /// <summary>Shows stickers flat, as on their sheet, instead of bent as in the model.</summary>
    private readonly struct FlatStickers : IDisposable
    {
        private readonly SceneBrick[] bricks;

        public FlatStickers(SceneBrick[] bricks)
        {
            this.bricks = bricks;
            foreach (var brick in bricks) Show(brick, flat: true);
        }

        public void Dispose()
        {
            // Sets the parts active and the die cut inactive instead of restoring a recorded
            // state, so it relies on the stickers having been shown that way before.
            foreach (var brick in bricks) Show(brick, flat: false);
        }

        private static void Show(SceneBrick brick, bool flat)
        {
            foreach (var part in brick.Parts) part.Object.Active = !flat;
            // The die cut cannot be null here, because the selection of stickers requires one with
            // a renderer.
            brick.DieCut!.Object.Active = flat;
        }
    }
}
