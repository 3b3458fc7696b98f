using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using Foundation.Events;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.LoadingScreen;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Tracking;
using UiTools.Layout;
using UiTools.Orientations;

namespace InstructionsPlatform.Experience;

/// <summary>
/// The root of all agents of one visit: it owns the shared services, creates agents on request, and receives every message that
/// no agent below has handled.
/// </summary>
public abstract class BaseZorvExperience : IBaseZorvExperience
{
    // In front of all canvases of the host.
    protected const int NaturalScaleCanvasOrder = RootCanvasOrder + 1;
    private const int RootCanvasOrder = 100;

    private readonly DependencyContainer services = new();
    private readonly HighRefreshRateManager highRefreshRateManager = new();
    private readonly OrientationManager orientationManager = new([Orientation.LandscapeLeft, Orientation.LandscapeRight]);
    private readonly BlurHandler blurHandler = new();
    private readonly AgentFactory agentFactory;
    private bool isDisposed;

    protected BaseZorvExperience(LoadArgs loadArgs, BiLoadManager biLoadManager, IPlatformAppSettingsController settingsController,
        TrackingScreen? cameFrom)
    {
        (LoadArgs, BiLoadManager, PlatformAppSettingsController) = (loadArgs, biLoadManager, settingsController);
        TrackingService = new(cameFrom);
        TrackingService.TrackingEvent += happened => TrackEvent?.Invoke(happened);
        AccessibilityFacade.InteractionTriggered += OnAccessibilityInteraction;
        LocalizationService.Initialize();
        LocalizationService.SetCurrentLocale(loadArgs.Locale);
        settingsController.SettingsSaved += OnPlatformSettingsUpdated;
        services.Bind<IAudioManager>(AudioManager);
        services.Bind(settingsController);
        services.Bind(DebugSettings);
        services.Bind(highRefreshRateManager);
        services.Bind<ILocalizationService>(LocalizationService);
        services.Bind(biLoadManager.OstrelService);
        services.Bind<ITrackingService>(TrackingService);
        AudioManager.SetMusicEnabled(settingsController.GetMusicStatus());
        AudioManager.SetSfxEnabled(settingsController.GetSfxStatus());

        ExperienceRootCanvas = NewCanvas("BaseCanvas", RootCanvasOrder);
        ExperienceNaturalScaleRootCanvas = NewCanvas("NaturalScalingCanvas", NaturalScaleCanvasOrder);
        agentFactory = new(new(new(), highRefreshRateManager, LocalizationService, orientationManager), services);
        ControlFactory = new(this, this);
        PopupManager = ControlFactory.Create<IPopupManagerControl, CreatePopupManagerOptions>(new(),
            new() { Insert = SortOrderArgument.InsertType.Top }, ExperienceNaturalScaleRootCanvas);
        LoadingScreen = ControlFactory.Create<ILoadingScreenControl>(
            new() { Insert = SortOrderArgument.InsertType.Bellow, Target = PopupManager.GetUIPresentationSortOrder() },
            ExperienceNaturalScaleRootCanvas);
    }

    public event Action<PlatformUserSettings>? UserSettingsUpdated;
    public event Action? RequestExperienceExitEvent;
    public event Action<TrackingEvent>? TrackEvent;

    public DebugSettingsController DebugSettings { get; } = new();
    protected LoadArgs LoadArgs { get; }
    protected BiLoadManager BiLoadManager { get; }
    protected IPlatformAppSettingsController PlatformAppSettingsController { get; }
    protected AudioManager AudioManager { get; } = new();
    protected PlovoLocalizationService LocalizationService { get; } = new();
    protected TrackingService TrackingService { get; }
    protected IAbTestFramework AbTests { get; private set; } = new NoAbTestFramework();

    /// <summary>Whether the host tracks events. Without a listener no data about the builder are collected.</summary>
    protected bool IsTracked => TrackEvent is not null;
    protected ControlFactory ControlFactory { get; }
    protected IPopupManagerControl PopupManager { get; }
    protected ILoadingScreenControl LoadingScreen { get; }
    protected UiRect ExperienceRootCanvas { get; }
    protected UiRect ExperienceNaturalScaleRootCanvas { get; }

    public ScreenRefreshRate RefreshRate
    {
        get;
        set
        {
            field = value;
            Loop.FrameRate = Math.Min(Device.RefreshRate, 60) / ((int)value + 1);
        }
    } = ScreenRefreshRate.Half;

    public abstract void StartExperience();

    public virtual void OnExperienceExitBegin() => LoadingScreen.ShowLoading(new SubscribableProgress<float>());
    public void SetLoadingScreenImage(Sprite? picture) => LoadingScreen.SetProductImage(picture);

    public virtual void Notify(EventArgument argument)
    {
        blurHandler.Handle(argument);
        switch (argument)
        {
            case CreateControlEventArgument request: agentFactory.Create(request); break;
            case PopupEventArgument popup: PopupManager.ShowPopup(popup.PopupArguments); break;
            case DebugPopupEventArgument popup: PopupManager.ShowDebugPopup(popup.Message); break;
            case SetScreenRefreshEventArgument refresh: RefreshRate = refresh.RefreshRate; break;
            case TrackingStateEventArgument happened: Track(happened); break;
            case InputWithoutResponseEvent touches:
                Notify(TrackingEventFactory.TrackInputWithoutResponse(
                    LoadArgs.SkuId, touches.SubModelName, touches.PathName, touches.StepName, touches.Context, touches.SwipeCount,
                    touches.TapCount));
                break;
        }
    }

    public DebugRequestResponse? HandleDebugRequest(DebugRequest request) =>
        OnHandleDebugRequest(request) ?? ControlFactory.HandleDebugRequest(request);

    public void Dispose()
    {
        if (isDisposed) return;
        isDisposed = true;
        RefreshRate = ScreenRefreshRate.Full;
        PlatformAppSettingsController.SettingsSaved -= OnPlatformSettingsUpdated;
        AccessibilityFacade.InteractionTriggered -= OnAccessibilityInteraction;
        OnDispose();
        ControlFactory.Dispose();
        TrackingService.Dispose();
        AudioManager.Dispose();
        highRefreshRateManager.Dispose();
        orientationManager.Dispose();
    }

    /// <summary>Called while the agents still exist.</summary>
    protected virtual void OnDispose() { }

    protected void RequestExperienceExit() => RequestExperienceExitEvent?.Invoke();

    protected void StartAbTests(AbTestFrameworkConfig tests) => AbTests = new AbTestFramework(
        tests, new AbTestTrackingHandler(
            (name, details) => TrackingService.TrackEvent(new GenericEventContext(name, hasFullIdentifier: false, details))),
        new AbTestPrefsSerializationHandler(), new RandomWrapper());

    /// <summary>Applies the theme to the loading screen.</summary>
    protected void ApplyCustomizations(FranchiseData theme)
    {
        LoadingScreen.SetLoadingBarColors(theme.LoadingBarFullColor, theme.LoadingBarEmptyColor);
        LoadingScreen.SetBackgroundColor(theme.LoadingBackgroundColor);
        LoadingScreen.SetBackgroundImage(theme.LoadBackgroundImage());
        LoadingScreen.SetFranchiseData(theme);
    }

    /// <summary>Explains in a pop-up why the set cannot be loaded. The task completes when the pop-up has been closed.</summary>
    protected async Task HandleLoadFailException(Exception failure)
    {
        if (await LoadFailure.GetPopup(failure) is not { } name || isDisposed) return;
        var read = new TaskCompletionSource();
        PopupManager.ShowPopup(new() { PopupName = name, OnClose = () => read.TrySetResult() });
        await read.Task;
    }

    protected virtual DebugRequestResponse? OnHandleDebugRequest(DebugRequest request)
    {
        switch (request)
        {
            case DebugRequestClosePopup: PopupManager.ClosePopup(); return new();
            case DebugRequestPrimaryPopupAction: PopupManager.PrimaryAction(); return new();
            case DebugRequestSecondaryPopupAction: PopupManager.SecondaryAction(); return new();
            case DebugRequestHasActivePopup: return new DebugRequestResponse<bool>(PopupManager.HasActivePopup());
            case DebugRequestActivePopupDescription: return new DebugRequestResponse<string>(PopupManager.GetActivePopupDescription());
            case DebugRequestExitExperience: RequestExperienceExit(); return new();
            case DebugRequestSetDisableOdr odr: return Switch(settings => settings.disableOdr = odr.DisableOdr);
            case DebugRequestToggleSkipConfetti confetti: return Switch(settings => settings.skipConfetti = confetti.SkipConfetti);
            case DebugRequestToggleSkipTransitions transitions:
                return Switch(settings => settings.skipTransitions = transitions.SkipTransitions);
            default: return null;
        }
    }

    private DebugRequestResponse Switch(Action<DebugSettings> change)
    {
        change(DebugSettings.DataModel);
        DebugSettings.Save();
        return new();
    }

    private static UiRect NewCanvas(string name, int order)
    {
        var canvas = Canvas.New(name, order).Object;
        canvas.Add<NativeDeviceConstantPixelScaler>();
        return canvas.Rect;
    }

    /// <summary>Adds the number of the set to the event's own details.</summary>
    private void Track(TrackingStateEventArgument happened)
    {
        if (happened is TrackingCustomEventArgument message && TrackingEventFactory.ShouldAppendSku(message))
            message.SetSku(LoadArgs.SkuId);
        TrackingService.TrackEvent(happened.AsEvent());
    }

    private void OnAccessibilityInteraction() => Notify(TrackingEventFactory.AccessibilityInteractionEvent());

    private void OnPlatformSettingsUpdated(PlatformUserSettings settings) => UserSettingsUpdated?.Invoke(settings);
}
