using System.Numerics;
using App.Figures.Connecting;
using App.Figures.Pictures;
using App.UI.Decorations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Play.Levels;

[Template("Screens/LevelStartCue", Label = NavigationView.ScreenTemplateLabel)]
internal static class LevelStartCueTemplate
{
    internal static NavigationScreenLevelStartCue Make() =>
        StartCueBuilding.Make(UiScreenType.LevelStartCue, "level_start_cue", ColorLibrary.TovanBlue);
}

[Template("Screens/RaceStartCue", Label = NavigationView.ScreenTemplateLabel)]
internal static class RaceStartCueTemplate
{
    internal static NavigationScreenLevelStartCue Make()
    {
        var cue = StartCueBuilding.Make(UiScreenType.RaceStartCue, "race_start_cue", ColorLibrary.Green);
        var squares = cue.Object.Put<Picture>("Squares", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("level-checkers");
            picture.Style = PictureStyle.Tiled;
            picture.CatchesTouches = false;
        });
        squares.Rect.Fill();
        (squares.Tint, squares.Object.ChildIndex) = (ColorLibrary.White.WithOpacity(0.12f), 1);
        return cue;
    }
}

internal static class StartCueBuilding
{
    private const string PutDown = "PutDown";
    private const float RoundTrip = 2.4f;

    /// <summary>Positions and sizes as fractions of the screen's height.</summary>
    private const float HandAt = 0.425f;
    private static float FigureHeight => Device.IsTablet ? 0.475f : 0.42f;
    private static float FigureAt => Device.IsTablet ? 0.69f : 0.65f; // the text above the figure has a fixed size

    /// <summary>The figure is put down on the start, stays a moment, and is lifted again.</summary>
    private static readonly StateTable putsDown = new StateTable().State(PutDown, new Clip(PutDown, RoundTrip, loops: true)
        .Curve(new(new CurveKey(0, 0), new(0.9f, 1), new(1.5f, 1), new(RoundTrip, 0)), static (root, part) =>
        {
            var figure = root.Child("Figure")!;
            figure.Rect.Position2 = new(0, -part * root.Rect.Height * 0.26f);
            root.Child("Hand")!.Get<UiGroup>()!.Opacity = 1 - part;
        }));

    internal static NavigationScreenLevelStartCue Make(UiScreenType type, string analyticsEvent, Color ground)
    {
        var root = ScreenBuilding.New(type.ToString(), "");
        var background = root.Put<Shape>("Background", shape => shape.Tint = ground);
        background.Rect.Fill();
        var height = Device.Points.Y;
        var swirl = root.PutSwirl(new(0.5f, 0.5875f), Device.Points.X * 1.5f);
        foreach (var (radius, opacity) in ((float, float)[])[(1.3f, 0.08f), (1, 0.1f)])
        {
            var light = root.Put<Shape>("Light", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = ColorLibrary.White.WithOpacity(opacity);
                shape.CatchesTouches = false;
            });
            light.Rect.Pin(new(0.5f, 0.5875f), default, new(height * radius));
            light.Rect.Pivot = new(0.5f);
        }
        var start = root.Put<Picture>("Start", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("start-portal");
            picture.CatchesTouches = false;
        });
        start.Rect.Pin(new(0.5f, 0), default, new(height * 1.6f, height));

        var stage = new SceneObject("Stage", root);
        stage.Rect.Fill();
        var hand = new SceneObject("Hand", stage);
        hand.Rect.Pin(new(0.5f, HandAt), default, new(height * 0.12f));
        hand.Rect.Pivot = new(0.5f);
        hand.Add<UiGroup>();
        foreach (var (place, opacity) in ((float, float)[])[(0.75f, 0.6f), (0.33f, 1)])
        {
            var arrow = hand.Put<LineIcon>("Arrow", icon => (icon.Path, icon.Width, icon.CatchesTouches) = (LineIcon.Down, 7, false));
            arrow.Rect.Pin(new(0.5f, place), default, new(height * 0.16f));
            arrow.Rect.Pivot = new(0.5f);
            arrow.Object.Add<UiGroup>(group => group.Opacity = opacity);
        }
        var figure = stage.Put<Picture>("Figure", picture => (picture.KeepsAspect, picture.CatchesTouches) = (true, false));
        figure.Rect.Pin(new(0.5f, FigureAt), Vector2.Zero, new(height * FigureHeight));
        figure.Rect.Pivot = new(0.5f);
        var animator = stage.Add<StateAnimator>(made => (made.Table, made.Speed) = (putsDown, 0));
        var prompt = root.PutTitle("MOSK_PLAY/Put Figure On Portal");
        prompt.Tint = ColorLibrary.InkOn(ground);
        var back = root.PutBackButton();
        return root.Add<NavigationScreenLevelStartCue>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (type, analyticsEvent);
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 3);
            screen.Background = background;
            screen.DefaultBackgroundColor = ground;
            screen.Swirl = swirl;
            screen.Prompt = prompt.Object;
            screen.BackButton = back;
            screen.HandImagesContainer = hand;
            screen.DefaultHandColor = ColorLibrary.White;
            screen.HandAnimationRoot = animator;
            screen.HandAnimationName = PutDown;
            screen.FigureImageSelector = figure.Object.Add<FigureImageSelector>();
            screen.AutoConnectManager = root.Add<AutoConnectManager>();
        });
    }
}
