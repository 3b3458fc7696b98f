using App.Figures.Pictures;
using App.UI.Decorations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using UiTools.TweenSequencer;
using UiTools.TweenSequencer.TweenActions;

namespace App.Figures.Connecting.Screens;

[Template("Screens/DevicePairing", Label = NavigationView.ScreenTemplateLabel)]
internal static class DevicePairingTemplate
{
    // The middle of the circles, relative to the middle of the screen; all sizes depend on the figure's size.
    private static float Size => Device.IsTablet ? 430 : 220;
    private static float Middle => Device.IsTablet ? -24 : -14;

    /// <summary>The horizontal offset of each of two figures, and their scale there.</summary>
    private static float Aside => Size * 0.46f;
    private const float Smaller = 0.82f;

    internal static NavigationScreenDevicePairingView Make()
    {
        var root = ScreenBuilding.New("DevicePairing", "");
        foreach (var radius in (float[])[1.1f, 0.86f, 0.63f])
        {
            var circle = root.Put<Shape>("Circle", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = ColorLibrary.White.WithOpacity(radius < 0.7f ? 0.5f : 0.28f);
                shape.CatchesTouches = false;
            });
            circle.Rect.Pin(new(0.5f), new(0, Middle), new(2 * radius * Size));
        }
        var (friend, figure) = (PutSlot(root, "Friend"), PutSlot(root, "Figure"));
        var title = root.PutTitle("");
        title.SmallestSize = 20;
        title.Rect.SetWidth(Device.Points.X - 4 * ScreenBuilding.Edge);
        var back = root.PutBackButton(LineIcon.Cross);
        var pending = PutPending(root);
        var burst = figure.Root.Object.PutBurst("Burst", figure.Root.Object.Child("Stand")!.Rect, Size * 0.7f);
        return root.Add<NavigationScreenDevicePairingView>(screen =>
        {
            screen.ScreenType = UiScreenType.DevicePairing;
            screen.ScreenDisplayLayer = UiScreenDisplayLayer.Overlay;
            screen.ScreenOverlayLayerPriority = 3;
            screen.DefaultTransitionInType = TransitionConfigType.PairingIn;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.backButton = back;
            screen.title = title;
            screen.figure = figure;
            screen.friend = friend;
            screen.pendingIndicator = pending;
            screen.burstAnimation = burst;
            screen.onFriendConnectingAnimator = PutAnimation("FriendConnecting", Aside * 1.25f, Smaller, 0.6f);
            screen.onFriendConnectedAnimator = PutAnimation("FriendConnected", Aside, 0.9f, 0.8f);
            screen.friendRewindAnimator = PutAnimation("FriendRewind", 0, 1, 0);
        });

        // The figure that was tapped moves to the left, its friend to the right.
        TweenAnimationController PutAnimation(string name, float aside, float scale, float seconds) =>
            root.Put<TweenAnimationController>(name, controller =>
            {
                controller.Loops = 1;
                controller.OnEnable = TweenAnimationController.PlayAction.None;
                controller.OnDisable = TweenAnimationController.StopAction.None;
                foreach (var (slot, side) in ((PairingSlot, int)[])[(figure, -1), (friend, 1)])
                {
                    controller.Parts.Add(Join(new RectTransformAnchorPosXTweenAction
                    {
                        Target = slot.Root,
                        EndValue = side * aside,
                        Duration = seconds,
                        Ease = Ease.OutBack,
                    }));
                    controller.Parts.Add(Join(new TransformScaleTweenAction
                    {
                        Target = slot.Root,
                        EndValue = new(scale),
                        Duration = seconds,
                        Ease = Ease.OutCubic,
                    }));
                }
            });

        static TweenSequencePart Join(ATweenAction action) =>
            new() { Operation = ABaseTweenSequencePart.AdditionOperation.Join, Action = action };
    }

    /// <summary>A figure with its sign below it.</summary>
    private static PairingSlot PutSlot(SceneObject root, string name)
    {
        var slot = new SceneObject(name, root);
        slot.Rect.Pin(new(0.5f), new(0, Middle), new(Size));
        // The figure shrinks together with its shadow.
        var stand = slot.Put<Shape>("Stand", shape => (shape.Tint, shape.CatchesTouches) = (ColorLibrary.Transparent, false));
        stand.Rect.Fill();
        var figure = FigureImageSelector.Put(stand, "Picture", Size, above: Size * 0.03f);
        var sign = FigureCustomIcon.Put(slot, Size * 0.185f);
        sign.Rect.Pin(new(0.5f, 0), new(0, -Size * 0.21f), new(Size * 0.185f));
        var display = figure.Object.Put<LineIcon>("Display", icon => (icon.Tint, icon.CatchesTouches) = (Color.Hex("7FE3FF"), false));
        display.Rect.Pin(new(0.5f, 0.279f), default, new(Size * 0.13f));
        display.Rect.Pivot = new(0.5f);
        return new(slot.Rect, figure, sign, display);
    }

    /// <summary>Three dots that light up one after the other.</summary>
    private static SceneObject PutPending(SceneObject root)
    {
        var size = Device.IsTablet ? 16 : 10;
        var line = new SceneObject("Pending", root);
        line.Rect.Pin(new(0.5f, 0), new(0, Device.IsTablet ? 32 : 10), new(6 * size, size));
        line.Add<TweenAnimationController>(controller =>
        {
            for (var i = 0; i < 3; i++)
            {
                var dot = line.Put<Shape>("Dot" + (i + 1), shape =>
                {
                    shape.Corners = Corners.Pill;
                    shape.Tint = ColorLibrary.White;
                    shape.CatchesTouches = false;
                });
                dot.Rect.Pin(new(i / 2f, 0.5f), default, new(size));
                controller.Parts.Add(new TweenSequencePart
                {
                    Operation = ABaseTweenSequencePart.AdditionOperation.Insert, InsertionPosition = i * 0.25f,
                    Action = new GraphicColorTweenAction { Target = dot, EndColor = ColorLibrary.Blue, Duration = 0.35f },
                });
                controller.Parts.Add(new TweenSequencePart
                {
                    Operation = ABaseTweenSequencePart.AdditionOperation.Insert, InsertionPosition = 0.4f + i * 0.25f,
                    Action = new GraphicColorTweenAction { Target = dot, EndColor = ColorLibrary.White, Duration = 0.5f },
                });
            }
        });
        return line;
    }
}
