using App.UI.Navigation.Screens;

namespace App.UI.Navigation;

/// <summary>The controller's operations on the history of its model.</summary>
internal sealed class ScreenHistoryModel(INavigationModel navigationModel)
{
    public void AddHistory(UiScreenType newScreenType, TransitionConfigType transitionOutType, TransitionConfigType transitionInType,
        ScreenParameter? parameters)
    {
        if (newScreenType == UiScreenType.Popup && navigationModel.IsPopupActive())
            navigationModel.AddPopupHistory(transitionOutType, transitionInType, parameters);
        else navigationModel.AddScreenHistory(newScreenType, transitionOutType, transitionInType, parameters);
    }

    /// <summary>Hides the screens between the oldest one and the current one; below a popup, the screen under it stays visible.</summary>
    public void DeactivateScreensInHistory(UiScreenType currentScreenType, NavigationView navigationView)
    {
        var history = navigationModel.ScreenHistory;
        for (var i = history.Count - (currentScreenType == UiScreenType.Popup ? 3 : 2); i >= 1; i--)
            navigationView.DeactivateScreen(history[i].UiScreenType);
    }

    public string GetScreenHistory() => string.Join("\n -> ", navigationModel.ScreenHistory);
}
