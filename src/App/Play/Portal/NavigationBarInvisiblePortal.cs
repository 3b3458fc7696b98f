using App.Configuration;
using App.Play.GameModes;
using App.Toys.Levels;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Bars;
using Engine.Controls;
using Engine.Objects;
using static App.UiScreenType;

namespace App.Play.Portal;

/// <summary>
/// An invisible bar that lets a figure start a level from the current screen, and sets the screen to which the level returns.
/// </summary>
public sealed class NavigationBarInvisiblePortal : ObservingNavigationBar, IGameView
{
    private Action<IGameView>? addGameModelObserver, removeGameModelObserver;
    private IPlayLauncher? playLauncher;
    private INavigationModel navigationModel = null!;
    private IGameModeProvider? gameModeProvider;
    private GameModeEventDataCollection? gameModeEventDataCollection;
    private PlayLoopContext mostRecentPlayLoopContext;
    private bool isActive, isOnTrainingScreen;

    /// <summary>For developers: starts a level without a figure.</summary>
    [field: Designed] public Button StartPlayButton { get; set; } = null!;

    public void InjectDependencies(IPlayLauncher? playLauncher, IGameModel? gameModel, INavigationModel navigationModel,
        IGameModeProvider? gameModeProvider, GameModeEventDataCollection? gameModeEventDataCollection)
    {
        (this.playLauncher, this.navigationModel, this.gameModeProvider) = (playLauncher, navigationModel, gameModeProvider);
        this.gameModeEventDataCollection = gameModeEventDataCollection;
        gameModel?.InitObserver(ref addGameModelObserver, ref removeGameModelObserver);
    }

    public override void OnTransitionInStart()
    {
        if (!IsObserving) addGameModelObserver?.Invoke(this);
        Observe();
        if (navigationModel.CurrentScreenType == SaveCreation) return;
        ActivatePlayLauncher(isOnTrainingScreen);
        isActive = true;
    }

    public override void OnTransitionOutStart()
    {
        if (navigationModel.CurrentScreenType != SaveCreation)
        {
            isActive = false;
            playLauncher?.Deactivate();
        }
        removeGameModelObserver?.Invoke(this);
        StopObserving();
    }

    public void StartPlay() => playLauncher?.StartPlay();

    public void UpdateModel(IGameModel model) =>
        StartPlayButton.Object.Active = DebugStateUtility.GetInstance().GetState(DebugStateUtility.FeatureFlipType.SHOW_PLAY_ANYWHERE) != 0;

    public override void UpdateModel(INavigationModel navigationModel)
    {
        var current = navigationModel.CurrentScreenType;
        var isTrainingVideo = current == VideoContent && navigationModel.EnteredFromScreenType == TrainingGroup;
        var isTraining = (isTrainingVideo || current is LevelStartCue or TrainingGroup)
            && gameModeProvider?.CurrentGameMode == gameModeEventDataCollection?.NoGameMode;
        // A training video keeps the value of the screen before it.
        if (!(isTrainingVideo && isTraining)) isOnTrainingScreen = isTraining;
        if (isActive) ActivatePlayLauncher(isTraining);
    }

    public void ActivatePlayLauncher(bool isTraining)
    {
        var current = navigationModel.CurrentScreenType;
        if (playLauncher is null || current == SaveCreation) return;
        if (isTraining)
        {
            playLauncher.Activate(mostRecentPlayLoopContext = TrainingContext());
            return;
        }
        switch (current)
        {
            case LevelPlayScreen: playLauncher.Activate(LevelPlayContext()); break;
            case TakePhoto: playLauncher.Activate(mostRecentPlayLoopContext = new(navigationModel.LastMainScreenType)); break;
            case Popup: playLauncher.Activate(mostRecentPlayLoopContext = new(navigationModel.EnteredFromScreenType)); break;
            default: playLauncher.Activate(); break;
        }
    }

    protected override void Created() => StartPlayButton.Clicked += StartPlay;

    protected override void Destroyed()
    {
        base.Destroyed();
        removeGameModelObserver?.Invoke(this);
    }

    private PlayLoopContext TrainingContext()
    {
        var current = navigationModel.CurrentScreenType;
        var isTrainingVideo = current == VideoContent && navigationModel.PreviousScreenType == TrainingGroup;
        return new(isTrainingVideo ? TrainingGroup : current, CreationType: CreationType.Training);
    }

    private PlayLoopContext LevelPlayContext() => navigationModel.EnteredFromScreenType switch
    {
        LevelPlayRecap => new(navigationModel.LastMainScreenType),
        TrainingGroup => mostRecentPlayLoopContext,
        var origin => new(origin),
    };
}

[Template("Bars/InvisiblePlayPortal", Label = NavigationView.NavigationBarTemplateLabel)]
internal static class InvisiblePortalBar
{
    internal static NavigationBarInvisiblePortal Make()
    {
        var bar = SceneObject.NewUi(nameof(NavigationBarInvisiblePortal));
        bar.Rect.Fill();
        var start = bar.PutRoundButton("StartPlay", LineIcon.Play);
        start.Rect.Pin(new(1, 0.5f), new(-24, 0), new(Button.Height));
        start.Object.Add<ButtonAudio>().Type = ButtonAudio.AudioType.StartPortalPressed;
        start.Object.Active = false;
        return bar.Add<NavigationBarInvisiblePortal>(invisible =>
        {
            (invisible.BarType, invisible.StartPlayButton) = (UiNavigationBarType.InvisiblePlayPortal, start);
            invisible.TransitionInType = TransitionConfigType.InvisiblePlayBarIn;
            invisible.TransitionOutType = TransitionConfigType.InvisiblePlayBarOut;
        });
    }
}
