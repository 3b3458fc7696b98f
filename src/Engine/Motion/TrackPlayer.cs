using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace Engine.Motion;

/// <summary>A clip on a track, with its time. Where clips overlap, they are blended by their weights.</summary>
public class TrackClip
{
    public double Start { get; init; }
    public double Length { get; init; }

    /// <summary>The clip's weight over its time, from 0 to 1; if null, the weight is always 1.</summary>
    public Curve? Weight { get; init; }

    public double End => Start + Length;
}

/// <summary>One clip that is running at a moment: the time within it, and its weight.</summary>
public readonly record struct TrackInput(TrackClip Clip, double Time, float Weight);

/// <summary>One track of a timeline. Subclasses decide how overlapping clips are blended on the object bound to the track's name.</summary>
public abstract class Track(string name)
{
    public string Name { get; } = name;
    public List<TrackClip> Clips { get; } = [];

    /// <summary>Called before the first frame is shown.</summary>
    protected internal virtual void Begin(object? bound) { }

    /// <summary>
    /// Called in each frame with the timeline's time and the clips that are running, in their order; also if there are none.
    /// </summary>
    protected internal abstract void Show(object? bound, double time, ReadOnlySpan<TrackInput> running);

    protected internal virtual void End(object? bound) { }
}

/// <summary>Tracks that are played together.</summary>
public sealed class Timeline(params ReadOnlySpan<Track> tracks)
{
    public IReadOnlyList<Track> Tracks { get; } = tracks.ToArray();

    public double Length => Tracks.SelectMany(track => track.Clips).Select(clip => clip.End).DefaultIfEmpty().Max();
}

/// <summary>Plays a timeline. Each track is bound to an object by name; a track without a binding has no effect.</summary>
public sealed class TrackPlayer : Component
{
    private readonly Dictionary<string, object> bindings = [];
    private TrackInput[] running = new TrackInput[4];
    private IDisposable? motion;
    private bool isOpen; // whether Begin of the tracks has been called, but not yet End

    [Designed] private Timeline? timeline;

    public Timeline? Timeline
    {
        get => timeline;
        set
        {
            Stop();
            timeline = value;
        }
    }

    public event Action<TrackPlayer>? Stopped;

    public bool IsPlaying { get; private set; }
    public double Time { get; private set; }

    public void Bind(string track, object? thing)
    {
        if (thing is null) bindings.Remove(track);
        else bindings[track] = thing;
    }

    /// <summary>Plays the timeline from the start; its first frame is shown at once.</summary>
    public void Play()
    {
        if (timeline is null) return;
        Time = 0;
        if (!IsPlaying)
        {
            IsPlaying = true;
            motion = Loop.Every(Phase.Motion, Advance);
        }
        Open();
        Show();
    }

    /// <summary>Jumps to a time. A playing timeline continues from there, a paused one stays there.</summary>
    public void GoTo(double time)
    {
        if (timeline is null) return;
        if (!isOpen) Open();
        Time = Math.Clamp(time, 0, timeline.Length);
        Show();
    }

    public void Stop()
    {
        if (!isOpen) return;
        isOpen = false;
        foreach (var track in timeline!.Tracks) Guard.Run(track.End, Bound(track), this);
        if (!IsPlaying) return;
        IsPlaying = false;
        motion?.Dispose();
        Stopped.Call(this, this);
    }

    protected override void Disabled() => Stop();

    private void Open()
    {
        isOpen = true;
        foreach (var track in timeline!.Tracks) Guard.Run(track.Begin, Bound(track), this);
    }

    private void Advance()
    {
        Time = Math.Min(Time + Clock.Delta, timeline!.Length);
        Show();
        if (Time >= timeline.Length) Stop();
    }

    private void Show()
    {
        foreach (var track in timeline!.Tracks)
        {
            var count = 0;
            foreach (var clip in track.Clips)
            {
                // A clip also covers the moment at which it ends, unless another one begins there.
                if (Time < clip.Start || Time > clip.End || Time == clip.End && Time < timeline.Length && clip.Length > 0) continue;
                if (count == running.Length) Array.Resize(ref running, count * 2);
                var at = Time - clip.Start;
                running[count++] = new(clip, at, clip.Weight?.At((float)at) ?? 1);
            }
            try { track.Show(Bound(track), Time, running.AsSpan(0, count)); }
            catch (Exception error) { EngineLog.Error(error, this); }
        }
        Redraw.Ask();
    }

    private object? Bound(Track track) => bindings.GetValueOrDefault(track.Name);
}
