using System.Collections;
using App.Audio;
using App.Counts;
using App.Figures.Connecting;
using App.Play.GameModes;
using App.Toys;
using App.Toys.Levels;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Popups;
using DeviceSdk.Figures;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using Foundation.Logging;

namespace App.Play.Levels;

/// <summary>Accompanies a level on the toys: shows the playing figures, their messages, and the result.</summary>
public sealed partial class NavigationScreenLevelPlay : NavigationScreenGeneric<ScreenParameterLevelPlay>
{
    private const double LongestBellyFlagSessionInSeconds = 12, ShowBestRaceBadgeDelay = 7, SecondsUntilRecap = 1,
        SecondsUntilNextLevel = 3, FlagAnimateDownwardsDuration = 0.5, ForceHideHurryUpTextDelay = 0.5, ShowFlagDelay = 1,
        ShowFinishedTextDelay = 1.3;

    /// <summary>As fractions of the screen's height. Game modes show their own texts at the top.</summary>
    internal const float HurryUpAt = 0.9f, HurryUpInGameModeAt = 0.2f;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenLevelPlay>();
    private IFigureModelManager figures = null!;
    private IGameController game = null!;
    private INavigationModel navigationModel = null!;
    private IPlayLauncher launcher = null!;
    private IGameModeProvider gameModes = null!;
    private IConnectionStateManager connections = null!;
    private ScreenParameterLevelPlay level = new();

    /// <summary>Accompanies the shown level until another page opens, also behind a popup. Null while no level is shown.</summary>
    private Routine? course;
    private Routine? bestRace;
    private Tween? finishAnimation;
    private Action? endSearch;

    /// <summary>The player that was disconnected last; null if none was since the level was opened.</summary>
    private (string Id, FigureType Type)? lost;

    [field: Designed] public LevelPlayBackground LevelPlayBackground { get; set; } = null!;
    [field: Designed] public LevelPlayBackground LevelPlayBackgroundMultiplayer { get; set; } = null!;
    [field: Designed] public SceneObject Border { get; set; } = null!;
    [field: Designed] public LevelPlayFigureCircle LevelPlayFigureCircle { get; set; } = null!;
    [field: Designed] public LevelPlayFigureCircle LevelPlayFigureCircleMultiplayer { get; set; } = null!;
    [field: Designed] public LevelPlayFlag LevelPlayFlag { get; set; } = null!;
    [field: Designed] public LevelPlayText EndLevelPlayText { get; set; } = null!;
    [field: Designed] public LevelPlayText HurryUpLevelPlayText { get; set; } = null!;
    [field: Designed] public LevelPlayText BestRaceBadge { get; set; } = null!;
    [field: Designed] public CountDownLevelPlay CountDownLevelPlay { get; set; } = null!;

    private PlayLoopContext Context => game.Context;
    private bool IsMultiplayer => figures.FigureModels.Count > 1;
    private bool DoShowCrowns => IsMultiplayer && Context.PlayPortalType != PlayPortalType.SpeedRun;
    private bool IsBeforeRace => Context.IsRace && !game.IsInLevelPlay;
    private LevelEnd? End => game.IsInLevelPlay ? game.LevelPlayGameEventCollection!.End : null;
    private bool IsHurried => game.Players.Exists(static player => StateOf(player) == GamePlayStateValue.LevelPlayHurryUp);

    /// <summary>Whether no figure is left that could end the level, or begin it after a countdown.</summary>
    private bool HasNoPlayer => game.IsInLevelPlay ? game.IsLost : lost is not null && !figures.IsFigureConnected;

    /// <summary>Whether the level waits for such a figure: one that is back, but no longer plays, ends it.</summary>
    private bool IsMissed => HasNoPlayer && !game.Players.Exists(player => figures.IsDeviceConnected(player.DeviceId!));
    private LevelPlayFigureCircle[] Circles => [LevelPlayFigureCircle, LevelPlayFigureCircleMultiplayer];

    public void InjectDependencies(IFigureModelManager figures, IGameController game, INavigationModel navigationModel,
        IPlayLauncher launcher, IGameModeProvider gameModes, IConnectionStateManager connections)
    {
        this.figures = figures;
        this.game = game;
        this.navigationModel = navigationModel;
        this.launcher = launcher;
        this.gameModes = gameModes;
        this.connections = connections;
        figures.ConnectedSubscription.Change += OnConnectedChanged;
        figures.OutfitSubscription.Change += OnCostumeChanged;
        figures.OnCrownChangedSubscription.Subscribe(OnCrownChanged);
        figures.GameModeEvent += OnGameModeEvent;
        figures.GameModeSubscription.Change += OnGameModeReported;
        launcher.OnNewLevelPlayRequested += RestartLevelPlay;
        game.OnAllCoinsCollected += ShowBadgeForBestRace;
    }

    /// <summary>The level ends when the user leaves it.</summary>
    public override bool CanComeBack => false;

    public override void PrepareAudio()
    {
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        FeedbackEventBus.MusicChangeToOff.Publish();
    }

    public override void OnTransitionInStart()
    {
        if (course is not null) return; // it has gone on behind a popup
        CountDownLevelPlay.DisableAnimation();
        // The level may have begun after this screen was asked for. Else the view already knows what has happened since.
        if (activeGameModeController?.Player != gameModes.LevelPlayer) SetupGameMode();
        SetupLevelPlayFigures(fadein: false);
        course = Run(Accompany());
    }

    public override void OnCleanUp() => EndGameMode();

    protected override void SetSpecificParameters(ScreenParameterLevelPlay? parameters)
    {
        if (parameters is null || parameters == level) return; // a popup has closed
        EndCourse();
        finishAnimation?.Kill(); // a figure may start again before its flag has risen
        (level, lost) = (parameters, null);
        SetupGameMode();
        SetupLevelPlayFigures(fadein: false); // without a fade, so that they are drawn before the screen arrives
    }

    protected override void Created() => Own(NavigationEventBus.OnScreenChanging.Subscribe(LeaveFor));

    protected override void Destroyed()
    {
        EndSearch();
        figures.ConnectedSubscription.Change -= OnConnectedChanged;
        figures.OutfitSubscription.Change -= OnCostumeChanged;
        figures.OnCrownChangedSubscription.Unsubscribe(OnCrownChanged);
        figures.GameModeEvent -= OnGameModeEvent;
        figures.GameModeSubscription.Change -= OnGameModeReported;
        launcher.OnNewLevelPlayRequested -= RestartLevelPlay;
        game.OnAllCoinsCollected -= ShowBadgeForBestRace;
    }

    /// <summary>Requests the state of the figures again, as events were missed while the app was in the background.</summary>
    protected override void FocusChanged(bool focused)
    {
        if (!Object.ActiveInScene) return;
        logger.Debug(focused ? "App regained focus during LevelPlay." : "App lost focus during LevelPlay.");
        if (focused && !HasNoPlayer)
            figures.RequestOnConnectEvents().Catch(error => logger.Warning(error.Message));
    }

    /// <summary>The level ends when another page opens, so that the user has the coins before the recap reads them.</summary>
    private void LeaveFor(UiScreenType next)
    {
        if (course is null || next is UiScreenType.LevelPlayScreen or UiScreenType.Popup) return;
        EndCourse();
        game.EndLevelPlay();
    }

    private void EndCourse()
    {
        course?.Stop();
        bestRace?.Stop();
        (course, bestRace) = (null, null);
        EndSearch();
        BestRaceBadge.HideTextAnimationWhenAlreadyAnimating();
    }

    private void HideFigures()
    {
        foreach (var circle in Circles) circle.SetFigure(null, fadein: false);
    }

    private void SetDefaultAnimations() => Animate(LevelPlayBackground.Calm);

    private void Animate(float speed)
    {
        LevelPlayBackground.Move(Context.IsRace, speed);
        LevelPlayBackgroundMultiplayer.Move(Context.IsRace, speed);
        foreach (var circle in Circles)
            if (speed > LevelPlayBackground.Calm) circle.TweenPulsate();
            else circle.StopPulsatingTween();
    }

    private void SetupLevelPlayFigures(bool fadein)
    {
        // In the order of the recap, so that each figure stays on its side.
        var shown = activeGameModeController is null ? figures.FigureModelsOrdered.ToArray() : [];
        var (first, second) = (shown.FirstOrDefault(), shown.Length > 1 ? shown[^1] : null);
        LevelPlayBackground.SetFigure(first);
        LevelPlayBackgroundMultiplayer.SetFigure(second);
        Border.Active = second is not null;
        LevelPlayFigureCircle.SetFigure(first, fadein);
        LevelPlayFigureCircleMultiplayer.SetFigure(second, fadein);
        LevelPlayFigureCircle.StandAt(second is null ? 0.5f : 0.25f);
        ShowLeader();
        SetDefaultAnimations();
    }

    private void ShowLeader()
    {
        if (game.Crowned is { } leader) OnCrownChanged(leader, OnCrownChangedValue.HasCrown);
    }

    private static GamePlayStateValue StateOf(FigureLevelPlayEventCollection player) =>
        player.FigureModel!.TryGet<GamePlayStateValue>(out var state) ? state : GamePlayStateValue.FreePlay;

    /// <summary>The course of a level, from its countdown or start to its recap.</summary>
    private IEnumerator Accompany()
    {
        if (IsBeforeRace) yield return CountDown();
        while (End is null && !IsHurried) yield return NextFrame();
        if (End is null) HurryUp();
        while (End is null) yield return NextFrame();
        yield return Celebrate(End);
    }

    private IEnumerator? NextFrame() => HasNoPlayer ? GoOnWithoutFigure()
        : game.IsInLevelPlay || CountDownLevelPlay.Object.Active ? null
        : LeaveUnlessRestarted();

    /// <summary>A lost figure has ended this level by beginning another one, which is shown in a moment unless it is over, too.</summary>
    private IEnumerator LeaveUnlessRestarted()
    {
        yield return Wait.Seconds(SecondsUntilNextLevel);
        yield return GoToRecap(LevelPlayCompletionType.Disconnected);
    }

    private IEnumerator CountDown()
    {
        HideFigures();
        if (!CountDownLevelPlay.Object.Active) CountDownLevelPlay.StartAnimation();
        while (CountDownLevelPlay.Object.Active && End is null) yield return NextFrame();
        CountDownLevelPlay.DisableAnimation();
        if (!game.IsInLevelPlay)
        {
            logger.Info("Race countdown finished, but race was aborted and not started");
            yield return GoBack();
        }
        SetupGameMode();
        SetupLevelPlayFigures(fadein: true);
    }

    private void HurryUp()
    {
        HurryUpLevelPlayText.ShowTextAnimation("MOSK_PLAY/Hurry up", shouldHideTextOnFinish: true);
        Animate(LevelPlayBackground.Hurried);
    }

    /// <summary>Celebrates as long as the figure does. After a time-out, its friend may still finish, and is celebrated then.</summary>
    private IEnumerator Celebrate(LevelEnd end)
    {
        SetDefaultAnimations();
        gameModeChange?.Complete();
        activeGameModeController?.Finish();
        PlayFinishAnimation(end.Figure, end.IsTimedOut);
        AnalyticsEventBus.NavigationEvent.Publish(end.IsTimedOut ? "levelplay_timeout" : "levelplay_finish");
        var until = end.IsTimedOut ? double.PositiveInfinity : Clock.Now + LongestBellyFlagSessionInSeconds;
        yield return Wait.While(() => End == end && Clock.Now < until && IsCelebrating(end));
        if (End is { } later && later != end) yield return Celebrate(later);
        yield return Wait.Seconds(SecondsUntilRecap);
        yield return GoToRecap(End is { IsTimedOut: true } ? LevelPlayCompletionType.TimedOut : LevelPlayCompletionType.Finished);
    }

    private bool IsCelebrating(LevelEnd end) => figures.IsDeviceConnected(end.Figure.DeviceId!) && StateOf(end.Figure) is var state
        && (end.IsTimedOut ? state != GamePlayStateValue.FreePlay : state == GamePlayStateValue.LevelPlayFinish);

    private void PlayFinishAnimation(FigureLevelPlayEventCollection player, bool isTimedOut)
    {
        var sequence = new Sequence();
        if (DoShowCrowns)
            foreach (var circle in Circles) circle.SetFirst(game.LevelPlayGameEventCollection!.LastCrowned);
        else
            foreach (var circle in Circles) sequence.Insert(0, circle.CreateTweenMoveDownOutOfScreen());
        sequence.InsertCall(ForceHideHurryUpTextDelay, () => HurryUpLevelPlayText.HideTextAnimationWhenAlreadyAnimating());
        sequence.InsertCall(ShowFinishedTextDelay, // the flag has risen above it
            () => EndLevelPlayText.ShowTextAnimation(isTimedOut ? "MOSK_PLAY/Time Is Up Prompt" : "MOSK_PLAY/Finished Prompt",
                shouldHideTextOnFinish: false));
        // there is little room between the figures
        LevelPlayFlag.Swing = DoShowCrowns ? LevelPlayFlag.NarrowSwing : LevelPlayFlag.FullSwing;
        sequence.Insert(ShowFlagDelay, isTimedOut ? LevelPlayFlag.ShowKrastorFlagTween()
            : LevelPlayFlag.SinkAndRaiseFinishedFlagTween(player.FigureModel!.FigureType, player.OutfitValue));
        finishAnimation?.Kill();
        finishAnimation = sequence.On(this);
        Picture.PaintBelow(LevelPlayFlag.Object).Unawaited(); // drawn in advance, before the flag rises
    }

    private IEnumerator GoToRecap(LevelPlayCompletionType completion) => AskFromHere(() => NavigationController.RequestChangeScreen(
        UiScreenType.LevelPlayRecap, TransitionConfigType.None, TransitionConfigType.RecapFromPlayIn,
        new ScreenParameterLevelRecap(Context with
        {
            RecapOrigin = RecapOrigin.LevelPlay,
            GameModeActiveHex = game.LevelPlayGameEventCollection?.GameModeActiveHex ?? 0,
        }, completion)));

    private IEnumerator GoBack() => AskFromHere(() =>
    {
        if (navigationModel.IsInTransition()) return false;
        NavigationController.ActivateViewBehind(NavigationController.WayBack, screenParameter: null);
        return NavigationController.RequestPreviousScreen(TransitionConfigType.SlideOutToBottom, TransitionConfigType.None);
    });

    /// <summary>
    /// Asks the child whether to cancel the level, and looks for its figure. If that is back before the answer, the level goes on, or is
    /// over if the figure has ended it meanwhile.
    /// </summary>
    private IEnumerator GoOnWithoutFigure()
    {
        logger.Debug("All figures disconnected during LevelPlay. Activating DisconnectPopup.");
        var (figure, isCancelled) = (lost ?? (game.Players[0].DeviceId!, game.Players[0].FigureModel!.FigureType), false);
        ScreenParameterPopup popup = new(UiScreenType.LevelPlayScreen, PopupIcon.PopupIconType.RedExclamation,
            [new PopupHeaderData(FigureLabelGetter.GetFigureLabels(figure.Type).ReconnectLabels.FigureIsDisconnected)],
            [new()
            {
                StyleType = ButtonStyle.ButtonStyleType.Secondary,
                ShouldExecuteBackAction = true,
                TextTerm = "MOSK_UI/Cancel level",
            }],
            (() => isCancelled = true, ReplacesReturn: true));
        yield return AskFromHere(() => !IsMissed || NavigationController.RequestChangeScreen(UiScreenType.Popup,
            TransitionConfigType.None, TransitionConfigType.PopupIn, popup));
        while (IsMissed && !isCancelled)
        {
            if (connections.CurrentState == State.Idling) // again after a failed try
                SearchFor([figure.Id, .. game.Players.Select(static player => player.DeviceId!)]);
            yield return null;
        }
        EndSearch();
        yield return Ask(() => NavigationController.CurrentScreenType != UiScreenType.Popup || NavigationController.RequestChangeScreen(
            ScreenType, TransitionConfigType.PopupOut, TransitionConfigType.None, level));
        if (isCancelled || HasNoPlayer) yield return game.IsInLevelPlay ? GoToRecap(LevelPlayCompletionType.Disconnected) : GoBack();
        else if (game.IsInLevelPlay && !Array.Exists(Circles, circle => circle.IsAssignedFigure(figure.Id)))
            SetupLevelPlayFigures(fadein: false); // it was already away when this page opened
    }

    private void SearchFor(IEnumerable<string> figures)
    {
        EndSearch();
        foreach (var id in figures.Distinct()) endSearch += connections.ConnectToDevice(id, this, timeoutDuration: 0);
    }

    private void EndSearch()
    {
        endSearch?.Invoke();
        endSearch = null;
    }

    private void OnConnectedChanged(string deviceId, FigureConnectedState state)
    {
        var isAwaited = !game.IsInLevelPlay || game.Players.Exists(player => player.DeviceId == deviceId); // not a friend that only watches
        if (!state.IsConnected && isAwaited) lost = (deviceId, state.FigureType);
        if (state.IsConnected) ShowLeader(); // until its friend was back, it led nobody
        else OnCrownChanged(deviceId, OnCrownChangedValue.NoCrown); // a figure that is away does not tell when it loses it
        FollowGameMode();
    }

    private void OnCrownChanged(string deviceId, OnCrownChangedValue crown)
    {
        if (!DoShowCrowns && crown == OnCrownChangedValue.HasCrown) return; // a friend that has gone leaves nobody to lead
        foreach (var circle in Circles) circle.SetCrownState(deviceId, crown);
    }

    private void OnCostumeChanged(string deviceId, OutfitValue outfit) =>
        Array.Find(Circles, circle => circle.IsAssignedFigure(deviceId))?.SetCostume(outfit);

    private void ShowBadgeForBestRace()
    {
        if (Context.IsRace && End is not null) bestRace ??= Run(WaitForBestRace());
    }

    /// <summary>A friend that is still in the race can make it the best one.</summary>
    private IEnumerator WaitForBestRace()
    {
        yield return Wait.Seconds(ShowBestRaceBadgeDelay);
        while (!game.IsBestRace) yield return null;
        BestRaceBadge.ShowTextAnimation("MOSK_PLAY/Best Race", shouldHideTextOnFinish: true);
        FeedbackEventBus.BestRaceAppear.Publish();
    }

    /// <summary>The figure has started another level before the recap was shown.</summary>
    private void RestartLevelPlay(ScreenParameterLevelPlay parameters)
    {
        logger.Debug("LevelPlay is restarted from LevelPlay screen.");
        SetSpecificParameters(parameters);
        // the restart may have interrupted the countdown of a race
        if (!Context.IsRace) CountDownLevelPlay.DisableAnimation();
        if (Object.ActiveInScene) course = Run(Restart());
    }

    private IEnumerator Restart()
    {
        if (IsBeforeRace) HideFigures();
        new Sequence().Append(LevelPlayFlag.AnimateFlagMastDownwards(FlagAnimateDownwardsDuration))
            .InsertCall(FlagAnimateDownwardsDuration / 2, () => EndLevelPlayText.HideTextAnimation()).On(this);
        yield return Wait.Seconds(FlagAnimateDownwardsDuration);
        yield return Accompany();
    }
}

[Template("Screens/LevelPlay", Label = NavigationView.ScreenTemplateLabel)]
internal static class LevelPlayTemplate
{
    internal static NavigationScreenLevelPlay Make()
    {
        var root = ScreenBuilding.New("LevelPlay", "");
        var first = LevelPlayBackground.Put(root, "Background", shape: null);
        var second = LevelPlayBackground.Put(root, "BackgroundMultiplayer", "level-second-half");
        var border = root.Put<Picture>("Border", picture =>
            (picture.Sprite, picture.CatchesTouches) = (Packaged.Load<Sprite>("level-border"), false));
        border.Rect.Fill();
        var gameMode = new SceneObject("GameMode", root).Add<UiGroup>();
        gameMode.Rect.Fill();
        var flag = LevelPlayFlag.Put(root);
        var (circle, other) = (LevelPlayFigureCircle.Put(root, "FigureCircle"), LevelPlayFigureCircle.Put(root, "FigureCircleMultiplayer"));
        other.StandAt(0.75f);
        var end = LevelPlayText.Put(root, "EndText", 0.12f);
        var hurry = LevelPlayText.Put(root, "HurryUpText", NavigationScreenLevelPlay.HurryUpAt);
        var best = LevelPlayText.Put(root, "BestRace", 0.9f);
        var count = CountDownLevelPlay.Put(root);
        return root.Add<NavigationScreenLevelPlay>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.LevelPlayScreen, "level_play");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            screen.NavigationBarType = [UiNavigationBarType.InvisiblePlayPortal];
            screen.LevelPlayBackground = first;
            screen.LevelPlayBackgroundMultiplayer = second;
            screen.Border = border.Object;
            screen.GameModeContainer = gameMode;
            (screen.LevelPlayFigureCircle, screen.LevelPlayFigureCircleMultiplayer, screen.LevelPlayFlag) = (circle, other, flag);
            screen.EndLevelPlayText = end;
            screen.HurryUpLevelPlayText = hurry;
            screen.BestRaceBadge = best;
            screen.CountDownLevelPlay = count;
        });
    }
}
