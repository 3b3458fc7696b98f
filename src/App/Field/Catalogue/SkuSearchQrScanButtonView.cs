using App.UI.Buttons;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.Field.Catalogue;

/// <summary>Opens the code scanner; a scan line moves over its icon.</summary>
public sealed class SkuSearchQrScanButtonView : Component
{
    private const double QrScanAnimationDelay = 1, Fade = 0.2, SecondsPerScan = 1;
    private const int NumberOfScans = 2;

    [field: Designed] public Shape ScanningLine { get; set; } = null!;

    /// <summary>How far the scan line moves up and down from the middle.</summary>
    [field: Designed] public float ScanLineReach { get; set; } = 14;

    public void AnimateQrScanLine()
    {
        ScanningLine.Rect.Position2 = new(0, ScanLineReach);
        var sequence = new Sequence().AppendInterval(QrScanAnimationDelay).Append(ScanningLine.FadeTo(1, Fade));
        for (var i = 0; i < NumberOfScans; i++)
            sequence.Append(ScanningLine.Rect.SlideTo(new(0, -ScanLineReach), SecondsPerScan / 2))
                .Append(ScanningLine.Rect.SlideTo(new(0, ScanLineReach), SecondsPerScan / 2));
        sequence.Append(ScanningLine.FadeTo(0, Fade)).On(this);
    }
}

[Template]
internal static class SkuSearchQrScanButtonTemplate
{
    internal static SkuSearchQrScanButtonView Make()
    {
        var button = SceneObject.NewUi("Made").PutRoundButton("QrScan", "", ButtonLook.Main);
        var size = Device.IsTablet ? 64 : 42;
        (button.Rect.ExtraSize, button.Face!.Corners) = (new(size, size - Button.Lip), Device.IsTablet ? 18 : 14);
        button.Content!.DeleteChildren();
        var icon = button.Content!.Put<Picture>("Icon", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("icons/qr-code");
            picture.Tint = ColorLibrary.AlmostBlack;
            picture.KeepsAspect = true;
        });
        (icon.Object.GetOrAdd<SizeHints>().Width, icon.Object.GetOrAdd<SizeHints>().Height) = (size * 0.6f, size * 0.6f);
        button.Content!.Get<Row>()!.Padding = 0;
        var line = icon.Object.Put<Shape>("Line", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Red.WithOpacity(0)));
        line.Rect.Pin(new(0.5f), default, new(size * 0.66f, 4));
        button.Object.Add<ButtonAudio>();
        button.Object.MoveUnder(null);
        return button.Object.Add<SkuSearchQrScanButtonView>(view => (view.ScanningLine, view.ScanLineReach) = (line, size * 0.22f));
    }
}
