using System.Numerics;
using Engine.Motion;

namespace App.UI.TweenTracks;

/// <summary>A section of a track in which a value goes from a start to an end.</summary>
public abstract class TweenClip : TrackClip
{
    /// <summary>If null, the value changes linearly.</summary>
    public TweenConfig? TweenConfig { get; init; }
}

/// <summary>A clip's start and end values in one run, which may depend on the state of the bound object at its beginning.</summary>
public readonly record struct TweenBehaviour(Vector4 Start, Vector4 End, TweenConfig? TweenConfig)
{
    public float EvaluateCurrentCurve(float time) => TweenConfig?.EvaluateCurrentCurve(time) ?? time;

    public Vector4 At(float time) => Start + (End - Start) * EvaluateCurrentCurve(time);
}

/// <summary>
/// Blends its clips into the object that is bound to the track's name. Where the clips' weights are below 1, the object's current value
/// makes up the rest; after the last clip the object keeps its end value.
/// </summary>
public abstract class TweenTrack<TClip, TBinding>(string name) : Track(name) where TClip : TweenClip where TBinding : class
{
    // Timelines are shared by all their players, which may run at the same time.
    private readonly Dictionary<object, TweenBehaviour[]> runs = [];

    protected abstract TweenBehaviour Prepare(TClip clip, TBinding binding);

    // Values of all types are passed as a vector of four numbers, some of which may be unused.
    protected abstract Vector4 Read(TBinding binding);
    protected abstract void Write(TBinding binding, Vector4 value);

    protected override void Begin(object? bound)
    {
        if (bound is TBinding binding) runs[bound] = [.. Clips.Select(clip => Prepare((TClip)clip, binding))];
    }

    protected override void End(object? bound)
    {
        if (bound is not null) runs.Remove(bound);
    }

    protected override void Show(object? bound, double time, ReadOnlySpan<TrackInput> running)
    {
        if (bound is not TBinding binding || !runs.TryGetValue(bound, out var behaviours)) return;
        var (blend, total) = (Vector4.Zero, 0f);
        Vector4? lastFinished = null;
        var allFinished = true;
        for (var i = 0; i < behaviours.Length; i++)
        {
            var clip = Clips[i];
            var part = clip.Length > 0 ? (float)Math.Clamp((time - clip.Start) / clip.Length, 0, 1) : time >= clip.Start ? 1 : 0;
            if (part >= 1) lastFinished = behaviours[i].At(1);
            else allFinished = false;
            if (running.IsEmpty || running[0].Clip != clip) continue;
            blend += behaviours[i].At(part) * running[0].Weight;
            total += running[0].Weight;
            running = running[1..];
        }
        Write(binding, allFinished && total <= 0 && lastFinished is { } end ? end : blend + Read(binding) * (1 - total));
    }
}
