using App;
using App.Data;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Popups;
using App.Utility;
using App.Videos;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace Gallery.App;

public sealed class FramePage : AppPage
{
    private Label history = null!;
    private string lastRefusal = "";

    public override string Title => "Three tabs, overlays, a popup, and the way back";

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Play", () => Ask(UiScreenType.PlayCenter)),
        new("Home", () => Ask(UiScreenType.FieldUi)),
        new("Community", () => Ask(UiScreenType.Community)),
        new("Overlay", OpenSet),
        new("Overlay above", () => Note(UiScreenType.VideoContent, Controller.RequestChangeScreen(UiScreenType.VideoContent,
            new ScreenParameterVideoPlayer(true, "trainingvideos/81201_pond", Controller.CurrentScreenType)))),
        new("Popup", AskForPopup),
        new("A page with a title", () => Ask(UiScreenType.LocalUserCreationOverview)),
        new("A banner", () => Scenes.FindAll<NavigationScreenBase>().Find(screen => screen.ScreenType == Controller.CurrentScreenType)!
            .ShowNotification(NotificationIdentifier.NoInternetContent)),
        new("Back key",
            () => Scenes.FindAll<NavigationScreenBase>().Find(screen => screen.ScreenType == Controller.CurrentScreenType)?.Return()),
        new("To the main screen", () => Controller.GoToMainScreen()),
        new("All at once", () =>
        {
            foreach (var type in (UiScreenType[])[UiScreenType.PlayCenter, UiScreenType.TrainingGroup, UiScreenType.Community,
                UiScreenType.FieldUi]) Ask(type);
        }),
    ];

    protected override void Begin()
    {
        var canvas = Canvas.New("History", order: 1).Object;
        canvas.Add<CanvasScale>();
        var card = canvas.Put<Shape>("Card", shape =>
        {
            shape.Corners = 12;
            shape.Tint = ColorLibrary.Night.WithOpacity(0.8f);
            shape.CatchesTouches = false;
        }).Object;
        card.Add<Column>(column => column.Padding = 12);
        card.Add<FitContent>(fit => (fit.Width, fit.Height) = (Fit.Preferred, Fit.Preferred));
        card.Rect.Pin(new(1, 0), new(-16, 16), default);
        history = card.PutLabel("Text", "", 16);
        (history.Tint, history.CatchesTouches, history.Wraps) = (ColorLibrary.White, false, false);
        history.Own(NavigationEventBus.OnScreenChanged.Subscribe(_ => Print()));
        OpenSet();
        Ask(UiScreenType.Community);
    }

    private void OpenSet() => Note(UiScreenType.TrainingGroup, Controller.RequestChangeScreen(UiScreenType.TrainingGroup,
        new ScreenParameterTrainingGroup { ContentId = new ContentIdDeepLink("81201", ""), ReturnScreenType = UiScreenType.FieldUi }));

    private void Ask(UiScreenType type) => Note(type, Controller.RequestChangeScreen(type));

    private void AskForPopup() =>
        Note(UiScreenType.Popup, Controller.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn,
            new ScreenParameterPopup(Controller.CurrentScreenType, PopupIcon.PopupIconType.Delete,
                [new PopupHeaderData("MOSK_CREATIONS/Delete Title")],
            [
                new()
                {
                    TextTerm = "MOSK_CREATIONS/Delete Confirm",
                    ShouldExecuteBackAction = true,
                    StyleType = ButtonStyle.ButtonStyleType.Alert,
                },
                new()
                {
                    TextTerm = "MOSK_CREATIONS/Delete Deny",
                    ShouldExecuteBackAction = true,
                    StyleType = ButtonStyle.ButtonStyleType.Secondary,
                },
            ])));

    private void Note(UiScreenType type, bool isAccepted)
    {
        lastRefusal = isAccepted ? "" : $"\n{type} was refused";
        Print();
    }

    private void Print() => history.Text = string.Join("\n -> ", Model.ScreenHistory) + lastRefusal;
}
