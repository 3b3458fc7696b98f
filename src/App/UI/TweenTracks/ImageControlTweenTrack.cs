using System.Numerics;
using Engine.Layout;
using Engine.Maths;

namespace App.UI.TweenTracks;

public sealed class ImageControlTweenClip : TweenClip
{
    public enum ImageTweenMode
    {
        ColorAndAlpha,

        /// <summary>Changes only the opacity.</summary>
        Alpha,
    }

    public ImageTweenMode TweenMode { get; init; }
    public bool UseInitialColorAsStart { get; init; }
    public Color StartColor { get; init; }
    public Color EndColor { get; init; }
}

/// <summary>Tints an element, and switches it off while it is fully transparent.</summary>
public sealed class ImageControlTweenTrack(string name) : TweenTrack<ImageControlTweenClip, Element>(name)
{
    protected override TweenBehaviour Prepare(ImageControlTweenClip clip, Element binding)
    {
        var start = clip.UseInitialColorAsStart ? binding.Tint : clip.StartColor;
        var end = clip.TweenMode switch
        {
            ImageControlTweenClip.ImageTweenMode.ColorAndAlpha => clip.EndColor,
            ImageControlTweenClip.ImageTweenMode.Alpha => start.WithOpacity(clip.EndColor.A),
            _ => throw new ArgumentOutOfRangeException(nameof(clip), clip.TweenMode, null),
        };
        return new(start.AsVector, end.AsVector, clip.TweenConfig);
    }

    protected override Vector4 Read(Element binding) => binding.Tint.AsVector;

    protected override void Write(Element binding, Vector4 value)
    {
        binding.Tint = Color.From(value);
        binding.On = value.W > 0;
    }
}
