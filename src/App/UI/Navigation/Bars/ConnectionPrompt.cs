using App.UI.Navigation.Screens.ConnectionFlow;
using App.ZEKORootFacades;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using ServiceSdk.Localization;

namespace App.UI.Navigation.Bars;

/// <summary>A speech bubble that leads to the figures while none is connected.</summary>
public sealed class ConnectionPrompt : Component
{
    private INavigationController navigationController = null!;
    private INavigationModel navigationModel = null!;

    [field: Designed] public Button ShortcutButton { get; set; } = null!;
    [field: Designed] public Label ConnectPromptText { get; set; } = null!;

    /// <summary>How much wider than its text the bubble is.</summary>
    [field: Designed] public float TextPromptSpacingWidth { get; set; } = 44;

    /// <summary>Or it keeps its width, and the text its place in it.</summary>
    [field: Designed] public bool FollowsText { get; set; } = true;

    public void InjectDependencies(INavigationController navigationController, INavigationModel navigationModel) =>
        (this.navigationController, this.navigationModel) = (navigationController, navigationModel);

    public void Show()
    {
        Object.Active = true;
        ResizeBubble();
    }

    public void Hide() => Object.Active = false;

    public void ResizeBubble()
    {
        if (!FollowsText) return;
        Canvas.UpdateAll();
        Rect.SetWidth(ConnectPromptText.DrawnWidth + TextPromptSpacingWidth);
    }

    public void NavigateToDeviceRoster() => navigationController.RequestChangeScreen(
        UiScreenType.DeviceRoster, new ScreenParameterDevicePairing { ReturnScreenType = navigationModel.CurrentScreenType });

    protected override void Created()
    {
        ShortcutButton.Clicked += NavigateToDeviceRoster;
        LocalizationManagerFacade.OnLanguageChangedEvent += ResizeLater;
    }

    protected override void Destroyed() => LocalizationManagerFacade.OnLanguageChangedEvent -= ResizeLater;

    /// <summary>The text itself may hear of its new language after this.</summary>
    private void ResizeLater(Locale locale) => Loop.Next(Phase.Late, () =>
    {
        if (this.Exists() && Object.ActiveInScene) ResizeBubble();
    });
}
