using App.Audio;
using App.Field;
using App.UI.Tweeners;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Navigation.Screens.MainMap;

/// <summary>The home field, where the child's sets stand, with the way to more of them.</summary>
public sealed class NavigationScreenFieldUi : NavigationScreenBase
{
    private bool isLoadingSceneInTransition, isSkuCatalogButtonVisible;

    [field: Designed] public SkuContainerView Field { get; set; } = null!;
    [field: Designed] public Button SkuCatalogButton { get; set; } = null!;
    [field: Designed] public LocalPositionTweener SkuCatalogButtonPositionTweener { get; set; } = null!;

    public override Task PrepareScreenAsync()
    {
        if (NavigationController.IsFieldActive) return Task.CompletedTask;
        isLoadingSceneInTransition = true;
        NavigationController.IsFieldActive = true;
        FeedbackEventBus.EndSceneChange.Publish();
        return Task.CompletedTask;
    }

    public override void PrepareAudio()
    {
        if (isLoadingSceneInTransition) FeedbackEventBus.EnterMySets.Publish();
        else
        {
            FeedbackEventBus.AmbienceChangeToDefault.Publish();
            FeedbackEventBus.MusicChangeToDefault.Publish();
        }
        isLoadingSceneInTransition = false;
    }

    public override void OnTransitionInStart()
    {
        ExamineDigitalCollectionState();
        SkuCatalogButton.SetClick(() =>
        {
            FeedbackEventBus.HubButtonPressed.Publish(SkuCatalogButton.Place.PointToWorld(new((SkuCatalogButton.Rect.Min + SkuCatalogButton.Rect.Max) / 2, 0)));
            Field.OpenSetCatalogScreen();
        });
    }

    public override void OnTransitionOutStart()
    {
        if (NavigationController.CurrentScreenType != UiScreenType.Popup) ShowSkuCatalogButton(false);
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
        DataManager.OnSkuAddedToDigitalCollection += OnCollectionChanged;
        DataManager.OnSkuRemovedFromDigitalCollection += OnCollectionChanged;
        Own(NavigationEventBus.OnResetProgress.Subscribe(Reset));
    }

    protected override void Destroyed()
    {
        DataManager.OnSkuAddedToDigitalCollection -= OnCollectionChanged;
        DataManager.OnSkuRemovedFromDigitalCollection -= OnCollectionChanged;
    }

    private void OnCollectionChanged(string contentIdentifier)
    {
        if (NavigationController.CurrentScreenType == UiScreenType.FieldUi) ExamineDigitalCollectionState();
    }

    /// <summary>On an empty field the building site leads to the catalogue; the button goes there with the last set.</summary>
    private void ExamineDigitalCollectionState() => ShowSkuCatalogButton(!Field.IsEmpty || DataManager.GetDigitalCollection().Any(set => DataManager.IsInDigitalCollection(set.Sku)));

    private void ShowSkuCatalogButton(bool shown)
    {
        if (shown == isSkuCatalogButtonVisible) return;
        isSkuCatalogButtonVisible = shown;
        if (shown) SkuCatalogButtonPositionTweener.TweenIn();
        else SkuCatalogButtonPositionTweener.TweenOut(setInactiveWhenOut: false);
    }

    private void Reset()
    {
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
        var tweener = place.Add<LocalPositionTweener>(tweener => (tweener.UseAnchoredPosition, tweener.OutPosition) = (true, new(0, -3 * button.Rect.Height)));
        return root.Add<NavigationScreenFieldUi>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.FieldUi, "field");
            screen.NavigationBarType = [UiNavigationBarType.MainNavigationBar, UiNavigationBarType.TovanBar, UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.SceneFadeIn;
            (screen.Field, screen.SkuCatalogButton, screen.SkuCatalogButtonPositionTweener) = (field, button, tweener);
        });
    }
}
