using System.Collections;
using App.Play.Levels;
using App.Toys;
using App.Toys.Levels;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using DeviceSdk.Figures;
using Engine.Time;
using Foundation.Logging;

namespace App.Play;

/// <summary>Starts a level when a figure begins to play, if the current screen allows it.</summary>
public interface IPlayLauncher
{
    void Activate();

    /// <summary>
    /// Allows levels to start with this context instead of the default one. The portal is always the one that was scanned
    /// last.
    /// </summary>
    void Activate(PlayLoopContext playLoopContextOverride);
    void Deactivate();

    /// <summary>Starts a level without a figure.</summary>
    void StartPlay();

    /// <summary>Raised when a new level begins while the level-play screen still shows the last one.</summary>
    event Action<ScreenParameterLevelPlay>? OnNewLevelPlayRequested;
}

public sealed class PlayLauncher : IPlayLauncher, INavigationView
{
    private readonly IMoskLogger logger = new MoskLogger<PlayLauncher>();
    private readonly INavigationModel navigationModel;
    private readonly INavigationController navigationController;
    private readonly IGameController gameController;
    private readonly IFigureModelManager figures;
    private readonly Action<INavigationView>? addNavigationModelObserver, removeNavigationModelObserver;

    private PlayPortalType currentPlayPortalType;
    private PlayLoopContext? playLoopContextOverride;
    private ScreenParameter? currentScreenParams;
    private UiScreenType screenBeforeLevelPlay = UiScreenType.FieldUi;
    private Routine? screenChange;
    private bool isActive;

    public PlayLauncher(INavigationModel navigationModel, INavigationController navigationController,
        IFigureModelManager figureModelManager, IGameController gameController)
    {
        (this.navigationModel, this.navigationController) = (navigationModel, navigationController);
        (this.gameController, figures) = (gameController, figureModelManager);
        navigationModel.InitObserver(ref addNavigationModelObserver, ref removeNavigationModelObserver);
        figureModelManager.TagIdSubscription.Subscribe(OnTagIdChanged);
        figureModelManager.GamePlayStateSubscription.Subscribe(OnGamePlayStateChanged);
        figureModelManager.RaceStateSubscription.Subscribe(OnRaceStateChanged);
    }

    public event Action<ScreenParameterLevelPlay>? OnNewLevelPlayRequested;

    private PlayLoopContext ShownContext { get => gameController.Context; set => gameController.Context = value; }

    /// <summary>The recap deactivates the launcher when it opens; this check also covers the transition to it.</summary>
    private bool MayStart => isActive && navigationController.CurrentScreenType != UiScreenType.LevelPlayRecap;
    private int GameModeActiveHex => gameController is { IsInLevelPlay: true, LevelPlayGameEventCollection: { } level }
        ? level.GameModeActiveHex : GameModeConstants.NoGameMode;

    void INavigationView.UpdateModel(INavigationModel model) => currentScreenParams = model.CurrentParameters ?? currentScreenParams;

    public void Activate()
    {
        playLoopContextOverride = null;
        if (Arm()) ShowRunningLevel();
    }

    public void Activate(PlayLoopContext playLoopContextOverride)
    {
        var isNewlyArmed = Arm();
        this.playLoopContextOverride = playLoopContextOverride with { PlayPortalType = currentPlayPortalType };
        if (isNewlyArmed) ShowRunningLevel();
    }

    public void Deactivate()
    {
        if (!isActive)
        {
            logger.Info("Trying to deactivate PlayLauncher while already inactive!");
            return;
        }
        isActive = false;
        playLoopContextOverride = null;
        removeNavigationModelObserver?.Invoke(this);
    }

    public void StartPlay()
    {
        if (!isActive || gameController.IsInLevelPlay) return;
        gameController.StartLevelPlay();
        GoToLevelPlay(isRace: false);
    }

    /// <summary>Shows a level that a figure began while no screen allowed it, for example while the figure was being paired.</summary>
    private void ShowRunningLevel()
    {
        if (gameController.IsInLevelPlay || gameController.UnseenPlayer is not { } player || !MayStart
            || navigationController.CurrentScreenType == UiScreenType.LevelPlayScreen) return;
        logger.Info("A level is already running");
        if (player.TryGet<TagId>(out var tag)) UsePortal(tag); // its friend may have told of another one since
        RememberWayBack();
        gameController.StartLevelPlay();
        GoToLevelPlay(gameController.IsRacing(player.DeviceID));
    }

    /// <summary>Returns false if the launcher was armed already.</summary>
    private bool Arm()
    {
        if (isActive) return false;
        isActive = true;
        addNavigationModelObserver?.Invoke(this);
        return true;
    }

    private void OnTagIdChanged(string deviceId, TagId tag)
    {
        logger.Info($"OnTagIdChanged: {tag}");
        UsePortal(tag);
    }

    private void UsePortal(TagId tag)
    {
        if (PortalOf(tag) is not { } portal) return;
        currentPlayPortalType = portal;
        if (!gameController.IsInLevelPlay && playLoopContextOverride is { } context)
            playLoopContextOverride = context with { PlayPortalType = portal };
    }

    private static PlayPortalType? PortalOf(TagId tag) => tag switch
    {
        TagId.SpecialPortalDash30 => PlayPortalType.YellowPortal,
        TagId.SpecialPortalSpeedRun => PlayPortalType.SpeedRun,
        TagId.SpecialPortalCannon => PlayPortalType.Cannon,
        TagId.StartPortalVarno or TagId.StartPortalPelto or TagId.StartPortalLirra => PlayPortalType.RodivEvev,
        TagId.StartPortalDuskhall => PlayPortalType.Duskhall,
        TagId.SpecialPortalLirraFort => PlayPortalType.LirraFort,
        _ => null,
    };

    /// <summary>
    /// Two figures that start together play one level. They also report again what has been shown already, while a friend may be
    /// celebrated, or count down to a race.
    /// </summary>
    private void OnGamePlayStateChanged(string deviceId, GamePlayStateValue state)
    {
        logger.Info($"GameStateValue: {state}");
        if (state != GamePlayStateValue.LevelPlay || !MayStart || gameController.UnseenPlayer is null) return;
        // The last level may still be celebrated, or wait for its figure: its coins are saved before new ones are counted.
        if (gameController.IsLost || gameController.LevelPlayGameEventCollection is { IgnoreEvents: true }) gameController.EndLevelPlay();
        RememberWayBack();
        StartPlay();
    }

    private void OnRaceStateChanged(string deviceId, RaceStateValue state)
    {
        logger.Info($"Race state: {state}");
        if (!MayStart) return;
        switch (state)
        {
            case RaceStateValue.CountdownStarted:
                logger.Info("Race countdown started");
                gameController.EndLevelPlay(); // the race replaces the level that a figure is playing
                RememberWayBack();
                GoToLevelPlay(isRace: true);
                break;
            case RaceStateValue.RaceStarted:
                logger.Info("Race started");
                var isFriendRacing = figures.FigureModels.Any(each => each.DeviceID != deviceId && gameController.IsRacing(each.DeviceID));
                if (!isFriendRacing) gameController.EndLevelPlay(); // else both run the same race
                gameController.StartLevelPlay();
                // If the child opened this screen after the countdown, the level-play screen is opened now: without it the level would
                // never end, and no other could begin. It may also show a level that a friend has begun since.
                if (navigationController.CurrentScreenType == UiScreenType.LevelPlayScreen && ShownContext.IsRace) break;
                RememberWayBack();
                GoToLevelPlay(isRace: true);
                break;
            case RaceStateValue.RaceEnded when !gameController.IsInLevelPlay:
                logger.Info("Race was aborted in countdown");
                StartScreenChange(GoBack());
                break;
            case RaceStateValue.RaceEnded:
                logger.Info("Race ended");
                break;
        }
    }

    /// <summary>
    /// Stores the current screen for the way back. The level-play screen is ignored; it is already open when the second
    /// figure of a race starts its countdown.
    /// </summary>
    private void RememberWayBack()
    {
        var now = navigationController.CurrentScreenType;
        // The page that only makes way for a link's would stay for ever.
        if (now != UiScreenType.LevelPlayScreen) screenBeforeLevelPlay = now == UiScreenType.DeepLinkIntro ? UiScreenType.FieldUi : now;
    }

    /// <summary>
    /// When a level is restarted from the level-play screen, it keeps the context of the last one, including the screen to
    /// return to.
    /// </summary>
    private PlayLoopContext MakeContext(bool isRace) => navigationController.CurrentScreenType == UiScreenType.LevelPlayScreen
        ? ShownContext with { GameModeActiveHex = GameModeActiveHex, PlayPortalType = currentPlayPortalType, IsRace = isRace }
        : playLoopContextOverride is { } context ? context with { GameModeActiveHex = GameModeActiveHex, IsRace = isRace }
        : new(screenBeforeLevelPlay, GameModeActiveHex: GameModeActiveHex, PlayPortalType: currentPlayPortalType,
            BackParams: currentScreenParams, IsRace: isRace);

    /// <summary>
    /// Replaces a way back that leads to the level-play screen by that of the last level. A popup over that screen names it as its origin,
    /// but after the level it would stay for ever.
    /// </summary>
    private PlayLoopContext WithWayOut(PlayLoopContext context) => context.PostGameLoopTargetScreen == UiScreenType.LevelPlayScreen
        ? context with { PostGameLoopTargetScreen = ShownContext.PostGameLoopTargetScreen, BackParams = ShownContext.BackParams }
        : context;

    private void GoToLevelPlay(bool isRace)
    {
        ShownContext = WithWayOut(MakeContext(isRace));
        var parameters = new ScreenParameterLevelPlay { PlayLoopContext = ShownContext };
        if (navigationController.CurrentScreenType != UiScreenType.LevelPlayScreen)
        {
            StartScreenChange(ShowLevelPlay(parameters, isRace));
            return;
        }
        screenChange?.Stop(); // it may be about to close this screen
        OnNewLevelPlayRequested?.Invoke(parameters);
    }

    /// <summary>Replaces a screen change that is still running.</summary>
    private void StartScreenChange(IEnumerator steps)
    {
        screenChange?.Stop();
        screenChange = Routine.Start(steps);
    }

    private IEnumerator ShowLevelPlay(ScreenParameterLevelPlay parameters, bool isRace)
    {
        while (navigationController.CurrentScreenType != UiScreenType.LevelPlayScreen)
        {
            var transitionOut = navigationController.CurrentScreenType switch
            {
                UiScreenType.LevelStartCue => TransitionConfigType.PlayPromptOut,
                UiScreenType.Community when !isRace => TransitionConfigType.MyCreationsOverviewOut,
                _ => TransitionConfigType.None,
            };
            var transitionIn = isRace ? TransitionConfigType.SlideInFromBottom
                : navigationController.CurrentScreenType == UiScreenType.LevelStartCue ? TransitionConfigType.None
                : TransitionConfigType.PlayLoopIn;
            if (navigationController.RequestChangeScreen(UiScreenType.LevelPlayScreen, transitionOut, transitionIn, parameters,
                usePreviousParameters: false, deactivateOriginScreen: true)) yield break;
            yield return null;
        }
        OnNewLevelPlayRequested?.Invoke(parameters); // a popup over it has closed meanwhile
    }

    private IEnumerator GoBack()
    {
        while (navigationModel.IsInTransition()) yield return null;
        if (navigationController.CurrentScreenType != UiScreenType.LevelPlayScreen) yield break;
        navigationController.ActivateViewBehind(navigationController.WayBack, screenParameter: null);
        navigationController.RequestPreviousScreen(TransitionConfigType.SlideOutToBottom, TransitionConfigType.None);
    }
}
