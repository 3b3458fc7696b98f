using Engine.Objects;

namespace App.UI.Navigation.Bars;

/// <summary>An invisible bar: deep links are accepted while a screen shows it.</summary>
[Template("Bars/DeepLinking", Label = NavigationView.NavigationBarTemplateLabel)]
public sealed class NavigationBarDeepLinking : ObservingNavigationBar
{
    public override void UpdateModel(INavigationModel navigationModel) { }

    public override void OnTransitionInStart()
    {
        Observe();
        NavigationController.SetDeepLinksEnabled(true);
    }

    public override void OnTransitionOutEnd()
    {
        StopObserving();
        NavigationController.SetDeepLinksEnabled(false);
    }

    private static NavigationBarDeepLinking Make() =>
        SceneObject.NewUi(nameof(NavigationBarDeepLinking))
            .Add<NavigationBarDeepLinking>(bar => bar.BarType = UiNavigationBarType.DeepLinking);
}
