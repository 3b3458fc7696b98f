using App.Figures.Connecting;
using App.Figures.Pictures;
using App.Play.GameModes;
using App.Play.Recap;
using App.Toys;
using App.Toys.Levels;
using App.UI.Decorations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace App.Play.Levels;

/// <summary>Asks the user to put the figure on the start. The level that the figure then starts is the requested one.</summary>
public sealed class NavigationScreenLevelStartCue : NavigationScreenGeneric<ScreenParameterLevelStartCue>
{
    private PlayLauncher playLauncher = null!;
    private IGameModeProvider gameModeProvider = null!;
    private IFigureModelManager figures = null!;
    private PlayLoopContext playLoopContext;
    private ScreenParameterLevelStartCue? screenParams;
    private string customNavigationEvent = "";
    private bool isInGameMode;

    [field: Designed] public SceneObject HandImagesContainer { get; set; } = null!;
    [field: Designed] public StateAnimator HandAnimationRoot { get; set; } = null!;
    [field: Designed] public string HandAnimationName { get; set; } = "";
    [field: Designed] public Color DefaultHandColor { get; set; }
    [field: Designed] public Color DefaultBackgroundColor { get; set; }
    [field: Designed] public Element Background { get; set; } = null!;
    [field: Designed] public Swirl Swirl { get; set; } = null!;
    [field: Designed] public FigureImageSelector FigureImageSelector { get; set; } = null!;

    /// <summary>Explains what to do with the figure. While no figure is connected, the search for one replaces it.</summary>
    [field: Designed] public SceneObject Prompt { get; set; } = null!;
    [field: Designed] public Button BackButton { get; set; } = null!;
    [field: Designed] public AutoConnectManager AutoConnectManager { get; set; } = null!;

    /// <summary>The figure may have left the game mode for which this screen was opened.</summary>
    public override bool CanComeBack => isInGameMode || playLoopContext.PostGameLoopTargetScreen != UiScreenType.GameModeDetails;

    private bool IsShown => NavigationController.CurrentScreenType == ScreenType;

    public void InjectDependencies(PlayLauncher playLauncher, IGameModeProvider gameModeProvider, IFigureModelManager figures) =>
        (this.playLauncher, this.gameModeProvider, this.figures) = (playLauncher, gameModeProvider, figures);

    public override void OnTransitionInStart()
    {
        OnGameModeUpdated(gameModeProvider.CurrentGameMode, ReasonForGameModeChange.RequestedByApp);
        if (NavigationController.EnteredFromScreenType != UiScreenType.Popup)
            AutoConnectManager.SetNotificationActiveOnScreen(ScreenType, screenParams);
        playLauncher.Activate(playLoopContext);
    }

    public override void OnTransitionInEnd() => PlayHand(speed: 1);
    public override void OnTransitionOutStart() => playLauncher.Deactivate();
    public override void OnTransitionOutEnd() => PlayHand(speed: 0);
    public override void OnCleanUp() => AutoConnectManager.SetNotificationInactive();
    public override string GetNavigationAnalyticsEvent() =>
        customNavigationEvent.Length > 0 ? customNavigationEvent : base.GetNavigationAnalyticsEvent();
    public override void Return() => GoBack();

    protected override void SetSpecificParameters(ScreenParameterLevelStartCue? parameters)
    {
        if (parameters is null) return;
        (screenParams, playLoopContext) = (parameters, parameters.PlayLoopContext);
        customNavigationEvent = parameters.PositionInTraining is var (lesson, exercise)
            ? $"{parameters.TrainingGroupAnalyticsIdentifier}_training_module_{lesson}_{exercise}" : "";
        FigureImageSelector.SetFigureSprite(OutfitValue.NoOutfit, parameters.FigureToShow);
    }

    protected override void Created()
    {
        BackButton.Clicked += GoBack;
        gameModeProvider.GameModeChanged += OnGameModeUpdated;
    }

    protected override void Enabled()
    {
        Prompt.Active = figures.IsFigureConnected;
        figures.ConnectedSubscription.Change += OnConnectedChanged;
    }

    protected override void Disabled() => figures.ConnectedSubscription.Change -= OnConnectedChanged;
    protected override void Destroyed() => gameModeProvider.GameModeChanged -= OnGameModeUpdated;

    private void OnConnectedChanged(string deviceId, FigureConnectedState state) => Prompt.Active = figures.IsFigureConnected;

    private void PlayHand(float speed)
    {
        HandAnimationRoot.Speed = speed;
        HandAnimationRoot.Play(HandAnimationName);
    }

    private void OnGameModeUpdated(GameModeEventData gameMode, ReasonForGameModeChange reason)
    {
        isInGameMode = gameMode.GameModeActiveHex != GameModeConstants.NoGameMode;
        var look = gameMode.GameModeViewData;
        foreach (var hand in HandImagesContainer.AllBelow<Element>(Inactive.Include)) hand.Tint = look?.HandColor ?? DefaultHandColor;
        Background.Tint = look?.BackgroundColor ?? DefaultBackgroundColor;
        // The light behind the prompt makes the ground brighter than its own colour.
        var lit = Color.Blend(Background.Tint, ColorLibrary.White, 0.3f);
        Prompt.Get<Label>()!.Tint = ColorLibrary.InkOn(lit) == ColorLibrary.White ? ColorLibrary.White : ColorLibrary.Night;
        Swirl.SetColors(look?.SwirlArmsColor ?? Color.Clear);
        // the screen may still be arriving
        if (reason == ReasonForGameModeChange.FigureDisconnected && IsShown) Routine.Start(Ask(() => !IsShown || RequestToGoBack()));
    }

    private void GoBack()
    {
        if (IsShown) RequestToGoBack();
    }

    private bool RequestToGoBack()
    {
        if (playLoopContext.IsPlayFromCreation)
            return Request(UiScreenType.SaveCreation, TransitionConfigType.MyCreationsDetailsIn,
                new ScreenParameterSaveCreation { PlayLoopContext = playLoopContext, IsEditable = true });
        return isInGameMode && playLoopContext.PostGameLoopTargetScreen != UiScreenType.TrainingGroup
            ? Request(UiScreenType.GameModeDetails, TransitionConfigType.GameModeDetailsInFromPlay, playLoopContext.BackParams)
            : Request(playLoopContext.PostGameLoopTargetScreen, TransitionConfigType.None, playLoopContext.BackParams);
    }

    private bool Request(UiScreenType screen, TransitionConfigType transitionIn, ScreenParameter? parameters) =>
        NavigationController.RequestChangeScreen(screen, TransitionConfigType.PlayPromptOutBack, transitionIn, parameters);
}
