using System.Numerics;
using App.UI;
using App.UI.Buttons;
using App.UI.Tweeners;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using UiTools.TweenSequencer;
using UiTools.TweenSequencer.TweenActions;
using static UiTools.TweenSequencer.ABaseTweenSequencePart.AdditionOperation;

namespace App.Field.Training;

/// <summary>Template of the button with the progress ring.</summary>
[Template]
internal static class TrainingProgressButton
{
    private const float Size = 184, RingSize = 172, RingWidth = 16, FaceSize = 120, Sink = 4;
    private const int TrailCount = 10;

    private static TrainingProgressButtonController Make()
    {
        var made = SceneObject.NewUi(nameof(TrainingProgressButton));
        made.Rect.ExtraSize = new(Size);
        var trails = new SceneObject("Trails", made);
        var body = PutCircle(made, "Body", Size, Color.White);
        body.Shadow = 6;

        var left = body.Object.PutProgressRing("pictures/progress-ring", RingSize, RingWidth);

        var lip = PutCircle(body.Object, "Lip", FaceSize, ColorLibrary.YellowLip);
        lip.Rect.Position2 = new(0, -3);
        var face = PutCircle(body.Object, "Face", FaceSize, ColorLibrary.Yellow);
        face.Rect.Position2 = new(0, 3);
        var play = PutIcon("Play", LineIcon.Play, ColorLibrary.AlmostBlack);
        var check = PutIcon("Check", LineIcon.Check, Color.White);
        check.Rect.LocalScale = Vector3.Zero;
        var info = face.Object.PutLabel("Info", "", 28, 700);
        (info.Wraps, info.Align, info.SmallestSize) = (false, TextAlign.Centre, 16);
        info.Rect.Pin(new(0.5f), new(0, -18), new(FaceSize - 24, 36));

        var press = made.Add<ButtonAnimation>(press => press.AnimationGroups =
            [new(face.Object, Curve.Smooth(from: face.Rect.LocalPosition.Y, to: face.Rect.LocalPosition.Y - Sink),
                Curve.Line(from: 1, to: 1))]);
        var button = made.Add<Button>();
        made.Add<ButtonAudio>();
        var controller = made.Add<TrainingProgressButtonController>();
        controller.Button = button;
        controller.ButtonAnimation = press;
        controller.ProgressImage = left;
        controller.InfoText = info;
        controller.LocalPositionTweener = made.Add<LocalPositionTweener>();
        controller.TrailsController = trails.Add<TrailsController>();
        for (var i = 0; i < TrailCount; i++) controller.TrailsController.Trails.Add(PutTrail(trails, 360f / TrailCount * i));

        controller.SetCheckedAnimation = Animation("Checked", 1, Tint(face, ColorLibrary.Green), Tint(lip, ColorLibrary.DarkGreen),
            Tint(info, Color.White),
            Scale(play, 0, MotionStyle.PopOut, Ease.InQuad), Scale(check, 1, MotionStyle.PopIn, MotionStyle.PopInEase));
        controller.SetDefaultAnimation = Animation("Default", 1, Tint(face, ColorLibrary.Yellow), Tint(lip, ColorLibrary.YellowLip),
            Tint(info, ColorLibrary.AlmostBlack),
            Scale(check, 0, MotionStyle.PopOut, Ease.InQuad), Scale(play, 1, MotionStyle.PopIn, MotionStyle.PopInEase));
        controller.OnDownAnimation = Animation("Down", 2, Scale(body, 0.97f, MotionStyle.Press, Ease.OutQuad));
        controller.ScaleAnimation = Animation("Pulse", -1, Scale(face, 1.05f, 0.6, Ease.InOutSine));
        return controller;

        LineIcon PutIcon(string name, string path, Color color)
        {
            var icon = face.Object.Put<LineIcon>(name, icon => (icon.Path, icon.Tint) = (path, color));
            icon.Rect.Pin(new(0.5f), new(0, 26), new(40));
            return icon;
        }

        TweenAnimationController Animation(string name, int loops, params List<ABaseTweenSequencePart> parts) =>
            made.Put<TweenAnimationController>(name, animation =>
            {
                animation.Parts = parts;
                animation.Loops = loops;
                animation.LoopType = LoopKind.Yoyo;
                animation.OnEnable = TweenAnimationController.PlayAction.None;
            });
    }

    private static Shape PutCircle(SceneObject parent, string name, float size, Color color)
    {
        var circle = parent.Put<Shape>(name, shape => (shape.Corners, shape.Tint) = (Corners.Pill, color));
        circle.Rect.Pin(new(0.5f), Vector2.Zero, new(size));
        return circle;
    }

    /// <summary>A spark that flies out from behind the button, along a line turned by the given angle from the top.</summary>
    private static Trail PutTrail(SceneObject parent, float angle)
    {
        var line = new SceneObject("Trail", parent);
        line.Place.LocalRotation = Turn.FromAngles(0, 0, angle);
        var spark = line.Put<Shape>("Spark", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Yellow));
        spark.Rect.Pin(new(0.5f), Vector2.Zero, new(8, 28));
        return line.Add<Trail>(trail =>
        {
            trail.TrailAnimation = Animation("Out", new TransformLocalMoveYTweenAction
            {
                Target = spark.Place,
                EndValue = Size / 2 + 48,
                Duration = 0.5f,
                Ease = MotionStyle.SlideEase,
            },
                With(new GraphicFadeTweenAction { Target = spark, EndValue = 0, Duration = 0.5f, Ease = Ease.InQuad }));
            trail.ResetAnimation = Animation("Back",
                new TransformLocalMoveYTweenAction { Target = spark.Place, EndValue = 0, Duration = 0 },
                With(new GraphicFadeTweenAction { Target = spark, EndValue = 1, Duration = 0 }));
        });

        TweenAnimationController Animation(string name, params List<ABaseTweenSequencePart> parts) =>
            line.Put<TweenAnimationController>(name, animation => (animation.Parts, animation.Loops, animation.OnEnable) =
                (parts, 1, TweenAnimationController.PlayAction.None));
    }

    private static TweenSequencePart Tint(Element target, Color color) =>
        With(new GraphicColorTweenAction { Target = target, EndColor = color, Duration = MotionStyle.PopIn });

    private static TweenSequencePart Scale(Element target, float size, double seconds, Ease ease) =>
        With(new TransformScaleTweenAction { Target = target.Place, EndValue = new(size), Duration = (float)seconds, Ease = ease });

    private static TweenSequencePart With(ATweenAction action) => new() { Action = action, Operation = Join };
}
