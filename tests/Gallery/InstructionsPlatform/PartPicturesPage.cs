/*
 * Shows what the snapshot services draw for parts, steps and sub-builds, one picture at a time
 * with a caption. Load fetches a set and builds an image service around its explosions manager;
 * the states then search for a fitting step with Next, have it drawn and pass the result to Put.
 * All searches share one position, so repeated clicks walk through the set. Sheets of many parts
 * go through ShowBatch, and ShowSprites uses a sprite service with a camera of its own.
 */
using System.Numerics;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using Gallery.RenderingCore;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using ModelToolkit.BrickSprites;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace Gallery.InstructionsPlatform;

/// <summary>The pictures of parts, groups, steps and sub-builds that panels and cards show.</summary>
public sealed class PartPicturesPage : GalleryPage
{
    private TexturePicture picture = null!;
    private Label text = null!;
    private StepCamera camera = null!;
    private TimelineContext? timeline;
    private ImageService images = null!;
    /// <summary>
    /// Index of the set in the list of sets, and of the step found last, which is −1 right after
    /// loading.
    /// </summary>
    private int set, at;

    public override string Title => "Pictures of bricks for panels and cards";
    public override double BestAfter => 3;

    public override IEnumerable<PageState> States =>
    [
        new("All parts of the set", ShowAll),
        new("Parts of the next step", () => ShowParts(step => step.EopBricks.Count > 0)),
        new("Parts with a sticker", () => ShowParts(step => step.EopBricks.Any(brick => brick.IsStickerBrick))),
        new("One brick", () => Show(step => step.Bricks.Count > 0, step => images.GetBrickSnapshot(step.Bricks.First(), null, (600, 600)))),
        new("From the front",
            () => Show(step => step.Bricks.Count > 0,
                step => images.GetAlignmentElementSnapshot(step.Bricks.First(), null, 1, (600, 300)).Picture)),
        new("For a card",
            () => Show(step => step.Bricks.Count > 0,
                step => images.GetConflictingElementSnapshot(step.Bricks.First(), null, 1, (600, 300)).Picture)),
        new("Next step",
            () => Show(_ => true,
                step => images.GetStepSnapshot(step, null, SnapshotSettings.Default with { OverrideTextureSize = (900, 600) }))),
        new("As its camera sees it",
            () => Show(_ => true,
                step => images.GetStepSnapshot(step, null, SnapshotSettings.Default with
                {
                    RecalculateFitting = false,
                    ClearBackground = true,
                    OverrideTextureSize = (900, 600),
                }))),
        new("Taken apart", () => Show(step => step.MainView.Explosions.Any(ExplodeExtension.HasArrows),
            step => images.GetStepSnapshot(step, null, SnapshotSettings.Default with
            {
                ClearBackground = true,
                OverrideExplosionMask = ExplosionMask.All,
                RenderArrows = true,
                OverrideTextureSize = (900, 600),
            }))),
        new("Next sub-build", () => Show(step => step.SubBuilds.Count > 0, step => images.GetSubBuildSnapshot(step.SubBuilds[0], null,
            SnapshotSettings.Default with
            {
                ClearBackground = true,
                OverrideExplosionMask = ExplosionMask.NoArrows,
                OverrideTextureSize = (900, 600),
            }))),
        new("Sprites of what is built", ShowSprites),
        new("Next set", () => _ = Load(set + 1)),
    ];

    public override void Build(SceneObject root)
    {
        camera = StepCamera.New();
        root.Add<Shape>(ground => ground.Tint = Color.Hex("F2F2F2"));
        picture = root.Put<TexturePicture>("Picture");
        text = root.PutLabel("Text", "", 18, 400);
        text.Rect.Pin(Vector2.Zero, new(24, 24), new(900, 30));
        // Not awaited, so the page appears at once and the picture follows when the set is loaded.
        // Until then the timeline is null, which the drawing methods check.
        _ = Load(SetTimeline.Sets.ToList().IndexOf("81201"));
    }

    private async Task Load(int number)
    {
        // Releases the previous set before its timeline is replaced.
        timeline?.Cleanup();
        // Wraps round, so the set after the last is the first again: with 5 sets, number 5 becomes
        // 0.
        set = number % SetTimeline.Sets.Count;
        timeline = await SetTimeline.Load(SetTimeline.Sets[set]);
        (images, at) = (new(camera, timeline.ExplosionsManager), -1);
        ShowAll();
    }

    /// <summary>Writes a picture of all parts of the set and the rectangles in which they are drawn.</summary>
    public override void WriteFiles(string folder)
    {
        // Without a loaded set there is nothing to write.
        if (timeline is null) return;
        var batch = new BrickGroupBatchSnapshotController(camera, camera.LocalCamera, timeline.ExplosionsManager);
        batch.TakeGroupBatchSnapshot(AllParts(), null, null, null);
        batch.SaveResult(Path.Combine(folder, $"parts-{SetTimeline.Sets[set]}.png"));
    }

    private void ShowAll()
    {
        if (timeline is not null) ShowBatch(AllParts(), null);
    }

    /// <summary>
    /// Takes one brick for each group key, in the order of the scene's list, and at most 60 of
    /// them, each as an entry of its own.
    /// </summary>
    private BatchBrickEntry[] AllParts() =>
        [.. timeline!.TimelineData.SceneBricksList.DistinctBy(SceneBrickExtensions.GetGroupKey).Take(60).Select(OneOf)];

    /// <summary>
    /// Puts the step's different parts on one sheet, followed by its sub-builds. Each sub-build is
    /// a single entry made of all bricks active in the current view of its last step.
    /// </summary>
    private void ShowParts(Predicate<QbxfStep> isMeant)
    {
        if (Next(isMeant) is not { } step) return;
        BatchBrickEntry[] parts = [.. step.EopBricks.DistinctBy(SceneBrickExtensions.GetGroupKey).Select(OneOf)];
        var built = step.SubBuilds.Select(one =>
            new BatchBrickEntry(null, [.. one.LastBiStep!.CurrentView.ActiveBricks], ElementOverviewGroupType.SimpleBuild));
        ShowBatch([.. parts, .. built], step);
    }

    private static BatchBrickEntry OneOf(SceneBrick brick) =>
        new(null, [brick], brick.IsStickerBrick ? ElementOverviewGroupType.Sticker : ElementOverviewGroupType.SingleBrick);

    /// <summary>
    /// Without a step, as for the whole set, the view is null too. The caption gives the number of
    /// entries and the half height that the snapshot reports.
    /// </summary>
    private void ShowBatch(BatchBrickEntry[] groups, QbxfStep? step)
    {
        var result = images.GetBrickGroupBatchSnapshot(groups, step, step?.MainView, null, true);
        Put(result.RenderTexture, $"{groups.Length} pictures, half height {result.OrthoSize:0.0}");
    }

    /// <summary>Shows all sub-builds of the set on one sheet, each as in its last view.</summary>
    private void ShowSprites()
    {
        if (timeline is null) return;
        var sheet = new BrickSpriteServiceZorv();
        sheet.Reset();
        // The sheet needs the explosions manager because BuiltThing sets and reverts temporary
        // explosions on it.
        sheet.SetExplosionsSource(timeline.ExplosionsManager);
        // Takes every sub-build of every step, each represented by its last step.
        foreach (var step in timeline.TimelineData.Steps.SelectMany(step => step.SubBuilds).Select(built => built.LastBiStep!))
        {
            var sprite = new BrickSpriteData { rotation = Turn.FromAngles(30, 215, 0), specificData = new BuiltThing(step.MainView) };
            sprite.SetBricks(step.MainView.ActiveBricks, processBricks: false);
            sheet.AddItem(sprite);
        }
        var made = new RenderTarget(1200, 600);
        // Viewports are computed from the size of the target once all items are added; the sprite
        // rectangles follow when there is a camera, and rendering comes last.
        sheet.ComputeViewports(made.Width, made.Height, 60, 60);
        var eye = new SceneObject("Camera of the sheet").Add<Camera>(eye => (eye.IsOrthographic, eye.Target) = (true, made));
        var parts = eye.Object.Add<PlatformEOPCamera>();
        sheet.ComputeSpriteRects(eye);
        sheet.RenderSprites(eye, Color.Clear, made, markUpSprites: false, stickerCornerRadius: 6, parts.ImmediateRender, clearFullRT: true);
        // The camera served only this one sheet, while the target lives on as the picture shown.
        eye.Object.DestroyNow();
        Put(made, $"{sheet.Items.Count} sprites");
    }

    /// <summary>
    /// Leaves the old picture in place if no step fits.
    /// </summary>
    private void Show(Predicate<QbxfStep> isMeant, Func<QbxfStep, RenderTarget> draw)
    {
        if (Next(isMeant) is { } step) Put(draw(step), step.Name ?? "");
    }

    /// <summary>
    /// Finds the next fitting step after the last one, going round at the end. With 10 steps,
    /// position 8 and matches at 2 and 8, it passes 9, 0 and 1 and returns step 2. A sole match is
    /// returned again each time.
    /// </summary>
    private QbxfStep? Next(Predicate<QbxfStep> isMeant)
    {
        // Checking that a match exists is what guarantees that the loop below ends.
        if (timeline?.TimelineData.Steps is not { } steps || !steps.Exists(isMeant)) return null;
        do at = (at + 1) % steps.Count;
        while (!isMeant(steps[at]));
        return steps[at];
    }

    private void Put(RenderTarget made, string says)
    {
        (picture.Texture, text.Text) = (made, $"{SetTimeline.Sets[set]}: {says}, {made.Width} × {made.Height}");
        var room = picture.Rect.ParentRect!.Size;
        // Shrinks the picture to fit its parent but never enlarges it. For 900 × 600 in a room of
        // 450 × 400 the factors are 0.5 and 0.67; the smaller wins and gives 450 × 300.
        picture.Rect.Pin(new(0.5f), default, made.Size * MathF.Min(1, MathF.Min(room.X / made.Width, room.Y / made.Height)));
    }

    /// <summary>
    /// Lets the sprite sheet treat a whole sub-build as one item, drawn from the given view.
    /// </summary>
    private sealed class BuiltThing(ViewInfo view) : IBrickSpriteSpecificDataZorv
    {
        public bool IsAssembly => true;
        public ViewInfo ActualView => view;
        /// <summary>
        /// Explosions are set without arrows for the time of drawing, and the method below takes
        /// them back. The two must stay a pair, since the manager is shared with the other pictures
        /// of the set.
        /// </summary>
        public void PreprocessBrick(IExplosionsManager? explosions) => explosions?.SetTemporaryExplosions(view, ExplosionMask.NoArrows);
        public void PostprocessBrick(IExplosionsManager? explosions) => explosions?.RevertTemporaryExplosions();
    }
}
