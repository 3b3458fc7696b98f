using System.Collections;
using App.Audio;
using App.Data;
using App.Data.UserData;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Popups;
using App.UI.Tweeners;
using App.Utility;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace App.Field.Home;

/// <summary>The home field with the child's sets, and the button for adding more.</summary>
public sealed class NavigationScreenFieldUi : NavigationScreenBase
{
    private bool isSkuCatalogButtonVisible;
    private Routine? tweenCatalogButtonRoutine;
    private CollectionRoom collection = null!;
    private UserOnboardingManager userOnboardingManager = null!;

    [field: Designed] public SkuContainerView Field { get; set; } = null!;
    [field: Designed] public Button SkuCatalogButton { get; set; } = null!;
    [field: Designed] public LocalPositionTweener SkuCatalogButtonPositionTweener { get; set; } = null!;

    private bool HasSets => collection.GetContentDataInDigitalCollection().Any(static set => !set.IsHidden);

    public void InjectDependencies(CollectionRoom collection, UserOnboardingManager userOnboardingManager) =>
        (this.collection, this.userOnboardingManager) = (collection, userOnboardingManager);

    public override Task PrepareScreenAsync()
    {
        Field.PlaceLand();
        if (NavigationController.IsFieldActive) return Task.CompletedTask;
        NavigationController.IsFieldActive = true;
        FeedbackEventBus.EndSceneChange.Publish();
        return Task.CompletedTask;
    }

    public override void PrepareAudio()
    {
        FeedbackEventBus.EnterMySets.Publish();
        // It may be playing already, turned down by another page.
        FeedbackEventBus.AmbienceChangeToDefault.Publish();
        FeedbackEventBus.MusicChangeToDefault.Publish();
    }

    public override void OnTransitionInStart()
    {
        ExamineDigitalCollectionState();
        if (!userOnboardingManager.HasUserBeenPreparedForNewBiomeScroller) Field.HideSets();
        SkuCatalogButton.SetClick(() =>
        {
            FeedbackEventBus.HubButtonPressed.Publish(
                SkuCatalogButton.Place.PointToWorld(new((SkuCatalogButton.Rect.Min + SkuCatalogButton.Rect.Max) / 2, 0)));
            Field.OpenSetCatalogScreen();
        });
    }

    public override void OnTransitionInEnd()
    {
        if (!userOnboardingManager.HasUserBeenPreparedForNewBiomeScroller) Run(NewDigitalPopupRoutine());
    }

    public override void OnTransitionOutStart()
    {
        if (NavigationController.CurrentScreenType != UiScreenType.Popup) HideSkuCatalogButton(true);
        FeedbackEventBus.ExitMySets.Publish();
        SkuCatalogButton.SetClick(null);
    }

    public override Task CleanUpScreenAsync()
    {
        NavigationController.IsFieldActive = false;
        return Task.CompletedTask;
    }

    public override void OnCleanUp() => Reset();

    protected override void Created()
    {
        Reset();
        Field.OnEmptied += Reset;
        collection.OnSkuAddedToDigitalCollection += OnCollectionChanged;
        collection.OnSkuRemovedFromDigitalCollection += OnCollectionChanged;
        Own(NavigationEventBus.OnSyncSucceeded.Subscribe(OnCollectionChanged));
        Own(NavigationEventBus.OnResetProgress.Subscribe(Reset));
        Own(NavigationEventBus.OnOwnerChanged.Subscribe(OnOwnerChanged));
    }

    protected override void Destroyed()
    {
        collection.OnSkuAddedToDigitalCollection -= OnCollectionChanged;
        collection.OnSkuRemovedFromDigitalCollection -= OnCollectionChanged;
    }

    /// <summary>Explains the home field to users of app versions that did not have it.</summary>
    private IEnumerator NewDigitalPopupRoutine()
    {
        yield return Wait.Until(() => NavigationController.CanChangeScreen(UiScreenType.Popup));
        NavigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.PopupOut, TransitionConfigType.PopupIn,
            new ScreenParameterPopup(UiScreenType.FieldUi, PopupIcon.PopupIconType.Star,
                [
                    new PopupImageData(Packaged.Load<Sprite>("pictures/construction-site")!, 90, 90, 190),
                    new PopupHeaderData("MOSK_BI/New digital collection"),
                    new PopupFreeTextBodyData("MOSK_BI/Explore new worlds".Localize()),
                ],
                [new()
                {
                    TextTerm = "MOSK_UI/OK lets go",
                    Action = ShowNewDigitalCollection,
                    ShouldExecuteBackAction = true,
                    StyleType = ButtonStyle.ButtonStyleType.Primary,
                }]));
    }

    private void ShowNewDigitalCollection()
    {
        userOnboardingManager.UpdatePreparedForNewBiomeScroller();
        FeedbackEventBus.EnterMySets.Publish();
        Field.Introduce();
    }

    /// <summary>Another user can also log in while this screen is open. The field is still about to show that user's sets.</summary>
    private void OnOwnerChanged()
    {
        if (!HasSets) Reset();
        else if (NavigationController.CurrentScreenType == UiScreenType.FieldUi) HideSkuCatalogButton(false);
    }

    private void OnCollectionChanged(string contentIdentifier) => OnCollectionChanged();

    private void OnCollectionChanged()
    {
        if (NavigationController.CurrentScreenType == UiScreenType.FieldUi) ExamineDigitalCollectionState();
    }

    /// <summary>
    /// On an empty field the building site opens the catalogue, so the catalogue button is hidden once the last set is removed.
    /// </summary>
    private void ExamineDigitalCollectionState() => HideSkuCatalogButton(Field.IsEmpty && !HasSets);

    /// <summary>Can be called after the screen was left.</summary>
    private void HideSkuCatalogButton(bool hide)
    {
        tweenCatalogButtonRoutine?.Stop();
        tweenCatalogButtonRoutine = Routine.Start(Slide());

        IEnumerator Slide()
        {
            yield return Wait.While(() => SkuCatalogButtonPositionTweener.Exists() && SkuCatalogButtonPositionTweener.IsTweening);
            if (!this.Exists() || isSkuCatalogButtonVisible != hide) yield break;
            isSkuCatalogButtonVisible = !hide;
            if (hide) SkuCatalogButtonPositionTweener.TweenOut(setInactiveWhenOut: false);
            else SkuCatalogButtonPositionTweener.TweenIn();
        }
    }

    private void Reset()
    {
        tweenCatalogButtonRoutine?.Stop();
        isSkuCatalogButtonVisible = false;
        SkuCatalogButtonPositionTweener.SetOutPosition();
    }
}

[Template("Screens/FieldUi", Label = NavigationView.ScreenTemplateLabel)]
internal static class FieldUiTemplate
{
    internal static NavigationScreenFieldUi Make()
    {
        var root = ScreenBuilding.New("FieldUi", "");
        var field = Templates.Copy<SkuContainerView>(root);
        Templates.Copy<HubParticles>(root);
        var place = new SceneObject("CataloguePlace", root);
        place.Rect.Fill();
        var button = place.PutMainRoundButton("Catalogue", LineIcon.Plus);
        field.CatalogueButton = button.Object.Add<OpenSkuCatalogueButtonController>(controller => controller.Home = button.Rect.Position2);
        var tweener = place.Add<LocalPositionTweener>(tweener =>
        {
            tweener.UseAnchoredPosition = true;
            tweener.OutPosition = new(0, -3 * button.Rect.Height);
        });
        return root.Add<NavigationScreenFieldUi>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.FieldUi, "field");
            screen.NavigationBarType = [UiNavigationBarType.MainNavigationBar, UiNavigationBarType.TovanBar,
                UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.SceneFadeIn;
            (screen.Field, screen.SkuCatalogButton, screen.SkuCatalogButtonPositionTweener) = (field, button, tweener);
        });
    }
}
