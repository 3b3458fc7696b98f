/*
 * Shows a set built up to one step, with controls for the effects and passes of its picture. Build
 * reads the brick ids of each step, then makes the camera and the pipeline, and shows the first
 * step once the stage has its bricks. The buttons change brick visibility, camera values or the
 * choice of passes; the last needs a new pipeline, which ChangePipeline makes from the fields off
 * and cascades. Measure draws extra pictures with the current pipeline and writes the times into a
 * label.
 */
using System.Diagnostics;
using System.Numerics;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.ThreeD;
using Gallery.ModelToolkit;
using ModelToolkit.Model;
using Newtonsoft.Json.Linq;
using RenderingCore;
using RenderingCore.Quality;
using RenderingCore.Settings;

namespace Gallery.RenderingCore;

/// <summary>A set's step as it is seen while building.</summary>
public sealed class StepPicturePage : GalleryPage
{
    private const string Set = "81201";
    /// <summary>
    /// First is an index from zero, so 22 is the twenty-third step.
    /// </summary>
    private const int First = 22, Rounds = 10;

    private static readonly RenderPassType[] optional = [RenderPassType.Shadows, RenderPassType.AmbientOcclusion,
        RenderPassType.Transparent];

    /// <summary>
    /// ChangePipeline leaves these passes out. Build empties the set, but keeps the number of
    /// cascades from before.
    /// </summary>
    private readonly HashSet<RenderPassType> off = [];
    private string[][] steps = [];
    private ModelStage stage = null!;
    private SampleCamera camera = null!;
    private ZekoRenderPipeline pipeline = null!;
    private Label times = null!;
    private int at, cascades = 1;

    public override string Title => "A building step with all that its picture consists of";
    public override double BestAfter => 1;

    public override IEnumerable<PageState> States =>
    [
        new("Next step", () => ShowStep(at + 1)),
        new("Step before", () => ShowStep(at - 1)),
        new("Steps to come", () => Show(brick => brick.IsHidden, SceneBrickVisibility.Ghosted)),
        new("As silhouettes", () => Show(brick => brick.IsHidden || brick.IsGhosted, SceneBrickVisibility.Silhouette)),
        new("Turn", () => Look(45)),
        new("Blur", () => camera.EnableFinalBlur = !camera.EnableFinalBlur),
        new("Glow", () => camera.BloomIntensity = camera.BloomIntensity > 0 ? 0 : 2),
        new("Next tone curve", () => camera.tonemapping.mode = (TonemappingMode)(((int)camera.tonemapping.mode + 1) % 9)),
        .. optional.Select(pass => new PageState($"{pass} on or off", () =>
        {
            // Remove returns false if the pass was not in the set, and only then is it added, so
            // each press switches it over.
            if (!off.Remove(pass)) off.Add(pass);
            ChangePipeline();
        })),
        new("One cascade or four", () =>
        {
            // Swaps the two values: 5 - 1 = 4 and 5 - 4 = 1.
            cascades = 5 - cascades;
            ChangePipeline();
        }),
        .. Enum.GetValues<SrpGraphicsTier>().Select(tier => new PageState($"{tier}, moving", () =>
        {
            QualityManager.GraphicsTier = tier;
            // Holds the camera's StillFrames at 0 in each frame, so the picture counts as moving
            // until "Standing still" is pressed.
            camera.IsRestless = true;
        })),
        new("Standing still", () => camera.IsRestless = false),
        new("Measure", Measure),
    ];

    public override void Build(SceneObject root)
    {
        // Each inner array holds the brick ids of one step, taken from the first path of the first
        // instruction.
        steps = [.. JObject.Parse(File.ReadAllText(Path.Combine(Folders.Packaged, "sets", Set,
            Set + "M_1.json")))["buildingInstructions"]![0]!["paths"]![0]!["steps"]!
            .Select(step => step["brickAnimationData"]!.Select(brick => (string)brick["BrickId"]!).ToArray())];
        off.Clear();
        stage = new(null);
        // Converts an angle of 25.36 degrees across 1280 pixels to the one across 800. The
        // tangents scale, not the angles: tan 12.68° is about 0.225, times 0.625 gives 0.141, and
        // twice its arc tangent is about 16 degrees.
        var eye = new SceneObject("Step camera")
            .Add<Camera>(camera => camera.FieldOfView = 2 * MathF.Atan(MathF.Tan(25.36f / 2 * Turn.ToRadians) * 800 / 1280)
                / Turn.ToRadians);
        eye.Place.LocalAngles = new(30, 225, 0);
        camera = SampleCamera.AddTo(eye);
        // Needs the camera made just before, because the camera takes ownership of the pipeline.
        ChangePipeline();
        times = root.PutLabel("Times", "", 18, 400);
        times.Rect.Pin(Vector2.Zero, new(24, 24), new(420, 330));
        stage.Show(Set, () => ShowStep(First));
    }

    private void ChangePipeline()
    {
        var settings = new PipelineSettings { AutomaticQualityAdjustments = false, ShadowParameters = new() { CascadeCount = cascades } };
        // Starts from the default passes of the main camera and takes away those switched off,
        // which keeps the order of the rest.
        var all = settings.RenderPassCameraConfigurations.First(one => one.CameraType == ZRPCameraType.MainSceneCameraDP).RenderPasses;
        (pipeline as IDisposable)?.Dispose();
        pipeline = new ZekoRenderPipelineAsset
        {
            Settings = settings with
            {
                RenderPassCameraConfigurations = [
            new(ZRPCameraType.MainSceneCameraDP, [.. all.Except(off)])]
            }
        }.CreatePipeline();
        Pipeline.Current = camera.Own(pipeline);
    }

    private void ShowStep(int number)
    {
        // Stops at both ends: with 40 steps, 40 becomes 39 and -1 becomes 0. There must be at
        // least one step, as Clamp throws if the upper limit is below the lower.
        at = Math.Clamp(number, 0, steps.Length - 1);
        var mark = 0;
        foreach (var brick in stage.Bricks)
        {
            // Gives -1 for a brick that belongs to no step, and such a brick stays hidden.
            var step = Array.FindIndex(steps, step => step.Contains(brick.Brick.PersistentId));
            brick.RestoreMaterials();
            brick.SetVisibility(step >= 0 && step <= at ? SceneBrickVisibility.Visible : SceneBrickVisibility.Hidden, force: true);
            // Spreads the marks evenly between 0 and 1: three bricks in a step get 0.25, 0.5 and
            // 0.75.
            if (step == at) brick.ToggleSelectionMark(true, ++mark / (steps[at].Length + 1f));
        }
        Look(0);
    }

    private void Show(Predicate<SceneBrick> which, SceneBrickVisibility how)
    {
        foreach (var brick in stage.Bricks)
            if (which(brick)) brick.SetVisibility(how, force: false);
    }

    /// <summary>
    /// Moves the camera on a circle around the point 2.3 above the origin. Stepping back 42.3 along
    /// its own view direction keeps that point in the middle, and a turn of 0 only puts the camera
    /// in place.
    /// </summary>
    private void Look(float turn)
    {
        var place = camera.Place;
        place.LocalAngles = new(30, place.LocalAngles.Y + turn, 0);
        place.Position = new Vector3(0, 2.3f, 0) - place.Forward * 42.3f;
        (camera.LocalCamera.Near, camera.LocalCamera.Far) = (21, 85);
    }

    /// <summary>Draws some pictures as if the view moved, and shows the shortest time of each pass.</summary>
    private void Measure()
    {
        using var picture = new RenderTarget(1280, 800);
        var (pixel, least, began) = (new Texture(1, 1), new OrderedDictionary<RenderPassType, double>(), 0L);
        camera.StillFrames = 0;
        camera.LocalCamera.Target = picture;
        // The time of a pass includes the wait for its drawing. The clock restarts after that
        // wait, so the next pass is not charged for it.
        pipeline.PassEnded = pass =>
        {
            picture.ReadInto(pixel); // waits until all is drawn
            var time = Stopwatch.GetElapsedTime(began).TotalMilliseconds;
            // On the first round the default is the time itself, so the minimum starts there and
            // not at 0.
            least[pass] = Math.Min(least.GetValueOrDefault(pass, time), time);
            began = Stopwatch.GetTimestamp();
        };
        for (var i = 0; i < Rounds; i++)
        {
            began = Stopwatch.GetTimestamp();
            camera.LocalCamera.DrawNow();
        }
        // Must be taken off before the pixel is disposed, or later frames would still read into
        // it.
        pipeline.PassEnded = null;
        camera.LocalCamera.Target = null;
        pixel.Dispose();
        // The total adds the best time of each pass, which may come from different rounds, so it
        // can be lower than any single picture took.
        times.Text = string.Join('\n',
            [$"{QualityManager.GraphicsTier}: {least.Values.Sum():0.0} ms", .. least.Select(pass => $"{pass.Key} {pass.Value:0.0}")]);
    }
}
