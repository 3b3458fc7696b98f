using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace Engine.Media;

public enum VideoError { None, Load, Decode }

/// <summary>
/// Plays a video into a texture, from a file or an address. If it cannot be decoded, a still picture is shown for the length of a short
/// clip, and all events are raised.
/// </summary>
public sealed class VideoPlayer : Component
{
    private enum State { Stopped, Paused, Playing }

    private const double LongestWait = 0.3;

    /// <summary>How far the sound may be from the picture when a video begins anew, in seconds.</summary>
    private const double LargestShift = 0.15;

    [Designed] private string source = "";
    [Designed] private float volume = 1;
    [Designed] private bool isMuted;

    private State state;
    private Voice? voice;

    /// <summary>What is being loaded or shown. Whatever still comes for an earlier one is no longer wanted.</summary>
    private Showing? showing;

    /// <summary>Raised when the video is ready to play and its first picture is in the texture.</summary>
    public event Action<VideoPlayer>? Prepared;
    public event Action<VideoPlayer>? FirstFrameShown;

    /// <summary>Raised for each new picture in the texture; only while <see cref="ReportsFrames"/> is on.</summary>
    public event Action<VideoPlayer>? FrameShown;
    public event Action<VideoPlayer>? SeekDone;

    /// <summary>Raised at the end of the video, even if it loops.</summary>
    public event Action<VideoPlayer>? EndReached;
    public event Action<VideoPlayer>? Finished;
    public event Action<VideoPlayer>? Stalled;
    public event Action<VideoPlayer>? Resumed;
    public event Action<VideoPlayer, VideoError, string>? Failed;

    /// <summary>The path of a file, or a web address. Setting another one stops the present video.</summary>
    public string Source
    {
        get => source;
        set
        {
            Stop();
            source = value;
        }
    }

    /// <summary>The HTTP headers that are sent to a web address.</summary>
    public List<(string Name, string Value)> Headers { get; } = [];

    [field: Designed] public bool Loops { get; set; }
    public bool ReportsFrames { get; set; }

    public float Volume { get => volume; set => Set(ref volume, Math.Clamp(value, 0, 1)); }
    public bool IsMuted { get => isMuted; set => Set(ref isMuted, value); }

    public bool IsPrepared => showing is { IsPrepared: true };
    public bool IsPlaying => state == State.Playing;
    public bool IsPaused => state == State.Paused;

    public Texture? Texture { get; private set; }
    public IReadOnlyList<MediaTrack> Tracks => showing?.File?.Tracks ?? [];

    /// <summary>The audio track; by default the first one.</summary>
    public MediaTrack? AudioTrack
    {
        get => showing?.AudioTrack;
        set
        {
            if (showing is { File: { } file } film && film.AudioTrack != value) TakeSound(film, file, value).Unawaited();
        }
    }

    /// <summary>The subtitle track; null until one is chosen. Its texts appear in <see cref="Subtitle"/>.</summary>
    public MediaTrack? TextTrack
    {
        get => showing?.TextTrack;
        set
        {
            if (showing is { File: { } file } film && film.TextTrack != value) TakeSubtitles(film, file, value).Unawaited();
        }
    }

    /// <summary>The current text of the subtitle track; empty if there is none.</summary>
    public string Subtitle => Array.Find(showing?.Subtitles ?? [], one => one.From <= Time && Time < one.Until).Text ?? "";

    public long FrameCount => showing?.File?.FrameCount ?? 0;
    public double FrameRate => showing?.File?.FrameRate ?? 0;

    /// <summary>The length in seconds.</summary>
    public double Length => showing?.Length ?? 0;
    public double Time => showing?.Time ?? 0;

    /// <summary>The number of the frame that is shown. Setting it seeks to that frame, and an event reports when it is shown.</summary>
    public long Frame
    {
        get => showing?.Frame ?? 0;
        set
        {
            if (showing is not { File: { } file } film) return;
            film.IsSeeking = true;
            film.GoTo(Math.Clamp(value, 0, file.FrameCount - 1));
        }
    }

    public void Prepare()
    {
        if (showing is null) Prepare(showing = new()).Unawaited();
    }

    /// <summary>Starts the video, or resumes it after a pause; prepares it first if necessary.</summary>
    public void Play()
    {
        if (IsPrepared && Time >= Length) Frame = 0;
        state = State.Playing;
        if (IsPrepared) SoundFromHere();
        else Prepare();
    }

    public void Pause()
    {
        if (state != State.Playing) return;
        state = State.Paused;
        Silence();
    }

    /// <summary>Stops the video and frees its resources; the last picture stays in the texture.</summary>
    public void Stop()
    {
        state = State.Stopped;
        Silence();
        showing?.Dispose();
        showing = null;
    }

    protected override void Disabled() => Stop();

    protected override void Destroyed() => Texture?.Dispose();

    protected override void EachFrame()
    {
        if (showing is not { IsPrepared: true } film) return;
        var moves = state == State.Playing && !film.IsSeeking;
        if (moves && !film.IsStalled) film.Time += Clock.RealDelta;
        if (moves || film.IsSeeking) ShowDue(film);
        if (!moves || film != showing) return; // a listener has stopped the video
        if (Loops) film.PrepareNextRound();
        if (film.Time >= film.Length) End(film);
    }

    private async Task Prepare(Showing film)
    {
        var (error, text) = await film.Load(source, Headers);
        if (film != showing)
        {
            film.Dispose(); // its file may have come just now
            return;
        }
        if (film.File is not { } file)
        {
            Fail(error, text);
            return;
        }
        await TakeSound(film, file, Array.Find(file.Tracks, track => track.Kind == TrackKind.Audio));
        if (film != showing) return;
        if (Texture is null || Texture.Width != file.Width || Texture.Height != file.Height)
        {
            Texture?.Dispose();
            Texture = new(file.Width, file.Height) { Name = Path.GetFileName(source) };
        }
        film.GoTo(film.Frame);
        while (film == showing && !ShowNewest(film) && film.IsLate) await Frames.Next();
        if (film == showing) await Texture.Bring();
        if (film != showing) return;
        film.IsPrepared = true;
        Tell(Prepared);
        SoundFromHere();
    }

    private void ShowDue(Showing film)
    {
        ShowNewest(film);
        if (film != showing) return;
        if (film.IsLate)
        {
            film.Waited += Clock.RealDelta;
            if (film.Waited <= LongestWait || film.IsStalled) return;
            film.IsStalled = true;
            Silence();
            Tell(Stalled);
            return;
        }
        film.Waited = 0;
        if (film.IsSeeking)
        {
            film.IsSeeking = false;
            SoundFromHere();
            Tell(SeekDone);
        }
        if (!film.IsStalled || film != showing) return;
        film.IsStalled = false;
        SoundFromHere();
        Tell(Resumed);
    }

    private bool ShowNewest(Showing film)
    {
        if (!film.DrawNewest(Texture!)) return false;
        if (!film.HasPicture)
        {
            film.HasPicture = true;
            Tell(FirstFrameShown);
        }
        if (ReportsFrames) Tell(FrameShown);
        return true;
    }

    private async Task TakeSound(Showing film, VideoFile file, MediaTrack? track)
    {
        film.AudioTrack = track;
        Sound? sound = null;
        if (track is not null)
            using (RealWork.Begin()) sound = await Task.Run(() => VideoProgram.ReadSound(file.Path, track));
        if (film != showing || film.AudioTrack != track) return;
        film.Sound = sound;
        SoundFromHere();
    }

    private static async Task TakeSubtitles(Showing film, VideoFile file, MediaTrack? track)
    {
        film.TextTrack = track;
        Subtitle[] texts = [];
        if (track is not null)
            using (RealWork.Begin()) texts = await Task.Run(() => Subtitles.Read(file.Path, track));
        if (film.TextTrack == track) film.Subtitles = texts;
    }

    private void End(Showing film)
    {
        if (Loops)
        {
            var over = film.Time % film.Length;
            film.GoTo(0);
            film.Time = over; // else the sound, which loops by itself, would run further ahead with each round
            if (!IsSoundAtStart()) SoundFromHere();
            Tell(EndReached);
            return;
        }
        film.Time = film.Length;
        state = State.Stopped;
        Silence();
        Tell(EndReached);
        Tell(Finished);
    }

    private void SoundFromHere()
    {
        Silence();
        if (showing is not { IsPrepared: true, Sound: { } sound } || state != State.Playing) return;
        // A sound as long as its film loops by itself: a new start would be heard as a gap.
        var loops = Loops && Math.Abs(sound.Length - Length) < 0.01;
        voice = new(sound, loops) { Volume = isMuted ? 0 : volume, At = Time * sound.Rate };
        Speaker.Add(voice);
    }

    private bool IsSoundAtStart()
    {
        if (voice is not { Loops: true } || showing?.Sound is not { } sound) return false;
        var at = voice.At / sound.Rate;
        return Math.Min(at, sound.Length - at) < LargestShift;
    }

    private void Silence()
    {
        if (voice is not null) Speaker.Remove(voice);
        voice = null;
    }

    private void Fail(VideoError error, string text)
    {
        Stop();
        if (Failed is { } listeners)
            foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(() => listener(this, error, text), this);
    }

    private void Tell(Action<VideoPlayer>? listeners) => listeners.Call(this, this);

    protected override void SettingChanged()
    {
        if (voice is not null) voice.Volume = isMuted ? 0 : volume;
    }
}
