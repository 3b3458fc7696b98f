using System.Collections;
using App.Figures.Connecting;
using App.Figures.Pictures;
using App.Toys;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Popups;
using App.UI.Texts;
using App.Utility;
using DeviceSdk.Devices;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.Figures.Updating.Screens;

/// <summary>Says that a figure needs an update, and waits until the user starts it. Returns if the figure disconnects.</summary>
public sealed class NavigationScreenDeviceFlashBegin : NavigationScreenGeneric<ScreenParameterDeviceFlashBegin>
{
    private const double SecondsUntilOffer = 3;

    private IConnectionStateManager connections = null!;
    private ScreenParameterDeviceFlashBegin? parameters;
    private IFigureModel? figureToFlash;
    private bool isGone, isOffered;

    [field: Designed] public FigureCollection FigureCollection { get; set; } = null!;
    [field: Designed] public Label Title { get; set; } = null!;
    [field: Designed] public Localize Information { get; set; } = null!;
    [field: Designed] public Button ButtonStartFlashing { get; set; } = null!;

    /// <summary>Hidden until the figure has reported which update it needs.</summary>
    [field: Designed] public SceneObject InformationBlock { get; set; } = null!;

    public void InjectDependencies(IConnectionStateManager connections)
    {
        this.connections = connections;
        connections.OnFlashingRequired += FlashingRequired;
        connections.OnConnectionFailed += FigureGone;
    }

    public override bool CanComeBack => figureToFlash is not null && !isGone;

    public override void OnTransitionInEnd()
    {
        parameters?.PreviousScreen?.Active = false;
        isOffered = true;
        if (isGone) GoBack(); // the figure disconnected while the screen was arriving
    }

    public override void OnTransitionOutStart() => isOffered = false;

    public override void OnTransitionOutEnd()
    {
        Forget();
        InformationBlock.Active = false;
    }

    protected override void SetSpecificParameters(ScreenParameterDeviceFlashBegin? parameters) => this.parameters = parameters;
    protected override void Created() => ButtonStartFlashing.Clicked += StartFlashing;

    protected override void Destroyed()
    {
        connections.OnFlashingRequired -= FlashingRequired;
        connections.OnConnectionFailed -= FigureGone;
    }

    /// <summary>Also raised repeatedly while the update runs; the screen for the running update handles that.</summary>
    private void FlashingRequired(FigureFlashContainer container)
    {
        if (NavigationController.CurrentScreenType == UiScreenType.DeviceFlashing) return;
        Forget();
        figureToFlash = container.FigureToFlash;
        InformationBlock.Active = true;
        figureToFlash.OnDisconnect += FigureDisconnected;
        var figure = figureToFlash.FigureType;
        var term = container.IsRestoration
            ? FigureLabelGetter.GetFigureLabels(figure).RestoreLabels.UpdatingFigure // the question has been answered already
            : FigureLabelGetter.GetFigureFlashStepLocalizationKey(figure);
        Title.ShowComposed(() => term.Localize());
        Information.SetTerm(container.IsRestoration ? "MOSK_DEVICE_UPDATE/Restore Information" : "MOSK_DEVICE_UPDATE/Update Information");
        FigureCollection.ToggleFigure(figureToFlash.FigureType);
        FigureCollection.InitializeBellyScreenOnFigure(figureToFlash.FigureType);
        Routine.Start(OfferAnyway(figureToFlash));
    }

    /// <summary>
    /// Opens this screen for a friend that was connected automatically, as no other screen leads here for it. No other figure can be
    /// searched for until the user starts its update, so the screen opens as soon as it interrupts nothing.
    /// </summary>
    private IEnumerator OfferAnyway(IFigureModel figure)
    {
        yield return Wait.Seconds(SecondsUntilOffer);
        yield return Ask(() => !this.Exists() || figureToFlash != figure || isGone || isOffered
            || NavigationController.CurrentScreenType is UiScreenType.FieldUi or UiScreenType.PlayCenter or UiScreenType.Community
                or UiScreenType.PeltoAndSettings or UiScreenType.DeviceRoster
            && NavigationController.RequestChangeScreen(ScreenType,
                new ScreenParameterDeviceFlashBegin(NavigationController.CurrentScreenType, previousScreen: null,
                    shouldDisconnectDeviceOnCancel: true)));
    }

    private void Forget()
    {
        if (figureToFlash is not null) figureToFlash.OnDisconnect -= FigureDisconnected;
        (figureToFlash, isGone) = (null, false);
    }

    private void FigureDisconnected(IZEKODevice device)
    {
        isGone = true;
        FigureGone();
    }

    private void FigureGone()
    {
        if (isOffered) GoBack();
    }

    private void GoBack()
    {
        var target = parameters?.ReturnScreenType ?? UiScreenType.DeviceRoster;
        isOffered = false;
        Routine.Start(Ask(() => NavigationController.CurrentScreenType == target
            || NavigationController.RequestChangeScreen(target, TransitionConfigType.SlideOutToTop, TransitionConfigType.Appear,
                deactivateOriginScreen: false)));
    }

    private void StartFlashing()
    {
        if (!BatteryData.ShouldShowBatteryWarning())
        {
            GoToFlashing(TransitionConfigType.None, TransitionConfigType.Appear);
            return;
        }
        // Every button starts the update: the popup only reminds the user to look for a charger.
        ScreenParameterPopup popup = new(ScreenType, PopupIcon.PopupIconType.Battery,
            [new PopupHeaderData("MOSK_DEVICE_UPDATE/Connect to charger"), new PopupBodyData("MOSK_DEVICE_UPDATE/Plugin Information")],
            [new() { StyleType = ButtonStyle.ButtonStyleType.Secondary, TextTerm = "MOSK_BI/Continue", ShouldExecuteBackAction = true }],
            (() => GoToFlashing(TransitionConfigType.PopupOut, TransitionConfigType.SlideInFromBottom), ReplacesReturn: true),
            isLineVisible: false, returnScreenParameters: null);
        NavigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.PopupOut, TransitionConfigType.PopupIn, popup,
            usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
    }

    private void GoToFlashing(TransitionConfigType leave, TransitionConfigType arrive) =>
        NavigationController.RequestChangeScreen(UiScreenType.DeviceFlashing, leave, arrive,
            new ScreenParameterDeviceFlashing(parameters?.ReturnScreenType ?? UiScreenType.DeviceRoster),
            usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
}

[Template("Screens/DeviceFlashBegin", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeviceFlashBeginTemplate
{
    internal static NavigationScreenDeviceFlashBegin Make()
    {
        var stage = UpdateStage.Put("DeviceFlashBegin", FigureMood.Friendly);
        var title = stage.PutTitle();
        var information = stage.PutBody("Information", "MOSK_DEVICE_UPDATE/Update Information");
        var start = stage.PutAction("StartUpdate", "MOSK_UI/Start", LineIcon.Play);
        return stage.Root.Add<NavigationScreenDeviceFlashBegin>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.DeviceFlashBegin, "figure_update_begin");
            stage.Prepare(screen);
            screen.FigureCollection = stage.Figures;
            screen.Title = title;
            screen.Information = information.Get<Localize>()!;
            screen.ButtonStartFlashing = start;
            screen.InformationBlock = stage.Card;
            stage.Card.Active = false;
        });
    }
}
