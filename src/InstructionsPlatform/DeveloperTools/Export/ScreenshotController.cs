using Engine.Machine;
using Engine.Maths;
using Engine.Storage;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Utilities;
using Newtonsoft.Json;

namespace InstructionsPlatform.DeveloperTools.Export;

/// <summary>Goes through all steps of a view and saves their pictures and data.</summary>
/// <param name="view">The view. Pictures of bags and parts leave it on another step.</param>
public sealed class ScreenshotController(ScreenshotControllerParameters parameters, ExportFolder folder, TransitionTools view)
{
    private const double Moment = 0.1;

    private static readonly JsonSerializerSettings json = new()
    {
        Formatting = Formatting.Indented,
        NullValueHandling = NullValueHandling.Ignore,
    };

    private readonly FullScreenScreenshotController screen = new(view.ImageService!.HostCamera, view.ImageService.HostCamera.LocalCamera);

    public BricksCsvStorage? BrickNames { get; init; }

    /// <summary>Whether the export takes pictures of the whole screen, which change the view.</summary>
    private bool TakesScreen => parameters.IncludeBags || parameters.IncludeEop;

    /// <exception cref="OperationCanceledException">The export was cancelled because the view is needed for something else.</exception>
    public async Task ProcessScreenshots(IProgress<float>? progress = null, CancellationToken cancel = default)
    {
        var steps = view.TimelineContext.TimelineData.Steps;
        var openedBags = new HashSet<int>();
        var captured = 0;
        if (TakesScreen)
            foreach (var control in view.HideableControls) control.HideImmediate();
        try
        {
            foreach (var (at, step) in steps.Index())
            {
                var bag = step.Bags.FirstOrDefault(); // 0 for none
                if (parameters.IncludeBags && bag > 0 && bag != captured) await CaptureBag(captured = bag, step);
                if (parameters.IncludeEop && step.HasEopContent) await CaptureParts(step);
                var picture = TakeStep(step);
                if (parameters.ExportStepJsonData) Describe(step, picture, bag > 0 && openedBags.Add(bag) ? bag : null);
                progress?.Report((at + 1f) / steps.Count);
                await Frames.Next();
                cancel.ThrowIfCancellationRequested();
            }
        }
        finally
        {
            screen.Dispose();
            if (TakesScreen && !cancel.IsCancellationRequested)
            {
                view.ElementOverviewControl.ShowImmediate(ElementOverviewState.Open);
                foreach (var control in view.HideableControls) control.ShowImmediate();
            }
        }
    }

    private async Task CaptureBag(int bag, BiStep step)
    {
        if (view.BagVisualizer is not { } visualizer || view.BagService is not { } bags) return;
        Chance.Seed(bag); // gives the bag's parts the same positions in each export
        view.ElementOverviewControl.HideImmediate();
        view.StepVisualizer.HideBricks(0);
        if (step.MainView.CameraData is { } camera) view.StepVisualizer.MoveCamera(camera, 0);
        visualizer.Show(bag, isTransparent: true, bags.GetBricksForBag(bag), [], null, null);
        await Frames.Delay(Moment);
        await Frames.Until(visualizer.IsShowingBag);
        SafeFile.Write(folder.GetFilePath(step, "Bag"), Window.DevicePicture());
        visualizer.Hide();
        view.StepVisualizer.SetBypassRenderingState(false);
    }

    private async Task CaptureParts(BiStep step)
    {
        view.ElementOverviewControl.SetStepInfo(step, seamless: false);
        var isShown = false;
        view.ElementOverviewControl.Show(ElementOverviewState.Fullscreen, () => isShown = true);
        await Frames.Until(() => isShown);
        await Frames.Delay(Moment);
        await screen.CaptureUiScreenshot(folder.GetFilePath(step, "Eop"));
    }

    /// <summary>Saves the picture and returns its path; empty for a step without an id.</summary>
    private string TakeStep(BiStep step)
    {
        if (string.IsNullOrEmpty(step.Id)) return "";
        var file = folder.GetFilePath(step, "Step");
        using var picture = view.ImageService!.GetStepSnapshot(step, null, new()
        {
            ClearBackground = parameters.ClearStepBackground,
            OverrideExplosionMask = parameters.OverrideExplosionMask,
            RenderArrows = parameters.RenderArrows,
        });
        picture.SaveAsPNG(file);
        return file;
    }

    private void Describe(QbxfStep step, string picture, int? bag)
    {
        var file = folder.GetFilePath(step, "StepJson", ".json");
        var path = picture == "" ? "" : Path.GetRelativePath(folder.Session, picture).Replace('\\', '/');
        SafeFile.Write(file, JsonConvert.SerializeObject(StepJsonStructure.Of(step, path, bag, BrickNames), json));
        ZEKOLogger.LogInfo(ZORVPlatformLogCategories.Generic, $"step data saved to JSON file: {file}");
    }
}
