using System.Collections;
using System.Numerics;
using App.Atlases;
using App.Audio;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace App.Instructions;

/// <summary>Shows a picture of what will be built for a moment, while its path begins to load; then the instructions open.</summary>
public sealed class NavigationScreenZorvPreLoadingScreen : NavigationScreenGeneric<ScreenParameterZorvPreLoadingScreen>
{
    private AtlasManagementSystem atlasManagementSystem = null!;
    private ZORVLauncher launcher = null!;
    private ScreenParameterZorvPreLoadingScreen? parameters;

    /// <summary>In seconds.</summary>
    [field: Designed] public float WaitingTimeInSeconds { get; set; } = 3;
    [field: Designed] public Picture TargetZorvImage { get; set; } = null!;

    /// <summary>Shows the remaining time.</summary>
    [field: Designed] public Picture WaitLeft { get; set; } = null!;

    public void InjectDependencies(AtlasManagementSystem atlasManagementSystem, ZORVLauncher launcher)
    {
        this.atlasManagementSystem = atlasManagementSystem;
        this.launcher = launcher;
    }

    public override void PrepareAudio()
    {
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        FeedbackEventBus.MusicChangeToOff.Publish();
    }

    public override void OnTransitionInStart()
    {
        WaitLeft.Filled = 1;
        if (parameters?.ZorvParameters is { } set) launcher.LoadAhead(set.Sku, set.ModelIdentifier, set.PathIdentifier, set.BagDisabled);
    }

    public override void OnTransitionInEnd() => Run(WaitAndContinue());

    public override void OnTransitionOutStart()
    {
        if (NavigationController.CurrentScreenType != UiScreenType.Zorv) launcher.Forget();
    }

    public override void Return()
    {
        StopRoutines();
        Return(TransitionConfigType.ZorvPreLoadingScreenBack, TransitionConfigType.None);
    }

    protected override void SetSpecificParameters(ScreenParameterZorvPreLoadingScreen? parameters)
    {
        this.parameters = parameters ?? this.parameters;
        if (this.parameters is not { Visit: var visit, ZorvParameters: var zorv }) return;
        zorv.ZorvNavigationEvent = visit.AnalyticsIdentifier;
        TargetZorvImage.Sprite = null;
        if (visit.ExerciseData.IconAddress is { Length: > 0 } icon) atlasManagementSystem.GetTrainingSprite(icon, sprite =>
        {
            if (this.Exists() && this.parameters.Visit == visit) TargetZorvImage.Sprite = sprite;
        });
    }

    private IEnumerator WaitAndContinue()
    {
        Tween.To(() => WaitLeft.Filled, part => WaitLeft.Filled = part, 0, WaitingTimeInSeconds).On(WaitLeft);
        yield return Wait.Seconds(WaitingTimeInSeconds);
        yield return Wait.Until(() => NavigationController.CurrentScreenType == ScreenType); // a popup may be open
        NavigationController.RequestChangeScreen(UiScreenType.Zorv, TransitionConfigType.FadeToZORV, TransitionConfigType.Default,
            parameters!.ZorvParameters);
    }
}

[Template("Screens/ZorvPreLoadingScreen", Label = NavigationView.ScreenTemplateLabel)]
internal static class ZorvPreLoadingTemplate
{
    internal static NavigationScreenZorvPreLoadingScreen Make()
    {
        var root = ScreenBuilding.New("ZorvPreLoadingScreen", "");
        // The measures are for tablets; phones are less high.
        var scale = Device.IsTablet ? 1 : 0.6f;
        foreach (var halo in (float[])[940, 740]) PutCircle("Halo", halo, ColorLibrary.White.WithOpacity(0.16f));
        var circle = PutCircle("Circle", 536, ColorLibrary.White);
        (circle.Shadow, circle.ShadowColor) = (8 * scale, ColorLibrary.Blue.WithOpacity(0.16f));
        var ground = PutCircle("Ground", 452, Color.Hex("E3F2FB")).Object;
        ground.Add<Mask>();
        var left = root.PutProgressRing("pictures/waiting-ring", 512 * scale, 16 * scale);
        var image = ground.Put<Picture>("Target", picture => picture.KeepsAspect = true);
        image.Rect.Pin(new(0.5f), default, new Vector2(506, 414) * scale);
        var back = root.PutBackButton();
        return root.Add<NavigationScreenZorvPreLoadingScreen>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.ZorvPreLoadingScreen, "zorv_preloading");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            screen.DefaultTransitionInType = TransitionConfigType.ZorvPreLoadingScreenIn;
            screen.DefaultTransitionOutType = TransitionConfigType.ZorvPreLoadingScreenBack;
            (screen.TargetZorvImage, screen.WaitLeft) = (image, left);
            screen.WaitingTimeInSeconds = 0.03f; // a short wait is enough: the set itself opens in less than a second
            back.TemplateClick = screen.Return;
        });

        Shape PutCircle(string name, float size, Color color)
        {
            var made = root.Put<Shape>(name, shape => (shape.Corners, shape.Tint) = (Corners.Pill, color));
            made.Rect.Pin(new(0.5f), default, new(size * scale));
            return made;
        }
    }
}
