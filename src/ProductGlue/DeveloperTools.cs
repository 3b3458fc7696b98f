using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.DeveloperTools.BrickAnimations;
using InstructionsPlatform.DeveloperTools.DebugPanel;
using InstructionsPlatform.DeveloperTools.Export;
using InstructionsPlatform.Loading.Content;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.TimelineView;
using InstructionsPlatform.Tracking;

namespace ProductGlue;

/// <summary>
/// Tools for makers of building instructions, shown over the instructions. They exist only if the program was started for
/// developers.
/// </summary>
public sealed class DeveloperTools : IDisposable
{
    private readonly ControlFactory agents;
    private readonly IBaseTimelineViewControl view;
    private readonly CancellationTokenSource leaving = new();
    private MiscDataSaver? saver;
    private bool isExporting;

    /// <param name="agents">The factory of the experience, so that the tools get its messages and end with it.</param>
    public DeveloperTools(ControlFactory agents, UiRect root, IBaseTimelineViewControl view)
    {
        (this.agents, this.view) = (agents, view);
        Panel = agents.Create<IDebugPanelControl>(new() { Insert = SortOrderArgument.InsertType.Top }, root);
        if (Ask<IControl>(new DebugRequestControlActiveInstance { Type = typeof(TopPanelControl) }) is ITopPanelControl row)
            row.AddElement(Panel, new(InsertFromLeft: true));
        var step = Ask<BiStep>(new DebugRequestCurrentStepInfo());
        Panel.HandleStepChange(step);
        if (Ask<TransitionTools>(new DebugRequestTransitionTools()) is not { ImageService: { } images, StepVisualizer: { } model }) return;
        Editor = agents.Create<IBrickAnimationsEditorControl, BrickAnimationsEditorOption>(
            new(images, images.HostCamera.LocalCamera),
            new() { Insert = SortOrderArgument.InsertType.Bellow, Target = Panel.GetUIPresentationSortOrder() }, root);
        Editor.SetContent(step);
        Panel.AddDebugButton("How bricks fly in", Editor.Toggle);
        Panel.AddDebugButton("Why the camera stands here", () =>
        {
            images.HostCamera.IsDebugVisualizationEnabled ^= true;
            model.ProcessFittings();
        });
    }

    public IDebugPanelControl Panel { get; }

    /// <summary>The editor for brick animations; null where there is no 3D view.</summary>
    public IBrickAnimationsEditorControl? Editor { get; }

    public void Hear(EventArgument argument)
    {
        switch (argument)
        {
            case GoToStepEventArgument wish: view.GoToStep(wish.StepName); break;
            case StepChangedEventArgument changed:
                Panel.HandleStepChange(changed.StepInfo);
                Editor?.SetContent(changed.StepInfo as BiStep);
                break;
            case RefreshButtonTappedEvent: Play(); break;
            case EnableDebugPanelEventArgument: Panel.ShowImmediate(); break;
            case SaveMiscDataEventArgument: saver?.SaveMiscData(); break;
            case TrackingCustomEventArgument counted: Panel.HandleTrackingEvent(counted.EventIdentifier, counted.Arguments); break;
            case DiagnosticsUpdatedEventArgument measured: Panel.SetDiagnosticsValue(measured.Name, measured.Value); break;
        }
    }

    /// <summary>Fills the panel with information and warnings about the current set.</summary>
    public void Describe(TimelineOptions options, ZorvAssetProvider assets)
    {
        var data = options.TimelineContext.TimelineData;
        if (options.SubModel is { } edited) saver = new(edited, options.SkuInfo.Id, data, assets, view);
        Panel.SetDiagnosticsValue(DebugConstants.BI_SkuId, options.SkuInfo.Id);
        Panel.SetDiagnosticsValue(DebugConstants.BI_CurrentPath, data.RootSubBuild.Name);
        if (options.SubModel is { } subModel)
        {
            Panel.SetDiagnosticsValue(DebugConstants.BI_ID, subModel.VxId);
            Panel.SetDiagnosticsValue(DebugConstants.BI_Platform, subModel.TargetPlatform);
            Panel.SetDiagnosticsValue(DebugConstants.BI_LastModifiedDate, subModel.LastModifiedDate);
            Panel.SetDiagnosticsValue(DebugConstants.BI_Revision, subModel.Revision);
            Panel.SetDiagnosticsValue(DebugConstants.BI_Maturity, subModel.Maturity);
            Panel.ValidateVisibilityRanges(
                subModel.BuildingExperience.BuildingInstructions.SelectMany(static instruction => instruction.VisibilityRanges));
        }
        Panel.AddDebugButton("Export all steps", () => Export(options).Unawaited());
        Panel.ValidateExplodedParts(data.Parts, data.Steps);
        Panel.ValidateKeshArgument(data.Steps);
    }

    /// <summary>Must be called before the view is disposed, because its top row holds the panel's button.</summary>
    public void Dispose()
    {
        leaving.Cancel();
        foreach (var tool in new IControl?[] { Panel, Editor })
        {
            if (tool is null) continue;
            agents.RemoveChild(tool);
            tool.Dispose();
        }
    }

    /// <summary>Plays the edited animations of the current step.</summary>
    private void Play()
    {
        if (Ask<TransitionTools>(new DebugRequestTransitionTools()) is not { StepVisualizer: { } model }
            || Ask<BiStep>(new DebugRequestCurrentStepInfo()) is not { } step) return;
        model.SetBrickAnimations(step.SceneBrickAnimationData);
        model.PlayBrickAnimations();
    }

    /// <summary>Exports the set into the user's own folder while the view is open.</summary>
    private async Task Export(TimelineOptions options)
    {
        if (isExporting || Ask<TransitionTools>(new DebugRequestTransitionTools()) is not { } parts) return;
        isExporting = true;
        try
        {
            var parameters = new ScreenshotControllerParameters
            {
                SKU = options.SkuInfo.Id,
                ExportStepJsonData = true,
                RenderArrows = true,
            };
            var progress = new Progress<float>(part => Panel.SetDiagnosticsValue("Exported", $"{part:P0}"));
            var folder = new ExportFolder(Path.Combine(Folders.User, "Screenshoter"), parameters, options.SubModel?.VxId ?? "");
            await new ScreenshotController(parameters, folder, parts).ProcessScreenshots(progress, leaving.Token);
            view.Notify(new DebugPopupEventArgument($"All steps are in{Environment.NewLine}{folder.Pack()}{Environment.NewLine}"));
        }
        catch (OperationCanceledException) { } // the export ends when the user leaves the instructions
        finally { isExporting = false; }
    }

    private T? Ask<T>(DebugRequest request) where T : class => (view.HandleDebugRequest(request) as DebugRequestResponse<T>)?.Result;
}
