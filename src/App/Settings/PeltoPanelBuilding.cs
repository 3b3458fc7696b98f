using System.Numerics;
using App.Figures.Pictures;
using App.UI.Buttons;
using App.UI.Texts;
using App.UI.Tweeners;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.Settings;

/// <summary>Builds a figure's panel: its picture with the sign, its name, battery and volume, and one button.</summary>
internal static class PeltoPanelBuilding
{
    private const string Battery =
        "M11 13 H32 A5 5 0 0 1 37 18 V30 A5 5 0 0 1 32 35 H11 A5 5 0 0 1 6 30 V18 A5 5 0 0 1 11 13 Z M42 21 V27 M14 21 V27 M21.5 21 V27",
        Speaker = "M6 19 H14 L25 10 V38 L14 29 H6 Z M33 18 A9 9 0 0 1 33 30",
        Pencil = "M7 41 L9.5 31 L31.5 9 A5.2 5.2 0 0 1 39 16.5 L17 38.5 Z M27 13.5 L34.5 21";

    private static readonly Layout tablet = new(Corner: 24, Inset: 16, Picture: 392, Figure: 320, Sign: 80, Name: 446, NameSize: 40,
        Battery: 512, Volume: 580, Icon: 40, Line: 64, Knob: 40),
        phone = new(Corner: 16, Inset: 10, Picture: 152, Figure: 134, Sign: 44, Name: 180, NameSize: 20, Battery: 212, Volume: 250,
            Icon: 24, Line: 40, Knob: 30);

    /// <summary>
    /// Distances from the panel's upper edge; for lines, to their middle. <c>Line</c> is where a line starts, behind its icon.
    /// </summary>
    private readonly record struct Layout(float Corner, float Inset, float Picture, float Figure, float Sign, float Name, float NameSize,
        float Battery, float Volume, float Icon, float Line, float Knob);

    /// <param name="friend">The figure whose silhouette stands on the empty panel.</param>
    public static PeltoPanel Put(SceneObject root, string name, Vector2 size, string friend)
    {
        var at = Device.IsTablet ? tablet : phone;
        var buttonHeight = Device.IsTablet ? Button.Height : 42;
        var card = root.Put<Shape>(name, shape => (shape.Corners, shape.Shadow) = (at.Corner, 4)).Object;
        var (connected, free) = (PutFace("Connected"), PutFace("Free"));

        var frame = PutFrame(connected);
        var figure = FigureImageSelector.Put(frame, "Figure", at.Figure, above: at.Figure * 0.04f);
        figure.Ground = frame;
        var (change, sign) = PutSign(connected);
        var title = connected.PutLabel("Name", "", at.NameSize, 700);
        (title.Align, title.Wraps, title.Stand) = (TextAlign.Centre, false, TextStand.Capitals);
        Stand(title.Rect, at.Name, 0, size.X, at.NameSize * 1.4f);
        var disconnect = PutWide(connected, "Disconnect", "MOSK_SETTINGS/Disconnect", ButtonLook.Second, null);

        var empty = PutFrame(free);
        empty.Tint = Color.Hex("E3F2FB");
        var shade = empty.Object.Put<Picture>("Shade", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/silhouette-" + friend);
            picture.Tint = ColorLibrary.PaleBlue;
            picture.CatchesTouches = false;
        });
        shade.Rect.Pin(new(0.5f, 0), new(0, at.Figure * 0.04f), new(at.Figure));
        var connect = PutWide(free, "Connect", "MOSK_SETTINGS/Connect", ButtonLook.Main, FigureIcons.Connect);

        var controls = new SceneObject("Controls", card);
        controls.Rect.Fill();
        var group = controls.Add<UiGroup>();
        var inset = at.Inset * 1.5f;
        var (from, length) = (inset + at.Line - 8, size.X - 2 * inset - at.Line + 8);
        PutIcon("BatteryIcon", Battery, at.Battery);
        var percentage = controls.PutLabel("Percentage", "", Device.IsTablet ? 20 : 13, 700);
        (percentage.Align, percentage.Wraps, percentage.Stand) = (TextAlign.Right, false, TextStand.Capitals);
        Stand(percentage.Rect, at.Battery, size.X - inset - 60, 60, at.Icon);
        var track = controls.Put<Shape>("Battery", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Silver));
        Stand(track.Rect, at.Battery, from, length - (Device.IsTablet ? 56 : 38), at.Icon * 0.6f);
        track.Object.Add<Mask>();
        var level = track.Object.Put<Shape>("Level", shape => shape.Corners = Corners.Pill);
        level.Rect.Fill();
        PutIcon("VolumeIcon", Speaker, at.Volume);
        var volume = PutVolume(controls, at);
        Stand(volume.Rect, at.Volume, from, length, Device.IsTablet ? 56 : 40);

        return card.Add<PeltoPanel>(panel =>
        {
            (panel._connectedState, panel._disconnectedState, panel._controlContentsGroup) = (connected, free, group);
            panel.figureName = title;
            panel._percentageLabel = percentage;
            panel._batteryIndicator = level;
            panel._volumeSlider = volume;
            panel.contentChange = card.Add<ContentChange>();
            (panel.figureImageSelector, panel.figureCustomIcon) = (figure, sign);
            (panel.changeDeviceIconButton, panel.connectButton, panel.disconnectButton) = (change, connect, disconnect);
        });

        SceneObject PutFace(string label)
        {
            var face = new SceneObject(label, card);
            face.Rect.Fill();
            return face;
        }

        Shape PutFrame(SceneObject face)
        {
            var frame = face.Put<Shape>("Frame", shape => shape.Corners = at.Corner * 2 / 3);
            frame.Rect.Pin(new(0.5f, 1), new(0, -at.Inset), new(size.X - 2 * at.Inset, at.Picture));
            return frame;
        }

        Button PutWide(SceneObject face, string label, string term, ButtonLook look, string? icon)
        {
            var button = face.PutTextButton(label, term, look, icon);
            button.Rect.Pin(new(0.5f, 0), new(0, at.Inset * 1.5f + 2), new(size.X - 3 * at.Inset, buttonHeight));
            button.WidenTouch(button.Rect.ExtraSize);
            if (!Device.IsTablet) button.Label().Size = 18;
            return button;
        }

        void PutIcon(string label, string path, float middle) =>
            Stand(controls.Put<LineIcon>(label, icon =>
            {
                icon.Path = path;
                icon.Tint = ColorLibrary.AlmostBlack;
            }).Rect, middle, inset, at.Icon, at.Icon);

        static void Stand(UiRect rect, float middle, float left, float width, float height) =>
            rect.Pin(new(0, 1), new(left, height / 2 - middle), new(width, height));

        // The pencil shows that the sign can be changed. A figure without a sign has a white star until one is chosen.
        (Button, FigureCustomIcon) PutSign(SceneObject face)
        {
            var circle = face.Put<Shape>("ChangeIcon", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Lip = Button.Lip;
                shape.LipColor = ColorLibrary.WhiteLip;
            });
            circle.Rect.Pin(new(0, 1), new(at.Inset * 1.75f, -at.Inset * 1.75f), new(at.Sign));
            var content = new SceneObject("Content", circle.Object);
            content.Rect.Fill();
            var none = content.Put<Shape>("None", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = ColorLibrary.PaleBlue;
                shape.CatchesTouches = false;
            });
            none.Rect.Fill(at.Sign / 14, at.Sign / 14, at.Sign / 14, at.Sign / 14);
            none.Object.Put<Picture>("Star", picture =>
            {
                picture.Sprite = Packaged.Load<Sprite>("signs/star");
                picture.CatchesTouches = false;
            }).Rect.Pin(new(0.5f), default, new(at.Sign * 0.6f));
            var sign = FigureCustomIcon.Put(content, at.Sign);
            sign.Rect.Fill();
            var small = at.Sign * 0.45f;
            var pen = content.Put<Shape>("Pen", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Lip = 3;
                shape.LipColor = ColorLibrary.WhiteLip;
                shape.CatchesTouches = false;
            });
            pen.Rect.Pin(new(1, 0), new(small * 0.2f, -small * 0.1f), new(small));
            pen.Object.Put<LineIcon>("Pencil", icon =>
            {
                icon.Path = Pencil;
                icon.Tint = ColorLibrary.Blue;
                icon.Width = 5;
                icon.CatchesTouches = false;
            }).Rect.Pin(new(0.5f), default, new(small * 0.58f));
            var button = circle.Object.Add<Button>(button => (button.Face, button.Content) = (circle, content));
            button.WidenTouch(new(at.Sign));
            circle.Object.Add<ButtonAudio>();
            return (button, sign);
        }
    }

    /// <summary>A slider with five steps, each marked by a dot on the track.</summary>
    private static Slider PutVolume(SceneObject controls, Layout at)
    {
        const int last = 4;
        var slider = controls.PutSlider("Volume", 0, last);
        slider.WholeSteps = true;
        foreach (var line in (UiRect[])[slider.Object.Child("Track")!.Rect, slider.Fill!.Rect])
            line.ExtraSize = line.ExtraSize with { Y = at.Knob * 0.4f };
        slider.Knob!.Rect.ExtraSize = new(at.Knob);
        var dots = new SceneObject("Dots", slider.Object) { ChildIndex = slider.Knob.ChildIndex };
        dots.Rect.Fill(at.Knob / 2, 0, at.Knob / 2);
        for (var i = 0; i <= last; i++)
            dots.Put<Shape>("Dot", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = ColorLibrary.Grey.WithOpacity(0.8f);
                shape.CatchesTouches = false;
            }).Rect.Pin(new((float)i / last, 0.5f), default, new(6));
        return slider;
    }
}
