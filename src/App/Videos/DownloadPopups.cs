using App.Atlases;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Popups;
using App.Utility;
using Engine.Pictures;
using Engine.Time;
using static App.UI.Buttons.ButtonStyle;
using static App.UI.Popups.PopupIcon;

namespace App.Videos;

/// <summary>The popups that are shown before videos are loaded.</summary>
internal sealed class DownloadPopups
{
    /// <summary>The delay in seconds before a popup opens, because another one may still be closing.</summary>
    private const float Wait = 0.5f;

    private readonly INavigationController navigationController;
    private readonly INavigationModel navigationModel;
    private Sprite? image;

    public DownloadPopups(INavigationController navigationController, INavigationModel navigationModel,
        AtlasManagementSystem atlasManagementSystem)
    {
        (this.navigationController, this.navigationModel) = (navigationController, navigationModel);
        atlasManagementSystem.GetSpriteFromUIAtlas("download_to_device", sprite => image = sprite);
    }

    public void Confirm(Page page, int count, string size, Action download)
    {
        IPopupContentData[] content = [new PopupHeaderData("MOSK_TRAINING/Download Play Videos"),
            Filled("MOSK_TRAINING/Videos Size", count, size)];
        if (image is not null) content = [new PopupImageData(image, 95, 100, 100), .. content];
        Open(page, PopupIconType.Download, content,
            [Button("MOSK_TRAINING/Download", download), Button("MOSK_UI/Cancel", null, ButtonStyleType.Secondary)]).Unawaited();
    }

    /// <param name="later">Called once, whether the second button or the back key closes the popup.</param>
    public Task UseMobileData(Page page, int count, string size, Action download, Action? later)
    {
        return Open(page, PopupIconType.DownloadGray,
            [new PopupHeaderData("MOSK_TRAINING/Download using mobile data"),
                Filled("MOSK_TRAINING/You are not connected to a wifi network", count, size)],
            [Button("MOSK_TRAINING/Download now", Download), Button("MOSK_TRAINING/Later on wifi", GoOn, ButtonStyleType.Secondary)],
            Wait, GoOn);

        void Download()
        {
            later = null;
            download();
        }

        void GoOn()
        {
            later?.Invoke();
            later = null;
        }
    }

    /// <param name="understood">Called once, whether the button or the back key closes the popup.</param>
    public Task NoConnection(Page page, Action? understood)
    {
        return Open(page, PopupIconType.NoInternetGray,
            [new PopupHeaderData("MOSK_TRAINING/No connection"), new PopupBodyData("MOSK_TRAINING/Connect to a wifi network")],
            [Button("MOSK_UI/Ok", GoOn)], Wait, GoOn);

        void GoOn()
        {
            understood?.Invoke();
            understood = null;
        }
    }

    private static PopupFreeTextBodyData Filled(string term, int count, string size) =>
        new(term.LocalizeAndReplacePlaceholders($"{count}", size.LocalizeNumber()));

    private static ButtonData Button(string term, Action? action, ButtonStyleType style = ButtonStyleType.Primary) =>
        new() { TextTerm = term, StyleType = style, Action = action, ShouldExecuteBackAction = true };

    /// <summary>
    /// Opens a popup if the user is still on the page on which they have asked for the videos. Another popup over it is answered first,
    /// unless that says already that there is no connection.
    /// </summary>
    private async Task Open(Page page, PopupIconType icon, IPopupContentData[] content, ButtonData[] buttons, double delay = 0,
        Action? closed = null)
    {
        if (delay > 0) await Frames.Delay(delay);
        await Frames.Until(() => !navigationModel.IsInTransition() && (!navigationModel.IsPopupActive()
            || icon == PopupIconType.NoInternetGray
                && navigationModel.CurrentParameters is ScreenParameterPopup { PopupIconType: PopupIconType.NoInternetGray }));
        if (Page.InFront(navigationModel) == page)
            navigationController.RequestChangeScreen(UiScreenType.Popup, page.Screen, TransitionConfigType.PopupOut,
                TransitionConfigType.PopupIn,
                new ScreenParameterPopup(page.Screen, icon, content, buttons, (closed, ReplacesReturn: false)));
    }
}
