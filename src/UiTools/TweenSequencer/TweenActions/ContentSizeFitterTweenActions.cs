using System.Numerics;
using Engine.Motion;
using UiTools.Layout;

namespace UiTools.TweenSequencer.TweenActions;

// The end values are fractions of the way from a panel's base size to the size of its contents.

public sealed class ContentSizeFitterSizeXTweenAction : ATweenAction<ContentSizeFitterTweenable>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(ContentSizeFitterTweenable target) =>
        To(() => target.WidthLerp, part => target.WidthLerp = part, EndValue, Snapping);
}

public sealed class ContentSizeFitterSizeYTweenAction : ATweenAction<ContentSizeFitterTweenable>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(ContentSizeFitterTweenable target) =>
        To(() => target.HeightLerp, part => target.HeightLerp = part, EndValue, Snapping);
}

public sealed class ContentSizeFitterSizeTweenAction : ATweenAction<ContentSizeFitterTweenable>
{
    public Vector2 EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(ContentSizeFitterTweenable target) => To(
        () => new Vector2(target.WidthLerp, target.HeightLerp), parts =>
        {
            target.WidthLerp = parts.X;
            target.HeightLerp = parts.Y;
        }, EndValue, Snapping);
}
