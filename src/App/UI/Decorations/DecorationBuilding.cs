using System.Numerics;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using UiTools.TweenSequencer;
using UiTools.TweenSequencer.TweenActions;

namespace App.UI.Decorations;

/// <summary>Puts finished decorations under an object.</summary>
public static class DecorationBuilding
{
    private const int SprinkleCount = 14;
    private static readonly Color[] colors = [ColorLibrary.Yellow, ColorLibrary.TovanBlue, ColorLibrary.Red, ColorLibrary.Green,
        ColorLibrary.Orange, ColorLibrary.Purple, ColorLibrary.White];

    /// <summary>Sprinkles that fly from behind <paramref name="zoomObject"/>, up to <paramref name="reach"/> from its middle.</summary>
    public static BurstAnimation PutBurst(this SceneObject parent, string name, UiRect zoomObject, float reach) => Lifecycle.Build(() =>
    {
        var burst = new SceneObject(name, parent);
        burst.ChildIndex = zoomObject.Object.ChildIndex;
        return burst.Add<BurstAnimation>(animation =>
        {
            animation.ZoomObject = zoomObject;
            animation.SprinklesAnimation = burst.PutSprinkles("Sprinkles", reach);
        });
    });

    public static SprinklesAnimation PutSprinkles(this SceneObject parent, string name, float reach) => Lifecycle.Build(() =>
    {
        var all = new SceneObject(name, parent);
        return all.Add<SprinklesAnimation>(animation =>
        {
            for (var i = 0; i < SprinkleCount; i++) animation.Sprinkles.Add(PutSprinkle(all, i, reach));
        });
    });

    /// <summary>A cogwheel in the given colour.</summary>
    public static CogwheelAnimation PutCogwheel(this SceneObject parent, string name, Color tint) => Lifecycle.Build(() =>
    {
        var wheel = parent.Put<Picture>(name, picture => (picture.Sprite, picture.Tint) = (Packaged.Load<Sprite>("icons/gear"), tint));
        return wheel.Object.Add<CogwheelAnimation>(animation => animation.GearIcon = wheel.Rect);
    });

    /// <summary>A ring with a rotating segment, shown while something loads.</summary>
    public static SceneObject PutWaitingRing(this SceneObject parent, string name, float size, Color tint) => Lifecycle.Build(() =>
    {
        var ring = parent.Put<LineIcon>(name, icon =>
        {
            icon.Path = "M24 5 A19 19 0 1 1 23.9 5 Z";
            icon.Width = 6;
            icon.Size = size;
            icon.Tint = tint.WithOpacity(0.2f);
        });
        ring.Rect.ExtraSize = new(size);
        var piece = ring.Object.Put<LineIcon>("Piece", icon => (icon.Path, icon.Width, icon.Tint) = ("M24 5 A19 19 0 0 1 43 24", 6, tint));
        piece.Rect.Fill();
        ring.Object.Add<CogwheelAnimation>(animation => (animation.GearIcon, animation.Duration) = (piece.Rect, 0.005f));
        return ring.Object;
    });

    /// <summary>
    /// A swirl about a point of the parent. Its arms are half of <paramref name="size"/> long and stand still until they are started.
    /// </summary>
    public static Swirl PutSwirl(this SceneObject parent, Vector2 middle, float size)
    {
        var swirl = Templates.Copy<Swirl>(parent);
        swirl.Rect.Pin(middle, default, new(size));
        swirl.Rect.Pivot = new(0.5f);
        swirl.SetActiveAnimation(animationOn: false);
        return swirl;
    }

    /// <summary>Animated dots that follow a text and grow to the right.</summary>
    public static DotsAnimation PutDots(this SceneObject parent, string name, float size, int weight = 500) => Lifecycle.Build(() =>
    {
        var label = parent.PutLabel(name, "", size, weight);
        label.Wraps = false;
        label.Object.Add<SizeHints>(hints => hints.Width = label.PreferredSize("...").X);
        return label.Object.Add<DotsAnimation>(animation => animation.Dots = label);
    });

    private static SprinkleAnimation PutSprinkle(SceneObject parent, int index, float reach)
    {
        var sprinkle = new SceneObject($"Sprinkle {index}", parent);
        sprinkle.Place.LocalAngles = new(0, 0, 360f * index / SprinkleCount);
        var anchor = new SceneObject("Anchor", sprinkle);
        // Streaks and balls alternate; the balls fly less far.
        var isBall = index % 2 == 1;
        var image = anchor.Put<Shape>("Image", shape => (shape.Corners, shape.Tint) = (Corners.Pill, colors[index % colors.Length]));
        image.Rect.ExtraSize = isBall ? new(reach * 0.09f) : new(reach * 0.17f, reach * 0.065f);
        var distance = reach * (isBall ? 0.78f : 0.92f);
        var controller = sprinkle.Add<TweenAnimationController>(controller =>
        {
            (controller.Loops, controller.OnEnable) = (1, TweenAnimationController.PlayAction.None);
            controller.Parts =
            [
                new TransformLocalMoveXTweenAction { Target = anchor.Place, EndValue = distance, Duration = 0.7f, Ease = Ease.OutCubic },
                new TweenSequencePart
                {
                    Operation = ABaseTweenSequencePart.AdditionOperation.Join,
                    Action = new GraphicFadeTweenAction
                    {
                        Target = image,
                        EndValue = 0,
                        Delay = 0.35f,
                        Duration = 0.35f,
                        Ease = Ease.InQuad,
                    },
                },
            ];
        });
        return sprinkle.Add<SprinkleAnimation>(animation =>
            (animation.SprinkleTweenAnimationController, animation.Anchor, animation.Image) = (controller, anchor.Rect, image));
    }
}
