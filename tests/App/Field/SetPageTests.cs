using System.Reflection;
using App.AccountService;
using App.Atlases;
using App.Data;
using App.Data.UserData;
using App.Field.Catalogue;
using App.Field.Training;
using App.Field.Training.Footer;
using App.Field.Training.Lessons;
using App.Instructions;
using App.Sets;
using App.Tests.UI.Navigation;
using App.Tests.Videos;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Popups;
using App.Utility.Texts;
using App.Videos;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Settings;
using ProductGlue;
using ProductGlue.Progress;
using ServiceSdk.Localization;

namespace App.Tests.Field;

public sealed class SetPageTests : IDisposable
{
    private readonly Frame frame = new(UiScreenType.FieldUi, UiScreenType.TrainingGroup, UiScreenType.SetCatalogBundleScreen,
        UiScreenType.LocalUserCreationOverview, UiScreenType.Popup);
    private readonly VideoServer server = new();
    private readonly IDataManager data;
    private readonly NavigationScreenTrainingGroup page;

    public SetPageTests()
    {
        LocalizationManagerFacade.Use(new(["en_GB", "de_DE"]));
        foreach (var type in (UiScreenType[])[UiScreenType.Intro, UiScreenType.PlayCenter, UiScreenType.Community])
            frame.Put(type, UiScreenDisplayLayer.Main);
        foreach (var type in (UiScreenType[])[UiScreenType.VideoContent, UiScreenType.ExerciseBuildingInstructions,
            UiScreenType.ZorvPreLoadingScreen])
            frame.Put(type, UiScreenDisplayLayer.Overlay, screen => screen.ScreenOverlayLayerPriority = 4);
        frame.Open(more: [new NoAccount.Bindings(), new VideoServerInstaller(server.Address), new AtlasManagementSystemInstaller(),
            new DownloadManagementSystemInstaller(), new TrainingUtilityInstaller(), new SetRemovalInstaller()]);
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        data = Services.Current!.Get<IDataManager>();
        page = (NavigationScreenTrainingGroup)frame.View.GetScreenFromType(UiScreenType.TrainingGroup);
        frame.Go(UiScreenType.FieldUi);
        NetworkReachabilityOverride.HasConnectionOverride = true;
    }

    public void Dispose()
    {
        NetworkReachabilityOverride.HasConnectionOverride = null;
        server.Dispose();
        frame.Dispose();
    }

    /// <summary>The names of the exercises; completed ones are marked with "+".</summary>
    private string Exercises => string.Join(' ', page.Exercises.Select(exercise => exercise.Name + (exercise.IsCompleted ? "+" : "")));
    private string Progress => page.ProgressButton.Object.Active ? page.ProgressButton.InfoText.Text : "";
    private SkuTrainingState Videos => new(page.FooterView.Videos.State, page.FooterView.Videos.Item.BodyText.Text);

    private readonly record struct SkuTrainingState(DownloadingStateEnum State, string Text);

    private void Open(string set, string exercise = "") =>
        frame.Go(UiScreenType.TrainingGroup, TransitionConfigType.None, TransitionConfigType.TrainingGroupIn,
            new ScreenParameterTrainingGroup { ContentId = new ContentIdDeepLink(set, exercise), ReturnScreenType = UiScreenType.FieldUi });

    /// <summary>Stores the progress of a model as the building instructions do.</summary>
    private static void Build(string set, string model, params PathProgressSettings[] paths)
    {
        var catalog = new SkuProgressCatalog(BuildingProgress.UserId, PersistenceFactory.CreatePrefsPersistence());
        catalog.Load();
        var progress = catalog.GetSkuProgressController(new() { Id = set });
        progress.Load();
        progress.DataModel.submodelsProgressList!.Add(new() { submodelName = model, pathsProgressList = [.. paths] });
        progress.Save();
    }

    private void Press(string exercise, UiScreenType opens)
    {
        page.Exercises.Single(each => each.Name == exercise).Button.Click();
        frame.Settle();
        Assert.Equal(opens, frame.Controller.CurrentScreenType);
    }

    private void Back()
    {
        frame.Controller.RequestPreviousScreen(TransitionConfigType.SlideOutToBottom, TransitionConfigType.None, null, false);
        frame.Settle();
    }

    /// <summary>The building progress belongs to the device, but exercises to a user: another one may have built the dragon.</summary>
    [Fact]
    public void A_path_chosen_at_the_end_of_another_one_counts_as_a_completed_exercise_of_the_user_who_builds_it()
    {
        var dragon = new PathProgressSettings { pathName = "Baby Dragon", savedStepIndex = 2, totalSteps = 3 };
        var chest = new PathProgressSettings { pathName = "Treasure Chest", savedStepIndex = 1, totalSteps = 3 };
        Build("81304", "model", dragon, chest);
        Open("81304");
        Assert.DoesNotContain("+", Exercises);

        Press("build", UiScreenType.ZorvPreLoadingScreen);
        var report = ((ScreenParameterZorvPreLoadingScreen)frame.Model.CurrentParameters!).ZorvParameters.ProgressCallback!;
        var progress = new SkuProgressSettings
        {
            submodelsProgressList = [new() { submodelName = "model", pathsProgressList = [dragon, chest] }],
        };
        report(progress);
        Assert.Empty(data.GetCompletedExercises());
        chest.savedStepIndex = 2;
        report(progress);
        Back();
        Assert.Equal("chest+", Assert.Single(Exercises.Split(' '), static one => one.EndsWith('+')));

        frame.Go(UiScreenType.FieldUi);
        data.RemoveFromDigitalCollection("81304");
        HandClock.Advance(5);
        Open("81304");
        Assert.DoesNotContain("+", Exercises);
    }

    [Fact]
    public void Removing_an_item_of_a_bundle_resets_only_its_own_building_progress()
    {
        Build("81401", "Snail", new PathProgressSettings { pathName = "Snail", savedStepIndex = 2, totalSteps = 3, started = true });
        Build("81401", "Flower", new PathProgressSettings { pathName = "Flower", savedStepIndex = 2, totalSteps = 3, started = true });
        foreach (var item in (string[])["81401_01", "81401_02"]) data.UnboxSet(item);
        data.RemoveFromDigitalCollection("81401_01");
        var progress = QelZorvManager.GetSkuProgress("81401", BuildingProgress.UserId)!;
        Assert.Equal((0f, 1f), (progress.GetPathProgress("Snail", "Snail"), progress.GetPathProgress("Flower", "Flower")));
    }

    [Fact]
    public void Opening_a_set_adds_it_and_building_all_of_it_unboxes_it()
    {
        Open("81501");
        Assert.True(data.IsInDigitalCollection("81501"));
        var steps = page.Exercises.Count(exercise => exercise.Visit.ExerciseData.ExerciseType == ExerciseType.BuildingInstruction);
        Assert.True(steps > 1);
        Assert.Equal($"0/{steps}", Progress);

        Assert.False(page.Hand.Object.Active);
        page.ProgressButton.Button.Click();
        HandClock.Advance(2);
        Assert.True(page.Hand.Object.Active);

        foreach (var exercise in page.Exercises.Where(exercise =>
            exercise.Visit.ExerciseData.ExerciseType == ExerciseType.BuildingInstruction).ToList())
        {
            Assert.False(data.IsUnboxed("81501"));
            Press(exercise.Name, UiScreenType.ZorvPreLoadingScreen);
            ((ScreenParameterZorvPreLoadingScreen)frame.Model.CurrentParameters!).ZorvParameters.BuildCompleteCallback!();
            Back();
            Assert.True(exercise.IsCompleted && !page.Hand.Object.Active);
        }
        HandClock.Advance(2);
        Assert.Equal(($"{steps}/{steps}", 0f), (Progress, page.ProgressButton.ProgressImage.Filled));
        Assert.True(data.IsPendingUnboxAnimation("81501"));
        page.ProgressButton.Button.Click();
        frame.Settle();
        Assert.Equal(UiScreenType.FieldUi, frame.Controller.CurrentScreenType);

        Open("81501"); // nothing is left to build
        Assert.Equal("", Progress);
    }

    [Fact]
    public void Each_set_shows_its_own_exercises_and_connecting_a_figure_completes_the_first_one()
    {
        Open("81101");
        Assert.Equal("figure pelto build play", Exercises);
        Assert.True(page.Exercises.First().GetStarted.Indicator.Object.Active);
        frame.Go(UiScreenType.FieldUi);
        data.SetUserHasBeenConnectedToFigure();
        Open("81301");
        Assert.Equal("wind build play friend", Exercises);
        Assert.True(page.Exercises.First().GetStarted.Indicator.Object.Active);
        page.ProgressButton.Button.Click();
        HandClock.Advance(2);
        Assert.False(page.Exercises.First().GetStarted.Indicator.Object.Active); // the hand points at what is built
        frame.Go(UiScreenType.FieldUi);
        Open("81101");
        Assert.Equal("figure+ pelto build play", Exercises);
        Assert.False(page.Exercises.First().GetStarted.Indicator.Object.Active);

        // Tutorials are not added to the collection.
        frame.Go(UiScreenType.FieldUi);
        Open("80146");
        Assert.False(data.IsInDigitalCollection("80146"));
        Assert.False(page.FooterView.Object.Active);

        // A friend is found when there are two.
        frame.Go(UiScreenType.FieldUi);
        Open("80065");
        Assert.Equal("figure play", Exercises);
        frame.Go(UiScreenType.FieldUi);
        Services.Current!.Get<OnboardingRoom>().SetUserHasBeenConnectedToFigure(2);
        Open("80065");
        Assert.Equal("figure+ play", Exercises);
    }

    [Fact]
    public void An_exercise_can_open_another_screen_and_one_of_an_unknown_type_is_skipped()
    {
        Open("81501");
        Assert.Equal("north south town play picture", Exercises);
        Press("picture", UiScreenType.LocalUserCreationOverview);

        frame.Go(UiScreenType.FieldUi);
        var lesson = Templates.Copy<LessonContainer>(page.LessonRoot);
        lesson.Initialize(data.GetMoskContentDataByContentIdentifier("81501")!,
            new(1, "", [new(1) { ExerciseType = (ExerciseType)99 }, new(2) { ExerciseType = ExerciseType.Play }]), 1, _ => { }, _ => { });
        Assert.Equal("2", Assert.Single(lesson.ExerciseButtons).Name);
    }

    [Fact]
    public void A_linked_exercise_is_highlighted_and_an_unknown_set_leads_home()
    {
        Open("81301", "friend");
        var asked = page.Exercises.Single(exercise => exercise.Name == "friend");
        Assert.True(HandClock.AdvanceUntil(() => asked.Place.LocalScale.X > 1.02f, 3));

        frame.Go(UiScreenType.FieldUi);
        frame.Controller.RequestChangeScreen(UiScreenType.TrainingGroup,
            new ScreenParameterTrainingGroup { ContentId = new ContentIdDeepLink("99999", "") });
        HandClock.Advance(3);
        Assert.Equal(UiScreenType.FieldUi, frame.Controller.CurrentScreenType);
    }

    [Fact]
    public void A_set_removed_by_another_device_is_not_added_again_by_its_open_page()
    {
        Open("81301");
        Press("friend", UiScreenType.ExerciseBuildingInstructions);
        data.RemoveFromDigitalCollection("81301");
        Back();
        Assert.Equal(UiScreenType.TrainingGroup, frame.Controller.CurrentScreenType);
        Assert.False(data.IsInDigitalCollection("81301"));
    }

    [Fact]
    public void Videos_are_downloaded_watched_and_removed_with_their_set()
    {
        Open("81301");
        Assert.True(HandClock.AdvanceUntil(() => Videos == new SkuTrainingState(DownloadingStateEnum.Default, "Videos: 1 (1.25 MB)"), 5),
            $"{Videos}");
        Download();
        Press("wind", UiScreenType.VideoContent);
        Back();

        for (var tap = 0; tap < 2; tap++) // a double tap only deletes, although the button then says "Download"
        {
            page.FooterView.Videos.Item.ActionButton.Click();
            HandClock.Advance(0.1);
        }
        HandClock.Advance(2);
        Assert.Equal((DownloadingStateEnum.Default, false), (page.FooterView.Videos.State, frame.Model.IsPopupActive()));
        Download();

        LocalizationManagerFacade.ChangeLanguage(Locale.Parse("de_DE"));
        Assert.Equal(("Videos zum Set", page.Header.SetDescription.Get<Label>()!.Text),
            (page.FooterView.Videos.Item.HeaderText.Text, page.FooterView.SkuItem.HeaderText.Text));
        LocalizationManagerFacade.ChangeLanguage(Locale.Parse("en_GB"));

        page.FooterView.SkuItem.ActionButton.Click();
        frame.Settle();
        Choose("MOSK_UI/Cancel");
        Assert.Equal((UiScreenType.TrainingGroup, true), (frame.Controller.CurrentScreenType, data.IsInDigitalCollection("81301")));
        page.FooterView.SkuItem.ActionButton.Click();
        frame.Settle();
        Choose("MOSK_TRAINING/Remove");
        Assert.Equal((UiScreenType.FieldUi, false, 0),
            (frame.Controller.CurrentScreenType, data.IsInDigitalCollection("81301"),
                Services.Current!.Get<IDownloadManagementSystem>().TotalVideoCount()));

        void Download()
        {
            page.FooterView.Videos.Item.ActionButton.Click();
            Assert.True(HandClock.AdvanceUntil(() => frame.Model.IsPopupActive() && !frame.Model.IsInTransition(), 10));
            Choose("MOSK_TRAINING/Download");
            Assert.True(HandClock.AdvanceUntil(() => Videos == new SkuTrainingState(DownloadingStateEnum.Downloaded, "Videos: 1 (1.25 MB)"),
                10), $"{Videos}");
        }
    }

    [Fact]
    public void An_exercise_is_celebrated_once_even_if_a_sibling_looks_at_the_page_meanwhile()
    {
        SignIn("mika");
        Assert.False(IsCelebrated());
        data.SetExerciseCompleted(302);
        Assert.True(IsCelebrated());
        SignIn("noor");
        Assert.False(IsCelebrated());
        SignIn("mika");
        Assert.False(IsCelebrated());
        Assert.Contains("+", Exercises);

        static void SignIn(string child)
        {
            Services.Current!.Get<OwnerRoom>().SignIn(child);
            NavigationEventBus.OnOwnerChanged.Publish();
        }

        bool IsCelebrated()
        {
            Open("81301");
            var isGrowing = page.Exercises.Any(static exercise => exercise.IsCompleted && exercise.CheckMark.Place.LocalScale.X < 1);
            Back();
            return isGrowing;
        }
    }

    [Fact]
    public void Videos_stay_while_another_child_has_their_set()
    {
        var (owners, downloads) = (Services.Current!.Get<OwnerRoom>(), Services.Current.Get<IDownloadManagementSystem>());
        foreach (var child in (string[])["mika", "noor"])
        {
            owners.SignIn(child);
            data.AddToDigitalCollection("81301");
        }
        var video = Assert.Single(downloads.VideoCollection("81301"));
        File.WriteAllText(Path.Combine(Folders.Data, video.ToLowerInvariant() + ".webm"), "a film");
        Remove("MOSK_TRAINING/Remove But Keep Videos");
        Assert.True(downloads.IsDownloaded(video));

        owners.SignIn("mika");
        Remove("MOSK_TRAINING/Remove From Digital Collection");
        Assert.False(downloads.IsDownloaded(video));

        void Remove(string text)
        {
            Open("81301");
            page.FooterView.SkuItem.ActionButton.Click();
            frame.Settle();
            Assert.Contains(new PopupBodyData(text), ((ScreenParameterPopup)frame.Model.CurrentParameters!).PopupContentData);
            Choose("MOSK_TRAINING/Remove");
            Assert.False(data.IsInDigitalCollection("81301"));
        }
    }

    [Fact]
    public void Items_of_a_bundle_are_added_one_by_one_and_removing_the_last_removes_the_bundle()
    {
        frame.Go(UiScreenType.SetCatalogBundleScreen, TransitionConfigType.None, TransitionConfigType.Stay,
            new ScreenParameterSetCatalogBundle("81401"));
        var bundle = (NavigationScreenSetCatalogBundle)frame.View.GetScreenFromType(UiScreenType.SetCatalogBundleScreen);
        Assert.Equal(["81401_01", "81401_02", "81401_03", "81401_04", "81401_05", "81401_06"], bundle.CardViews.Select(card => card.Sku));

        bundle.CardViews[2].Get<Button>()!.Click();
        frame.Settle();
        Assert.True(data.IsInDigitalCollection("81401_03") && data.IsInDigitalCollection("81401"));
        data.UnboxSet("81401_03");
        page.Return();
        frame.Settle();
        Assert.Equal(UiScreenType.SetCatalogBundleScreen, frame.Controller.CurrentScreenType);
        Assert.Equal("81401_03", bundle.CardViews.Single(card => card.UnlockedMark.Active).Sku);

        data.AddToDigitalCollection("81401_04");
        data.UnboxSet("81401_04");
        Remove(2);
        Assert.Equal((UiScreenType.SetCatalogBundleScreen, false, true),
            (frame.Controller.CurrentScreenType, data.IsInDigitalCollection("81401_03"), data.IsInDigitalCollection("81401")));
        Remove(3);
        Assert.Equal((UiScreenType.FieldUi, false), (frame.Controller.CurrentScreenType, data.IsInDigitalCollection("81401")));

        void Remove(int card)
        {
            bundle.CardViews[card].Get<Button>()!.Click();
            frame.Settle();
            page.FooterView.SkuItem.ActionButton.Click();
            frame.Settle();
            Choose("MOSK_TRAINING/Remove"); // nothing is removed without that question
        }
    }

    /// <summary>A set with three videos, two of which are on this device.</summary>
    private class TwoOfThree : DispatchProxy
    {
        protected override object? Invoke(MethodInfo? method, object?[]? values)
        {
            if (values is [VideoContentData, Action<string> callback]) callback("1.25");
            return method!.Name switch
            {
                nameof(IDownloadManagementSystem.VideoCollection) => new[] { "a", "b", "c" },
                nameof(IDownloadManagementSystem.GetDownloadedCount) => 2,
                nameof(IDownloadManagementSystem.IsInActiveDownloads) => false,
                _ => null,
            };
        }
    }

    [Theory]
    [InlineData("en_GB", "2 of 3 videos - 1.25 MB")]
    [InlineData("de_DE", "2 von 3 Videos - 1,25 MB")]
    public void The_row_of_videos_tells_how_many_are_missing(string language, string text)
    {
        LocalizationManagerFacade.ChangeLanguage(Locale.Parse(language));
        page.FooterView.Videos.InjectDependencies(DispatchProxy.Create<IDownloadManagementSystem, TwoOfThree>());
        Open("81301");
        Assert.Equal(new(DownloadingStateEnum.Failed, text), Videos);
    }

    [Fact]
    public void A_bundles_row_of_videos_goes_when_they_are_deleted()
    {
        frame.Go(UiScreenType.SetCatalogBundleScreen, TransitionConfigType.None, TransitionConfigType.Stay,
            new ScreenParameterSetCatalogBundle("81401"));
        var bundle = (NavigationScreenSetCatalogBundle)frame.View.GetScreenFromType(UiScreenType.SetCatalogBundleScreen);
        Assert.False(bundle.FooterView.Object.Active || bundle.ContentManagerButton.Object.Active);
        HandClock.Advance(1); // until its panel has arrived
        Assert.False(bundle.ContentTweener.IsOut);
        bundle.Return();
        frame.Settle();
        var downloads = Services.Current!.Get<IDownloadManagementSystem>();
        downloads.DownloadVideoCollection("81401_04", null).Unawaited();
        Assert.True(HandClock.AdvanceUntil(() => downloads.TotalVideoCount() == 1));

        frame.Go(UiScreenType.SetCatalogBundleScreen, TransitionConfigType.None, TransitionConfigType.Stay,
            new ScreenParameterSetCatalogBundle("81401"));
        bundle.ContentManagerButton.Click();
        HandClock.Advance(1);
        Hand.Tap(bundle.FooterView.Videos.Item.Image.Rect);
        HandClock.Advance(1);
        Assert.True(bundle.FooterView.Videos.Object.Active && bundle.ContentManager.Object.Active);
        bundle.FooterView.Videos.Item.ActionButton.Click();
        HandClock.Advance(1);
        Assert.Equal((false, false, false), (bundle.FooterView.Object.Active, bundle.ContentManager.Object.Active,
            bundle.ContentManagerButton.Object.Active));
    }

    private void Choose(string term)
    {
        Assert.IsType<ScreenParameterPopup>(frame.Model.CurrentParameters).ButtonsData.Single(button => button.TextTerm == term).Action!();
        frame.Settle();
    }
}
