using System.Collections;
using App.Configuration;
using App.Data;
using App.Sets.Links;
using App.UI.Navigation.Bars;
using App.UI.Navigation.Screens;
using App.UI.Navigation.Transitions;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using ServiceSdk;

namespace App.UI.Navigation;

/// <summary>
/// Owns all screens and navigation bars. They are created once, at the start; a change only moves them between the layers and switches them
/// on and off.
/// </summary>
public sealed partial class NavigationView : Component, INavigationView
{
    public const string ScreenTemplateLabel = "screen", NavigationBarTemplateLabel = "navigationBar",
        TransitionTemplateLabel = "transition";
    private const int LoadingSteps = 3;

    private readonly IMoskLogger logger = new MoskLogger<NavigationView>();
    private readonly List<NavigationScreenBase> allScreens = [];
    private readonly List<NavigationBarBase> allNavigationBars = [];
    private readonly Dictionary<TransitionConfigType, TransitionConfigBase> transitionConfigs = [];

    private SceneObject mainLayer = null!, overlayLayer = null!, navigationLayer = null!, popupLayer = null!, hiddenLayer = null!;
    private NavigationInteractionBlocker mainLayerBlocker = null!, overlayLayerBlocker = null!;
    private int completedLoadingSteps;
    private bool firstNavigationUpdate = true;
    private InputDispatcher? inputDispatcher;

    private INavigationController navigationController = null!;
    private Action<INavigationView>? addNavigationModelObserver, removeNavigationModelObserver;
    private ScreenFactory screenFactory = null!;
    private NavigationBarFactory navigationBarFactory = null!;
    private UserOnboardingManager userOnboardingManager = null!;
    private BuildConfiguration buildConfiguration = null!;
    private IDeepLinkingManager? deepLinkingManager;

    /// <summary>Tinted by fading transitions; lies over the screens and under the bars.</summary>
    [field: Designed] public Shape FadeLayerImage { get; set; } = null!;

    /// <summary>Covers everything while a deep link is being opened.</summary>
    [field: Designed] public Shape DeepLinkingFadeLayerImage { get; set; } = null!;

    /// <summary>From 0 to 1, while the screens are being created.</summary>
    public float LoadingProgress { get; private set; }

    /// <summary>True as soon as the first screen comes in.</summary>
    public bool LoadingComplete { get; private set; }

    /// <summary>Whether no open screen has to stay.</summary>
    internal bool CanBeInterrupted =>
        currentActiveScreen is not { CanBeInterrupted: false } && backgroundScreens.TrueForAll(static screen => screen.CanBeInterrupted);

    internal void InjectDependencies(INavigationController navigationController, INavigationModel navigationModel,
        ScreenFactory screenFactory,
        NavigationBarFactory navigationBarFactory, UserOnboardingManager userOnboardingManager, BuildConfiguration buildConfiguration,
        IDeepLinkingManager? deepLinkingManager)
    {
        this.navigationController = navigationController;
        this.screenFactory = screenFactory;
        this.navigationBarFactory = navigationBarFactory;
        this.userOnboardingManager = userOnboardingManager;
        this.buildConfiguration = buildConfiguration;
        this.deepLinkingManager = deepLinkingManager;
        if (deepLinkingManager is not null) deepLinkingManager.DeepLinkActionActivated += OnDeepLinkActivated;
        navigationModel.InitObserver(ref addNavigationModelObserver, ref removeNavigationModelObserver);
    }

    public bool HasScreen(UiScreenType type) => allScreens.Exists(screen => screen.ScreenType == type);

    public NavigationScreenBase GetScreenFromType(UiScreenType type) =>
        allScreens.Find(screen => screen.ScreenType == type) ?? throw new InvalidOperationException($"There is no screen {type}.");

    public NavigationBarBase GetNavigationBarFromType(UiNavigationBarType type) =>
        allNavigationBars.Find(bar => bar.BarType == type) ?? throw new InvalidOperationException($"There is no navigation bar {type}.");

    public void ScreenSetActive(UiScreenType uiScreenType, bool value) => GetScreenFromType(uiScreenType).Object.Active = value;
    public void DeactivateScreen(UiScreenType type) => ScreenSetActive(type, false);
    public void ActivateScreen(UiScreenType type) => ScreenSetActive(type, true);

    public void EnableTouchInput(bool enable)
    {
        if (enable) EnableInputDispatcher();
        else DisableInputDispatcher();
    }

    /// <summary>Removes the standard dimming, for screens that dim their background themselves.</summary>
    public void HideBlockers()
    {
        mainLayerBlocker.Hide();
        overlayLayerBlocker.Hide();
    }

    public void UpdateModel(INavigationModel navigationModel)
    {
        DeepLinkingFadeLayerImage.Tint = DeepLinkingFadeLayerImage.Tint.WithOpacity(navigationModel.IsDeepLinkFadeToBlack() ? 1 : 0);
        if (firstNavigationUpdate) OpenFirstScreen();
    }

    protected override void Created()
    {
        mainLayer = CreateLayer("LayerMain", 0);
        mainLayerBlocker = CreateBlocker("BlockerMain");
        overlayLayer = CreateLayer("LayerOverlay", -100);
        FadeLayerImage.Object.ChildIndex = Object.ChildCount;
        navigationLayer = CreateLayer("NavigationLayer", 0);
        overlayLayerBlocker = CreateBlocker("BlockerOverlay");
        popupLayer = CreateLayer("LayerPopup", -200);
        hiddenLayer = CreateLayer("LayerHidden", 0);
        DeepLinkingFadeLayerImage.Object.ChildIndex = Object.ChildCount;
        FadeLayerImage.On = false;
        Loop.FrameRate = 60;
        Run(Load());
    }

    protected override void EachFrame()
    {
        // Windows in front of the whole app handle the key themselves.
        if (Keys.WentDown(Key.Escape) && !ZEKORoot.HasOpenWindow && !Dialog.IsOpen) currentActiveScreen?.CloseOrReturn();
    }

    protected override void Destroyed()
    {
        removeNavigationModelObserver?.Invoke(this);
        if (deepLinkingManager is not null) deepLinkingManager.DeepLinkActionActivated -= OnDeepLinkActivated;
    }

    private SceneObject CreateLayer(string name, float depth)
    {
        var layer = new SceneObject(name, Object);
        layer.Rect.Fill();
        layer.Rect.AnchoredPosition = new(0, 0, depth);
        return layer;
    }

    private NavigationInteractionBlocker CreateBlocker(string name)
    {
        var blocker = Templates.Copy<NavigationInteractionBlocker>(Object);
        blocker.Object.Name = name;
        blocker.Setup();
        return blocker;
    }

    /// <summary>Creates one screen or bar per frame, so that the loading bar keeps moving.</summary>
    private IEnumerator Load()
    {
        yield return null; // the frame that created the services has taken long enough
        yield return WaitFor(ScreenTemplateLabel, Labelled.Load<Template>(ScreenTemplateLabel, CreateScreen), isReleased: false);
        yield return WaitFor(NavigationBarTemplateLabel, Labelled.Load<Template>(NavigationBarTemplateLabel, CreateNavigationBar),
            isReleased: false);
        yield return WaitFor(TransitionTemplateLabel,
            Labelled.Load<IReadOnlyList<TransitionConfigBase>>(TransitionTemplateLabel, AddTransitions), isReleased: true);
        LoadingProgress = 1;
        addNavigationModelObserver!(this);
    }

    private IEnumerator WaitFor(string label, Labelled load, bool isReleased)
    {
        logger.Info($"Loading addressable. Key: {label}. Release when done?: {isReleased}.");
        logger.Debug("Waiting.");
        while (!load.IsDone)
        {
            LoadingProgress = (completedLoadingSteps + load.Progress) / LoadingSteps;
            yield return null;
        }
        logger.Debug("Waiting done.");
        completedLoadingSteps++;
        if (!isReleased) yield break;
        logger.Debug("Releasing.");
        load.Release();
    }

    private void CreateScreen(Template template)
    {
        var screen = screenFactory.Create(template, hiddenLayer);
        screen.Object.Name = screen.ScreenType.ToString();
        logger.Verbose($"Creating {screen.ScreenType}.");
        allScreens.Add(screen);
        logger.Verbose($"Initializing {screen.ScreenType}.");
        screen.Init();
        screen.Rect.LayoutNow(); // so that its parts know their sizes before it is shown
        screen.Object.Active = false;
    }

    private void CreateNavigationBar(Template template)
    {
        var bar = navigationBarFactory.Create(template, hiddenLayer);
        logger.Verbose($"Creating {bar.BarType}.");
        bar.Object.Name = bar.BarType.ToString();
        allNavigationBars.Add(bar);
        bar.Object.Active = false;
    }

    private void AddTransitions(IReadOnlyList<TransitionConfigBase> configs)
    {
        foreach (var config in configs)
            if (!transitionConfigs.TryAdd(config.Type, config.Copy())) logger.Error($"There is more than one transition {config.Type}.");
    }

    private void OpenFirstScreen()
    {
        firstNavigationUpdate = false;
        var needsPolicy = buildConfiguration.IsChineseAppStore() && !userOnboardingManager.HasUserAcceptedPrivacyPolicy;
        var target = needsPolicy ? UiScreenType.AppStartPolicy
            : deepLinkingManager is { DeepLinkActivated: true } ? UiScreenType.DeepLinkIntro
            : UiScreenType.Intro;
        navigationController.RequestChangeScreen(target, TransitionConfigType.None,
            needsPolicy ? TransitionConfigType.None : TransitionConfigType.Default);
        if (deepLinkingManager is null) return;
        deepLinkingManager.AppAlreadyRunning = true;
        // A link that the policy has delayed is followed like one that arrives while the app runs.
        if (needsPolicy && deepLinkingManager.DeepLinkActivated)
            OnDeepLinkActivated(deepLinkingManager.DeepLinkContentType, deepLinkingManager.DeepLinkContentId,
                deepLinkingManager.DeepLinkNavigateToExerciseId);
    }

    private void OnDeepLinkActivated(UrlContentType deepLinkContentType, string deepLinkContentID, string navigateToExerciseId)
    {
        var isRunning = deepLinkingManager is { AppAlreadyRunning: true };
        logger.Info(
            $"DEEP LINK ACTIVATED! App running: {isRunning}. deepLinkContentType: {deepLinkContentType}, "
            + $"deepLinkContentID: {deepLinkContentID}");
        if (!isRunning) return;
        switch (deepLinkContentType)
        {
            case UrlContentType.BuildingInstructions: navigationController.GoToTrainingPage(deepLinkContentID, navigateToExerciseId); break;
            case UrlContentType.FigureUpdate: navigationController.GoToDeviceRoster(); break;
            default: throw new ArgumentOutOfRangeException(nameof(deepLinkContentType), deepLinkContentType, null);
        }
    }

    private void EnableInputDispatcher()
    {
        if (inputDispatcher.Exists()) inputDispatcher.On = true;
        else logger.Warning("EventSystem is null. Cannot enable EventSystem.current.");
    }

    private void DisableInputDispatcher()
    {
        if (InputDispatcher.Current is not { } current)
        {
            // A screen may have switched it off already before it leaves.
            if (!inputDispatcher.Exists()) logger.Warning("EventSystem.current is null. Cannot disable it.");
            return;
        }
        inputDispatcher = current;
        current.On = false;
    }
}
