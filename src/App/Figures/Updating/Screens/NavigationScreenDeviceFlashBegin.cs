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

/// <summary>
/// Says that a figure needs an update, and waits until the user starts it. Returns if the figure disconnects. A user who leaves this screen
/// in any other way also leaves the question: the figure is free again, and can be found and asked about later.
/// </summary>
public sealed class NavigationScreenDeviceFlashBegin : NavigationScreenGeneric<ScreenParameterDeviceFlashBegin>
{
    private const double SecondsUntilOffer = 3, LongestWaitForOffer = 20;

    private IConnectionStateManager connections = null!;
    private IDeviceFlashManager updates = null!;
    private ScreenParameterDeviceFlashBegin? parameters;
    private bool isOffered;

    [field: Designed] public FigureCollection FigureCollection { get; set; } = null!;
    [field: Designed] public Label Title { get; set; } = null!;
    [field: Designed] public Localize Information { get; set; } = null!;
    [field: Designed] public Button ButtonStartFlashing { get; set; } = null!;

    /// <summary>Shown only for a restoration, which the figure can do without.</summary>
    [field: Designed] public Button CloseButton { get; set; } = null!;

    /// <summary>Hidden until the figure has reported which update it needs.</summary>
    [field: Designed] public SceneObject InformationBlock { get; set; } = null!;

    private UiScreenType ReturnScreen => parameters?.ReturnScreenType ?? UiScreenType.DeviceRoster;

    /// <summary>Whether a figure waits for an answer.</summary>
    private bool IsAsked => updates.Update is { Stage: FigureUpdateStage.Asked };

    /// <summary>Whether the user sees the question, will see it again behind a popup, or is just answering it.</summary>
    private bool IsShown => NavigationController.ScreenInFront is UiScreenType.DeviceFlashBegin or UiScreenType.DeviceFlashing;

    public void InjectDependencies(IConnectionStateManager connections, IDeviceFlashManager updates)
    {
        (this.connections, this.updates) = (connections, updates);
        connections.OnFlashingRequired += FlashingRequired;
        connections.OnConnectionFailed += FigureGone;
    }

    /// <summary>A figure may ask again after a link has led away from the settings for grown-ups, to which this screen returns.</summary>
    public override bool CanComeBack => IsAsked && NavigationController.CanComeBackTo(ReturnScreen);

    public override void OnTransitionInStart() => ShowQuestion();

    public override void OnTransitionInEnd()
    {
        parameters?.PreviousScreen?.Active = false;
        isOffered = true;
        if (connections.CurrentState != State.CheckingVersions) GoBack(); // the figure disconnected while the screen was arriving
    }

    public override void OnTransitionOutStart() => isOffered = false;

    public override void Return()
    {
        if (!isOffered || !IsAsked || !CloseButton.Object.Active) return;
        GoBack();
        updates.Update!.Question.CancelFlashFigure(false);
    }

    protected override void SetSpecificParameters(ScreenParameterDeviceFlashBegin? parameters) => this.parameters = parameters;

    protected override void Created()
    {
        ButtonStartFlashing.Clicked += StartFlashing;
        CloseButton.Clicked += Return;
    }

    protected override void Destroyed()
    {
        connections.OnFlashingRequired -= FlashingRequired;
        connections.OnConnectionFailed -= FigureGone;
    }

    private void FlashingRequired(FigureFlashContainer container)
    {
        ShowQuestion();
        Routine.Start(Accompany(updates.Update!));
    }

    private void ShowQuestion()
    {
        InformationBlock.Active = IsAsked; // a restoration opens the screen before the figure has reported
        CloseButton.Object.Active = IsAsked && updates.Update!.Question.IsRestoration;
        if (!IsAsked) return;
        var (figure, isRestoration) = (updates.Update!.Figure.FigureType, updates.Update.Question.IsRestoration);
        var term = isRestoration
            ? FigureLabelGetter.GetFigureLabels(figure).RestoreLabels.UpdatingFigure // it does not need anything
            : FigureLabelGetter.GetFigureFlashStepLocalizationKey(figure);
        Title.ShowComposed(() => term.Localize());
        Information.SetTerm(isRestoration ? "MOSK_DEVICE_UPDATE/Restore Information" : "MOSK_DEVICE_UPDATE/Update Information");
        FigureCollection.ToggleFigure(figure);
        FigureCollection.InitializeBellyScreenOnFigure(figure);
    }

    /// <summary>
    /// Opens this screen for a friend that was connected automatically, as no other screen leads here for it, as soon as it interrupts
    /// nothing. Ends the question when the user is elsewhere.
    /// </summary>
    private IEnumerator Accompany(FigureUpdate asked)
    {
        var (figure, since) = (asked.Figure, Clock.Now);
        figure.OnDisconnect += FigureDisconnected;
        yield return Wait.Until(() => IsShown || Clock.Now - since > SecondsUntilOffer);
        yield return Ask(() => !IsOpen() || IsShown || Clock.Now - since > LongestWaitForOffer
            || NavigationController.CurrentScreenType is UiScreenType.FieldUi or UiScreenType.PlayCenter or UiScreenType.Community
                or UiScreenType.PeltoAndSettings or UiScreenType.DeviceRoster
            && NavigationController.RequestChangeScreen(ScreenType,
                new ScreenParameterDeviceFlashBegin(NavigationController.CurrentScreenType, previousScreen: null,
                    shouldDisconnectDeviceOnCancel: true)));
        yield return Wait.While(() => IsOpen() && IsShown);
        figure.OnDisconnect -= FigureDisconnected;
        if (IsOpen()) connections.EndQuestion();

        bool IsOpen() => this.Exists() && asked.Stage == FigureUpdateStage.Asked;
    }

    private void FigureDisconnected(IZEKODevice device) => FigureGone();

    private void FigureGone()
    {
        if (isOffered) GoBack();
    }

    private void GoBack()
    {
        var target = ReturnScreen;
        isOffered = false;
        Routine.Start(AskFromHere(() => NavigationController.RequestChangeScreen(target, TransitionConfigType.SlideOutToTop,
            TransitionConfigType.Appear)));
    }

    private void StartFlashing()
    {
        if (!BatteryData.ShouldShowBatteryWarning())
        {
            GoToFlashing(TransitionConfigType.PopupOut, TransitionConfigType.None);
            return;
        }
        // It only reminds the user to look for a charger; whoever goes back has not started the update.
        ScreenParameterPopup popup = new(ScreenType, PopupIcon.PopupIconType.Battery,
            [new PopupHeaderData("MOSK_DEVICE_UPDATE/Connect to charger"), new PopupBodyData("MOSK_DEVICE_UPDATE/Plugin Information")],
            [new()
            {
                StyleType = ButtonStyle.ButtonStyleType.Secondary,
                TextTerm = "MOSK_BI/Continue",
                Action = () => GoToFlashing(TransitionConfigType.PopupOut, TransitionConfigType.SlideInFromBottom),
            }]);
        NavigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.PopupOut, TransitionConfigType.PopupIn, popup);
    }

    /// <summary>An update takes a while: whoever started it from the settings for grown-ups may have left the device to a child.</summary>
    private void GoToFlashing(TransitionConfigType leave, TransitionConfigType arrive)
    {
        var target = NavigationController.CanComeBackTo(ReturnScreen) ? ReturnScreen : UiScreenType.FieldUi;
        NavigationController.RequestChangeScreen(UiScreenType.DeviceFlashing, leave, arrive, new ScreenParameterDeviceFlashing(target));
    }
}

[Template("Screens/DeviceFlashBegin", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeviceFlashBeginTemplate
{
    internal static NavigationScreenDeviceFlashBegin Make()
    {
        var stage = UpdateStage.Put("DeviceFlashBegin", FigureMood.Friendly);
        var title = stage.PutTitle();
        var information = stage.PutBody("Information", "MOSK_DEVICE_UPDATE/Update Information");
        var close = stage.Root.PutBackButton(LineIcon.Cross);
        var start = stage.PutAction("StartUpdate", "MOSK_UI/Start", LineIcon.Play);
        return stage.Root.Add<NavigationScreenDeviceFlashBegin>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.DeviceFlashBegin, "figure_update_begin");
            stage.Prepare(screen);
            screen.FigureCollection = stage.Figures;
            screen.Title = title;
            screen.Information = information.Get<Localize>()!;
            (screen.ButtonStartFlashing, screen.CloseButton) = (start, close);
            screen.InformationBlock = stage.Card;
            stage.Card.Active = close.Object.Active = false;
        });
    }
}
