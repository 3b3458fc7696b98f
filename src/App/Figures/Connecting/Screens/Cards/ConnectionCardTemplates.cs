using System.Numerics;
using App.Figures.Pictures;
using App.UI;
using App.UI.Buttons;
using App.UI.Decorations;
using App.UI.Texts;
using App.UI.Tweeners;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using UiTools.TweenSequencer;
using UiTools.TweenSequencer.TweenActions;

namespace App.Figures.Connecting.Screens.Cards;

[Template]
internal static class DeviceConnectionCardTemplate
{
    internal static DeviceConnectionCardView Make() =>
        ConnectionCard.Make<DeviceConnectionCardView>("ConnectionCard", FigureIcons.Connect, static (_, _) => { });
}

[Template]
internal static class DeviceFriendConnectionCardTemplate
{
    /// <summary>The friend is behind the figure, to the right, as a silhouette until it is known.</summary>
    internal static DeviceFriendConnectionCardView Make() =>
        ConnectionCard.Make<DeviceFriendConnectionCardView>("FriendConnectionCard", FigureIcons.Friends, static (card, frame) =>
        {
            const float besides = 0.143f;
            var size = ConnectionCard.FigureSize * 0.74f; // the widest figure still fits into the frame
            var shade = card.shade = frame.Object.Put<Picture>("Shade", picture =>
            {
                picture.Tint = ColorLibrary.Purple.WithOpacity(0.2f);
                picture.CatchesTouches = false;
            });
            var friend = frame.Object.Put<Picture>("Friend", picture =>
            {
                picture.Tint = ColorLibrary.White.WithOpacity(0);
                picture.CatchesTouches = false;
            });
            foreach (var picture in (Picture[])[shade, friend])
            {
                picture.Rect.Pin(new(0.5f, 0), new(ConnectionCard.FigureSize * besides, ConnectionCard.FigureSize * 0.12f), new(size));
                picture.Object.ChildIndex = 0;
            }
            foreach (var part in (Place[])[card.figureImageSelector.Place, frame.Object.Child("Figure shadow")!.Place])
                part.LocalPosition -= Vector3.UnitX * ConnectionCard.FigureSize * besides;
            card.friendImageSelector = friend.Object.Add<FigureImageSelector>();
            card.switchIconsAnimationController = card.Object.Add<TweenAnimationController>(controller =>
            {
                controller.Loops = 1;
                controller.OnEnable = TweenAnimationController.PlayAction.None;
                controller.OnDisable = TweenAnimationController.StopAction.None;
                controller.Parts =
                [
                    new GraphicFadeTweenAction { Target = shade, EndValue = 0, Duration = 0.2f },
                    new GraphicFadeTweenAction { Target = friend, EndValue = 1, Duration = 0.3f },
                ];
            });
        });
}

/// <summary>
/// The common parts of both cards: a figure, its sign and name, its connection state, and a bar that looks like a button.
/// </summary>
internal static class ConnectionCard
{
    public static Vector2 Size => Device.IsTablet ? new(264, 480) : new(168, 284);
    public static float FigureSize => Device.IsTablet ? 224 : 132;

    private static readonly Measures tablet = new(Inset: 16, Picture: 264, Name: 320, NameSize: 28, Sign: 48, Text: 363, TextSize: 20,
        Bar: 394, Corner: 24),
        phone = new(Inset: 10, Picture: 148, Name: 178, NameSize: 18, Sign: 30, Text: 202, TextSize: 14, Bar: 218, Corner: 16);

    /// <summary>Distances from the card's upper edge: of the picture's lower edge, and of the middles of the lines below.</summary>
    private readonly record struct Measures(float Inset, float Picture, float Name, float NameSize, float Sign, float Text, float TextSize,
        float Bar, float Corner);

    public static T Make<T>(string name, string icon, Action<T, Shape> complete) where T : DeviceConnectionCardView, new()
    {
        var at = Device.IsTablet ? tablet : phone;
        var root = SceneObject.NewUi(name);
        root.Add<SizeHints>(hints => (hints.MinWidth, hints.Width, hints.Height) = (Size.X, Size.X, Size.Y));
        root.Rect.ExtraSize = Size;
        var place = new SceneObject("Place", root);
        place.Rect.Fill();
        root.Add<RowFollower>(follower => follower.Moved = place.Rect);
        var body = new SceneObject("Body", place);
        body.Rect.Fill();
        var group = body.Add<UiGroup>();
        var (shadow, flatShadow) = (PutShadow("ShadowReady", 6), PutShadow("ShadowConnected", 3));
        var background = body.Put<Shape>("Background", shape => shape.Corners = at.Corner);
        background.Rect.Fill();

        var frame = body.Put<Shape>("Frame", shape => shape.Corners = at.Corner * 2 / 3);
        frame.Rect.Pin(new(0.5f, 1), new(0, -at.Inset), new(Size.X - 2 * at.Inset, at.Picture));
        frame.Object.Add<Mask>();
        var figure = FigureImageSelector.Put(frame, "Figure", FigureSize, above: FigureSize * 0.05f);
        figure.Ground = frame;
        var ring = body.Put<Shape>("ProfileFrame", shape =>
        {
            shape.Corners = at.Corner * 2 / 3;
            shape.Tint = ColorLibrary.Transparent;
            shape.Ring = -4;
            shape.RingColor = ColorLibrary.Green;
            shape.CatchesTouches = false;
        });
        ring.Rect.Pin(new(0.5f, 1), new(0, -at.Inset), new(Size.X - 2 * at.Inset, at.Picture));
        ring.Object.Active = false;

        var line = body.Put<Row>("Name", row => (row.Spacing, row.Align) = (at.Sign / 5, Align.Middle)).Object;
        line.Rect.Pin(new(0.5f, 1), new(0, at.Sign / 2 - at.Name), new(Size.X - at.Inset, at.Sign));
        var sign = FigureCustomIcon.Put(line, at.Sign);
        sign.Object.Add<SizeHints>(hints => (hints.MinWidth, hints.Width, hints.Height) = (at.Sign, at.Sign, at.Sign));
        var title = line.PutLabel("Title", "", at.NameSize, 700);
        (title.Wraps, title.Stand) = (false, TextStand.Capitals);
        var text = body.PutText("Text", "", at.TextSize);
        text.Align = TextAlign.Centre;
        text.Wraps = false;
        text.SmallestSize = 11;
        text.Stand = TextStand.Capitals;
        text.Rect.Pin(new(0.5f, 1), new(0, at.TextSize * 0.7f - at.Text), new(Size.X - 2 * at.Inset, at.TextSize * 1.4f));

        var state = new SceneObject("Status", body);
        state.Rect.Pin(new(0.5f, 1), new(0, -at.Bar), new(Size.X - 2 * at.Inset, Device.IsTablet ? 56 : 44));
        var ready = PutBar("Ready", state);
        var content = new SceneObject("Content", ready.Object);
        content.Rect.Fill();
        content.Put<LineIcon>("Icon", drawn => (drawn.Path, drawn.CatchesTouches) = (icon, false)).Rect.Pin(new(0.5f), default, new(32));
        var connecting = PutBar("Connecting", state);
        connecting.Tint = ColorLibrary.PaleBlue;
        var dots = connecting.Object.PutDots("Dots", 32, 700);
        (dots.Dots.Tint, dots.Dots.Stand) = (ColorLibrary.DarkBlue, TextStand.Middle);
        dots.Rect.Pin(new(0.5f), new(0, 6), new(dots.Get<SizeHints>()!.Width, 44));
        var connected = state.Put<Shape>("Connected", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Green));
        connected.Rect.Pin(new(0.5f), default, new(state.Rect.Height));
        connected.Object.Put<LineIcon>("Check", check =>
        {
            check.Path = LineIcon.Check;
            check.Tint = ColorLibrary.White;
        }).Rect.Pin(new(0.5f), default, new(32));
        var status = state.Add<DeviceConnectionStatusIndicator>(marks =>
        {
            marks.ready = ready.Object;
            marks.connecting = connecting.Object;
            marks.connected = connected.Object;
        });

        var button = root.Add<Button>(button => (button.Face, button.Content, button.Look) = (ready, content, ButtonLook.Second));
        root.Add<ButtonAudio>().Type = ButtonAudio.AudioType.ConnectButton;
        var slide = body.Add<LocalPositionTweener>(tweener =>
        {
            tweener.UseAnchoredPosition = true;
            tweener.OutPosition = new(0, -40);
            tweener.InDuration = MotionStyle.Slide;
        });
        root.Add<DeviceConnectionCardAnimation>(animation =>
        {
            animation.deviceConnectionCardGroup = group;
            animation.deviceConnectionCardTweener = slide;
        });
        return root.Add<T>(card =>
        {
            card.background = background;
            card.shadowReady = shadow;
            card.shadowConnected = flatShadow;
            card.profileFrame = ring.Object;
            card.titleTMP = title;
            card.text = text.Get<Localize>()!;
            card.figureImageSelector = figure;
            card.figureCustomIcon = sign;
            (card.deviceConnectionStatusIndicator, card.button) = (status, button);
            complete(card, frame);
        });

        SceneObject PutShadow(string label, float lower)
        {
            var shape = body.Put<Shape>(label, shape =>
            {
                shape.Corners = at.Corner;
                shape.Tint = ColorLibrary.Shadow;
                shape.CatchesTouches = false;
            });
            shape.Rect.Fill(0, -lower, 0, lower);
            return shape.Object;
        }

        static Shape PutBar(string label, SceneObject place)
        {
            var bar = place.Put<Shape>(label, shape => shape.Corners = Device.IsTablet ? 20 : 16);
            bar.Rect.Fill();
            return bar;
        }
    }
}
