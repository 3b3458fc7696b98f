using Engine.Objects;
using Engine.Time;

namespace Engine.Motion;

/// <summary>A clip's place on a track. Where clips overlap, their weights fade into each other.</summary>
public class TrackClip
{
    public double Start { get; init; }
    public double Length { get; init; }

    /// <summary>Its weight over its time, from 0 to 1; without it the whole time 1.</summary>
    public Curve? Weight { get; init; }

    public double End => Start + Length;
}

/// <summary>What a track shows at one moment: a clip, how far it is, and how much it counts.</summary>
public readonly record struct TrackInput(TrackClip Clip, double Time, float Weight);

/// <summary>One row of a timeline. Its kind decides how its clips are blended into the thing bound to its name.</summary>
public abstract class Track(string name)
{
    public string Name { get; } = name;
    public List<TrackClip> Clips { get; } = [];

    /// <summary>Called when playing begins, before the first picture.</summary>
    protected internal virtual void Begin(object? bound) { }

    /// <summary>Called each frame with the clips that are running now; also with none.</summary>
    protected internal abstract void Show(object? bound, ReadOnlySpan<TrackInput> running);

    protected internal virtual void End(object? bound) { }
}

/// <summary>Rows that play together.</summary>
public sealed class Timeline(params ReadOnlySpan<Track> tracks)
{
    public IReadOnlyList<Track> Tracks { get; } = tracks.ToArray();

    public double Length => Tracks.SelectMany(track => track.Clips).Select(clip => clip.End).DefaultIfEmpty().Max();
}

/// <summary>Plays a timeline. Tracks find what they move by their name; one without a binding runs on for nothing.</summary>
public sealed class TrackPlayer : Component
{
    private readonly Dictionary<string, object> bindings = [];
    private TrackInput[] running = new TrackInput[4];
    private IDisposable? motion;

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

    /// <summary>Plays from the start; the first picture stands at once.</summary>
    public void Play()
    {
        if (timeline is null) return;
        Time = 0;
        if (!IsPlaying)
        {
            IsPlaying = true;
            motion = Loop.Every(Phase.Motion, Advance);
        }
        foreach (var track in timeline.Tracks) Guard.Run(track.Begin, Bound(track), this);
        Show();
    }

    public void Stop()
    {
        if (!IsPlaying) return;
        IsPlaying = false;
        motion?.Dispose();
        foreach (var track in timeline!.Tracks) Guard.Run(track.End, Bound(track), this);
        if (Stopped is { } listeners) Guard.Run(listeners, this, this);
    }

    protected override void Disabled() => Stop();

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
                // The last moment belongs to the clip that ends there, unless another begins.
                if (Time < clip.Start || Time > clip.End || Time == clip.End && Time < timeline.Length && clip.Length > 0) continue;
                if (count == running.Length) Array.Resize(ref running, count * 2);
                var at = Time - clip.Start;
                running[count++] = new(clip, at, clip.Weight?.At((float)at) ?? 1);
            }
            try { track.Show(Bound(track), running.AsSpan(0, count)); }
            catch (Exception error) { EngineLog.Error(error, this); }
        }
        Redraw.Ask();
    }

    private object? Bound(Track track) => bindings.GetValueOrDefault(track.Name);
}
