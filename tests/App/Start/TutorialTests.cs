using App.Atlases;
using App.Data.UserData;
using App.Start.Tutorial;
using App.Tests.UI.Navigation;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Time;

namespace App.Tests.Start;

public sealed class TutorialTests : IDisposable
{
    private readonly Frame frame = new Frame().PutUsual();

    public TutorialTests()
    {
        frame.Put(UiScreenType.SetCatalogScreen, UiScreenDisplayLayer.Overlay);
        frame.Open(more: [new AtlasManagementSystemInstaller(), new TutorialInstaller()]);
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(UiScreenType.FieldUi);
    }

    public void Dispose() => frame.Dispose();

    private static bool IsPromptShown => Services.Current!.Get<TutorialCanvas>().SpeechBubble.Graphics.Object.Active;

    private void Visit(UiScreenType screen, bool showsPrompt)
    {
        frame.Go(screen);
        HandClock.Advance(2);
        Assert.Equal(showsPrompt, IsPromptShown);
    }

    [Fact]
    public void The_prompt_for_the_catalogue_shows_from_the_first_set_until_the_catalogue_was_opened()
    {
        HandClock.Advance(2);
        Assert.False(IsPromptShown); // the field is empty
        Visit(UiScreenType.SetCatalogScreen, showsPrompt: false); // a visit before the prompt was shown does not count
        Services.Current!.Get<CollectionRoom>().AddToDigitalCollection("80065");
        Visit(UiScreenType.FieldUi, showsPrompt: false); // lessons without a box leave the field empty
        Visit(UiScreenType.PlayCenter, showsPrompt: false);
        Services.Current!.Get<CollectionRoom>().AddToDigitalCollection("81201");
        Visit(UiScreenType.FieldUi, showsPrompt: true);
        Visit(UiScreenType.PlayCenter, showsPrompt: false);
        Visit(UiScreenType.FieldUi, showsPrompt: true);
        Visit(UiScreenType.SetCatalogScreen, showsPrompt: false);
        Visit(UiScreenType.FieldUi, showsPrompt: false);

        // After a reset the prompt is shown again.
        NavigationEventBus.OnResetProgress.Publish();
        HandClock.Advance(2);
        Assert.True(IsPromptShown);

        // The field of whoever logs in now is empty, until a sync brings the sets.
        Services.Current!.Get<CollectionRoom>().RemoveFromDigitalCollection("81201");
        NavigationEventBus.OnOwnerChanged.Publish();
        HandClock.Advance(2);
        Assert.False(IsPromptShown);
        Services.Current!.Get<CollectionRoom>().UpdateDigitalCollection(new("81202", Clock.UtcNow, null, null, null));
        NavigationEventBus.OnSyncSucceeded.Publish();
        HandClock.Advance(2);
        Assert.True(IsPromptShown);
        Services.Current!.Get<CollectionRoom>().RemoveFromDigitalCollection("81202"); // nothing is left to point at
        HandClock.Advance(2);
        Assert.False(IsPromptShown);
    }

    [Theory]
    [InlineData(true, 1)] // has connected a figure
    [InlineData(false, 6)] // has been here often
    public void Who_knows_the_app_is_not_pointed_to_the_catalogue_at_each_start(bool knowsFigure, int starts)
    {
        var services = Services.Current!;
        if (knowsFigure) services.Get<OnboardingRoom>().SetUserHasBeenConnectedToFigure();
        for (var start = 0; start < starts; start++) services.Get<LaunchRoom>().Add();
        var step = TutorialInstaller.CatalogPrompt();
        services.Inject(step);
        var resolved = "";
        step.OnStepResolved += id => resolved = id;
        step.Configure(); // as at the next start
        Assert.Equal(step.ID, resolved);
    }

    [Fact]
    public void Only_the_step_that_showed_a_bubble_hides_it_and_a_locked_screen_keeps_its_hole_free()
    {
        var canvas = Services.Current!.Get<TutorialCanvas>();
        canvas.DisplaySpeechBubble(new("MOSK_UI/Ok", new(200, 80)), "mine");
        canvas.HideSpeechBubble("another");
        Assert.True(IsPromptShown);
        HandClock.Advance(1);
        canvas.HideSpeechBubble("mine");
        HandClock.Advance(0.1);
        Assert.InRange(canvas.SpeechBubble.Graphics.Place.LocalScale.X, 0.01, 0.99); // it shrinks
        HandClock.Advance(0.1);
        Assert.False(IsPromptShown);

        canvas.LockScreen(TutorialAnchor.TopRight, new(-10, -20), new(100, 60), radius: 50);
        var (size, middle) = (canvas.Blocker.Rect.Size, canvas.Blocker.ScreenCoords);
        Assert.Equal(size.X - 60, middle.X * size.X, 0.1f);
        Assert.Equal(size.Y - 50, middle.Y * size.Y, 0.1f);
        Assert.Equal(size.X * size.Y - 6000, canvas.Blocker.Panels.Sum(panel => panel.Rect.Size.X * panel.Rect.Size.Y), 10f);
        canvas.Reset();
        HandClock.Advance(2);
        Assert.DoesNotContain(canvas.Blocker.Panels.Append(canvas.Blocker.Light), part => part.Object.Active);
    }
}
