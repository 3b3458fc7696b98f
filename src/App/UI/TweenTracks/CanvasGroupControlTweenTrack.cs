using System.Numerics;
using Engine.Layout;

namespace App.UI.TweenTracks;

public sealed class CanvasGroupControlTweenClip : TweenClip
{
    public bool UseInitialAlphaAsStart { get; init; }
    public float StartAlpha { get; init; }
    public float EndAlpha { get; init; }
}

/// <summary>Fades a group; the group can be used only while it is almost opaque.</summary>
public sealed class CanvasGroupControlTweenTrack(string name) : TweenTrack<CanvasGroupControlTweenClip, UiGroup>(name)
{
    private const float UsableFrom = 0.95f;

    protected override TweenBehaviour Prepare(CanvasGroupControlTweenClip clip, UiGroup binding) =>
        new(new(clip.UseInitialAlphaAsStart ? binding.Opacity : clip.StartAlpha), new(clip.EndAlpha), clip.TweenConfig);

    protected override Vector4 Read(UiGroup binding) => new(binding.Opacity);

    protected override void Write(UiGroup binding, Vector4 value)
    {
        binding.Opacity = value.X;
        binding.Usable = value.X >= UsableFrom;
    }
}
