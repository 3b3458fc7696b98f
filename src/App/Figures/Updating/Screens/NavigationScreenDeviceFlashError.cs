using App.Figures.Pictures;
using App.Toys;
using App.UI.Navigation;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Objects;

namespace App.Figures.Updating.Screens;

/// <summary>The update has failed with an error that another attempt may fix.</summary>
public sealed class NavigationScreenDeviceFlashError : UpdateTroubleScreen<ScreenParameterDeviceFlashError>
{
    private ScreenParameterDeviceFlashError? parameters;

    [field: Designed] public Button TryAgainButton { get; set; } = null!;

    public override void OnTransitionInStart()
    {
        var figure = parameters?.FigureType ?? FigureType.Pelto;
        Show(figure);
        var title = NavigationController.EnteredFromScreenType == UiScreenType.DeviceFlashing
            ? "MOSK_DEVICE_UPDATE/Update Stopped"
            : "MOSK_DEVICE_UPDATE/Connection Failed";
        Title.ShowComposed(() => title.Localize());
        Body.ShowComposed(() => "MOSK_DEVICE_UPDATE/Figure Is Fine"
            .LocalizeAndReplacePlaceholders(FigureLabelGetter.GetFigureLabels(figure).Name.Localize()));
        FadeFromBlue();
    }

    protected override void SetSpecificParameters(ScreenParameterDeviceFlashError? parameters) => this.parameters = parameters;

    protected override void Created()
    {
        base.Created();
        TryAgainButton.Clicked += () =>
            NavigationController.RequestChangeScreen(UiScreenType.DeviceRoster, TransitionConfigType.Appear,
                TransitionConfigType.FadeInUiGroup);
    }

    protected override void Close()
    {
        if (NavigationController.RequestChangeScreen(parameters?.ReturnScreenType ?? UiScreenType.FieldUi, TransitionConfigType.Appear,
            TransitionConfigType.None, parameters?.BackParams))
            Update?.Question.CancelFlashFigure(parameters?.ShouldDisconnectDeviceOnCancel ?? true);
    }
}

[Template("Screens/DeviceFlashError", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeviceFlashErrorTemplate
{
    private const string Again = "M38 14 A18 18 0 1 0 42 24 M40 5 V15 H30";

    internal static NavigationScreenDeviceFlashError Make()
    {
        var stage = UpdateStage.Put("DeviceFlashError", FigureMood.Sad);
        return stage.Root.Add<NavigationScreenDeviceFlashError>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.DeviceFlashError, "figure_update_error");
            screen.Take(stage);
            screen.TryAgainButton = stage.PutAction("TryAgain", "MOSK_DEVICE_UPDATE/Try Again", Again);
        });
    }
}
