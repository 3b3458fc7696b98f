using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace ServiceSdk.Windows;

/// <summary>Years side by side, the chosen one large in the middle. A tap on another one chooses it.</summary>
internal sealed class YearCarousel : Component, ITakesClicks
{
    private const int Labels = 9;

    private readonly List<Label> labels = [];
    private float shown;
    private Tween? motion;

    public int First { get; set; }
    public int Last { get; set; }

    /// <summary>Points from one year to the next.</summary>
    public float Step { get; set; } = 88;

    /// <summary>Font size of the middle year; the others are smaller.</summary>
    public float Size { get; set; } = 48;

    public event Action<int>? Chosen;

    private float MiddleWidth => Size * 2.8f;

    protected override void SizeChanged() => Show(shown);

    /// <summary>Scrolls to the year; with <paramref name="seconds"/> 0 at once.</summary>
    public void GoTo(int year, double seconds = 0.25)
    {
        motion?.Kill();
        if (seconds == 0) Show(year);
        else motion = Tween.To(() => shown, Show, year, seconds).InRealTime().On(this);
    }

    void ITakesClicks.Clicked(Pointer pointer)
    {
        var at = Rect.PointToLocal(new(pointer.Position, 0)).X;
        var middle = (int)MathF.Round(shown);
        Chosen?.Invoke(Enumerable.Range(middle - Labels / 2, Labels).MinBy(year => MathF.Abs(PlaceOf(year - shown) - at)));
    }

    protected override void Created()
    {
        Object.Add<Shape>(ground => ground.Tint = Color.Clear); // takes taps between the years
        Object.Add<Mask>();
        var middle = Object.Put<Shape>("Middle", shape => (shape.Corners, shape.Tint) = (20, Look.Now.Choice));
        (middle.Rect.AnchorLow, middle.Rect.AnchorHigh, middle.Rect.ExtraSize) = (new(0.5f, 0), new(0.5f, 1), new(MiddleWidth, 0));
        for (var i = 0; i < Labels; i++)
        {
            var label = Object.PutLabel($"Year{i}", "", Size, 700);
            (label.Align, label.Stand, label.Wraps) = (TextAlign.Centre, TextStand.Capitals, false);
            label.Rect.ExtraSize = new(MiddleWidth, Size * 1.5f);
            labels.Add(label);
        }
    }

    private void Show(float year)
    {
        shown = year;
        var nearest = (int)MathF.Round(year);
        for (var i = 0; i < Labels; i++)
        {
            // Each label keeps its year while that is in sight, and so its layout too.
            var (label, own) = (labels[i], nearest + Wrapped(i - nearest));
            var away = own - year;
            var near = Math.Clamp(1 - MathF.Abs(away), 0, 1);
            var at = PlaceOf(away);
            // Years fade out before the window's edge can cut them in half.
            var seen = Math.Clamp((Rect.Width / 2 - MathF.Abs(at)) / Size * 1.2f, 0, 1);
            var scale = 0.6f + 0.4f * near;
            label.Object.Active = own >= First && own <= Last;
            label.Text = $"{own}";
            label.Tint = Color.Blend(Look.Now.Faint, Look.Now.AccentLip, near).WithOpacity(seen);
            label.Rect.Position2 = new(at, 0);
            label.Rect.LocalScale = new Vector3(scale, scale, 1);
        }
    }

    /// <summary>Points from the middle, which needs more room than the other years.</summary>
    private float PlaceOf(float away) => away * Step + Math.Clamp(away, -1, 1) * (MiddleWidth * 0.72f - Step * 0.8f);

    private static int Wrapped(int offset)
    {
        var rest = ((offset % Labels) + Labels) % Labels;
        return rest > Labels / 2 ? rest - Labels : rest;
    }
}
