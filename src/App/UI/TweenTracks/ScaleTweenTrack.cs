using System.Numerics;

namespace App.UI.TweenTracks;

public sealed class ScaleTweenClip : TweenClip
{
    public Vector3 StartScale { get; init; } = Vector3.One;
    public Vector3 EndScale { get; init; } = Vector3.One;
}

public sealed class ScaleTweenTrack(string name) : TweenTrack<ScaleTweenClip, TransformControlTarget>(name)
{
    protected override TweenBehaviour Prepare(ScaleTweenClip clip, TransformControlTarget binding) =>
        new(new(clip.StartScale, 0), new(clip.EndScale, 0), clip.TweenConfig);

    protected override Vector4 Read(TransformControlTarget binding) => new(binding.GetScale(), 0);
    protected override void Write(TransformControlTarget binding, Vector4 value) => binding.SetScale(value.X, value.Y, value.Z);
}
