using System.Collections;
using App.Audio;
using App.Counts;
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
        FlagAnimateDownwardsDuration = 0.5, ForceHideHurryUpTextDelay = 0.5, ShowFlagDelay = 1, ShowFinishedTextDelay = 1.3;

    /// <summary>As fractions of the screen's height. Game modes show their own texts at the top.</summary>
    internal const float HurryUpAt = 0.9f, HurryUpInGameModeAt = 0.2f;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenLevelPlay>();
    private IFigureModelManager figures = null!;
    private IGameController game = null!;
    private INavigationModel navigationModel = null!;
    private IPlayLauncher launcher = null!;
    private IGameModeProvider gameModes = null!;
    private PlayLoopContext playLoopContext;

    /// <summary>The figure whose finish or time-out has ended the level.</summary>
    private FigureLevelPlayEventCollection? finisher;
    private bool isHurried, isConnectionLost, isFinishCeremonyFinished, isFinishedFromTimeout;

    /// <summary>
    /// Whether the user has closed the popup about a lost figure: the level's last picture stays until the next screen covers it.
    /// </summary>
    private bool isOver;
    private Routine? finish, bestRace;
    private Tween? finishAnimation;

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

    private bool IsMultiplayer => figures.FigureModels.Count > 1;
    private bool DoShowCrowns => IsMultiplayer && playLoopContext.PlayPortalType != PlayPortalType.SpeedRun;
    private bool IsBeforeRace => playLoopContext.IsRace && !game.IsInLevelPlay;

    /// <summary>Whether a figure is connected that can still end the level, or begin it after a countdown.</summary>
    private bool CanGoOn => game.IsInLevelPlay ? game.IsPlayerConnected : figures.IsFigureConnected;
    private LevelPlayFigureCircle[] Circles => [LevelPlayFigureCircle, LevelPlayFigureCircleMultiplayer];

    public void InjectDependencies(IFigureModelManager figures, IGameController game, INavigationModel navigationModel,
        IPlayLauncher launcher, IGameModeProvider gameModes)
    {
        this.figures = figures;
        this.game = game;
        this.navigationModel = navigationModel;
        this.launcher = launcher;
        this.gameModes = gameModes;
        figures.GamePlayStateSubscription.Subscribe(OnGamePlayStateChanged);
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
        figures.ConnectedSubscription.Change += OnConnectedChanged;
        if (isOver)
        {
            isOver = false;
            return;
        }
        ResetGameState();
        CountDownLevelPlay.DisableAnimation();
        // The level may have begun after this screen was asked for. Else the view already knows what has happened since.
        if (activeGameModeController?.Player != gameModes.LevelPlayer) SetupGameMode();
        SetupLevelPlayFigures(fadein: false);
        CountDownToRace();
        figures.OutfitSubscription.Subscribe(OnCostumeChanged);
        CatchUpWithEnd();
    }

    /// <summary>Ends the level if its last player disconnected before the screen had subscribed: no other event would end it.</summary>
    public override void OnTransitionInEnd()
    {
        if (game.Players is [var player, ..]) EndWithoutPlayer(player.FigureModel!.FigureType);
    }

    /// <summary>Ends the level first, so that the user has the coins before the recap reads them.</summary>
    public override void OnTransitionOutStart()
    {
        game.EndLevelPlay();
        EndBestRace();
        figures.ConnectedSubscription.Change -= OnConnectedChanged;
        figures.OutfitSubscription.Unsubscribe(OnCostumeChanged);
    }

    public override void OnCleanUp() => EndGameMode();

    protected override void SetSpecificParameters(ScreenParameterLevelPlay? parameters)
    {
        if (isOver) return;
        playLoopContext = parameters?.PlayLoopContext ?? playLoopContext;
        SetupGameMode();
        SetupLevelPlayFigures(fadein: false); // without a fade, so that they are drawn before the screen arrives
    }

    protected override void Destroyed()
    {
        figures.GamePlayStateSubscription.Unsubscribe(OnGamePlayStateChanged);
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
        if (focused && !isConnectionLost)
            figures.RequestOnConnectEvents().Catch(error => logger.Warning(error.Message));
    }

    private void ResetGameState()
    {
        finish?.Stop();
        finish = null;
        finishAnimation?.Kill(); // a figure may start again before its flag has risen
        EndBestRace();
        (isHurried, isFinishedFromTimeout, isConnectionLost, isFinishCeremonyFinished) = (false, false, false, false);
    }

    private void CountDownToRace()
    {
        if (!IsBeforeRace) return;
        HideFigures();
        if (!CountDownLevelPlay.Object.Active) CountDownLevelPlay.StartAnimation(OnCountdownFinished);
    }

    private void HideFigures()
    {
        foreach (var circle in Circles) circle.SetFigure(null, fadein: false);
    }

    private void SetDefaultAnimations() => Animate(LevelPlayBackground.Calm);

    private void Animate(float speed)
    {
        LevelPlayBackground.Move(playLoopContext.IsRace, speed);
        LevelPlayBackgroundMultiplayer.Move(playLoopContext.IsRace, speed);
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
        if (game.Crowned is { } leader) OnCrownChanged(leader, OnCrownChangedValue.HasCrown);
        SetDefaultAnimations();
    }

    private static GamePlayStateValue StateOf(FigureLevelPlayEventCollection player) =>
        player.FigureModel!.TryGet<GamePlayStateValue>(out var state) ? state : GamePlayStateValue.FreePlay;

    /// <summary>Figures may have ended the level while this screen was on its way: nothing else would end it.</summary>
    private void CatchUpWithEnd()
    {
        var ended = game.Players.FindAll(player => game.HasEnded(player.DeviceId!));
        foreach (var player in ended) OnGamePlayStateChanged(player.DeviceId!, StateOf(player));
        if (finish is not null || ended.Count == 0 || ended.Count < game.Players.Count) return;
        FinishLevelPlay(ended[0], isTimedOut: false); // nobody is celebrated any more
        isFinishCeremonyFinished = true;
    }

    /// <summary>Figures also report states again that they have reported before.</summary>
    private void OnGamePlayStateChanged(string deviceId, GamePlayStateValue state)
    {
        if (!Object.ActiveInScene || game.Players.Find(player => player.DeviceId == deviceId) is not { } player) return;
        logger.Debug($"OnGamePlayStateChanged: {state}");
        switch (state)
        {
            case GamePlayStateValue.LevelPlayHurryUp when finish is null && !isHurried:
                isHurried = true;
                HurryUpLevelPlayText.ShowTextAnimation("MOSK_PLAY/Hurry up", shouldHideTextOnFinish: true);
                Animate(LevelPlayBackground.Hurried);
                break;
            case GamePlayStateValue.LevelPlayFinish when finish is null || isFinishedFromTimeout:
                FinishLevelPlay(player, isTimedOut: false);
                break;
            case GamePlayStateValue.LevelPlayTimedOut when finish is null:
                FinishLevelPlay(player, isTimedOut: true);
                break;
            case GamePlayStateValue.LevelPlayShowCoins when finish is null:
                FinishLevelPlay(player, isTimedOut: false);
                isFinishCeremonyFinished = true;
                break;
            case GamePlayStateValue.LevelPlayShowCoins when player == finisher && !isFinishedFromTimeout:
            case GamePlayStateValue.FreePlay when player == finisher:
                isFinishCeremonyFinished = true;
                break;
        }
    }

    private void FinishLevelPlay(FigureLevelPlayEventCollection player, bool isTimedOut)
    {
        (finisher, isFinishedFromTimeout) = (player, isTimedOut);
        SetDefaultAnimations();
        game.IgnoreLevelPlayEvents();
        KeepLevel();
        gameModeChange?.Complete();
        activeGameModeController?.Finish();
        PlayFinishAnimation(player, isTimedOut);
        AnalyticsEventBus.NavigationEvent.Publish(isTimedOut ? "levelplay_timeout" : "levelplay_finish");
        finish ??= Run(WaitForCeremony());
    }

    /// <summary>
    /// Called as soon as the level is over. The child may never see its recap, because it follows a link, or closes the app.
    /// </summary>
    private void KeepLevel()
    {
        playLoopContext = playLoopContext with { CreationUid = game.SaveCreation(playLoopContext.PlayPortalType) };
        if (playLoopContext.CreationType is not (CreationType.Training or CreationType.Starter)) return;
        playLoopContext.OnComplete?.Invoke();
        playLoopContext = playLoopContext with { OnComplete = null };
    }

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

    /// <summary>Waits until the figure has finished its celebration.</summary>
    private IEnumerator WaitForCeremony()
    {
        for (var until = Clock.Now + LongestBellyFlagSessionInSeconds;
            !isFinishCeremonyFinished && (isFinishedFromTimeout || Clock.Now < until);)
            yield return null;
        yield return Wait.Seconds(SecondsUntilRecap);
        while (!GoToRecap(isFinishedFromTimeout ? LevelPlayCompletionType.TimedOut : LevelPlayCompletionType.Finished)) yield return null;
        finish = null;
    }

    private bool GoToRecap(LevelPlayCompletionType completion) => NavigationController.RequestChangeScreen(UiScreenType.LevelPlayRecap,
        TransitionConfigType.None, TransitionConfigType.RecapFromPlayIn,
        new ScreenParameterLevelRecap(playLoopContext with
        {
            RecapOrigin = RecapOrigin.LevelPlay,
            GameModeActiveHex = game.LevelPlayGameEventCollection?.GameModeActiveHex ?? 0,
        }, completion));

    private void OnConnectedChanged(string deviceId, FigureConnectedState state)
    {
        OnCrownChanged(deviceId, OnCrownChangedValue.NoCrown); // a figure that is away does not tell when it loses it
        EndWithoutPlayer(state.FigureType);
        if (!isConnectionLost) FollowGameMode();
    }

    /// <summary>Ends what only a connected figure would end: the level, or the celebration of who has finished it.</summary>
    /// <param name="lost">The figure to ask for.</param>
    private void EndWithoutPlayer(FigureType lost)
    {
        if (finish is not null) isFinishCeremonyFinished |= !figures.IsDeviceConnected(finisher!.DeviceId!);
        else if (!CanGoOn && !isConnectionLost) LoseConnection(lost);
    }

    private void LoseConnection(FigureType figure)
    {
        isConnectionLost = true;
        logger.Debug("All figures disconnected during LevelPlay. Activating DisconnectPopup.");
        var hasBegun = game.IsInLevelPlay; // a race may still be counting down
        if (hasBegun) KeepLevel();
        ScreenParameterPopup popup = new(UiScreenType.LevelPlayScreen, PopupIcon.PopupIconType.RedExclamation,
            [new PopupHeaderData(FigureLabelGetter.GetFigureLabels(figure).ReconnectLabels.FigureIsDisconnected)],
            [new()
            {
                StyleType = ButtonStyle.ButtonStyleType.Secondary,
                ShouldExecuteBackAction = true,
                TextTerm = "MOSK_UI/Cancel level",
            }],
            (() => CloseDisconnectPopup(hasBegun), ReplacesReturn: true));
        // Until the popup can open, a friend may begin the next level.
        Routine.Start(AskFromHere(() => !isConnectionLost || NavigationController.RequestChangeScreen(UiScreenType.Popup,
            TransitionConfigType.None, TransitionConfigType.PopupIn, popup)));
    }

    private void CloseDisconnectPopup(bool hasBegun)
    {
        if (!NavigationController.RequestChangeScreen(ScreenType, TransitionConfigType.PopupOut, TransitionConfigType.None,
            new ScreenParameterLevelPlay { PlayLoopContext = playLoopContext })) return; // it is closing already
        isOver = true;
        Routine.Start(hasBegun ? AskFromHere(() => GoToRecap(LevelPlayCompletionType.Disconnected)) : Ask(TryGoBack));
    }

    private void OnCrownChanged(string deviceId, OnCrownChangedValue crown)
    {
        if (!DoShowCrowns && crown == OnCrownChangedValue.HasCrown) return; // a friend that has gone leaves nobody to lead
        foreach (var circle in Circles) circle.SetCrownState(deviceId, crown);
    }

    private void OnCostumeChanged(string deviceId, OutfitValue outfit) =>
        Array.Find(Circles, circle => circle.IsAssignedFigure(deviceId))?.SetCostume(outfit);

    private void OnCountdownFinished()
    {
        if (game.IsInLevelPlay)
        {
            SetupGameMode();
            SetupLevelPlayFigures(fadein: true);
            return;
        }
        logger.Info("Race countdown finished, but race was aborted and not started");
        Routine.Start(Ask(TryGoBack));
    }

    /// <summary>Returns whether this screen closes or has been left.</summary>
    private bool TryGoBack()
    {
        if (NavigationController.CurrentScreenType != ScreenType) return true;
        if (navigationModel.IsInTransition()) return false;
        NavigationController.ActivateViewBehind(NavigationController.WayBack, screenParameter: null);
        return NavigationController.RequestPreviousScreen(TransitionConfigType.SlideOutToBottom, TransitionConfigType.None);
    }

    private void ShowBadgeForBestRace()
    {
        if (playLoopContext.IsRace && finish is not null) bestRace ??= Run(WaitForBestRace());
    }

    /// <summary>A friend that is still in the race can make it the best one.</summary>
    private IEnumerator WaitForBestRace()
    {
        yield return Wait.Seconds(ShowBestRaceBadgeDelay);
        while (!game.IsBestRace) yield return null;
        BestRaceBadge.ShowTextAnimation("MOSK_PLAY/Best Race", shouldHideTextOnFinish: true);
        FeedbackEventBus.BestRaceAppear.Publish();
    }

    private void EndBestRace()
    {
        bestRace?.Stop();
        bestRace = null;
        BestRaceBadge.HideTextAnimationWhenAlreadyAnimating();
    }

    /// <summary>The figure has started another level before the recap was shown.</summary>
    private void RestartLevelPlay(ScreenParameterLevelPlay parameters)
    {
        logger.Debug("LevelPlay is restarted from LevelPlay screen.");
        new Sequence().Append(LevelPlayFlag.AnimateFlagMastDownwards(FlagAnimateDownwardsDuration))
            .InsertCall(FlagAnimateDownwardsDuration / 2, () => EndLevelPlayText.HideTextAnimation()).On(this);
        // the restart may have interrupted the countdown of a race
        if (!parameters.PlayLoopContext.IsRace) CountDownLevelPlay.DisableAnimation();
        SetSpecificParameters(parameters);
        ResetGameState();
        if (!IsBeforeRace) return;
        HideFigures();
        Tween.Later(FlagAnimateDownwardsDuration, CountDownToRace).On(this);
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
