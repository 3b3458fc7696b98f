using System.Numerics;

namespace App.UI.TweenTracks;

/// <summary>Positions count from the anchors, in sizes of the whole screen.</summary>
public sealed class PositionTweenClip : TweenClip
{
    /// <summary>Begins where the element stands.</summary>
    public bool UseInitialPositionAsStart { get; init; }

    /// <summary>Leaves the element's x alone.</summary>
    public bool UseInitialX { get; init; }

    /// <summary>Leaves the element's y alone.</summary>
    public bool UseInitialY { get; init; }
    public Vector2 StartPosition { get; init; }
    public Vector2 EndPosition { get; init; }
}

public sealed class PositionTweenTrack(string name) : TweenTrack<PositionTweenClip, TransformControlTarget>(name)
{
    protected override TweenBehaviour Prepare(PositionTweenClip clip, TransformControlTarget binding)
    {
        var now = binding.GetPosition();
        var (start, end) = (clip.UseInitialPositionAsStart ? now : clip.StartPosition, clip.EndPosition);
        // Who keeps one axis sets both ends of the other.
        if (clip.UseInitialX) (start, end) = (clip.StartPosition with { X = now.X }, clip.EndPosition with { X = now.X });
        if (clip.UseInitialY) (start, end) = (clip.StartPosition with { Y = now.Y }, clip.EndPosition with { Y = now.Y });
        return new(new(start, 0, 0), new(end, 0, 0), clip.TweenConfig);
    }

    protected override Vector4 Read(TransformControlTarget binding) => new(binding.GetPosition(), 0, 0);
    protected override void Write(TransformControlTarget binding, Vector4 value) => binding.SetPosition(value.X, value.Y);
}
