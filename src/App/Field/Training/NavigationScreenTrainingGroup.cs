using System.Collections;
using System.Globalization;
using App.AccountService;
using App.Counts;
using App.Data;
using App.Data.UserData;
using App.Field.Catalogue;
using App.Field.Home;
using App.Field.Training.Footer;
using App.Field.Training.Lessons;
using App.Instructions;
using App.Play;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Notifications;
using App.UI.ScrollViews;
using App.UI.Tweeners;
using App.Videos;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Loading;
using ProductGlue;
using ProductGlue.Progress;
using static App.UI.Navigation.TransitionConfigType;

namespace App.Field.Training;

/// <summary>
/// The page of one set: its lessons, the building progress, and the storage that it uses on the device. All exercises are started here and
/// report their completion here. The page reloads all data each time it comes to the front.
/// </summary>
public sealed class NavigationScreenTrainingGroup : NavigationScreenGeneric<ScreenParameterTrainingGroup>
{
    /// <summary>In seconds, so that the child sees the page first.</summary>
    private const double DeepLinkHighlightDelay = 1, RacingDelay = 1;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenTrainingGroup>();
    private readonly List<LessonContainer> lessons = [];
    private ScreenParameterTrainingGroup? screenParameters;
    private SkuTrainingProgress cachedProgress;
    private int[]? cachedCompletedExercises;
    private MoskContentData? contentData;
    private ContentIndex contents = null!;
    private CollectionRoom collection = null!;
    private TrainingRoom training = null!;
    private IGameModel gameModel = null!;
    private INavigationModel navigationModel = null!;
    private IDownloadManagementSystem downloads = null!;
    private IConnectionTestUtility connectionTestUtility = null!;
    private SetRemoval removal = null!;
    private NotificationBehaviour downloadFailed = null!;

    [field: Designed] public TrainingHeader Header { get; set; } = null!;
    [field: Designed] public SceneObject LessonRoot { get; set; } = null!;
    [field: Designed] public AutoScroller AutoScroller { get; set; } = null!;
    [field: Designed] public TrainingFooterView FooterView { get; set; } = null!;
    [field: Designed] public TrainingProgressButtonController ProgressButton { get; set; } = null!;
    [field: Designed] public Button ContentManagerButton { get; set; } = null!;

    /// <summary>Points at what comes next, when the child asks for it.</summary>
    [field: Designed] public SkuHighlighterHandController Hand { get; set; } = null!;
    [field: Designed] public ContentManager ContentManager { get; set; } = null!;
    [field: Designed] public Button GetMoreRacingButton { get; set; } = null!;

    /// <summary>Slide in the buttons that are visible only while the page is in front.</summary>
    [field: Designed] public LocalPositionTweener[] ButtonTweeners { get; set; } = [];

    public IEnumerable<ExerciseButton> Exercises => lessons.SelectMany(lesson => lesson.ExerciseButtons);

    public void InjectDependencies(ContentIndex contents, CollectionRoom collection, TrainingRoom training, IGameModel gameModel,
        INavigationModel navigationModel, IDownloadManagementSystem downloads, IConnectionTestUtility connectionTestUtility,
        SetRemoval removal)
    {
        (this.contents, this.collection, this.training) = (contents, collection, training);
        this.gameModel = gameModel;
        this.navigationModel = navigationModel;
        this.downloads = downloads;
        this.connectionTestUtility = connectionTestUtility;
        this.removal = removal;
    }

    public override string GetNavigationAnalyticsEvent() => $"{contentData?.ContentIdentifier}_{NavigationAnalyticsEvent}";

    /// <summary>Waits until the pictures are loaded.</summary>
    public override Task PrepareScreenAsync() => contentData is null
        ? Task.CompletedTask
        : Frames.Until(() => (contentData.IsHidden || Header.IsReady) && Exercises.All(exercise => exercise.IsReady));

    public override void OnTransitionInEnd()
    {
        if (contentData is null)
        {
            NavigationController.RequestChangeScreen(UiScreenType.FieldUi);
            return;
        }
        foreach (var tweener in ButtonTweeners)
            if (tweener.Object.Active) tweener.TweenIn();
        foreach (var exercise in Exercises) exercise.Celebrate();
        LoadingRehearsal.Run(contentData.ContentIdentifier).Unawaited();
    }

    public override void OnTransitionOutStart()
    {
        // If the page leaves as a whole, the buttons move with it.
        if (NavigationController.PreviousScreenType == ScreenType)
            foreach (var tweener in ButtonTweeners)
                if (tweener.Object.Active) tweener.TweenOut(setInactiveWhenOut: false);
        downloadFailed.HideInstantly();
        PointAt(null);
        StopRoutines();
    }

    /// <summary>Scrolls to the top for the next visit.</summary>
    public override void OnCleanUp() => AutoScroller.ScrollRect.Position = System.Numerics.Vector2.UnitY;

    public override void Return()
    {
        if (contentData?.GetUID() == SpecialSku.RacingTutorialSkuId) ReturnFromRacing().Unawaited();
        else ReturnDefault();
    }

    protected override void Created()
    {
        ContentManagerButton.Clicked += ContentManager.Open;
        FooterView.OnFooterEmpty += () => ContentManager.CloseForGood(ContentManagerButton);
        GetMoreRacingButton.Clicked += GetMoreRacingPressed;
        Header.OnSetImageChanged += sprite => FooterView.SkuItem.Image.Sprite = sprite;
        downloadFailed = NotificationProvider.GetNotificationTemplate(NotificationIdentifier.DownloadFailed)
            .Copy<NotificationBehaviour>(Object);
        // What another user has not done is not new when the first one comes back.
        Own(NavigationEventBus.OnOwnerChanged.Subscribe(() => (cachedCompletedExercises, cachedProgress) = (null, default)));
    }

    protected override void Enabled()
    {
        foreach (var tweener in ButtonTweeners) tweener.SetOutPosition();
        ContentManager.CloseImmediate();
        downloads.OnDownloadEnded += OnDownloadEnded;
    }

    protected override void Disabled()
    {
        ContentManager.CloseImmediate();
        downloads.OnDownloadEnded -= OnDownloadEnded;
    }

    protected override void SetSpecificParameters(ScreenParameterTrainingGroup? parameters)
    {
        // Adds the set to the collection only when the page is opened, not when it comes back to the front: another device may have removed
        // the set while a video was watched here.
        var isOpening = parameters is not null && parameters != screenParameters;
        screenParameters = parameters ?? screenParameters;
        var shown = contentData;
        contentData = screenParameters?.ContentId.GetMoskContentData(contents);
        if (contentData is null) return;
        if (isOpening && !SpecialSku.IsSpecialSkuId(contentData.GetUID())
            && !collection.IsInDigitalCollection(contentData.ContentIdentifier))
            collection.AddToDigitalCollection(contentData.ContentIdentifier);
        if (shown != contentData) BuildLessons(contentData);
        UpdateExercises();
        HandleSkuTrainingProgress(contentData);
        Header.Show(contentData);
        HandleFooter(contentData);
        GetMoreRacingButton.Object.Active = contentData is { GamePlayType: GamePlayType.Race, IsHidden: false };
        if (isOpening) HandleDeepLinkingNavigation();
    }

    private void BuildLessons(MoskContentData set)
    {
        ContentManager.CloseImmediate();
        foreach (var lesson in lessons) lesson.Object.Destroy();
        lessons.Clear();
        foreach (var data in set.TrainingData.Lessons)
        {
            var lesson = Templates.Copy<LessonContainer>(LessonRoot);
            lesson.Object.ChildIndex = lessons.Count; // above the footer
            lessons.Add(lesson);
            lesson.Initialize(set, data, lessons.Count, OnExerciseCompleted, OnLoadZorv);
        }
    }

    /// <summary>
    /// Marks exercises as completed whose building path is finished in this visit to the instructions by choosing it at the end of another
    /// path. Paths that were finished before do not count: after a sign-out, those of the last user are still on display.
    /// </summary>
    private void WatchChosenPaths(ZorvLoadedEventArgs args, SkuProgressSettings? before)
    {
        var open = args.Visit.ContentData.TrainingData.Lessons.SelectMany(static lesson => lesson.Exercises)
            .Where(exercise => exercise.ExerciseType == ExerciseType.BuildingInstruction && exercise != args.Visit.ExerciseData
                && !IsBuilt(exercise, before)).ToList();
        args.ZorvParameters.ProgressCallback = progress =>
        {
            foreach (var exercise in open.FindAll(exercise => IsBuilt(exercise, progress)))
            {
                open.Remove(exercise);
                gameModel.SetExerciseCompleted(exercise.exerciseUid);
            }
        };

        static bool IsBuilt(MoskExerciseData exercise, SkuProgressSettings? progress) => PathOf(exercise, progress)?.IsCompleted() == true;
    }

    private static PathProgressSettings? PathOf(MoskExerciseData exercise, SkuProgressSettings? progress)
    {
        var (_, model, path) = ZorvAddress.Parse(exercise.ExerciseAddress);
        return progress?.GetSubModel(model)?.GetPath(path);
    }

    private bool IsCompleted(MoskExerciseData exercise) =>
        training.GetCompletedExercises().Any(completed => completed.UID == exercise.exerciseUid);

    private void UpdateExercises()
    {
        int[] completed = [.. training.GetCompletedExercises().Select(exercise => exercise.UID)];
        int[] newlyCompleted = cachedCompletedExercises is null ? [] : [.. completed.Except(cachedCompletedExercises)];
        cachedCompletedExercises = completed;
        foreach (var lesson in lessons) lesson.SetUnlockState(completed, newlyCompleted);
    }

    /// <summary>Counts the building exercises. When all are completed, the set is unboxed.</summary>
    private void HandleSkuTrainingProgress(MoskContentData set)
    {
        var steps = lessons.SelectMany(lesson => lesson.ExerciseButtons)
            .Where(button => button.Visit.ExerciseData.ExerciseType == ExerciseType.BuildingInstruction).ToList();
        var progress = new SkuTrainingProgress(steps.Count(button => button.IsCompleted), steps.Count, set.GetUID());
        // The ring is animated while the button slides in.
        var grows = cachedProgress.MoskContentDataUid == progress.MoskContentDataUid
            && cachedProgress.CompletedCount < progress.CompletedCount;
        cachedProgress = progress;
        ProgressButton.Object.Active = progress.TotalCount > 0
            && (!progress.IsCompleted || screenParameters!.KeepUnboxButtonActive || !collection.IsUnboxed(set.ContentIdentifier));
        if (!ProgressButton.Object.Active) return;

        ProgressButton.RemoveAllListeners();
        ProgressButton.SetProgress(progress, grows);
        ProgressButton.SetInfo(string.Create(CultureInfo.InvariantCulture, $"{progress.CompletedCount}/{progress.TotalCount}"));
        if (progress.IsCompleted)
        {
            ProgressButton.SetChecked();
            collection.UnboxSet(set.ContentIdentifier);
            screenParameters!.KeepUnboxButtonActive = true;
            ProgressButton.AddListener(Return);
        }
        else
        {
            ProgressButton.SetDefault();
            ProgressButton.AddListener(HighlightUncompletedExercise);
        }
    }

    private void HandleFooter(MoskContentData set)
    {
        // The page of a bundle stays as long as another of its collectibles is unboxed.
        var next = removal.CountUnboxed(set) < 2 ? UiScreenType.FieldUi : screenParameters!.ReturnScreenType;
        FooterView.PopulateFooter(set, Header.SetImage.Sprite, collection.IsInDigitalCollection(set.ContentIdentifier), ScreenType,
            () => removal.Ask(set, Header.SetImage.Sprite!, ScreenType, next));
        ContentManagerButton.Object.Active = FooterView.Object.Active;
    }

    private void HighlightUncompletedExercise()
    {
        if (lessons.Select(lesson => lesson.GetFirstUncompletedExercise()).FirstOrDefault(button => button is not null) is { } next)
            Run(HighlightExerciseRoutine(next, 0));
    }

    private void HandleDeepLinkingNavigation()
    {
        if (screenParameters!.ContentId is not ContentIdDeepLink { DeepLinkNavigateToExerciseId: var id } || string.IsNullOrWhiteSpace(id))
            return;
        if (lessons.Select(lesson => lesson.GetExerciseWithDeepLinkingId(id)).FirstOrDefault(button => button is not null) is { } asked)
            Routine.Start(HighlightExerciseRoutine(asked, DeepLinkHighlightDelay));
    }

    private IEnumerator HighlightExerciseRoutine(ExerciseButton exercise, double delay)
    {
        if (delay > 0) yield return Wait.Seconds(delay);
        AutoScroller.ScrollTo(exercise.Rect, immediate: false);
        yield return Wait.While(() => AutoScroller.IsScrolling);
        if (exercise.IsGone) yield break;
        exercise.PlayShakeAnimation();
        PointAt(exercise);
    }

    private void PointAt(ExerciseButton? exercise)
    {
        foreach (var each in Exercises)
        {
            each.IsMarked = each == exercise;
            if (exercise is not null && each != exercise) each.SetGetStarted(isComplete: false, isFirst: false); // one hint at a time
        }
        if (exercise is null) Hand.Hide();
        else Hand.PointAt(exercise.Rect);
    }

    private void OnExerciseCompleted(ExerciseVisit visit)
    {
        var isNew = cachedCompletedExercises?.Contains(visit.ExerciseData.exerciseUid) != true;
        gameModel.SetExerciseCompleted(visit.ExerciseData.exerciseUid);
        var all = visit.ContentData.TrainingData.Lessons.SelectMany(lesson => lesson.Exercises).ToList();
        var done = all.Count(exercise => cachedCompletedExercises?.Contains(exercise.exerciseUid) == true) + (isNew ? 1 : 0);
        AnalyticsEventBus.TrainingCompletedEvent.Publish(new(visit.ContentData.ContentIdentifier,
            [visit.PositionInTraining.Lesson, visit.PositionInTraining.Exercise], done, all.Count));
    }

    private void OnLoadZorv(ZorvLoadedEventArgs args)
    {
        if (args.ZorvParameters.Sku < 0) return;
        args.ZorvParameters.BuildCompleteCallback = () => OnExerciseCompleted(args.Visit);
        var before = QelZorvManager.GetSkuProgress($"{args.ZorvParameters.Sku}", BuildingProgress.UserId);
        // The program may have ended between the last step and the check mark.
        if (PathOf(args.Visit.ExerciseData, before)?.IsLastStepReached() == true && !IsCompleted(args.Visit.ExerciseData))
            OnExerciseCompleted(args.Visit);
        WatchChosenPaths(args, before);
        NavigationController.RequestChangeScreen(UiScreenType.ZorvPreLoadingScreen, None, ZorvPreLoadingScreenIn,
            new ScreenParameterZorvPreLoadingScreen(args.Visit, args.ZorvParameters));
    }

    private void ReturnDefault() => Return(SlideOutToBottom, Appear);

    private void GetMoreRacingPressed()
    {
        var before = screenParameters;
        Return();
        OpenLater(new()
        {
            ContentId = new ContentIdMosk(SpecialSku.RacingTutorialSkuId),
            ReturnScreenType = UiScreenType.PlayCenter,
            ReturnPage = before,
        }).Unawaited();
    }

    private async Task ReturnFromRacing()
    {
        var before = screenParameters!.ReturnPage;
        ReturnDefault();
        if (before is not null) await OpenLater(before);
    }

    /// <summary>
    /// Opens this page for another set once the running change has ended, as the page cannot replace itself. Whoever has gone elsewhere by
    /// then, or has begun a level, stays there.
    /// </summary>
    private async Task OpenLater(ScreenParameterTrainingGroup parameters)
    {
        var between = NavigationController.CurrentScreenType;
        await Frames.Until(() => !navigationModel.IsInTransition());
        await Frames.Delay(RacingDelay);
        if (NavigationController.CurrentScreenType != between) return;
        NavigationController.RequestChangeScreen(ScreenType, None, TrainingGroupIn, parameters);
    }

    private void OnDownloadEnded(DownloadEndedEventArgs ended)
    {
        if (!ended.IsSuccess && !downloadFailed.Object.Active) ShowDownloadFailed(ended.Reason).Unawaited();
    }

    private async Task ShowDownloadFailed(DownloadEndedEventArgs.ReasonType reason)
    {
        const string problem = "MOSK_TRAINING/Problem Downloading";
        logger.Debug($"A video was not loaded: {reason}");
        if (reason == DownloadEndedEventArgs.ReasonType.LowStorage)
            downloadFailed.Show(problem, "MOSK_TRAINING/Not Enough Space On Device");
        else if (await connectionTestUtility.CheckConnection()) downloadFailed.Show(problem);
        else downloadFailed.Show(problem, "MOSK_TRAINING/Check Internet Connection");
    }
}
