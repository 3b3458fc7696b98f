using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Progress;

/// <summary>A progress bar with moving stripes, so that it never appears to stand still.</summary>
[Template]
public sealed class ProgressBar : Component
{
    private const float StripeWidth = 22, SecondsPerStripe = 2;

    private Tween? animationSequence;

    [field: Designed] public UiRect Frame { get; set; } = null!;

    /// <summary>The filled part. It slides in from the left, and is as wide as the frame.</summary>
    [field: Designed] public UiRect Progress { get; set; } = null!;

    /// <summary>Compensates the sliding of the filled part, so that the stripes stay in place.</summary>
    [field: Designed] public UiRect StripeContainer { get; set; } = null!;
    [field: Designed] public UiRect Stripes { get; set; } = null!;

    /// <summary>From 0 to 1.</summary>
    public void SetProgress(float progress)
    {
        var width = Frame.ExtraSize.X;
        Progress.SetWidth(width);
        Progress.LocalPosition = Progress.LocalPosition with { X = width * progress - width };
        if (!Near.Equal(StripeContainer.Position, Frame.Position)) StripeContainer.Position = Frame.Position;
    }

    public void StopAnimation() => animationSequence?.Kill();

    protected override void Enabled()
    {
        SetProgress(0);
        var start = Stripes.Position2.X;
        animationSequence = Tween.Over(SecondsPerStripe, part => Stripes.SetAnchoredXPosition(start + StripeWidth * part)).With(Ease.Linear)
            .Loop(-1).On(this)
            .WhenEnded(() => Stripes.SetAnchoredXPosition(start));
    }

    protected override void Disabled() => StopAnimation();

    private static ProgressBar Make()
    {
        const float width = 400, height = 16;
        var made = SceneObject.NewUi(nameof(ProgressBar));
        made.Rect.ExtraSize = new(width, height);
        made.Add<Shape>(shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Silver));
        made.Add<Mask>();
        var fill = made.Put<Shape>("Progress", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Progress));
        fill.Rect.ExtraSize = new(width, height);
        fill.Object.Add<Mask>();
        var container = new SceneObject("StripeContainer", fill.Object);
        container.Rect.ExtraSize = new(width, height);
        var stripes = container.Put<Picture>("Stripes", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("pictures/stripes");
            picture.Style = PictureStyle.Tiled;
            picture.Tint = Color.White.WithOpacity(0.25f);
        });
        stripes.Rect.Fill(-StripeWidth, 0, 0, 0);
        return made.Add<ProgressBar>(bar =>
        {
            bar.Frame = made.Rect;
            bar.Progress = fill.Rect;
            bar.StripeContainer = container.Rect;
            bar.Stripes = stripes.Rect;
        });
    }
}
