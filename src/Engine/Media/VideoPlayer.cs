using System.Runtime.InteropServices;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;
using Engine.Web;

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

    [Designed] private string source = "";
    [Designed] private float volume = 1;
    [Designed] private bool isMuted;

    private VideoFile? file;
    private VideoDecoder? decoder;

    /// <summary>Decodes the next round of a video that loops: its first pictures would come late if that began with the round.</summary>
    private VideoDecoder? nextRound;
    private Sound? sound;
    private Subtitle[] subtitles = [];
    private MediaTrack? audioTrack, textTrack;
    private Voice? voice;
    private WebCall? fetching;
    private string? fetched;
    private State state;
    private double time, waited;
    private bool isSeeking, isStalled, hasShown;
    private int run;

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

    public bool IsPrepared { get; private set; }
    public bool IsPlaying => state == State.Playing;
    public bool IsPaused => state == State.Paused;

    public Texture? Texture { get; private set; }
    public IReadOnlyList<MediaTrack> Tracks => file?.Tracks ?? [];

    /// <summary>The audio track; by default the first one.</summary>
    public MediaTrack? AudioTrack
    {
        get => audioTrack;
        set
        {
            if (audioTrack == value) return;
            audioTrack = value;
            ReadSoundLater(run).Unawaited();
        }
    }

    /// <summary>The subtitle track; null until one is chosen. Its texts appear in <see cref="Subtitle"/>.</summary>
    public MediaTrack? TextTrack
    {
        get => textTrack;
        set
        {
            if (textTrack == value) return;
            textTrack = value;
            ReadSubtitlesLater(run).Unawaited();
        }
    }

    /// <summary>The current text of the subtitle track; empty if there is none.</summary>
    public string Subtitle => Array.Find(subtitles, one => one.From <= time && time < one.Until).Text ?? "";

    public long FrameCount => file?.FrameCount ?? 0;
    public double FrameRate => file?.FrameRate ?? 0;

    /// <summary>The length in seconds.</summary>
    public double Length => file is null ? 0 : file.FrameCount / file.FrameRate;
    public double Time => time;

    /// <summary>The number of the frame that is shown. Setting it seeks to that frame, and an event reports when it is shown.</summary>
    public long Frame
    {
        get => file is null ? 0 : Math.Min((long)(time * file.FrameRate + 1e-6), file.FrameCount - 1);
        set
        {
            if (file is null) return;
            value = Math.Clamp(value, 0, file.FrameCount - 1);
            time = value / file.FrameRate;
            isSeeking = true;
            Decode(value);
        }
    }

    public void Prepare()
    {
        if (!IsPrepared) PrepareLater(++run).Unawaited();
    }

    /// <summary>Starts the video, or resumes it after a pause; prepares it first if necessary.</summary>
    public void Play()
    {
        if (IsPrepared && time >= Length) Frame = 0;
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
        run++;
        fetching?.Abort();
        Silence();
        decoder?.Dispose();
        nextRound?.Dispose();
        (decoder, nextRound) = (null, null);
        file = null;
        sound = null;
        state = State.Stopped;
        time = 0;
        (audioTrack, textTrack, subtitles) = (null, null, []);
        IsPrepared = false;
        isSeeking = false;
        isStalled = false;
        hasShown = false;
        waited = 0;
        if (fetched is not null) File.Delete(fetched);
        fetched = null;
    }

    protected override void Disabled() => Stop();

    protected override void Destroyed() => Texture?.Dispose();

    protected override void EachFrame()
    {
        if (file is null || !IsPrepared) return;
        var moves = state == State.Playing && !isSeeking;
        if (moves && !isStalled) time += Clock.RealDelta;
        if (moves || isSeeking) ShowDue();
        if (file is null) return; // a listener has stopped the video
        if (moves && Loops && file.FrameCount > 1 && decoder is { IsDone: true }) nextRound ??= new(file, 0);
        if (moves && Frame == file.FrameCount - 1 && time >= Length) End();
    }

    private async Task PrepareLater(int mine)
    {
        var path = source;
        if (path.Contains("://", StringComparison.Ordinal))
        {
            var call = fetching = WebCall.Get(path);
            call.Headers.AddRange(Headers);
            call.IntoFile = path = Path.Combine(Folders.Passing, $"video-{Guid.NewGuid():N}");
            await call.Send();
            if (mine != run) File.Delete(path);
            else if (call.Result != WebResult.Success) Fail(VideoError.Load, call.Error);
            else fetched = path;
        }
        else if (!File.Exists(path)) Fail(VideoError.Load, $"There is no file {path}.");
        if (mine != run) return;

        VideoFile? read;
        using (RealWork.Begin()) read = await Task.Run(() => VideoFile.Read(path));
        if (mine != run) return;
        if (read is null)
        {
            Fail(VideoError.Decode, "The file holds no video.");
            return;
        }
        file = read;
        audioTrack = Array.Find(read.Tracks, track => track.Kind == TrackKind.Audio);
        await ReadSoundLater(mine);
        if (mine != run) return;
        if (Texture is null || Texture.Width != read.Width || Texture.Height != read.Height)
        {
            Texture?.Dispose();
            Texture = new(read.Width, read.Height) { Name = Path.GetFileName(source) };
        }
        if (read.IsStill)
        {
            hasShown = true;
            Tell(FirstFrameShown);
        }
        else
        {
            Decode(0);
            while (mine == run && !ShowNewest() && !decoder!.IsOver) await Frames.Next();
            if (mine != run) return;
        }
        IsPrepared = true;
        Tell(Prepared);
        if (state == State.Playing) SoundFromHere();
    }

    private void ShowDue()
    {
        if (!file!.IsStill)
        {
            ShowNewest();
            if (decoder is null) return;
            if (decoder.Next <= Frame && !decoder.IsOver)
            {
                waited += Clock.RealDelta;
                if (waited <= LongestWait || isStalled) return;
                isStalled = true;
                Silence();
                Tell(Stalled);
                return;
            }
            waited = 0;
        }
        if (isSeeking)
        {
            isSeeking = false;
            SoundFromHere();
            Tell(SeekDone);
        }
        if (!isStalled) return;
        isStalled = false;
        SoundFromHere();
        Tell(Resumed);
    }

    /// <summary>Shows the last picture whose time has come; false if there is no new one.</summary>
    private bool ShowNewest()
    {
        // The hand-driven clock waits for the decoder, as for all other background work.
        var patience = Clock.IsHandDriven ? TimeSpan.FromSeconds(10) : TimeSpan.Zero;
        var due = Frame;
        byte[]? newest = null;
        while (decoder!.Next <= due && decoder.TryTake(out var pixels, patience))
        {
            if (newest is not null) decoder.Return(newest);
            newest = pixels;
        }
        if (newest is null) return false;
        Texture!.SetPixels(MemoryMarshal.Cast<byte, Pixel>(newest));
        decoder.Return(newest);
        if (!hasShown)
        {
            hasShown = true;
            Tell(FirstFrameShown);
        }
        if (ReportsFrames) Tell(FrameShown);
        return true;
    }

    private async Task ReadSoundLater(int mine)
    {
        var (path, track) = (file?.Path, audioTrack);
        Sound? read = null;
        if (path is not null && track is not null)
            using (RealWork.Begin()) read = await Task.Run(() => VideoProgram.ReadSound(path, track));
        if (mine != run || track != audioTrack) return;
        sound = read;
        SoundFromHere();
    }

    private async Task ReadSubtitlesLater(int mine)
    {
        var (path, track) = (file?.Path, textTrack);
        Subtitle[] read = [];
        if (path is not null && track is not null)
            using (RealWork.Begin()) read = await Task.Run(() => Subtitles.Read(path, track));
        if (mine == run && track == textTrack) subtitles = read;
    }

    private void End()
    {
        if (Loops)
        {
            time = 0;
            if (file!.FrameCount > 1) Decode(0); // a single picture is still shown
            SoundFromHere();
            Tell(EndReached);
            return;
        }
        time = Length;
        state = State.Stopped;
        Silence();
        Tell(EndReached);
        Tell(Finished);
    }

    private void Decode(long from)
    {
        if (file!.IsStill) return;
        decoder?.Dispose();
        if (from == 0 && nextRound is not null) (decoder, nextRound) = (nextRound, null);
        else decoder = new(file, from);
    }

    private void SoundFromHere()
    {
        Silence();
        if (sound is null || state != State.Playing || !IsPrepared) return;
        voice = new(sound, loops: false) { Volume = isMuted ? 0 : volume, At = time * sound.Rate };
        Speaker.Add(voice);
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

    private void Set<T>(ref T field, T value)
    {
        field = value;
        if (voice is not null) voice.Volume = isMuted ? 0 : volume;
    }
}
