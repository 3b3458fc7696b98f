using System.Numerics;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.PinchToZoom;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using Foundation.Logging;

namespace App.Instructions;

/// <summary>Shows a picture of another idea for building, which can be zoomed.</summary>
public sealed class NavigationScreenExerciseBlueprint : NavigationScreenGeneric<ScreenParameterExerciseBlueprint>
{
    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenExerciseBlueprint>();
    private ScreenParameterExerciseBlueprint? parameters;
    private Vector2 framePlace;

    [field: Designed] public BlueprintPinchToZoom PinchToZoom { get; set; } = null!;
    [field: Designed] public Picture Blueprint { get; set; } = null!;
    [field: Designed] public SetCombinationView SetCombinationView { get; set; } = null!;

    public override string GetNavigationAnalyticsEvent() => parameters?.Visit.AnalyticsIdentifier ?? NavigationAnalyticsEvent;

    public override async Task PrepareScreenAsync()
    {
        Blueprint.Object.Active = false;
        if (parameters?.Visit.ExerciseData.ExerciseAddress is not { Length: > 0 } address) return;
        Blueprint.Sprite = await Packaged.LoadLater<Sprite>(address);
        Blueprint.Object.Active = Blueprint.Sprite is not null;
        if (Blueprint.Sprite is null) logger.Warning("Failed to retrieve image!");
        PinchToZoom.HandleEditorZoom(PinchToZoom.MinScale - PinchToZoom.ZoomScale); // the previous picture may have been left zoomed in
        PinchToZoom.Blueprint.Position2 = framePlace;
    }

    /// <summary>The exercise counts as done once it was opened, even without a picture.</summary>
    public override void OnTransitionInEnd() => parameters?.OnCompleteCallback?.Invoke(true);

    public override void Return()
    {
        SetCombinationView.Hide();
        Return(TransitionConfigType.SlideOutToBottom, TransitionConfigType.None);
    }

    public override void OnCleanUp() => Blueprint.Sprite = null;

    protected override void Created() => framePlace = PinchToZoom.Blueprint.Position2;

    protected override void SetSpecificParameters(ScreenParameterExerciseBlueprint? parameters)
    {
        this.parameters = parameters ?? this.parameters;
        if (this.parameters is not { Visit: { ExerciseData: var exercise, ContentData.WaveNumber: var wave } }) return;
        SetCombinationView.Object.Active = !string.IsNullOrEmpty(exercise.SetCombinationAddresses);
        if (SetCombinationView.Object.Active)
            SetCombinationView.Setup(exercise.SetCombinationAddresses!, wave, exercise.SetCombinationColor,
                exercise.SetCombinationIconColor);
    }
}

[Template("Screens/ExerciseBuildingInstructions", Label = NavigationView.ScreenTemplateLabel)]
internal static class ExerciseBlueprintTemplate
{
    internal static NavigationScreenExerciseBlueprint Make()
    {
        var root = ScreenBuilding.New("ExerciseBuildingInstructions", "");
        // Buttons lie in front of this surface, so that a drag on one of them does not move the picture.
        var fingers = root.Put<Shape>("Fingers", surface => surface.Tint = Color.Clear);
        fingers.Rect.Fill();
        var size = Device.IsTablet ? new Vector2(1040, 585) : new(572, 322);
        var frame = root.Put<Shape>("Frame", shape =>
        {
            shape.Corners = Device.IsTablet ? 32 : 20;
            shape.Shadow = 4;
            shape.CatchesTouches = false;
        }).Object;
        frame.Rect.Pin(new(0.5f), new(0, Device.IsTablet ? -24 : 0), size + new Vector2(Device.IsTablet ? 24 : 14));
        var glass = frame.Put<Shape>("Glass", shape => (shape.Corners, shape.CatchesTouches) = (Device.IsTablet ? 22 : 14, false)).Object;
        glass.Rect.Pin(new(0.5f), default, size);
        glass.Add<Mask>();
        var picture = glass.Put<Picture>("Blueprint", picture => (picture.KeepsAspect, picture.CatchesTouches) = (true, false));
        picture.Rect.Fill();
        var pinch = fingers.Object.Add<BlueprintPinchToZoom>(zoom => zoom.Blueprint = frame.Rect);
        var combination = Templates.Copy<SetCombinationView>(root);
        var back = root.PutBackButton();
        return root.Add<NavigationScreenExerciseBlueprint>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.ExerciseBuildingInstructions, "exercise_blueprint");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            (screen.PinchToZoom, screen.Blueprint, screen.SetCombinationView) = (pinch, picture, combination);
            back.TemplateClick = screen.Return;
        });
    }
}
