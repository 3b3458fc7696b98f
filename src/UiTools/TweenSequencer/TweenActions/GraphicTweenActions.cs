using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;

namespace UiTools.TweenSequencer.TweenActions;

public sealed class GraphicFadeTweenAction : ATweenAction<Element>
{
    public float EndValue { get; set; }

    protected override Tween GetTween(Element target) => target.FadeTo(EndValue, Duration);
}

public sealed class GraphicColorTweenAction : ATweenAction<Element>
{
    public Color EndColor { get; set; }

    protected override Tween GetTween(Element target) => target.TintTo(EndColor, Duration);
}

/// <summary>Several of these on one element are added up.</summary>
public sealed class GraphicBlendableColorTweenAction : ATweenAction<Element>
{
    public Color EndColor { get; set; }

    protected override Tween GetTween(Element target) =>
        Tween.By(() => target.Tint, color => target.Tint = color, () => EndColor, Duration);
}

public sealed class ImageFillAmountTweenAction : ATweenAction<Picture>
{
    public float EndValue { get; set; }

    protected override Tween GetTween(Picture target) => To(() => target.Filled, part => target.Filled = part, EndValue);
}

/// <summary>Animates through the colours of a gradient, starting from the picture's colour.</summary>
public sealed class ImageGradientColorTweenAction : ATweenAction<Picture>
{
    public Gradient Gradient { get; set; } = new();

    protected override Tween GetTween(Picture target)
    {
        var colors = new Sequence();
        for (var i = 0; i < Gradient.Keys.Count; i++)
        {
            var key = Gradient.Keys[i];
            // The last colour is reached at the end of the duration, wherever its key is.
            var end = i == Gradient.Keys.Count - 1 ? Duration : key.At * Duration;
            colors.Append(target.TintTo(key.Color, end - colors.Duration).With(Engine.Motion.Ease.Linear));
        }
        return colors;
    }
}
