using Engine.Objects;

namespace App.UI.Navigation.Bars;

/// <summary>Nothing to be seen: links are taken while a screen shows this bar.</summary>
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
        SceneObject.NewUi(nameof(NavigationBarDeepLinking)).Add<NavigationBarDeepLinking>(bar => bar.BarType = UiNavigationBarType.DeepLinking);
}
