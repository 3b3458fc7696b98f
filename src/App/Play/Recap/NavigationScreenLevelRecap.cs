using System.Collections;
using System.Globalization;
using System.Numerics;
using App.Audio;
using App.Configuration;
using App.Counts;
using App.Data;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Play.Levels;
using App.Toys;
using App.Toys.Levels;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Play.Recap;

/// <summary>Shows what happened in a level: card by card out of the start portal, and then as a summary.</summary>
public sealed class NavigationScreenLevelRecap : NavigationScreenGeneric<ScreenParameterLevelRecap>
{
    private const double DelayBeforeFlag = 1, SummaryFadeDuration = 0.4, RuleCardRevealDeltaTime = 0.35, DelayToShowRuleCards = 0.5,
        RuleCardExitDeltaTime = 0.15, DelayAfterRuleCardsStartExiting = 0.26;

    /// <summary>In seconds; after a long level the cards come more quickly than at the usual pace.</summary>
    private const double LongestReveal = 10;
    private const float LargeCardWidth = 168, CardHeight = 216;

    private const int FewestCoinsForRating = 5, FewestLevelsForRating = 3;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenLevelRecap>();
    private CreationRoom creations = null!;
    private LaunchRoom launches = null!;
    private IGameController game = null!;
    private IPlayLauncher launcher = null!;
    private GameModeEventDataCollection gameModes = null!;
    private GamePlayEventDataCollection events = null!;
    private UserOnboardingManager onboarding = null!;
    private BuildConfiguration build = null!;
    private GooglePlayReviewPromptRequester review = null!;
    private IFigureModelManager figures = null!;
    private INavigationModel navigationModel = null!;
    private RecapSummary? summary;
    private PlayLoopContext playLoopContext;
    private LevelPlayCompletionType levelPlayCompletionType;
    private LevelPlayGameEventCollection record = new(0, []);
    private List<RecapGameEvent> timeline = [];
    private IRecapPlayTypeElement recapPlayTypeElement = null!;
    private Routine? course;

    private ScreenParameterLevelRecap? told;

    /// <summary>Whether this level was counted. It is not counted again when the user returns to this screen.</summary>
    private bool isCounted;

    [field: Designed] internal TitleBarRecap TitleBarRecap { get; set; } = null!;
    [field: Designed] internal PortalRecap PortalRecap { get; set; } = null!;
    [field: Designed] internal WexlinRecap WexlinRecap { get; set; } = null!;
    [field: Designed] internal BackgroundRecap BackgroundRecap { get; set; } = null!;
    [field: Designed] public SceneObject ElementParent { get; set; } = null!;
    [field: Designed] public SceneObject Summary { get; set; } = null!;
    [field: Designed] public ScrollView SummaryView { get; set; } = null!;
    [field: Designed] public LevelPlayFlag LevelPlayFlag { get; set; } = null!;
    [field: Designed] public Button ElementEndButton { get; set; } = null!;

    private static float Scale => Device.IsTablet ? 1 : 0.5f;
    private bool IsRace => playLoopContext.IsRace;
    private GameModeViewData? GameMode => gameModes.GetGameModeEventDataFromActiveHex(playLoopContext.GameModeActiveHex)?.GameModeViewData;
    private bool IsLevelPlayRecap => playLoopContext.RecapOrigin == RecapOrigin.LevelPlay;

    public void InjectDependencies(CreationRoom creations, LaunchRoom launches, IGameController game, IPlayLauncher launcher,
        GameModeEventDataCollection gameModes, GamePlayEventDataCollection events,
        UserOnboardingManager onboarding, BuildConfiguration build, GooglePlayReviewPromptRequester review, IFigureModelManager figures,
        INavigationModel navigationModel)
    {
        (this.creations, this.launches) = (creations, launches);
        this.game = game;
        this.launcher = launcher;
        this.gameModes = gameModes;
        this.events = events;
        this.onboarding = onboarding;
        this.build = build;
        this.review = review;
        this.figures = figures;
        this.navigationModel = navigationModel;
    }

    public override void PrepareAudio()
    {
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        FeedbackEventBus.MusicChangeToOff.Publish();
    }

    public override void OnTransitionInStart()
    {
        if (summary is not null) return; // it has gone on behind a popup
        record = (IsLevelPlayRecap
            ? game.LevelPlayGameEventCollection
            : creations.GetUserCreation(playLoopContext.CreationUid)?.GetLevelPlayGameEventCollection()) ?? new(0, []);
        logger.Info($"Preparing Level Recap. Is Multiplayer: {record.IsMultiplayer}");
        logger.Info($"Level Play Event Collection: {record}");
        var seconds = (int)record.LevelPlayTime;
        PutCounters(0);
        TitleBarRecap.UpdateValueFields(record.TotalCoins, seconds);
        TitleBarRecap.EnableTimeUI(seconds > 0);
        var portal = StartPortalConfig.Of(playLoopContext.PlayPortalType);
        TitleBarRecap.SetTimerColorBackground(portal.TimerColor);
        TitleBarRecap.SetCoinSummaryEnabled(!portal.DisableCoinSummary);
        BackgroundRecap.ChangeBackground(IsRace, record);
        recapPlayTypeElement = IsRace ? WexlinRecap : PortalRecap;
        (WexlinRecap.Object.Active, PortalRecap.Object.Active) = (IsRace, !IsRace);
        recapPlayTypeElement.Prepare(portal);
        // The first figure's cards come last, so that they are on the left like its summary.
        timeline = [.. record.FigureLevelPlayEvents.AsEnumerable().Reverse()
            .SelectMany(static figure => RecapEvents.Timeline(figure.LevelPlayGameEvents))];
        var below = (int)ScreenBuilding.Edge + (Device.IsTablet ? 68 : 44); // height of the counters
        SummaryView.Content!.Get<Column>()!.Padding = record.IsMultiplayer
            ? new((int)ScreenBuilding.Edge, below, 0, 24)
            : new(RecapSummary.LeftOfOne, below + (int)(28 * Scale), 0, 24);
        if (record.IsMultiplayer)
            foreach (var id in record.FigureLevelPlayEvents.Select(static figure => figure.DeviceId).OfType<string>())
                logger.Debug($"Device with ID {id} is connected: {figures.IsDeviceConnected(id)}");
        summary = new(Summary, ElementEndButton.Object, GameMode, IsRace, Scale, logger);
        summary.Show(record);
        launcher.Deactivate(); // no new level can start during the recap
        (SummaryView.Object.Active, LevelPlayFlag.Object.Active) = (false, false);
        if (playLoopContext.PlayPortalType != PlayPortalType.YellowPortal) FeedbackEventBus.EnterRecap.Publish();
    }

    public override void OnTransitionInEnd()
    {
        if (IsLevelPlayRecap && !isCounted)
        {
            isCounted = true;
            AnalyticsEventBus.PlayCompleteEvent.Publish(new(record.TotalCoins, record.FigureLevelPlayEvents.Count, levelPlayCompletionType,
                gameModes.GetGameModeEventDataFromActiveHex(playLoopContext.GameModeActiveHex)?.AnalyticsString));
        }
        if (course is not null) return;
        FeedbackEventBus.RecapCoinAppear.Publish();
        course = Run(Tell());
    }

    public override void OnCleanUp()
    {
        course?.Stop();
        course = null;
        FeedbackEventBus.RecapResetElementAppearSequence.Publish(); // the user may have left before the last note
        ElementEndButton.Object.MoveUnder(Object); // the button is reused, while the cards are destroyed
        ElementEndButton.Object.Active = false;
        Clear(ElementParent);
        Clear(Summary);
        summary = null;
    }

    protected override void SetSpecificParameters(ScreenParameterLevelRecap? parameters)
    {
        if (parameters is null || parameters == told) return;
        told = parameters;
        playLoopContext = parameters.PlayLoopContext;
        levelPlayCompletionType = parameters.LevelPlayCompletionType;
        isCounted = false;
    }

    protected override void Created()
    {
        ElementEndButton.Clicked += SaveAndGoToNext;
        SummaryView.Scrolled += _ => PutCounters(SummaryView.Content!.Rect.Position2.Y);
    }

    protected override void Enabled() => figures.OutfitSubscription.Subscribe(OnOutfitChanged);
    protected override void Disabled() => figures.OutfitSubscription.Unsubscribe(OnOutfitChanged);

    private void OnOutfitChanged(string deviceId, OutfitValue outfit) => summary?.ShowOutfit(deviceId, outfit);

    /// <summary>The counters are scrolled with the cards, or they would lie over them.</summary>
    private void PutCounters(float scrolled) => TitleBarRecap.Rect.SetAnchoredYPosition(scrolled - ScreenBuilding.Edge);

    private static void Clear(SceneObject parent)
    {
        foreach (var child in parent.Children.ToArray()) child.Destroy();
    }

    private IEnumerator Tell()
    {
        if (timeline.Count > 0)
        {
            var isSpecial = playLoopContext.PlayPortalType != PlayPortalType.RodivEvev;
            if (playLoopContext.PlayPortalType == PlayPortalType.YellowPortal) FeedbackEventBus.EnterRecapYellow.Publish();
            if (!isSpecial) FeedbackEventBus.RecapPortalAppear.Publish();
            recapPlayTypeElement.StartShowAnimation();
            var pace = recapPlayTypeElement.Pace;
            if (isSpecial) yield return TellRules(StartPortalConfig.Of(playLoopContext.PlayPortalType).RuleCards);
            else yield return Wait.Seconds(pace.RevealStart);
            yield return Reveal([.. timeline.AsEnumerable().Reverse().Select(PutCard)], Math.Min(pace.Card, LongestReveal / timeline.Count),
                pace.Ease, pace.RevealEnd,
                _ => FeedbackEventBus.RecapElementAppear.Publish());
            foreach (var card in ElementParent.Children)
                card.Rect.SlideTo(card.Rect.Position2 with { Y = -Device.Points.Y }, pace.Card).With(Ease.InBack);
            recapPlayTypeElement.SetAnimationTriggerHide();
            yield return Wait.Seconds(pace.RevealStart); // then nothing is left of what the cards came from, either
            Clear(ElementParent);
            ShowSummary();
            yield return Wait.Seconds(DelayBeforeFlag - pace.RevealStart);
        }
        else ShowSummary();
        // published also for two players, who get no flag
        FeedbackEventBus.RecapFlagAppear.Publish();
        LevelPlayFlag.Object.Active = !record.IsMultiplayer;
        if (!record.IsMultiplayer) ShowFlag()?.On(this);
    }

    private RecapElement PutCard(RecapGameEvent told)
    {
        var relativeWidth = events.GetGameEventData(told.GameEvent) is { UseBigSpriteSize: true } ? 2 : 1;
        return RecapElement.Put(ElementParent, told, GameMode, relativeWidth * LargeCardWidth * Scale, CardHeight * Scale, Scale);
    }

    /// <param name="cards">In reverse order of appearance.</param>
    /// <param name="lasting">Seconds to wait after the last card has appeared.</param>
    private IEnumerator Reveal(IReadOnlyList<RecapElement> cards, double step, Ease ease, double lasting, Action<int> revealing)
    {
        var isOver = false;
        var model = new RevealRecapModel(ElementParent.Rect, step, ease)
        {
            Revealing = revealing,
            TriggerSpitPortalAnimation = recapPlayTypeElement.SetAnimationTriggerSpit,
            OnRevealEnd = () => isOver = true,
        };
        foreach (var card in cards) model.AddCurrentRecapElement(card.Hide());
        model.SetupRevealState();
        while (!isOver || model.TimeSinceReveal <= lasting)
        {
            yield return null;
            model.TimeSinceReveal += Clock.Delta;
            if (!isOver) model.UpdateRevealState(IsRace);
        }
    }

    /// <summary>Shows the rule cards, and removes them in the order in which they appeared.</summary>
    private IEnumerator TellRules(IReadOnlyList<RuleCard> rules)
    {
        if (rules.Count == 0) yield break;
        yield return Wait.Seconds(RuleCardRevealDeltaTime);
        var cards = rules.Select(rule =>
            RecapElement.PutRule(ElementParent, rule, LargeCardWidth * Scale, CardHeight * Scale, Scale)).ToArray();
        yield return Reveal(cards, RuleCardRevealDeltaTime, PortalRecap.Smooth, RuleCardRevealDeltaTime + DelayToShowRuleCards, index =>
        {
            if (index == 0) FeedbackEventBus.RecapYellowPortalAppear.Publish();
        });
        FeedbackEventBus.RecapResetElementAppearSequence.Publish();
        foreach (var card in cards.Reverse())
        {
            yield return Wait.Seconds(RuleCardExitDeltaTime);
            if (card == cards[^1]) FeedbackEventBus.RecapYellowCardSlide.Publish();
            card.ExitRight();
        }
        yield return Wait.Seconds(DelayAfterRuleCardsStartExiting);
        Clear(ElementParent);
    }

    private void ShowSummary()
    {
        (SummaryView.Object.Active, ElementEndButton.Object.Active) = (true, true);
        SummaryView.Rect.LayoutNow();
        if (SummaryView.Hidden.Y > 0) KeepNextInSight();
        SummaryView.Position = Vector2.UnitY;
        SummaryView.Rect.LocalScale = new(0.8f, 0.8f, 1);
        SummaryView.Rect.ScaleTo(1, SummaryFadeDuration).With(Ease.OutBack);
        var group = SummaryView.Object.Get<UiGroup>()!;
        group.Opacity = 0;
        Tween.To(() => group.Opacity, value => group.Opacity = value, 1, SummaryFadeDuration).On(group);
    }

    /// <summary>
    /// Keeps the button to continue visible if the cards have to be scrolled. It is between two figures' cards if there is room, else at
    /// the lower right.
    /// </summary>
    private void KeepNextInSight()
    {
        var next = ElementEndButton.Object;
        var size = next.Rect.Size;
        next.MoveUnder(SummaryView.Object);
        var isBetween = record.IsMultiplayer
            && Device.Points.X - 2 * (ScreenBuilding.Edge + RecapSummary.WidthOfTwo * Scale) > size.X + 2 * ScreenBuilding.Edge;
        next.Rect.Pin(new(isBetween ? 0.5f : 1, 0), new(isBetween ? 0 : -ScreenBuilding.Edge, ScreenBuilding.Edge), size);
    }

    /// <summary>Null if the figure that finished first is no longer known.</summary>
    private Sequence? ShowFlag()
    {
        if (levelPlayCompletionType != LevelPlayCompletionType.Finished) return LevelPlayFlag.ShowKrastorFlagTween();
        if (record.FirstFinishedTovan is not { } winner) return null;
        var outfit = winner.TryGet<OutfitValue>(out var worn) ? worn : OutfitValue.NoOutfit;
        return IsRace
            ? LevelPlayFlag.ShowRaceFlagTween(winner.FigureType, outfit)
            : LevelPlayFlag.ShowFinishedFlagTween(winner.FigureType, outfit);
    }

    private void SaveAndGoToNext()
    {
        AskForRating();
        if (playLoopContext.CreationType == CreationType.Training
            && navigationModel.ScreenHistory.Any(static entry => entry.UiScreenType == UiScreenType.VideoContent))
            NavigationController.DeactivateView(UiScreenType.VideoContent);
        if (IsLevelPlayRecap
            && (playLoopContext.CreationType == CreationType.Starter
                || levelPlayCompletionType == LevelPlayCompletionType.Disconnected && !playLoopContext.IsPlayFromCreation))
        {
            Request(playLoopContext.PostGameLoopTargetScreen, TransitionConfigType.Default, playLoopContext.BackParams);
            return;
        }
        var isBehind = !IsLevelPlayRecap || levelPlayCompletionType != LevelPlayCompletionType.Disconnected;
        if (isBehind) NavigationController.ActivateViewBehind(UiScreenType.SaveCreation, screenParameter: null);
        Request(UiScreenType.SaveCreation, isBehind ? TransitionConfigType.None : TransitionConfigType.MyCreationsDetailsIn,
            new ScreenParameterSaveCreation
            {
                PlayLoopContext = playLoopContext,
                IsEditable = playLoopContext.RecapOrigin != RecapOrigin.SavedCreation,
            });
    }

    private void Request(UiScreenType next, TransitionConfigType transitionIn, ScreenParameter? parameters) =>
        NavigationController.RequestChangeScreen(next, IsLevelPlayRecap ? TransitionConfigType.RecapFromPlayOut
            : TransitionConfigType.RecapFromCreationOut, transitionIn, parameters);

    private void AskForRating()
    {
        var count = launches.IncrementAndGetLevelPlayCount();
        logger.Info(string.Create(CultureInfo.InvariantCulture,
            $"StoreRatingPopupCheck | levelPlayCount = {count}, totalCoins = {record.TotalCoins}, ")
            + $"HasUserSeenStoreRatingPopup = {onboarding.HasUserSeenStoreRatingPopUp}, AppStoreType = {build.AppStoreType}");
        if (record.TotalCoins < FewestCoinsForRating || count < FewestLevelsForRating || onboarding.HasUserSeenStoreRatingPopUp) return;
        logger.Info("Is ready to rate, is in Android-land");
        if (build.AppStoreType == AppStoreType.GooglePlay) review.RequestReviewPrompt().Unawaited();
        else logger.Info($"Wrong AppStoreType: {build.AppStoreType}");
        onboarding.UpdateStoreRatingPopUpShown();
    }
}
