using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.Figures.Connecting.Screens;

/// <summary>Explains how to wake, find and connect a figure.</summary>
public sealed class NavigationScreenDeviceRosterHelp : NavigationScreenGeneric<ScreenParameterDevicePairing>
{
    public override void Return() =>
        Return(TransitionConfigType.SlideOutToBottom, TransitionConfigType.Appear);
}

[Template("Screens/DeviceRosterHelp", Label = NavigationView.ScreenTemplateLabel)]
internal static class DeviceRosterHelpTemplate
{
    private static readonly (string Picture, string Term)[] steps =
        [("roster-help-wake", "MOSK_UI/Roster Help Wake"), ("roster-help-close", "MOSK_UI/Roster Help Close"),
            ("roster-help-tap", "MOSK_UI/Roster Help Tap")];

    internal static NavigationScreenDeviceRosterHelp Make()
    {
        var root = ScreenBuilding.New("DeviceRosterHelp", "");
        root.PutTitle("MOSK_UI/Roster Help Title");
        var edge = ScreenBuilding.Edge;
        var row = root.Put<Row>("Steps", row => (row.Spacing, row.StretchesWidth, row.StretchesHeight) = (edge, true, true));
        if (Device.IsTablet) row.Rect.Fill(edge, 100, edge, 132);
        else row.Rect.Fill(edge, edge, edge, 68);
        for (var i = 0; i < steps.Length; i++) PutStep(row.Object, i + 1, steps[i]);
        var back = root.PutBackButton();
        return root.Add<NavigationScreenDeviceRosterHelp>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.DeviceRosterHelp, "device_roster_help");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 3);
            screen.DefaultTransitionInType = TransitionConfigType.SlideInFromBottom;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            back.TemplateClick = screen.Return;
        });
    }

    private static void PutStep(SceneObject row, int number, (string Picture, string Term) step)
    {
        var (inset, below, size) = Device.IsTablet ? (16, 132, 24) : (10, 76, 15);
        var card = row.Put<Shape>("Step" + number, shape => (shape.Corners, shape.Shadow) = (Device.IsTablet ? 24 : 16, 4)).Object;
        var frame = card.Put<Shape>("Frame", shape => (shape.Corners, shape.Tint) = (Device.IsTablet ? 16 : 12, ColorLibrary.AlmostWhite));
        frame.Rect.Fill(inset, below, inset, inset);
        var picture = frame.Object.Put<Picture>("Picture", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/" + step.Picture);
            picture.KeepsAspect = true;
        });
        picture.Rect.Fill(inset / 2, inset / 2, inset / 2, inset / 2);
        var circle = card.Put<Shape>("Number", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Blue));
        circle.Rect.Pin(new(0, 1), new(inset / 2, -inset / 2), new(size * 2));
        var digit = circle.Object.PutLabel("Digit", $"{number}", size, 700);
        (digit.Tint, digit.Align, digit.Stand) = (ColorLibrary.White, TextAlign.Centre, TextStand.Capitals);
        digit.Rect.Fill();
        var text = card.PutText("Text", step.Term, size, 700);
        (text.Align, text.SmallestSize) = (TextAlign.Centre, 12);
        text.Rect.Fill(inset, inset / 2);
        (text.Rect.AnchorHigh, text.Rect.ExtraSize) = (System.Numerics.Vector2.UnitX, new(-2 * inset, below - inset));
        text.Rect.Position2 = new(0, below / 2f);
    }
}
