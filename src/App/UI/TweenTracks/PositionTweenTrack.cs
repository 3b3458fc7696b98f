using System.Numerics;

namespace App.UI.TweenTracks;

/// <summary>Positions are relative to the anchors, in multiples of the screen's size.</summary>
public sealed class PositionTweenClip : TweenClip
{
    /// <summary>Starts at the element's current position.</summary>
    public bool UseInitialPositionAsStart { get; init; }

    /// <summary>Keeps the element's x.</summary>
    public bool UseInitialX { get; init; }

    /// <summary>Keeps the element's y.</summary>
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
        // With one axis kept, the clip's own start and end apply to the other, even with UseInitialPositionAsStart.
        if (clip.UseInitialX) (start, end) = (clip.StartPosition with { X = now.X }, clip.EndPosition with { X = now.X });
        if (clip.UseInitialY) (start, end) = (clip.StartPosition with { Y = now.Y }, clip.EndPosition with { Y = now.Y });
        return new(new(start, 0, 0), new(end, 0, 0), clip.TweenConfig);
    }

    protected override Vector4 Read(TransformControlTarget binding) => new(binding.GetPosition(), 0, 0);
    protected override void Write(TransformControlTarget binding, Vector4 value) => binding.SetPosition(value.X, value.Y);
}
