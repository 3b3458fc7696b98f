using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Maths;
using Engine.Objects;
using UiTools.Display;
using UiTools.Effects;
using UiTools.SafeZones;

namespace Gallery.UiTools;

/// <summary>A device with a notch at one end. The button avoids it, the coloured background does not.</summary>
public sealed class SafeZonesPage : GalleryPage
{
    private const float NotchWidth = 56;

    private SceneObject notch = null!, bar = null!;
    private Label margins = null!;
    private HSBEffect effect = null!;
    private float hue;

    public override string Title => "Safe zones around notches and rounded corners";

    public override IEnumerable<PageState> States =>
    [
        new("Notch left", () => Cut(Orientation.LandscapeLeft)), new("Notch right", () => Cut(Orientation.LandscapeRight)),
        new("No notch", () => Cut(null)), new("Other colours", () => effect.SetHSB(hue += 0.15f, 1, 1)),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Watch>();
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.TovanBlue);
        var zone = new SceneObject("Zone", root);
        zone.Rect.Fill();
        var ground = zone.Put<Shape>("Ground", shape => shape.Tint = ColorLibrary.PaleBlue);
        ground.Rect.Fill();
        effect = ground.Object.Add<HSBEffect>();

        var outer = zone.Add<SafeZonesSimpleComponent>(one => one.Settings = new()
        {
            ScreenLeftMinMargin = 24, ScreenTopMinMargin = 24, ScreenRightMinMargin = 24, ScreenBottomMinMargin = 24,
        });
        ground.Object.Add<SafeZoneLayoutComponent>(one =>
        {
            one.IgnoreRegionLeft = true;
            one.IgnoreRegionRight = true;
            one.IgnoreRegionTop = true;
            one.IgnoreRegionBottom = true;
        });

        var card = zone.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4));
        card.Rect.Fill(0, 80, 0, 80);
        margins = card.Object.PutLabel("Margins", "", 20, 700);
        (margins.Align, margins.Stand) = (TextAlign.Centre, TextStand.Middle);
        margins.Rect.Fill(16, 16, 16, 16);
        outer.Refreshed += applied => margins.Text = $"{applied}";
        zone.PutRoundButton("Back", LineIcon.Back).Rect.Pin(Vector2.UnitY, Vector2.Zero, new(Button.Height));
        zone.PutRoundButton("Close", LineIcon.Cross).Rect.Pin(Vector2.One, Vector2.Zero, new(Button.Height));

        notch = PutBlack(root, new(NotchWidth, 160));
        bar = PutBlack(root, new(240, 6));
        Cut(Orientation.LandscapeLeft);
        outer.Refresh();
    }

    private static SceneObject PutBlack(SceneObject root, Vector2 size)
    {
        var black = root.Put<Shape>("Black", shape => (shape.Corners, shape.Tint, shape.CatchesTouches) = (16, Color.Black, false));
        black.Rect.ExtraSize = size;
        return black.Object;
    }

    /// <summary>Places the notch, which is at the other end when the device is turned.</summary>
    private void Cut(Orientation? orientation)
    {
        notch.Active = bar.Active = orientation is not null;
        var left = orientation == Orientation.LandscapeLeft ? NotchWidth : 0;
        var right = orientation == Orientation.LandscapeRight ? NotchWidth : 0;
        var low = orientation is null ? 0 : 21;
        Device.SafeArea = (new Vector2(left, low) * Device.Density, Device.Pixels - new Vector2(left + right, low) * Device.Density);
        notch.Rect.Pin(new(right > 0 ? 1 : 0, 0.5f), new(right > 0 ? 12 : -12, 0), notch.Rect.ExtraSize);
        bar.Rect.Pin(new(0.5f, 0), new(0, 8), bar.Rect.ExtraSize);
        Device.Orientation = orientation ?? Orientation.Portrait;
    }

    /// <summary>Watches the display for changes, as the program does from its start.</summary>
    private sealed class Watch : Component
    {
        protected override void Created() => Own(InterfaceEvents.Start());

        protected override void Destroyed()
        {
            Device.SafeArea = (Vector2.Zero, Device.Pixels);
            Device.Orientation = Orientation.LandscapeLeft;
        }
    }
}
