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
    /// <summary>Whoever has not followed the hint after so many starts of the app does not need it.</summary>
    private const int LastStart = 5;

    private INavigationModel navigationModel = null!;
    private CollectionRoom collection = null!;
    private UserOnboardingManager userOnboardingManager = null!;
    private LaunchRoom launches = null!;
    private TutorialCanvas canvas = null!;
    private Routine? running;
    private bool isStepDisplayed;

    public required SpeechBubbleData Bubble { get; init; }

    /// <summary>The delay in seconds before the step checks whether it can be shown.</summary>
    public float EnterDelay { get; init; }
    public UiScreenType EnterScreen { get; init; }
    public UiScreenType ResolveScreen { get; init; }

    /// <summary>Whether a set stands on the field, where lessons that belong to no box are not shown.</summary>
    private bool HasSet => collection.GetContentDataInDigitalCollection().Any(static set => !set.IsHidden);

    public void InjectDependencies(INavigationModel navigationModel, CollectionRoom collection, UserOnboardingManager userOnboardingManager,
        LaunchRoom launches, TutorialCanvas canvas)
    {
        this.navigationModel = navigationModel;
        this.collection = collection;
        this.userOnboardingManager = userOnboardingManager;
        this.launches = launches;
        this.canvas = canvas;
    }

    public override void Configure()
    {
        NavigationEventBus.OnScreenChanging.Subscribe(ScreenChanging);
        NavigationEventBus.OnOwnerChanged.Subscribe(CollectionChanged);
        NavigationEventBus.OnSyncSucceeded.Subscribe(CollectionChanged);
        collection.OnSkuRemovedFromDigitalCollection += SetRemoved;
        if (userOnboardingManager.HasAnyFigureBeenOnboarded || launches.Count > LastStart) Resolve();
        else CheckEntry();
    }

    public override void ResetStep()
    {
        Hide();
        NavigationEventBus.OnScreenChanging.Unsubscribe(ScreenChanging);
        NavigationEventBus.OnOwnerChanged.Unsubscribe(CollectionChanged);
        NavigationEventBus.OnSyncSucceeded.Unsubscribe(CollectionChanged);
        collection.OnSkuRemovedFromDigitalCollection -= SetRemoved;
    }

    private void ScreenChanging(UiScreenType screen)
    {
        if (screen == ResolveScreen && isStepDisplayed) Resolve();
        else if (screen != EnterScreen) Hide();
        else CheckEntry();
    }

    private void SetRemoved(string contentIdentifier) => CollectionChanged();

    /// <summary>Another user has come, or another device has changed the sets. An empty field has no button to point at.</summary>
    private void CollectionChanged()
    {
        if (!HasSet) Hide();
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
        yield return Wait.While(FieldAnimationCheckersProvider.IsConstructionSiteRemovingAnimationPlaying);
        yield return Wait.While(FieldAnimationCheckersProvider.IsSkuCatalogueButtonFlyInAnimationPlaying);
        if (navigationModel.CurrentScreenType != EnterScreen || !HasSet || FieldAnimationCheckersProvider.IsHandPointing())
        {
            Hide();
            yield break;
        }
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
