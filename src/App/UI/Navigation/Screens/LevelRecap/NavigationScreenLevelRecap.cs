/*
 * Retells a level from its recorded events, first as cards that come one at a time and then as a
 * summary with a flag and a button. SetSpecificParameters has to run before OnTransitionInStart,
 * which loads the record, fills the timeline and builds the hidden summary. OnTransitionInEnd
 * starts the routine Tell, which reveals the cards and ends in ShowSummary. The button saves a
 * fresh play and leads on, and OnCleanUp stops the routine and empties both card areas. The
 * template below builds the page and fills the screen's designed properties.
 */
using System.Collections;
using System.Globalization;
using System.Numerics;
using App.Analytics;
using App.Audio;
using App.Configuration;
using App.Data;
using App.Play;
using App.Play.GameModes;
using App.UI.Buttons;
using App.UI.Figures;
using App.UI.Navigation.Screens.LevelPlay;
using App.UI.Texts;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace App.UI.Navigation.Screens.LevelRecap;

/// <summary>Tells a level again: card by card out of the start portal, and then all of it at a glance.</summary>
public sealed class NavigationScreenLevelRecap : NavigationScreenGeneric<ScreenParameterLevelRecap>
{
    /// <summary>
    /// Six cards take 0.5 + 6 × 0.5 + 1.25 + 1 = 5.75 seconds until the summary.
    /// </summary>
    private const double DefaultRevealStartStateDuration = 0.5, SecondsForACard = 0.5, SecondsAfterReveal = 1.25, DelayBeforeSummary = 1;
    private const int FewestCoinsForRating = 5, FewestLevelsForRating = 3;

    private IGameController game = null!;
    private IPlayLauncher launcher = null!;
    private GameModeEventDataCollection gameModes = null!;
    private UserOnboardingManager onboarding = null!;
    private BuildConfiguration build = null!;
    private GooglePlayReviewPromptRequester review = null!;
    private PlayLoopContext playLoopContext;
    private LevelPlayCompletionType levelPlayCompletionType;
    /// <summary>
    /// Never null: an empty record stands in when neither the game nor the saved creation has one.
    /// </summary>
    private LevelPlayGameEventCollection record = new(0, []);
    private List<RecapGameEvent> timeline = [];
    private Routine? course;

    [field: Designed] public Label Coins { get; set; } = null!;
    [field: Designed] public Label Time { get; set; } = null!;
    [field: Designed] public SceneObject Portal { get; set; } = null!;
    [field: Designed] public SceneObject ElementParent { get; set; } = null!;
    [field: Designed] public SceneObject Summary { get; set; } = null!;
    [field: Designed] public LevelPlayFlag LevelPlayFlag { get; set; } = null!;
    [field: Designed] public Button ElementEndButton { get; set; } = null!;

    /// <summary>
    /// Sizes are written for a tablet and halved elsewhere: a card of 168 by 216 becomes 84 by 108.
    /// </summary>
    private static float Scale => Device.IsTablet ? 1 : 0.5f;
    /// <summary>
    /// True for a level that was just played, false for a saved creation told again. It decides
    /// where the record comes from, and whether analytics are sent and a new creation may be saved.
    /// </summary>
    private bool IsLevelPlayRecap => playLoopContext.RecapOrigin == RecapOrigin.LevelPlay;

    public void InjectDependencies(IGameController game, IPlayLauncher launcher, GameModeEventDataCollection gameModes, UserOnboardingManager onboarding, BuildConfiguration build,
        GooglePlayReviewPromptRequester review) =>
        (this.game, this.launcher, this.gameModes, this.onboarding, this.build, this.review) = (game, launcher, gameModes, onboarding, build, review);

    public override void PrepareAudio()
    {
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        FeedbackEventBus.MusicChangeToOff.Publish();
    }

    public override void OnTransitionInStart()
    {
        record = (IsLevelPlayRecap ? game.LevelPlayGameEventCollection : DataManager.GetUserCreation(playLoopContext.CreationUid)?.GetLevelPlayGameEventCollection()) ?? new(0, []);
        Coins.Text = record.TotalCoins.ToString(CultureInfo.InvariantCulture);
        // The fraction is cut off: 59.9 shows as 59s, and 0.8 becomes 0, which hides the counter.
        var seconds = (int)record.LevelPlayTime;
        Time.Text = string.Create(CultureInfo.InvariantCulture, $"{seconds}s");
        // The label's parent is the pill, so the clock icon goes with the text.
        Time.Rect.Parent!.Object.Active = seconds > 0;
        // The figures follow one another, each with its whole timeline; their events are not
        // merged.
        timeline = [.. record.FigureLevelPlayEvents.SelectMany(static figure => RecapEvents.Timeline(figure.LevelPlayGameEvents))];
        MakeSummary();
        (Summary.Active, ElementEndButton.Object.Active, LevelPlayFlag.Object.Active) = (false, false, false);
        // Grow starts from the present scale, and a recap that was stopped early may have left the
        // portal large.
        Portal.Rect.LocalScale = Vector3.Zero;
        // The yellow portal has its own event, which Tell publishes, and only when there are cards
        // to show.
        if (playLoopContext.PlayPortalType != PlayPortalType.YellowPortal) FeedbackEventBus.EnterRecap.Publish();
        if (IsLevelPlayRecap) AnalyticsEventBus.PlayCompleteEvent.Publish(new(record.TotalCoins, record.FigureLevelPlayEvents.Count, levelPlayCompletionType,
            gameModes.GetGameModeEventDataFromActiveHex(playLoopContext.GameModeActiveHex)?.AnalyticsString));
    }

    public override void OnTransitionInEnd()
    {
        FeedbackEventBus.RecapCoinAppear.Publish();
        course = Run(Tell());
    }

    public override void OnCleanUp()
    {
        // The routine stops first, or it could go on adding cards to the emptied areas.
        course?.Stop();
        Clear(ElementParent);
        Clear(Summary);
    }

    protected override void SetSpecificParameters(ScreenParameterLevelRecap? parameters)
    {
        // Without parameters the screen keeps the context and completion type it had before.
        if (parameters is null) return;
        (playLoopContext, levelPlayCompletionType) = (parameters.PlayLoopContext, parameters.LevelPlayCompletionType);
    }

    protected override void Created() => ElementEndButton.Clicked += SaveAndGoToNext;

    private static void Clear(SceneObject parent)
    {
        // Walks a copy, since destroying a child can change the list it is in.
        foreach (var child in parent.Children.ToArray()) child.Destroy();
    }

    private IEnumerator Tell()
    {
        // With nothing to tell, the portal stays hidden and the summary comes at once.
        if (timeline.Count > 0)
        {
            if (playLoopContext.PlayPortalType == PlayPortalType.YellowPortal) FeedbackEventBus.EnterRecapYellow.Publish();
            FeedbackEventBus.RecapPortalAppear.Publish();
            Grow(Portal, 1);
            yield return Wait.Seconds(DefaultRevealStartStateDuration);
            foreach (var told in timeline)
            {
                Reveal(told);
                yield return Wait.Seconds(SecondsForACard);
            }
            yield return Wait.Seconds(SecondsAfterReveal);
            // The cards hang on the middle line, so a full screen height downwards takes them out
            // of view; X stays as it is.
            foreach (var card in ElementParent.Children) MoveTo(card.Rect, card.Rect.Position2 with { Y = -Device.Points.Y }).With(Ease.InBack);
            Grow(Portal, 0);
            // The fall and the shrinking portal both take 0.4 seconds, so they are over before the
            // cards are destroyed.
            yield return Wait.Seconds(DelayBeforeSummary);
            Clear(ElementParent);
        }
        ShowSummary();
    }

    /// <summary>The new card comes out of the portal and pushes the others to the right.</summary>
    private void Reveal(RecapGameEvent told)
    {
        FeedbackEventBus.RecapElementAppear.Publish();
        var (width, gap) = (168 * Scale, 16 * Scale);
        // Runs before the new card exists, so only the older ones move, by 184 on a tablet: 0,
        // 184, 368. The step is added to where a card is now, which is right only because the last
        // move has ended; a move longer than SecondsForACard would leave the cards short of their
        // places.
        foreach (var shown in ElementParent.Children.ToArray()) MoveTo(shown.Rect, new(MathF.Round(shown.Rect.Position2.X + width + gap), 0));
        var card = RecapElement.Put(ElementParent, told, width, 216 * Scale, Scale);
        (card.Rect.AnchorLow, card.Rect.AnchorHigh, card.Rect.Pivot) = (new(0, 0.5f), new(0, 0.5f), new(0, 0.5f));
        // Starts one step left of the card area. On a tablet that is 360 - 184 = 176 from the
        // screen's left edge, over the portal, and it then slides to 0.
        card.Rect.Position2 = new(-(width + gap), 0);
        card.Rect.LocalScale = new(0.6f, 0.6f, 1);
        Grow(card, 1);
        MoveTo(card.Rect, Vector2.Zero);
    }

    /// <summary>
    /// Takes 0.4 seconds, less than the 0.5 between two cards, and is bound to the object it moves.
    /// </summary>
    private Tween MoveTo(UiRect rect, Vector2 place) => Tween.To(() => rect.Position2, value => rect.Position2 = value, place, SecondsForACard * 0.8).With(Ease.OutCubic).On(rect.Object);

    /// <summary>
    /// Growing overshoots and settles, while shrinking to 0 draws back first. Z stays 1.
    /// </summary>
    private void Grow(SceneObject grown, float size) =>
        Tween.To(() => grown.Rect.LocalScale, value => grown.Rect.LocalScale = value, new Vector3(size, size, 1), 0.4).With(size > 0 ? Ease.OutBack : Ease.InBack).On(grown);

    /// <summary>
    /// Makes one column for each figure. With several players each column gets a header and rows of
    /// 3 cards; a single player gets rows of 5.
    /// </summary>
    private void MakeSummary()
    {
        Clear(Summary);
        foreach (var figure in record.FigureLevelPlayEvents)
        {
            var column = new SceneObject(figure.DeviceId ?? "Figure", Summary);
            column.Add<Column>(made => (made.Spacing, made.StretchesWidth) = (24 * Scale, true));
            if (record.IsMultiplayer) PutPlayer(column, figure);
            PutCards(column, figure, record.IsMultiplayer ? 3 : 5);
        }
    }

    private static void PutPlayer(SceneObject column, FigureLevelPlayEventCollection figure)
    {
        var line = new SceneObject("Player", column);
        line.Add<Row>(row => (row.Spacing, row.Align) = (16 * Scale, Align.Middle));
        var picture = line.Put<Picture>("Figure", shown => shown.KeepsAspect = true);
        picture.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (120 * Scale, 120 * Scale));
        // Without a model the picture stays empty but keeps its 120 by 120 place, so the scores
        // still line up.
        if (figure.FigureModel is { } model) picture.Object.Add<FigureImageSelector>().SetFigureSprite(figure.OutfitValue, model.FigureType);
        line.Put<Picture>("Coin", coin => coin.Sprite = Packaged.Load<Sprite>("pictures/coin")).Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (48 * Scale, 48 * Scale));
        var score = line.PutLabel("Score", figure.CoinScore.ToString(CultureInfo.InvariantCulture), 40 * Scale, 700);
        (score.Tint, score.Wraps, score.Stand) = (ColorLibrary.AlmostBlack, false, TextStand.Capitals);
    }

    /// <summary>
    /// Puts the cards of one figure in rows. For a single player the top three come first and
    /// larger: nine different kinds give a row of 3, then 5, then 1. In a column of 3, seven kinds
    /// give 3, 3 and 1.
    /// </summary>
    private static void PutCards(SceneObject column, FigureLevelPlayEventCollection figure, int columns)
    {
        var summary = RecapEvents.Summary(figure.LevelPlayGameEvents);
        if (columns > 3)
        {
            var top = RecapEvents.TopThree(figure.LevelPlayGameEvents);
            // The filter is lazy and reads the list only while PutRow walks it, so this has to
            // stay before the removal, or the row would be empty.
            PutRow(summary.Where(kind => top.Contains(kind.GameEvent)), 304, 328);
            // Keeps the large cards from coming again among the small ones.
            summary.RemoveAll(kind => top.Contains(kind.GameEvent));
        }
        foreach (var few in summary.Chunk(columns)) PutRow(few, 176, 224);

        void PutRow(IEnumerable<RecapGameEvent> cards, float width, float height)
        {
            var row = new SceneObject("Row", column);
            row.Add<Row>(made => made.Spacing = 16 * Scale);
            foreach (var card in cards) RecapElement.Put(row, card, width * Scale, height * Scale, Scale);
        }
    }

    /// <summary>
    /// The flag is for a single player only. It has to be active before ShowFlag, because its
    /// Enabled puts it back below the edge.
    /// </summary>
    private void ShowSummary()
    {
        (Summary.Active, ElementEndButton.Object.Active, LevelPlayFlag.Object.Active) = (true, true, !record.IsMultiplayer);
        Grow(Summary, 1);
        Grow(ElementEndButton.Object, 1);
        if (!record.IsMultiplayer) ShowFlag().On(this);
    }

    private Sequence ShowFlag()
    {
        FeedbackEventBus.RecapFlagAppear.Publish();
        // The winner's flag needs both a finished level and a known first figure; every other case
        // gets the clock. A winner without an outfit value is shown with NoOutfit.
        return levelPlayCompletionType == LevelPlayCompletionType.Finished && record.FirstFinishedTovan is { } winner
            ? LevelPlayFlag.ShowFinishedFlagTween(winner.FigureType, winner.TryGet<OutfitValue>(out var outfit) ? outfit : OutfitValue.NoOutfit) : LevelPlayFlag.ShowTimeFlagTween();
    }

    /// <summary>
    /// Counts the level and may ask for a rating, then tells the starter or training flow, and
    /// saves before it changes the screen.
    /// </summary>
    private void SaveAndGoToNext()
    {
        AskForRating();
        if (playLoopContext.CreationType is CreationType.Training or CreationType.Starter) playLoopContext.OnComplete?.Invoke();
        // A negative uid means the play has not been saved. The new uid is kept in the context,
        // where this test reads it on another press.
        if (IsLevelPlayRecap && playLoopContext.CreationUid < 0) playLoopContext = playLoopContext with { CreationUid = Save() };
        // The launcher would take the figure's next level for one of the recap's.
        NavigationController.RequestChangeScreen(playLoopContext.PostGameLoopTargetScreen, TransitionConfigType.RecapFromPlayOut, TransitionConfigType.Default, playLoopContext.BackParams,
            usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
    }

    /// <summary>
    /// Makes a creation out of the coins, adds mode, portal, time and events, and writes the store
    /// last so that all of it is included. Returns the new uid.
    /// </summary>
    private int Save()
    {
        var uid = DataManager.SaveNewUserCreationCoinsOnly(record.TotalCoins);
        if (DataManager.GetUserCreation(uid) is { } creation)
            (creation.GameModeActiveHex, creation.PlayPortalType, creation.LevelPlayTime) = (playLoopContext.GameModeActiveHex, playLoopContext.PlayPortalType, record.LevelPlayTime);
        DataManager.SetUserCreationGameEventCollection(uid, record);
        DataManager.SaveUserCreationDataStore();
        return uid;
    }

    private void AskForRating()
    {
        // Counts before any test, so levels with few coins count too. With 4 coins in the third
        // level nobody is asked; with 5 in the fourth the question may come.
        var count = DataManager.IncrementAndGetLevelPlayCount();
        if (record.TotalCoins < FewestCoinsForRating || count < FewestLevelsForRating || onboarding.HasUserSeenStoreRatingPopUp) return;
        // Not awaited, so the change of screen does not wait for the prompt.
        if (build.AppStoreType == AppStoreType.GooglePlay) _ = review.RequestReviewPrompt();
        onboarding.UpdateStoreRatingPopUpShown();
    }
}

[Template("Screens/LevelRecap", Label = NavigationView.ScreenTemplateLabel)]
internal static class LevelRecapTemplate
{
    internal static NavigationScreenLevelRecap Make()
    {
        // Has to agree with the screen's Scale, since the cards are sized by that and their area
        // by this.
        var scale = Device.IsTablet ? 1 : 0.5f;
        var root = ScreenBuilding.New("LevelRecap", "");
        var page = root.Put<Picture>("Page", picture => picture.Sprite = Packaged.Load<Sprite>("recap-page"));
        page.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));

        var portal = new SceneObject("Portal", root);
        portal.Rect.Pin(new(0, 0.5f), new(20 * scale, 0), new(350 * scale, 510 * scale));
        portal.Put<Picture>("Back", picture => picture.Sprite = Packaged.Load<Sprite>("recap-portal-back")).Rect.Fill();
        var cards = new SceneObject("Cards", root);
        // Leaves the left side to the portal, and the cards' X counts from this edge.
        cards.Rect.Fill(360 * scale);
        var front = portal.Put<Picture>("Front", picture => picture.Sprite = Packaged.Load<Sprite>("recap-portal-front"));
        front.Rect.Fill();

        // The flag is centred on this X. On a tablet it is about 288 wide and so spans 20 to 308,
        // just short of the summary, which begins at 312; change these numbers together.
        var flag = LevelPlayFlag.Put(root);
        (flag.Rect.AnchorLow, flag.Rect.AnchorHigh, flag.Rect.Position2) = (Vector2.Zero, Vector2.Zero, new(Device.IsTablet ? 164 : 82, 0));
        var summary = new SceneObject("Summary", root);
        summary.Rect.Fill(Device.IsTablet ? 312 : 176, 0, 24 * scale, 120 * scale);
        summary.Add<Row>(row => row.Spacing = 48 * scale);

        var title = new SceneObject("TitleBar", root);
        title.Rect.Pin(new(0.5f, 1), new(0, -ScreenBuilding.Edge), new(400, Device.IsTablet ? 72 : 40));
        title.Add<Row>(row => (row.Spacing, row.Align) = (16 * scale, Align.Middle));
        var next = PutNext(root);
        return root.Add<NavigationScreenLevelRecap>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.LevelPlayRecap, "level_recap");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            (screen.Coins, screen.Time) = (PutCounter(title, "Coins", "pictures/coin"), PutCounter(title, "Time", "clock"));
            (screen.Portal, screen.ElementParent, screen.Summary, screen.LevelPlayFlag, screen.ElementEndButton) = (portal, cards, summary, flag, next);
        });
    }

    private static Label PutCounter(SceneObject title, string name, string sprite)
    {
        var (height, size) = Device.IsTablet ? (72, 40) : (40, 20);
        var pill = title.Put<Shape>(name, shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 4)).Object;
        pill.Add<SizeHints>(hints => hints.Height = height);
        // These are whole-number divisions: a height of 72 gives 14 and 24, and 40 gives 8 and 13.
        pill.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (new(height / 5, 0, height / 3, 0), height / 5, Align.Middle));
        pill.Put<Picture>("Icon", picture => (picture.Sprite, picture.KeepsAspect) = (Packaged.Load<Sprite>(sprite), true)).Object
            .Add<SizeHints>(hints => (hints.Width, hints.Height) = (height * 0.7f, height * 0.7f));
        // Has to stay a direct child of the pill, because the screen hides the time counter
        // through the label's parent.
        var label = pill.PutLabel("Text", "0", size, 700);
        (label.Tint, label.Wraps, label.Stand) = (ColorLibrary.AlmostBlack, false, TextStand.Capitals);
        return label;
    }

    private static Button PutNext(SceneObject root)
    {
        var button = root.PutButton("Next", "Next", ButtonLook.Main);
        var (width, height) = Device.IsTablet ? (176, 88) : (128, 56);
        button.Rect.Pin(new(1, 0), new(-ScreenBuilding.Edge, ScreenBuilding.Edge), new(width, height));
        // First throws if the button's content holds no label.
        button.Content!.AllBelow<Label>(Inactive.Include).First().Object.Add<Localize>(text => text.Term = "MOSK_PLAY/Next");
        button.Object.Add<ButtonAudio>();
        return button;
    }
}
