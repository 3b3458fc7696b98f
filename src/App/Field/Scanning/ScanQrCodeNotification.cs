using App.UI.Notifications;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.Field.Scanning;

/// <summary>A ring that turns while scanning for a code, and becomes a check mark when one is found.</summary>
[Template]
public sealed class ScanQrCodeNotification : Component
{
    private const double SpinningDuration = 0.75, TrailingSpinDuration = 1.1, EndDelay = 0.4, ScaleDownDuration = 1, ScaleUpDuration = 0.25;

    private Tween? spinningTween;

    [field: Designed] public Localize NotificationText { get; set; } = null!;
    [field: Designed] public Picture Spinner { get; set; } = null!;

    /// <summary>Masks the ring: only the covered part is visible.</summary>
    [field: Designed] public Picture SpinnerMask { get; set; } = null!;
    [field: Designed] public Picture CheckMark { get; set; } = null!;
    [field: Designed] public SceneObject SpinnerHolder { get; set; } = null!;
    [field: Designed] public SceneObject CheckmarkHolder { get; set; } = null!;

    public void ShowScanning()
    {
        if (spinningTween is { IsActive: true } && SpinnerHolder.Active) return;
        Stop(); // it still turns behind the check mark of the last code
        (Spinner.Filled, SpinnerMask.Filled, SpinnerMask.Rect.LocalScale) = (0, 1, System.Numerics.Vector3.One);
        (SpinnerHolder.Active, CheckmarkHolder.Active) = (true, false);
        SetText("MOSK_BI/Scan your QR code");
        spinningTween = new Sequence().AppendInterval(EndDelay)
            .Append(Tween.To(() => Spinner.Filled, value => Spinner.Filled = value, 1, SpinningDuration).With(Ease.InQuad))
            .Join(Tween.To(() => SpinnerMask.Filled, value => SpinnerMask.Filled = value, 0, TrailingSpinDuration).With(Ease.InQuart))
            .Loop(-1).On(this);
    }

    public void ShowDone()
    {
        CheckMark.Object.Active = true;
        CheckMark.Rect.LocalScale = default;
        new Sequence().Append(Scale(SpinnerMask.Rect, 0, ScaleDownDuration, Ease.InQuint))
            .AppendCall(() =>
            {
                (SpinnerHolder.Active, CheckmarkHolder.Active) = (false, true);
                SetText("MOSK_UI/Done");
            })
            .Append(Scale(CheckMark.Rect, 1, ScaleUpDuration, Ease.OutBack)).On(this);
    }

    public void Stop()
    {
        spinningTween?.Kill();
        spinningTween = null;
    }

    private void SetText(string term)
    {
        NotificationText.SetTerm(term);
        Rect.LayoutNow();
    }

    private static Tween Scale(UiRect rect, float end, double seconds, Ease ease) =>
        Tween.To(() => rect.LocalScale, value => rect.LocalScale = value, new(end, end, end), seconds).With(ease);

    private static ScanQrCodeNotification Make()
    {
        var banner = SceneObject.NewUi(nameof(ScanQrCodeNotification));
        banner.Add<Shape>(shape => (shape.Corners, shape.Tint) = (20, ColorLibrary.DarkBlue));
        var text = NotificationBanner.PutLine(banner, out var icon).PutBannerText("MOSK_BI/Scan your QR code");
        var (spinnerHolder, checkmarkHolder) = (new SceneObject("SpinnerHolder", icon), new SceneObject("CheckmarkHolder", icon));
        spinnerHolder.Rect.Fill();
        checkmarkHolder.Rect.Fill();
        var mask = PutRing(spinnerHolder, "SpinnerMask", FillFrom.RingCounterclockwise);
        mask.Object.Add<Mask>().ShowsPicture = false;
        var spinner = PutRing(mask.Object, "Spinner", FillFrom.RingClockwise);
        var checkMark = checkmarkHolder.PutIcon("check");
        return banner.Add<ScanQrCodeNotification>(notification =>
        {
            (notification.NotificationText, notification.CheckMark, notification.CheckmarkHolder) = (text, checkMark, checkmarkHolder);
            (notification.Spinner, notification.SpinnerMask, notification.SpinnerHolder) = (spinner, mask, spinnerHolder);
        });
    }

    private static Picture PutRing(SceneObject parent, string name, FillFrom from)
    {
        var ring = parent.PutIcon("ring");
        (ring.Object.Name, ring.Style, ring.FillFrom) = (name, PictureStyle.Filled, from);
        return ring;
    }
}
