using System.Numerics;
using Engine;
using Engine.Machine;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;
using ModelToolkit.Settings;
using ModelToolkit.Utilities;
using RenderingCore.Quality;

namespace InstructionsPlatform.StepCameras;

/// <summary>Computes the camera for a view of a step, so that the important part of the model is visible beside all panels.</summary>
/// <param name="oldVersion">Whether the bricks are measured, because the boxes in old files are not reliable.</param>
/// <param name="padding">The area that panels cover, in pixels: left, bottom, right, top.</param>
public sealed class StepCameraProcessor(IExplosionsManager explosions, bool oldVersion, Vector4 padding, bool hasPreferredFitting)
{
    private const float WDQ_ASPECT_RATIO = 1.5f, FittingMinDistance = 20, OrthographicDistance = 20, CentimetresOfInch = 2.54f;

    // In pixels of a screen with the reference height.
    private const float FittingPadding = 55, LeastPadding = 25, ClickIconSpace = 80, ReferenceHeight = 800;

    private static readonly CameraFittings nothing = new(default, default, default, default, default);

    private readonly ModelShapes shapes = new();
    private Camera? eye;

    public Vector4 Padding => padding;

    /// <summary>Whether cameras show whole boxes instead of the model's outline, which leaves room for steps to share a camera.</summary>
    public bool ShowsWholeBoxes { get; init; }

    /// <summary>A camera for calculations only, which never draws.</summary>
    private Camera Eye
    {
        get
        {
            if (eye.Exists()) return eye!;
            var home = new SceneObject("temporaryCamera") { Active = false };
            return eye = home.Add<Camera>();
        }
    }

    /// <param name="viewportWidth">The width in pixels. If it or the height is 0, the whole screen is used.</param>
    /// <param name="ownPadding">Replaces the usual padding.</param>
    /// <param name="ignorePadding">Whether the padding is ignored, except at the bottom, where the navigation stays.</param>
    /// <param name="fixedZoom">The <see cref="StepCameraData.ReferenceZ"/> of another camera, to use the same distance.</param>
    public StepCameraData Compute(BiStep step, ViewInfo view, int viewportWidth = 0, int viewportHeight = 0, Vector4? ownPadding = null,
        bool ignorePadding = false, float? fixedZoom = null) =>
        Compute(step, view, null, FrameOf(viewportWidth, viewportHeight, ownPadding), ignorePadding, fixedZoom);

    /// <summary>Computes a camera that shows these bricks from the direction of the view.</summary>
    public StepCameraData ComputeZoom(ViewInfo view, IReadOnlyCollection<SceneBrick> bricks, int viewportWidth = 0, int viewportHeight = 0,
        Vector4? ownPadding = null) =>
        Compute(new CustomBiStep(view), view, ConstructCustomFitting(bricks), FrameOf(viewportWidth, viewportHeight, ownPadding),
            ignorePadding: false, null);

    /// <summary>Returns null if there are no bricks.</summary>
    public Fitting? ConstructCustomFitting(IReadOnlyCollection<SceneBrick> bricks) =>
        bricks.Count == 0 ? null : new(BoundsUtils.GetBounds(bricks, BoundsUtils.BoundType.MeshBounds));

    public Fitting? ConstructCustomFitting(SubBuildInfo subBuild) => ConstructCustomFitting(subBuild.GetSceneBricks());

    /// <summary>Returns the box around the new bricks of the step; if there are none, around all visible ones.</summary>
    public Fitting? ConstructCustomFitting(BiStep step)
    {
        SceneBrick[] bricks = [.. step.EopBricks.Concat(step.BricksInSubBuilds).Concat(step.BricksInMultiBuilds)
            .Except(step.DisabledBricks)];
        return ConstructCustomFitting(bricks.Length > 0 ? bricks : step.MainView.ActiveBricks);
    }

    public static bool HasValidFittings(ViewInfo view) => view.CameraFittings is { } boxes
        && (new Fitting(boxes.CameraRange).IsValid || new Fitting(boxes.SubBuildElements).IsValid
            || new Fitting(boxes.VisibleElements).IsValid || new Fitting(boxes.InBricks).IsValid);

    /// <summary>Corrects the distances of cameras that have no focus point in front of them.</summary>
    public static void FixDistances(IEnumerable<BiStep> steps)
    {
        foreach (var data in steps.Select(static step => step.MainView.CameraData).OfType<StepCameraData>())
        {
            if (data.FocusPointDistance < 0.1f)
            {
                var distance = Vector3.Dot(data.Forward, data.Target - data.Position);
                if (distance < 0.1f) distance = Vector3.Dot(data.Forward, data.RotationPoint - data.Position);
                (data.FocusPointDistance, data.MaxZoomOutDistance) = (distance, 2 * distance);
            }
            if (Vector3.Distance(data.Position, data.Target) < 0.1f) data.Target = data.Position + data.Forward * data.FocusPointDistance;
        }
    }

    public void Cleanup()
    {
        if (eye.Exists()) eye!.Object.Destroy();
        eye = null;
    }

    private Frame FrameOf(int width, int height, Vector4? ownPadding)
    {
        if (width < 1 || height < 1) (width, height) = QualityManager.GetBaseScreenSize();
        return new(width, height, ownPadding ?? padding);
    }

    private StepCameraData Compute(BiStep step, ViewInfo view, Fitting? external, Frame frame, bool ignorePadding, float? fixedZoom)
    {
        var camera = view.Camera ?? throw new InvalidOperationException($"The view {view.Name} has no camera.");
        var place = Eye.Place;
        place.Rotation = camera.Transformation.Rotation.PlovoValue * Turn.About(Vector3.UnitY, 180);
        (Eye.Aspect, Eye.FieldOfView) = ((float)frame.Width / frame.Height, GetFoV(camera, (float)frame.Width / frame.Height));

        // The view may rotate the model. Its boxes and its camera belong to the rotated model.
        var toModel = view.ModelTransformation.ToSceneMatrix().Back();
        var boxes = FindFittings(step, view) ?? view.CameraFittings ?? nothing;
        var data = new StepCameraData
        {
            InbricksFitting = Measured(step.EopBricks) ?? new Fitting(boxes.InBricks).Through(toModel),
            VisibleFitting = Measured(step.MainView.ActiveBricks) ?? new Fitting(boxes.VisibleElements).Through(toModel),
            SubbuildFitting = Measured(step.Parent?.GetSceneBricks() ?? (IReadOnlyCollection<SceneBrick>)[])
                ?? new Fitting(boxes.SubBuildElements).Through(toModel),
            RangeFitting = new Fitting(boxes.CameraRange).Through(toModel),
            Emt = toModel,
            Fov = Eye.FieldOfView,
            Orthographic = camera.Orthographic,
            OrthographicSize = Eye.HalfHeight,
            Padding = frame.Padding,
            InBricks = [.. step.Bricks, .. step.BricksInSubBuilds, .. step.BricksInMultiBuilds],
        };
        var isLast = step.IsLastInCurrentTimeline;
        var isMain = view.Name == step.MainView.Name || view.Type == ViewType.Extra && step.HasCustomization;
        data.ActualFitting = isLast && (isMain || external is null)
            ? data.VisibleFitting
            : external ?? ChooseFitting(step, view, boxes).Through(toModel);
        place.Rotation = data.Rotation = Quaternion.Normalize(Quaternion.CreateFromRotationMatrix(toModel) * place.Rotation);

        var actual = data.ActualFitting;
        // Exploded parts reach beyond the model's outline, so their corners are added.
        var shape = !ShowsWholeBoxes && step.Parent is { } subBuild ? shapes.In(actual.Bounds, subBuild, view) : [];
        if (view.Explosions.Count > 0 && shape.Count > 0) shape = [.. shape, .. CornersOfMoved(view)];
        var extra = isMain && !isLast && (!boxes.CameraRange.IsZero || Brings(step))
            ? new(FittingPadding)
            : new Vector4(shape.Count > 0 ? LeastPadding : 0);
        if (step.HasClickIcon) extra += new Vector4(ClickIconSpace, ClickIconSpace, 0, 0);
        extra *= frame.Height / ReferenceHeight;
        data.PaddingExtra = extra;
        frame = frame with { Padding = extra + (ignorePadding ? new(0, frame.Padding.Y, 0, 0) : frame.Padding) };

        var toCamera = Quaternion.Inverse(data.Rotation);
        (var position, data.ReferenceZ) = frame.FindCamera(
            [.. (shape.Count > 0 ? shape : actual.Corners).Select(corner => Vector3.Transform(corner - actual.Center, toCamera))], data.Fov,
            FittingMinDistance, fixedZoom);
        data.Position = actual.Center + Vector3.Transform(position, data.Rotation);
        data.RotationPoint = actual.Center;
        data.FocusPointDistance = Vector3.Distance(data.RotationPoint, data.Position);
        data.Target = data.Position + data.Forward * data.FocusPointDistance;
        var largest = new[] { data.VisibleFitting, data.RangeFitting, data.SubbuildFitting, data.InbricksFitting }.Aggregate(actual,
            Fitting.Larger);
        data.MaxZoomOutDistance = 2 * MathF.Max(data.FocusPointDistance, Vector3.Distance(largest.Center, data.Position));

        if (data.Orthographic && step.HasAlignmentValidation) CompareWithRealBricks(step, view, data, frame);
        else if (data.Orthographic) LookStraight(step, data, frame);
        data.FocusPointDistance = Vector3.Distance(data.Position, data.Target);
        return data;

        Fitting? Measured(IReadOnlyCollection<SceneBrick> bricks) => oldVersion ? ConstructCustomFitting(bricks)?.Through(toModel) : null;
    }

    private Vector3[] CornersOfMoved(ViewInfo view)
    {
        var parts = PartsOf(view.Explosions).ToHashSet();
        explosions.SetTemporaryExplosions(view, ExplosionMask.All);
        var moved = view.ActiveBricks.Where(brick => brick.Brick.Parts.Exists(parts.Contains))
            .Select(static brick => BoundsUtils.CalculateBounds(brick.Renderers, includeSkin: true)).OfType<Bounds>()
            .SelectMany(Utils.GetBoundsCorners).ToArray();
        explosions.RevertTemporaryExplosions();
        return moved;

        static IEnumerable<Part> PartsOf(IEnumerable<Explode> explosions) => explosions.SelectMany(static explosion =>
            explosion.ExplodedParts.Select(static one => one.Part).Concat(PartsOf(explosion.Explosions)));
    }

    private static bool Brings(BiStep step) =>
        step.HasEopContent && step.EopBricks.Count + step.BricksInSubBuilds.Count + step.BricksInMultiBuilds.Count > 0;

    /// <summary>Files without preferred boxes were made for screens with an aspect ratio of at most 3:2.</summary>
    private float GetFoV(CameraInfo camera, float aspect) => CameraInfo.GetVerticalFieldOfView(camera.HorizontalFieldOfView,
        hasPreferredFitting ? aspect : aspect < WDQ_ASPECT_RATIO ? aspect - 0.01f : WDQ_ASPECT_RATIO);

    private Fitting ChooseFitting(BiStep step, ViewInfo view, CameraFittings boxes)
    {
        if (!boxes.Preferred.IsZero && !oldVersion) return new(boxes.Preferred);
        EngineLog.Warning($"PreferredFitting.IsZero() on step {step.Name} ({step.ChronologicalIndex})");
        foreach (var box in (ReadOnlySpan<InstructionsLibrary.Geometry.Box>)[boxes.SubBuildElements, boxes.VisibleElements, boxes.InBricks])
            if (!box.IsZero) return new(box);
        explosions.SetTemporaryExplosions(view, ExplosionMask.All);
        var measured = ConstructCustomFitting(step);
        explosions.RevertTemporaryExplosions();
        return measured ?? new(default(Bounds));
    }

    /// <summary>Returns the boxes of the view, of the step's main view, or of the nearest earlier step that has any.</summary>
    private static CameraFittings? FindFittings(BiStep step, ViewInfo view)
    {
        if (HasBoxes(view)) return view.CameraFittings;
        if (step.MainView is not BiViewInfo main) return null;
        if (main.Name != view.Name && HasBoxes(main)) return main.CameraFittings;
        if (step is not QbxfStep { Parent: { } parent } own) return null;
        foreach (var before in Enumerable.Reverse(parent.GetPreviousSteps(own)))
        {
            if (HasBoxes(before.MainView)) return before.MainView.CameraFittings;
            if (before.IndexInCurrentTimeline == step.IndexInCurrentTimeline) return null;
        }
        return null;
    }

    private static bool HasBoxes(ViewInfo view) => view.CameraFittings is { } boxes
        && !(boxes.CameraRange.IsZero && boxes.SubBuildElements.IsZero && boxes.VisibleElements.IsZero && boxes.InBricks.IsZero);

    /// <summary>Sets up an orthographic camera, centred in the area that the panels leave free.</summary>
    private void LookStraight(BiStep step, StepCameraData data, Frame frame)
    {
        var (size, covered) = (data.ActualFitting.Bounds.ToCameraSpaceSize(Eye), frame.Padding);
        var free = Vector2.Max(new(frame.Width - covered.X - covered.Z, frame.Height - covered.Y - covered.W), Vector2.One);
        var pixel = MathF.Max(size.X / free.X, size.Y / free.Y);
        data.OrthographicSize = pixel * frame.Height / 2;
        data.Target = data.ActualFitting.Center
            - (Eye.Place.Right * (covered.X - covered.Z) + Eye.Place.Up * (covered.Y - covered.W)) * pixel / 2;
        data.Position = data.Target - data.Forward * OrthographicDistance;

        // The box may be as high as the finished model. The user rotates what is built so far, so its middle is used.
        if (step.MainView.ActiveBricks.Count == 0) return;
        var built = BoundsUtils.GetBounds(step.MainView.ActiveBricks, BoundsUtils.BoundType.MeshBounds).Center;
        data.RotationPoint += data.Forward * Vector3.Dot(built - data.RotationPoint, data.Forward);
    }

    /// <summary>Shows the model in its real size, or as large as there is room.</summary>
    private void CompareWithRealBricks(BiStep step, ViewInfo view, StepCameraData data, Frame frame)
    {
        explosions.SetTemporaryExplosions(view, ExplosionMask.All);
        data.ActualFitting = ConstructCustomFitting(step) ?? data.ActualFitting;
        var bounds = BoundsUtils.GetBounds(step.MainView.ActiveBricks, BoundsUtils.BoundType.MeshBounds);
        explosions.RevertTemporaryExplosions();

        var (bottom, isRealSize) = (data.Padding.Y / frame.Height, view.Type == ViewType.RealSize);
        var size = bounds.ToCameraSpaceSize(Eye);
        var room = new Vector2(1 - Constants.ORTHO_MIN_HORIZONTAL_SPACE_FOR_CHECKMARK,
            (isRealSize ? 1 : 1 - bottom) - Constants.ORTHO_MIN_VERTICAL_SPACE);
        var (screen, wanted) = (DeviceUtils.GetAspectRatio() * room.X / room.Y, size.X / MathF.Max(size.Y, 0.0001f));
        var isTooLarge = size.X > 2 * size.Y * DeviceUtils.GetAspectRatio() * room.X || room.Y < 0.5f;
        data.OrthographicSize = !isTooLarge ? size.Y : size.Y / 2 * (screen >= wanted ? 1 / room.Y : wanted / screen / room.X);
        var glass = new Vector2(frame.Width, frame.Height) * CentimetresOfInch / Window.GlassDpi;
        // The model stands in the middle of the view, so what the bar covers below has to stay free above, too.
        if (Window.IsGlassMeasured && size.X <= glass.X * room.X && size.Y <= glass.Y * MathF.Min(room.Y, 1 - 2 * bottom))
        {
            (data.OneToOne, data.OrthographicSize) = (true, glass.Y / 2);
            data.Framed = size.Y <= glass.Y * Constants.ORTHO_MAX_PERCENTAGE_OF_SCREEN_HEIGHT_FOR_FRAME
                && size.X <= glass.X * (1 - Constants.ORTHO_FRAME_HORIZONTAL_SIZE - Constants.ORTHO_MIN_HORIZONTAL_SPACE);
        }
        data.ProjectionMatrix = Camera.Orthographic(data.OrthographicSize * Eye.Aspect, data.OrthographicSize, Eye.Near, Eye.Far);

        data.Target = bounds.Center;
        if (!isRealSize) data.Target -= Eye.Place.Up * (size.Y / 2 * bottom + data.OrthographicSize * Constants.ORTHO_MIN_VERTICAL_SPACE);
        var distance = view.Camera!.Distance;
        if (distance < Eye.Near) distance = step.MainView.Camera?.Distance ?? 0;
        if (distance < Eye.Near) distance = bounds.Size.Length();
        data.Position = data.Target - data.Forward * distance;
    }
}
