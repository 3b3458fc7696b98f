using App.Atlases;
using App.Figures.Connecting;
using App.Play.GameModes;
using App.Play.Levels;
using App.Toys;
using App.Toys.Levels;
using App.UI.Decorations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Videos;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Foundation.Logging;

namespace App.Play.Centre;

/// <summary>Describes a game mode, and starts and ends it on the figure.</summary>
public sealed class NavigationScreenGameModeDetails : NavigationScreenGeneric<ScreenParameterGameModeDetails>
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenGameModeDetails>();
    private readonly List<GameModeDetailsContent> mediaItems = [];
    private IGameModeProvider gameModeProvider = null!;
    private IFigureModelManager figures = null!;
    private IGameController game = null!;
    private AtlasManagementSystem atlas = null!;
    private ScreenParameterGameModeDetails? currentParameters;
    private bool pendingStartGameModeRequest;

    /// <summary>Whether the game is to start as soon as a figure is connected.</summary>
    private bool isFigureAwaited;

    [field: Designed] public Button ActivateAndPlayButton { get; set; } = null!;
    [field: Designed] public Button CloseButton { get; set; } = null!;
    [field: Designed] public Button EndGameModeButton { get; set; } = null!;
    [field: Designed] public Swirl Swirl { get; set; } = null!;
    [field: Designed] public Picture ActiveModeIcon { get; set; } = null!;
    [field: Designed] public Shape TopGradient { get; set; } = null!;
    [field: Designed] public Shape BottomGradient { get; set; } = null!;
    [field: Designed] public Shape Land { get; set; } = null!;
    [field: Designed] public Shape Background { get; set; } = null!;
    [field: Designed] public Localize Title { get; set; } = null!;
    [field: Designed] public Localize Description { get; set; } = null!;
    [field: Designed] public Localize LowerTitle { get; set; } = null!;
    [field: Designed] public Localize LowerDescription { get; set; } = null!;
    [field: Designed] public SceneObject MediaParent { get; set; } = null!;
    [field: Designed] public AutoConnectManager AutoConnectManager { get; set; } = null!;

    public void InjectDependencies(IGameModeProvider gameModeProvider, IFigureModelManager figures, IGameController game,
        AtlasManagementSystem atlas)
    {
        this.gameModeProvider = gameModeProvider;
        this.figures = figures;
        this.game = game;
        this.atlas = atlas;
        figures.ConnectedSubscription.Subscribe(OnConnectedChanged);
    }

    public void SetInteractableOnActivateAndPlayButton(bool interactable) => ActivateAndPlayButton.Usable = interactable;

    public override void Return() =>
        Return(TransitionConfigType.Default, TransitionConfigType.GameModeOverviewInFromDetails);

    public override void OnTransitionInStart() => EndGameModeButton.Usable = true;
    public override void OnTransitionOutStart() => isFigureAwaited = false;
    public override void OnTransitionOutEnd() => pendingStartGameModeRequest = false;
    public override void OnCleanUp() => AutoConnectManager.SetNotificationInactive();

    protected override void SetSpecificParameters(ScreenParameterGameModeDetails? parameters)
    {
        pendingStartGameModeRequest = false;
        if (parameters is null) return;
        Swirl.SetActiveAnimation(animationOn: false);
        currentParameters = parameters;
        Show(parameters.GameModeEventData);
    }

    protected override void Created()
    {
        CloseButton.Clicked += Return;
        ActivateAndPlayButton.Clicked += OnActivateAndPlay;
        EndGameModeButton.Clicked += OnEndGameMode;
        gameModeProvider.GameModeChanged += OnGameModeChanged;
    }

    protected override void Enabled() => MediaParent.Rect.Position2 = default;

    protected override void Destroyed()
    {
        gameModeProvider.GameModeChanged -= OnGameModeChanged;
        figures.ConnectedSubscription.Unsubscribe(OnConnectedChanged);
    }

    private void Show(GameModeEventData gameMode)
    {
        foreach (var item in mediaItems) item.Object.Destroy();
        mediaItems.Clear();
        var look = gameMode.GameModeViewData!;
        Title.SetTerm(look.Title);
        Description.SetTerm(look.Description);
        LowerTitle.SetTerm(look.LowerTitle);
        LowerDescription.SetTerm(look.LowerDescription);
        Background.Tint = look.BackgroundColor;
        Swirl.SetColors(look.SwirlArmsColor);
        (TopGradient.Tint, TopGradient.LowerColor) = (look.TopGradientColor, look.TopGradientColor.WithOpacity(0));
        (BottomGradient.Tint, BottomGradient.LowerColor) = (look.BottomGradientColor.WithOpacity(0), look.BottomGradientColor);
        Land.Tint = look.BottomGradientColor;
        ShowWhetherItIsOn(gameMode);
        foreach (var (i, media) in look.MediaContents.Index())
        {
            var item = Templates.Copy<GameModeDetailsContent>(MediaParent);
            item.SetThumbnail(atlas.GetGameModeThumbnail(media.ThumbnailAddress));
            item.SetContentAddress(media.ContentAddress);
            item.Get<Button>()!.Clicked += () => OnMediaPressed(i);
            mediaItems.Add(item);
        }
    }

    private void ShowWhetherItIsOn(GameModeEventData gameMode)
    {
        var isActive = gameModeProvider.CurrentGameMode.GameModeActiveHex == gameMode.GameModeActiveHex;
        atlas.GetSpriteFromUIAtlas(gameMode.GetIcon(isActive), sprite =>
        {
            if (this.Exists()) ActiveModeIcon.Sprite = sprite;
        });
        ActivateAndPlayButton.Usable = true;
        (ActivateAndPlayButton.Object.Active, EndGameModeButton.Object.Active) = (!isActive, isActive);
    }

    private void OnActivateAndPlay()
    {
        var gameMode = currentParameters!.GameModeEventData;
        logger.Info($"Turn on game mode: {gameMode}");
        ActivateAndPlayButton.Usable = false;
        isFigureAwaited = !figures.IsFigureConnected;
        if (isFigureAwaited) AutoConnectManager.SetNotificationActiveOnScreen(UiScreenType.GameModeDetails, backParams: null);
        else AttemptToStart(gameMode);
    }

    /// <summary>
    /// The figure's answer arrives within the event that also changes the game mode, so the flag must be set before that event is handled.
    /// </summary>
    private void AttemptToStart(GameModeEventData gameMode)
    {
        if (game.IsInLevelPlay)
        {
            ActivateAndPlayButton.Usable = true;
            return;
        }
        figures.TryStartGameMode(gameMode).Then(accepted =>
        {
            pendingStartGameModeRequest = accepted && NavigationController.CurrentScreenType == ScreenType; // the child may have left
            if (!accepted) ActivateAndPlayButton.Usable = true; // the figure may accept it later
        }).Catch(error =>
        {
            logger.Error($"You can't start a game mode right now {error}");
            ActivateAndPlayButton.Usable = true;
        });
    }

    private void OnEndGameMode()
    {
        logger.Info($"turn off game mode {currentParameters!.GameModeEventData}");
        figures.EndCurrentGameMode();
        ActivateAndPlayButton.Usable = true;
    }

    private void OnConnectedChanged(string deviceId, FigureConnectedState state)
    {
        if (!state.IsConnected) return;
        ActivateAndPlayButton.Usable = true;
        if (!isFigureAwaited) return;
        isFigureAwaited = false;
        // The figure may have entered this game mode by itself.
        if (EndGameModeButton.Object.Active) GoToStartCue(currentParameters!);
        else OnActivateAndPlay();
    }

    private void OnGameModeChanged(GameModeEventData gameMode, ReasonForGameModeChange reason)
    {
        logger.Info($"model game mode updated to {gameMode}");
        if (currentParameters is not { GameModeEventData: var own }) return;
        if (pendingStartGameModeRequest)
        {
            pendingStartGameModeRequest = false;
            (ActivateAndPlayButton.Usable, EndGameModeButton.Usable) = (true, false);
            if (gameMode.GameModeActiveHex == own.GameModeActiveHex) GoToStartCue(currentParameters);
        }
        ShowWhetherItIsOn(own);
    }

    private void GoToStartCue(ScreenParameterGameModeDetails parameters) =>
        Open(UiScreenType.LevelStartCue, TransitionConfigType.GameModeDetailsOutToPlay, TransitionConfigType.PlayPromptIn,
            new ScreenParameterLevelStartCue
            {
                PlayLoopContext = new(UiScreenType.GameModeDetails, BackParams: parameters),
                FigureToShow = figures.GameModePlayer!.FigureType,
            });

    private void OnMediaPressed(int index) =>
        Open(UiScreenType.VideoContent, TransitionConfigType.None, TransitionConfigType.SlideInFromBottom,
            new ScreenParameterVideoPlayer(isLocalVideo: true, mediaItems[index].GetContentAddress(), UiScreenType.GameModeDetails)
            {
                NextTransitionOut = TransitionConfigType.SlideOutToBottom, NextTransitionIn = TransitionConfigType.None,
            });

    private void Open(UiScreenType screen, TransitionConfigType transitionOut, TransitionConfigType transitionIn,
        ScreenParameter parameters) => NavigationController.RequestChangeScreen(screen, transitionOut, transitionIn, parameters);
}
