using App.Atlases;
using App.Data.UserData;
using App.Figures.Pictures;
using App.Toys;
using App.UI.Decorations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using Engine.Pictures;

namespace App.Figures.Updating.Screens;

/// <summary>Says that the figure is up to date, and celebrates it.</summary>
public sealed class NavigationScreenDeviceFlashFinish : NavigationScreenGeneric<ScreenParameterDeviceFlashFinish>
{
    private AtlasManagementSystem atlases = null!;
    private IFigureModelManager figureModelManager = null!;
    private IDeviceFlashManager updates = null!;
    private FigureRoom figures = null!;
    private ScreenParameterDeviceFlashFinish? parameters;

    [field: Designed] public FigureCollection FigureCollection { get; set; } = null!;
    [field: Designed] public Label Title { get; set; } = null!;
    [field: Designed] public Localize Information { get; set; } = null!;
    [field: Designed] public Button ButtonFlashingFinish { get; set; } = null!;
    [field: Designed] public BurstAnimation BurstAnimation { get; set; } = null!;

    public void InjectDependencies(AtlasManagementSystem atlases, IFigureModelManager figureModelManager, IDeviceFlashManager updates,
        FigureRoom figures) =>
        (this.atlases, this.figureModelManager, this.updates, this.figures) = (atlases, figureModelManager, updates, figures);

    public override bool CanComeBack => false;

    private bool NeedsNewerApp => updates.Update is { } update
        && figures.IsUpdatedInVain(update.Figure.DeviceID, update.Question.FigureFlashConfig.LatestFirmwareRevision);

    public override void OnTransitionInEnd() => BurstAnimation.PlayOnce();
    public override void OnTransitionOutEnd() => atlases.ReleaseBellyAtlas();

    public override void Return()
    {
        var next = parameters?.ReturnScreenType is { } wanted and (UiScreenType.ScanTagToUnlock or UiScreenType.TrainingGroup)
            ? wanted
            : UiScreenType.FieldUi;
        NavigationController.RequestChangeScreen(next, TransitionConfigType.SlideOutToBottom,
            next == UiScreenType.FieldUi ? TransitionConfigType.Appear : TransitionConfigType.None);
    }

    protected override void SetSpecificParameters(ScreenParameterDeviceFlashFinish? parameters)
    {
        this.parameters = parameters;
        Information.SetTerm(updates.Update is { Question.IsRestoration: true } ? "MOSK_DEVICE_UPDATE/Restored"
            : NeedsNewerApp ? "MOSK_DEVICE_UPDATE/Needs Newer App"
            : "MOSK_DEVICE_UPDATE/New Adventures");
        // While the updated figure waits for its friend, it is not among the connected ones.
        if ((updates.Update?.Figure ?? figureModelManager.FigureModels.FirstOrDefault()) is not { } figure) return;
        FigureCollection.ToggleFigure(figure.FigureType);
        FigureCollection.ShowBellyScreen(figure.FigureType, BellyScreenState.UpdateComplete);
        Title.ShowComposed(() => "MOSK_DEVICE_UPDATE/Figure Is Ready"
            .LocalizeAndReplacePlaceholders(figure.FigureConstants.FigureLabels.Name.Localize()));
    }

    protected override void Created() => ButtonFlashingFinish.Clicked += Return;
}

[Template("Screens/DeviceFlashFinish", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeviceFlashFinishTemplate
{
    internal static NavigationScreenDeviceFlashFinish Make()
    {
        var stage = UpdateStage.Put("DeviceFlashFinish", FigureMood.Laughing);
        var rays = stage.Root.Put<Picture>("Rays", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/rays");
            picture.CatchesTouches = false;
        });
        rays.Object.ChildIndex = 0;
        (rays.Rect.AnchorLow, rays.Rect.AnchorHigh, rays.Rect.ExtraSize) = (new(0, 0.5f), new(0, 0.5f), new(Device.Points.X * 2.2f));
        rays.Rect.Position2 = new(stage.Figure.Position2.X + stage.Figure.ExtraSize.X / 2, 0);
        var burst = stage.Figure.Object.PutBurst("Burst", stage.Figures.Rect, stage.Figure.ExtraSize.X * 0.62f);

        var title = stage.PutTitle();
        var information = stage.PutBody("Information", "MOSK_DEVICE_UPDATE/New Adventures");
        var done = stage.PutAction("Done", "MOSK_UI/Done", LineIcon.Check);
        return stage.Root.Add<NavigationScreenDeviceFlashFinish>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.DeviceFlashFinish, "figure_update_finish");
            stage.Prepare(screen);
            screen.FigureCollection = stage.Figures;
            screen.Title = title;
            screen.Information = information.Get<Localize>()!;
            screen.ButtonFlashingFinish = done;
            screen.BurstAnimation = burst;
        });
    }
}
