using System.Numerics;
using App.Field.Training.Lessons;
using App.Figures.Pictures;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Tweeners;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Scanning;

/// <summary>Explains how to unbox a set that has been built: by scanning its tag with a figure.</summary>
public sealed class NavigationScreenScanTagToUnlock : NavigationScreenGeneric<ScreenParameterTrainingGroup>
{
    private ContentIndex contents = null!;
    private ScreenParameterTrainingGroup? parameters;

    [field: Designed] public SkuUnlockBubble Bubble { get; set; } = null!;

    public void InjectDependencies(ContentIndex contents) => this.contents = contents;

    public override void OnTransitionInStart()
    {
        if (parameters?.ContentId.GetMoskContentData(contents) is { } set)
            Bubble.SetImages(set.ContentIdentifier, set.IsStarterCourse, set.WaveNumber);
    }

    public override void Return() =>
        NavigationController.RequestChangeScreen(parameters is null ? UiScreenType.FieldUi : UiScreenType.TrainingGroup,
            TransitionConfigType.SlideOutToBottom, TransitionConfigType.None, parameters);

    protected override void SetSpecificParameters(ScreenParameterTrainingGroup? parameters) =>
        this.parameters = parameters ?? this.parameters;
}

[Template("Screens/ScanTagToUnlock", Label = NavigationView.ScreenTemplateLabel)]
internal static class ScanTagToUnlockTemplate
{
    private const float Way = 0.5f;

    private static float Scale => Device.IsTablet ? 1 : 0.5f;

    /// <summary>The figure moves to the tag from the right, and back.</summary>
    private static readonly StateTable scans = new StateTable()
        .State("Away", new Clip("Away", 0.01f).Pose(static (root, _) => Stand(root, 1)))
        .State("Comes", new Clip("Comes", Way).Curve(new(new CurveKey(0, 1), new(Way, 0)), Stand))
        .State("Goes", new Clip("Goes", Way).Curve(new(new CurveKey(0, 0), new(Way, 1)), Stand))
        .Go(null, "Comes", Condition.Trigger("In")).Go(null, "Goes", Condition.Trigger("Out"));

    internal static NavigationScreenScanTagToUnlock Make()
    {
        var root = ScreenBuilding.New("ScanTagToUnlock", "hills");
        var bubble = root.Put<Shape>("Bubble", shape => (shape.Corners, shape.Shadow, shape.CatchesTouches) = (40 * Scale, 6, false));
        bubble.Rect.Pin(new(0.5f), new(0, Device.IsTablet ? 24 : 26), new Vector2(560, 440) * Scale);
        var glass = new SceneObject("Glass", bubble.Object);
        glass.Rect.Fill(24 * Scale, 24 * Scale, 24 * Scale, 24 * Scale);
        glass.Add<Mask>();
        var inside = new Vector2(512, 392) * Scale;
        var band = new SceneObject("Band", glass);
        band.Rect.Pin(new(0.5f), default, inside with { X = 2 * inside.X });
        // The lesson's picture has a ground of its own, and round corners as on its button.
        var frame = band.Put<Shape>("Frame", shape => (shape.Corners, shape.CatchesTouches) = (20, false));
        var lesson = ExerciseButtonConfig.Size;
        frame.Rect.Pin(new(0.25f, 0.5f), default, new Vector2(lesson.X / lesson.Y, 1) * inside.Y * 0.85f);
        frame.Rect.Pivot = new(0.5f);
        frame.Object.Add<Mask>().ShowsPicture = false;
        var character = frame.Object.Put<Picture>("Character", picture => picture.CatchesTouches = false);
        character.Rect.Fill();
        var (box, set) = (Put("Box"), Put("Set"));
        var tweener = band.Add<PivotTweener>(made =>
        {
            made.InPivot = new(0.75f, 0.5f);
            made.OutPivot = new(0.25f, 0.5f);
            made.InDuration = 0.6f;
        });
        var unlock = bubble.Object.Add<SkuUnlockBubble>(made =>
        {
            made.UnlockCharacter = character;
            made.Box = box;
            made.UnboxedSet = set;
            made.PivotTweener = tweener;
        });

        var hand = new SceneObject("Hand", root);
        hand.Rect.Fill();
        var figure = hand.Put<Picture>("Figure", picture => (picture.KeepsAspect, picture.CatchesTouches) = (true, false));
        figure.Rect.Pin(new(0.5f), default, new(280 * Scale));
        var animator = hand.Add<StateAnimator>(made => made.Table = scans);
        root.Add<ScanToUnlockAnimationController>(made =>
        {
            made.Animator = animator;
            made.FigureImageSelector = figure.Object.Add<FigureImageSelector>();
            made.HandWithFigure = figure.Rect;
            made.SkuUnlockBubble = unlock;
        });
        PutSentence(root);
        var back = root.PutBackButton();
        return root.Add<NavigationScreenScanTagToUnlock>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.ScanTagToUnlock, "scan_tag_to_unlock");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.Bubble = unlock;
            back.TemplateClick = screen.Return;
        });

        Picture Put(string name)
        {
            var picture = band.Put<Picture>(name, made => (made.KeepsAspect, made.CatchesTouches) = (true, false));
            picture.Rect.Pin(new(0.75f, 0.5f), default, inside * 0.85f);
            picture.Rect.Pivot = new(0.5f);
            return picture;
        }
    }

    private static void Stand(SceneObject root, float away)
    {
        var figure = root.Child("Figure")!.Rect;
        figure.Position2 = new((300 + away * 700) * Scale, Device.IsTablet ? -150 : -48);
    }

    /// <summary>A sentence with the tag's icon in its middle.</summary>
    private static void PutSentence(SceneObject root)
    {
        var (size, height) = Device.IsTablet ? (28, 72) : (16, 44);
        var card = root.Put<Shape>("Sentence", shape =>
        {
            shape.Corners = Corners.Pill;
            shape.Shadow = 4;
            shape.CatchesTouches = false;
        }).Object;
        card.Rect.Pin(new(0.5f, 0), new(0, ScreenBuilding.Edge), new(0, height));
        card.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (Padding.Sides(height / 2), 8, Align.Middle));
        card.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        var first = PutPart("First");
        card.Put<Picture>("Mark", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("icons/connect");
            picture.Tint = ColorLibrary.Blue;
        }).Object
            .Add<SizeHints>(hints => (hints.Width, hints.Height) = (height / 2, height / 2));
        var second = PutPart("Second");
        card.Add<ScanToAddNotification>(one => (one.FirstLabel, one.SecondLabel) = (first, second));

        Label PutPart(string name)
        {
            var label = card.PutLabel(name, "", size, 700);
            (label.Wraps, label.Stand, label.Tint) = (false, TextStand.Capitals, ColorLibrary.AlmostBlack);
            return label;
        }
    }
}
