using System.Numerics;
using Engine;
using Engine.Devices;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Chrome.LoadingScreen;
using InstructionsPlatform.DeveloperTools.DebugPanel;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Moments.Swap;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using InstructionsPlatform.Tracking;
using ProductGlue.Progress;
using ProductGlue.Tracking;

namespace ProductGlue;

/// <summary>Loads one path of a set, opens it at the builder's last position, and stores the progress.</summary>
public sealed partial class QelExperience : BaseZorvExperience
{
    private readonly QelExperienceAppSettings settings;
    private readonly FirstPath first;
    private readonly FranchiseData theme = FennixFranchise.Make();
    private readonly CancellationTokenSource loading;
    private ConfigurationAccessor? configuration;
    private SkuAssetAccessor? set;
    private SkuProgressController? progress;
    private TimelineContext? timeline;
    private IBaseTimelineViewControl? timelineView;
    private VisitDiary? diary;
    private IPerformanceMonitor performance = new NoPerformanceMonitor();
    private DeveloperTools? tools;

    internal QelExperience(LoadArgs loadArgs, BiLoadManager biLoadManager, QelExperienceAppSettings settings,
        IPlatformAppSettingsController settingsController, FirstPath first)
        : base(loadArgs, biLoadManager, settingsController, settings.ScreenState)
    {
        this.settings = settings;
        this.first = first;
        loading = first.Cancellation;
        ApplyCustomizations(theme);
        LoadingScreen.ShowLoading(first.SetProgress, first.PathProgress);
    }

    public event Action<string>? SkuLoaded;
    public event Action<SkuProgressSettings>? SkuProgressUpdated;

    internal bool IsPathOpen => timelineView is not null && !isOpening;

    public override void StartExperience()
    {
        if (Device.Orientation is Orientation.Portrait or Orientation.PortraitUpsideDown) Device.Orientation = Orientation.LandscapeLeft;
        Open(LoadSet);
    }

    public override void Notify(EventArgument argument)
    {
        base.Notify(argument);
        switch (argument)
        {
            case LoadingScreenBackButtonClickedEventArgument: loading.Cancel(); break;
            case SkuProgressEventArgument step:
                progress?.SaveCurrentStep(current.Model.Name, current.Path.Name, step.Step, step.TotalSteps); break;
            case BagOpenedEventArgument bag:
                progress?.DataModel.OpenBag(bag.BagIndex);
                progress?.Save();
                break;
            case ViewChangeEventArgument { SelectedViewInfo: { } view }: KeepWay(view); break;
            case SwapConfigSelectedEventArgument model: buildModel?.Invoke(model.SelectedSwapConfig.Name!); break;
            case ChoiceMomentDecisionEventArgument decision when !isOpening: GoOnWith(decision.Choice); break;
            case PreviousPathEventArgument when !isOpening && pathsBefore.TryPop(out var before): Change(before); break;
            case DebugUnlockPathsEventArgument: progress?.UnlockPaths(); break;
            case PathCompleteEventArgument or ExitTimelineEventArgument or ExitSwapSelectorEventArgument: RequestExperienceExit(); break;
        }
        diary?.Hear(argument);
        tools?.Hear(argument);
    }

    protected override void OnDispose()
    {
        loading.Cancel();
        TrackingService.SetContext(new PerformanceTrackingContext(performance));
        CloseView();
        performance.StopSession();
    }

    private void CloseView()
    {
        diary?.Close();
        tools?.Dispose();
        if (timelineView is not null)
        {
            ControlFactory.RemoveChild(timelineView);
            timelineView.Dispose();
        }
        timeline?.Cleanup();
        ForgetChoices();
        diary = null;
        tools = null;
        timelineView = null;
        timeline = null;
        VisibilityManager.Clear();
    }

    /// <summary>Runs a load. Afterwards either the view is open or the visit ends.</summary>
    private async void Open(Func<CancellationToken, Task> load)
    {
        isOpening = true;
        first.Pictures?.Pause();
        try
        {
            await load(loading.Token);
            first.Pictures?.GoOn();
            LoadingScreen.Hide();
            isOpening = false;
            ZEKOLogger.LogInfo(ZORVPlatformLogCategories.Loaders, "Start experience load completed!");
        }
        catch (OperationCanceledException) when (loading.IsCancellationRequested)
        {
            ZEKOLogger.LogInfo(ZORVPlatformLogCategories.Loaders, "Start experience was cancelled!");
            RequestExperienceExit();
        }
        catch (Exception error)
        {
            try { await HandleLoadFailException(error); }
            catch (Exception another) { EngineLog.Error(another, nameof(QelExperience)); }
            RequestExperienceExit();
        }
    }

    private async Task LoadSet(CancellationToken token)
    {
        if (LoadArgs.SkuId == "")
        {
            EngineLog.Error("No SKU ID given");
            throw new PlatformLoadingException("SkuFailedPopup");
        }
        var loaded = await first.Load();
        configuration = await BiLoadManager.GetConfigurationAccessor(token);
        configuration.FranchiseManager.SetDefaultFranchiseData(theme);
        configuration.FranchiseManager.SetFranchiseData(theme);
        StartAbTests(configuration.AbTestFrameworkConfig);
        set = loaded.Set;
        await OpenPath(loaded, token);
    }

    private async Task OpenPath(LoadedPath loaded, CancellationToken token)
    {
        var (subModel, path) = current = (loaded.Model, loaded.Path);
        if (progress is null)
        {
            LoadProgress(loaded.Set);
            SkuLoaded?.Invoke(LoadArgs.SkuId);
        }
        var record = progress!.DataModel.GetPath(subModel.Name, path.Name);
        var flags = new TimelineSelectionFlags(null, loaded.SubBuild.SubBuildDraft.SubBuild.Name);
        var choices = await LoadChoices(subModel, flags, token);
        token.ThrowIfCancellationRequested();

        if (IsTracked)
        {
            diary = new(this, LoadArgs.SkuId, subModel, path.Name,
                () => progress!.DataModel.GetSubModel(subModel.Name)!.IsSubmodelCompleted());
            if (performance is NoPerformanceMonitor)
            {
                performance = new PerformanceMonitor();
                performance.StartSession();
            }
        }
        // No frame is drawn from here on: the loading screen closes when the first step is ready.
        timeline = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, loaded.SubBuild) with
        {
            AdditionalBrickData = loaded.Global.AdditionalBrickData,
            LooseBricks = loaded.LooseBricks,
            BypassFiltersForBrickConflicts = settings.EnableAlignmentElements,
            ShouldUseBrickFirstPartTransformation = loaded.Set.SkuInfo.IsFourPlus,
            MultiBuilds = MultiBuildOptions.Expand,
            CameraProcessorPadding = GetCameraOffsets(),
        }) ?? throw Unknown("brick");
        OpenAsChosen(new()
        {
            AppSettings = settings, FranchiseManager = configuration!.FranchiseManager, SkuInfo = loaded.Set.SkuInfo, SubModel = subModel,
            TimelineSelectionFlags = flags, TimelineContext = timeline, ExperienceOldScaleRootCanvas = ExperienceRootCanvas,
            StartingStepIndex = record.savedStepIndex, StepCountThen = record.totalSteps, BookmarkIndex = record.bookmarkStep,
            FranchiseData = theme, OpenedBags = progress.DataModel.openedBagsList ??= [], HasPathBefore = pathsBefore.Count > 0,
            Choices = choices,
        }, record);
    }

    private void LoadProgress(SkuAssetAccessor set)
    {
        var persistence = LoadArgs.IgnoreProgress ? PersistenceFactory.CreateNoPersistence() : PersistenceFactory.CreatePrefsPersistence();
        var catalog = new SkuProgressCatalog(LoadArgs.ZekoUserGuid, persistence);
        catalog.Load();
        progress = catalog.GetSkuProgressController(set.SkuInfo);
        progress.SettingsSaved += saved => SkuProgressUpdated?.Invoke(saved);
        progress.Load();
    }

    /// <summary>
    /// The screen margins that are covered by the parts panel, the bar and, where it is shown, the count of copies, in pixels:
    /// left, bottom, right, top.
    /// </summary>
    public static Vector4 GetCameraOffsets() => new(
        ElementOverviewPresentation.GetCameraPadding(), StepNavigationPresentation.GetCameraPadding(ProgressVisuals.ProgressSlider), 0,
        MultiBuildPreviewPresentation.GetCameraPadding());

    internal static PlatformLoadingException Unknown(string what)
    {
        ZEKOLogger.LogWarning(ZORVPlatformLogCategories.Loaders, $"There is no {what}.");
        return new("SkuFailedPopup");
    }
}
