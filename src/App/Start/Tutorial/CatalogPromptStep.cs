using System.Collections;
using App.Data;
using App.Data.UserData;
using App.Field.Home;
using App.UI.Navigation;
using Engine.Time;

namespace App.Start.Tutorial;

/// <summary>Shows the way from one screen to another, until the user has opened the second one.</summary>
public sealed class CatalogPromptStep(string id) : TutorialBaseStep(id)
{
    private INavigationModel navigationModel = null!;
    private CollectionRoom collection = null!;
    private UserOnboardingManager userOnboardingManager = null!;
    private TutorialCanvas canvas = null!;
    private Routine? running;
    private bool isStepDisplayed;

    public required SpeechBubbleData Bubble { get; init; }

    /// <summary>The delay in seconds before the step checks whether it can be shown.</summary>
    public float EnterDelay { get; init; }
    public UiScreenType EnterScreen { get; init; }
    public UiScreenType ResolveScreen { get; init; }

    public void InjectDependencies(INavigationModel navigationModel, CollectionRoom collection, UserOnboardingManager userOnboardingManager,
        TutorialCanvas canvas)
    {
        this.navigationModel = navigationModel;
        this.collection = collection;
        this.userOnboardingManager = userOnboardingManager;
        this.canvas = canvas;
    }

    public override void Configure()
    {
        NavigationEventBus.OnScreenChanging.Subscribe(ScreenChanging);
        NavigationEventBus.OnOwnerChanged.Subscribe(CollectionChanged);
        NavigationEventBus.OnSyncSucceeded.Subscribe(CollectionChanged);
        if (userOnboardingManager.HasAnyFigureBeenOnboarded) Resolve();
        else CheckEntry();
    }

    public override void ResetStep()
    {
        Hide();
        NavigationEventBus.OnScreenChanging.Unsubscribe(ScreenChanging);
        NavigationEventBus.OnOwnerChanged.Unsubscribe(CollectionChanged);
        NavigationEventBus.OnSyncSucceeded.Unsubscribe(CollectionChanged);
    }

    private void ScreenChanging(UiScreenType screen)
    {
        if (screen == ResolveScreen && isStepDisplayed) Resolve();
        else if (screen != EnterScreen) Hide();
        else CheckEntry();
    }

    /// <summary>Another user has come, or another device has changed the sets. An empty field has no button to point at.</summary>
    private void CollectionChanged()
    {
        if (!collection.GetContentDataInDigitalCollection().Any()) Hide();
        else if (!isStepDisplayed) CheckEntry();
    }

    private void CheckEntry()
    {
        running?.Stop();
        running = Routine.Start(ShowWhenItIsTime());
    }

    private IEnumerator ShowWhenItIsTime()
    {
        yield return Wait.Seconds(EnterDelay);
        if (navigationModel.CurrentScreenType != EnterScreen || !collection.GetContentDataInDigitalCollection().Any()
            || FieldAnimationCheckersProvider.IsHandPointing())
        {
            Hide();
            yield break;
        }
        yield return Wait.While(FieldAnimationCheckersProvider.IsConstructionSiteRemovingAnimationPlaying);
        yield return Wait.While(FieldAnimationCheckersProvider.IsSkuCatalogueButtonFlyInAnimationPlaying);
        canvas.UnlockScreen();
        canvas.DisableFullscreenInput();
        canvas.DisplaySpeechBubble(Bubble, ID);
        isStepDisplayed = true;
    }

    private void Hide()
    {
        running?.Stop();
        canvas.HideSpeechBubble(ID);
        isStepDisplayed = false;
    }

    private void Resolve()
    {
        ResetStep();
        TellResolved();
    }
}
