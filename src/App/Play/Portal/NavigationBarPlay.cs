using App.UI.Navigation;
using App.UI.Navigation.Bars;

namespace App.Play.Portal;

/// <summary>Explains how a figure starts a level.</summary>
public sealed class NavigationBarPlay : ObservingNavigationBar
{
    private UiScreenType currentScreenType;

    public override void UpdateModel(INavigationModel navigationModel) => currentScreenType = navigationModel.CurrentScreenType;

    public override void OnTransitionInStart() => Observe();
    public override void OnTransitionOutEnd() => StopObserving();
}
